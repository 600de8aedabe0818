/*
 * Carries a purchase through its stages: the question before moonstones are spent, the request
 * itself, and the display of what came of it. A lack of currency is handled through shared state,
 * as PointShopAt leaves a mark in GameDataManager. BuyAsync takes the way to the shop as a
 * callback, which is GoToShop unless the caller passes another.
 */
#include "popups/shop/shop_purchase.h"

#include "api/shop/shop_use_cases.h"
#include "core/session/session.h"
#include "framework/presentation/popup/popup_manager.h"
#include "framework/presentation/popup/popup_system_oneday.h"
#include "ui/kit/popup_kit.h"
#include "userdata/device/user_game_save_data.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {

void ShopPurchase::PointShopAt(GoodsType lacking) {
  // Moonstone and Onyx share one mark; all other types count as a lack of gold.
  if (lacking == GoodsType::Moonstone || lacking == GoodsType::Onyx)
    GameDataManager::Instance().SetLackForMoonstone();
  else
    GameDataManager::Instance().SetLackForGold();
}

void ShopPurchase::GoToShop(GoodsType lacking) {
  // The mark has to be set before the scene changes, so that it is in place when the shop opens.
  PointShopAt(lacking);
  SceneMove::ToShop();
}

Task<bool> ShopPurchase::ShowBuyConfirmPopup(int needCount) {
  // A price of 0 counts as agreed without a question, and so does a silenced one; a refusal can
  // come only from the dialog.
  if (needCount == 0 || !UserGameSaveData::Instance().IsShowPopupTime()) co_return true;
  auto question = Localize::Get("UI_SHOP_TXT_0075", {Localize::Get("ITEM_NAME_11"), GroupDigits(needCount)});
  co_return co_await OpenPopupAsync<PopupSystemOneday>(question);
}

Task<std::optional<std::vector<Reward>>> ShopPurchase::BuyAsync(std::shared_ptr<UserDataModel> user,
                                                                ShopModelPtr shopModel,
                                                                Confirmation confirmation,
                                                                std::function<void(GoodsType)> gotoShop) {
  // This doesn't return, so the request below is still made.
  if (shopModel->IsBought(user.get())) Session::EndWithTheDay();  // the new day may have more
  co_return co_await Api::Shop::Buy::UseCase::BuyAsync(user, shopModel, std::move(gotoShop),
                                                       confirmation == Confirmation::Ask);
}

Task<> ShopPurchase::ShowResultAsync(std::vector<Reward> rewards, std::string textKey) {
  // Not a coroutine: it hands on the inner task, and textKey is used only for an empty list.
  if (!rewards.empty()) return Ui::ShowRewardsAsync(std::move(rewards));
  return Ui::TellAsync(
      {.title = Localize::Get("SHOP_PRODUCT_BUY_COMPLETE_SUCCESS_TITLE"), .desc = Localize::Get(textKey)});
}

}  // namespace Korvane
