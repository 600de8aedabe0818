#pragma once

#include "data/enums/game_enums.h"
#include "popups/inventory/inventory_types.h"
#include "ui/lists/sort_and_filter.h"

// Which of the things held the bag shows, and in what order.
namespace Korvane {

// What the bar above the equipment says. Default stands for all.
struct InventoryOrder {
  E_InventorySort Sort = E_InventorySort::Rarity;
  bool IsDescending = true;
  E_EquipType Type = E_EquipType::Default;
  E_EquipGrade Grade = E_EquipGrade::Default;
};

// Writes each choice made on the bar into `order`, which `owner` holds, and calls `show`.
void FollowOrder(ObjFilterEquipment& bar, Living& owner, InventoryOrder& order, std::function<void()> show);

// With no flag set. Only that of the equipment has flags for types.
InventoryFilter OpenFilterOf(E_InventoryTabType tab);

HeldEquips ListEquipment(const HeldEquips& held, const InventoryOrder& order, const InventoryFilter& filter);
// Those of one tab. Without a direction they stay in their order.
HeldItems ListItems(const HeldItems& held, E_InventoryTabType tab, std::optional<bool> isDescending,
                    const InventoryFilter& filter);
// The pieces whose rarity has its flag set: those that will be missed least first, and the worn ones last.
HeldEquips ListSaleCandidates(const HeldEquips& pieces, const InventoryFilter& rarities);

}  // namespace Korvane
