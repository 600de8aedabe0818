/*
 * Runs small behaviour trees written as JSON and compares the order in which their tasks start and
 * stop. Note tasks write into the global string happened and end as the global map outcomes tells
 * them, so a test steers a tree by changing outcomes between frames. NotesOf empties the string,
 * runs some frames and returns what was written in them. Other tests run real enemy tasks under
 * different time scales, or read the trees kept in the sandbox folder.
 */
#include "battle/ai/nc_move_base.h"
#include "battle/ai/nc_wait_sync_manager.h"
#include "battle/ai/tree_node.h"
#include "engine/io/files.h"
#include "support/battle_test.h"

namespace Korvane {
namespace {

std::string happened;
std::map<std::string, std::string> outcomes;  // by name: "yes", "no", or "wait" for one that goes on

// Notes its start and its end.
struct Note final : ActionTask {
  MIXED_RECORD(Note)
  FIELDS((std::string, name))
 protected:
  void OnStarted() override { happened += name + " "; }
  void OnTick() override {
    // A name that is missing from outcomes gets an empty entry here, so it ends as a failure.
    if (outcomes[name] != "wait") End(outcomes[name] == "yes");
  }
  void OnStopped() override { happened += "/" + name + " "; }
  void OnResumed() override { happened += "+" + name + " "; }
};
REGISTER_MIXED_RECORD(Note);

// The attack comes once the ground is full, and the warning's own time would begin only then.
void ExpectFullWhenItStrikes(const Value& node, const std::string& file) {
  // The default of 1 makes a missing WarningTime fail just as a positive one does.
  if (node["class"].AsString() == "NcWarningGround" && node["FillTime"].AsDouble() > 0)
    EXPECT_EQ(node["WarningTime"].AsDouble(1), 0) << file;
  for (auto& [name, member] : node.AsMembers()) ExpectFullWhenItStrikes(member, file);
  for (auto& each : node.AsList()) ExpectFullWhenItStrikes(each, file);
}

TEST(SampleTreesTest, GroundFillsUntilItIsStruck) {
  const std::string folder = "sandbox/content/Resources/BehaviourTree";
  for (auto& file : Files::List(folder, true))
    ExpectFullWhenItStrikes(ParseJson(*Files::Read(folder + "/" + file)), file);
}

class BehaviourTreeTest : public BattleTest {
 protected:
  // The map is global and outlives a test, so it is set anew for each one.
  BehaviourTreeTest() { outcomes = {{"a", "yes"}, {"b", "yes"}, {"c", "yes"}}; }

  // Whatever was noted between two calls, such as the stop of a replaced tree, is wiped before the
  // frames run.
  static std::string NotesOf(int frames) {
    happened.clear();
    for (int i = 0; i < frames; ++i) Loop::Frame();
    return happened;
  }
  static Shared<BehaviourTree> Tree(std::string_view json) {
    auto tree = std::make_shared<BehaviourTree>();
    tree->Root = ParseJson(json);
    return tree;
  }
  void Run(std::string_view json) { owner.StartBehaviour(Tree(json)); }
  // A bare JSON member without outer braces. The callers splice it into an object with
  // fmt::format, which is why their own braces are doubled.
  static constexpr auto children =
      R"("children": [{"class": "Note", "name": "a"}, {"class": "Note", "name": "b"},
                                                   {"class": "Note", "name": "c"}])";

  BehaviourTreeOwner& owner = Object::Create("Somebody").Add<BehaviourTreeOwner>();
};

TEST_F(BehaviourTreeTest, SequencesEndWithAFailureAndSelectorsWithASuccess) {
  Run(fmt::format(R"({{"class": "Sequence", {}}})", children));
  EXPECT_EQ(NotesOf(1), "a /a b /b c /c ");
  // The tree starts over in the next frame, so the same run picks up the changed outcome: b fails
  // and c is not reached.
  outcomes["b"] = "no";
  EXPECT_EQ(NotesOf(1), "a /a b /b ");
  Run(fmt::format(R"({{"class": "Selector", {}}})", children));
  outcomes["a"] = "no";
  EXPECT_EQ(NotesOf(1), "a /a b /b c /c ");
}

