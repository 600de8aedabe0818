#pragma once

#include "framework/presentation/carousel/indicator.h"
#include "scenes/summons/gacha_panels.h"

namespace Korvane {

// Pages through summons: a row of three banners, whose middle one a panel shows at large. It opens on the page
// that was last on show.
class GachaCarousel : public Component {
  COMPONENT_BASE(GachaCarousel, Component)
  SETTINGS((std::vector<Ptr<GachaBanner>>, _gachaBanners, 3), (Ptr<Button>, _leftBtn),
           (Ptr<Button>, _rightBtn))
 public:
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
  // The page that was last on show, which outlives the scene.
  int& SavedPage() const;
  void SetSavedBanner() { SetBanner(HasPage(SavedPage()) ? SavedPage() : 0, Turn::Left); }

  std::vector<ProductPtr> _gachaModels;
  int _curBannerIndex = 0;

 private:
  bool HasPage(int index) const { return index >= 0 && index < std::ssize(_gachaModels); }

  InventoryType _inventoryType{};
  std::shared_ptr<UserDataModel> _userDataModel;
};

// That of the summon scene.
class GachaMainInfo final : public GachaCarousel {
  COMPONENT(GachaMainInfo, GachaCarousel)
  SETTINGS((Ptr<GachaLimitInfo>, _limitGachaInfo),
           (Ptr<GachaSelectInfo>, _selectGachaInfo),  // where there is none, the other shows all summons
           (Ptr<IndicatorBase>, _indicator))
 public:
  GachaTaps Taps;
  Subject<ProductPtr> OnBannerChanged;

  void Initialize(std::vector<ProductPtr> products, std::shared_ptr<UserDataModel> account);
  // The first summon of that kind, unless one of it is shown.
  void TurnTo(InventoryType type);
  void UpdatePrices() { CurrentPanel().UpdatePrices(); }
  // After its heroes have been chosen.
  void UpdateSelectView() { CurrentPanel().Update(Current()); }
  Task<> ShowVideoAsync() { return _limitGachaInfo->ShowVideoAsync(); }

 private:
  GachaPanel& CurrentPanel() const;
  void ShowCurrent(Turn turn) override;
};

// With a panel for the rare summon, which the left arrow shows, and one for the standard summon.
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
