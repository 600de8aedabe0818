#pragma once

#include "api/common/alert_type.h"
#include "api/user/user_endpoints.h"
#include "engine/core/task.h"
#include "framework/hook.h"
#include "userdata/account/user_recovery_model.h"
#include "userdata/shop/shop_model.h"

namespace Api {

// What the calls of the game server ask of the services above. Those set these at start.

// The elixir that the screen's header shows; null without a header.
inline Hook<std::shared_ptr<UserRecoveryModel>()> GetHeaderRecoveryModel{"GetHeaderRecoveryModel",
                                                                         [] { return nullptr; }};

// Lights a badge for one hero or cosmetic. One that is lit stays lit.
inline Hook<void(E_AlertType kind, int key)> LightBadge{"LightBadge", [](E_AlertType, int) {}};

// These work a badge out anew, from the account as it is stored, or from the model given.
inline Hook<void()> UpdateMissionBadge{"UpdateMissionBadge", [] {}};
inline Hook<void()> UpdateSeasonPassBadge{"UpdateSeasonPassBadge", [] {}};
inline Hook<void(const UserDataModel& account)> UpdateBattleContentsBadge{"UpdateBattleContentsBadge",
                                                                          [](const UserDataModel&) {}};
inline Hook<void(int64_t newestMail)> UpdateMailBadge{"UpdateMailBadge", [](int64_t) {}};

// Tells analytics who has signed in on this device.
inline Hook<void()> ReportLogin{"ReportLogin", [] {}};
// The account is there: keeps the session alive from now on, watches for long pauses, tells analytics and
// attribution of the login, sets up push messages, and tells the server of orders that were paid while it
// couldn't be reached, in this order.
inline Hook<void(const User::Login::Response& login)> StartSession{"StartSession",
                                                                   [](const User::Login::Response&) {}};

// Tells analytics something about the player, such as "nick_name".
inline Hook<void(const std::string& name, const std::string& value)> SetUserProperty{
    "SetUserProperty", [](const std::string&, const std::string&) {}};
// Tells analytics that a product was bought for something else than money.
inline Hook<void(const ShopModel& product)> ReportShopBuy{"ReportShopBuy", [](const ShopModel&) {}};

// Buys a product for money in the device's store: whether it was paid and the server knows.
inline Hook<Task<bool>(ShopProductPacket product)> PurchaseInStore{
    "PurchaseInStore", [](const ShopProductPacket&) { return Task<bool>::FromResult(false); }};

// Popups of the purchase: how many to buy, 0 for none; and whether to make up for missing moonstones with
// onyx, with the balances of both.
inline Hook<Task<int>(Shared<ShopModel> product, std::shared_ptr<UserDataModel> account)> AskPurchaseCount{
    "AskPurchaseCount",
    [](const Shared<ShopModel>&, const std::shared_ptr<UserDataModel>&) { return Task<int>::FromResult(1); }};
inline Hook<Task<bool>(std::string text, int64_t moonstones, int64_t onyx)> AskGemExchange{
    "AskGemExchange", [](const std::string&, int64_t, int64_t) { return Task<bool>::FromResult(false); }};

}  // namespace Api
