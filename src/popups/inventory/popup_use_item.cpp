/*
 * Asks how an item is to be used: one popup for a count alone, the other also for one reward out
 * of a package. Both fill their fields, wait to be closed, and give an answer only for a Confirmed
 * close. The picker writes the count straight into the popup, so it is ready when the wait ends.
 * In a package, a tapped row is published by the list, and Select keeps the mark, the answer and
 * the button in step.
 */
#include "popups/inventory/popup_use_item.h"

#include "popups/inventory/popup_inventory_list_view.h"
#include "popups/items/popup_item_info.h"
#include "popups/summons/popup_item_rate.h"
#include "ui/kit/popup_kit.h"
#include "userdata/heroes/hero_rewards.h"

namespace Korvane {

REGISTER_COMPONENT(PopupUseItem);
REGISTER_COMPONENT(PopupPackageUseListViewItem);
REGISTER_COMPONENT(PopupPackageUseListView);
REGISTER_COMPONENT(PopupUsePackage);

namespace {

// Begins with 1; `count`, which belongs to the picker's owner, is always the number shown.
void PickUseCount(MultipleBuyView& picker, const UserItemModel& item, int& count) {
  // Subscribed before Initialize, so a number published there reaches `count` too. It is held by
  // reference and must live as long as the subscription; both callers pass a field of their popup.
  picker.OnChange().Subscribe([&count](int shown) { count = shown; }).AddTo(picker);
  picker.Initialize(MostUsesOf(item), Localize::Get("UI_COMMON_TXT_USE_COUNT"), false, 1);
}

void TellAboutOnTap(ItemIconView& icon, const UserItemModel& item) {
  // Copies the data, so the tap doesn't depend on `item` still being there.
  OnTap(icon, &icon, [data = item.Data] { return Ui::ShowDetailAsync(data); });
}

}  // namespace

int MostUsesOf(const UserItemModel& item) {
  auto& row = *item.Data.Master;
  // For memory pieces MaxAmount is both the size of a set and the cap on sets. With 10, 35 held
  // give 3 uses, and 250 give 10 rather than 25. Without a MaxAmount the answer is 0, which also
  // avoids dividing by zero.
  if (row.InvenType == "MemoryPiece")
    return row.MaxAmount > 0 ? std::min(item.Count / row.MaxAmount, row.MaxAmount) : 0;
  // With a MaxAmount of 10, 4 held give 4 and 40 give 10. Without one, 40000 held give 32767.
  return std::min(item.Count,
                  row.MaxAmount > 0 ? row.MaxAmount : INT16_MAX);  // as many as a call can ask for
}

// ── How many ──

Task<int> PopupUseItem::ShowAsync(HeldItem model, ConsumeItemApplyType itemType) {
  ShowItem(model, itemType);
  PickUseCount(*_multipleBuyView, *model, _useCount);
  OfferChances(_rateInfoBtn, model->ItemId);
  bool canUse = MostUsesOf(*model) > 0;
  bool isPiece = model->Data.ItemType == E_ItemType::MemoryPiece ||
                 model->Data.ItemType == E_ItemType::RandomMemoryPiece;
  _confirmBtn->SetButtonType(ButtonTypeOf(canUse));
  // With nothing to use, the button stays tappable but explains itself instead of closing, so it
  // can't confirm a count that the player doesn't have.
  if (canUse)
    CloseOn(_confirmBtn, Confirmed);
  else
    OnTap(_confirmBtn, this, [isPiece] {
      Ui::Toast(isPiece ? "UI_EXCHANGE_TXT_MESSAGE_01" : "SYSTEM_ERROR_NETWORK_CODE_4003");
    });
  co_return co_await ShowAndWaitAsync() == Confirmed ? _useCount : 0;
}

void PopupUseItem::ShowItem(const HeldItem& item, ConsumeItemApplyType applyType) {
  using enum ConsumeItemApplyType;
  bool isExchange = applyType == ActiveRevenant || applyType == RandomRevenant;
  SetTitle(Localize::Get(isExchange ? "UI_EXCHANGE_TXT_POPUP_TITLE" : "UI_EXCHANGE_TXT_POPUP_COMMON_TITLE "));
  _confirmBtn->SetName(
      Localize::Get(isExchange ? "UI_EXCHANGE_TXT_POPUP_BUTTON_01" : "POPUP_ITEM_DETAIL_USE"));
  Ui::Text(_itemNameText, item->Data.Name());
  Ui::Text(_itemDescText, item->Data.Desc());
  // Of memories a hero takes a full set, of letters a single one.
  bool isOfSet = isExchange && item->Data.Master->InvenType == "MemoryPiece";
  Ui::Show(_countText, applyType != NormalReward && !isOfSet);
  Ui::Localized(_countText, "UI_COMMON_TXT_HAVE_ITEM_AMOUNT", {item->Count});
  // Exactly one of the two icons is shown, and the detail tap below goes to that one.
  Ui::Show(_pieceIconView, isOfSet);
  Ui::Show(_itemIconView, !isOfSet);
  if (isOfSet)
    ShowMemoryPiece(*_pieceIconView, *item);
  else
    _itemIconView->Initialize(*item);
  TellAboutOnTap(isOfSet ? *_pieceIconView : *_itemIconView, *item);
}

// ── Which ──

void PopupPackageUseListViewItem::UpdateData(Reward data) {
  // Stored first, because MasterId reads it below.
  Data = std::move(data);
  // The icon's own tap is left empty, since SetList uses it for choosing.
  auto* icon = _icon->Initialize(Data, RewardTap::Nothing);
  if (MasterId() == 0) icon->SetEnable(E_ButtonType::Disable);
  Ui::Text(_name, NameOfReward(Data));
  SetSelect(false);
}

int PopupPackageUseListViewItem::MasterId() const {
  if (auto hero = RewardExtension::Get<RewardRevenant>(Data)) return hero->Data->RevenantId;
  if (auto equip = RewardExtension::Get<RewardEquipment>(Data)) return equip->Data->EquipmentId;
  if (auto item = RewardExtension::Get<RewardItem>(Data)) return item->Data->ItemId;
  return 0;
}

void PopupPackageUseListView::Initialize(const UserItemModel& itemModel) {
  auto use = ConsumableApplyMaster::GetOrDefault(itemModel.ItemId);
  if (!use) throw MissingObject(fmt::format("The contents of item {}", itemModel.ItemId));
  auto contents = RewardMasterExtension::ToRewardBases(use->ApplyValue);
  // Rows read their reward without a null check, as Select does for its Type, so empty entries go
  // out before rows are made.
  std::erase(contents, nullptr);
  SetList(contents);
}

void PopupPackageUseListView::SetList(const std::vector<Reward>& rateDatas) {
  Ui::FillCopies(_itemPackagePanelTemplate, rateDatas,
                 [this](PopupPackageUseListViewItem& entry, const Reward& reward) {
                   entry.UpdateData(reward);
                   // A reward without an id gets no tap, so it can't reach Select and be answered
                   // with 0, which stands for no choice.
                   if (entry.MasterId() == 0) return;
                   auto choose = [this, tapped = Entry(entry)] { _subectClickItem.Publish(tapped); };
                   OnTap(entry.Icon(), this, choose);
                   OnTap(entry.Get<Button>(), this, choose);
                 });
}

Task<PopupUsePackage::Answer> PopupUsePackage::ShowAsync(HeldItem model) {
  Ui::Text(_itemNameText, model->Data.Name());
  Ui::Localized(_countText, "UI_COMMON_TXT_HAVE_ITEM_AMOUNT", {model->Count});
  _itemIconView->Initialize(*model);
  TellAboutOnTap(*_itemIconView, *model);
  PickUseCount(*_multipleBuyView, *model, _answer.Count);
  _view->Initialize(*model);
  // Starts with nothing chosen and the button greyed. The count set up by the picker above is left
  // alone.
  Select(nullptr);
  OnTap(_view->OnClickItem(), this, &PopupUsePackage::Select);
  // Wired even while greyed, so that a tap without a choice says what is needed instead of
  // closing.
  OnTap(_confirmBtn, this, [this] {
    if (_selected)
      Close(Confirmed);
    else
      Ui::Toast("TOASTMSG_COMMON_CHOOSE_ITEM");
  });
  bool isConfirmed = co_await ShowAndWaitAsync() == Confirmed;
  // A choice made before cancelling still sits in `_answer`, so a fresh one is returned in its
  // place.
  co_return isConfirmed ? _answer : Answer();
}

// A second tap takes the choice back.
void PopupUsePackage::Select(const PopupPackageUseListView::Entry& entry) {
  // The old row is unmarked before `_selected` is overwritten. With A chosen, a tap on B moves the
  // mark to B, and another tap on B leaves nothing chosen and MasterId at 0.
  if (_selected) _selected->SetSelect(false);
  _selected = entry.Get() == _selected.Get() ? nullptr : entry.Get();
  if (_selected) _selected->SetSelect(true);
  _answer.MasterId = _selected ? _selected->MasterId() : 0;
  // Ids come from separate tables for heroes, equipment and items, so the type has to go with the
  // id. With no choice it keeps its former value, and MasterId tells.
  if (_selected) _answer.Type = _selected->Data->Type;
  _confirmBtn->SetButtonType(ButtonTypeOf(_answer.MasterId != 0));
}

}  // namespace Korvane
