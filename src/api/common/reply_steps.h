#pragma once

#include "api/common/reward_intake.h"
#include "api/upward.h"
#include "data/enums/error_code.h"
#include "data/packets/account_packets.h"
#include "userdata/items/user_item_model.h"
#include "userdata/shop/shop_model.h"

// What most replies are made of, stored in the account. A part that a reply lacks changes nothing.
namespace Api {

// All balances; then stores the model with whatever else was changed in it.
void StoreAccount(UserDataModel& account, const std::shared_ptr<GoodsBagPacket>& goods);

void StoreItem(const std::shared_ptr<ItemPacket>& item);
// The stacks as they are held now.
std::vector<Shared<UserItemModel>> StoreItems(const std::vector<ItemPacket>& items);

// The points of a ticket, also in the model that shows them where it is of that type: the header's, or the
// caller's own.
void StoreTicket(const std::shared_ptr<AdmissionTicketPacket>& ticket,
                 std::shared_ptr<UserRecoveryModel> shown = GetHeaderRecoveryModel());
// Without a stamp, the clock for the next point runs on.
void StoreTicketPoints(AdmissionTicketType type, int points, std::optional<int64_t> stampTime,
                       std::shared_ptr<UserRecoveryModel> shown);

// Products that stand in one tab of the shop; new ones are pointed out to the player.
void StoreProducts(const std::vector<ShopProductPacket>& products, ShopMenuType menu, bool isNew = true);

void StoreSeasonPass(const SeasonPassPacket& pass);

// Claims the reward of a story and stores that it has been told; also where the server refuses for that reason: the
// reply that said so was lost.
template <class Request>
Task<std::optional<RewardList>> ClaimStoryRewardAsync(Request request, AccountPtr account,
                                                      std::function<void(UserDataModel&)> storeAsTold) {
  auto store = [=] {
    if (!account) return;
    storeAsTold(*account);
    UserDataUseCase().Update(*account);
  };
  request.ErrorHandler = [store](uint32_t code) {
    if (static_cast<ErrorCode>(code) == ErrorCode::ERROR_ALREADY_COMPLETED_STORY) store();
    return false;  // the player hears of it all the same
  };
  auto response = co_await request.ConnectAsync();
  if (!response) co_return std::nullopt;
  store();
  co_return Common::UseCase::ProcessIncomingItems(response->RewardData, account);
}

}  // namespace Api
