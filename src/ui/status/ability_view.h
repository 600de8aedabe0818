#pragma once

#include "ui/icons/equip_icon_view.h"
#include "ui/status/ability_view_items.h"

namespace Korvane {

class UserDataModel;

// The view around an AbilityView that knows whose piece it shows.
class IEquipDetailInfoView {
 public:
  virtual ~IEquipDetailInfoView() = default;
  virtual std::shared_ptr<UserDataModel> UserModel() const = 0;
  // Null for a piece that isn't held.
  virtual Shared<UserEquipModel> EquipModel() const = 0;
};

// All that a piece of equipment does: its stats, its abilities, and its options, which the player can roll
// anew here. Each kind of row is copied from a hidden one; a kind without one is left out.
class AbilityView : public Component {
  COMPONENT(AbilityView, Component)
  SETTINGS((Ptr<IEquipDetailInfoView>, _equipDetailInfoView),  // without one, options are only shown
           (Ptr<Object>, _mainRoot), (Ptr<Object>, _subRoot),  // options go below the second
           (Ptr<AbilityViewItemStatus>, _statusTemplate), (Ptr<AbilityViewItemAbility>, _abilityTemplate),
           (Ptr<AbilityViewItemAbility>, _mainSkillTemplate),
           (Ptr<AbilityViewItemAbility>, _subSkillTemplate), (int, _subSkillMax, 3))  // rows of options
 public:
  using EquipPtr = Shared<DataEquip>;

  // The stats tell what they have gained since the last fill.
  Task<> InitializeAsync(EquipPtr equip);
  Stream<EquipPtr> OnClickAbility() const { return _subjectAbility; }
  // The piece as it is stored after an option was rolled anew.
  Stream<Shared<UserEquipModel>> OnOptionChanged() const { return _subjectOptionChanged; }

 protected:
  void OnCreated() override;

 private:
  using AbilityRows = std::vector<Ptr<AbilityViewItemAbility>>;

  void AddStatuses(const DataEquip& equip);
  void AddAbilities(const EquipPtr& equip, const AbilityList& abilities, AbilityRows& caches,
                    const AbilityViewItemAbility& original);
  void AddSubAbilities(const EquipPtr& equip);
  // Shows so many rows, and makes those that are missing.
  void ShowAbilityRows(size_t count, AbilityRows& caches, const AbilityViewItemAbility& original,
                       Object* root);
  Shared<UserEquipModel> HeldPiece() const;
  Task<> ChangeOptionAsync(AbilityViewItemAbility::Change change);

  std::vector<Ptr<AbilityViewItemStatus>> _statusCaches;
  AbilityRows _abilityCaches, _mainSkillCaches, _subSkillCaches;
  std::vector<CharacterStatusEntity> _shownStats;  // of the last fill
  Subject<EquipPtr> _subjectAbility;
  Subject<Shared<UserEquipModel>> _subjectOptionChanged;
};

// A held piece with its icon and name above all that it does.
class AbilityGroupView : public Component {
  COMPONENT(AbilityGroupView, Component)
  SETTINGS((Ptr<EquipIconView>, _equipIconView), (Ptr<Label>, _gradeName), (Ptr<Label>, _name),
           (Ptr<Button>, _statusShortcut), (Ptr<AbilityView>, _abilityView))
 public:
  using ModelPtr = Shared<UserEquipModel>;

  Task<> InitializeAsync(ModelPtr equipModel);
  Stream<ModelPtr> OnClickEquipStatus() const { return _subjectClickShortcut; }
  Stream<ModelPtr> OnClickAbility() const { return _subjectClickAbility; }

 protected:
  void OnCreated() override;

 private:
  ModelPtr _equipModel;
  Subject<ModelPtr> _subjectClickShortcut, _subjectClickAbility;
};

}  // namespace Korvane
