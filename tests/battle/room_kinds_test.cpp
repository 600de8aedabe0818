// What a room may ask for, and what a run may lay on its heroes.
#include "battle/characters/go_character_hero.h"
#include "battle/gimmicks/go_drop_item.h"
#include "battle/gimmicks/go_goal.h"
#include "battle/hud/battle_ui.h"
#include "battle/room/behaviour_tree_owner.h"
#include "battle/rules/character_status_hero.h"
#include "battle/stage/field_drop_manager.h"
#include "battle/stage/fog_canvas.h"
#include "battle/stage/stage_bonus_manager.h"
#include "battle/stage/stage_penalty_manager.h"
#include "data/run/data_stage_room_battle.h"
#include "data/skills/data_hero_skill.h"
#include "stage_test.h"
#include "stick.h"

namespace Korvane {
namespace {

// A slime, a boss and a slime in a row, each of 1000 hit points; below them a goal, and a hero with two
// relics. All is public, for the cases of tables.
class RuledRoom : public StageTest {
 public:
  using BattleTest::AddEnemy;
  using BattleTest::battle;
  using StageTest::Ground;

  // The leftmost enemy.
  void Hit(E_DamageType type, int damage) {
    // The leftmost is looked up anew at each call, so once a fallen enemy has left the list the
    // next call strikes its neighbour. The list must not be empty, as the minimum of nothing is
    // undefined.
    auto& enemies = battle->EnemyManager->FieldEnemies();
    Strike(std::ranges::min(enemies, {}, [](auto& enemy) { return enemy->Position().x; })->Position(), damage,
           type);
  }
  // Half a second passes between the cause and the second reading, so that a missile has time to
  // arrive. A hero who is healed meanwhile gives a smaller or even negative loss.
  int HpLostTo(const std::function<void()>& cause) {
    int before = hero->CurrentHp();
    cause();
    Loop::Run(0.5);
    return before - hero->CurrentHp();
  }
  // The missile starts one unit ahead of the hero and flies straight back at him with 100 damage.
  // Each call leaves one more slime on the field.
  int HpLostToAMissile() {
    return HpLostTo([this] {
      AddEnemy("Slime", {3, 0, -3})
          .MissileShooter()
          ->ShootAsync(
              {.ShootPos = hero->Position() + glm::vec3(0, 0.5f, 1),
               .Direction = {0, 0, -1},
               .MissileScript = Script(Ball()),
               .DamageParameter = std::make_shared<DamageParameter>(E_DamageType::Missile, 100, &owner)})
          .Forget();
    });
  }
  bool WalksOnlyFourWays() const { return _stick->IsFourWays(); }

  Ptr<GoCharacterHero> hero;

 protected:
  RuledRoom() {
    auto grid = std::make_shared<TextAsset>();
    const std::string bare = "1,1,1,1,1,1,1,1,1\n";
    // Nine rows of nine cells. The second row places the enemies at 101, 102 and 103, in the order
    // of Monster1 to Monster3, and the sixth has the goal at its left edge.
    grid->Bytes = bare + "1,101,1,1,102,1,1,103,1\n" + bare + bare + bare + "200,1,1,1,1,1,1,1,1\n" + bare +
                  bare + bare;
    assets.Add("Tile/Ruled", grid);
    auto king = EnemyRow("King");
    king.Grade = "Boss";
    rows.Add(king);
    auto keen = *RevenantMaster::Get(HeroId);
    keen.id = KeenId;
    // Gives the penalty CriticalRelicCount something to take from.
    keen.CriticalMin = 200;
    rows.Add(keen);
    battle->Controller = _stick;
    battle->EnemyManager = std::make_shared<Korvane::EnemyManager>(battle->MissileManager);
    // The stage is handed the managers when it is made, so the new enemy manager must be in place
    // first; otherwise the stage would be given the old one.
    battle->Stage = std::make_shared<StageManager>(battle->PlayerManager, battle->EnemyManager);
    battle->FieldDrop = std::make_shared<FieldDropManager>();
    battle->FieldDrop->InitializeAsync(0).Forget();
  }

