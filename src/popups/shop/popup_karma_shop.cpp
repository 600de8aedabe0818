/*
 * Sells goods for karma and exchanges the selection for moonstones. ShowAsync fills the popup with
 * ShowGoods and ShowRefresh; after a successful request RefreshAsync runs both again and BuyAsync
 * only ShowGoods. ShowRefresh alone sets _refreshesLeft and _refreshPrice, so RefreshAsync checks
 * the same numbers that the button shows.
 */
#include "popups/shop/popup_karma_shop.h"

#include "api/karma/karma_use_cases.h"
#include "data/config/global_config.h"
#include "data/rewards/data_reward.h"
#include "master/reward_masters.h"

namespace Korvane {

REGISTER_COMPONENT(PopupKarmaShopItem);
REGISTER_COMPONENT(PopupKarmaShop);

// In this shop, BoughtCount is the number of purchases that are left.
void PopupKarmaShopItem::Initialize(const KarmaModel& karmaModel, int64_t currentKarma) {
  auto& row = *karmaModel.Master;
  // Only the first reward row of the group is shown.
  DataReward reward(RewardMaster::First<&RewardMaster::GroupKey>(row.TargetGroupKey));
  Ui::Picture(_icon, Icon::Of(reward));
  Ui::Text(_name, fmt::format("{} x{}", reward.Name, reward.Count()));
  Ui::Localized(_limit, row.BuyLimitDescKey, {karmaModel.BoughtCount, karmaModel.MaxBuyCount});
  _button->Initialize(E_ItemType::Karma, row.Price);
  // Lack and sold out only mark the button here; BuyAsync checks both again on a tap.
  _button->SetLack(currentKarma < row.Price);
  _button->SetSoldOut(karmaModel.BoughtCount < 1);
}

Task<int> PopupKarmaShop::ShowAsync(Goods karmaModels, int remainRefreshCount, DateTime nextChange,
                                    std::shared_ptr<UserDataModel> userDataModel) {
  _goods = std::move(karmaModels);
  _user = std::move(userDataModel);
  ShowGoods();
  ShowRefresh(remainRefreshCount, nextChange);
  OnTap(_resetButton, this, &PopupKarmaShop::RefreshAsync);
  co_await ShowAndWaitAsync();
  // The count after the last change made here, not the one that was passed in.
  co_return _refreshesLeft;
}

int PopupKarmaShop::RefreshPrice(const KarmaShopConfig& config, int remainRefreshCount) {
  constexpr int withoutTable = 50;
  auto& costs = config.RefreshCost;
  if (costs.empty()) return withoutTable;
  // The number of the next paid change: with a limit of 5 and 5 left it is 1, with 3 left it is 3.
  // Past the table the last row holds: if that is row 3 and 1 is left, 5 becomes 3. This needs the
  // highest number in the last row.
  int number = std::min(costs.back().RefreshCount, config.PaidRefreshLimitCount - remainRefreshCount + 1);
  auto cost = std::ranges::find(costs, number, &RefreshCost::RefreshCount);
  // A number that is missing from the table costs what the first row says.
  return (cost == costs.end() ? costs.front() : *cost).NeedMoonstone;
}

void PopupKarmaShop::ShowGoods() {
  // Initialize and BuyAsync both read Master without a check, so goods without one have to go
  // first.
  std::erase_if(_goods, [](auto& product) { return !product->Master; });
  Ui::Text(_currentKarma, _user->Karma);
  Ui::FillCopies(_itemBase, _goods, [this](PopupKarmaShopItem& item, const auto& product) {
    item.Initialize(*product, _user->Karma);
    // The handler keeps its own hold on the product, as _goods is replaced on a refresh.
    OnTap(item._button, this, [this, product] { return BuyAsync(product); });
  });
}

void PopupKarmaShop::ShowRefresh(int remainRefreshCount, DateTime nextChange) {
  auto config = GlobalConfigMaster::GetDataAtJson<KarmaShopConfig>().value_or(KarmaShopConfig());
  // Stored before the price, which depends on it.
  _refreshesLeft = remainRefreshCount;
  _refreshPrice = RefreshPrice(config, _refreshesLeft);
  Ui::Countdown(_remainTime, nextChange, {.LeadKey = "UI_SHOP_TXT_0033", .EndedKey = "UI_SHOP_TIME_IS_UP"});
  auto left =
      Localize::Get("UI_KARMASHOP_TXT_REMAIN_REFRESH_COUNT", {_refreshesLeft, config.PaidRefreshLimitCount});
  Ui::Text(_reset, fmt::format("{} ({})", Localize::Get("UI_SHOP_KARMA_RESET_BUTTON"), left));
  bool canPay = _user->FreeGem >= _refreshPrice;
  _resetButton->Initialize(E_ItemType::Moonstone, _refreshPrice);
  _resetButton->SetLack(!canPay);
  // Disabled both when moonstones are short and when no changes are left.
  _resetButton->SetButtonType(canPay && _refreshesLeft > 0 ? E_ButtonType::Enable : E_ButtonType::Disable);
}

Task<> PopupKarmaShop::RefreshAsync() {
  if (_user->FreeGem < _refreshPrice) co_return Ui::Toast("TOASTMSG_COMMON_NOT_ENOUGH_GEM");
  if (_refreshesLeft < 1) co_return Ui::ToastUsedUp("TOASTMSG_KARMASHOP_NOT_ENOUGH_REFRESHCOUNT");
  auto state = co_await Api::Karma::Refresh::UseCase::ConnectAsync(_user);
  // A failed request leaves goods, count and price as they were.
  if (!state) co_return;
  ShowRefresh(state->PaidRefreshCount, state->NextChange);
  _goods = KarmaUseCase().GetAll();
  ShowGoods();
  co_await OutlastDoubleTap();
}

Task<> PopupKarmaShop::BuyAsync(Shared<KarmaModel> product) {
  if (product->BoughtCount < 1) co_return Ui::ToastUsedUp("TOASTMSG_COMMON_NOMORE_BUY");
  if (_user->Karma < product->Master->Price) co_return Ui::Toast("TOASTMSG_COMMON_NOT_ENOUGH_CURRENCY");
  auto rewards = co_await Api::Karma::Buy::UseCase::ConnectAsync(product, 1, _user);
  if (!rewards) co_return;
  // Karma and the purchases left are redrawn before the rewards cover them.
  ShowGoods();
  co_await Ui::ShowRewardsAsync(*rewards);
}

}  // namespace Korvane
