#pragma once

#include "engine/ui/toggle.h"
#include "framework/presentation/popup/popup_base.h"
#include "popups/inventory/inventory_types.h"
#include "ui/variants/ui_type_setting.h"

namespace Korvane {

// Edits the flags of a tab of the bag.
class PopupSelectFilter final : public PopupBase {
  COMPONENT(PopupSelectFilter, PopupBase)
  SETTINGS((std::vector<Ptr<Toggle>>, _gradeToggles), (std::vector<Ptr<Toggle>>, _itemTypeToggles),
           (Ptr<Object>, _itemTypeObj),        // hidden for a filter without types
           (Ptr<UITypeSetting>, _gradeNames),  // the five flags are called grades, or rarities
           (Ptr<Button>, _confirmBtn), (Ptr<Button>, _cancelBtn))  // the second clears all flags
 public:
  // Gives the flags as they came, unless the player confirms.
  Task<InventoryFilter> ShowAsync(E_InventoryTabType tabType, InventoryFilter backValues);

 private:
  void ResetAllFilter();
  InventoryFilter _filterDic;
};

ENUM(FilterType, Inven, Grade, Weapon, Attribute);
// With two, five, five and three flags. Of the first two at most one is set.
using HeroFilter = std::map<FilterType, std::vector<bool>>;

// Edits the flags of a list of heroes, and hides those that the present scene has no use for.
class PopupFilter final : public PopupBase {
  COMPONENT(PopupFilter, PopupBase)
  SETTINGS((std::vector<Ptr<Toggle>>, _invenToggles), (std::vector<Ptr<Toggle>>, _gradeToggles),
           (std::vector<Ptr<Toggle>>, _weaponToggles), (std::vector<Ptr<Toggle>>, _attributeToggles),
           (Ptr<Button>, _confirmBtn), (Ptr<Button>, _cancelBtn),  // the second clears all flags
           (Ptr<Object>, _invenObj), (Ptr<Object>, _rarityObj), (Ptr<Object>, _elementObj),
           (Ptr<Object>, _weaponObj))
 public:
  // Every change counts, however it is closed.
  Task<HeroFilter> ShowAsync(HeroFilter backValues);

 private:
  void SetDic(HeroFilter backValues);
  void ResetAllFilter();
  HeroFilter _filterDic;
};

}  // namespace Korvane
