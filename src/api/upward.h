#pragma once

#include "api/common/alert_type.h"
#include "api/user/user_endpoints.h"
#include "engine/core/task.h"
#include "userdata/account/user_recovery_model.h"
#include "userdata/shop/shop_model.h"

namespace Api {

// What the calls of the game server ask of the services above. Those set these at start.

// The elixir that the screen's header shows; null without a header.
inline std::function<std::shared_ptr<UserRecoveryModel>()> GetHeaderRecoveryModel = [] { return nullptr; };

// Lights a badge for one hero or cosmetic. One that is lit stays lit.
inline std::function<void(E_AlertType kind, int key)> LightBadge = [](E_AlertType, int) {};

// These work a badge out anew, from the account as it is stored, or from the model given.
inline std::function<void()> UpdateMissionBadge = [] {};
inline std::function<void()> UpdateSeasonPassBadge = [] {};
inline std::function<void(const UserDataModel& account)> UpdateBattleContentsBadge =
    [](const UserDataModel&) {};
inline std::function<void(int64_t newestMail)> UpdateMailBadge = [](int64_t) {};

// Tells analytics who has signed in on this device.
inline std::function<void()> ReportLogin = [] {};
// The account is there: keeps the session alive from now on, watches for long pauses, tells analytics and
// attribution of the login, and sets up push messages, in this order.
inline std::function<void(const User::Login::Response& login)> StartSession =
    [](const User::Login::Response&) {};

// Tells analytics something about the player, such as "nick_name".
inline std::function<void(const std::string& name, const std::string& value)> SetUserProperty =
    [](const std::string&, const std::string&) {};
// Tells analytics that a product was bought for something else than money.
inline std::function<void(const ShopModel& product)> ReportShopBuy = [](const ShopModel&) {};

// Buys a product for money in the device's store. Screens hear of the success from the store's service.
inline std::function<Task<>(ShopProductPacket product, std::shared_ptr<UserDataModel> account)>
    PurchaseInStore =
        [](const ShopProductPacket&, const std::shared_ptr<UserDataModel>&) { return Task<>::FromResult(); };

// Popups of the purchase: how many to buy, 0 for none; and whether to make up for missing moonstones with
// onyx, with the balances of both.
inline std::function<Task<int>(std::shared_ptr<ShopModel> product, std::shared_ptr<UserDataModel> account)>
    AskPurchaseCount = [](const std::shared_ptr<ShopModel>&, const std::shared_ptr<UserDataModel>&) {
      return Task<int>::FromResult(1);
    };
inline std::function<Task<bool>(std::string text, int64_t moonstones, int64_t onyx)> AskGemExchange =
    [](const std::string&, int64_t, int64_t) { return Task<bool>::FromResult(false); };

}  // namespace Api
