/*
 * Declares the lobby scene's root component, which gathers the player's badge, side menu,
 * character, banner carousel and guide button as bound settings. InitializeAsync and the update
 * methods take the user's model from the caller, and no field here keeps it. The hero, event and
 * adventure steps are private, so callers reach them through the public methods at most.
 */
#pragma once

#include "scenes/lobby/sc_lobby_event_carousel.h"
#include "scenes/lobby/sc_lobby_side_menu_view.h"
#include "scenes/lobby/user_info_view.h"
#include "ui/figures/character_spine_view.h"
#include "userdata/missions/mission_model.h"

namespace Korvane {

class ScLobbyView : public Component {
  COMPONENT(ScLobbyView, Component)
  SETTINGS((Ptr<UserInfoView>, _userInfoView), (Ptr<UIButton>, _worldButton),
           (Ptr<ScLobbySideMenuView>, _sideMenuView), (Ptr<UICharacterSpineDialogueView>, _characterView),
           (Ptr<ScLobbyEventCarousel>, _lobbyCarousel), (Ptr<UIButton>, _staterGuide),
           (Ptr<UITypeSetting>, _staterGuideTypeSetting),  // by MissionStateType
           (int, _bannerSwapTime, 5))                      // seconds
 public:
  using UserPtr = std::shared_ptr<UserDataModel>;

  // Dereferences the setting without a check, so it must be bound before anyone calls this.
  ScLobbySideMenuView& SideMenuView() const { return *_sideMenuView; }

  // Pointer and callback come by value, so a coroutine body holds its own copies across
  // suspensions.
  Task<> InitializeAsync(UserPtr userDataModel, std::function<void(ProfileChange)> changeShowwindowCharacter);
  void UpdateNewMarkers(const UserDataModel& userDataModel);
  Task<> ChangeLobbyCharacterAsync(UserPtr userDataModel);
  void ChangeProfileImage(const UserDataModel& userDataModel);
  // Without banners nothing is shown.
  Task<> InitializeEvent(std::vector<BannerPacket> packets);
  // Static, so it needs no lobby view to exist.
  static Task<> DownloadEventImage(std::vector<Shared<DataEvent>> eventList);
  // Without a mission the button keeps what it shows.
  void SetGuideButton(bool bVisible, const Shared<MissionModel>& missionModel);
  // Reads the guide's missions anew while there are any.
  static Task<> UpdateGuideMission();

 private:
  Task<> ShowHero(int heroGroup);
  void WaitForNextEvent(const UserDataModel& userDataModel);
  void WaitForAdventure(const UserDataModel& userDataModel);
};

}  // namespace Korvane
