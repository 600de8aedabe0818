#pragma once

#include "scenes/summons/summon_product.h"
#include "ui/icons/small_icon_views.h"
#include "ui/variants/ui_type_setting.h"

namespace Korvane {

// One summon in the row of all.
class GachaBanner final : public Component {
  COMPONENT(GachaBanner, Component)
  SETTINGS((Ptr<Image>, _bannerImage), (Ptr<Label>, _nameText), (Ptr<Label>, _remainTimeText),
           (Ptr<Object>, _redDot),  // it is free now
           (Ptr<Label>, _descText), (Ptr<Label>, _countText))
 public:
  void SetBannerData(const SummonProduct& product, const UserDataModel& account);
};

// The place of one hero whom the player has chosen to be featured.
class GachaSelectItem final : public Component {
  COMPONENT(GachaSelectItem, Component)
  SETTINGS((Ptr<Image>, _characterIcon), (Ptr<UITypeSetting>, _characterTypeSetting),  // empty, taken
           (Ptr<Label>, _characterName), (Ptr<WeaponIconView>, _characterWeapon),
           (Ptr<RarityIconView>, _characterRarity), (Ptr<Button>, _cardBtn))
 public:
  // 0 for nobody.
  void Initialize(int characterID);
};

}  // namespace Korvane
