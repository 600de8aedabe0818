/*
 * Moves between scenes through SceneManager and checks which steps run, in which order, and what
 * is left after a failure. The presenters of all scenes log their steps into one static list, and
 * one of them can be told by name to fail. The fixture writes a scene file for each presenter that
 * is loaded and sets up "ScEntry" as the scene to leave first. Go starts a move, Finish turns
 * frames until its task is done, and the tests then look at the log, the current scene and the
 * number of scenes.
 */
#include "framework/presentation/scene/scene_manager.h"

#include "engine/object/scenes.h"
#include "engine_test.h"
#include "framework/data/config/config.h"
#include "framework/presentation/input/input_block_controller.h"
#include "support/temp_folder.h"

namespace Tarsel {
namespace {

using testing::ElementsAre;

// Tells what happens to it, and fails or waits where it is told to.
class TestPresenter : public SceneBase {
  COMPONENT(TestPresenter, SceneBase)
 public:
  static inline std::vector<std::string> steps;
  static inline std::string failAt;

  Task<> InitializeAsync() override { return Step("init"); }
  Task<> StartSceneOutLoadAsync() override { return Step("leave"); }
  Task<> OpenAsync() override { return Step("open"); }
  Task<> CloseAsync() override { return Step("close"); }
  Task<> FinishOpenAsync() override { return Step("ready"); }
  Task<> FinishSceneInLoadAsync() override { return Step("end"); }

 private:
  Task<> Step(std::string step) {
    // The host's name comes first, so "init" in the shop becomes "ScShop init"; failAt has to hold
    // that full text.
    step = Host().Name() + " " + step;
    steps.push_back(step);
    // The step is logged before this wait and fails after it, so a failing step is in the list
    // too. The wait also gives other moves a chance to cut in, which they must not do.
    co_await NextFrame();
    if (step == failAt) throw std::runtime_error("broken");
  }
};

class ScLobbyPresenter : public TestPresenter {
  COMPONENT(ScLobbyPresenter, TestPresenter)
};
class ScShopPresenter : public TestPresenter {
  COMPONENT(ScShopPresenter, TestPresenter)
};
class ScHeroPresenter : public TestPresenter {
  COMPONENT(ScHeroPresenter, TestPresenter)
};
REGISTER_COMPONENT(TestPresenter);
REGISTER_COMPONENT(ScLobbyPresenter);
REGISTER_COMPONENT(ScShopPresenter);
REGISTER_COMPONENT(ScHeroPresenter);

class ShopStarter : public DebugStarterBase<ScShopPresenter> {
  COMPONENT(ShopStarter, DebugStarterBase<ScShopPresenter>)
};
REGISTER_COMPONENT(ShopStarter);

class SceneManagerTest : public EngineTest {
 protected:
  SceneManagerTest() {
    Config::SetInstance(std::make_shared<Config>());
    // For "ScLobby" this writes an object of that name with a component "ScLobbyPresenter", so the
    // names must fit the classes registered above. The doubled braces are how fmt writes a single
    // one.
    for (std::string name : {"ScLobby", "ScShop", "ScHero"})
      Files::Write(_folder / ("shipped/Resources/Scenes/" + name + ".scene.json"),
                   fmt::format(R"({{"objects": [{{"name": "{0}", "{0}Presenter": {{}}}}]}})", name));
    Object::Create("ScEntry").Add<TestPresenter>();
    // Both are static and outlive a test, so the traces of the one before have to go.
    TestPresenter::steps.clear();
    TestPresenter::failAt.clear();
  }
  ~SceneManagerTest() override {
    // The manager and the config are static as well. They are reset here, while the folder and the
    // engine of the base class still exist.
    SceneManager::Reset();
    Config::SetInstance(nullptr);
  }

  // Whether it succeeded.
  static bool Finish(Task<> task) {
    // A move that hangs fails after 100 frames instead of stopping the whole run. Input has to be
    // free again afterwards, whether the move succeeded or not.
    for (int i = 0; i < 100 && !task.Done(); ++i) Loop::Frame();
    EXPECT_TRUE(task.Done());
    EXPECT_FALSE(InputBlockController::IsBlocking());
    return !task.Failed();
  }
  template <class T>
  static bool Go() {
    return Finish(SceneManager::LoadSceneAsync<T>());
  }
  static std::string Now() { return SceneManager::CurrentScene()->sceneObject().Name(); }
  // Empties the log as it hands it out, so the next call gives only what came since.
  static std::vector<std::string> Steps() { return std::exchange(TestPresenter::steps, {}); }

