/*
 * Shows the products of one shop tab as a header and a list of entries. The products are grouped
 * into packages first, one entry is filled from each, and a tap on an entry's price is passed on
 * through OnClick. The entries are kept in _items, which UpdateView searches, so it has to run
 * after the list was filled.
 */
#include "scenes/shop/sc_shop_list_view_item.h"

#include "popups/shop/popup_shop_notices.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {

REGISTER_COMPONENT(ScShopListViewItem);

void ScShopListViewItem::Initialize(const ShopModels& shopModels,
                                    std::shared_ptr<UserDataModel> userDataModel) {
  UpdateData(shopModels, std::move(userDataModel));
  if (_scroll) _scroll->content->anchoredPosition.y = 0;
}

void ScShopListViewItem::UpdateData(const ShopModels& shopModels,
                                    std::shared_ptr<UserDataModel> userDataModel) {
  // The header speaks for the whole tab but is read from its first product. Without products it
  // keeps its last content.
  if (!shopModels.empty()) InitializeHeaderInfo(*shopModels.front());
  auto fill = [&](ScShopListViewSubItem& entry, const ShopModels& package) {
    entry.Initialize(package, userDataModel);
    // Asks for the product at the moment of the tap, because an entry with steps may have moved on
    // to another since it was filled.
    OnTap(entry._button, this, [this, tapped = Ptr(entry)] { OnClick.Publish(tapped->Shown()); });
  };
  auto packages = ProductsByEntry(shopModels);
  // As long as the number of entries is unchanged, the existing ones are filled again; otherwise
  // they are made anew from _item.
  if (packages.size() == _items.size())
    Ui::FillSlots(_items, packages, fill);
  else
    _items = Ui::FillCopies(_item, packages, fill);
}

void ScShopListViewItem::UpdateView() {
  int productId = GameDataManager::Instance().ShopSceneClickProductId;
  // An entry is found by the product it shows now, not by the others of its package. Without a
  // match the scroll position stays.
  auto entry = std::ranges::find_if(_items, [&](auto& one) { return one->HasShopModel(productId); });
  if (entry == _items.end()) return;
  auto heightOf = [](auto& one) { return one->Host().Rectangle()->anchoredPosition.y; };
  // With the first entry at -100 and the wanted one at -700, the content moves to 600, which puts
  // the wanted one where the first was.
  _scroll->content->anchoredPosition.y = heightOf(_items.front()) - heightOf(*entry);
}

void ScShopListViewItem::InitializeHeaderInfo(const ShopModel& shopModel) {
  Ui::Show(_bg, !shopModel.HeaderImage.empty());
  if (!shopModel.HeaderImage.empty()) Ui::Picture(_bg, ShopProducts::PictureAt(shopModel.HeaderImage));
  Ui::Localized(_title, shopModel.NameKey);
  Ui::Text(_desc, shopModel.DescKey.empty() ? "" : Localize::Get(shopModel.DescKey));
  Ui::Show(_periodRoot, shopModel.TimeLimitRemainTime > ServerTime::NowDateTime());
  Ui::Countdown(_periodTime, shopModel.TimeLimitRemainTime,
                {.LeadKey = "UI_SHOP_TXT_0033", .EndedKey = "UI_SHOP_TIME_IS_UP"});
  bool hasPeriod = shopModel.TimeLimit != ShopTabTimeLimit::None;
  // The key is built from the enum's name, so renaming a value of ShopTabTimeLimit changes which
  // text is looked up.
  Ui::Text(_period, hasPeriod ? Localize::Get("UI_SHOP_TXT_" + ToUpper(EnumName(shopModel.TimeLimit))) : "");
  Ui::Show(_info, !shopModel.NoticeDescKey.empty());
  OnTap(_info, this, [key = shopModel.NoticeDescKey] { return OpenPopupAsync<PopupStoreDetail>(key); });
}

std::vector<ShopModels> ScShopListViewItem::ProductsByEntry(const ShopModels& shopModels) const {
  std::vector<ShopModels> entries;
  for (auto& model : shopModels) {
    // By package, the ids 7, 9, 7 give two entries, 7 with two products and then 9; otherwise they
    // give three. No entry is ever empty, which the entries rely on.
    auto package = std::ranges::find(entries, model->Product->PackageId,
                                     [](auto& entry) { return entry.front()->Product->PackageId; });
    if (_isByPackage && package != entries.end())
      package->push_back(model);
    else
      entries.push_back({model});
  }
  return entries;
}

}  // namespace Korvane
