/*
 * Puts single skills on a script and checks the missiles themselves: their directions, places,
 * strength and the bonuses they carry. No hero or relic is involved; ScriptWith builds the skill
 * directly at a chosen level, and the fixture's shooter fires it. Enemies and walls are simple
 * posts at known distances, so the time of each touch follows from the speed of the ball. The last
 * test leaves missiles aside and checks the cooltimes of a side alone.
 */
#include "battle/missiles/missile_skill_cooltime_manager.h"
#include "battle/rules/condition_property_up.h"
#include "missile_test.h"

namespace Korvane {
namespace {

struct MissileSkillTest : MissileTest {
  static Shared<DataMissileScript> ScriptWith(MissilePropertyMaster skill, int level) {
    auto script = Script(Ball());
    auto row = std::make_shared<MissilePropertyMaster>(std::move(skill));
    // Done before the shot, since the skills are handed over with the script. Level 1 is the plain
    // strength of the row, and higher ones multiply it or add missiles.
    script->ApplyMissileSkills(
        std::make_shared<MissileSkills>(MissileSkills{std::make_shared<DataMissileSkill>(row, level)}));
    return script;
  }
  void ShootWith(MissilePropertyMaster skill, int level, DataMissile::E_AttackType attack = {}) {
    auto script = ScriptWith(std::move(skill), level);
    // Without an argument the type is the enum's zero value. It is set on the script before the
    // shot, because some skills count for one type of attack alone.
    script->SetAttackType(attack);
    Shoot(script);
  }
};

TEST_F(MissileSkillTest, BringsFurtherMissiles) {
  struct Case {
    MissilePropertyMaster skill;
    int level;
    std::vector<glm::vec2> ways;     // of all but the first
    std::vector<float> places = {};  // where they are, from left to right
  };
  // The level is the number of further missiles for the forward and back skills. One of them puts
  // two missiles 0.6 apart, at -0.3 and 0.3, and four put five 0.4 apart, from -0.8 to 0.8. A
  // diagonal of 180 degrees is 90 to each side.
  for (auto& [skill, level, ways, places] : std::vector<Case>{
           {{.SkillType = "MissileAddForward", .SkillValue = 800}, 1, {{0, 1}}, {-0.3f, 0.3f}},
           {{.SkillType = "MissileAddForward", .SkillValue = 800},
            4,
            {{0, 1}, {0, 1}, {0, 1}, {0, 1}},
            {-0.8f, -0.4f, 0, 0.4f, 0.8f}},
           {{.SkillType = "MissileAddBack", .SkillValue = 500}, 3, {{0, -1}, {0, -1}, {0, -1}}},
           {{.SkillType = "MissileAddSide", .SkillValue = 500}, 1, {{-1, 0}, {1, 0}}},
           {{.SkillType = "MissileAddDiagonal", .SkillValue = 500, .Param1 = 180}, 1, {{-1, 0}, {1, 0}}},
           // Nothing for a type without a rule.
           {{.SkillType = "KillHp"}, 1, {}},
       }) {
    ShootWith(skill, level);
    Loop::Run(0.1);
    std::vector<glm::vec2> flown;
    std::vector<float> stand;
    for (auto& missile : Flying()) {
      auto way = missile->Host().Forward();
      flown.emplace_back(std::round(way.x), std::round(way.z));
      stand.push_back(missile->Host().Position().x);
    }
    // Takes out one that flies straight ahead, for the shot itself; further ones ahead stay in and
    // must match the list.
    flown.erase(std::ranges::find(flown, glm::vec2(0, 1)));
    EXPECT_EQ(flown, ways) << skill.SkillType;
    // The missiles come in the order they were made, which need not be from left to right. Cases
    // without places skip the check below.
    std::ranges::sort(stand);
    for (size_t i = 0; i < places.size(); ++i) EXPECT_NEAR(stand.at(i), places[i], 0.001f);
    battle->MissileManager->ClearFieldMissile();
  }
}

TEST_F(MissileSkillTest, ShellsToTheSidesGoAsFar) {
  auto shell = Ball();
  shell.BulletType = "Parabola";
  shell.DistanceMin = shell.DistanceMax = 1000;
  auto script = Script(shell);
  auto row = std::make_shared<MissilePropertyMaster>(
      MissilePropertyMaster{.SkillType = "MissileAddSide", .SkillValue = 500});
  script->ApplyMissileSkills(
      std::make_shared<MissileSkills>(MissileSkills{std::make_shared<DataMissileSkill>(row, 1)}));
  auto& target = Object::Create("Target");
  target.SetPosition({0, 0, 6});
  shooter
      ->ShootAsync({.MissileScript = script,
                    .DamageParameter = std::make_shared<DamageParameter>(E_DamageType::Missile, 100, &owner),
                    .TargetPos = target.Position(),
                    .Target = target})
      .Forget();
  std::vector<float> ways;
  for (auto& missile : Flying())
    missile->OnDestroyEvent.Subscribe([&ways](const Ptr<GoMissileBase>& landed) {
      // The distance from the origin over the ground, whatever the direction, so the shells to the
      // sides compare with the one that flies at the target. The row would allow 10, but the
      // target stands at 6.
      ways.push_back(glm::length(glm::vec2(landed->Host().Position().x, landed->Host().Position().z)));
    });
  Loop::Run(2);
  EXPECT_THAT(ways, testing::Each(testing::FloatNear(6, 0.5f)));
  // Needed beside the check above, which would also pass if no shell had landed at all.
  EXPECT_EQ(ways.size(), 3u);
}

TEST_F(MissileSkillTest, SharesTheAttackAmongThem) {
  ShootWith({.SkillType = "MissileAddForward", .SkillValue = 800}, 2);
  // Each of the two levels takes the share times 0.8, and 0.8 * 0.8 = 0.64 holds for the first
  // missile as well as the added ones.
  for (auto& missile : Flying()) EXPECT_NEAR(missile->DamageParam()->AttackRate, 0.64f, 0.0001f);
}

TEST_F(MissileSkillTest, BouncesOffWallsEverWeaker) {
  AddPost(Tag::Wall, Layer::Wall, 4);
  AddPost(Tag::Wall, Layer::Wall, -4);
  // Two bounces, each with a share of its own that counts on what is left: 100 * 0.8 = 80 after
  // the first wall and 80 * 0.5 = 40 after the second. The third touch ends the missile.
  ShootWith({.SkillType = "Reflect", .SkillValue = 2, .Param1 = 800, .Param2 = 500}, 1);
  Ptr missile(First());
  Loop::Run(0.6);
  EXPECT_NEAR(missile->Host().Forward().z, -1, 0.001f);
  EXPECT_EQ(missile->DamageParam()->Attack(), 80);
  Loop::Run(0.8);
  EXPECT_NEAR(missile->Host().Forward().z, 1, 0.001f);
  EXPECT_EQ(missile->DamageParam()->Attack(), 40);
  Loop::Run(0.8);
  EXPECT_TRUE(Flying().empty());
}

TEST_F(MissileSkillTest, BouncesOffBlocksThatStandSideBySide) {
  for (float x : {-1.0f, 0.0f, 1.0f}) {
    // At 0.96 wide and 1 apart, the blocks leave gaps of 0.04 that a ball near the edge meets
    // together with both corners.
    auto& block = AddBox(Layer::Obstacle, {x, 0, 4}, {0.96f, 1.5f, 0.96f});
    block.SetTag(Tag::Obstacle);
  }
  for (float angle : {0.0f, 30.0f, -50.0f}) {
    for (float x = -0.4f; x <= 0.4f; x += 0.1f) {
      auto way = glm::vec3(std::sin(glm::radians(angle)), 0, std::cos(glm::radians(angle)));
      shooter
          ->ShootAsync(
              {.ShootPos = glm::vec3(x, 1, 3.5f) - way * 2.0f,
               .Direction = way,
               .MissileScript = ScriptWith({.SkillType = "Reflect", .SkillValue = 1, .Param1 = 800}, 1),
               .DamageParameter = std::make_shared<DamageParameter>(E_DamageType::Missile, 100, &owner)})
          .Forget();
      Ptr missile(First());
      Loop::Run(0.3);
      EXPECT_LT(missile->Host().Forward().z, 0) << x << " at " << angle;
      // One bounce leaves 80. Touching two neighbours must not count as two, which would use up
      // the single bounce and end the missile.
      EXPECT_EQ(missile->DamageParam()->Attack(), 80) << x << " at " << angle;
      EXPECT_FALSE(Flying().empty()) << x << " at " << angle;
      battle->MissileManager->ClearFieldMissile();
    }
  }
}

TEST_F(MissileSkillTest, PassesThroughEverWeaker) {
  for (int i = 1; i <= 4; ++i) AddPost(Tag::Enemy, Layer::Enemy, 3.0f * static_cast<float>(i));
  ShootWith({.SkillType = "Penetrate", .SkillValue = 3, .Param1 = 500}, 1);
  std::vector<int> attacks;
  First().OnAttackEvent.Subscribe(
      [&, missile = Ptr(First())] { attacks.push_back(missile->DamageParam()->Attack()); });
  Loop::Run(2);
  // Read at the moment of each touch: the second enemy is still hit at full strength, and the
  // halving shows from the third on. With three to pass through, the fourth enemy is the last.
  EXPECT_EQ(attacks, (std::vector{100, 100, 50, 25}));
  EXPECT_TRUE(Flying().empty());
}

TEST_F(MissileSkillTest, CountsUnderItsCondition) {
  using Condition = ConditionPropertyUp::E_Condition;
  using Attack = DataMissile::E_AttackType;
  struct Case {
    MissilePropertyMaster skill;
    Attack attack;
    std::optional<std::pair<Condition, int>> bonus;
  };
  // Shot at level 2, so a value of 30 counts as 60, 50 as 100 and 70 as 140. A charge bonus gives
  // nothing to a normal attack, and "boss" in small letters matches no monster type.
  for (auto& [skill, attack, bonus] : std::vector<Case>{
           {{.SkillType = "TargetHpOverDamageUp", .Param1 = 100},
            Attack::Normal,
            {{Condition::TargetHpOver, 400}}},
           {{.SkillType = "TargetHpUnderDamageUp", .Param1 = 100, .Param2 = 30},
            Attack::TagSkill,
            {{Condition::TargetHpUnder, 60}}},
           {{.SkillType = "ChargeAttackDamageUp", .SkillValue = 200}, Attack::Normal, {}},
           {{.SkillType = "ChargeAttackDamageUp", .SkillValue = 200},
            Attack::ChargeSkill,
            {{Condition::ChargeAttack, 400}}},
           {{.SkillType = "DotDamageUp", .TargetId = "Poison", .SkillValue = 50},
            Attack::Normal,
            {{Condition::CCDotDamagePoison, 100}}},
           {{.SkillType = "MonsterTypeCriticalUp", .TargetId = "Boss", .Param1 = 70},
            Attack::Normal,
            {{Condition::Boss, 140}}},
           {{.SkillType = "MonsterTypeCriticalUp", .TargetId = "boss", .Param1 = 70}, Attack::Normal, {}},
       }) {
    ShootWith(skill, 2, attack);
    auto& bonuses = *First().ConditionProperties();
    // Stops the test on a wrong count, since the next line reads the first bonus.
    ASSERT_EQ(bonuses.size(), bonus ? 1 : 0) << skill.SkillType;
    if (bonus) EXPECT_EQ(std::pair(bonuses[0]->Condition, bonuses[0]->PropertyUpValue), *bonus);
    battle->MissileManager->ClearFieldMissile();
  }
}

TEST_F(MissileSkillTest, MakesASideWait) {
  MissileSkillCooltimeManager cooltimes;
  cooltimes.Initialize(owner);
  SetTimeScale(E_Team::Player, 0.5f);
  // Asking starts the wait: the player's side is refused at first and has to wait 3 seconds of its
  // own time, which are 6 at half speed. That is why it is still refused after 5.8 and ready after
  // 6.2.
  auto isReady = [&](E_Team team) { return cooltimes.Check(team, E_MissileSkillType::DamageUpByProb, 3); };
  EXPECT_FALSE(isReady(E_Team::Player));
  EXPECT_TRUE(isReady(E_Team::Neutral));
  Loop::Run(5.8);
  EXPECT_FALSE(isReady(E_Team::Player));
  Loop::Run(0.4);
  EXPECT_TRUE(isReady(E_Team::Player));
  // Clearing starts the wait over instead of making the skill ready.
  cooltimes.Clear(E_Team::Player, E_MissileSkillType::DamageUpByProb);
  EXPECT_FALSE(isReady(E_Team::Player));
}

}  // namespace
}  // namespace Korvane
