#pragma once

#include "engine/ui/toggle.h"
#include "popups/inventory/popup_equip_levelup.h"
#include "ui/icons/character_card_view.h"
#include "ui/status/ability_view.h"

namespace Korvane {

// "SR Armour"
std::string EquipGradeLine(const DataEquip& equip);

// All about one piece of equipment, with what can be done to one that is held.
class EquipDetailInfoView final : public Component, public IEquipDetailInfoView {
  COMPONENT(EquipDetailInfoView, Component)
  SETTINGS((Ptr<EquipIconView>, _equipIconView), (Ptr<Label>, _gradeName), (Ptr<Label>, _name),
           (Ptr<CharacterChangeButton>, _equippedCharacter), (Ptr<Toggle>, _lock), (Ptr<Label>, _desc),
           (Ptr<Object>, _buttonRoot), (Ptr<UIButton>, _levelUpButton), (Ptr<UIButton>, _conversionButton),
           (Ptr<UIButton>, _fusionButton), (Ptr<UIButton>, _resetButton),
           (Ptr<EquipStatusView>, _currentStatus), (Ptr<AbilityView>, _abilityView),
           (Ptr<Object>, _abilityDesc),  // stays below the abilities
           (Ptr<Label>, _battlePower), (Ptr<Label>, _levelText), (Ptr<PopupEquipLevelup>, _popupEquipLevelup))
 public:
  // One of these, once.
  Task<> InitializeForLevelUp(std::shared_ptr<UserDataModel> userModel, HeldEquip equipModel);
  Task<> InitializeForInfo(Shared<DataEquip> dataEquip);
  // Shows who wears the piece. A tap on the portrait closes all popups.
  void UpdateEquippedCharacterIcon(int64_t equipUid);

  std::shared_ptr<UserDataModel> UserModel() const override { return _userModel; }
  HeldEquip EquipModel() const override { return _equipModel; }

  Stream<Unit> OnClickEquippedCharacterIcon() const { return _subjectClickWearer; }
  // Also after a reset.
  Stream<Unit> OnSuccessLevelUp() const { return _subjectLevelChanged; }
  Stream<Unit> OnChangeLock() const { return _subjectLockChanged; }
  Stream<Unit> OnClickAbility() const;
  // After its options were open to change.
  Stream<HeldEquip> OnChangeEquipModel() const { return _subjectEquipChanged; }
  Stream<Unit> OnClickFusion() const { return _subjectClickFusion; }

 private:
  void SetEquipBaseText(const DataEquip& equip);
  Task<> ShowPieceAsync(Shared<DataEquip> equip);
  Task<> UpdateViewAsync();
  void UpdateButtons();
  void TakeNewLevel();
  void TakeNewOptions(HeldEquip equip);
  Task<> LevelUpAsync();
  Task<> ConvertAsync();
  Task<> ResetAsync();
  Task<> LockAsync(bool isLock);

  HeldEquip _equipModel;
  std::shared_ptr<UserDataModel> _userModel;
  Subject<Unit> _subjectClickWearer, _subjectLevelChanged, _subjectLockChanged, _subjectClickFusion;
  Subject<HeldEquip> _subjectEquipChanged;
};

}  // namespace Korvane