  void Begin(GloomriftRoomMaster room = {}) {
    // Map and monsters are overwritten whatever the caller set; the goal, the target count and the
    // extra wave stay his.
    room.StagePrefab = "Ruled";
    room.Monster1 = room.Monster3 = "Slime";
    room.Monster2 = "King";
    AddRoom(room);
    Enter(0);
    static_cast<DataStageRoomBattle&>(*battle->DataMap->CurrentRoom).TimerInterval = 100;
    hero = AddHero({0, 0, -7}, KeenId);
    // GoldRewardUp touches none of the values that the penalties are measured by, yet both skills
    // count as relics: two times 125 thousandths take a quarter of attack, hit points and
    // critical.
    for (auto* id : {"Purse", "Pouch"})
      battle->PlayerManager->AddHeroSkill(
          std::make_shared<DataHeroSkill>(std::make_shared<HeroSkillMaster>(
              HeroSkillMaster{.HeroSkillId = id, .SkillType = "GoldRewardUp", .MaxLevel = 1})),
          true);
    battle->Stage->Start();
    Loop::Run(0.2);
  }

  // They are worth 100 souls.
  void EnterWithTwoKings() {
    // Equal bounds leave nothing to chance, so each king is worth 50. The stage isn't started
    // here, unlike in Begin.
    AddRoom({.SoulMin = 100,
             .SoulMax = 100,
             .ClearCondition = "BossKillCount",
             .StagePrefab = "Ruled",
             .Monster1 = "King",
             .Monster2 = "King"});
    Enter(0);
    AddHero({0, 0, -7});
  }

