/*
 * Works out what the player is told about a summon on offer: when it ends, whom it features, what
 * it costs him and how far off the guaranteed reward is. The prices and the guarantee are computed
 * afresh from the model and the account on each call, so they are as current as what is passed in.
 * Only the end of the sale is fixed, when the product is made.
 */
#include "scenes/summons/summon_product.h"

#include "common/localization/localize.h"
#include "framework/data/config/server_time.h"
#include "master/shop_masters.h"
#include "master/summon_masters.h"
#include "userdata/items/user_item_model.h"

namespace Korvane {

SummonProduct::SummonProduct(const GachaModel& model) : GachaModel(model) {
  // A remaining time of 0 leaves SaleEnd empty, and HasEnded is then false for good.
  if (SaleRemainTime != 0) SaleEnd = ServerTime::RemainTimeToNow(SaleRemainTime);
}

bool SummonProduct::HasEnded() const { return SaleEnd && *SaleEnd <= ServerTime::NowDateTime(); }

std::vector<int> SummonProduct::FeaturedIds() const {
  std::vector<int> ids;
  for (auto& pickup : PickupInfos) ids.push_back(pickup.PickupTargetId);
  return ids;
}

Row<RevenantMaster> SummonProduct::FeaturedHero() const {
  // The ids of an equipment summon belong to another table, so they must not be looked up among
  // the heroes.
  if (!IsForHeroes() || PickupInfos.empty()) return nullptr;
  return RevenantMaster::GetOrDefault(PickupInfos[0].PickupTargetId);
}

bool SummonPrice::IsTicket() const {
  // This relies on the order of E_ItemType: the ticket types have to stay together between these
  // two.
  return ItemType >= E_ItemType::RevenantSummonSpecial && ItemType <= E_ItemType::EquipmentSummon;
}

// Tickets either cover the amount or lead to Shop. Otherwise free gems are asked first: at a price
// of 300, 300 free ones give MoonStone, none free but 300 paid ones Onyx, and none of either Shop.
SummonPrice SummonPrice::Of(const GachaModel& product, GachaPlayCount count, const UserDataModel& account) {
  using enum GachaEnableType;
  SummonPrice price{.Item = ItemMaster::GetOrDefault(product.RequiredItemID),
                    .Amount = count == GachaPlayCount::play10 ? product.Price10 : product.Price1};
  if (!price.Item) {
    LogError("Item Info Null    gachaBanner.Data.RequiredItemID  {}", product.RequiredItemID);
    // Kind is still its default, Shop, so the summon counts as one the player can't pay.
    return price;
  }
  price.ItemType = TryParseEnum<E_ItemType>(price.Item->ItemType).value_or(E_ItemType::None);
  if (price.IsTicket()) {
    auto tickets = UserItemUseCase().GetModel(price.Item->id);
    bool isSpecial = price.ItemType == E_ItemType::RevenantSummonSpecial ||
                     price.ItemType == E_ItemType::EquipmentSummonSpecial;
    price.Held = tickets ? tickets->Count : 0;
    price.Kind = price.Held < price.Amount ? Shop : isSpecial ? SpeciailInvitation : Invitation;
  } else {
    price.Held = account.FreeGem;
    price.Kind = price.Held >= price.Amount ? MoonStone : account.PayGem >= price.Amount ? Onyx : Shop;
  }
  return price;
}

std::string SummonProduct::Description() const {
  if (IsSelectable()) {
    auto shown = ShopGachaInfoMaster::GetOrDefault(ProductId);
    return shown ? Localize::Get(shown->DescKey) : "";
  }
  // The enum needs its namespace here, since the member of the same name hides it.
  if (GachaType == Korvane::GachaType::Standard) return Localize::Get(DescKey);
  auto guarantee = SummonGuarantee::Of(*this);
  return Localize::Get(DescKey, {PickupInfos.empty() ? guarantee.Max : guarantee.Remaining()});
}

SummonGuarantee SummonGuarantee::Of(const GachaModel& product) {
  constexpr int usualMax = 80;
  using Correction = GachaCorrectionMaster;
  auto row = Correction::First<&Correction::GachaType, &Correction::Category>(
      NullableString(EnumName(product.GachaType)), NullableString(EnumName(product.InventoryType)));
  // A summon with a chosen target counts its draws by that target, not by the product.
  int count = product.PickupTargetInfo ? product.PickupTargetInfo->PlayGachaCount : product.PlayGachaCount;
  int max = row && row->MaxCount > 0 ? row->MaxCount : usualMax;
  // The cap keeps Remaining from going below 0: 95 draws of 80 leave 0, 30 leave 50.
  return {.Count = std::min(count, max), .Max = max};
}

}  // namespace Korvane
