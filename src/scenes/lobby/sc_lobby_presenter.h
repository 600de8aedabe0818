#pragma once

#include "api/user/user_endpoints.h"
#include "common/navigation/game_popups.h"
#include "scenes/lobby/sc_lobby_view.h"
#include "scenes/scene_kit.h"

namespace Korvane {

// The home screen. Each arrival brings the account up to date, shows what is new and leads to everything
// else.
class ScLobbyPresenter : public ScenePresenter<E_Scene::ScLobby>, public IGuideMissionView {
  COMPONENT(ScLobbyPresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScLobbyView>, _view))
 public:
  Task<> InitializeAsync() override;
  // From a story, whose rewards are shown on arrival.
  Task<> InitializeAsync(SceneMove::Rewards rewards) override;
  Task<> FinishOpenAsync() override;
  Task<> CloseSceneBackKey() override;

  // Shows the next mission of the starter guide on its button.
  void CheckGuideMission() override;
  // What the player has reached just now.
  static std::vector<std::string> CheckOpenNewLobby();

 private:
  void ChangeShowwindowCharacter(ProfileChange what);
  Task<> ProcessStartSequenceAsync(bool isTutorial);

  // On arrival. Only what the player has closed himself counts as shown; the rest waits for his next visit.
  Task<> CheckEntrancePopupAsync();
  Task<> CheckAttendance();
  Task<> ShowStamp(AttendancePacket book);
  Task<> CheckShopSubscribe();
  Task<> CheckStoryRewardAsync();
  Task<> CheckPopupEventAsync();
  Task<> CheckNotice();

  // The buttons.
  Task<> OpenAttendance();
  Task<> OpenStarterPackage();
  Task<> OpenStarterGuide();
  Task<> ShowPopupShop(ShopMenuType menuType);
  Task<> OpenAdventure();
  Task<> OpenStory();
  Task<> OpenMail();
  Task<> OpenMissions();
  Task<> OpenInventory();
  Task<> ShowBagAsync();
  Task<> Open100DayPackage();

  Task<> RefreshGuide();
  // After something that can change what waits for the player.
  Task<> RefreshMarks(bool haveMissionsChanged = false);

  Task<std::shared_ptr<Api::Notice::Get::Response>> _notices;  // read before the lobby opens
  SceneHeaderViewModel _headerModel;
  std::shared_ptr<UserDataModel> _userDataModel;  // the header's
};

}  // namespace Korvane
