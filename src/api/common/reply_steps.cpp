/*
 * Writes the parts of a server reply into the data that the client holds. Each function reshapes a
 * packet into the entity or model that its use case takes, and the use cases are created on the
 * spot, so nothing is kept here between calls. StoreTicket only unpacks its packet and leaves the
 * work to StoreTicketPoints, which callers with bare numbers use directly.
 */
#include "api/common/reply_steps.h"

#include "api/upward.h"
#include "data/enums/conversions.h"
#include "framework/data/config/server_time.h"
#include "userdata/seasons/user_season_pass_model.h"

namespace Api {

void StoreAccount(UserDataModel& account, const std::shared_ptr<GoodsBagPacket>& goods) {
  if (goods) account.Update(*goods);
  UserDataUseCase().Update(account);
}

void StoreItem(const std::shared_ptr<ItemPacket>& item) {
  if (item) UserItemUseCase().Update(*item);
}

std::vector<Shared<UserItemModel>> StoreItems(const std::vector<ItemPacket>& items) {
  return UserItemUseCase().Update(ToItemRewardPacket(items));
}

void StoreTicket(const std::shared_ptr<AdmissionTicketPacket>& ticket,
                 std::shared_ptr<UserRecoveryModel> shown) {
  if (!ticket) return;
  StoreTicketPoints(ticket->Type, ticket->Amount,
                    RecoveryTypeHelper::ToStampTime(ticket->NextChargeTime, ticket->Type), std::move(shown));
}

void StoreTicketPoints(AdmissionTicketType type, int points, std::optional<int64_t> stampTime,
                       std::shared_ptr<UserRecoveryModel> shown) {
  if (!shown) shown = GetHeaderRecoveryModel();
  // A shown model of another ticket type must not get these points. Dropping it makes the held
  // model of `type` the starting point instead.
  if (shown && shown->RecoveryType != type) shown = nullptr;
  UserRecoveryUseCase recoveries;
  auto model = shown ? shown : recoveries.GetModel(type);
  // Starts from what is held, so that only the points and, where one is given, the stamp change. A
  // type without a model starts from an entity that has just its type.
  auto entity = model ? model->ToEntity() : UserRecoveryEntity{.RecoveryType = type};
  entity.CurrentPoint = points;
  if (stampTime) entity.StampTime = *stampTime;
  if (shown) shown->UpdateRecoveryPoint(entity);
  recoveries.Set(entity);
}

void StoreProducts(const std::vector<ShopProductPacket>& products, ShopMenuType menu, bool isNew) {
  for (auto& product : products) {
    ShopUseCase().Update(ShopEntity{.ShopId = product.ShopId,
                                    .TabMenuType = menu,
                                    .Product = std::make_shared<ShopProductPacket>(product),
                                    .IsNew = isNew});
  }
}

void StoreSeasonPass(const SeasonPassPacket& pass) {
  UserSeasonPassUseCase passes;
  passes.Set(UserSeasonPassInfoEntity{.CurrentLevel = pass.Level,
                                      .SeasonPassNumber = pass.SeasonPassId,
                                      .GainExp = pass.Exp,
                                      .IsOpenPaidPass = pass.OpenPaidPass,
                                      .RemainTime = ServerTime::RemainTimeToNow(pass.RamainTime)});
  std::vector<int> levels;
  for (auto& row : SeasonPassMaster::Where<&SeasonPassMaster::Season>(pass.SeasonPassId)) {
    if (row->SeasonPassRewardType == EnumName(SeasonPassRewardType::Paid)) levels.push_back(row->Level);
  }
  // The flags go by position, not by level, so the order matters. Paid rows for levels 20, 5 and
  // 10 become 5, 10, 20: flag 1 then belongs to level 10, while level 20, the last, goes by
  // RepeatRewardCount.
  std::ranges::sort(levels);
  // A list of flags that is shorter than the levels counts as not taken for the rest.
  auto isTaken = [](const std::vector<uint8_t>& flags, size_t i) {
    return i < flags.size() && flags[i] == 1;
  };
  for (size_t i = 0; i < levels.size(); ++i) {
    // The last level can be reached again and again.
    bool isRepeated = i + 1 == levels.size();
    if (isRepeated) {
      passes.Set(UserSeasonPassEntity{.Level = levels[i],
                                      .IsGainRewardPaid = pass.RepeatRewardCount > 0,
                                      .RepeatRewardCount = pass.RepeatRewardCount});
    } else {
      passes.Set(UserSeasonPassEntity{.Level = levels[i],
                                      .IsGainReward = isTaken(pass.RewardFlag, i),
                                      .IsGainRewardPaid = isTaken(pass.PaidRewardFlag, i)});
    }
  }
}

}  // namespace Api
