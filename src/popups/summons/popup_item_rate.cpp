/*
 * Turns the random contents of an item into rows of names and percentages. ItemRateData::Of joins
 * the item's apply row to its reward group, and PopupItemRate passes the result through the list
 * view to one row view per entry. OfferChances decides beforehand whether a button leads to this
 * popup or to a configured web page.
 */
#include "popups/summons/popup_item_rate.h"

#include "engine/io/device.h"
#include "ui/kit/popup_kit.h"

namespace Korvane {

REGISTER_COMPONENT(PopupItemRateListViewItem);
REGISTER_COMPONENT(PopupItemRateListView);
REGISTER_COMPONENT(PopupItemRate);

std::vector<ItemRateData> ItemRateData::Of(int itemId) {
  using Content = ConsumeItemRandomRewardMaster;
  std::vector<ItemRateData> rates;
  auto use = ConsumableApplyMaster::GetOrDefault(itemId);
  if (!use) return rates;
  for (auto& row : Content::Where<&Content::GroupKey>(use->ApplyValue)) {
    ItemRateData rate{.Count = row->Count(), .Rate = row->Rate};
    if (row->RewardType == "Equipment")
      rate.Equip = DataEquip::Create(row->TargetId(), 0);
    else if (ItemMaster::Get(row->TargetId()))
      rate.Item.emplace(row->TargetId(), row->Count());
    // An entry goes in with exactly one of Equip and Item set, and UpdateData relies on that when
    // it dereferences Item.
    if (rate.Equip || rate.Item) rates.push_back(std::move(rate));
  }
  return rates;
}

void OfferChances(const Ptr<Button>& button, int itemId) {
  using enum ConsumeItemApplyType;
  if (!button) return;
  auto use = ConsumableApplyMaster::GetOrDefault(itemId);
  auto type = use ? TryParseEnum<ConsumeItemApplyType>(use->ApplyType) : std::nullopt;
  std::string page = GlobalConfigMaster::GetString("ConsumableItemRateURL", "");
  // An item without an apply row, or with an unknown type, leaves type empty, so both comparisons
  // fail and the button hides. RandomRevenant also needs a page, while RandomReward can fall back
  // on the popup.
  Ui::Show(button, type == RandomReward || (type == RandomRevenant && !page.empty()));
  if (page.empty())
    OnTap(button, button.Get(), [itemId] { return OpenPopupAsync<PopupItemRate>(itemId); });
  else
    OnTap(button, button.Get(), [page] { Device::OpenAddress(page); });
}

void PopupItemRateListViewItem::UpdateData(const ItemRateData& data) {
  Ui::Show(_equipIconView, data.Equip != nullptr);
  Ui::Show(_itemIconView, !data.Equip);
  if (data.Equip) {
    _equipIconView->Initialize(data.Equip);
    _equipIconView->HideLevelText();
  } else {
    _itemIconView->Initialize(*data.Item);
    OnTap(_itemIconView, this, [item = *data.Item] { return Ui::ShowDetailAsync(item); });
  }
  Ui::Text(_itemNameText,
           fmt::format("{} X {}", data.Equip ? data.Equip->Name() : data.Item->Name(), data.Count));
  // Rate counts tenths of a percent: 25 reads 2.5% and 10 reads 1%.
  Ui::Text(_itemRateText, fmt::format("{}%", static_cast<float>(data.Rate) / 10));
}

void PopupItemRateListView::SetList(const std::vector<ItemRateData>& rateDatas) {
  Ui::FillCopies(_itemRatePanelTemplate, rateDatas,
                 [](PopupItemRateListViewItem& row, const ItemRateData& rate) { row.UpdateData(rate); });
}

Task<> PopupItemRate::ShowAsync(int itemId) {
  _view->SetList(ItemRateData::Of(itemId));
  CloseOn(_confirmBtn, Confirmed);
  co_await ShowAndWaitAsync();
}

}  // namespace Korvane
