#pragma once

#include "engine/anim/tween_animation.h"
#include "engine/ui/slider.h"
#include "popups/summons/portrait_stand.h"
#include "scenes/summons/gacha_banner.h"
#include "scenes/summons/gacha_payment.h"

namespace Korvane {

// What the player asks for on a panel. Copies share their subscribers.
struct GachaTaps {
  Subject<SummonOrder> OnClickSingle;  // a pay button
  Subject<SummonOrder> OnClickSelect;  // one of a selectable summon
  Subject<ProductPtr> OnClickChange;   // to choose its heroes
  Subject<ProductPtr> OnClickRate;
  Subject<Unit> OnClickGuide;
  Subject<Row<RevenantMaster>> OnClickSingleInfo;  // of the featured hero
  Subject<Row<RevenantMaster>> OnClickSingleVideo;
};

// Shows one summon at a time, with its prices and how near its guarantee is.
class GachaPanel : public Component {
  COMPONENT_BASE(GachaPanel, Component)
  SETTINGS((Ptr<Label>, _gachaTitle), (Ptr<Image>, _backdrop), (Ptr<GachaPaymentInfo>, _gachaInfo),
           (Ptr<GachaPayButtonInfo>, _oneBtnInfo), (Ptr<GachaPayButtonInfo>, _tenBtnInfo),
           (Ptr<GachaPayButtonInfo>, _freeBtnInfo), (Ptr<Label>, _remainTimeText),  // until the next free one
           (Ptr<Object>, _remainTimeObj), (Ptr<Slider>, _slider), (Ptr<Label>, _countText),
           (Ptr<Label>, _countDescText), (Ptr<TweenAnimation>, _changeAnimation))
 public:
  void Initialize(GachaTaps taps, std::shared_ptr<UserDataModel> account);
  void Update(ProductPtr product);
  // After the player's tickets or gems have changed.
  void UpdatePrices();

 protected:
  virtual void BindOwnButtons() = 0;
  virtual void ShowFeatured() = 0;

  GachaTaps _taps;
  ProductPtr _product;

 private:
  void Order(const GachaPayButtonInfo& button);
  void ShowGuarantee();
  void UpdateFreeGacha();

  std::shared_ptr<UserDataModel> _userDataModel;
};

// With the hero or the equipment that the summon features.
class GachaLimitInfo final : public GachaPanel {
  COMPONENT(GachaLimitInfo, GachaPanel)
  SETTINGS((Ptr<PortraitStand>, _spineParent), (Ptr<Image>, _pickupImage), (Ptr<Label>, _pickupName),
           (Ptr<Object>, _heroRoot),  // all that is told of the hero
           (Ptr<WeaponIconView>, _weaponIconView), (Ptr<RarityIconView>, _rarityView),
           (Ptr<Button>, _infoButton), (Ptr<Button>, _videoButton))
 public:
  // Some summons play their hero's video by themselves, once on a device.
  Task<> ShowVideoAsync();

 private:
  void BindOwnButtons() override;
  void ShowFeatured() override;
};

// With the heroes that the player has chosen.
class GachaSelectInfo final : public GachaPanel {
  COMPONENT(GachaSelectInfo, GachaPanel)
  SETTINGS((std::vector<Ptr<GachaSelectItem>>, _gachaSelectItems), (Ptr<Button>, _changeBtn),
           (Ptr<Object>, _selectNoticeObj))
 private:
  void BindOwnButtons() override;
  void ShowFeatured() override;
};

}  // namespace Korvane