 private:
  TempFolder _folder;
};

TEST_F(SceneManagerTest, AMoveRunsItsStepsInOrder) {
  auto initializer = [](ScLobbyPresenter& lobby) -> Task<> {
    TestPresenter::steps.push_back(lobby.sceneObject().Name() + " prepared");
    return Task<>::FromResult();
  };
  ASSERT_TRUE(Finish(SceneManager::LoadSceneAsync<ScLobbyPresenter>(initializer)));
  // The old scene is closed only after the new one is open, so up to then there is still a scene
  // to fall back on.
  EXPECT_THAT(Steps(), ElementsAre("ScEntry leave", "ScLobby init", "ScLobby prepared", "ScLobby open",
                                   "ScEntry close", "ScLobby ready", "ScLobby end"));
  EXPECT_EQ(Scenes::Count(), 1);
  EXPECT_TRUE(SceneManager::CurrentScene()->IsInitialized());
}

TEST_F(SceneManagerTest, BackReopensTheSceneBefore) {
  Go<ScLobbyPresenter>();
  Go<ScShopPresenter>();
  Go<ScHeroPresenter>();
  Go<ScHeroPresenter>();
  // The way here is lobby, shop, hero, hero. A plain step back would meet the other hero, this one
  // goes on to the shop.
  ASSERT_TRUE(Finish(SceneManager::BackNoRepeatAsync()));  // past both heroes
  EXPECT_EQ(Now(), "ScShop");
  ASSERT_TRUE(Finish(SceneManager::BackAsync()));
  EXPECT_EQ(Now(), "ScLobby");
  EXPECT_FALSE(SceneManager::CanBack());

  Go<ScShopPresenter>();
  Go<ScHeroPresenter>();
  ASSERT_TRUE(Finish(SceneManager::BackToAsync<ScLobbyPresenter>()));
  EXPECT_EQ(Now(), "ScLobby");
  Go<ScShopPresenter>();
  Go<ScLobbyPresenter>();  // the lobby begins a new way
  EXPECT_FALSE(SceneManager::CanBack());
}

TEST_F(SceneManagerTest, NoWayBackChangesNothing) {
  Go<ScLobbyPresenter>();
  Go<ScShopPresenter>();
  // The hero was never visited, so there is nothing to go back to. The move fails without using up
  // the entry for the lobby.
  EXPECT_FALSE(Finish(SceneManager::BackToAsync<ScHeroPresenter>()));
  EXPECT_EQ(Now(), "ScShop");
  EXPECT_TRUE(SceneManager::CanBack());
}

TEST_F(SceneManagerTest, AFailureLeavesTheOldSceneAndTheWayBack) {
  Go<ScLobbyPresenter>();
  // The three points lie before the shop opens, while it opens, and after it when the lobby
  // already closes. In each case the shop has to be removed again and the lobby stays.
  for (auto* step : {"ScShop init", "ScShop open", "ScLobby close"}) {
    TestPresenter::failAt = step;
    EXPECT_FALSE(Go<ScShopPresenter>()) << step;
    EXPECT_EQ(Now(), "ScLobby") << step;
    EXPECT_EQ(Scenes::Count(), 1) << step;
  }
  TestPresenter::failAt.clear();
  ASSERT_TRUE(Go<ScShopPresenter>());
  TestPresenter::failAt = "ScLobby init";
  // Going back initializes the lobby anew, so it can fail there. The entry must survive this, or
  // the second try would find no way.
  EXPECT_FALSE(Finish(SceneManager::BackAsync()));
  TestPresenter::failAt.clear();
  ASSERT_TRUE(Finish(SceneManager::BackAsync()));
  EXPECT_EQ(Now(), "ScLobby");
}

TEST_F(SceneManagerTest, MovesOfOneFrameRunOneAfterTheOther) {
  Go<ScLobbyPresenter>();
  auto shop = SceneManager::LoadSceneAsync<ScShopPresenter>();
  // Asked for before a frame has passed, so it has to wait until the shop's move has ended.
  auto hero = SceneManager::LoadSceneAsync<ScHeroPresenter>();
  EXPECT_TRUE(Finish(WhenAll(shop, hero)));
  auto steps = Steps();
  EXPECT_LT(std::ranges::find(steps, "ScShop end"), std::ranges::find(steps, "ScHero init"));
  EXPECT_EQ(Now(), "ScHero");
  EXPECT_EQ(Scenes::Count(), 1);
  // The shop counts as visited although the next move was already waiting when it opened.
  ASSERT_TRUE(Finish(SceneManager::BackAsync()));
  EXPECT_EQ(Now(), "ScShop");
}

TEST_F(SceneManagerTest, ThereIsAWayBackToASceneThatWasStartedOnItsOwn) {
  // The shop is put up by hand here, without a move that could have noted it.
  Object::Create("ScShop").Add<ScShopPresenter>().Host().Add<ShopStarter>();
  Loop::Run(0.2);
  ASSERT_TRUE(Go<ScHeroPresenter>());
  ASSERT_TRUE(Finish(SceneManager::BackAsync()));
  EXPECT_EQ(Now(), "ScShop");
}

}  // namespace
}  // namespace Tarsel
