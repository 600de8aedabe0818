#pragma once

#include "core/main_menu/main_menu_manager.h"
#include "engine/anim/animator.h"
#include "ui/buttons/ui_button.h"
#include "ui/recovery/recovery_timer_view.h"

namespace Korvane {

// Sells the player summon tickets for moonstones, or leads him to the shop where he has too few. True where he has
// bought some.
Task<bool> TradeForTicketsAsync(E_ItemType ticket, std::shared_ptr<UserDataModel> user);

// One currency or ticket of the header. A tap leads to more of it, but for shards.
class SceneHeaderViewItem : public Component {
  COMPONENT(SceneHeaderViewItem, Component)
  SETTINGS((Ptr<FillAmountRecoveryTimerView>, _recoveryView), (Ptr<UIButton>, _button),
           (Ptr<Object>, _more))  // the sign that a tap leads to more of it
 public:
  using UserPtr = std::shared_ptr<UserDataModel>;
  using RecoveryPtr = std::shared_ptr<UserRecoveryModel>;

  void Initialize(UserPtr userDataModel, RecoveryPtr recoveryModel, E_HeaderItemType itemType);
  // The slot no longer follows its count and takes no taps.
  void Stop();
  // The slot keeps its number, but still takes taps.
  void Freeze();

 protected:
  void OnDestroyed() override { Stop(); }

 private:
  bool IsTicket() const { return _itemType >= E_HeaderItemType::RevenantSummonSpecial; }
  void FollowCurrency();
  void FollowStamina();
  void StartTimer();
  void StoreRecoveredPoints();
  void ShowTicketCount();

  // What a tap does.
  Task<> GetMoreAsync();
  Task<> RecoverAsync();
  Task<> ExchangeAsync();
  Task<> BuyTicketsAsync();

  E_HeaderItemType _itemType{};
  UserPtr _user;
  RecoveryPtr _recovery;
  Subscriptions _disposable, _timerPoints;
};

// The bar at the top of a screen.
class SceneHeaderView : public Component, public ISceneHeaderView {
  COMPONENT(SceneHeaderView, Component)
  SETTINGS((std::vector<Ptr<SceneHeaderViewItem>>, _viewItems, 4), (Ptr<Animator>, _animator))
 public:
  const SceneHeaderViewModel& HeaderModel() const override { return _headerModel; }
  // Kinds beyond the slots aren't shown.
  void Initialize(SceneHeaderViewModel model) override;
  void Stop() override;
  // A bar that was stopped works again once it is shown.
  void PlayAnimation(bool isShow) override;
  void RestartAnimation();
  // The bar keeps its numbers meanwhile, so that it doesn't give away a prize that is still being staged.
  [[nodiscard]] static ScopedSubscription HoldCounts();

 private:
  SceneHeaderViewModel _headerModel;
  bool _isStopped = false;
  bool _isShown = true;
};

// Lets controls and clips show and hide the menus around the scenes.
class UIMainMenuController : public Component {
  COMPONENT(UIMainMenuController, Component)
  OPERATIONS(ShowAll, ShowHeaderMenu, ShowCommonMenu, HideAll, HideHeaderMenu, HideCommonMenu)
 public:
  void ShowAll();
  void ShowHeaderMenu();
  void ShowCommonMenu();
  void HideAll();
  void HideHeaderMenu();
  void HideCommonMenu();
};

}  // namespace Korvane
