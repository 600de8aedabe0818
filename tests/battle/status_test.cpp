/*
 * Drives the numbers of a character directly, without a fight. The first tests work on a plain
 * CharacterStatus made from EnemyData, the others on a CharacterStatusHero made from HeroData.
 * They change hit points, bonuses, skills or penalties, then read the getters or what the status
 * has published to its subscribers. Where something needs time, such as recovery, the tag cooltime
 * or charging, Loop::Run lets it pass.
 */
#include "battle/rules/character_status.h"

#include "battle/rules/character_status_hero.h"
#include "data/run/data_stage_penalty.h"
#include "support/battle_test.h"

namespace Korvane {
namespace {

using testing::ElementsAre;

struct StatusTest : BattleTest {
  StatusTest() {
    status.Init(EnemyData(), owner);
    // Subscribed after Init, so hp and deaths hold only what the test itself brings about.
    status.OnUpdateHp.Subscribe([this](auto& info) { hp.push_back(info.Hp); });
    status.OnDie.Subscribe([this] { ++deaths; });
  }
  Object& owner = Object::Create("Slime");
  CharacterStatus status;
  std::vector<int> hp;
  int deaths = 0;
};

TEST_F(StatusTest, DiesOnceAndStaysDeadUntilRevived) {
  status.Damaged(300);
  EXPECT_FLOAT_EQ(status.GetHpInfo().Rate, 0.7f);
  // 800 is more than the 700 left, and 0 is published, not -100. The second hit and the healing of
  // a dead character publish nothing, so the list ends there.
  status.Damaged(800);
  status.Damaged(800);
  status.Heal(50);
  EXPECT_TRUE(status.IsDie());
  EXPECT_THAT(hp, ElementsAre(700, 0));
  EXPECT_EQ(deaths, 1);
  status.Revive(0.5f);
  status.Heal(900);
  EXPECT_EQ(status.Hp(), 1000);
}

TEST_F(StatusTest, WhoCannotDieDiesWhenThatEnds) {
  status.SetNoDieWithNoRecovery(true, false);
  status.Damaged(5000);
  EXPECT_FALSE(status.IsDie());
  EXPECT_EQ(deaths, 0);
  // The second argument decides what the end of the protection means: with true the death held
  // back happens now, with false, as in the next test, he lives until he is damaged again.
  status.SetNoDieWithNoRecovery(false, true);
  EXPECT_TRUE(status.IsDie());
  EXPECT_EQ(deaths, 1);
}

TEST_F(StatusTest, WhoIsSparedThenDiesByTheNextHit) {
  status.SetNoDieWithNoRecovery(true, false);
  status.Damaged(5000);
  status.SetNoDieWithNoRecovery(false, false);
  EXPECT_FALSE(status.IsDie());
  status.Damaged(1);
  EXPECT_TRUE(status.IsDie());
  EXPECT_EQ(deaths, 1);
}

TEST_F(StatusTest, RecoversSlowlyAfterAWhile) {
  status.SetNoDie();
  status.Damaged(500);
  // Recovery has not begun after 2.9 seconds; 1.1 seconds later about 60 points are back.
  Loop::Run(2.9);
  EXPECT_EQ(status.Hp(), 500);
  Loop::Run(1.1);
  EXPECT_NEAR(status.Hp(), 560, 2);
}

TEST_F(StatusTest, SomebodyElseTakesTheDamage) {
  int taken = 0;
  status.SetDamageInjection([&](int damage) { taken += damage; });
  status.Damaged(40);
  EXPECT_EQ(taken, 40);
  EXPECT_EQ(status.Hp(), 1000);
}

TEST_F(StatusTest, BuffsCannotTurnStatsNegative) {
  status.ApplyAttackUp(50);
  EXPECT_EQ(status.Atk(), 150);
  // Only the result is held at 0, not the sum of the bonuses: 100 + 50 - 200 is -50 and reads as
  // 0, and 200 more make 150. A sum cut off at 0 would give 200 here.
  status.ApplyAttackUp(-200);
  EXPECT_EQ(status.Atk(), 0);
  status.ApplyAttackUp(200);
  EXPECT_EQ(status.Atk(), 150);
  status.ApplyMoveSpeedUp(-6);
  EXPECT_EQ(status.MoveSpeed(), 0);
  // Clears the flat -6 first, so that the rate is tested alone. A rate leaves at least 0.2, where
  // the flat bonus could go down to 0.
  status.ResetBonus();
  status.AddMoveSpeedRate(-2);
  EXPECT_FLOAT_EQ(status.MoveSpeed(), 0.2f);
}

struct HeroStatusTest : BattleTest {
  HeroStatusTest() { status.Init(HeroData(), owner); }
  Shared<DataStatusSkill> Skill(const char* type, int value) {
    rows.Add<StatusSkillMaster>(
        {.id = ++lastId, .SkillId = type, .SkillType = type, .Apply = "Default", .SkillValue = value});
    return std::make_shared<DataStatusSkill>(StatusSkillMaster::Get(lastId), 1);
  }
  Shared<DataStagePenalty> Penalty(E_StagePenaltyType type, int value) {
    // Both ends of the range are the same, so the value of the penalty is certain.
    rows.Add<StagePenaltyMaster>(
        {.id = ++lastId, .PenaltyType = EnumName(type), .ParamMin = value, .ParamMax = value});
    return std::make_shared<DataStagePenalty>(StagePenaltyMaster::Get(lastId));
  }
  int lastId = 0;
  Object& owner = Object::Create("Hero");
  CharacterStatusHero status;
};

TEST_F(HeroStatusTest, FightsHarderTheLessIsLeft) {
  status.ApplyHpUnderAttackUp(0.5f);
  // Half of the hit points are gone, and half of the rate of 0.5 makes 25 percent more attack.
  status.Damaged(500);
  EXPECT_EQ(status.Atk(), 125);
  EXPECT_EQ(status.AtkCharge(), 125);
  EXPECT_EQ(status.AtkTag(), 100);
}

TEST_F(HeroStatusTest, MoreHitPointsHealOnce) {
  std::vector<int> hp;
  status.OnUpdateHp.Subscribe([&](auto& info) { hp.push_back(info.Hp); });
  status.Damaged(100);
  auto skill = Skill("MaxHp", 200);
  // With true the gain is healed as well, from 900 to 1100, and published twice. With false only
  // the maximum grows.
  status.ApplyHeroSkill(skill, true);
  EXPECT_EQ(status.MaxHp(), 1200);
  EXPECT_THAT(hp, ElementsAre(900, 1100, 1100));
  status.ApplyHeroSkill(Skill("MaxHp", 100), false);
  EXPECT_EQ(status.Hp(), 1100);
  EXPECT_EQ(status.MaxHp(), 1300);
  status.RemoveHeroSkill(skill);
  EXPECT_EQ(status.MaxHp(), 1100);
}

TEST_F(HeroStatusTest, PenaltiesAreTakenBack) {
  auto picked = std::exchange(PickedSkillCount, [] { return 3; });
  auto relics = Penalty(E_StagePenaltyType::AttackRelicCount, 100);
  auto attack = Penalty(E_StagePenaltyType::Attack, 500);
  auto hp = Penalty(E_StagePenaltyType::HpRelicCount, 100);
  // Three relics at 100 per mille take 30 from the attack, and the other penalty halves the rest:
  // (100 - 30) / 2 = 35. With the skill it is (120 - 30) / 2 = 45.
  for (auto& penalty : {relics, attack, hp}) status.ApplyPenalty(*penalty);
  EXPECT_EQ(status.Atk(), 35);
  EXPECT_EQ(status.Hp(), 700);
  // A skill gained meanwhile changes nothing about them.
  status.ApplyHeroSkill(Skill("AttackStatus", 20), true);
  EXPECT_EQ(status.Atk(), 45);
  // Removing must give back the 30 taken at three relics, not an amount worked out anew from nine.
  PickedSkillCount = [] { return 9; };
  for (auto& penalty : {relics, attack}) status.RemovePenalty(*penalty);
  EXPECT_EQ(status.Atk(), 120);
  PickedSkillCount = picked;

  // The same penalty four times takes 1320 per mille, more than the whole speed, so the floor of 1
  // shows. Taking all four back must still lead to exactly 4.
  std::vector<Shared<DataStagePenalty>> weights(4, Penalty(E_StagePenaltyType::MoveSpeed, 330));
  for (auto& weight : weights) status.ApplyPenalty(*weight);
  EXPECT_EQ(status.MoveSpeed(), 1) << "he can always walk on";
  for (auto& weight : weights) status.RemovePenalty(*weight);
  EXPECT_EQ(status.MoveSpeed(), 4);
}

TEST_F(HeroStatusTest, TagIsReadyWhenItsTimeIsOver) {
  int ready = 0;
  status.OnTagReady.Subscribe([&] { ++ready; });
  status.TagCooltimeInitialize();
  // The cooltime counts up and stands still until the game has started. It begins at 15 of 20, so
  // it is ready after five more seconds.
  battle->IsGameStarted = false;
  battle->DataWorld = nullptr;
  Loop::Run(1);
  EXPECT_FLOAT_EQ(status.CurrentTagCooltime(), 15);
  battle->IsGameStarted = true;
  Loop::Run(4.9);
  EXPECT_FALSE(status.IsTagSkillReady());
  Loop::Run(0.2);
  EXPECT_TRUE(status.IsTagSkillReady());
  EXPECT_EQ(ready, 1);
  status.TagCooltimeReset();
  float rate = 0;
  status.OnUpdateTagCooltime.Subscribe([&](auto& cooltime) { rate = cooltime.Rate; });
  status.TagCooltimeReduce(10);
  EXPECT_FLOAT_EQ(rate, 0.5f);
  status.TagCooltimeReduce(100);
  Loop::Run(0.1);
  EXPECT_EQ(rate, 1);
  EXPECT_EQ(ready, 1) << "a partner would call out while the other hero dies";
}

TEST_F(HeroStatusTest, ChargesLevelByLevel) {
  std::vector<int> levels;
  status.OnChargeReady.Subscribe([&](auto& level) { levels.push_back(level.Count); });
  // No third level is published, though the charge goes on.
  status.MaxChargeCount = 2;
  status.ChargeMode(true);
  Loop::Run(4.5);
  EXPECT_THAT(levels, ElementsAre(1, 2));
  EXPECT_TRUE(status.IsChargeSkillReady());
  status.ChargeMode(false);
  EXPECT_FALSE(status.IsChargeSkillReady());
}

}  // namespace
}  // namespace Korvane
