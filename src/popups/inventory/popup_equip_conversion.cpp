/*
 * Shows a piece of equipment and lets the player pay to roll its options anew, or merely shows it.
 * For a held piece, UpdateSubSkill redraws the options and works out the price and whether a roll
 * is allowed; it runs at the start and again after a lock or a roll. ConvertAsync trusts that
 * stored verdict instead of checking the price itself. A lesson takes the same path with a copy,
 * made-up pieces and made-up ticket counts. The other overloads share ShowPiece but hide the
 * options, the button and the counts.
 */
#include "popups/inventory/popup_equip_conversion.h"

#include "api/equip/equip_use_cases.h"
#include "data/config/global_config.h"
#include "engine/io/device.h"
#include "framework/upward.h"
#include "popups/inventory/equip_detail_info_view.h"
#include "ui/kit/popup_kit.h"

namespace Korvane {

REGISTER_COMPONENT(PopupEquipConversion);

namespace {

// The number of locks must match a row exactly. Without the config or such a row there is no
// price, and SetOptionPay then allows no roll.
std::optional<ChangeEquipmentOption> RollPriceWith(int lockedOptions) {
  auto prices = GlobalConfigMaster::GetDataAtJson<std::vector<ChangeEquipmentOption>>();
  if (!prices) return std::nullopt;
  auto price = std::ranges::find(*prices, lockedOptions, &ChangeEquipmentOption::LockedOption);
  return price == prices->end() ? std::nullopt : std::optional(*price);
}

int LockedOptionCount(const UserEquipModel& piece) {
  return static_cast<int>(std::ranges::count(piece.Options, true, &EquipmentOption::IsLock));
}

}  // namespace

Task<HeldEquip> PopupEquipConversion::ShowAsync(std::shared_ptr<UserDataModel> userModel,
                                                HeldEquip equipModel, bool isTutorial) {
  _userModel = std::move(userModel);
  _isTutorial = isTutorial;
  // A lesson's locks must not reach a model that somebody stores.
  _equipModel = isTutorial ? std::make_shared<UserEquipModel>(*equipModel) : equipModel;
  ShowPiece(_equipModel->DataEquip);
  ShowSkillView();
  UpdateSubSkill();
  OnTap(_conversionBtn, this, &PopupEquipConversion::ConvertAsync);

  if (_subSkillListView)
    OnTap(_subSkillListView->OnClickSubSkill(), this, &PopupEquipConversion::LockOptionAsync);
  co_await ShowAndWaitAsync();
  co_return _equipModel;
}

Task<> PopupEquipConversion::ShowAsync(Shared<DataEquip> dataEquip) {
  ShowPiece(dataEquip);
  HideSkillView();
  Ui::Hide(_conversionBtn);
  Ui::ShowBlockOf(_countText, false);
  co_await ShowAndWaitAsync();
}

Task<> PopupEquipConversion::ShowAsync(Reward reward) {
  return ShowAsync(RewardExtension::GetDataEquip(reward));
}

void PopupEquipConversion::ShowSkillView() { Ui::Show(_subSkillListView); }
void PopupEquipConversion::HideSkillView() { Ui::Hide(_subSkillListView); }

void PopupEquipConversion::ShowPiece(Shared<DataEquip> equip) {
  // Stops before a label is changed, so a missing piece never leaves a half-filled popup.
  if (!equip) throw MissingObject("The piece of equipment to be shown");
  Ui::Text(_gradeName, EquipGradeLine(*equip));
  Ui::Text(_name, equip->Name());
  _detailInfoView->Initialize(std::move(equip));
  // Only the publisher's page tells the chances of options.
  std::string page = GlobalConfigMaster::GetString("EquipmentSkillConversionRateURL", "");
  Ui::Show(_rateBtn, !page.empty());
  OnTap(_rateBtn, this, [page] { Device::OpenAddress(page); });
}

void PopupEquipConversion::UpdateSubSkill() {
  if (_subSkillListView) _subSkillListView->SetSubSkillInfo(*_equipModel);
  SetOptionPay();
}

// With every slot locked nothing is left to roll. At 3 locks in 3 slots, the price for 2 locks is
// looked up just for its kind of goods, and the need is shown as 0. At 0 locks the fallback stays
// at 0 instead of asking for -1.
void PopupEquipConversion::SetOptionPay() {
  int locked = LockedOptionCount(*_equipModel);
  auto price = RollPriceWith(locked);
  bool canRoll = price && locked < OptionSlotCount(*_equipModel->DataEquip);
  if (!canRoll) price = RollPriceWith(std::max(0, locked - 1));  // only tells what rolls are paid with
  auto cost = price.value_or(ChangeEquipmentOption());
  auto type = static_cast<E_ItemType>(cost.Param1);
  // Goods that aren't an item, or an item without a model, leave this null: the count is then 0
  // and no roll is allowed outside a lesson.
  auto held = cost.RewardType == RewardType::Item ? UserItemUseCase().GetModel(type) : nullptr;
  int owned = _isTutorial ? _tutorialTickets : held ? held->Count : 0;
  int needed = canRoll ? cost.Param2 : 0;

  // A lesson needs a price row and a free slot too, but its tickets aren't weighed against the
  // price.
  _canConvert = canRoll && (_isTutorial || (held && owned >= needed));
  if (price) _conversionBtn->Initialize(type, needed);
  if (!canRoll) _conversionBtn->SetNeedText(0, "0");  // not "free"
  _conversionBtn->SetCurrent(owned);
  _conversionBtn->SetLack(owned < needed);
  _conversionBtn->SetButtonType(ButtonTypeOf(_canConvert));
  Ui::Text(_countText, owned);
  Ui::Text(_needCount, needed);
}

Task<> PopupEquipConversion::LockOptionAsync(uint8_t slot) {
  if (_isTutorial) {
    // The lock lands on the copy made in ShowAsync. The ticket count is set, not lowered, and must
    // be set before UpdateSubSkill shows it.
    _equipModel->OptionLock(slot, true);
    _tutorialTickets = 99;
  } else {
    co_await Api::Equip::OptionLock::UseCase::ConnectAsync(_equipModel, slot);
  }
  // The popup may have closed during the request, and its views must then be left alone.
  if (Alive()) UpdateSubSkill();
}

Task<> PopupEquipConversion::ConvertAsync() {
  if (!_canConvert) {
    // The reason is worked out from the locks: 2 of 3 locked blames the goods, 3 of 3 blames the
    // slots.
    bool hasFreePlace = LockedOptionCount(*_equipModel) < OptionSlotCount(*_equipModel->DataEquip);
    co_return Ui::Toast(hasFreePlace ? "TOASTMSG_CONVERSION_NO_GOODS" : "TOASTMSG_CONVERSION_NO_SLOT");
  }
  HeldEquip rolled;
  if (_isTutorial)
    rolled = RollForLesson();
  else
    rolled = co_await Api::Equip::ChangeOption::UseCase::ConnectAsync(_userModel, _equipModel->Uid, 0);
  // Without a new piece the present one stays, with its options and price.
  if (!rolled || !Alive()) co_return;
  // Must come before UpdateSubSkill, which reads the options and locks from here. Grade, name and
  // icon aren't redrawn.
  _equipModel = rolled;
  PlaySoundEffect("Result_Conversion");
  if (_subSkillListView) _subSkillListView->PlayEffect();
  // Hiding it first lets the effect start over when it is still showing from the roll before.
  Ui::Hide(_changeEffect);
  Ui::Show(_changeEffect);
  UpdateSubSkill();
  if (!_isTutorial) co_await OutlastDoubleTap();
}

HeldEquip PopupEquipConversion::RollForLesson() {
  // The exchange sets the flag and tells what it was, so only the first call sees true. That roll
  // gives 99 tickets and an open first slot; later ones give 97 and a locked first slot. 1684
  // leads both lists, so the locked option seems to have survived the roll.
  bool isFirst = !std::exchange(_tutorialConversionFlag, true);
  _tutorialTickets = isFirst ? 99 : 97;
  auto piece = UserEquipUseCase().GetDefaultModel(
      LessonEquipId, 1, isFirst ? std::vector{1684, 1031, 1012} : std::vector{1684, 1015, 1093});
  piece->OptionLock(0, !isFirst);
  return piece;
}

}  // namespace Korvane
