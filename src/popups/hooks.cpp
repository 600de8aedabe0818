/*
 * Connects the battle hooks, then points two questions of the Api layer, a purchase count and a
 * gem exchange, at popups that ask the player.
 */
#include "popups/hooks.h"

#include "api/upward.h"
#include "battle/hooks.h"
#include "common/navigation/open_popup.h"
#include "popups/shop/popup_shop_lack.h"
#include "popups/shop/popup_shop_multy.h"

namespace Korvane {

void ConnectPopupHooks() {
  ConnectBattleHooks();
  Api::AskPurchaseCount = &OpenPopupAsync<PopupShopMulty, Shared<ShopModel>, std::shared_ptr<UserDataModel>>;
  Api::AskGemExchange = &OpenPopupAsync<PopupShopLack, std::string, int64_t, int64_t>;
}

}  // namespace Korvane
