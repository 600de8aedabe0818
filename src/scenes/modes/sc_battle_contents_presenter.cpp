/*
 * Runs the menu of three side modes, each locked until the world named in a setting is cleared.
 * The view publishes the taps of open modes and the presenter turns them into scene moves. Two
 * modes first fetch fresh challenge counts, while the tower is held back during a season's
 * settlement. The season is read in the background, so the badges are drawn at the start and once
 * more, with the season's caption, when the reply is there.
 */
#include "scenes/modes/sc_battle_contents_presenter.h"

#include "api/world/world_use_cases.h"
#include "core/badges/game_red_dot_manager.h"
#include "popups/modes/popup_battle_contents_open.h"
#include "userdata/device/user_game_save_data.h"
#include "userdata/worlds/user_world_info_model.h"

namespace Korvane {

REGISTER_COMPONENT(BattleContentsEntry);
REGISTER_COMPONENT(ScBattleContentsView);
REGISTER_SCENE(ScBattleContentsPresenter);

namespace {

// Despite its name, CalculateEndRemainTime is compared as a point in time, not as a length.
bool IsBeingSettled(const UserSeasonModel& season) {
  return season.CalculateEndRemainTime > ServerTime::NowDateTime();
}

// The day's name in capitals completes the text key, so a reset on Monday asks for the key that
// ends in MONDAY.
std::string NameOfResetDay() {
  return Localize::Get("UI_WORLD_SUB_DUNGEON_TXT_DAY_OF_WEEK_" +
                       ToUpper(EnumName(ServerTime::ServerResetDayOfWeek())));
}

// The move happens only if the wait gives true; otherwise the player stays in the menu.
Task<> EnterWithFreshCountsAsync(void (*move)()) {
  if (co_await SceneManager::Stay().Wait(Api::World::GetChallengeCount::UseCase::ConnectAsync())) move();
}

}  // namespace

bool BattleContentsEntry::Initialize(std::string_view gateKey, std::string_view lockedKey) {
  // A missing setting gives world 0, and IsClear(0) then decides whether the mode is open.
  int gateId = GlobalConfigMaster::GetInt(gateKey, 0);
  bool isOpen = UserWorldInfoUseCase().IsClear(gateId);
  _button->SetLock(!isOpen);
  Ui::Show(_caption, isOpen);
  // Without a master row for the gate there is no group and index to name, so the lock's text is
  // left as it was.
  if (auto gate = WorldMaster::GetOrDefault(gateId))
    _button->SetLockDesc(Localize::Get(lockedKey, {gate->GroupId, gate->Index}));
  return isOpen;
}

void BattleContentsEntry::UpdateBadge(WorldType mode) {
  _button->SetRedDot(GameRedDotManager::Instance().Has(E_AlertType::BattleContents, EnumName(mode)));
}

void ScBattleContentsView::Initialize() {
  if (_durirude->Initialize("DurirudeOpenWorldKey", "TOASTMSG_SUBWORLD_ENTER_CONDITION"))
    OnTap(_durirude->_button, this, [this] { OnClickDurirude.Publish(); });
  if (_subWorld->Initialize("SubWorldOpenWorldKey", "TOASTMSG_SUBWORLD_ENTER_CONDITION"))
    OnTap(_subWorld->_button, this, [this] { OnClickSubWorld.Publish(); });
  if (_abadon->Initialize("ZedizevOpenWorldKey", "TOASTMSG_ZEDIZEV_ENTER_CONDITION"))
    OnTap(_abadon->_button, this, [this] { OnClickAbadon.Publish(); });
  Ui::Localized(_subWorld->_caption, "UI_SUBWORLD_TXT_BANNER", {NameOfResetDay()});
  UpdateBadges();
}

void ScBattleContentsView::ShowSeason(const UserSeasonModel& season) {
  // The text ends with a blank in languages that have one there.
  auto caption = [](TimeSpan left) {
    return Localize::Get("UI_DURIRUDE_TXT_BANNER") + ToRemainingTimeString(left);
  };
  // During the settlement an empty DateTime replaces the season's end, so that the caption is the
  // ended text and not a time left.
  Ui::Countdown(_durirude->_caption, IsBeingSettled(season) ? DateTime() : season.SeasonEndTime,
                {.EndedKey = "UI_DURIRUDE_TXT_CALCULATE", .Format = caption});
}

void ScBattleContentsView::UpdateBadges() {
  _durirude->UpdateBadge(WorldType::Durirude);
  _subWorld->UpdateBadge(WorldType::Storehouse);
  _abadon->UpdateBadge(WorldType::Zedizev);
}

Task<> ScBattleContentsPresenter::InitializeAsync() {
  co_await ScenePresenterBase::InitializeAsync();
  ShowBackButton();
  // Comes before the view's Initialize, which draws its badges from these red dots.
  GameRedDotManager::Instance().UpdateBattleContents(*InitializeSceneMenu().User);
  _view->Initialize();
  OnTap(_view->OnClickDurirude, this, &ScBattleContentsPresenter::EnterTower);
  OnTap(_view->OnClickSubWorld, this, [] { return EnterWithFreshCountsAsync(&SceneMove::ToMaterialMain); });
  OnTap(_view->OnClickAbadon, this, [] { return EnterWithFreshCountsAsync(&SceneMove::ToAbadonMain); });
  ReadSeasonAsync().Forget();  // the menu works without it
}

Task<> ScBattleContentsPresenter::ReadSeasonAsync() {
  auto season = co_await Api::World::GetSeasons::UseCase::ConnectAsync(GetHeaderUserModel(), true);
  // The reply may bring no season, or come after the screen has gone.
  if (!season || !_view) co_return;
  _view->ShowSeason(*season);
  _view->UpdateBadges();
}

void ScBattleContentsPresenter::EnterTower() {
  auto season = UserSeasonUseCase().GetModel(SeasonType::Durirude);
  // A season that isn't known doesn't block the tower.
  if (season && IsBeingSettled(*season)) return Ui::Toast("SYSTEM_POPUP_DURIRUDE_CALCULATE_2");
  SceneMove::ToTowerSelect();
}

void ScBattleContentsPresenter::OnCameIn() {
  auto& marks = UserGameSaveData::Instance();
  if (!PopupBattleContentsOpen::Announces(marks.OpenExpeditionContents)) return;
  // The mark is cleared and saved before the popup opens, so the same mode isn't announced on the
  // next visit; `mode` keeps the old value for the popup.
  auto mode = std::exchange(marks.OpenExpeditionContents, E_WorldType::None);
  marks.Save();
  OpenPopupAsync<PopupBattleContentsOpen>(mode).Forget();
}

}  // namespace Korvane
