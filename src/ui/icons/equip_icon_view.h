#pragma once

#include "ui/icons/grade_star_icon_view.h"
#include "ui/icons/icon_view_base.h"

namespace Korvane {

class UserEquipModel;
struct RevenantMaster;

// A piece of equipment, or the slot where one could be.
class EquipIconView : public IconViewBase {
  COMPONENT(EquipIconView, IconViewBase)
  SETTINGS((Ptr<Object>, _frameRoot),                   // all that a piece shows
           (Ptr<UITypeSetting>, tierFrameTypeSetting),  // by rarity
           (Ptr<GradeStarIconView>, _tierStar), (Ptr<Image>, _equipTypeIcon), (Ptr<Label>, _level),
           (Ptr<Object>, _selected), (Ptr<Image>, _equippedHeroIcon), (Ptr<Object>, _empty),
           (Ptr<Object>, _marker), (Ptr<Object>, _redDot), (Ptr<Label>, _name), (Ptr<Label>, _gradeName),
           (Ptr<UITypeSetting>, _etcType), (Ptr<Object>, _select),
           (Ptr<UITypeSetting>, _selectTypeSetting))  // the main and the other slot
 public:
  using EquipPtr = Shared<DataEquip>;

  // Null while the slot is empty.
  EquipPtr Data;
  // `Data` at each click.
  Stream<EquipPtr> OnClickEquip() const { return _subjectClick; }

  // Fill it; the tasks end when the sign of its type is there. What looks the same already is left alone,
  // unless it is forced.
  void Initialize(Reward data) override { InitializeAsync(std::move(data)).Forget(); }
  void Initialize(EquipPtr data, bool forceInitialize = false) {
    InitializeAsync(std::move(data), forceInitialize).Forget();
  }
  Task<> InitializeAsync(Reward data);
  Task<> InitializeAsync(EquipPtr data, bool forceInitialize = false);
  Task<> InitializeAsync(Shared<UserEquipModel> data, bool forceInitialize = false);
  // While summons are being opened, the best ones are still a secret.
  Task<> InitializeForSummonAsync(EquipPtr data, bool isResult);

  // The hero that wears it; null for nobody.
  void LoadEquippedCharacterIcon(const Row<RevenantMaster>& revenantMaster);
  void SetEmpty();
  // With a sign for what belongs there.
  void SetEmpty(E_EquipSlot equipSlot, E_WeaponType weaponType);

  void ShowMarker(bool show);
  void ShowRedDot(bool isShow);
  void Select(bool select);
  void ShowEmpty(bool isShow);
  void SetNotUse(bool notUse) { ShowEmpty(notUse); }
  void ShowLockMarker(bool isLock);
  void HideLevelText();
  void ActiveDimmed(bool show) { _button->SetButtonType(show ? 1 : 0); }
  void SetEtcType(int etc);
  void SetSelect(bool isSelect, bool isMain);

 protected:
  void OnCreated() override;

 private:
  bool IsDifferent(const DataEquip& data) const;
  void InitializeCommon(EquipPtr data);
  Task<> LoadTypeIconAsync();
  void ShowNames(bool isShown);

  Subject<EquipPtr> _subjectClick;
};

}  // namespace Korvane
