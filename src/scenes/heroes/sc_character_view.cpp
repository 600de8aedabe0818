/*
 * Drives the hero screen: it turns between the list, one hero's tabs and the liberation page, and
 * lets the player buy levels by tapping or holding a button. A press starts a count, letting go
 * starts a short timer, and the timer publishes all that was gathered as a single wish on
 * OnLevelUp. CharacterLevelUp then shows the new level, and FinishLevelUp ends the wish; until
 * that call no further one is sent. _data and _currentTab hold what is shown and decide whether a
 * press counts.
 */
#include "scenes/heroes/sc_character_view.h"

#include "framework/presentation/widgets/pointer_streams.h"
#include "popups/heroes/popup_revenant_reset.h"
#include "popups/inventory/popup_equip_levelup.h"

namespace Korvane {

REGISTER_COMPONENT(ScCharacterView);
REGISTER_COMPONENT(ScCharacterView_New);

namespace {

// Hiding comes first, because showing a part that is already visible would not start it again.
template <class Part>
void Replay(const Part& part) {
  Ui::Hide(part);
  Ui::Show(part);
}

}  // namespace

void ScCharacterView::ActionBattlePower(const UserCharacterModel& characterModel, int oldBattlePower) {
  int power = characterModel.DataCharacter->GetBattlePower();
  // An unchanged power counts as a gain of 0. From 1200 to 1150 is a loss, and the text gets 50
  // without a sign, since the key tells the direction.
  bool isGain = power >= oldBattlePower;
  Ui::Text(_changeBattelPowerText, power);
  Ui::Localized(_addBattelPowerText,
                isGain ? "UI_REVENANT_TXT_DETAIL_POWER_VALUE_03" : "UI_REVENANT_TXT_DETAIL_POWER_VALUE_04",
                {std::abs(power - oldBattlePower)});
  Ui::Look(_levelUpAnim, isGain);
  Replay(_levelUpAnim);
}

// ── Pages ──

void ScCharacterView_New::OnCreated() {
  auto& presses = _levelUpBtn->GetOrAdd<EventTriggerHandler>();
  presses.OnEventDown().Subscribe([this] { PressLevelUp(); }).AddTo(*this);
  presses.OnEventUp().Subscribe([this](const PointerEvent& event) { ReleaseLevelUp(event); }).AddTo(*this);
}

void ScCharacterView_New::Initialize(std::shared_ptr<UserDataModel> userDataModel,
                                     const Shared<UserTeamModel>& team, HeroScreens::Heroes heroes) {
  _userDataModel = std::move(userDataModel);
  FillList(team, std::move(heroes));
}

void ScCharacterView_New::FillList(const Shared<UserTeamModel>& team, HeroScreens::Heroes heroes) {
  auto main = team ? team->Main() : nullptr, sub = team ? team->Sub() : nullptr;
  _characterListView->Initialize(std::move(heroes), main ? main->Uid : 0, sub ? sub->Uid : 0);
}

void ScCharacterView_New::ReturnToList(const Shared<UserTeamModel>& team, HeroScreens::Heroes heroes) {
  ResetLevelUp();
  _currentTab = CharacterTab::List;
  _uiAnimator->SetTrigger("List");
  _mainCharacterView->CleanUp();
  FillList(team, std::move(heroes));
}

void ScCharacterView_New::SetCurrentTab(CharacterTab tab) {
  _currentTab = tab;
  // Toggles and pages begin at Revenant, so Revenant gives 0, Equipment 1 and Skill 2. The toggle
  // is set without notice, or OnToggleChanged would report this call as a choice.
  int index = static_cast<int>(tab) - static_cast<int>(CharacterTab::Revenant);
  _toggleController->ToggleWithoutNotify(index);
  Ui::ShowOnly(_tabPages, index);
  Ui::Show(_characterEquipmentView->_characterEquipsView, tab == CharacterTab::Equipment);
  DropCount();
}

void ScCharacterView_New::OnLiberation(const LiberationModel& liberation) {
  // The exchange stores the new page and tests the old one, so a second call changes nothing;
  // RefreshLiberationView renews a page that is already open.
  if (std::exchange(_currentTab, CharacterTab::Liberation) == CharacterTab::Liberation) return;
  DropCount();
  _uiAnimator->SetTrigger("Liberation");
  RefreshLiberationView(liberation);
}

void ScCharacterView_New::LiberationToRevenant() {
  if (_currentTab == CharacterTab::Revenant) return;
  SetCurrentTab(CharacterTab::Revenant);
  _uiAnimator->SetTrigger("LiberationToRevenant");
}

void ScCharacterView_New::SetLiberationButton(bool isActive, bool gradeUp) {
  Ui::Look(_liberationTypeSetting, !isActive ? 0 : gradeUp ? 1 : 2);
}

// ── The hero ──

Task<> ScCharacterView_New::CharacterSelected(int64_t uid) {
  // Set before loading, so that InitializeView leaves out the equipment view. The page turns only
  // after loading, and a missing hero throws before that.
  SetCurrentTab(CharacterTab::Revenant);
  co_await InitializeView(uid, true);
  _uiAnimator->SetTrigger("Select");
}

Task<bool> ScCharacterView_New::OnClickNextBtn(bool isNext) {
  auto neighbour = _characterListView->NextCharacter(_data->Uid, isNext);
  if (neighbour) co_await InitializeView(neighbour->Uid, true);
  co_return neighbour != nullptr;
}

// The list's own models grow stale: a hero loses a piece to another, or gains by another's liberation.
Task<> ScCharacterView_New::InitializeView(int64_t uid, bool isSwap) {
  _data = UserCharacterUseCase().GetModel(uid);
  if (!_data) throw MissingObject(fmt::format("The hero {}", uid));
  auto hero = _data->DataCharacter;
  if (isSwap) {  // they would play again, for another hero, whenever their page is shown
    Ui::Hide(_levelupEffect);
    Ui::Hide(_powerBadge->_levelUpAnim);
  }
  Ui::Show(_loadingImage);
  // Both guards also run when an exception ends the coroutine, and in reverse order: the camera is
  // enabled first, then the loading sign goes.
  auto loaded = Finally([sign = _loadingImage] { Ui::Hide(sign); });
  Ui::Localized(_nameText, hero->Master->NameKey);
  Ui::Text(_maxLevelText, _data->MaxLevel());
  _gradeStarIcon->Initialize(_data->Grade());
  auto [isLast, isFirst] = _characterListView->isLast(uid);
  Ui::Show(_nextBtn, !isLast);
  Ui::Show(_prevBtn, !isFirst);
  ShowLock();
  // Disposes of a waiting timer, so taps that are not yet sent are lost unless SettleLevelUp was
  // awaited before.
  ResetLevelUp();

  co_await _rarityIcon->InitializeAsync(*hero);
  co_await _characterStatusView->InitializeAsync(hero, false);
  // The hero finds the camera where its move begins.
  bool isMoved = isSwap && _cameraAnim;
  if (isMoved) {
    _cameraAnim->Restart();
    _cameraAnim->SetEnabled(false);
  }
  auto move = Finally([camera = _cameraAnim, isMoved] {
    if (isMoved && camera) camera->SetEnabled(true);
  });
  co_await _mainCharacterView->InitializeAsync(_data, isSwap);
  if (_currentTab == CharacterTab::Equipment) co_await _characterEquipmentView->InitializeAsync(_data);
}

// A locked hero keeps his level, and is no material.
void ScCharacterView_New::ShowLock() {
  _lock->SetSilently(_data->IsLock);
  _resetButton->SetButtonType(ButtonTypeOf(!_data->IsLock));
}

// ── What levels cost ──

UpgradeTable ScCharacterView_New::GetBuyCount(int buyCount) const {
  return HeroLevelCost(_data->HeroGroup(), _data->Level, _data->Level + buyCount);
}

// Adds one level at a time and stops at the first total that can't be paid. At level 8 of 10 with
// enough for both, it tests 8 to 9 and 8 to 10 and ends with 2.
void ScCharacterView_New::GetMaxBuyCount() {
  _maxLevelCount = 0;
  while (_data->Level + _maxLevelCount < _data->MaxLevel() &&
         GetBuyCount(_maxLevelCount + 1).IsHaveItem(UserItemUseCase(), *_userDataModel))
    ++_maxLevelCount;
}

void ScCharacterView_New::SetLevelUpItems(int count) {
  auto costs = GetBuyCount(count);
  for (int index = 0; auto& item : costs.NeedItems) {
    _levelUpBuyBtn->Initialize(index, std::make_shared<DataItem>(item));
    auto held = HeldAmountOf(item, *_userDataModel);
    _levelUpBuyBtn->SetCurrent(index, held);
    _levelUpBuyBtn->SetLack(index++, held < item.Count);
  }
}

// ── Tapping and holding ──

void ScCharacterView_New::ResetLevelUp() {
  // Needs _data and _userDataModel, since the payable levels are worked out anew. Clearing
  // _isPressed means that the release of a finger still down is ignored.
  _countUp.Kill();
  _levelUpDelayCall.Dispose();
  _isPressed = false;
  _buyCount = 0;
  GetMaxBuyCount();
  SetLevelUpItems(1);
  bool isHighest = _data->IsMaxLevel();
  Ui::Text(_levelText, _data->Level);
  Ui::Show(_resetButton, _data->Level > 1);
  _levelUpBuyBtn->SetButtonType(ButtonTypeOf(_maxLevelCount > 0 && !_isLevelUp));
  if (auto* button = _levelUpBtn->Get<UIButton>()) button->SetButtonType(ButtonTypeOf(_maxLevelCount > 0));
  Ui::Look(_levelupTypeSetting, !isHighest);
  Ui::Show(_lackNotice, !isHighest && _maxLevelCount == 0);
}

bool ScCharacterView_New::InterruptCount() {
  // The running count stops even where the press is refused, but a waiting timer is disposed of
  // only when the press is accepted. Taps already gathered are thus still sent.
  _countUp.Kill();
  if (_isLevelUp || _maxLevelCount < 1 || _currentTab != CharacterTab::Revenant) return false;
  _levelUpDelayCall.Dispose();
  return true;
}

// Where another page is opened while a finger still holds the button, the next tap must not buy what was
// counted.
void ScCharacterView_New::DropCount() {
  if (_data && !_levelUpDelayCall.Active()) ResetLevelUp();
}

void ScCharacterView_New::PressLevelUp() {
  constexpr float holdSeconds = 0.1f;
  if (!InterruptCount()) return;
  _isPressed = true;
  auto show = [this](float count) {
    if (std::exchange(_buyCount, static_cast<int>(count)) == static_cast<int>(count)) return;
    Ui::Text(_levelText, _data->Level + _buyCount);
    SetLevelUpItems(std::min(_buyCount + 1, _maxLevelCount));  // what letting go would buy
  };
  // Goes on from the taps already gathered. With 3 counted, 10 payable and 0.15 seconds a level,
  // it runs for 7 * 0.15 = 1.05 seconds. The delay keeps a quick tap from counting as a hold.
  auto from = static_cast<float>(_buyCount), to = static_cast<float>(_maxLevelCount);
  _countUp =
      Tween::Value(*this, from, to, _interval * (to - from), show).SetEase(LevelUpEase).SetDelay(holdSeconds);
}

// The wish waits a moment, so that quick taps add up to one.
void ScCharacterView_New::ReleaseLevelUp(const PointerEvent& event) {
  constexpr double gatherSeconds = 0.2;
  if (!std::exchange(_isPressed, false) || !InterruptCount()) return;
  auto* under = event.Underneath();
  if (event.cancelled || !under || !under->IsWithin(_levelUpBtn->Host())) return ResetLevelUp();
  // The level begun counts too: a hold that shows 3 more buys 4, and a quick tap goes from 0 to 1.
  // The limit matters once the hold has reached the last payable level.
  _buyCount = std::min(_buyCount + 1, _maxLevelCount);
  Ui::Text(_levelText, _data->Level + _buyCount);
  SetLevelUpItems(_buyCount);
  _levelUpDelayCall = Timer(gatherSeconds, Clock::Unscaled).Subscribe([this] { SendLevelUp(); }).AddTo(*this);
}

void ScCharacterView_New::SendLevelUp() {
  // Set before publishing, because a subscriber may call FinishLevelUp at once, and setting it
  // afterwards would block every later press.
  _isLevelUp = true;
  _levelUpBuyBtn->SetButtonType(E_ButtonType::Disable);
  OnLevelUp.Publish({_data, _buyCount});
}

Task<> ScCharacterView_New::SettleLevelUp() {
  if (_levelUpDelayCall.Active()) {
    // Disposed of first, so that the timer can't send the same wish again. A finger that is still
    // down is not waited for.
    _levelUpDelayCall.Dispose();
    SendLevelUp();
  }
  co_await Until([this] { return !_isLevelUp; });
}

Task<> ScCharacterView_New::CharacterLevelUp(HeroPtr characterModel, int oldBattlePower) {
  _data = characterModel;
  ResetLevelUp();
  Replay(_levelupEffect);
  _powerBadge->ActionBattlePower(*_data, oldBattlePower);
  return _characterStatusView->InitializeAsync(_data->DataCharacter, false);
}

void ScCharacterView_New::FinishLevelUp() {
  _isLevelUp = false;
  // After a wish that was refused, this puts the real level back in place of the counted one.
  ResetLevelUp();
}

}  // namespace Korvane
