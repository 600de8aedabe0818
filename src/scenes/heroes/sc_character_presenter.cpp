/*
 * Runs the hero screen: the list of heroes and the tabs of the one chosen. Choosing, paging and
 * changing tabs go through FollowHeroAsync, while changes to the hero await a request and then
 * update the views through RefreshHeroAsync or RefreshEquipmentAsync. The hero on show belongs to
 * _view_, and UpdateCharacterModel makes _liberationModel follow it. Level-ups are sent a moment
 * after their taps, so handlers that read or leave the hero await SettleLevelUp first.
 */
#include "scenes/heroes/sc_character_presenter.h"

#include "api/equip/equip_use_cases.h"
#include "api/hero/hero_use_cases.h"
#include "common/navigation/game_popups.h"
#include "core/state/tutorials.h"
#include "engine/core/delay_while_alive.h"
#include "popups/help/popup_help.h"
#include "popups/heroes/popup_equip_mount_align.h"
#include "popups/heroes/popup_revenant_info.h"
#include "popups/heroes/popup_revenant_reset.h"
#include "popups/inventory/equip_detail_popup_use_case.h"
#include "scenes/battle/battle_start_use_case.h"
#include "scenes/heroes/auto_equip.h"
#include "scenes/heroes/sc_equip_list_presenter.h"
#include "scenes/tutorial/tutorial_manager.h"

