/*
 * Sorts the spare pieces by type once, then answers by either measure which of them beat what the
 * hero wears. The constructor keeps the pieces he can wield, Choose ranks each type and compares
 * its best with the worn one, and rings are settled apart because they have two slots. Nothing is
 * put on here; the caller gets pairs of slot and piece.
 */
#include "scenes/heroes/auto_equip.h"

#include <map>

#include "data/enums/conversions.h"

namespace Korvane {

using namespace HeroScreens;

AutoEquip::AutoEquip(HeroPtr hero, const Pieces& held) : _hero(std::move(hero)) {
  for (auto& piece : held) {
    if (!piece->DataEquip) continue;
    auto type = piece->DataEquip->EquipType;
    auto group = std::ranges::find(_spare, type, [](auto& spare) { return spare.first; });
    // The group is made before the piece is tested, so a type may stay empty; Choose skips those.
    if (group == _spare.end()) group = _spare.emplace(group, type, Pieces());
    if (piece->RevenantIdx == 0 && CanWield(_hero->WeaponType(), *piece)) group->second.push_back(piece);
  }
}

AutoEquip::Availability AutoEquip::IsAvailableAutoEquip() const {
  return {.ByBattlePower = !GetAutoEquipItemByBattlePower().empty(),
          .ByRarity = !GetAutoEquipItemByRarity().empty()};
}

AutoEquip::Rank AutoEquip::RankOf(const UserEquipModel& piece, Measure measure) {
  float power = piece.DataEquip ? piece.DataEquip->GetBattlePower() : 0;
  auto rarity = static_cast<float>(piece.Rarity()), grade = static_cast<float>(piece.Grade());
  // Arrays compare from the front, so later values count only when earlier ones are equal.
  return measure == Measure::BattlePower ? Rank{power, rarity, grade} : Rank{rarity, grade, power};
}

// Each is ranked once: battle power takes long.
Pieces AutoEquip::Ranked(const Pieces& pieces, Measure measure) {
  // A multimap keeps pieces of equal rank, in the order they were added.
  std::multimap<Rank, PiecePtr, std::greater<>> ranks;
  for (auto& piece : pieces) ranks.emplace(RankOf(*piece, measure), piece);
  Pieces ranked;
  for (auto& [rank, piece] : ranks) ranked.push_back(piece);
  return ranked;
}

float AutoEquip::WorthOf(E_EquipSlot slot, Measure measure) const {
  auto& worn = _hero->GetEquip(slot);
  // Below any real value, so even a piece of power 0 fills an empty slot.
  return worn ? RankOf(*worn, measure).front() : std::numeric_limits<float>::lowest();
}

AutoEquip::Changes AutoEquip::Choose(Measure measure) const {
  Changes changes;
  for (auto& [type, spare] : _spare) {
    if (spare.empty()) continue;
    auto best = Ranked(spare, measure);
    if (type == E_EquipType::Ring)
      ChooseRings(best, measure, changes);
    else if (RankOf(*best[0], measure).front() > WorthOf(ConvertEquipSlot(type), measure))
      changes.emplace_back(ToEquipSlot(type), best[0]);
  }
  return changes;
}

// The hero ends up with the best two of the worn and the spare rings.
void AutoEquip::ChooseRings(const Pieces& best, Measure measure, Changes& changes) const {
  float left = WorthOf(E_EquipSlot::RingLeft, measure), right = WorthOf(E_EquipSlot::RingRight, measure);
  // If the second best spare beats both worn rings, both go: 90 and 85 replace 50 and 80. With 90
  // and 60 only the 50 gives way, to the 90.
  if (best.size() > 1 && RankOf(*best[1], measure).front() > std::max(left, right)) {
    changes.emplace_back(EquipSlotType::RingLeft, best[0]);
    changes.emplace_back(EquipSlotType::RingRight, best[1]);
  } else if (RankOf(*best[0], measure).front() > std::min(left, right)) {
    // The weaker side is replaced, the left one if they are equal.
    changes.emplace_back(left <= right ? EquipSlotType::RingLeft : EquipSlotType::RingRight, best[0]);
  }
}

}  // namespace Korvane