TEST_F(BehaviourTreeTest, ATaskGoesOnUntilItEndsOrSomethingMoreImportantComes) {
  outcomes = {{"a", "no"}, {"b", "wait"}, {"c", "yes"}};
  Run(fmt::format(R"({{"class": "Selector", {}}})", children));
  // While b goes on, a plain selector does not ask a again, so three frames leave a single trace
  // of it.
  EXPECT_EQ(NotesOf(3), "a /a b ");
  owner.StopBehaviour();
  EXPECT_EQ(NotesOf(2), "");

  Run(fmt::format(R"({{"class": "Selector", "dynamic": true, {}}})", children));
  // A dynamic selector asks a in every frame: the first gives "a /a b ", the second only "a /a "
  // because b is still running.
  EXPECT_EQ(NotesOf(2), "a /a b a /a ");
  outcomes["a"] = "yes";
  // Once a succeeds it takes over, and b is stopped after a has ended.
  EXPECT_EQ(NotesOf(1), "a /a /b ");
}

TEST_F(BehaviourTreeTest, APauseIsTold) {
  outcomes["a"] = "wait";
  Run(R"({"class": "Note", "name": "a"})");
  EXPECT_EQ(NotesOf(1), "a ");
  owner.PauseBehaviour();
  EXPECT_EQ(NotesOf(2), "");
  owner.StartBehaviour();
  // Going on after a pause resumes the running task and does not start it a second time, hence "+a
  // " and no "a ".
  EXPECT_EQ(NotesOf(2), "+a ");
  owner.RestartBehaviour();
  EXPECT_EQ(NotesOf(1), "a ");
}

TEST_F(BehaviourTreeTest, AChanceThatFailsGivesWayToTheOthers) {
  outcomes = {{"a", "no"}, {"b", "no"}, {"c", "yes"}};
  Run(fmt::format(
      R"({{"class": "NcProbabilityWithRepeatOffsetSelector", "childWeights": [100, 100, 1], {}}})",
      children));
  // The result is dropped because happened still holds the same text. With a weight of 1 against
  // 100 and 100, c is rarely drawn first; it gets its turn because a and b fail.
  NotesOf(6);
  EXPECT_THAT(happened, testing::HasSubstr("c /c"));
}

// As long as "c" can't, the others take turns; once it can, it is next.
TEST_F(BehaviourTreeTest, WhatHasNeverBeenShownComesFirst) {
  // Several runs, so that one lucky order can't pass for the rule.
  for (int run = 0; run < 8; ++run) {
    outcomes["c"] = "no";
    Run(fmt::format(R"({{"class": "Repertoire", {}}})", children));
    for (int i = 0; i < 10; ++i)
      EXPECT_THAT(NotesOf(2), testing::AllOf(testing::HasSubstr("a /a"), testing::HasSubstr("b /b")));
    outcomes["c"] = "yes";
    EXPECT_EQ(NotesOf(1), "c /c ");
  }
  std::set<std::string> shown;
  // Each run above ended by showing c, so c must not be the first to come now.
  std::string last = "c /c ";
  for (int i = 0; i < 20; ++i) {
    auto next = NotesOf(1);
    // exchange returns the notes of the frame before and stores the new ones, so each frame is
    // compared with its predecessor.
    EXPECT_NE(next, std::exchange(last, next));
    shown.insert(next);
  }
  EXPECT_EQ(shown.size(), 3);
}

TEST_F(BehaviourTreeTest, EnemiesWaitForEachOther) {
  NcWaitSyncManager barriers;
  for (int i = 0; i < 3; ++i) barriers.Register("Pack");
  // Waiting yields the number of a round. With three registered and two waiting it stays open;
  // when the third leaves, two of two are there and it is complete.
  int first = barriers.Wait("Pack");
  EXPECT_EQ(barriers.Wait("Pack"), first);
  EXPECT_FALSE(barriers.IsSyncComplete("Pack", first));
  barriers.Unregister("Pack");  // one has died
  EXPECT_TRUE(barriers.IsSyncComplete("Pack", first));
  // A wait after completion opens a new round, while the finished one goes on counting as
  // complete.
  int second = barriers.Wait("Pack");
  EXPECT_FALSE(barriers.IsSyncComplete("Pack", second));
  EXPECT_TRUE(barriers.IsSyncComplete("Pack", first));
}

TEST_F(BehaviourTreeTest, ImmunityRunsOutWhileTheTreeIsPaused) {
  auto& enemy = AddEnemy();
  enemy.TreeOwner()->StartBehaviour(Tree(R"({"class": "NcIgnoreDamageByTime", "Time": 1})"));
  Loop::Run(0.1);
  // The pause comes after 0.1 of 1 second. At 0.6 the immunity still holds, and at 1.2 it is gone
  // although the logic was not resumed.
  enemy.PauseLogic();
  Loop::Run(0.5);
  EXPECT_TRUE(enemy.IgnoreHitDamage);
  Loop::Run(0.6);
  EXPECT_FALSE(enemy.IgnoreHitDamage);
}

