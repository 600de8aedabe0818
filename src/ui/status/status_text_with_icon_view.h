#pragma once

#include "data/characters/character_status.h"
#include "ui/buttons/ui_button.h"
#include "ui/variants/ui_type_setting.h"

namespace Korvane {

using StatusList = std::vector<CharacterStatusEntity>;

// The first of that stat; null where the list lacks it.
const CharacterStatusEntity* FindStatus(const StatusList& entities, E_CharacterStatus type);

// One stat: its name, its value, and how that would change.
class StatusTextWithIconView : public Component {
  COMPONENT(StatusTextWithIconView, Component)
  SETTINGS((Ptr<Label>, _status), (Ptr<Label>, _change),  // the value, and the one that it would become
           (Ptr<Label>, _name), (Ptr<Image>, _icon), (Ptr<Label>, _upgradeValue),  // the difference
           (Ptr<UITypeSetting>, _upgradeValueTypeSetting),                         // no change, more, less
           (Ptr<Label>, _upgradeValue_Mod))
 public:
  int BaseInt = 0;    // the value of the last plain fill
  int ChangeInt = 0;  // that of the last comparison

  // With `isChangeStat` it is compared with the last plain fill, where there was one. Null hides the row.
  void Initiailze(const CharacterStatusEntity* characterStatus, bool isChangeStat);
  // What the value becomes, and by how much.
  void ShowValue(const CharacterStatusEntity& change, const CharacterStatusEntity& upgrade);
  // "(+12)"
  void ShowModValue(const CharacterStatusEntity& status);
  // The same on a label of its own, in blue or red.
  void SetUpgradeValue(const CharacterStatusEntity& characterStatus);
  void SetUITypeSetting(int Num);

 private:
  void ShowTrend(int difference) { SetUITypeSetting(difference == 0 ? 0 : difference > 0 ? 1 : 2); }

  bool _hasBase = false;
};

// What the stat panels of heroes and of equipment have in common. Their templates give them the rows that
// they want.
class StatusPanel : public Component {
  COMPONENT_BASE(StatusPanel, Component)
  SETTINGS((Ptr<Label>, _nameText), (Ptr<Label>, _levelText), (Ptr<Button>, _infoButton),
           (Ptr<StatusTextWithIconView>, _atk), (Ptr<StatusTextWithIconView>, _hp),
           (Ptr<StatusTextWithIconView>, _def), (Ptr<StatusTextWithIconView>, _atkSpeed),
           (Ptr<StatusTextWithIconView>, _critical), (Ptr<StatusTextWithIconView>, _criticalDamage),
           (Ptr<StatusTextWithIconView>, _hit), (Ptr<StatusTextWithIconView>, _moveSpeed),
           (Ptr<StatusTextWithIconView>, _evasionMissile),
           (Ptr<StatusTextWithIconView>, _elementDamageReduce),
           (Ptr<StatusTextWithIconView>, _criticalDamageReduce), (Ptr<StatusTextWithIconView>, _battlePower))
 public:
  bool isChangeStat = false;  // the last fill was a comparison

  Stream<Unit> OnClickInfo() const { return ClicksOf(_infoButton); }
  // For the main stats: what each becomes, and by how much. One that a list lacks stays as it is.
  void ShowValues(const StatusList& changeEntities, const StatusList& upgradeEntities);
  void ShowModValues(const StatusList& entities);

 protected:
  struct StatRow {
    Ptr<StatusTextWithIconView> View;
    E_CharacterStatus Stat;
  };
  // Those that the template has, of the rows above and of these further ones.
  std::vector<StatRow> RowsWith(std::vector<StatRow> further) const;
  // The rows that ShowValues and ShowModValues write to; all of them may be null.
  virtual std::vector<StatRow> MainRows() const;
};

}  // namespace Korvane
