#pragma once

#include "data/enums/common_enums.h"
#include "framework/presentation/popup/popup_base.h"
#include "ui/buttons/ui_button.h"

namespace Korvane {

class UserDataModel;

// Offers to go on after a defeat until its time is over. Whoever opened it takes the payment and then hides
// it, or lets the count go on where that has failed.
class PopupBattleContinue final : public PopupBase {
  COMPONENT(PopupBattleContinue, PopupBase)
  SETTINGS((Ptr<Label>, _countdown), (Ptr<UIBuyButton>, _gemButton), (Ptr<UIBuyButton>, _adsButton))
 public:
  Subject<E_PayType> OnContinue;  // how the player wants to pay; the count stands still

  Task<> ShowAsync(std::shared_ptr<UserDataModel> userDataModel, bool canAds, int availableAds);
  void Hide();
  void UpdateCountDown();

 private:
  bool IsWithinReach() const;
  void Choose(E_PayType payType);
  Task<> OnAdsButton();
  void UpdateGemInfo(const UserDataModel& user);

  Completion<> _resultCountDownTask;
  Subscription _disposable;
  int _countDownTime = 0;
};

}  // namespace Korvane