// Whatever it does takes as much of its side's time, and leads as far.
TEST_F(BehaviourTreeTest, ASlowedEnemyDoesTheSameInItsOwnTime) {
  constexpr const char* tasks[] = {
      R"({"class": "Wait", "Time": 0.5})",
      R"({"class": "NcRotateAround", "Time": 0.5, "Speed": 100})",
      R"({"class": "NcMoveDirection", "Direction": [1, 0, 0], "StopType": "Time", "StopTime": 0.5})",
      R"({"class": "NcMoveToPosition", "Position": [1, 0, 0], "SpeedRate": 1, "LookAtDirection": false})",
      R"({"class": "Selector", "children": [
          {"class": "NcTimeOut", "timeout": 0.5, "child": {"class": "Wait", "Time": 9}}, {"class": "Wait", "Time": 0}]})",
  };
  AddGrids();
  auto& enemy = AddEnemy();
  auto& tree = *enemy.TreeOwner();
  // The closing note goes on without end, so the sequence does not start over and its first sign
  // marks the end of the task before it.
  outcomes["a"] = "wait";
  for (auto* task : tasks) {
    float seconds = 0, angle = 0;
    glm::vec3 place{0};
    // Scale 1 has to come first, since it supplies the time, angle and place that the slower runs
    // are compared with.
    for (float scale : {1.0f, 0.5f, 0.1f}) {
      SetTimeScale(E_Team::Enemy, scale);
      enemy.Host().SetPosition({0, 0, 0});
      enemy.Host().SetAngles({0, 0, 0});
      Loop::Run(0.1);
      tree.StartBehaviour(Tree(fmt::format(
          R"({{"class": "Sequence", "children": [{}, {{"class": "Note", "name": "a"}}]}})", task)));
      // Counted in the enemy's own time: at scale 0.1 a wait of 0.5 takes about 5 seconds of the
      // loop but still adds up to 0.5. The limit of 10 ends the loop for a task that doesn't
      // finish.
      float passed = 0;
      while (NotesOf(1).empty() && passed < 10) passed += BattleTime::GetDeltaTime(E_Team::Enemy);
      if (scale == 1) {
        seconds = passed;
        angle = enemy.Host().Angles().y;
        place = enemy.Position();
      }
      EXPECT_NEAR(passed, seconds, 0.05f) << task << " at " << scale;
      EXPECT_NEAR(enemy.Host().Angles().y, angle, 5) << task << " at " << scale;
      EXPECT_LT(glm::distance(enemy.Position(), place), 0.15f) << task << " at " << scale;
    }
  }
}

TEST_F(BehaviourTreeTest, AStoppedRunDoesNotEndTheNext) {
  auto& tree = *AddEnemy().TreeOwner();
  tree.StartBehaviour(Tree(R"({"class": "Sequence", "children": [
      {"class": "NcPlayAnimationWithDefaultName", "AnimationClipName": "Win", "EndDelay": 1},
      {"class": "Note", "name": "a"}]})"));
  NotesOf(40);
  tree.RestartBehaviour();
  // A run needs between 40 and 70 frames. The end of the first one would therefore fall inside
  // these 40, which reach frame 80 counted from its start, and must not be taken for the end of
  // the second.
  EXPECT_EQ(NotesOf(40), "");
  EXPECT_EQ(NotesOf(30), "a /a ");
}

TEST_F(BehaviourTreeTest, ATaskInTheWrongTreeIsAnError) {
  // The owner here is a plain object without a character, which this task needs.
  Run(R"({"class": "NcIgnoreStun"})");
  Loop::Frame();
  EXPECT_TRUE(Logged("no GoCharacterBase here"));
}

TEST_F(BehaviourTreeTest, FarPlacesAreNotBehindWalls) {
  AddBox(Layer::Wall, {0, 0, 1}, {16, 2, 0.5f});
  AddGrids();
  // The place is drawn by chance, so one good draw would prove little.
  for (int i = 0; i < 50; ++i) {
    auto place = PickFarNode({0, 0, 0}, {0, 0, 0}, 5000).value();
    EXPECT_LT(place.z, 1);
    EXPECT_GT(glm::length(place), 2.5f);
  }
}

TEST_F(BehaviourTreeTest, EveryTreeOfTheSandboxReads) {
  int read = 0;
  for (auto& file : Files::List("sandbox/content", true)) {
    if (!IsFileOf(AssetKind::Tree, file)) continue;
    EXPECT_TRUE(DecodeAsset(AssetKind::Tree, *Files::Read("sandbox/content/" + file), file)) << file;
    ++read;
  }
  // Keeps the test from passing when the folder is empty or not found.
  EXPECT_GE(read, 7);
}

}  // namespace
}  // namespace Korvane
