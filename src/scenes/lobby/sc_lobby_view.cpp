/*
 * Draws the lobby for one account: hero, profile, side menu, red dots, banners and guide button.
 * InitializeAsync sets up the parts one after the other and then marks the buttons;
 * UpdateNewMarkers is called again after whatever may have changed the marks. Marks that fall due
 * with time are left to two timers, one for the events on the view itself and one for the
 * adventure on its button. Pictures of events and banners are downloaded ahead, before the parts
 * that show them are set up.
 */
#include "scenes/lobby/sc_lobby_view.h"

#include "api/mission/mission_use_cases.h"
#include "common/image/cloud_storage_downloader.h"
#include "core/badges/game_red_dot_manager.h"
#include "data/missions/data_event.h"
#include "engine/core/text.h"
#include "framework/data/config/server_time.h"
#include "master/hero_masters.h"
#include "master/mission_masters.h"
#include "ui/utility/remain_timer.h"
#include "userdata/device/user_game_save_data.h"
#include "userdata/heroes/user_character_use_case.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {

REGISTER_COMPONENT(ScLobbyView);

namespace {

std::string IconOf(int heroGroup) {
  auto hero = RevenantMaster::First<&RevenantMaster::GroupKey>(heroGroup);
  return hero ? hero->Icon : "";
}

bool HasEventMark(const UserDataModel& user) {
  return std::ranges::any_of(user.Events, [](auto& event) { return event->IsRedDot(); });
}

}  // namespace

Task<> ScLobbyView::InitializeAsync(UserPtr userDataModel,
                                    std::function<void(ProfileChange)> changeShowwindowCharacter) {
  int hero = userDataModel->ShowwindowHeroGroupKey;
  co_await _sideMenuView->InitializeAsync(IconOf(hero));
  co_await ShowHero(hero);
  co_await _userInfoView->InitializeAsync(userDataModel, std::move(changeShowwindowCharacter));
  UpdateNewMarkers(*userDataModel);
  // Needed only while the event button has no mark yet. It is called here and not in
  // UpdateNewMarkers because each call adds one more subscription.
  if (!HasEventMark(*userDataModel)) WaitForNextEvent(*userDataModel);
}

Task<> ScLobbyView::ShowHero(int heroGroup) {
  auto hero = RevenantMaster::First<&RevenantMaster::GroupKey>(heroGroup);
  auto skin = HeroSkinMaster::First<&HeroSkinMaster::HeroGroupKey>(heroGroup);
  _characterView->Host().SetActive(hero && skin);  // without him the lobby is open all the same
  if (!hero || !skin) co_return LogError("there is no hero {} for the lobby", heroGroup);
  auto held = UserCharacterUseCase().GetModelWithGroupKey(heroGroup);
  // The skin he wears is known only for a hero the player holds. In all other cases the first skin
  // listed for the hero is shown.
  auto worn = held && held->Skin.Master ? held->Skin.Master : skin;
  co_await _characterView->InitializeAsync(worn->Spine, true, true, Split(skin->LobbySceneDialogue, ';'),
                                           hero->Name);
}

// The event button is marked when the events have something new: at the next free spin or the next day.
void ScLobbyView::WaitForNextEvent(const UserDataModel& userDataModel) {
  auto moment = ServerTime::ServerResetDate();
  auto nextSpin = UserGameSaveData::Instance().SpinEvent.Item1;
  // A spin counts only if its event is there and its moment lies ahead. With a free spin at 18:00,
  // the timer runs until then at 17:00, but until the reset at 19:00.
  if (userDataModel.GetEvent(EventType::Spin) && nextSpin > ServerTime::NowDateTime()) moment = nextSpin;
  auto& timer = Host().GetOrAdd<RemainTimer>();
  timer.OnComplete().Subscribe([this] { _sideMenuView->_eventButton->SetRedDot(true); }).AddTo(*this);
  timer.Set(moment);
}

// What gathers can be collected after a while.
void ScLobbyView::WaitForAdventure(const UserDataModel& userDataModel) {
  auto& button = *_sideMenuView->_adventureButton;
  // Without an adventure there is nothing to wait for, and with the mark already set the timer
  // would add nothing.
  if (!userDataModel.Adventure || GameRedDotManager::Instance().Has({E_AlertType::Adventure})) return;
  auto& timer = button.Host().GetOrAdd<RemainTimer>();
  // Kept in the timer, which GetOrAdd finds again on the next call, and not added to the view,
  // since every refresh of the marks comes through here. The button can be captured by reference
  // because the timer sits on the button's own object.
  timer.Ending = timer.OnComplete().Subscribe([&button] { button.SetRedDot(true); });
  timer.Set(userDataModel.AdventureReadyAt());
}

