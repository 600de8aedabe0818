#pragma once

#include "scenes/heroes/hero_types.h"

namespace Korvane {

// Finds what a hero should put on, among the pieces that nobody wears.
class AutoEquip {
 public:
  using Changes = std::vector<std::pair<EquipSlotType, HeroScreens::PiecePtr>>;
  // By which measure something would change.
  struct Availability {
    bool ByBattlePower = false;
    bool ByRarity = false;
  };

  AutoEquip(HeroScreens::HeroPtr hero, const HeroScreens::Pieces& held);

  // What is worn stays unless the measure itself is higher.
  Changes GetAutoEquipItemByBattlePower() const { return Choose(Measure::BattlePower); }
  Changes GetAutoEquipItemByRarity() const { return Choose(Measure::Rarity); }
  Availability IsAvailableAutoEquip() const;

 private:
  enum class Measure { BattlePower, Rarity };
  // The measure, then what decides between equal pieces.
  using Rank = std::array<float, 3>;

  static Rank RankOf(const UserEquipModel& piece, Measure measure);
  // The best first; equal ones keep their order.
  static HeroScreens::Pieces Ranked(const HeroScreens::Pieces& pieces, Measure measure);
  // What is worn there, by the measure; an empty slot is below everything.
  float WorthOf(E_EquipSlot slot, Measure measure) const;
  Changes Choose(Measure measure) const;
  void ChooseRings(const HeroScreens::Pieces& best, Measure measure, Changes& changes) const;

  HeroScreens::HeroPtr _hero;
  std::vector<std::pair<E_EquipType, HeroScreens::Pieces>> _spare;  // types as they first occur in the bag
};

}  // namespace Korvane
