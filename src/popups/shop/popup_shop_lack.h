#pragma once

#include "engine/ui/image.h"
#include "framework/presentation/popup/popup_base.h"

namespace Korvane {

// Moonstones are short: asks whether onyx may make up for them.
class PopupShopLack final : public PopupBase {
  COMPONENT(PopupShopLack, PopupBase)
  SETTINGS((Ptr<Button>, _confirmBtn), (Ptr<Button>, _exitBtn), (Ptr<Label>, _askChangeText),
           (Ptr<Image>, _freeImg), (Ptr<Image>, _payImg), (Ptr<Label>, _freeCountText),
           (Ptr<Label>, _payCountText))
 public:
  // With the moonstones and the onyx that are held. True where the player agrees.
  Task<bool> ShowAsync(std::string msg, int64_t freeGem, int64_t payGem);
};

}  // namespace Korvane