// Sets each mark on or off from the present state, so it can be called as often as needed. It only
// reads the manager, which has to be updated beforehand.
void ScLobbyView::UpdateNewMarkers(const UserDataModel& userDataModel) {
  auto& badges = GameRedDotManager::Instance();
  auto& menu = *_sideMenuView;
  menu._seasonPassButton->SetRedDot(badges.Has({E_AlertType::SeasonPass}));
  menu._starterPackageButton->SetRedDot(badges.Has({E_AlertType::StarterPackage}));
  menu._eventButton->SetRedDot(HasEventMark(userDataModel));
  menu._attendanceButton->SetRedDot(false);
  menu._popupShopButton->SetRedDot(false);
  menu._popupEventShopButton->SetRedDot(false);
  menu._adventureButton->SetRedDot(badges.Has({E_AlertType::Adventure}));
  WaitForAdventure(userDataModel);
  menu._storyButton->SetRedDot(badges.Has({E_AlertType::Story}));
  menu._mailButton->SetRedDot(badges.Has({E_AlertType::Mail}));
  // On the day's first login the missions are marked even if the manager has nothing to report.
  menu._missionButton->SetRedDot(GameDataManager::Instance().IsTodayFirstLogin ||
                                 badges.Has({E_AlertType::Mission}));
  menu._inventoryButton->SetRedDot(badges.Has({E_AlertType::Inventory}));
  menu._event100DayButton->SetRedDot(badges.Has({E_AlertType::Event100Day}));
  _userInfoView->UpdateRedDot();
}

Task<> ScLobbyView::ChangeLobbyCharacterAsync(UserPtr userDataModel) {
  int hero = userDataModel->ShowwindowHeroGroupKey;
  // Reads the new hero from the model, which therefore has to be changed before this is called.
  _sideMenuView->SetAdventureIcon(IconOf(hero));  // at once: another may be chosen while this one loads
  co_await ShowHero(hero);
}

void ScLobbyView::ChangeProfileImage(const UserDataModel& userDataModel) {
  _userInfoView->LoadImageAsync(userDataModel.ProfileRevenantIndex, userDataModel.ProfileFrameIndex).Forget();
}

Task<> ScLobbyView::InitializeEvent(std::vector<BannerPacket> packets) {
  _lobbyCarousel->Host().SetActive(false);
  // With no banners, the carousel stays hidden.
  if (packets.empty()) co_return;
  _lobbyCarousel->Host().SetActive(true);
  // Fetched under the same folder and name that the cells ask for later, so that they find the
  // pictures already there.
  for (auto& banner : packets)
    co_await CloudStorageDownloader::DownloadTextureSpriteAsync("Banner/Lobby", banner.BannerImage);
  // The lobby may have been left during the downloads, and the carousel with it.
  if (_lobbyCarousel) _lobbyCarousel->InitializeAsync(packets, _bannerSwapTime).Forget();
}

// Takes its own copy of the list, which stays whole if the user's events are replaced while the
// pictures load.
Task<> ScLobbyView::DownloadEventImage(std::vector<Shared<DataEvent>> eventList) {
  for (auto& event : eventList) {
    // Either picture may be missing; an empty name is skipped and the other one still loaded.
    for (auto picture : {event->BannerImage, event->BgImage})
      if (!picture.empty()) co_await CloudStorageDownloader::DownloadTextureSpriteAsync("Banner", picture);
  }
}

void ScLobbyView::SetGuideButton(bool bVisible, const Shared<MissionModel>& missionModel) {
  // Whether it is there at all is up to the side menu.
  if (!bVisible) _staterGuide->Host().SetActive(false);
  // CheckGuideMission passes null together with false, so a hidden button just keeps its last text
  // and count.
  if (!missionModel || !missionModel->Data) return;
  if (_staterGuideTypeSetting) _staterGuideTypeSetting->Active(missionModel->State);
  _staterGuide->SetDesc(missionModel->Data->Name());
  _staterGuide->SetCount(missionModel->Progress());
  // Marked while the reward waits to be claimed. Once it is claimed, NextOf passes the mission
  // over and another one takes the button.
  _staterGuide->SetRedDot(missionModel->State == MissionStateType::Complete);
}

// Needs no view, so the lobby may be left while the answer is awaited. Once the flag is off, no
// request is sent.
Task<> ScLobbyView::UpdateGuideMission() {
  if (GameDataManager::Instance().IsGuideMission)
    co_await Api::MissionType::Info::UseCase::ConnectAsync(MissionType::Guide);
}

}  // namespace Korvane
