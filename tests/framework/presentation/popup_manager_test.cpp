/*
 * Opens dialogs, toasts and single popups through a PopupManager and checks that the waiting tasks
 * end with the right answer and that nothing stays behind. The fixture sets the file folders
 * first, then waits until the manager is ready. Its helpers look at the popup opened last and tap
 * children of it by path. Tests run frames between the steps, since opening and closing are not
 * finished at once.
 */
#include "framework/presentation/popup/popup_manager.h"

#include "engine/draw/screen.h"
#include "engine/io/device.h"
#include "engine/ui/canvas_group.h"
#include "framework/presentation/input/input_block_controller.h"
#include "framework/presentation/popup/popup_parts.h"
#include "framework/presentation/popup/popup_system.h"
#include "support/interface_test.h"
#include "support/temp_folder.h"

namespace Tarsel {
namespace {

using testing::ElementsAre;

// The game's own templates of dialogs and toasts.
class PopupManagerTest : public InterfaceTest {
 protected:
  PopupManagerTest() {
    Files::SetFolders(_folder / "own", "sandbox/content");
    auto loader = std::make_shared<ResourcesAssetLoader>();
    popups = std::make_unique<PopupManager>(loader);
    popups->InitializeAsync().Get();
  }

  template <class T>
  T* Open() const {
    // Null when nothing is open, and also when the last popup is not a T.
    return dynamic_cast<T*>(popups->OpenPopups().empty() ? nullptr : popups->OpenPopups().back().Get());
  }
  // Needs an open popup that has this path; neither is checked, so a test must give the dialog
  // time to open first.
  void TapChild(std::string_view path) { Tap(*Open<PopupBase>()->Host().Find(path)); }
  static void Frames(int count) {
    for (int i = 0; i < count; ++i) Loop::Frame();
  }

  std::unique_ptr<PopupManager> popups;

