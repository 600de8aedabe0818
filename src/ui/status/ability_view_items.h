#pragma once

#include "data/characters/character_status.h"
#include "data/equipment/data_equip.h"
#include "engine/ui/button.h"
#include "ui/variants/ui_type_setting.h"

namespace Korvane {

// One stat of a piece of equipment, with what it has gained.
class AbilityViewItemStatus : public Component {
  COMPONENT(AbilityViewItemStatus, Component)
  SETTINGS((Ptr<Image>, _icon), (Ptr<Label>, _staticText),  // the stat's name
           (Ptr<Label>, _abilityText), (Ptr<Label>, _upgradeText))
 public:
  // Without a value from before, no gain is shown.
  void Initialize(const CharacterStatusEntity& entity, const CharacterStatusEntity* before);
};

// The slots of a piece's options in the order in which they are shown: first those that hold one. Empty ones may
// lie between them.
std::vector<int> OptionSlotsAsShown(const std::vector<EquipmentOption>& options, int slotCount);

// One ability of a piece of equipment, or the slot of one of its options.
class AbilityViewItemAbility : public Component {
  COMPONENT(AbilityViewItemAbility, Component)
  SETTINGS((Ptr<Label>, _nameText), (Ptr<Label>, _text), (Ptr<Image>, _frame),
           (Ptr<UITypeSetting>, _gauge),      // by the ability's grade
           (Ptr<UITypeSetting>, _openSkill),  // by E_SubSkillStatus
           (Ptr<Label>, _notYetText), (Ptr<Label>, _lockText), (Ptr<Button>, _changeButton),
           (Ptr<Label>, _changeText),
           (Ptr<UITypeSetting>, _buttonType))  // a change can be paid, and it can't
 public:
  using EquipPtr = Shared<DataEquip>;
  struct Change {
    EquipPtr Equip;  // null for an empty slot
    int SlotIndex = 0;
  };

  int SlotIndex = 0;
  E_SubSkillStatus Status{};
  std::string Rarity;  // that opens a slot which is NotOpen

  // `equip` and `ability` are null for a slot without an option. Options that stay as they are make a change
  // dearer.
  void Initialize(int slotIndex, EquipPtr equip, const DataCharacterAbility* ability, E_SubSkillStatus status,
                  std::string rarity, int lockedOptions = 0);
  // For whoever gives the row a way to be tapped.
  Subject<EquipPtr> OnClick;
  // The player wants another option here, and can pay for it.
  Stream<Change> OnChangeClick() const { return _subjectChangeClick; }

 protected:
  void OnCreated() override;

 private:
  void AskForChange();

  EquipPtr _dataEquip;
  bool _canPay = false;
  Subject<Change> _subjectChangeClick;
};

}  // namespace Korvane
