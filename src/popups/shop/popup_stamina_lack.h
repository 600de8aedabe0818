#pragma once

#include "common/navigation/open_popup.h"
#include "ui/buttons/ui_button.h"

namespace Korvane {

// Refills stamina, a few times a day: for watching an advert, or for moonstones.
class PopupStaminaLack final : public PopupBase, public IPopupStaminaLack {
  COMPONENT(PopupStaminaLack, PopupBase)
  SETTINGS((Ptr<UIBuyButton>, _adButton), (Ptr<UIBuyButton>, _buyButton))
 public:
  Task<bool> ShowAsync(std::shared_ptr<UserRecoveryModel> recoveryModel,
                       std::shared_ptr<UserDataModel> userModel) override;

 private:
  void SetInfoForAd();
  void SetInfoForGem();
  Task<> WatchAdvertAsync();
  Task<> PayGemsAsync();
  // True where the player has the moonstones, and wants to spend them.
  Task<bool> AgreeOnPriceAsync();
  Task<> ChargeStamina(SpecificActionType recoveryType);

  std::shared_ptr<UserRecoveryModel> _recovery;
  std::shared_ptr<UserDataModel> _user;
  bool _isCharged = false;
};

}  // namespace Korvane