 private:
  TempFolder _folder;
};

TEST_F(PopupManagerTest, AYesNoDialogGivesTheAnswer) {
  struct {
    std::function<void()> close;
    bool answer;
  } cases[] = {{[&] { TapChild("Window/Buttons/Yes"); }, true},
               {[&] { TapChild("Window/Buttons/No"); }, false},
               {[&] { EXPECT_TRUE(popups->IsEnableClose()); }, false},
               {[&] { popups->CloseAllPopup(); }, false}};
  for (auto& [close, answer] : cases) {
    auto asked = popups->ShowYesNoAsync("Leave the tower?");
    Frames(20);
    ASSERT_TRUE(Open<PopupSystem>());
    EXPECT_FALSE(asked.Done());
    close();
    Frames(2);
    ASSERT_TRUE(asked.Done());
    EXPECT_EQ(asked.Get(), answer);
    EXPECT_FALSE(popups->IsOpenedPopup());
    // With the dialog open the same call returned true and closed it as a No; with nothing open it
    // returns false.
    EXPECT_FALSE(popups->IsEnableClose());  // left to the scene
  }
}

TEST_F(PopupManagerTest, WhoTapsOnMeanwhileDoesNotCloseAPopupUnread) {
  auto& canvas = Object::Create("Canvas");
  canvas.Add<Canvas>();
  auto& popup = Element("Popup", &canvas).Add<PopupPlain>();
  popup._outsideButton = &Element("Outside", &popup.Host()).Add<Button>();
  popup.Initialize(*popups, nullptr);
  auto shown = popup.ShowAndWaitAsync();
  auto tap = [&] { Tap(popup._outsideButton->Host()); };
  Loop::Run(0.2);
  // At 0.2 after the showing a tap is too early and is ignored; at 0.4 the same tap closes the
  // popup.
  tap();
  EXPECT_FALSE(shown.Done());
  Loop::Run(0.2);
  tap();
  EXPECT_TRUE(shown.Done());
}

TEST_F(PopupManagerTest, OneDialogAnswersAllErrorsOfACode) {
  auto first = popups->AskErrorAsync({.desc = "Old version"}, 7);
  auto second = popups->AskErrorAsync({.desc = "Old version"}, 7);
  auto other = popups->AskErrorAsync({.desc = "Maintenance"}, 8);
  Frames(20);
  // Both questions of code 7 share a dialog, so three tasks make two popups.
  EXPECT_EQ(popups->OpenPopups().size(), 2u);
  // The dialog of code 8 was opened last and gets the Yes; the No then goes to the one below and
  // answers both tasks of code 7.
  TapChild("Window/Buttons/Yes");
  TapChild("Window/Buttons/No");
  Frames(2);
  EXPECT_FALSE(first.Get());
  EXPECT_FALSE(second.Get());
  EXPECT_TRUE(other.Get());
  // Code 7 has been answered and closed, so asking again must open a new dialog and not give the
  // old answer.
  auto again = popups->AskErrorAsync({.desc = "Old version"}, 7);
  Frames(2);
  EXPECT_TRUE(popups->IsOpenedPopup());
  popups->CloseAllPopup();
}

TEST_F(PopupManagerTest, TheNewestToastReplacesTheOlder) {
  auto first = popups->ShowToastMessageAsync("one");
  Frames(3);
  auto second = popups->ShowToastMessageAsync("two");
  Frames(3);
  // The replaced toast must end its task, or whoever awaits it would wait on.
  EXPECT_TRUE(first.Done());
  EXPECT_EQ(popups->OpenPopups().size(), 1u);
  Frames(150);
  EXPECT_TRUE(second.Done());
  EXPECT_FALSE(popups->IsOpenedPopup());
}

TEST_F(PopupManagerTest, AnInternetErrorGoesWithItsCause) {
  Device::Reachable().Set(Reachability::Offline);
  auto shown = popups->ShowErrorAsync("Network", "No connection");
  auto ignored = popups->ShowErrorAsync("Network", "No connection");
  Frames(5);
  EXPECT_EQ(popups->OpenPopups().size(), 1u);
  // Nobody taps here: the return of the connection closes the popup and ends both tasks, also the
  // one that opened none of its own.
  Device::Reachable().Set(Reachability::Verified);
  Frames(3);
  EXPECT_TRUE(shown.Done() && ignored.Done());
  EXPECT_FALSE(popups->IsOpenedPopup());
}

TEST_F(PopupManagerTest, AMissingPopupLeavesNothingBehind) {
  EXPECT_EQ(popups->CreateAsync("PopupNowhere").Get(), nullptr);
  EXPECT_TRUE(Logged("Prefab not found : Prefabs/UI/Popup/PopupNowhere"));
  // Its file is there, but nothing here knows its class.
  auto roots = Scenes::Active().Roots().size();
  EXPECT_EQ(popups->CreateLoadingRoomAsync().Get(), nullptr);
  // The same number of roots means that no half-made object was left in the scene.
  EXPECT_EQ(Scenes::Active().Roots().size(), roots);
  EXPECT_FALSE(popups->IsShowLoading());
  // A load that fails must also give back the loading display and the input, or the player would
  // stay locked out.
  EXPECT_FALSE(InputBlockController::IsBlocking());
}

TEST_F(PopupManagerTest, APopupsAnimationsPlayWhileTheGameStandsStill) {
  auto& frame = Object::Create("Frame");
  auto& fade = frame.Add<PopupAnimationAlpha>();
  auto& growth = frame.Add<PopupAnimationScale>();
  growth.smallScale = 0.5f;
  // No CanvasGroup is added in this test; the fade has to bring it, or this would read through
  // null.
  auto looks = [&] { return std::pair(frame.Get<CanvasGroup>()->alpha, frame.LocalScale().x); };
  // At scale 0 game time stands still, so the animations must run on real time. The scale is
  // global and is set back at the end.
  Time::SetScale(0);
  auto shown = WhenAll(fade.ShowAsync(), growth.ShowAsync());
  // The starting look must be there as soon as the calls return, before a frame has run, or the
  // popup would flash up in full.
  EXPECT_EQ(looks(), std::pair(0.0f, 0.5f));
  EXPECT_TRUE(fade.IsPlaying());
  Loop::Run(0.3);
  EXPECT_TRUE(shown.Done());
  EXPECT_EQ(looks(), std::pair(1.0f, 1.0f));
  auto hidden = WhenAll(fade.HideAsync(), growth.HideAsync());
  Loop::Run(0.3);
  EXPECT_EQ(looks(), std::pair(0.0f, 0.5f));
  EXPECT_FALSE(fade.IsActive() || fade.IsPlaying());
  Time::SetScale(1);
}

TEST_F(PopupManagerTest, AMissingPartOfAPopupIsToldOf) {
  auto* popup = popups->CreateAsync<PopupSystem>().Get();
  EXPECT_EQ(popup->AddComponentAsync<PopupButton>().Get(), nullptr);
  EXPECT_TRUE(Logged("not found prefab : PopupButton"));
  popups->RemovePopup(*popup);
}

TEST_F(PopupManagerTest, TheRaycasterIsThatOfTheOrdinaryPopups) {
  // Stops the test when there is no raycaster, since the next line goes through the pointer.
  ASSERT_TRUE(popups->PopupRaycaster());
  EXPECT_EQ(popups->PopupRaycaster()->Host().Name(), "PopupRoot");
}

}  // namespace
}  // namespace Tarsel
