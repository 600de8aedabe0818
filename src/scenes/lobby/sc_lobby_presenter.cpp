/*
 * Brings the player into the lobby: reads the account anew, binds the buttons, shows what is
 * waiting for him in a fixed order, and then serves the taps. InitializeAsync fills
 * _userDataModel, _headerModel and _notices, on which the other methods build. FinishOpenAsync
 * starts the bag, the notices and the start sequence side by side without waiting for them. The
 * start sequence leads from newly opened buttons through the tutorial to the entrance popups. Many
 * button handlers end in RefreshMarks or RefreshGuide, which both arrive at CheckGuideMission,
 * where the guide button and the marks are drawn again.
 */
#include "scenes/lobby/sc_lobby_presenter.h"

#include <charconv>

#include "api/common/reward_intake.h"
#include "api/mission/mission_use_cases.h"
#include "core/analytics/attribution.h"
#include "core/badges/game_red_dot_manager.h"
#include "core/state/tutorials.h"
#include "core/store/iap_manager.h"
#include "engine/io/device.h"
#include "framework/data/network/lost_replies.h"
#include "framework/presentation/popup/popup_system.h"
#include "master/mission_masters.h"
#include "popups/lobby/popup_attendance.h"
#include "popups/lobby/popup_open_new_lobby.h"
#include "popups/mail/mail_list_popup_use_case.h"
#include "popups/missions/popup_starter_guide.h"
#include "popups/shop/popup_daily_packages.h"
#include "popups/shop/popup_shop_notices.h"
#include "popups/stories/popup_story.h"
#include "scenes/battle/broken_run.h"
#include "scenes/inventory/inventory_use_case.h"
#include "scenes/lobby/lobby_use_case.h"
#include "ui/menu/scene_header_view.h"
#include "userdata/device/user_game_save_data.h"
#include "userdata/shop/shop_model.h"

