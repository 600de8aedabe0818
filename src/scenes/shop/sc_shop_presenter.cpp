/*
 * Runs the shop scene: it loads the products, hands them to the view and buys what the player
 * taps. After a purchase the view is redrawn at once from the data at hand, and again when the
 * product's tab has been read anew. The menu at the top is kept in _header, whose user all
 * purchases and red dots work on.
 */
#include "scenes/shop/sc_shop_presenter.h"

#include "api/shop/shop_use_cases.h"
#include "core/badges/game_red_dot_manager.h"
#include "data/equipment/data_membership.h"
#include "popups/shop/shop_purchase.h"
#include "scenes/lobby/lobby_use_case.h"

namespace Korvane {

REGISTER_SCENE(ScShopPresenter);

Task<> ScShopPresenter::InitializeAsync() {
  co_await ScenePresenterBase::InitializeAsync();
  ShowBackButton();
  _header = InitializeSceneMenu();
  // If this fails, the scene keeps its menu and back button but gets no products.
  if (!co_await Api::Shop::Info::UseCase::ConnectAsync(ShopMenuType::All)) co_return;
  GameRedDotManager::Instance().UpdateShop(*_header.User);
  // Bound before the view is initialized, so that whatever it publishes meanwhile is heard.
  OnTap(_view->OnClickTab, this, [this](int menu) {
    auto look = static_cast<size_t>(menu);
    // A negative tab turns into a huge number in the cast and fails this check as well; the menu
    // then stays as it is.
    if (look < _headerMenuItems.size()) _header = InitializeSceneMenu(_header.User, _header.Recovery, look);
  });
  OnTap(_view->OnClickShop, this, &ScShopPresenter::BuyAsync);
  _view->Initialize(ShopUseCase().GetAll(), _header.User);
}

Task<> ScShopPresenter::BuyAsync(ShopModelPtr shopModel) {
  // Handed to the purchase for a currency that runs short. The target is set before the view is
  // told to go there.
  auto showCurrency = [this](GoodsType lacking) {
    ShopPurchase::PointShopAt(lacking);
    _view->Shortcut();
  };
  auto rewards =
      co_await ShopPurchase::BuyAsync(_header.User, shopModel, ShopPurchase::Confirmation::Ask, showCurrency);
  if (!rewards) co_return;
  ShowResultPopup(shopModel->Product->ProductId);
  GameRedDotManager::Instance().UpdateShop(*_header.User);
  _view->UpdateData(ShopUseCase().GetAll());  // the purchase stands, even if the products can't be read again
  co_await ShopPurchase::ShowResultAsync(*rewards);
  co_await UpdateShopView(shopModel->TabMenuType);
  if (shopModel->Product->BannerType != "Membership") co_return;
  // It raises the most stamina that one can have, of which only the lobby's news tell.
  co_await ScLobbyUseCase::UpdateLobbyInfoAsync();
  _header.Recovery.reset();  // the next tab shows it anew
}

// Shows nothing itself: it clears the membership's IsShowReward and stores the user. For other
// products no flag changes.
void ScShopPresenter::ShowResultPopup(int productId) {
  for (auto& membership : _header.User->Memberships)
    if (membership->ProductId == productId) membership->IsShowReward = false;
  UserDataUseCase().Update(*_header.User);
}

Task<> ScShopPresenter::UpdateShopView(ShopMenuType menu) {
  // On failure the list stays as BuyAsync has just drawn it.
  if (!co_await Api::Shop::Info::UseCase::ConnectAsync(menu)) co_return;
  GameRedDotManager::Instance().UpdateShop(*_header.User);
  _view->UpdateData(ShopUseCase().GetAll());
}

}  // namespace Korvane
