#pragma once

#include "popups/inventory/equip_detail_info_view.h"
#include "ui/icons/item_icon_view.h"

namespace Korvane {

// Several pieces side by side, as many as it has panels.
class PopupFusionEquipSummary final : public PopupBase {
  COMPONENT(PopupFusionEquipSummary, PopupBase)
  SETTINGS((std::vector<Ptr<EquipDetailInfoView>>, _equipDetailInfoViews))
 public:
  Task<> ShowAsync(HeldEquips equipModels);
};

// A fused piece, and the items that its materials gave back.
class PopupFusionResult final : public PopupBase {
  COMPONENT(PopupFusionResult, PopupBase)
  SETTINGS((Ptr<EquipIconView>, _targetEquip), (std::vector<Ptr<ItemIconView>>, _returnEquips),
           (Ptr<Object>, _empty))
 public:
  Task<> ShowAsync(HeldEquip target, std::vector<Reward> returnItems);
};

}  // namespace Korvane