namespace Korvane {

REGISTER_SCENE(ScLobbyPresenter);

namespace {

bool IsTutorial() { return Tutorials::IsTutorial("ScLobby"); }

void ReportMenuClick(const char* name) {
  AppsFlyerEventLogger::EventOccured(MenuClickedAFEvt(std::string(name)));
}

// Once is enough, also for who starts the game anew before the lesson has been learnt.
void NoteAnnouncement(const std::vector<std::string>& contents) {
  auto& save = UserGameSaveData::Instance();
  std::ranges::copy(contents, std::back_inserter(save.AnnouncedContents));
  save.Save();
}

// "Attendance_2" → 2; 0 for a cause without a number.
int AttendanceOf(const RewardPacket& reward) {
  auto parts = Split(reward.Cause, '_');
  int id = 0;
  // If the second part isn't a number, from_chars leaves id untouched, which is why it starts at
  // 0.
  if (parts.size() > 1) std::from_chars(parts[1].data(), parts[1].data() + parts[1].size(), id);
  return id;
}

// An adventure, or a piece that grows in the bag, may have completed one.
Task<> ReadMissionsAsync() {
  co_await Api::Mission::Info::UseCase::ConnectAsync();
  co_await Api::MissionType::Info::UseCase::ConnectAsync(MissionType::Achievement);
}

// The first that isn't claimed, group by group; null where there is none.
Shared<MissionModel> NextOf(const std::vector<Shared<MissionModel>>& missions) {
  constexpr int groups = 5;
  // A later group counts only when the one before it has nothing open. An open mission of group 1
  // with Order 9 thus comes before one of group 2 with Order 1.
  for (int group = 1; group <= groups; ++group) {
    std::vector<Shared<MissionModel>> open;
    for (auto& row : GuideMissionMaster::Where<&GuideMissionMaster::GroupNo>(group)) {
      for (auto& mission : missions)
        if (mission->MissionId == row->id && mission->Data &&
            mission->State != MissionStateType::ReceivedReward)
          open.push_back(mission);
    }
    // Data can be read here because missions without it were left out above. Of two open ones with
    // Order 3 and 1, the one with 1 is taken.
    auto next = std::ranges::min_element(open, {}, [](auto& mission) { return mission->Data->Order; });
    if (next != open.end()) return *next;
  }
  return nullptr;
}

}  // namespace

// ── Arrival ──

Task<> ScLobbyPresenter::InitializeAsync() {
  co_await App::LoadMainMenuAsync();  // a long pause leads here even from the prologue
  co_await ScenePresenterBase::InitializeAsync();
  auto orders = IAPManager::Instance().AnnouncePaidOrdersAsync();
  co_await Until([orders] { return orders.Done(); });  // the lobby's news tells what they have brought
  co_await While(&BaseRequest::IsAwaitingReply);       // the last screen's brings older totals than the news
  auto counts = SceneHeaderView::HoldCounts();  // it would store the last screen's stamina over the news
  co_await ScLobbyUseCase::UpdateLobbyInfoAsync();
  _headerModel = InitializeSceneMenu();
  // Released only now that the account has been read and the new header built from it.
  counts.Dispose();
  _userDataModel = GetHeaderUserModel();
  // Sent without waiting, so that the answer travels while the pictures and the view are prepared.
  // CheckNotice takes it up later.
  _notices = Api::Notice::Get::Request{.StoreType = StoreType::Google}.ConnectAsync();
  co_await ScLobbyView::DownloadEventImage(_userDataModel->Events);
  co_await _view->InitializeAsync(_userDataModel,
                                  [this](ProfileChange what) { ChangeShowwindowCharacter(what); });

  auto& menu = _view->SideMenuView();
  // move is a plain function pointer, so the lambdas given here can't capture anything. A null
  // name means that the tap isn't reported.
  auto moveOn = [this](const Ptr<UIButton>& button, void (*move)(), const char* name) {
    OnTap(button, this, [move, name] {
      move();
      if (name) ReportMenuClick(name);
    });
  };
  moveOn(_view->_worldButton, [] { SceneMove::ToGloomriftMain(0); }, nullptr);
  moveOn(menu._seasonPassButton, &SceneMove::ToSeasonPass, "zuvivavo");
  moveOn(menu._eventButton, [] { SceneMove::ToEvent(); }, "event");
  moveOn(menu._shopButton, &SceneMove::ToShop, nullptr);
  OnTap(menu._attendanceButton, this, &ScLobbyPresenter::OpenAttendance);
  OnTap(menu._popupShopButton, this, [this] { return ShowPopupShop(ShopMenuType::PopUpStandard); });
  OnTap(menu._popupEventShopButton, this, [this] { return ShowPopupShop(ShopMenuType::PopUpEvent); });
  OnTap(menu._starterPackageButton, this, &ScLobbyPresenter::OpenStarterPackage);
  OnTap(_view->_staterGuide, this, &ScLobbyPresenter::OpenStarterGuide);
  OnTap(menu._adventureButton, this, &ScLobbyPresenter::OpenAdventure);
  OnTap(menu._storyButton, this, &ScLobbyPresenter::OpenStory);
  OnTap(menu._mailButton, this, &ScLobbyPresenter::OpenMail);
  OnTap(menu._missionButton, this, &ScLobbyPresenter::OpenMissions);
  OnTap(menu._inventoryButton, this, &ScLobbyPresenter::OpenInventory);
  OnTap(menu._event100DayButton, this, &ScLobbyPresenter::Open100DayPackage);
  CheckGuideMission();
  co_await Until([this] { return _notices.Done(); });  // no tap would count meanwhile
}

// Only puts the rewards aside. CheckStoryRewardAsync shows them once the lobby is open, and
// empties the place.
Task<> ScLobbyPresenter::InitializeAsync(SceneMove::Rewards rewards) {
  GameDataManager::Instance().StoryReward = std::move(rewards);
  return Task<>::FromResult();
}

// The view gets this as a callback. Only the part that has changed is drawn again, and loading the
// hero isn't waited for.
void ScLobbyPresenter::ChangeShowwindowCharacter(ProfileChange what) {
  if (what == ProfileChange::LobbyHero) _view->ChangeLobbyCharacterAsync(_userDataModel).Forget();
  if (what == ProfileChange::Icon) _view->ChangeProfileImage(*_userDataModel);
}

Task<> ScLobbyPresenter::FinishOpenAsync() {
  co_await ScenePresenterBase::FinishOpenAsync();
  if (IsBackToInventory()) ShowBagAsync().Forget();
  CheckNotice().Forget();
  ProcessStartSequenceAsync(IsTutorial()).Forget();
}

Task<> ScLobbyPresenter::ProcessStartSequenceAsync(bool isTutorial) {
  auto stay = SceneManager::Stay();
  // A lesson would send him into another battle.
  if (isTutorial && co_await BrokenRun::OfferAsync()) co_return;
  auto opened = CheckOpenNewLobby();
  if (!opened.empty()) {
    // No tap may land on a button while the new ones appear. The hold ends before the popup opens,
    // since the player has to close that himself.
    auto block = HoldInput();
    co_await stay.Wait(_view->SideMenuView().ButtonActiveAnim(!isTutorial));
    block.Release();
    if (isTutorial) {
      co_await OpenPopupAsync<PopupOpenNewLobby>(opened);
      // Noted after the popup has been closed, so that a player who leaves earlier is told on his
      // next visit. Without the lesson there is no popup, and nothing is noted.
      NoteAnnouncement(opened);
    }
  }
  co_await ProcessTutorialAsync(isTutorial);
  // The entrance popups would otherwise open on top of a running lesson. Having no tutorial
  // manager counts as finished.
  co_await stay.Until([this] { return !TutorialManager() || !TutorialManager()->IsRunning(); });
  co_await CheckEntrancePopupAsync();
}

std::vector<std::string> ScLobbyPresenter::CheckOpenNewLobby() {
  auto opened = PopupOpenNewLobby::AllContents();
  std::erase_if(opened, [](auto& name) { return !IsToBeAnnounced(name); });
  return opened;
}

Task<> ScLobbyPresenter::CloseSceneBackKey() {
  if (co_await Ui::AskAsync("POPUP_EXIT_GAME")) Device::Quits().Publish();
}

// ── What is shown on arrival ──

Task<> ScLobbyPresenter::CheckEntrancePopupAsync() {
  // Asked anew instead of using the start sequence's value, since the lesson may have ended in
  // between.
  bool isTutorial = IsTutorial();
  // Must run before CheckShopSubscribe, which empties the list of gifts that the stamps are taken
  // from.
  co_await CheckAttendance();
  co_await CheckShopSubscribe();
  // Ending here loses no story rewards: they stay in GameDataManager until CheckStoryRewardAsync
  // has shown them.
  if (isTutorial || co_await BrokenRun::OfferAsync()) co_return;
  co_await CheckStoryRewardAsync();
  co_await CheckPopupEventAsync();
  CheckGuideMission();
}

// The regular one comes before those of events.
Task<> ScLobbyPresenter::CheckAttendance() {
  // The ids are gathered first because ShowStamp removes gifts from this very list, which would
  // break a loop over it. Several gifts of one book give a single id: "Attendance_7",
  // "Attendance_4" and "Attendance_7" become 7 and 4.
  std::vector<int> ids;
  for (auto& gift : GameDataManager::Instance().AttendanceReward)
    if (int id = AttendanceOf(gift); std::ranges::count(ids, id) == 0) ids.push_back(id);
  // Moves the daily book to the front. Being stable, it leaves the others in the order in which
  // their gifts came.
  std::ranges::stable_partition(ids, [](int id) { return id == DailyAttendance; });
  for (int id : ids)
    if (auto* book = GameDataManager::Instance().FindAttendance(id)) co_await ShowStamp(*book);
}

// Takes the book by value, so that it stays valid while the popups are open, whatever happens to
// the manager's list meanwhile.
Task<> ScLobbyPresenter::ShowStamp(AttendancePacket book) {
  co_await ShowAttendanceAsync(book, false);
  auto& gifts = GameDataManager::Instance().AttendanceReward;
  std::vector<Reward> gained;
  for (auto& gift : gifts)
    if (AttendanceOf(gift) == book.Id) gained.push_back(RewardExtension::ToRewardBase(gift));
  // A gift that couldn't be turned into a reward gives null and can't be shown. It still leaves
  // the list with the others below.
  std::erase(gained, nullptr);
  co_await Ui::ShowRewardsAsync(gained);
  // Removed only after the player has closed the rewards, and only this book's, as the others have
  // yet to be stamped.
  std::erase_if(gifts, [&](auto& gift) { return AttendanceOf(gift) == book.Id; });
}

Task<> ScLobbyPresenter::CheckShopSubscribe() {
  auto& gifts = GameDataManager::Instance().AttendanceReward;
  bool hasPaid = std::ranges::count(gifts, CauseType::Membership, &RewardPacket::CauseType) > 0;
  // A copy, so that the loop isn't disturbed if the model's list changes while a popup is open.
  auto memberships = _userDataModel->Memberships;
  for (auto& membership : memberships) {
    if (!hasPaid || !membership->IsShowReward) continue;
    co_await OpenPopupAsync<PopupSubscribe>(*membership);
    co_await Ui::ShowRewardsAsync(RewardMasterExtension::ToRewardBases(membership->RewardGroupId));
    // Switched off and stored for each membership in turn. If the lobby is left during the second
    // one, the first doesn't come again.
    membership->IsShowReward = false;
    UserDataUseCase().Update(*_userDataModel);
  }
  // Also drops gifts that belong to no known book, which ShowStamp never got to see.
  gifts.clear();
}

Task<> ScLobbyPresenter::CheckStoryRewardAsync() {
  auto& rewards = GameDataManager::Instance().StoryReward;
  if (!rewards) co_return;
  auto dialogue = co_await OpenPopupAsync<PopupStory>(_userDataModel, *rewards);
  // Emptied before the move to the dialogue, or the same rewards would be shown again on the way
  // back.
  rewards.reset();
  if (!dialogue.empty()) SceneMove::ToDialogue(dialogue);
}

Task<> ScLobbyPresenter::CheckPopupEventAsync() {
  // The standard offers come before those of events. A purchase goes on to the second kind, while
  // MOVE_SHOP ends the round at once.
  for (auto menu : {ShopMenuType::PopUpStandard, ShopMenuType::PopUpEvent}) {
    auto result = co_await ShowEventShopPopupAsync(menu, _userDataModel);
    if (result == IPopupEventShop::Result::MOVE_SHOP) co_return;
    if (result != IPopupEventShop::Result::BUY) continue;
    _view->SideMenuView().SetPopupShopTimeLimit(menu);
    co_await RefreshGuide();
  }
}

Task<> ScLobbyPresenter::CheckNotice() {
  auto response = co_await _notices;
  // Without an answer there are no notices, and the banners aren't set up either.
  if (!response) co_return;
  std::ranges::sort(response->BannerList, {}, &BannerPacket::Idx);
  std::ranges::sort(response->NoticeList, {}, &NoticePacket::Idx);
  // Not waited for, so the notices don't have to wait until the banners' pictures are downloaded.
  // The notices themselves open one by one in the order of Idx.
  _view->InitializeEvent(response->BannerList).Forget();
  for (auto& notice : response->NoticeList)
    co_await OpenPopupAsync<PopupSystemNotice>(response->Interval, notice.Contents);
}

// ── Buttons ──

Task<> ScLobbyPresenter::OpenAttendance() {
  if (auto* book = GameDataManager::Instance().FindAttendance(DailyAttendance))
    co_await ShowAttendanceAsync(*book, true);
}

Task<> ScLobbyPresenter::OpenStarterPackage() {
  if (co_await OpenPopupAsync<PopupStarterPackage>(ShopUseCase().GetOffers(ShopMenuType::Beginner)))
    co_await RefreshMarks();
}

Task<> ScLobbyPresenter::OpenStarterGuide() {
  // Read before the popup opens, so that it shows the present state of the missions.
  co_await Api::MissionType::Info::UseCase::ConnectAsync(MissionType::Guide);
  auto target = co_await OpenPopupAsync<PopupStarterGuide>();
  // A target in the lobby itself needs no move. Then the popup it names is opened, or, without a
  // name, the guide button is drawn again, as the missions have just been read.
  if (target.Scene != E_Scene::Invalid && target.Scene != E_Scene::ScLobby)
    SceneMove::Move(target.Scene);
  else if (!target.PopupName.empty())
    co_await ShowPopupAsync(target.PopupName);
  else
    CheckGuideMission();
  ReportMenuClick("gloomriftguide");
}

Task<> ScLobbyPresenter::ShowPopupShop(ShopMenuType menuType) {
  using Result = IPopupEventShop::Result;
  auto offers = ShopUseCase().GetAll(menuType);
  // Without offers of this kind there is nothing to show, and the tap has no effect.
  if (offers.empty()) co_return;
  auto result = co_await OpenPopupAsync<IPopupEventShop>(menuType, _userDataModel, offers, false);
  if (result == Result::MOVE_SHOP) SceneMove::ToShop();
  if (result != Result::BUY) co_return;
  _view->SideMenuView().SetPopupShopTimeLimit(menuType);
  co_await RefreshGuide();
}

Task<> ScLobbyPresenter::OpenAdventure() {
  if (co_await ShowAdventureAsync(_userDataModel, _headerModel.Recovery)) {
    _view->UpdateNewMarkers(*_userDataModel);
    co_await ReadMissionsAsync();
  }
  // Runs whatever the popup returned, unlike the reading of the other missions above.
  co_await RefreshGuide();
}

Task<> ScLobbyPresenter::OpenStory() {
  // The list of rewards is empty here because those brought from a story are shown on arrival. An
  // empty result means that no dialogue is to be played.
  auto dialogue = co_await OpenPopupAsync<PopupStory>(_userDataModel, std::vector<Reward>());
  if (!dialogue.empty()) SceneMove::ToDialogue(dialogue);
  ReportMenuClick("story");
}

Task<> ScLobbyPresenter::OpenMail() {
  // Kept from before the mails are opened, because the shared model may have a higher level once
  // their gifts are taken.
  int level = _userDataModel->Level;
  co_await MailListPopupUseCase::ShowMailListPopupAsync();
  // Comes before RefreshMarks, which only draws the marks that the manager already knows of.
  GameRedDotManager::Instance().Update(*_userDataModel);
  co_await RefreshMarks(_userDataModel->Level != level);  // some missions ask for a level
}

Task<> ScLobbyPresenter::OpenMissions() {
  auto target = co_await ShowMissionsAsync(_userDataModel);
  // Once another scene is on its way, the lobby's marks needn't be refreshed.
  if (target != E_Scene::Invalid && target != E_Scene::ScLobby) {
    SceneMove::Move(target);
    co_return;
  }
  co_await RefreshMarks();
  ReportMenuClick("mission");
}

Task<> ScLobbyPresenter::OpenInventory() {
  co_await ShowBagAsync();
  ReportMenuClick("inventory");
}

Task<> ScLobbyPresenter::ShowBagAsync() {
  // Compared again after the bag is closed. An unchanged count means that no request was answered
  // meanwhile, and the missions aren't read again.
  int answered = LostReplies::Answered();
  co_await ShowInventoryAsync(_userDataModel);
  GameRedDotManager::Instance().UpdateInventory();
  if (GameDataManager::Instance().IsReturnInventoryScene) co_return;  // he is on his way to the workshop
  co_await RefreshMarks(answered != LostReplies::Answered());         // who only looks on needn't wait
}

Task<> ScLobbyPresenter::Open100DayPackage() {
  if (co_await OpenPopupAsync<Popup100dayPackage>(ShopUseCase().GetOffers(ShopMenuType::CelebrationPackage)))
    co_await RefreshMarks();
}

Task<> ScLobbyPresenter::RefreshGuide() {
  co_await ScLobbyView::UpdateGuideMission();
  CheckGuideMission();
}

Task<> ScLobbyPresenter::RefreshMarks(bool haveMissionsChanged) {
  _view->UpdateNewMarkers(*_userDataModel);  // first, since the line may fail
  if (haveMissionsChanged) co_await ReadMissionsAsync();
  co_await RefreshGuide();
}

void ScLobbyPresenter::CheckGuideMission() {
  if (!_view) return;  // the lobby was left while the missions were read
  // With false, a part reached just now shows its button at once. Held back here, it would stay
  // hidden, because ButtonActiveAnim runs only in the start sequence.
  _view->SideMenuView().OpenButtons(false);
  auto& isOn = GameDataManager::Instance().IsGuideMission;
  auto missions = MissionUseCase().GetAllWithMissionType(MissionType::Guide);
  auto isOpen = [](auto& mission) { return mission->State != MissionStateType::ReceivedReward; };
  // isOn refers to the manager's own flag, and this line can only turn it off: when all guide
  // missions are claimed, or when there are none. UpdateGuideMission then stops asking for them.
  isOn = isOn && std::ranges::any_of(missions, isOpen);
  // Can be null even with the flag on, if no open mission has both its Data and a place in one of
  // the groups.
  auto next = isOn ? NextOf(missions) : nullptr;
  _view->SetGuideButton(next != nullptr, next);
  // The model is missing until InitializeAsync has set it, and this method can be called from
  // outside through IGuideMissionView.
  if (_userDataModel) _view->UpdateNewMarkers(*_userDataModel);
}

}  // namespace Korvane
