#pragma once

#include "framework/presentation/popup/popup_base.h"
#include "popups/inventory/inventory_types.h"
#include "ui/status/ability_view.h"
#include "ui/status/equip_status_view.h"

namespace Korvane {

// One side of a comparison.
class PopupEquipCompareDetailView final : public Component {
  COMPONENT(PopupEquipCompareDetailView, Component)
  SETTINGS((Ptr<EquipIconView>, _equipIconView), (Ptr<Label>, _itemGrade), (Ptr<Label>, _itemName),
           (Ptr<EquipStatusView>, _equipStatusView), (Ptr<Label>, _itemLevel),
           (Ptr<Object>, _privateWeaponSkill), (Ptr<Label>, _privateWeaponSkillText),
           (Ptr<AbilityView>, _skillAbilityView), (Ptr<Button>, _prevButton), (Ptr<Button>, _nextButton),
           (Ptr<Image>, _equippedCharacter))  // its parent is hidden where nobody wears the piece
 public:
  // Previous and next lead through those of `items` that are of the same kind.
  Task<> InitializeAsync(HeldEquip userEquipModel, HeldEquips items);
  // The piece that is shown from now on.
  Stream<HeldEquip> OnSelectItem() const { return _subjectSelectItem; }
  Stream<HeldEquip> OnClickAbility() const;

 private:
  Task<> ChangeEquipItem(int index);
  Task<> UpdateData(HeldEquip piece);
  void InitializePrivateWeaponSkill(const UserEquipModel& piece);

  HeldEquips _equipModels;  // never empty
  int _index = 0;
  Subject<HeldEquip> _subjectSelectItem;
};

// What a hero wears beside what it could wear instead.
class PopupEquipCompare final : public PopupBase {
  COMPONENT(PopupEquipCompare, PopupBase)
  SETTINGS((Ptr<PopupEquipCompareDetailView>, _equipItemDetailView),
           (Ptr<PopupEquipCompareDetailView>, _selectItemDetailView), (Ptr<Button>, _equipButton))
 public:
  enum class Choice { Close, Equip, Conversion };
  struct Answer {
    Choice Chosen = Choice::Close;
    HeldEquip Equip;  // the candidate shown last, or the piece whose ability was tapped
  };
  Task<Answer> ShowAsync(HeldEquip equipItemModel, HeldEquip selectItemModel, HeldEquips items);

 private:
  HeldEquip _selectItem;
};

}  // namespace Korvane
