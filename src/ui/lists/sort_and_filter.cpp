/*
 * Turns the toggles of a filter panel into streams of choices, and filters and sorts lists of
 * equipment or heroes by such choices. The static Filter and Sort leave the given list as it is
 * and return a new one that shares its entries, so a screen can start from its full list after
 * each change. Sorting gives each entry an array of numbers, compared from the first to the last;
 * the kind of order decides only which numbers stand in it and in what sequence.
 */
#include "ui/lists/sort_and_filter.h"

#include <array>

#include "common/localization/localize.h"
#include "userdata/heroes/user_team_model.h"

namespace Korvane {

REGISTER_COMPONENT(ObjFilterEquipment);
REGISTER_COMPONENT(ObjFilterRevenent);

namespace {

// Values to compare one after the other, the greatest first; a negated one runs the other way.
using Keys = std::array<int64_t, 7>;

// Entries that are equal in all keep their order. Keys are worked out once each: battle power takes long.
template <class List, class KeysOf>
List Sorted(const List& list, bool isDescending, KeysOf keysOf) {
  // Each entry travels with its keys, and only the keys are compared.
  std::vector<std::pair<Keys, typename List::value_type>> entries;
  entries.reserve(list.size());
  for (auto& entry : list) entries.emplace_back(keysOf(*entry), entry);
  // The comparison is turned round, not the finished list. Equal entries A, B therefore stay A, B
  // in both directions, where reversing the result would give B, A.
  std::ranges::stable_sort(
      entries, [&](auto& a, auto& b) { return isDescending ? a.first > b.first : a.first < b.first; });
  List sorted;
  sorted.reserve(list.size());
  for (auto& entry : entries) sorted.push_back(std::move(entry.second));
  return sorted;
}

template <class List, class Accept>
List Accepted(const List& list, Accept accept) {
  List accepted;
  std::ranges::copy_if(list, std::back_inserter(accepted), [&](auto& entry) { return accept(*entry); });
  return accepted;
}

}  // namespace

void ObjFilterBase::Initialize() {
  // The translation replaces the key in the dropdown itself, so this is for one call per panel: a
  // second would look up translated texts as keys.
  for (auto& option : _sortDropdown->options) option = Localize::Get(option);
  _sortDropdown->Refresh();
}

// ── Equipment ──

Stream<E_EquipType> ObjFilterEquipment::OnChangeEquipType() const {
  // A toggle that goes off yields nothing, so a change from weapons to armour arrives as one
  // choice, Armor.
  return Choices<E_EquipType>({{_equipAll, E_EquipType::Default},
                               {_equipWeapon, E_EquipType::Weapon},
                               {_equipArmor, E_EquipType::Armor},
                               {_equipHat, E_EquipType::Hat},
                               {_equipRing, E_EquipType::Ring},
                               {_equipNecklace, E_EquipType::Necklace}});
}

Stream<E_EquipGrade> ObjFilterEquipment::OnChangeGrade() const {
  return Choices<E_EquipGrade>({{_gradeAll, E_EquipGrade::Default},
                                {_gradeN, E_EquipGrade::Normal},
                                {_gradeR, E_EquipGrade::High},
                                {_gradeSR, E_EquipGrade::Rare},
                                {_gradeSSR, E_EquipGrade::Epic},
                                {_gradeUR, E_EquipGrade::Legendary}});
}

ObjFilterEquipment::List ObjFilterEquipment::Filter(const List& list, E_EquipType equipType,
                                                    E_EquipGrade grade) {
  return Accepted(list, [&](const UserEquipModel& equip) {
    // Rarity and grade are compared as numbers, so the values of both have to correspond.
    bool hasGrade =
        grade == E_EquipGrade::Default || static_cast<int>(equip.Rarity()) == static_cast<int>(grade);
    // Equipment without its data has no type to compare and passes only where all types are shown.
    return hasGrade && (equipType == E_EquipType::Default ||
                        (equip.DataEquip && equip.DataEquip->EquipType == equipType));
  });
}

ObjFilterEquipment::List ObjFilterEquipment::Sort(const List& list, E_InventorySort sortType,
                                                  bool isDescending,
                                                  const UserCharacterModel* userCharacterModel) {
  // Keys that a case leaves out are zero for all entries and decide nothing.
  return Sorted(list, isDescending, [&](const UserEquipModel& equip) -> Keys {
    int64_t rarity = static_cast<int>(equip.Rarity()), isWorn = equip.RevenantIdx != 0;
    switch (sortType) {
      case E_InventorySort::Rarity: {
        // Stands before rarity, so in descending order a piece of rarity 2 that the given hero
        // wears precedes another's of rarity 5. Without a hero it is 0 throughout and rarity
        // decides first.
        bool isOwn = userCharacterModel && equip.RevenantIdx == userCharacterModel->Uid;
        // The id is negated to run against the rest: in descending order id 101 precedes 205, as
        // -101 is greater than -205.
        return {isOwn, rarity, equip.Grade(), equip.Level, -equip.EquipId, isWorn, equip.IsLock};
      }
      case E_InventorySort::Level:
        return {equip.Level, rarity, equip.Grade(), -equip.EquipId, isWorn, equip.IsLock};
      case E_InventorySort::New:
        // Pieces of the same moment stay as they were in the given list.
        return {equip.RegDateTime().Ticks};
    }
    // Thrown while keys are worked out, so an empty list comes back empty whatever the kind of
    // order.
    throw std::invalid_argument("no order of equipment: " + std::to_string(static_cast<int>(sortType)));
  });
}

// ── Heroes ──

Stream<E_WeaponType> ObjFilterRevenent::OnChangeWeaponType() const {
  return Choices<E_WeaponType>({{_weaponAll, E_WeaponType::Default},
                                {_weaponSword, E_WeaponType::Sword},
                                {_weaponStaff, E_WeaponType::Staff},
                                {_weaponBook, E_WeaponType::Book},
                                {_weaponGun, E_WeaponType::Gun},
                                {_weaponBlunt, E_WeaponType::Blunt}});
}

Stream<E_ElementType> ObjFilterRevenent::OnChangeAttribute() const {
  return Choices<E_ElementType>({{_attributeAll, E_ElementType::Neutral},
                                 {_attributeFire, E_ElementType::Fire},
                                 {_attributeWater, E_ElementType::Water},
                                 {_attributeElec, E_ElementType::Lightning}});
}

ObjFilterRevenent::List ObjFilterRevenent::Filter(const List& list, E_WeaponType weaponType,
                                                  E_ElementType attribute) {
  return Accepted(list, [&](const UserCharacterModel& hero) {
    return (attribute == E_ElementType::Neutral || hero.DataCharacter->ElementType == attribute) &&
           (weaponType == E_WeaponType::Default || hero.WeaponType() == weaponType);
  });
}

ObjFilterRevenent::List ObjFilterRevenent::Sort(const List& list, E_MateSort sortType, bool isDescending) {
  UserTeamUseCase teams;
  // Needs DataCharacter and its Master for every hero, whatever the order; Filter reads
  // DataCharacter only when an attribute is chosen.
  return Sorted(list, isDescending, [&](const UserCharacterModel& hero) -> Keys {
    auto& row = *hero.DataCharacter->Master;
    int64_t rarity = hero.GetCharacterRarityToInt();
    // Decided before battle power is worked out, which this order doesn't need. The sign cancels
    // the direction: of indices 3 and 7, 3 comes first in descending order, as -3 > -7, and in
    // ascending order, as 3 < 7.
    if (sortType == E_MateSort::New)  // heroes of one moment always by their index
      return {hero.RegDateTime.Ticks, isDescending ? -row.Index : row.Index};
    int64_t power = hero.DataCharacter->GetBattlePower();
    if (sortType == E_MateSort::Revenent) return {row.ListOrder, power, rarity, row.Grade, hero.Level};
    // Looked up only for the orders below, which use it near the end to part heroes that are
    // otherwise equal.
    bool isInTeam = teams.IsInTeam(hero.Uid);
    switch (sortType) {
      case E_MateSort::BattlePower:
        return {power, rarity, row.Grade, hero.Level, row.ListOrder, isInTeam, hero.IsLock};
      case E_MateSort::Level:
        // In descending order, level 40 with power 900 precedes level 39 with power 2000; power
        // counts only between heroes of one level.
        return {hero.Level, power, rarity, row.Grade, row.ListOrder, isInTeam, hero.IsLock};
      case E_MateSort::Grade:
        return {rarity, row.Grade, hero.Level, power, row.ListOrder, isInTeam, hero.IsLock};
      default:
        throw std::invalid_argument("no order of heroes: " + std::to_string(static_cast<int>(sortType)));
    }
  });
}

}  // namespace Korvane
