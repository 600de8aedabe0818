/*
 * Follows enemies from appearing to dying, and checks what the battle asks about them: targets,
 * free places, the bosses' shared bar and hits in a row. Bodies of enemies that are gone are
 * handed out again, so several tests make sure that nothing of the last owner sticks to the next
 * one. Deaths take time, which is why the loop runs for some seconds between a kill and its
 * checks.
 */
#include "battle/characters/go_character_enemy.h"
#include "battle/gimmicks/go_drop_item.h"
#include "battle/rules/overlap_attack_manager.h"
#include "battle/stage/field_drop_manager.h"
#include "battle/stage/stage_background_manager.h"
#include "battle/stage/stage_manager.h"
#include "support/battle_test.h"

namespace Korvane {
namespace {

using testing::ElementsAre;

// Bound once to the manager the battle has at the start; a test that replaced it would still look
// at the old one.
struct EnemiesTest : BattleTest {
  EnemyManager& enemies = *battle->EnemyManager;
};

TEST_F(EnemiesTest, AreCountedFromComingToGoing) {
  std::string heard;
  enemies.OnSpawned.Subscribe([&] { heard += "spawned "; });
  enemies.OnEnemyDieBefore.Subscribe([&] { heard += "dying "; });
  enemies.OnEnemyDie.Subscribe([&] { heard += "dead "; });
  enemies.OnEnemyAllDie.Subscribe([&] { heard += "all"; });
  auto &first = AddEnemy(), &second = AddEnemy();
  // Has to be set before the kill, which is where the count of kills leaves summoned ones out.
  second.DataEnemy()->IsSummonedMonster = true;
  EXPECT_EQ(enemies.FieldEnemyCount(), 2);
  first.Status()->InstantKill();
  Loop::Run(6);
  EXPECT_TRUE(enemies.IsExistEnemy());
  EXPECT_EQ(enemies.KillCount(), 1);
  second.Status()->InstantKill();
  Loop::Run(6);
  EXPECT_EQ(heard, "spawned spawned dying dead dying dead all");
  EXPECT_EQ(enemies.KillCount(), 1);  // summoned ones don't count
  EXPECT_TRUE(enemies.FieldEnemies().empty());
  // The body is used again.
  EXPECT_TRUE(&AddEnemy() == &first || &AddEnemy() == &first);
}

TEST_F(EnemiesTest, ANewOneInAnOldBodyAimsAtNobodyYet) {
  auto &first = AddEnemy(), &other = AddEnemy();
  first.CurrentTargetForAI = &other;
  first.LookAtDirect({9, 0, 9}, true, true);
  enemies.ForceDisappear(first);
  Loop::Run(1);
  auto& again = AddEnemy();
  // Without the same body the checks below would pass without testing anything.
  ASSERT_EQ(&again, &first);
  EXPECT_NE(BattleUtil::GetTargetForAI(E_TargetForAI::CurrentTarget, &again), &other);
  EXPECT_EQ(again.LastLookTargetPosition, glm::vec3(0));
}

TEST_F(EnemiesTest, DisappearWithoutAWord) {
  int deaths = 0;
  enemies.OnEnemyDieBefore.Subscribe([&] { ++deaths; });
  // Takes the enemy off the field at once, without a frame in between, and reports no death.
  enemies.ForceDisappear(AddEnemy());
  EXPECT_EQ(enemies.FieldEnemyCount(), 0);
  EXPECT_EQ(deaths, 0);
}

TEST_F(EnemiesTest, BossesShareOneBar) {
  EXPECT_FLOAT_EQ(enemies.GetCombinedBossHpParam().Rate, 1);
  for (int hp : {1000, 500}) {
    auto row = EnemyRow("Boss" + std::to_string(hp));
    row.Grade = "Boss";
    row.HpMin = row.HpMax = hp;
    rows.Add<EnemyMaster>(row);
  }
  auto& first = AddEnemy("Boss1000");
  AddEnemy("Boss500");
  // 300 and 500 are left of 1000 and 500, so the bar shows 800 of 1500. A dead boss still counts
  // towards the maximum, or the bar would jump up when he falls. With no boss at all the rate is
  // 1.
  first.Status()->SetHp(300);
  auto hp = enemies.GetCombinedBossHpParam();
  EXPECT_EQ(hp.Hp, 800);
  EXPECT_EQ(hp.MaxHp, 1500);
  first.Status()->InstantKill();
  Loop::Run(6);
  EXPECT_EQ(enemies.GetCombinedBossHpParam().Hp, 500);
  EXPECT_EQ(enemies.GetCombinedBossHpParam().MaxHp, 1500);
}

TEST_F(EnemiesTest, AClipThatHoldsHoldsNoneOfTheDying) {
  auto boss = EnemyRow("Boss");
  boss.Grade = "Boss";
  rows.Add<EnemyMaster>(boss);
  for (auto* key : {"Slime", "Boss"}) {
    // A new graph for each pair, so the pause is put into one clip only: into the one played
    // before the kill, or into the one of dying.
    for (auto* holder : {"Rest", "Fall"}) {
      auto graph = std::make_shared<AnimatorGraph>(FromJson<AnimatorGraph>(R"({
        "Parameters": ["trigger Dead"],
        "Clips": {"Rest": {"Length": 1, "Loop": true}, "Fall": {"Length": 1}},
        "Layers": [{"States": [{"Name": "Idle", "Clip": "Rest"}, {"Name": "Dead", "Clip": "Fall"}],
                    "Any": [{"To": "Dead", "When": "Dead"}]}]})"));
      graph->Clips.at(holder).Events.push_back({.Function = "OnPauseEvent", .Time = 0.5f});
      graph->Finish();
      auto& enemy = AddEnemy(key);
      enemy.Animation()->Animator()->SetGraph(graph);
      // Passes the pause at 0.5, so with "Rest" the animation is already held when the kill comes.
      Loop::Run(1);
      enemy.Status()->InstantKill();
      Loop::Run(4);
      EXPECT_TRUE(enemies.FieldEnemies().empty()) << key << " held by " << holder;
    }
  }
}

TEST_F(EnemiesTest, TheNearestInSightIsTheTarget) {
  auto &hidden = AddEnemy("Slime", {0, 0, 4}), &far = AddEnemy("Slime", {5, 0, 0});
  Loop::Frame(0.1);
  // The first enemy is 4 away, the other 5, so it wins until the wall at 2 hides it. When the
  // visible one may not be aimed at, the hidden one is taken after all.
  EXPECT_EQ(BattleUtil::FindTarget(E_Team::Player, {}), &hidden);
  AddBox(Layer::Wall, {0, 0, 2}, {3, 3, 0.5f});
  EXPECT_EQ(BattleUtil::FindTarget(E_Team::Player, {}), &far);
  far.SetIgnoreTargeting(true);
  EXPECT_EQ(BattleUtil::FindTarget(E_Team::Player, {}), &hidden);
  EXPECT_EQ(BattleUtil::GetEnemiesWithinRange(E_Team::Player, {}, 4.2f).size(), 1u);
  // This search pays no heed to SetIgnoreTargeting: the enemy it finds is the one just excluded
  // above.
  EXPECT_EQ(enemies.GetClosestEnemy({9, 0, 0}), &far);
}

TEST_F(EnemiesTest, PlacesAreFreeAndInTheRoom) {
  auto stage = std::make_shared<StageManager>();
  battle->Stage = stage;
  stage->BackgroundManager->WorldBound = {{-5, -1, -5}, {5, 5, 5}};
  AddBox(Layer::Obstacle, {0, 0, 0}, {2, 1, 2});
  AddGrids({20, 20});
  std::vector<glm::vec3> room{{-5, 0, -5}, {-5, 0, 5}, {5, 0, 5}, {5, 0, -5}};
  NavigationGrid::Find("Default")->TagArea(room, 1);
  // A free place is given back unchanged. A point inside the box is moved out, at least 1 from the
  // middle, and one outside the room is brought back to its edge at 5.
  EXPECT_EQ(BattleUtil::GetNearestPosition({3, 0, 3}), glm::vec3(3, 0, 3));
  EXPECT_GE(glm::length(BattleUtil::GetNearestPosition({0.2f, 0, 0.3f})), 1);
  auto inside = BattleUtil::GetNearestPosition({40, 0, 0});
  EXPECT_NEAR(inside.x, 5, 0.01f);
  AddEnemy("Slime", {3, 0, 3});
  Loop::Frame(0.1);
  EXPECT_FALSE(BattleUtil::IsPositionAvailable({3, 0, 3}, 0.3f));
  // The enemy now stands on the place asked for, so the search goes one step of 1 aside.
  auto beside = BattleUtil::GetNearestPositionWithCheckSphere({3, 0, 3}, 0.3f);
  EXPECT_EQ(beside, glm::vec3(3, 0, 4));
}

TEST_F(EnemiesTest, HitsInARowAreCounted) {
  OverlapAttackManager counter;
  counter.InitializeAsync(battle->PrefabCache).Get();
  counter.Start();
  auto &first = AddEnemy(), &second = AddEnemy();
  EXPECT_FALSE(counter.CanOverlapAttack(7, first));
  counter.Attack(7, first, 1);
  EXPECT_EQ(counter.Attack(7, first, 1).Count(), 2);
  EXPECT_TRUE(counter.CanOverlapAttack(7, first));
  // A hit on another enemy starts the row again at 1. It lasts for the 1 second given with the
  // hit, so after 1.2 nothing is left.
  counter.Attack(7, second, 1);
  EXPECT_EQ(counter.GetOverlapCount(7), 1);
  Loop::Run(1.2);
  EXPECT_EQ(counter.GetOverlapCount(7), 0);

  counter.Attack(7, second, 1);
  enemies.ForceDisappear(second);
  auto& next = AddEnemy();  // with the same body
  ASSERT_EQ(&next, &second);
  // The counter has seen this very body before, but the enemy in it is new and must not take over
  // the other's row.
  EXPECT_FALSE(counter.CanOverlapAttack(7, next));
  Loop::Run(0.1);
  EXPECT_EQ(counter.GetOverlapCount(7), 0);
  counter.Clear();
}

}  // namespace
}  // namespace Korvane
