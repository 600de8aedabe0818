/*
 * Sells levels for a held piece and works out what they cost. Refresh counts the levels that can
 * be paid and gives the picker its limit; a picked number comes to ChooseCount, which sets the
 * button, the price and the preview. BuyAsync buys that number, refreshes the panel and then
 * publishes the success. The same path serves the popup and the embedded panel, with the listeners
 * bound only once.
 */
#include "popups/inventory/popup_equip_levelup.h"

#include "api/equip/equip_use_cases.h"
#include "core/state/tutorials.h"
#include "framework/upward.h"
#include "ui/kit/popup_kit.h"

namespace Korvane {

REGISTER_COMPONENT(PopupEquipLevelup);

namespace {

// A row prices the step up from its own level, so the upper end is left out: from 3 to 5 takes
// rows 3 and 4.
std::vector<Row<EquipLevelMaster>> LevelRowsOf(const DataEquip& equip, int fromLevel, int toLevel) {
  std::vector<Row<EquipLevelMaster>> rows;
  for (auto& row : EquipLevelMaster::Where<&EquipLevelMaster::GroupKey>(equip.Master->LevelGroupKey))
    if (row->Level >= fromLevel && row->Level < toLevel) rows.push_back(row);
  return rows;
}

// The highest level from which the table leads on, for any piece of its group.
int LastPricedLevel(const DataEquip& equip) {
  // If the last row is for level 59 this gives 59, although that row leads to 60. Without rows it
  // gives 0.
  int last = 0;
  for (auto& row : LevelRowsOf(equip, 0, std::numeric_limits<int>::max())) last = std::max(last, row->Level);
  return last;
}

}  // namespace

int64_t HeldAmountOf(const DataItem& needed, const UserDataModel& account) {
  // An item model goes first; without one, the amount is read as a currency of the account.
  auto item = UserItemUseCase().GetModel(needed.ItemId);
  return item ? item->Count : account.GetCurrencyAmount(needed.ItemType);
}

UpgradeTable EquipLevelCost(const DataEquip& equip, int fromLevel, int toLevel) {
  return UpgradeTable(LevelRowsOf(equip, fromLevel, toLevel));
}

int AffordableEquipLevels(const UserEquipModel& piece, const UserDataModel& account) {
  UpgradeTable sum;
  int level = piece.Level;
  for (; level < piece.MaxLevel(); ++level) {
    // The sum grows with each level and is checked as a whole. With 200 held and steps of 100 and
    // 150, the first passes and the second fails at 250, so the answer is 1.
    sum.Add(LevelRowsOf(*piece.DataEquip, level, level + 1));
    if (!sum.IsHaveItem(UserItemUseCase(), account)) break;
  }
  return level - piece.Level;
}

Task<bool> PopupEquipLevelup::ShowAsync(std::shared_ptr<UserDataModel> userModel, HeldEquip equipModel) {
  ShowEmbedded(std::move(userModel), std::move(equipModel));
  co_await ShowAndWaitAsync();
  co_return _isLevelUp;
}

void PopupEquipLevelup::ShowEmbedded(std::shared_ptr<UserDataModel> userModel, HeldEquip equipModel) {
  // An empty model marks the first call. Bind must therefore come before the assignment, and
  // repeated calls don't double the listeners.
  if (!_equipModel) Bind();
  _userModel = std::move(userModel);
  _equipModel = std::move(equipModel);
  Refresh();
}

void PopupEquipLevelup::Bind() {
  _multipleBuyView->OnChange().Subscribe([this](int count) { ChooseCount(count); }).AddTo(*this);
  // A lesson passes the click on, but not the press that moves the picker.
  _multipleBuyView->OnPlusPress()
      .Subscribe([this] {
        if (Tutorials::IsTutorial(EnumName(E_Scene::ScCharacter))) ChooseCount(1);
      })
      .AddTo(*this);
  OnTap(_buy, this, &PopupEquipLevelup::BuyAsync);
}

void PopupEquipLevelup::Refresh() {
  auto& piece = *_equipModel;
  // Comes first, as the red dot, the picker's limit and ChooseCount depend on it.
  _affordableCount = AffordableEquipLevels(piece, *_userModel);
  if (_equip) _equip->Initialize(piece.DataEquip, true);
  if (_currentStatus) _currentStatus->Initialize(*piece.DataEquip, false);
  if (_nextStatus)
    _nextStatus->Initialize(*piece.DataEquip, false);  // what the chosen levels are compared with
  Ui::Look(_endLevelType, piece.IsMaxLevel() ? 2 : piece.IsNextMaxLevel() ? 1 : 0);
  Ui::Text(_levelCount, piece.MaxLevel());
  _buy->SetComplete(piece.IsMaxLevel());
  _buy->SetRedDot(_affordableCount > 0);
  // One level is offered even to a player who can't pay, so that its price can be seen; at the
  // highest level there is none.
  _multipleBuyView->Initialize(piece.IsMaxLevel() ? 0 : std::max(_affordableCount, 1),
                               Localize::Get("SYSTEM_COMMON_TXT_ABILITY_LEVELUP_KR"), false);
}

void PopupEquipLevelup::ChooseCount(int count) {
  auto& piece = *_equipModel;
  // Never beyond the highest level: 5 picked at level 58 of 60 become 2.
  _buyCount = std::min(count, piece.MaxLevel() - piece.Level);
  // Both are needed, since the count may be 1 although nothing can be paid.
  _buy->SetButtonType(ButtonTypeOf(_buyCount > 0 && _affordableCount > 0));
  ShowCost();
  // The preview is built from fresh data with the same options; the held piece keeps its level
  // until the purchase.
  if (_nextStatus)
    _nextStatus->Initialize(*DataEquip::Create(piece.EquipId, piece.Level + _buyCount, piece.Options), true);
  TellOfLastLevel();
}

// With no level chosen it shows no price, unless even the first level can't be paid.
void PopupEquipLevelup::ShowCost() {
  auto& piece = *_equipModel;
  _buy->InitializeCurrency();
  if (piece.IsMaxLevel() || (_buyCount == 0 && _affordableCount > 0)) return;
  // At level 10, a count of 3 adds up rows 10 to 12, while a count of 0 still prices row 10.
  auto cost = EquipLevelCost(*piece.DataEquip, piece.Level, piece.Level + std::max(_buyCount, 1));
  for (int place = 0; auto& needed : cost.NeedItems) {
    auto held = HeldAmountOf(needed, *_userModel);
    _buy->SetMoney(place, needed, held);
    // The place moves on only here, so that amount and lack go to the same one.
    _buy->SetLack(place++, held < needed.Count);
  }
}

void PopupEquipLevelup::TellOfLastLevel() {
  // With the last row at 59, a piece at 57 sets this off from a count of 2.
  bool isOverMax =
      _buyCount > 0 && _equipModel->Level + _buyCount >= LastPricedLevel(*_equipModel->DataEquip);
  // Told only when the count crosses the line; it must drop below it before the message can come
  // again.
  if (isOverMax && !_isShowOverMax) Ui::TellAsync("SYSTEM_POPUP_NOMORE_EQUIPMENT_UPGRADE").Forget();
  _isShowOverMax = isOverMax;
}

Task<> PopupEquipLevelup::BuyAsync() {
  // Tested before the money: at the highest level the affordable count is 0 too, and the player
  // would get the wrong message.
  if (_equipModel->IsMaxLevel()) co_return Ui::Toast("TOASTMSG_NOMORE_EQUIPMENT_UPGRADE");
  if (_affordableCount == 0) co_return Ui::Toast("TOASTMSG_COMMON_NOT_ENOUGH_CURRENCY");
  if (_buyCount == 0) co_return;
  Ui::Hide(_fx_EquipLevelUp);
  co_await Api::Equip::LevelUp::UseCase::ConnectAsync(_userModel, _equipModel,
                                                      static_cast<int16_t>(_buyCount));
  _isLevelUp = true;
  if (!Alive()) co_return;
  SoundExtension::Play(E_Se::Equip_LevelUp);
  PlaySoundEffect("SE_UI_GearUpgrade");
  if (_levelUpAnimation) _levelUpAnimation->Play();
  Ui::Show(_fx_EquipLevelUp);
  // The panel is brought up to date before listeners hear of the success.
  Refresh();
  _subjectSuccessLevelUp.Publish();
}

}  // namespace Korvane
