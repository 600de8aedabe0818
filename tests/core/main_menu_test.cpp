/*
 * Runs a MainMenuManager against two fake views that write the calls they get into one shared
 * list, so that a test can check what reached them and in which order. A fake loader builds the
 * views and picks the component by the end of the path asked for. The fixture empties the list
 * before it initializes the manager, then sets the scene the first menu belongs to.
 */
#include "core/main_menu/main_menu_manager.h"

#include "core/app.h"
#include "engine/core/loop.h"
#include "engine/templates/template.h"
#include "engine_test.h"
#include "userdata/account/user_data_model.h"

namespace Korvane {
namespace {

using testing::ElementsAre;

// Global, because the loader makes the views and the tests hold no pointer to them. It outlives a
// test, hence the clearing in the fixture.
std::vector<std::string> steps;

class TestHeader : public Component, public ISceneHeaderView {
  COMPONENT(TestHeader, Component)
 public:
  void Initialize(SceneHeaderViewModel model) override { _model = std::move(model); }
  const SceneHeaderViewModel& HeaderModel() const override { return _model; }
  void PlayAnimation(bool isShow) override { steps.push_back(isShow ? "header in" : "header out"); }
  void Stop() override { steps.push_back("header stops"); }

 private:
  SceneHeaderViewModel _model;
};

class TestMenu : public Component, public ICommonMenuView {
  COMPONENT(TestMenu, Component)
 public:
  Button* BackButton() const override { return nullptr; }
  Task<> InitializeAsync(E_Scene scene) override {
    // Keeps the menu unready for 0.2 s, so that a second wish can arrive in the meantime.
    co_await Delay(0.2);
    steps.push_back("menu of " + EnumName(scene));
  }
  bool PlayCommonSimpleMenu(E_Scene scene) override { return scene == E_Scene::ScLobby; }
  void PlayAnimation(std::string triggerName) override { steps.push_back(triggerName); }
  void RestartAnimation() override { steps.push_back("again"); }
};
REGISTER_COMPONENT(TestHeader);
REGISTER_COMPONENT(TestMenu);

struct MenuAssets : IAssetLoader {
  Task<AssetRef> LoadAsync(std::string path, AssetKind) override {
    // The name is what follows the last slash, which FindAnywhere looks for later. Without a
    // slash, npos + 1 is 0 and the whole path becomes the name.
    auto view = Object::CreateAsleep(path.substr(path.rfind('/') + 1));
    if (path.ends_with("SceneHeaderView")) view->Add<TestHeader>();
    if (path.ends_with("CommonMenuView")) view->Add<TestMenu>();
    co_return std::make_shared<Template>(view);
  }
};

class MainMenuTest : public EngineTest {
 protected:
  MainMenuTest() {
    steps.clear();
    menu->InitializeAsync(std::make_shared<MenuAssets>()).Get();
    menu->Scene = E_Scene::ScShop;
  }
  std::shared_ptr<MainMenuManager> menu = std::make_shared<MainMenuManager>();
};

TEST_F(MainMenuTest, TheLastWishCounts) {
  menu->ShowCommonMenu(true);
  menu->ShowCommonMenu(false);
  Loop::Run(0.5);
  // Both wishes fall into the 0.2 s of preparation. The first leaves no "Appear" behind, and the
  // menu is prepared once.
  EXPECT_THAT(steps, ElementsAre("Disappear", "menu of ScShop"));
  menu->ShowCommonMenu(true);
  Loop::Run(0.5);
  EXPECT_EQ(steps.back(), "Appear");

  steps.clear();
  menu->ShowHeaderMenu(false);
  menu->ShowMenu(true, false);
  EXPECT_FALSE(Object::FindAnywhere("CommonMenuView"));
  EXPECT_TRUE(Object::FindAnywhere("SceneHeaderView"));
  menu->Scene = E_Scene::ScLobby;
  menu->RestartMenu(false, true);
  EXPECT_THAT(steps, ElementsAre("header out", "header stops", "again"));
  menu->ShowHeaderView(true);
  EXPECT_EQ(steps.back(), "header in") << "the next scene has it again, however the last one was left";
}

TEST_F(MainMenuTest, EverybodyChangesWhatTheHeaderShows) {
  RepositoryMain::Instance().User.Set({.Gold = 5});
  App::MainMenu = menu;
  EXPECT_EQ(GetHeaderUserModel()->Gold, 5) << "the account's own, for want of a header";
  auto user = std::make_shared<UserDataModel>(UserDataEntity());
  menu->InitializeHeaderMenu({.User = user});
  // Compares pointers: the header hands out the very model it was given, so a change made through
  // it is seen by all who hold it.
  EXPECT_EQ(GetHeaderUserModel(), user);
  App::MainMenu = nullptr;
  RepositoryMain::Reset();
}

}  // namespace
}  // namespace Korvane
