/*
 * Checks which lesson a scene offers to a player of level 5 and how a cleared one reaches the
 * server. The fixture fills the tutorial table, and the tests write the cleared ids straight into
 * the shared GameDataManager, which the code under test reads. Clearing then goes through a fake
 * server, with frames run by hand until the task is done.
 */
#include "core/state/tutorials.h"

#include "api/mission/mission_endpoints.h"
#include "service_test.h"

namespace Korvane {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Update = Api::Mission::UpdateTutorialStatus::Request;

class TutorialsTest : public ServiceTest {
 protected:
  TutorialsTest() {
    RepositoryMain::Instance().User.Set({.Level = 5});
    rows.Add<TutorialMaster>({.Id = 1, .SceneName = "ScLobby", .Dialogue = "Hello"});
    rows.Add<TutorialMaster>({.Id = 2, .SceneName = "ScLobby", .WorldClearCheck = 7, .Dialogue = "World"});
    rows.Add<TutorialMaster>(
        {.Id = 3, .SceneName = "ScShop", .IsOptional = 1, .Dialogue = "Shop", .Level = 6});
    rows.Add<TutorialMaster>({.Id = 4, .SceneName = "ScGacha"});
    rows.Add<TutorialMaster>({.Id = 2081, .SceneName = "ScGacha", .Dialogue = "Late"});
  }
  // Whether it went well.
  static bool Clear(int id) {
    auto clearing = Tutorials::SetClearedTutorialIdAsync(id);
    Loop::Run(0.5);
    FramesUntil([&] { return clearing.Done(); });
    clearing.MarkObserved();
    return !clearing.Failed();
  }
  GameDataManager& state = GameDataManager::Instance();
};

TEST_F(TutorialsTest, ScenesShowTheirNextLesson) {
  EXPECT_EQ(Tutorials::GetCurrentTutorialScriptName("ScLobby"), "Hello");
  state.TutorialIds = {1};
  EXPECT_FALSE(Tutorials::IsTutorial("ScLobby"));
  EXPECT_TRUE(Tutorials::IsLevelTutorial("ScLobby"));
  state.LastClearGloomriftWorldId = 7;
  EXPECT_EQ(Tutorials::GetCurrentTutorialId("ScLobby"), 2);
  EXPECT_FALSE(Tutorials::IsLevelTutorial("ScShop"));
  EXPECT_FALSE(Tutorials::IsMandatoryTutorialComplete());
  state.TutorialIds = {1, 2, 4};
  EXPECT_TRUE(Tutorials::IsMandatoryTutorialComplete());
  // Lesson 2 is open, as world 7 is cleared, yet 4 has been cleared already, so a gap below the
  // highest cleared id is neither offered nor required.
  state.TutorialIds = {1, 4};
  EXPECT_FALSE(Tutorials::IsTutorial("ScLobby")) << "the table has gained that lesson since";
  EXPECT_TRUE(Tutorials::IsMandatoryTutorialComplete());
}

TEST_F(TutorialsTest, WhatTheServerMissedIsToldLater) {
  // With no answer set up the call fails, but 1 and 2 stay in the local list, so the next
  // clearing, of 3, sends all three.
  EXPECT_FALSE(Clear(2));
  EXPECT_THAT(state.TutorialIds, ElementsAre(1, 2));
  server.Answer<Update>({});
  EXPECT_TRUE(Clear(3));
  EXPECT_THAT(server.Last<Update>().TutorialIds, ElementsAre(1, 2, 3));
  EXPECT_TRUE(Clear(2081));
  // The server has accepted 1 to 3 by now, so 2081 brings just the skipped 4 along.
  EXPECT_THAT(server.Last<Update>().TutorialIds, ElementsAre(4, 2081));
  EXPECT_THAT(Told("attribution"),
              ElementsAre(R"(h4ct9d {"callback":{"tutorial":"clear"},"partner":{"tutorial":"clear"}})"));
  auto calls = server.Calls().size();
  EXPECT_TRUE(Clear(3));
  EXPECT_EQ(server.Calls().size(), calls);
}

TEST_F(TutorialsTest, ADeveloperSkipsThem) {
  Preferences::SetInt("ForceClearTutorialId", 3);
  EXPECT_TRUE(Clear(2));
  EXPECT_THAT(state.TutorialIds, ElementsAre(1, 2));
  EXPECT_THAT(server.Calls(), IsEmpty());
}

}  // namespace
}  // namespace Korvane
