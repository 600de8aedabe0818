#pragma once

#include "framework/presentation/animation/animation_clip_player.h"
#include "framework/presentation/popup/popup_base.h"
#include "popups/inventory/inventory_types.h"
#include "ui/icons/equip_icon_view.h"
#include "ui/status/equip_status_view.h"
#include "ui/utility/multiple_buy_view.h"

namespace Korvane {

// How much the player has of an item or a currency that levels cost.
int64_t HeldAmountOf(const DataItem& needed, const UserDataModel& account);
// What it costs to raise the piece from one level to another.
UpgradeTable EquipLevelCost(const DataEquip& equip, int fromLevel, int toLevel);
// How many levels in a row the player can pay, up to the piece's highest.
int AffordableEquipLevels(const UserEquipModel& piece, const UserDataModel& account);

// Buys levels for a held piece, whose model it changes. It is a popup of its own, or a panel of the detail.
class PopupEquipLevelup final : public PopupBase {
  COMPONENT(PopupEquipLevelup, PopupBase)
  SETTINGS((Ptr<EquipIconView>, _equip),
           (Ptr<UITypeSetting>, _endLevelType),  // below the last step, before it, at the highest level
           (Ptr<EquipStatusView>, _currentStatus), (Ptr<EquipStatusView>, _nextStatus),
           (Ptr<MultipleBuyView>, _multipleBuyView), (Ptr<AnimationClipPlayerBase>, _levelUpAnimation),
           (Ptr<Object>, _fx_EquipLevelUp), (Ptr<UIBuyButton>, _buy), (Ptr<Label>, _levelCount))
 public:
  // True when levels were bought.
  Task<bool> ShowAsync(std::shared_ptr<UserDataModel> userModel, HeldEquip equipModel);
  // As a panel; again whenever the piece has changed elsewhere.
  void ShowEmbedded(std::shared_ptr<UserDataModel> userModel, HeldEquip equipModel);
  Stream<Unit> OnSuccessLevelUp() const { return _subjectSuccessLevelUp; }

 private:
  void Bind();
  void Refresh();
  void ChooseCount(int count);
  void ShowCost();
  void TellOfLastLevel();
  Task<> BuyAsync();

  std::shared_ptr<UserDataModel> _userModel;
  HeldEquip _equipModel;
  int _affordableCount = 0;
  int _buyCount = 0;
  bool _isLevelUp = false;
  bool _isShowOverMax = false;  // the player was told, for the present count, that at most one level follows
  Subject<Unit> _subjectSuccessLevelUp;
};

}  // namespace Korvane
