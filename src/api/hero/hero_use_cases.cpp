/*
 * Sends the hero calls and stores what comes back. Level-up and ascension share StoreUpgrade,
 * which takes account, hero and spent items in turn; evolution and reset store heroes and then
 * credit a refund. The methods that await their reply here leave everything as it was when none
 * comes. The story reward is handed on to ClaimStoryRewardAsync as a whole.
 */
#include "api/hero/hero_use_cases.h"

#include "api/common/reply_steps.h"
#include "data/rewards/reward_extension.h"

namespace Api {

Task<std::optional<ItemList>> Character::LevelUp::UseCase::ConnectAsync(AccountPtr account, HeroPtr hero,
                                                                        int levelUpCount) {
  // levelUpCount must not be negative: -1 would be sent as 4294967295.
  auto response =
      co_await Hero::LevelUp::Request{.TargetIdx = hero->Uid, .Count = static_cast<uint32_t>(levelUpCount)}
          .ConnectAsync();
  if (!response) co_return std::nullopt;
  auto spent = Hero::StoreUpgrade(*response, *hero, *account);
  StoreProducts(response->NewPopupProducts, ShopMenuType::PopUpRevenantLevelup);
  co_return spent;
}

Task<> Character::Ascension::UseCase::ConnectAsync(AccountPtr account, HeroPtr hero) {
  auto response = co_await Hero::Ascension::Request{.TargetIdx = hero->Uid}.ConnectAsync();
  if (response) Hero::StoreUpgrade(*response, *hero, *account);
}

Task<std::optional<RewardList>> Hero::RevenantLevelReset::UseCase::ConnectAsync(HeroPtr hero) {
  auto response = co_await Request{.TargetIdx = hero->Uid}.ConnectAsync();
  if (!response) co_return std::nullopt;
  StoreHero(*hero, response->Revenant);
  co_return Common::UseCase::ProcessIncomingItems(response->RewardData);
}

Task<std::optional<CombineResult<UserCharacterModel>>> Hero::RevenantEvolution::UseCase::ConnectAsync(
    std::vector<CombineData<UserCharacterModel>> combineDatas) {
  Request request;
  for (auto& combine : combineDatas) {
    request.Data.push_back({.BaseRevenantIdx = static_cast<uint64_t>(combine.Base->Uid),
                            .MaterialIdxes = combine.MaterialUids()});
  }
  auto response = co_await request.ConnectAsync();
  if (!response) co_return std::nullopt;
  CombineResult<UserCharacterModel> result;
  for (auto& packet : response->EvoTargets) {
    // A hero that matches no base in the request is skipped, so Evolved may be shorter than the
    // reply's list.
    auto hero = FindBase(combineDatas, packet.RevenantIdx);
    if (!hero) continue;
    StoreHero(*hero, packet);
    result.Evolved.push_back(std::move(hero));
  }
  result.Refund = RewardExtension::SummedUp(Common::UseCase::ProcessIncomingItems(response->RewardData));
  co_return result;
}

Task<std::optional<std::vector<RevenantStoryPacket>>> Hero::RevenantCollection::UseCase::ConnectAsync(
    AccountPtr account) {
  auto response = co_await Request().ConnectAsync();
  if (!response) co_return std::nullopt;
  // Passes the whole book, unlike a claim, which passes one group and story.
  account->UpdateRevenantCollection(response->Data);
  UserDataUseCase().Update(*account);
  co_return response->Data;
}

Task<> Hero::Lock::UseCase::ConnectAsync(HeroPtr hero) {
  if (!co_await Request{.TargetIdx = hero->Uid}.ConnectAsync()) co_return;
  // The reply tells no state, so the new one is the opposite of the given hero's, which must be up
  // to date. It is read before Update runs, so the lambda sets a fixed value.
  UserCharacterUseCase().Update(*hero, [isLock = !hero->IsLock](auto& it) { it.Lock(isLock); });
}

Task<std::optional<RewardList>> Hero::ClaimRevenantStoryReward::UseCase::ConnectAsync(int revenantGroupId,
                                                                                      int storyId) {
  // Not a coroutine: the task is returned as it is and may run on after this method ends, so the
  // lambda copies both ids.
  return ClaimStoryRewardAsync(
      Request{.RevenantGroupId = revenantGroupId, .StoryId = storyId}, GetHeaderUserModel(),
      [=](auto& account) { account.UpdateRevenantCollection(revenantGroupId, storyId); });
}

}  // namespace Api
