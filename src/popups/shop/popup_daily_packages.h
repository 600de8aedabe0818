#pragma once

#include "core/badges/game_red_dot_manager.h"
#include "data/packets/lobby_packets.h"
#include "framework/hook.h"
#include "popups/shop/shop_products.h"
#include "ui/kit/popup_kit.h"

// Packages that are bought once and then give a reward a day.
namespace Korvane {

// Reads the account as the lobby does, with its attendance books and its offers.
inline Hook<Task<>()> UpdateLobbyInfoAsync{"UpdateLobbyInfoAsync", [] { return Task<>::FromResult(); }};

// One day of a package.
class RewardItemRoots final : public Component {
  COMPONENT(RewardItemRoots, Component)
  SETTINGS((Ptr<UIButton>, _button), (Ptr<Label>, _day), (std::vector<Ptr<RewardIconView>>, _roots))
};

// The days of a package, and its price until it is bought.
class DailyPackageView : public Component {
  COMPONENT(DailyPackageView, Component)
  SETTINGS((Ptr<ScrollList>, _rewards), (Ptr<UIBuyButton>, _buyButton),
           (std::string, _boughtKey, "POPUP_STARTERPACKAGE_BUY_COMPLETE_DESC"))  // of its toast
 public:
  // After its purchase, and after each claim.
  Subject<> OnDirty;

  // A package on sale, whose reward group is the id of its book; or the book of one that was bought.
  void Initialize(ShopModelPtr shopModel);
  void Initialize(int attendanceId);

 protected:
  virtual void ShowBought(bool isBought) { _buyButton->SetSoldOut(isBought); }

 private:
  // Null until it is bought.
  const AttendancePacket* Book() const;
  void AddBook() const;
  bool IsClaimable(int day) const;
  void ShowDay(RewardItemRoots& row, int rewardGroup, int day);
  Task<> BuyAsync(ShopModelPtr shopModel);
  Task<> ClaimAsync(int day);

  int _attendanceId = 0;
  bool _isBought = false;
};

class Popup100dayPackageView final : public DailyPackageView {
  COMPONENT(Popup100dayPackageView, DailyPackageView)
 protected:
  void ShowBought(bool isBought) override { Ui::Show(_buyButton, !isBought); }
};

class PopupStarterPackage final : public PopupBase {
  COMPONENT(PopupStarterPackage, PopupBase)
  SETTINGS((Ptr<UIButton>, _tagSkillButton), (Ptr<Label>, _desc), (Ptr<DailyPackageView>, _view),
           (std::string, _featuredHero, "Muzzle"))
 public:
  // True when one was bought or a day was claimed.
  Task<bool> ShowAsync(ShopModels onSale);

 private:
  bool _isDirty = false;
};

// Two celebration packages, of which the second is shown once the first is bought.
class Popup100dayPackage final : public PopupBase {
  COMPONENT(Popup100dayPackage, PopupBase)
  SETTINGS((Ptr<UIButton>, _tagSkillButton),
           (std::vector<Ptr<Popup100dayPackageView>>, _views, GameRedDotManager::CelebrationPlaces),
           (std::vector<Ptr<Label>>, _names, 2),  // on the tabs
           (Ptr<ToggleController>, _tabs), (Ptr<Object>, _secondToggle),
           (std::string, _featuredHero, "Initiator"))
 public:
  // True when one was bought or a day was claimed.
  Task<bool> ShowAsync(ShopModels shopModels);

 private:
  void ShowPackages(ShopModels onSale);

  size_t _filledCount = 0;  // of the views
  bool _isDirty = false;
};

}  // namespace Korvane
