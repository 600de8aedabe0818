/*
 * Checks which scene the player ends up in when moves overlap. The presenters here take a second
 * to initialize and note their scene's name in a shared list, so a test can ask for a second move
 * while the first still loads. The scenes are small files written to a temporary folder.
 * SceneManager and Config outlast a test, so the destructor resets both.
 */
#include "common/navigation/scene_move.h"

#include "engine/core/loop.h"
#include "engine/io/files.h"
#include "engine_test.h"
#include "framework/data/config/config.h"
#include "support/temp_folder.h"

namespace Korvane {
namespace {

// A scene whose loading takes a while.
class SlowPresenter : public SceneBase {
  COMPONENT(SlowPresenter, SceneBase)
 public:
  // Static because the loader makes the presenters and the test holds none of them. The fixture
  // clears it before each test.
  static inline std::vector<std::string> loaded;
  static inline bool isBack = false;
  Task<> InitializeAsync() override {
    loaded.push_back(Host().Name());
    isBack = ComesBackTo(ParseEnum<E_Scene>(Host().Name()));
    co_await Delay(1);
  }
};
class ScBattlePresenter : public SlowPresenter {
  COMPONENT(ScBattlePresenter, SlowPresenter)
};
class ScLobbyPresenter : public SlowPresenter {
  COMPONENT(ScLobbyPresenter, SlowPresenter)
};
class ScTitlePresenter : public SlowPresenter {
  COMPONENT(ScTitlePresenter, SlowPresenter)
};
// Scene files name their components as text, so a presenter must be registered before a scene can
// make it.
REGISTER_COMPONENT(SlowPresenter);
REGISTER_COMPONENT(ScBattlePresenter);
REGISTER_COMPONENT(ScLobbyPresenter);
REGISTER_COMPONENT(ScTitlePresenter);

class SceneMoveTest : public EngineTest {
 protected:
  SceneMoveTest() {
    Config::SetInstance(std::make_shared<Config>());
    // Doubled braces are literal ones. For ScLobby this gives {"objects": [{"name": "ScLobby",
    // "ScLobbyPresenter": {}}]}.
    for (std::string name : {"ScBattle", "ScLobby", "ScTitle"})
      Files::Write(_folder / ("shipped/Resources/Scenes/" + name + ".scene.json"),
                   fmt::format(R"({{"objects": [{{"name": "{0}", "{0}Presenter": {{}}}}]}})", name));
    Object::Create("ScReady").Add<SlowPresenter>();
    // Cleared after ScReady is set up, so that the starting scene is not counted among the loads.
    SlowPresenter::loaded.clear();
  }
  ~SceneMoveTest() override {
    SceneManager::Reset();
    Config::SetInstance(nullptr);
  }
  static std::string Now() { return SceneManager::CurrentScene()->sceneObject().Name(); }

 private:
  TempFolder _folder;
};

TEST_F(SceneMoveTest, ABattleThatLoadsWhileTheDayChangesIsNotLeft) {
  SceneManager::LoadSceneAsync({.presenter = "ScBattlePresenter"}).Forget();
  // Half a second falls within the one-second load, so the first ToLobby comes in mid-move and is
  // dropped. The same call works once the battle is there.
  Loop::Run(0.5);
  SceneMove::ToLobby();
  Loop::Run(5);
  EXPECT_EQ(Now(), "ScBattle");
  SceneMove::ToLobby();
  Loop::Run(5);
  EXPECT_EQ(Now(), "ScLobby");
}

TEST_F(SceneMoveTest, WhoIsOnHisWayToLogInIsNotLedToTheLobby) {
  SceneMove::ToTitle();
  Loop::Run(0.5);
  SceneMove::ToLobby();
  Loop::Run(5);
  EXPECT_EQ(Now(), "ScTitle");
}

TEST_F(SceneMoveTest, AllWhoAskForTheSameSceneAtOnceGetIntoItOnce) {
  // The plus turns the lambda into a plain function pointer, so that both entries of the list have
  // one type.
  for (auto move : {+[] { SceneMove::ToLobby(); }, &SceneMove::ToTitle}) {
    SlowPresenter::loaded.clear();
    // The calls come at 0, 0.3 and 0.6 seconds, before a load of one second can end.
    for (int i = 0; i < 3; ++i) {
      move();
      Loop::Run(0.3);
    }
    Loop::Run(5);
    EXPECT_THAT(SlowPresenter::loaded, testing::SizeIs(1));
  }
}

TEST_F(SceneMoveTest, OnlyTheWayBackComesBackToAScene) {
  // Loading the battle a second time is still a move forward, so it does not count as coming back.
  for (auto* presenter : {"ScBattlePresenter", "ScBattlePresenter", "ScTitlePresenter"}) {
    SceneManager::LoadSceneAsync({.presenter = presenter}).Forget();
    Loop::Run(5);
    EXPECT_FALSE(SlowPresenter::isBack) << presenter;
  }
  SceneManager::BackAsync().Forget();
  Loop::Run(5);
  EXPECT_EQ(Now(), "ScBattle");
  EXPECT_TRUE(SlowPresenter::isBack);
}

}  // namespace
}  // namespace Korvane
