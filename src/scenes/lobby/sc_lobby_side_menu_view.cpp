/*
 * Decides which of the lobby's buttons the player sees, and brings in newly reached ones with an
 * effect. SetLobbyIconOpen compares his level and the last world cleared with the configuration
 * row of a button. During the lobby's lesson, a button reached just now goes into ActivateButtons
 * and stays hidden until ButtonActiveAnim shows it. OpenButtons can run at any later time, as it
 * passes over the buttons in that list.
 */
#include "scenes/lobby/sc_lobby_side_menu_view.h"

#include "core/analytics/attribution.h"
#include "core/state/tutorials.h"
#include "engine/anim/tween_animation.h"
#include "engine/core/loop.h"
#include "engine/templates/template.h"
#include "master/config_masters.h"
#include "master/mission_masters.h"
#include "userdata/device/user_game_save_data.h"
#include "userdata/shop/shop_model.h"
#include "userdata/state/game_data_manager.h"
#include "userdata/worlds/user_world_info_model.h"

namespace Korvane {

REGISTER_COMPONENT(ScLobbySideMenuView);

bool IsToBeAnnounced(const std::string& name) {
  auto condition = GlobalConfigMaster::GetDataAtJson<UnlockCondition>(name);
  auto user = UserDataUseCase().GetModel();
  // The level has to be reached, but the world has to match. For a row with level 5 and world 3, a
  // player of level 7 is told while world 3 is his last, and no longer once it is world 4. A
  // missing row or user gives false before anything is read from it.
  return condition && user && condition->WorldID != 0 && user->Level >= condition->AccountLevel &&
         GameDataManager::Instance().LastClearGloomriftWorldId == condition->WorldID &&
         std::ranges::count(UserGameSaveData::Instance().AnnouncedContents, name) == 0;
}

Task<> ScLobbySideMenuView::InitializeAsync(std::string icon) {
  auto adventures = AdventureMaster::GetList();
  // The test for an empty list has to come first, since front() may not be called on one.
  _adventureButton->SetButtonType(!adventures.empty() &&
                                  UserWorldInfoUseCase().IsClear(adventures.front()->WorldID));
  SetAdventureIcon(icon);
  SetPopupShopTimeLimit(ShopMenuType::PopUpStandard);
  SetPopupShopTimeLimit(ShopMenuType::PopUpEvent);
  bool hasCelebrationDays = std::ranges::any_of(GameDataManager::Instance().AttendanceData, [](auto& book) {
    // The last step still counts: with 100 rewards, the button is there at NowStep 100 and not at
    // 101, unless the package is on offer.
    return book.Type == AttendanceType::CelebrationPackage && book.NowStep <= std::ssize(book.RewardInfo);
  });
  _event100DayButton->Host().SetActive(hasCelebrationDays ||
                                       ShopUseCase().HasOffer(ShopMenuType::CelebrationPackage));

  OpenButtons(true);
  return Task<>::FromResult();
}

void ScLobbySideMenuView::OpenButtons(bool isArriving) {
  auto open = [&](const Ptr<UIButton>& button, const char* name) {
    if (std::ranges::count(ActivateButtons, button) == 0) SetLobbyIconOpen(*button, name, isArriving);
  };
  open(_eventButton, "LobbyButtonEvent");
  open(_seasonPassButton, "LobbyButtonSeasonPass");
  open(_shopButton, "LobbyButtonStore");
  open(_starterPackageButton, "LobbyButtonStarterPack");
  open(_mailButton, "LobbyButtonMail");
  open(_inventoryButton, "LobbyButtonInventory");
  open(_storyButton, "LobbyButtonStory");
  open(_missionButton, "LobbyButtonMission");
  open(_adventureButton, "LobbyButtonAdventure");
  // Passes false, so this button is never held back for the animation.
  SetLobbyIconOpen(*_StarterGuideButton, "LobbyStarterGuide", false);
}

void ScLobbySideMenuView::SetLobbyIconOpen(UIButton& button, const std::string& name, bool isAnim) {
  auto condition = GlobalConfigMaster::GetDataAtJson<UnlockCondition>(name);
  // Without a row for this name, the button stays as it is.
  if (!condition) return;
  int level = UserDataUseCase().GetModel()->Level;
  int world = GameDataManager::Instance().LastClearGloomriftWorldId;
  bool isOpen = level >= condition->AccountLevel && world >= condition->WorldID;
  button.Host().SetActive(isOpen);
  if (isOpen) AppsFlyerEventLogger::EventOccured(FeatureOpenedAFEvt(GlobalConfigMaster::GetId(name)));

  // IsToBeAnnounced asks for more than isOpen does, so a button that gets here has just been shown
  // and is hidden again.
  if (isAnim && IsToBeAnnounced(name) && Tutorials::IsTutorial("ScLobby")) {
    ActivateButtons.push_back(button);
    button.Host().SetActive(false);
  }
}

Task<> ScLobbySideMenuView::ButtonActiveAnim(bool immediately) {
  // Waited both before and after the buttons appear, while the start sequence holds the input: 1.5
  // + 1.5 = 3 during the lesson, and 0 otherwise.
  double pause = immediately ? 0 : 1.5;
  co_await Delay(pause);
  for (auto& button : ActivateButtons) {
    // A button may have gone during the pause.
    if (!button) continue;
    button->Host().SetActive(true);
    // Tween and effect are both optional; a button without them simply appears.
    if (auto* tween = button->Get<TweenAnimation>()) tween->Restart();
    if (_fx_Effect) Instantiate(*_fx_Effect, &button->Host()).SetActive(true);
  }
  co_await Delay(pause);
}

void ScLobbySideMenuView::SetAdventureIcon(const std::string& icon) {
  // An icon named "Abc" leads to the picture "Abc_SD_001".
  _adventureButton->SetIcon("Atlas_SD", icon + "_SD_001");
}

void ScLobbySideMenuView::SetPopupShopTimeLimit(ShopMenuType menuType) {
  auto& button = menuType == ShopMenuType::PopUpStandard ? _popupShopButton : _popupEventShopButton;
  button->Host().SetActive(false);
}

}  // namespace Korvane
