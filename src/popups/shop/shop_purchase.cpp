#include "popups/shop/shop_purchase.h"

#include "api/shop/shop_use_cases.h"
#include "core/session/session.h"
#include "core/store/iap_manager.h"
#include "framework/presentation/popup/popup_manager.h"
#include "framework/presentation/popup/popup_system_oneday.h"
#include "ui/kit/popup_kit.h"
#include "userdata/device/user_game_save_data.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {
namespace {

// The store's reply tells nothing of the account.
void NoteStorePurchase(UserDataModel& user, const ShopProductPacket& product) {
  auto membership = Api::Shop::NewMembership(product.ProductId);
  if (!membership) return;
  user.UpdateMembership(std::move(membership));
  UserDataUseCase().Update(user);
}

}  // namespace

void ShopPurchase::PointShopAt(GoodsType lacking) {
  if (lacking == GoodsType::Moonstone || lacking == GoodsType::Onyx)
    GameDataManager::Instance().SetLackForMoonstone();
  else
    GameDataManager::Instance().SetLackForGold();
}

void ShopPurchase::GoToShop(GoodsType lacking) {
  PointShopAt(lacking);
  SceneMove::ToShop();
}

Task<bool> ShopPurchase::ShowBuyConfirmPopup(int needCount) {
  if (needCount == 0 || !UserGameSaveData::Instance().IsShowPopupTime()) co_return true;
  auto question = Localize::Get("UI_SHOP_TXT_0075", {Localize::Get("ITEM_NAME_11"), needCount});
  co_return co_await OpenPopupAsync<PopupSystemOneday>(question);
}

// The store's success names no product, so it counts only while this purchase is under way.
Task<std::optional<std::vector<Reward>>> ShopPurchase::BuyAsync(std::shared_ptr<UserDataModel> user,
                                                                ShopModelPtr shopModel,
                                                                Confirmation confirmation,
                                                                std::function<void(GoodsType)> gotoShop) {
  if (shopModel->IsBought(user.get())) Session::EndWithTheDay();  // the new day may have more
  bool isPaid = false;
  ScopedSubscription listening =
      IAPManager::Instance().OnPurchaseSuccessEvent().Subscribe([&isPaid] { isPaid = true; });
  auto rewards = co_await Api::Shop::Buy::UseCase::BuyAsync(user, shopModel, std::move(gotoShop),
                                                            confirmation == Confirmation::Ask);
  if (!isPaid || shopModel->Product->PaymentType != GoodsType::IAP) co_return rewards;
  NoteStorePurchase(*user, *shopModel->Product);
  co_return std::vector<Reward>();
}

Task<> ShopPurchase::ShowResultAsync(std::vector<Reward> rewards, std::string textKey) {
  if (!rewards.empty()) return Ui::ShowRewardsAsync(std::move(rewards));
  return Ui::TellAsync(
      {.title = Localize::Get("SHOP_PRODUCT_BUY_COMPLETE_SUCCESS_TITLE"), .desc = Localize::Get(textKey)});
}

}  // namespace Korvane
