#pragma once

#include "master/hero_masters.h"
#include "master/reward_masters.h"
#include "userdata/shop/shop_model.h"

namespace Korvane {

// How a summon would be paid. Onyx and Shop are for a player who is short, with and without onyx to make
// up for it.
enum class GachaEnableType : int { MoonStone, Onyx, Shop, Invitation, SpeciailInvitation };
ENUM(GachaPlayCount, play1 = 1, play10 = 10, playFree = 11);  // the free one is for watching an advert

inline int SizeOf(GachaPlayCount count) { return count == GachaPlayCount::play10 ? 10 : 1; }

// A summon on offer. To be made as soon as the server has told of it, since its time counts from then.
struct SummonProduct : GachaModel {
  explicit SummonProduct(const GachaModel& model);
  bool IsForHeroes() const { return InventoryType == Korvane::InventoryType::Revenant; }
  // The player chooses whom it features.
  bool IsSelectable() const { return PickupTargetInfo != nullptr; }
  std::vector<int> FeaturedIds() const;
  // The first of them; null for equipment, and where there is none.
  Row<RevenantMaster> FeaturedHero() const;
  // In the player's language. One that features something tells after how many draws that is sure.
  std::string Description() const;
  bool HasEnded() const;

  std::optional<DateTime> SaleEnd;
};
using ProductPtr = std::shared_ptr<SummonProduct>;

// What a summon costs, and whether the player can pay it.
struct SummonPrice {
  static SummonPrice Of(const GachaModel& product, GachaPlayCount count, const UserDataModel& account);
  bool IsTicket() const;
  bool IsLacking() const { return Kind == GachaEnableType::Onyx || Kind == GachaEnableType::Shop; }

  Row<ItemMaster> Item;  // a ticket or moonstones; null where the tables lack it
  E_ItemType ItemType{};
  int Amount = 0;
  int64_t Held = 0;
  GachaEnableType Kind = GachaEnableType::Shop;
};

// How near the summon is that gives a featured reward for sure.
struct SummonGuarantee {
  static SummonGuarantee Of(const GachaModel& product);
  int Remaining() const { return Max - Count; }

  int Count = 0;
  int Max = 0;
};

// What the player asks for with a pay button.
struct SummonOrder {
  ProductPtr Product;
  GachaEnableType Kind{};
  GachaPlayCount Count{};
};

}  // namespace Korvane
