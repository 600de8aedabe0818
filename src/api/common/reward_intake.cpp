/*
 * Turns the reward packets of a reply into typed rewards and credits them. ProcessIncomingItems
 * settles which account model to change and sends the packets through one Receiver, whose CreditAs
 * finds the Credit overload that fits the reward. Some overloads change the shared account model
 * in memory, others write straight to a use case of their own. The account model is therefore
 * stored once, after the loop.
 */
#include "api/common/reward_intake.h"

#include "api/common/reply_steps.h"
#include "framework/data/config/server_time.h"
#include "userdata/heroes/hero_rewards.h"
#include "userdata/seasons/user_season_pass_model.h"

namespace Api::Common {
namespace {

using RewardExtension::Get;

// Credits one reward after the other to the same models. False for one that names what the tables lack.
struct Receiver {
  UserDataModel& account;
  std::shared_ptr<UserRecoveryModel> recovery;

  bool Credit(const RewardExp& exp) {
    auto& data = *exp.Data;
    if (data.ExpType == ExpType::AccountExp) account.UpdateExpAndLevel(data.NowExp, data.NowLevel);
    if (data.ExpType == ExpType::SeasonPassExp) {
      UserSeasonPassUseCase passes;
      auto info = passes.GetInfo();
      info->UpdateExp(data.NowExp);
      info->UpdateLevel(data.NowLevel);
      passes.Update(*info);
    }
    return true;
  }
  bool Credit(const RewardGoods& goods) {
    account.UpdateCurrency(goods.Data->GoodsType, goods.Data->TotalValue);
    return true;
  }
  bool Credit(const RewardRevenant& reward) {
    UserCharacterUseCase heroes;
    auto& data = *reward.Data;
    // Has to come before the model is fetched below, so that a hero who is new to the player is
    // already held by then. One who is held already isn't overwritten with the packet.
    if (data.RevenantIdx != 0 && !heroes.Has(data.RevenantIdx)) heroes.Update(data);
    auto hero = RewardExtension::GetCharacterModel(std::make_shared<RewardRevenant>(reward));
    if (!hero) return false;
    hero->UpdateActive(true);
    heroes.Set(hero->ToEntity());
    int group = hero->HeroGroup();
    // The collection goes by group: a further hero of a known group is credited but lights no
    // badges.
    if (account.IsExistRevenant(group)) return true;
    account.UpdateRevenantCollection({.RevenantGroupId = group});
    for (auto kind :
         {E_AlertType::CharacterGachaNew, E_AlertType::CharacterNew, E_AlertType::ProfileLobbyCharacter})
      LightBadge(kind, group);
    return true;
  }
  bool Credit(const RewardEquipment& equipment) {
    // Checked before storing, so that equipment without a row in the tables never gets into the
    // inventory.
    if (!EquipMaster::GetOrDefault(equipment.Data->EquipmentId)) return false;
    UserEquipUseCase().Update(*equipment.Data);
    return true;
  }
  bool Credit(const RewardItem& item) {
    UserItemUseCase().Update(*item.Data);
    return true;
  }
  bool Credit(const RewardAdmissionTicket& reward) {
    auto& data = *reward.Data;
    // Tickets of other types change nothing here but count as credited, so they stay in the list
    // that is shown.
    if (data.TicketType != AdmissionTicketType::Elixir && data.TicketType != AdmissionTicketType::Invasion)
      return true;
    // Tickets of an event don't come back before the next day. One that takes less begins to come now.
    std::optional<int64_t> stamp;
    // Elixir keeps an empty stamp, which leaves its clock running. For Invasion the earlier time
    // wins: with now at 4000, a reset stamp of 5000 gives 4000 and one of 3000 stays 3000.
    if (data.TicketType != AdmissionTicketType::Elixir)
      stamp = std::min(RecoveryTypeHelper::ToStampTime(ServerTime::ServerResetDate().Ticks, data.TicketType),
                       ServerTime::NowSec());
    StoreTicketPoints(data.TicketType, data.TotalValue, stamp,
                      recovery ? recovery : GetHeaderRecoveryModel());
    return true;
  }
  // The profile tells which ones are owned.
  bool Credit(const RewardCosmtic& cosmetic) {
    auto row = CosmeticMaster::Get(cosmetic.Data->CosmeticID);
    if (!row) return false;
    // A cosmetic whose type names no badge is credited all the same, just without one.
    auto kind = TryParseEnum<E_AlertType>(row->Type);
    if (kind == E_AlertType::ProfileImage || kind == E_AlertType::ProfileFrame)
      LightBadge(*kind, cosmetic.Data->CosmeticID);
    return true;
  }
  bool Credit(const RewardInventorySlot& slots) {
    if (slots.Data->InventoryType == InventoryType::Revenant)
      account.UpdateRevenantInventorySlotCount(slots.Data->TotalValue);
    else
      account.UpdateEquipInventorySlotCount(slots.Data->TotalValue);
    return true;
  }

  template <class... Kinds>
  bool CreditAs(const Korvane::Reward& reward) {
    // The fold stops at the first kind that takes the reward. If none does, or its Credit refuses,
    // the result is false and the caller logs the packet instead of listing it.
    auto credit = [&](auto typed) { return typed && typed->Data && Credit(*typed); };
    return (credit(Get<Kinds>(reward)) || ...);
  }
};

}  // namespace

RewardList UseCase::ProcessIncomingItems(const std::vector<RewardPacket>& rewards, AccountPtr account,
                                         std::shared_ptr<UserRecoveryModel> recovery) {
  RewardList credited;
  // Comes before the account is looked up, so a reply without rewards causes neither an error
  // before the login nor a needless store.
  if (rewards.empty()) return credited;
  if (!account) account = GetHeaderUserModel();
  if (!account) {
    LogError("rewards before the login");
    return credited;
  }
  Receiver receiver{*account, std::move(recovery)};
  for (auto& packet : rewards) {
    auto reward = RewardExtension::ToRewardBase(packet);
    if (!reward) continue;
    if (receiver.CreditAs<RewardExp, RewardGoods, RewardRevenant, RewardEquipment, RewardItem,
                          RewardAdmissionTicket, RewardCosmtic, RewardInventorySlot>(reward))
      credited.push_back(std::move(reward));
    else
      LogError("unknown reward: {} {}", EnumName(packet.Type), packet.Data);
  }
  UserDataUseCase().Update(*account);
  return credited;
}

}  // namespace Api::Common
