#pragma once

#include "framework/presentation/carousel/indicator.h"
#include "scenes/summons/gacha_panels.h"

namespace Korvane {

// Pages through summons: a row of three banners, whose middle one a panel shows at large.
class GachaCarousel : public Component {
  COMPONENT_BASE(GachaCarousel, Component)
  SETTINGS((std::vector<Ptr<GachaBanner>>, _gachaBanners, 3), (Ptr<Button>, _leftBtn),
           (Ptr<Button>, _rightBtn))
 public:
  // The pages that the player last turned to.
  inline static int GachaCharacterTabIndex = 0, GachaEquipTabIndex = 0;

  // Null where there are no summons.
  ProductPtr Current() const { return _gachaModels.empty() ? nullptr : _gachaModels[_curBannerIndex]; }
  void ShowBanners();

 protected:
  enum class Turn { Left, Right };

  void InitBanners(std::vector<ProductPtr> products, InventoryType type,
                   std::shared_ptr<UserDataModel> account);
  // One beyond the ends changes nothing.
  void SetBanner(int index, Turn turn);
  virtual void ShowCurrent(Turn turn) = 0;
  int& SavedPage() const {
    return _inventoryType == InventoryType::Revenant ? GachaCharacterTabIndex : GachaEquipTabIndex;
  }

  std::vector<ProductPtr> _gachaModels;
  int _curBannerIndex = 0;

 private:
  bool HasPage(int index) const { return index >= 0 && index < std::ssize(_gachaModels); }
  void TurnPage(Turn turn);

  InventoryType _inventoryType{};
  std::shared_ptr<UserDataModel> _userDataModel;
};

// That of the summon scene. It opens on the first summon.
class GachaMainInfo final : public GachaCarousel {
  COMPONENT(GachaMainInfo, GachaCarousel)
  SETTINGS((Ptr<GachaLimitInfo>, _limitGachaInfo), (Ptr<GachaSelectInfo>, _selectGachaInfo),
           (Ptr<IndicatorBase>, _indicator))
 public:
  GachaTaps Taps;
  Subject<ProductPtr> OnBannerChanged;

  void Initialize(std::vector<ProductPtr> products, std::shared_ptr<UserDataModel> account);
  // The first summon of that kind, unless one of it is shown.
  void TurnTo(InventoryType type);
  void UpdatePrices() { CurrentPanel().UpdatePrices(); }
  // After its heroes have been chosen.
  void UpdateSelectView() { _selectGachaInfo->Update(Current()); }
  Task<> ShowVideoAsync() { return _limitGachaInfo->ShowVideoAsync(); }

 private:
  GachaPanel& CurrentPanel() const;
  void ShowCurrent(Turn turn) override;
};

// With a panel for the rare summon, which the left arrow shows, and one for the standard summon. It opens
// on the page last turned to.
class GachaSubInfo final : public GachaCarousel {
  COMPONENT(GachaSubInfo, GachaCarousel)
  SETTINGS((Ptr<GachaLimitInfo>, _limitGachaInfoStandard), (Ptr<GachaLimitInfo>, _limitGachaInfoRare))
 public:
  GachaTaps Taps, RareTaps;

  void Initialize(std::vector<ProductPtr> products, InventoryType type,
                  std::shared_ptr<UserDataModel> account);

 private:
  void ShowCurrent(Turn turn) override;
};

}  // namespace Korvane