namespace Korvane {

using namespace HeroScreens;

REGISTER_SCENE(ScCharacterPresenter);

namespace {

constexpr auto offersOfLevels = ShopMenuType::PopUpRevenantLevelup;

bool HasNewOffers() {
  return std::ranges::any_of(
      ShopUseCase().GetAll(offersOfLevels),
      [user = GetHeaderUserModel()](auto& offer) { return offer->IsNewOffer(user.get()); });
}

}  // namespace

Task<> ScCharacterPresenter::InitializeAsync(int64_t heroUId) {
  auto block = HoldInput();
  InitializeSceneMenu();
  FillList();
  // The flag is set and its old value tested in one go. This method can run again on the same
  // screen, and a second subscription would make each tap act twice.
  if (!std::exchange(_isListening, true)) ListenToView();
  if (UserCharacterUseCase().Has(heroUId)) co_await ChooseHeroAsync(heroUId);
}

void ScCharacterPresenter::FillList() {
  _view_->Initialize(GetHeaderUserModel(), UserTeamUseCase().GetModel(), UserCharacterUseCase().GetAll());
}

void ScCharacterPresenter::ListenToView() {
  auto& view = *_view_;
  OnTap(OnBack(), this, &ScCharacterPresenter::BackAsync);
  OnTap(view.OnClickCard(), this, [this](const HeroPtr& hero) { return ChooseHeroAsync(hero->Uid); });
  OnTap(view.OnClickLeftBtn(), this, [this] { return PageAsync(false); });
  OnTap(view.OnClickRightBtn(), this, [this] { return PageAsync(true); });
  OnTap(view.OnClickMoreBtn(), this, &ScCharacterPresenter::ShowStatsAsync);
  OnTap(view.OnClickLiberatoinBtn(), this, &ScCharacterPresenter::OpenLiberation);
  OnTap(view.btnPerformLiberation(), this, &ScCharacterPresenter::LiberateAsync);
  OnTap(view._lock->Changes(), this, &ScCharacterPresenter::LockAsync);
  OnTap(view._resetButton, this, &ScCharacterPresenter::ResetLevelAsync);
  OnTap(view._helpButton, this, [] { return OpenPopupAsync<PopupHelp>(); });
  view.OnToggleChanged().Subscribe([this](int index) { SwitchTabAsync(index).Forget(); }).AddTo(*this);
  view.OnLevelUp
      .Subscribe([this](const ScCharacterView_New::LevelUpWish& wish) { LevelUpAsync(wish).Forget(); })
      .AddTo(*this);
  OnTap(_equipView->OnClickEquip(), this, &ScCharacterPresenter::OpenEquipAsync);
  OnTap(_equipView->_characterEquipsView->OnClickCompare(), this,
        [this](E_EquipSlot slot) { return ScEquipListPresenter::OpenAsync(CharacterModel(), slot); });
  OnTap(_equipView->OnClickAutoMount(), this, &ScCharacterPresenter::AutoMountAsync);
  OnTap(_equipView->OnClickUnMount(), this, &ScCharacterPresenter::UnMountAsync);
}

// ── From hero to hero ──

Task<> ScCharacterPresenter::ChooseHeroAsync(int64_t uid) {
  auto block = HoldInput();
  co_await _view_->CharacterSelected(uid);
  co_await FollowHeroAsync();
}

Task<> ScCharacterPresenter::PageAsync(bool isNext) {
  auto block = HoldInput();
  // Levels tapped for belong to the hero still on show, so they are settled before another one
  // takes the page.
  co_await _view_->SettleLevelUp();
  if (co_await _view_->OnClickNextBtn(isNext)) co_await FollowHeroAsync();
}

// Whoever comes back from the shop or the workshop finds the page that he has left: a hero's, or the list.
void ScCharacterPresenter::LeaveWayBack() const {
  auto way = SceneManager::WayBack();
  if (way.empty() || way.back().presenter != PresenterOf(E_Scene::ScCharacter)) return;
  auto tab = _view_->CurrentTab();
  if (tab == CharacterTab::Liberation) tab = CharacterTab::Revenant;  // it is a page of that one
  // The uid and tab are captured by value, because the loader runs later, when this presenter may
  // be gone. On the skill tab of hero 42 it leaves (42, Skill); on the list it leaves uid 0,
  // without asking for a hero that may be null.
  auto comeBack = [uid = tab == CharacterTab::List ? 0 : CharacterModel()->Uid,
                   tab](ScCharacterPresenter& screen) { return screen.ComeBackAsync(uid, tab); };
  way.back().loader = [comeBack] {
    return SceneManager::LoadSceneAsync<ScCharacterPresenter>(comeBack, true, {}, true);
  };
  SceneManager::RestoreWayBack(std::move(way));
}

Task<> ScCharacterPresenter::ComeBackAsync(int64_t uid, CharacterTab tab) {
  co_await InitializeAsync(uid);
  // Without a hero the tab isn't restored, as the equipment and skill tabs need one to load.
  if (CharacterModel()) co_await ShowTabAsync(tab);
}

Task<> ScCharacterPresenter::FollowHeroAsync() {
  // Recorded before the awaits below, so the way back names the new hero and tab even while their
  // content is loading. Only the tab on show is loaded; the others are loaded when ShowTabAsync
  // comes through here again.
  LeaveWayBack();
  UpdateCharacterModel();
  if (_view_->CurrentTab() == CharacterTab::Equipment) co_await InitalizeEquipmentListAsync();
  if (_view_->CurrentTab() == CharacterTab::Skill)
    co_await _skillView->InitializeAsync(CharacterModel()->DataCharacter);
}

Task<> ScCharacterPresenter::RefreshHeroAsync() {
  auto block = HoldInput();
  co_await _view_->CharacterUpdate();
  UpdateCharacterModel();
}

Task<> ScCharacterPresenter::SwitchTabAsync(int index) {
  constexpr std::array tabs{CharacterTab::Revenant, CharacterTab::Equipment, CharacterTab::Skill};
  // Toggle 0 is the hero, 1 the equipment and 2 the skills. Other numbers, such as -1 or 3, are
  // ignored, which also keeps the cast and the lookup in range.
  if (index >= 0 && index < std::ssize(tabs)) co_await ShowTabAsync(tabs[static_cast<size_t>(index)]);
}

Task<> ScCharacterPresenter::ShowTabAsync(CharacterTab tab) {
  _view_->SetCurrentTab(tab);
  co_await FollowHeroAsync();
}

Task<> ScCharacterPresenter::BackAsync() {
  // Back goes up one page at a time: from liberation to the hero, from a tab to the list, and from
  // the list out through BattleStartUseCase. LeaveWayBack comes after ReturnToList because it
  // reads the current tab from the view.
  auto tab = _view_->CurrentTab();
  if (tab == CharacterTab::Liberation) co_return _view_->LiberationToRevenant();
  if (tab != CharacterTab::List) {
    co_await _view_->SettleLevelUp();
    _view_->ReturnToList(UserTeamUseCase().GetModel(), UserCharacterUseCase().GetAll());
    co_return LeaveWayBack();
  }
  co_await BattleStartUseCase::BackToResultAsync();
}

// ── Levels ──

// What has been tapped for is sent first: nothing is bought any more once the scene is leaving. The popups close
// before its answer comes, so the player hears of a failure.
Task<> ScCharacterPresenter::StartSceneOutLoadAsync() {
  // Started before the base call and awaited after it. LevelUpAsync drops a wish that reaches it
  // once IsLeaving() is true.
  auto level = _view_->SettleLevelUp();
  co_await ScenePresenterBase::StartSceneOutLoadAsync();
  co_await level;
}

Task<> ScCharacterPresenter::LevelUpAsync(ScCharacterView_New::LevelUpWish wish) {
  constexpr double celebrationSeconds = 1;
  auto block = HoldInput();
  // Runs on each way out, also after a refused request, so the view doesn't stay in the middle of
  // a level-up. It holds the view rather than this presenter, and tests it because the view may be
  // gone by then.
  auto unlock = Finally([view = _view_] {
    if (view) view->FinishLevelUp();
  });
  if (IsLeaving()) co_return;  // the wish comes a moment after its tap
  // Read before the request, because the view needs the power from before the level-up for
  // comparison.
  int oldBattlePower = wish.Hero->DataCharacter->GetBattlePower();
  if (!co_await Api::Character::LevelUp::UseCase::ConnectAsync(GetHeaderUserModel(), wish.Hero, wish.Count))
    co_return;
  SoundExtension::Play(E_Se::Character_Grow);
  co_await _view_->CharacterLevelUp(wish.Hero, oldBattlePower);
  UpdateCharacterModel();
  if (Ptr lessons = TutorialManager::Of(*this); lessons && lessons->IsRunning()) {
    co_await DelayWhileAlive(celebrationSeconds);
    // Tested again, since the tutorial may have ended during the wait. While lessons run, no
    // offers are shown after a level-up.
    if (lessons) lessons->TriggerCustomEvent();  // the hero has his level
    co_return;
  }
  if (!HasNewOffers()) co_return;  // the next level can be bought at once
  co_await SceneManager::Stay().Delay(celebrationSeconds);
  // Both guards are released by hand before the popup is awaited. Otherwise input would stay held
  // and the level-up unfinished for as long as the offers are open.
  unlock.Dispose();
  block.Release();
  co_await ShowPopupEventAsync();
}

// Also when he comes in: he may have been called away before, or have been to the shop for their price.
Task<> ScCharacterPresenter::ShowPopupEventAsync() {
  if (!HasNewOffers() || Tutorials::IsTutorial("ScCharacter")) co_return;
  auto result = co_await ShowEventShopPopupAsync(offersOfLevels, GetHeaderUserModel());
  // What was bought may pay for a level or a grade.
  if (result == IPopupEventShop::Result::BUY && _view_->CurrentTab() != CharacterTab::List)
    co_await RefreshHeroAsync();
}

// These two show the hero with the level that was tapped for just before. Its answer may lead elsewhere.
Task<> ScCharacterPresenter::ShowStatsAsync() {
  co_await _view_->SettleLevelUp();
  co_await OpenPopupAsync<PopupStatusDetail>(CharacterModel());
}

Task<> ScCharacterPresenter::ResetLevelAsync() {
  co_await _view_->SettleLevelUp();
  auto hero = CharacterModel();
  // A locked hero can't be reset; the popup doesn't even open.
  if (hero->IsLock) co_return Ui::Toast("TOASTMSG_LOCK_EQUIP");
  if (co_await OpenPopupAsync<PopupRevenantReset>(hero)) co_await RefreshHeroAsync();
}

Task<> ScCharacterPresenter::LockAsync(bool isLock) {
  co_await _view_->SettleLevelUp();  // its answer tells of the lock too
  auto hero = CharacterModel();
  // A toggle that already agrees with the hero sends no request.
  if (isLock == hero->IsLock) co_return;
  SoundExtension::Play(E_Se::Touch);
  _view_->ShowLock();  // as it is until the server agrees
  co_await Api::Hero::Lock::UseCase::ConnectAsync(hero);
  _view_->ShowLock();
}

// ── Liberation ──

void ScCharacterPresenter::UpdateCharacterModel() {
  // The model is updated first, because the button and the open liberation page are both drawn
  // from it. This has to run after each change of the hero or of what the player owns, or the
  // button would show an old state.
  _liberationModel.UpdateTarget(CharacterModel());
  _view_->SetLiberationButton(_liberationModel.NextCharacter != nullptr, _liberationModel.IsAffordable());
  if (_view_->CurrentTab() == CharacterTab::Liberation) _view_->RefreshLiberationView(_liberationModel);
}

void ScCharacterPresenter::OpenLiberation() {
  if (_liberationModel.NextCharacter) _view_->OnLiberation(_liberationModel);
}

Task<> ScCharacterPresenter::LiberateAsync() {
  if (!_liberationModel.IsAffordable()) co_return;
  auto block = HoldInput();
  // Kept across the await, so the answer is stored in the hero it was asked for.
  auto hero = CharacterModel();
  auto response = co_await Api::Hero::RevenantLiberation::Request{.TargetIdx = hero->Uid}.ConnecAsync();
  if (!response) co_return;
  // The answer goes into the models first; the list and then the hero's page are drawn from them.
  Api::Hero::StoreUpgrade(*response, *hero, *GetHeaderUserModel());
  FillList();
  co_await RefreshHeroAsync();
  block.Release();
  co_await OutlastDoubleTap();
}

// ── Equipment ──

Task<> ScCharacterPresenter::InitalizeEquipmentListAsync() {
  // The cooldown ends when the tab is opened or another hero follows, so it holds back only
  // repeated use on the same page. RefreshEquipmentAsync doesn't come through here and leaves it
  // running.
  _autoEquipCooldown.Dispose();
  // The slots are requested first and awaited last, so the list needn't wait for them.
  auto slots = _equipView->InitializeAsync(CharacterModel());
  co_await InitializeAsync_EquipmentList();
  co_await slots;
}

Task<> ScCharacterPresenter::InitializeAsync_EquipmentList() {
  return _equipView->InitializeAsync_EquipmentList(ScEquipListUseCase().GetModel().Equips);
}

Task<> ScCharacterPresenter::RefreshEquipmentAsync(std::optional<int> oldBattlePower) {
  auto block = HoldInput();
  // The hero's view is updated before the badge compares powers. OpenEquipAsync passes no old
  // power, so no difference is shown after it.
  co_await _view_->CharacterUpdate();
  if (oldBattlePower) _view->ActionBattlePower(*CharacterModel(), *oldBattlePower);
  UpdateCharacterModel();
  co_await InitializeAsync_EquipmentList();
}

Task<> ScCharacterPresenter::OpenEquipAsync(EquipClick click) {
  using Input = PopupEquipDetail::ResultInput;
  // A tap on an empty slot only fills the list for that slot.
  if (!click.Equip)
    co_return co_await _equipView->Initialize_EquipmentListAsync(CharacterModel(), click.Slot);
  // Copied as values before the popup, which may change the piece. If an unlocked piece of level 3
  // is closed at level 5, (false, 3) differs from (false, 5) and the page is refreshed; if nothing
  // changed, it isn't.
  auto before = std::pair(click.Equip->IsLock, click.Equip->Level);
  // Also after a failure: the piece may have been levelled, or taken off another hero, before it.
  bool isChanged = true;
  // Runs on each way out, also on an exception. It refers to isChanged, which therefore has to be
  // declared before it. The screen may be gone or leaving when the popup ends, and then nothing is
  // refreshed.
  auto refresh = Finally([&] {
    if (isChanged && Alive() && !IsLeaving()) RefreshEquipmentAsync().Forget();
  });
  EquipDetailPopupUseCase detail(GetHeaderUserModel());
  auto [result, piece] = co_await detail.ShowPopupAsync(
      CharacterModel(), click.Equip, click.IsWorn ? Input::UnEquip : Input::Equip, click.Slot);
  if (result == Input::Close) isChanged = before != std::pair(piece->IsLock, piece->Level);
  if (result != Input::ShowEquipCharacter) co_return;
  // The player is on the way to the hero who wears the piece, so this page isn't refreshed.
  isChanged = false;
  if (auto wearer = UserCharacterUseCase().GetEquippedCharacter(piece->Uid))
    SceneMove::ToCharacter(wearer->Uid, false);
}

Task<> ScCharacterPresenter::AutoMountAsync() {
  using Choice = PopupEquipMountAlign::Choice;
  constexpr double cooldownSeconds = 5;
  auto hero = CharacterModel();
  // The same toast answers when no hero is on show and while the cooldown is running.
  if (!hero || _autoEquipCooldown.Active()) co_return Ui::Toast("TOASTMSG_JUST_MOMENT_PLEASE");
  AutoEquip chooser(hero, UserEquipUseCase().GetAll());
  auto available = chooser.IsAvailableAutoEquip();
  auto choice = co_await OpenPopupAsync<PopupEquipMountAlign>(available.ByBattlePower, available.ByRarity);
  if (choice == Choice::None) co_return;
  auto changes =
      choice == Choice::Rarity ? chooser.GetAutoEquipItemByRarity() : chooser.GetAutoEquipItemByBattlePower();
  if (changes.empty()) co_return Ui::Toast("UI_HEROES_AUTO_MOUNT_NOTHING");

  // Held only now, since the popup above needs the player's input.
  auto block = HoldInput();
  int oldBattlePower = hero->DataCharacter->GetBattlePower();
  co_await Api::Equip::Change::UseCase::ConnectAsync(hero, changes);
  co_await RefreshEquipmentAsync(oldBattlePower);
  // The callback does nothing; only the timer's being active counts. It starts once the changes
  // are on show, so a closed popup or an empty set of changes costs no waiting time.
  _autoEquipCooldown = Timer(cooldownSeconds).Subscribe([] {}).AddTo(*this);
}

Task<> ScCharacterPresenter::UnMountAsync() {
  auto block = HoldInput();
  auto hero = CharacterModel();
  // A copy, so that the empty slots, which are null, are removed from the request and not from the
  // hero. With two pieces worn, two are sent; with none, there is no request at all.
  Pieces worn = hero->Equips();
  std::erase(worn, nullptr);
  if (worn.empty()) co_return;
  int oldBattlePower = hero->DataCharacter->GetBattlePower();
  if (!co_await Api::Equip::Unequip::UseCase::ConnectAsync(worn)) co_return;
  co_await RefreshEquipmentAsync(oldBattlePower);
}

}  // namespace Korvane
