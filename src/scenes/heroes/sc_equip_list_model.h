#pragma once

#include "scenes/heroes/hero_types.h"

namespace Korvane {

// All that the bag held at one moment, and the slot of a hero that is to be filled from it.
struct ScEquipListModel {
  HeroScreens::Pieces Equips;
  HeroScreens::HeroPtr CurrentCharacter;  // null where the pieces are only looked at
  E_EquipSlot CurrentSlot = E_EquipSlot::Invalid;
  HeroScreens::PiecePtr CurrentEquip;  // null for an empty slot

  void ChangeEquip(HeroScreens::PiecePtr equip) const {
    if (CurrentCharacter) CurrentCharacter->SetEquip(CurrentSlot, std::move(equip));
  }
};

class ScEquipListUseCase {
 public:
  ScEquipListModel GetModel() const { return {.Equips = _equipUseCase.GetAll()}; }
  ScEquipListModel GetModel(const HeroScreens::HeroPtr& characterModel, E_EquipSlot slot) const {
    return {_equipUseCase.GetAll(), characterModel, slot, characterModel->GetEquip(slot)};
  }

 private:
  UserEquipUseCase _equipUseCase;
};

}  // namespace Korvane
