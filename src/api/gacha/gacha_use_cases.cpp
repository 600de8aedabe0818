/*
 * Reads the summon banners, plays them and exchanges onyx. Replies are turned into what the client
 * holds: banners into GachaEntity, rewards into a RewardList, amounts into the account. Nothing is
 * stored where a reply is missing. In a summon the rewards are ordered before they are credited,
 * so that the list returned has the summoned ones first.
 */
#include "api/gacha/gacha_use_cases.h"

#include "api/common/reply_steps.h"
#include "framework/data/config/server_time.h"

namespace Api::Gacha {
namespace {

GachaEntity ToEntity(GachaShopProductPacket banner) {
  // A server may send the record of choices, empty, with every banner.
  if (banner.GachaPickupType != GachaPickupType::Select) banner.PickupTargetInfo = nullptr;
  return {.ProductId = banner.GachaID,
          .InventoryType = banner.Category,
          .GachaType = banner.Type,
          .NameKey = banner.NameKey,
          .DescKey = banner.DescKey,
          .Sequence = banner.Sequence,
          .BannerImage = banner.BannerImage,
          .BannerNameKey = banner.BannerNameKey,
          .ProductImage = banner.ProductImage,
          .GachaPickupType = banner.GachaPickupType,
          .PickupTargetInfo = banner.PickupTargetInfo,
          .SaleRemainTime = banner.SaleRemainTime,
          .RequiredItemID = banner.RequiredItemID,
          .RequiredAmount1 = banner.RequiredAmount1,
          .RequiredAmount10 = banner.RequiredAmount10,
          .PlayGachaCount = banner.PlayGachaCount,
          .PickupInfos = banner.PickupInfos};
}

// By which the summoned ones are ordered; 0 where a reward has none.
int TotalValueOf(const RewardPacket& reward) {
  // A reward whose Data can't be parsed sorts as 0 instead of failing a summon that the server has
  // already carried out.
  try {
    return static_cast<int>(ParseJson(reward.Data)["TotalValue"].AsInt());
  } catch (const FormatError&) {
    return 0;
  }
}

}  // namespace

Task<bool> Info::UseCase::ConnectAsync() {
  auto response = co_await Request().ConnectAsync();
  if (!response) co_return false;
  std::vector<GachaEntity> banners;
  for (auto& banner : response->Products) banners.push_back(ToEntity(banner));
  // Set in one go after the loop; on an error the earlier banners stay.
  GachaUseCase().Set(std::move(banners));
  co_return true;
}

Task<std::optional<Buy::Result>> Buy::UseCase::ConnectAsync(int productId, int count, AccountPtr account,
                                                            InventoryType type, bool isForAdvert) {
  Request request{.GachaId = productId, .PlayCount = static_cast<uint8_t>(count)};
  request.IsAcrossDays = isForAdvert;
  auto response = co_await request.ConnectAsync();
  if (!response) co_return std::nullopt;

  auto summoned = type == InventoryType::Revenant ? RewardType::Revenant : RewardType::Equipment;
  auto& rewards = response->RewardData;
  // Summoned ones move to the front and others is the rest, so its begin ends the range to sort.
  // Values 30, 10, an item, 20 become 10, 20, 30, the item; equal values keep the server's order.
  auto others = std::ranges::stable_partition(rewards, [&](auto& reward) { return reward.Type == summoned; });
  std::ranges::stable_sort(rewards.begin(), others.begin(), {}, TotalValueOf);
  Result result{Common::UseCase::ProcessIncomingItems(rewards), response->GetPickupIds};

  if (account) {
    // Starts from a copy, so summon types that the reply doesn't name keep their time.
    auto freeTimes = account->FreeGachaRemainTime;
    for (auto& time : response->FreeGachaTime)
      freeTimes[time.SummonType] = ServerTime::RemainTimeToNow(time.NextFreeGachaRemainTime);
    account->UpdateFreeGachaRemainTime(std::move(freeTimes));
    StoreAccount(*account, response->GoodsBag);
  }
  // Outside the check above, as storing the ticket needs no account.
  StoreItem(response->GachaTicket);
  co_return result;
}

Task<bool> ExchangeOnyx::UseCase::ConnectAsync(int count, AccountPtr account) {
  auto response = co_await Request{.ExchangeValue = count}.ConnectAsync();
  if (!response) co_return false;
  account->UpdateFreeGem(response->Moonstone);
  account->UpdatePayGem(response->Onyx);
  UserDataUseCase().Update(*account);
  co_return true;
}

}  // namespace Api::Gacha
