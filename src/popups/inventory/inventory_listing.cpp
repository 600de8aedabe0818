/*
 * Decides which equipment and items the bag shows and in what order. Choices on the bar are
 * written into an InventoryOrder, and the redraw that follows can pass it to the listing
 * functions. These filter first and sort after, and return new lists, leaving the held ones as
 * they are.
 */
#include "popups/inventory/inventory_listing.h"

#include "ui/lists/filter_choices.h"

namespace Korvane {
namespace {

constexpr size_t FlagsOfAKind = 5;

// Flag i stands for the value i + 1.
bool IsFlagged(const std::vector<bool>& flags, int value) {
  // Value 1 reads flag 0 and value 5 reads flag 4. Zero, negative values and those past the last
  // flag count as not set, which keeps the index in range.
  return value >= 1 && value <= std::ssize(flags) && flags[static_cast<size_t>(value - 1)];
}

bool PassesFlags(const InventoryFilter& filter, InventorySortFilterType kind, int value) {
  // A kind that the filter lacks lets everything pass, as one with no flag set does. With only
  // flag 1 set, value 2 alone passes.
  auto flags = filter.find(kind);
  return flags == filter.end() || std::ranges::count(flags->second, true) == 0 ||
         IsFlagged(flags->second, value);
}

std::string_view InvenTypeOf(E_InventoryTabType tab) {
  if (tab == E_InventoryTabType::Consumable) return "Consumable";
  return tab == E_InventoryTabType::Piece ? "MemoryPiece" : "ETC";
}

}  // namespace

void FollowOrder(ObjFilterEquipment& bar, Living& owner, InventoryOrder& order, std::function<void()> show) {
  auto follow = [&]<class Choice, class Part>(const Stream<Choice>& choices, Part& part) {
    // The subscriptions keep references into `order`, so it must live as long as they do. The
    // choice is written before show runs, so a redraw reads the new value.
    choices
        .Subscribe([&order, &part, show](const Choice& choice) {
          SoundExtension::Play(E_Se::Touch);
          part = static_cast<Part>(choice);
          LogTrace("Click Equip Type : {}, Current Grade : {}", EnumName(order.Type), EnumName(order.Grade));
          show();
        })
        .AddTo(owner);
  };
  bar.Initialize();
  follow(bar.OnChangeEquipType(), order.Type);
  follow(bar.OnChangeGrade(), order.Grade);
  follow(bar.OnClickSortDropdown(), order.Sort);
  follow(DescendingOf(bar), order.IsDescending);
}

InventoryFilter OpenFilterOf(E_InventoryTabType tab) {
  InventoryFilter filter;
  filter[InventorySortFilterType::Grade].resize(FlagsOfAKind);
  if (tab == E_InventoryTabType::Equipable) filter[InventorySortFilterType::Weapon].resize(FlagsOfAKind);
  return filter;
}

HeldEquips ListEquipment(const HeldEquips& held, const InventoryOrder& order, const InventoryFilter& filter) {
  auto pieces = ObjFilterEquipment::Filter(held, order.Type, order.Grade);
  std::erase_if(pieces, [&](auto& piece) {
    // Comes first, since the type is read through DataEquip further on.
    return !piece->DataEquip || !PassesFlags(filter, InventorySortFilterType::Grade, piece->Grade()) ||
           !PassesFlags(filter, InventorySortFilterType::Weapon,
                        static_cast<int>(piece->DataEquip->EquipType));
  });
  return ObjFilterEquipment::Sort(pieces, order.Sort, order.IsDescending);
}

HeldItems ListItems(const HeldItems& held, E_InventoryTabType tab, std::optional<bool> isDescending,
                    const InventoryFilter& filter) {
  HeldItems items;
  std::ranges::copy_if(held, std::back_inserter(items), [&](auto& item) {
    auto& row = item->Data.Master;
    // Items without a master row are dropped here, so the sort below can read the grade unchecked.
    return row && row->InvenType == InvenTypeOf(tab) &&
           PassesFlags(filter, InventorySortFilterType::Grade, row->Grade);
  });
  if (!isDescending) return items;
  // Turns the keys round and not the list, so items with equal keys keep their order in both
  // directions. Descending, grades 1 and 3 become -1 and -3, and 3 comes first.
  int sign = *isDescending ? -1 : 1;
  std::ranges::stable_sort(items, {}, [&](auto& item) {
    // A key held at 0 has no say: Etc goes by id alone, Consumable by grade alone, and Piece by
    // grade and then id.
    int grade = tab == E_InventoryTabType::Etc ? 0 : item->Data.Master->Grade;
    int id = tab == E_InventoryTabType::Consumable ? 0 : item->ItemId;
    return std::pair(sign * grade, sign * id);
  });
  return items;
}

HeldEquips ListSaleCandidates(const HeldEquips& pieces, const InventoryFilter& rarities) {
  // The Grade entry must exist, or at() throws; OpenFilterOf makes one. With no flag set the
  // result is empty, unlike in PassesFlags.
  auto& flags = rarities.at(InventorySortFilterType::Grade);
  HeldEquips candidates;
  std::ranges::copy_if(pieces, std::back_inserter(candidates),
                       [&](auto& piece) { return IsFlagged(flags, static_cast<int>(piece->Rarity())); });
  std::ranges::sort(candidates, {}, [](auto& piece) {
    // False sorts before true, which puts worn pieces last. Lower grades, rarities, levels and ids
    // then lead, and the negated Uid settles ties: 7 and 9 become -7 and -9, so 9 comes first.
    return std::tuple(piece->RevenantIdx != 0, piece->Grade(), piece->Rarity(), piece->Level, piece->EquipId,
                      -piece->Uid);
  });
  return candidates;
}

}  // namespace Korvane