 private:
  static constexpr int KeenId = 7;
  std::shared_ptr<Stick> _stick = std::make_shared<Stick>();
};

// A lambda without captures turns into a plain function pointer, which is why the deed gets the
// room as r. A comma outside parentheses would split the macro's argument.
#define DEED(statement) [](RuledRoom& r) { statement; }
#define OF(expression) [](RuledRoom& r) { return static_cast<float>(expression); }

// ── Goals ──

// Each room begins with one plain hit. Its target is 2.
struct GoalCase {
  const char* condition;
  void (*deed)(RuledRoom&);
  int times;  // it is needed
};
void PrintTo(const GoalCase& line, std::ostream* out) { *out << line.condition; }

// 5000 is well above the 1000 hit points of slime and king alike, so one hit fells whoever stands
// leftmost.
constexpr auto KillOne = DEED(r.Hit(E_DamageType::Missile, 5000));
// Default, WaveBattle and WaveCount take the whole field, which is three enemies. AttackHitCount
// needs one deed because the opening hit is already the first of two, while ChargeAttackHitCount
// doesn't count that plain hit. With 600 damage a kill takes two blows: the slime goes from 999 to
// 399 and falls, then the king from 1000 to 400 and falls, so two kills take four. BossKillCount
// brings a new king for each deed.
const GoalCase GoalCases[] = {
    {"Default", KillOne, 3},
    {"WaveBattle", KillOne, 3},
    {"WaveCount", KillOne, 3},
    {"KillCount", KillOne, 2},
    {"ProgressKillCount", KillOne, 3},
    {"BossKillCount", DEED(r.AddEnemy("King", {0, 0, -4}).Status()->InstantKill()), 2},
    {"ReachGoal", DEED(r.hero->Host().SetPosition(r.Ground().Goal->Host().Position())), 1},
    {"Survive", DEED(r.battle->IsTimeOut = true), 1},
    {"Collect",
     DEED(r.battle->FieldDrop->DropObjectiveItem({0, 0, -5})->MoveToPlayerAsync(40, true, true).Forget()), 2},
    {"AttackHitCount", DEED(r.Hit(E_DamageType::MeleeMissile, 1)), 1},
    {"ChargeAttackCount", DEED(r.hero->OnChargeAttackStart.Publish({})), 2},
    {"ChargeAttackHitCount", DEED(r.Hit(E_DamageType::ChargeAttack, 1)), 2},
    {"ChargeAttackKillCount", DEED(r.Hit(E_DamageType::ChargeAttack, 600)), 4},
    {"TagCount", DEED(r.hero->OnTagSkill.Publish()), 2},
    {"TagAttackKillCount", DEED(r.Hit(E_DamageType::TagSkill, 600)), 4},
};

class GoalTest : public RuledRoom, public testing::WithParamInterface<GoalCase> {};

TEST_P(GoalTest, IsReachedWithTheLastDeed) {
  auto& line = GetParam();
  Begin({.ClearCondition = line.condition, .TargetCount = 2});
  Hit(E_DamageType::Missile, 1);
  Loop::Run(1);
  for (int done = 0; done < line.times; ++done) {
    // Asked before each deed, so the number in the table is exact: a room that is won too early
    // fails here, one that is won too late fails after the loop.
    ASSERT_FALSE(battle->Stage->IsComplete()) << "after " << done;
    line.deed(*this);
    Loop::Run(6);
  }
  EXPECT_TRUE(battle->Stage->IsComplete());
  EXPECT_TRUE(battle->EnemyManager->FieldEnemies().empty()) << "nobody fights on";
}
INSTANTIATE_TEST_SUITE_P(Each, GoalTest, testing::ValuesIn(GoalCases));

TEST_F(RuledRoom, ADefeatPaysABossThatIsDyingOnce) {
  EnterWithTwoKings();
  auto& king = *battle->EnemyManager->FieldEnemies().at(0);
  int paid = 0;
  // SoulOfDefeat is asked before the king's death is through. He is worth 50, and must not be
  // counted once as fallen and again for the hit points he has lost. A result of 0 would mean that
  // the event never came.
  king.OnDieBefore.Subscribe([&] { paid = SoulOfDefeat(); }).AddTo(king);
  king.Status()->InstantKill();
  Loop::Run(0.2);
  EXPECT_EQ(paid, 50);
}

TEST_F(RuledRoom, ADefeatPaysForHitPointsThatBossesShare) {
  EnterWithTwoKings();
  auto& kings = battle->EnemyManager->FieldEnemies();
  for (auto& king : kings) battle->HpLinkManager->AddLink("Twins", *king);
  // The twins share twice MaxHp, and the blow takes one MaxHp of it. That is half of the whole,
  // hence 50 of 100 souls.
  kings.at(0)->Status()->Damaged(kings.at(0)->Status()->MaxHp());
  EXPECT_EQ(SoulOfDefeat(), 50);
}

TEST_F(RuledRoom, ADefeatPaysABossThatDiesByALinkOnce) {
  EnterWithTwoKings();
  auto& king = *battle->EnemyManager->FieldEnemies().at(0);
  // A link with a single member is enough to let the king die through the link.
  battle->HpLinkManager->AddLink("Alone", king);
  king.Status()->Damaged(king.Status()->MaxHp());
  Loop::Run(0.2);
  ASSERT_EQ(battle->EnemyManager->FieldEnemies().size(), 2) << "it still falls";
  EXPECT_EQ(SoulOfDefeat(), 50);
}

TEST_F(RuledRoom, NothingHurtsAHeroWhileTheLastEnemyComesDown) {
  EnterWithTwoKings();
  auto kings = battle->EnemyManager->FieldEnemies();
  auto& hero = *battle->PlayerManager->ControlHero();
  battle->EnemyManager->ForceRemove(*kings.at(1), true);  // he falls with hit points left
  // Still in the air half a second later, the king has a way down left when he dies, and for that
  // time the hero is protected.
  kings.at(0)->JumpAsync({0, 0, -5}, 1, false, -20, false).Forget();
  Loop::Run(0.5);
  // The other king is being removed, but that alone protects nobody.
  EXPECT_FALSE(hero.IsInvincibility());
  kings.at(0)->Status()->InstantKill();
  // No frame runs in between, so the protection must begin within the kill itself.
  EXPECT_TRUE(hero.IsInvincibility());
  Loop::Run(1);
  EXPECT_FALSE(hero.IsInvincibility());
}

TEST_F(RuledRoom, NothingHurtsAHeroWhileTheOtherTwinFalls) {
  EnterWithTwoKings();
  auto kings = battle->EnemyManager->FieldEnemies();
  for (auto& king : kings) battle->HpLinkManager->AddLink("Twins", *king);
  // Twice MaxHp empties what the two share, so both are lost. The second isn't dying yet after 0.2
  // seconds, and the hero must be protected through that gap as well.
  kings.at(0)->Status()->Damaged(2 * kings.at(0)->Status()->MaxHp());
  Loop::Run(0.2);
  ASSERT_FALSE(kings.at(1)->IsInDieProcess());
  EXPECT_TRUE(battle->PlayerManager->ControlHero()->IsInvincibility());
}

TEST_F(RuledRoom, ADefeatAfterTheClearPaysNothingMore) {
  AddRoom({.SoulMin = 100, .SoulMax = 100, .StagePrefab = "Ruled", .Monster1 = "Slime"});
  Enter(0);
  AddHero({0, 0, -7});
  battle->EnemyManager->FieldEnemies().at(0)->Status()->InstantKill();
  Loop::Run(6);
  SetRun(std::make_shared<SceneParam>());
  battle->IsRoomClear = true;
  battle->AddSoul(100);
  // The returned amount is of no interest here; what counts is that the call adds nothing to the
  // 100 souls at hand once the room is clear.
  SoulOfDefeat();
  EXPECT_EQ(battle->Soul(), 100);
}

TEST_F(RuledRoom, ASoulThatIsUsedAgainFallsWhereItsEnemyDied) {
  Begin();
  auto& drops = *battle->FieldDrop;
  Ptr soul(drops.DropSoul(hero->Position() + glm::vec3(3, 0, 0)));
  Loop::Run(3.5);
  soul->Host().SetPosition(hero->Position() + glm::vec3(1, 0, 0));
  soul->MoveToPlayerAsync(40, false, false).Forget();
  while (soul->Host().ActiveInTree()) Loop::Frame();
  // The same soul must be handed out again, or the case would say nothing about reuse. If its old
  // flight still held, it would be drawn to the hero, who stands at 0 and not at 4.
  ASSERT_EQ(drops.DropSoul({4, 0, -1}), soul);
  Loop::Frame();
  Loop::Frame();
  EXPECT_NEAR(soul->Host().Position().x, 4, 1);
}

// ── Waves ──

class TimedWaveTest : public RuledRoom {
 protected:
  TimedWaveTest() {
    rows.Add<BattleExtraWaveMaster>({.id = 1,
                                     .Key = "Late",
                                     .Index = 1,
                                     .ConditionType = "Time",
                                     .ConditionValue = 20,
                                     .RepeatCount = 1,
                                     .Monster1 = "Slime"});
  }
  // Counts the fallen as well: three dead and one newcomer make 4.
  size_t Spawned() const { return battle->EnemyManager->SpawnedEnemies().size(); }
};

TEST_F(TimedWaveTest, ComesTwoSecondsAfterItsWarning) {
  Begin({.ExtraWaveKey = "Late"});
  // Begin has let 0.2 seconds pass since the start. Another 21.5 make 21.7, just short of the 20
  // of the row plus 2 of warning; with 0.6 more it is 22.3 and the slime is there.
  Loop::Run(21.5);
  EXPECT_EQ(Spawned(), 3);
  Loop::Run(0.6);
  EXPECT_EQ(Spawned(), 4);
}

TEST_F(TimedWaveTest, ComesAtOnceWhenAllAreDead) {
  Begin({.ExtraWaveKey = "Late"});
  for (auto& enemy : std::vector(battle->EnemyManager->FieldEnemies())) Strike(enemy->Position(), 5000);
  // Nine seconds are far less than the 20 of the row, so a wave that is here by now came because
  // the field was empty.
  Loop::Run(9);
  ASSERT_EQ(Spawned(), 4);
  EXPECT_FALSE(battle->Stage->IsComplete());
  KillOne(*this);
  Loop::Run(0.3);
  EXPECT_TRUE(battle->Stage->IsComplete());
}

TEST_F(TimedWaveTest, ComesAlsoWhenTheWaveBeforeItFallsAsItArrives) {
  for (int index : {2, 3})
    rows.Add<BattleExtraWaveMaster>({.id = index,
                                     .Key = "Two",
                                     .Index = index,
                                     .ConditionType = index == 2 ? "CountUnder" : "Time",
                                     .ConditionValue = index == 2 ? 0 : 20,
                                     .RepeatCount = 1,
                                     .Monster1 = "Slime"});
  Begin({.ExtraWaveKey = "Two"});
  auto& enemies = *battle->EnemyManager;
  // Subscribed before the field is cleared, so the first spawn it hears is the slime of the
  // earlier wave. A tenth of a second later that slime is removed; the timer is tied to its life.
  enemies.OnSpawned.AsStream().First().Subscribe([&](const Ptr<GoCharacterEnemy>& enemy) {
    Timer(0.1).Subscribe([&, enemy] { enemies.ForceRemove(*enemy, false); }).AddTo(*enemy);
  });
  enemies.ForceRemoveAll();
  Loop::Run(7);
  // Three from the start and one from each wave: the last didn't wait for its 20 seconds.
  EXPECT_EQ(Spawned(), 5);
  EXPECT_FALSE(battle->Stage->IsComplete());
  enemies.ForceRemoveAll();
  Loop::Run(1);
  EXPECT_TRUE(battle->Stage->IsComplete());
}

TEST_F(TimedWaveTest, WakesNobodyWhoFallsWithHitPointsLeft) {
  Begin({.ExtraWaveKey = "Late"});
  // Whoever is started with the next wave walks.
  auto walk = std::make_shared<BehaviourTree>();
  walk->Root = ParseJson(R"({"class": "NcMoveDirection", "Direction": [0, 0, -1], "TargetDistance": 9})");
  assets.Add("BehaviourTree/", walk);
  Loop::Run(22.3);
  auto enemies = battle->EnemyManager->FieldEnemies();
  LifePtr linked(*enemies.at(0)), removed(*enemies.at(1)), alive(*enemies.at(2));
  battle->HpLinkManager->AddLink("Alone", *linked);
  linked->Status()->Damaged(1000);
  battle->EnemyManager->ForceRemove(*removed, true);
  std::array before{linked->Position(), removed->Position(), alive->Position()};
  Loop::Run(0.5);
  ASSERT_TRUE(linked && removed) << "they still fall";
  EXPECT_EQ(linked->Position(), before[0]);
  EXPECT_EQ(removed->Position(), before[1]);
  // The living one is the counter-check: without its walk, two bodies that stand still would prove
  // nothing.
  EXPECT_NE(alive->Position(), before[2]);
}

TEST_F(TimedWaveTest, StaysAwayWhenTheRoomIsWonDuringItsWarning) {
  Begin({.ClearCondition = "KillCount", .TargetCount = 3, .ExtraWaveKey = "Late"});
  // With the 0.2 seconds of Begin this is 20.7, between the warning at 20 and the arrival at 22.
  Loop::Run(20.5);
  for (auto& enemy : std::vector(battle->EnemyManager->FieldEnemies())) Strike(enemy->Position(), 5000);
  Loop::Run(4);
  EXPECT_TRUE(battle->Stage->IsComplete());
  EXPECT_EQ(Spawned(), 3);
}

TEST_F(TimedWaveTest, BringsChampionsUnderAPenalty) {
  rows.Add<EnemyReinforceMaster>({.id = 1, .Key = "Champion", .ProbWeight = 1, .Scale = 1});
  rows.Add<StagePenaltyMaster>({.id = 1,
                                .PenaltyType = "ReinforceEnemy",
                                .ParamMin = 1000,
                                .ParamMax = 1000,
                                .ParamString = "Champion"});
  AddRoom({.ReinforceId = "Champion",
           .StagePrefab = "Ruled",
           .Monster1 = "Slime",
           .Monster2 = "Slime",
           .Monster3 = "Slime"});
  Open();
  // The penalty must lie in the run before the room is entered, since the enemies are there right
  // after Enter and are looked at without a frame in between.
  battle->DataWorld->AddStagePenalty(std::make_shared<DataStagePenalty>(StagePenaltyMaster::Get(1)));
  Enter(0);
  // Keeps the loop below from passing on an empty field.
  ASSERT_EQ(Spawned(), 3);
  for (auto& enemy : battle->EnemyManager->FieldEnemies()) EXPECT_TRUE(enemy->DataEnemy()->IsReinforce);
}

// ── Penalties and bonuses ──

struct PenaltyCase {
  const char* type;
  int value;
  float (*measure)(RuledRoom&);
  float without, with;
  const char* param = "";
};
void PrintTo(const PenaltyCase& line, std::ostream* out) { *out << line.type << " " << line.param; }

// Many values are thousandths, but they are read in different ways. For MoveSpeed 250 is the part
// taken, 4 to 3; for Attack and AttackSpeed 750 is the part left, 100 to 75. The relic penalties
// take 125 for each of the two relics. Hp and RoomEnterDamage take plain hit points, and
// TagCooltime adds its 5 to the 20. The boss penalty is asked of a king and of a slime, who must
// stay at 0.
const PenaltyCase PenaltyCases[] = {
    {"MoveSpeed", 250, OF(r.hero->MoveSpeed()), 4, 3},
    {"Hp", 101, OF(r.hero->Status()->MaxHp()), 1000, 899},
    {"TagCooltime", 5, OF(r.hero->StatusHero->TagCooltime()), 20, 25},
    {"TagLock", 0, OF(r.battle->PlayerManager->IsTagLocked()), false, true},
    {"ControlDirection4Only", 0, OF(r.WalksOnlyFourWays()), false, true},
    {"DamageUp", 250, OF(r.HpLostToAMissile()), 100, 125},
    {"Attack", 750, OF(r.hero->Status()->Atk()), 100, 75},
    {"AttackSpeed", 750, OF(r.hero->Status()->AtkSpeed()), 100, 75},
    {"AttackRelicCount", 125, OF(r.hero->Status()->Atk()), 100, 75},
    {"HpRelicCount", 125, OF(r.hero->Status()->MaxHp()), 1000, 750},
    {"CriticalRelicCount", 125, OF(r.hero->Status()->Critical()), 200, 150},
    {"RoomEnterDamage", 101, OF(r.HpLostTo([&r] { r.battle->OnGameStart.Publish(); })), 0, 101},
    {"DamageUpMonsterType", 250, OF(r.AddEnemy("King").GetDamageUpPenaltyRate()), 0, 0.25f, "Boss"},
    {"DamageUpMonsterType", 250, OF(r.AddEnemy("Slime").GetDamageUpPenaltyRate()), 0, 0, "Boss"},
    {"SoulReduce", 250, OF(r.battle->Stage->PenaltyManager->SoulRate()), 1, 0.75f},
};
#undef DEED
#undef OF

class PenaltyTest : public RuledRoom, public testing::WithParamInterface<PenaltyCase> {};

TEST_P(PenaltyTest, HoldsUntilItIsReleased) {
  auto& line = GetParam();
  rows.Add<StagePenaltyMaster>({.id = 1,
                                .PenaltyType = line.type,
                                .ParamMin = line.value,
                                .ParamMax = line.value,
                                .ApplyCount = 2,
                                .ParamString = line.param});
  Begin();
  auto penalty = std::make_shared<DataStagePenalty>(StagePenaltyMaster::Get(1));
  // The measure runs three times on one hero, so it has to be repeatable: a missile costs him 100,
  // 125 and 100 of his 1000 hit points and he lives through it.
  EXPECT_FLOAT_EQ(line.measure(*this), line.without);
  battle->Stage->PenaltyManager->Apply(penalty);
  EXPECT_FLOAT_EQ(line.measure(*this), line.with);
  battle->Stage->PenaltyManager->Release(penalty);
  EXPECT_FLOAT_EQ(line.measure(*this), line.without);
}
INSTANTIATE_TEST_SUITE_P(Each, PenaltyTest, testing::ValuesIn(PenaltyCases));

TEST_F(RuledRoom, OfTwoPenaltiesOfOneKindTheOtherHoldsOn) {
  rows.Add<StagePenaltyMaster>({.id = 1, .PenaltyType = "ControlDirection4Only"});
  Begin();
  auto& penalties = *battle->Stage->PenaltyManager;
  // Two objects from one row. Releasing the first must not lift the limit while the second lasts.
  std::array both{std::make_shared<DataStagePenalty>(StagePenaltyMaster::Get(1)),
                  std::make_shared<DataStagePenalty>(StagePenaltyMaster::Get(1))};
  for (auto& penalty : both) penalties.Apply(penalty);
  penalties.Release(both[0]);
  EXPECT_TRUE(WalksOnlyFourWays());
  penalties.Release(both[1]);
  EXPECT_FALSE(WalksOnlyFourWays());
}

TEST_F(RuledRoom, FogComesWithItsPenalty) {
  rows.Add<StagePenaltyMaster>({.id = 1, .PenaltyType = "ObscureSight"});
  Begin();
  EXPECT_TRUE(Object::FindAll<FogCanvas>().empty());
  battle->Stage->PenaltyManager->Apply(std::make_shared<DataStagePenalty>(StagePenaltyMaster::Get(1)));
  Loop::Run(0.1);
  EXPECT_EQ(Object::FindAll<FogCanvas>().size(), 1);
}

TEST_F(RuledRoom, BonusesHoldUntilTheyAreReleased) {
  rows.Add<DamageReduceMaster>({.id = 1, .Key = "Ward", .SkillType = "All", .SkillValue = 250});
  rows.Add<StatusSkillMaster>(
      {.id = 1, .SkillId = "Attack20", .SkillType = "AttackStatus", .Apply = "Percent", .SkillValue = 200});
  rows.Add<HeroSkillMaster>(
      {.HeroSkillId = "Whetstone", .SkillType = "Status", .SkillId = "Attack20", .MaxLevel = 1});
  rows.Add<StageBonusMaster>({.id = 1, .BonusType = "DamageReduce", .ParamString = "Ward"});
  rows.Add<StageBonusMaster>({.id = 2, .BonusType = "HeroSkill", .ParamString = "Whetstone"});
  Begin();
  auto& bonuses = *battle->Stage->BonusManager;
  for (int id : {1, 2}) bonuses.Apply(std::make_shared<DataStageBonus>(StageBonusMaster::Get(id)));
  // A quarter off the missile's 100 gives 75, and a fifth on top of 100 attack gives 120.
  EXPECT_EQ(HpLostToAMissile(), 75);
  EXPECT_EQ(hero->Status()->Atk(), 120);
  battle->UI = Object::Create("UI").Add<BattleUI>();
  WatchRunEffects();
  battle->UI = nullptr;  // it has no bars to give
  battle->DataWorld->OnReleaseBonus.Publish(battle->DataWorld->StageBonuses());
  EXPECT_EQ(HpLostToAMissile(), 100);
  EXPECT_EQ(hero->Status()->Atk(), 100);
  EXPECT_TRUE(battle->DataWorld->StageBonuses().empty());
}

}  // namespace
}  // namespace Korvane
