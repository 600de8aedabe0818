/*
 * Sends the two calls that use an item and passes both replies through Unpack, which credits the
 * contents and then stores the used item. The caller gets the credited rewards, or nothing without
 * a response.
 */
#include "api/item/item_use_cases.h"

#include "api/common/reply_steps.h"

namespace Api::Item {
namespace {

// The used item's own count comes last: it may be among the contents.
std::optional<RewardList> Unpack(const auto& response) {
  if (!response) return std::nullopt;
  auto rewards = Common::UseCase::ProcessIncomingItems(response->RewardData);
  StoreItem(response->TargetItem);
  return rewards;
}

}  // namespace

Task<std::optional<RewardList>> UseConsumeItem::UseCase::ConnectAsync(int itemId, int count) {
  co_return Unpack(co_await Request{.ItemId = itemId, .Count = count}.ConnectAsync());
}

Task<std::optional<RewardList>> UseSelectConsumeItem::UseCase::ConnectAsync(int itemId, int selectId,
                                                                            int selectCount) {
  // The field has 16 bits: 40000 is sent as 32767 and -5 as 0, where the bare cast would turn
  // 40000 into -25536.
  co_return Unpack(co_await Request{
      .ItemId = itemId,
      .SelectId = selectId,
      .Count = static_cast<int16_t>(std::clamp(selectCount, 0, int{std::numeric_limits<int16_t>::max()}))}
                       .ConnectAsync());
}

}  // namespace Api::Item
