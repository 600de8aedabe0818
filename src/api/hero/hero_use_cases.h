#pragma once

#include "api/common/combine.h"
#include "api/common/reply_steps.h"
#include "api/hero/hero_endpoints.h"
#include "userdata/heroes/user_character_use_case.h"

// The models given are changed and stored. Results are nothing where the request's ErrorHandler took the
// error.
namespace Api {

using HeroPtr = Shared<UserCharacterModel>;
using ItemList = std::vector<Shared<UserItemModel>>;

namespace Hero {

inline void StoreHero(UserCharacterModel& hero, const RevenantPacket& packet) {
  hero.Update(packet);
  UserCharacterUseCase().Update(packet);
}

// Stores the hero after a level, an ascension or a liberation, and what that has cost. Returns the stacks of
// the items spent.
template <class Response>
ItemList StoreUpgrade(const Response& response, UserCharacterModel& hero, UserDataModel& account) {
  StoreAccount(account, response.GoodsBag);
  StoreHero(hero, response.Revenant);
  return StoreItems(response.UsedItems);
}

namespace RevenantLevelReset {
struct UseCase {
  // Back to the first level; returns what is handed back.
  static Task<std::optional<RewardList>> ConnectAsync(HeroPtr hero);
};
}  // namespace RevenantLevelReset

namespace RevenantEvolution {
struct UseCase {
  // The caller removes the materials from what is held.
  static Task<std::optional<CombineResult<UserCharacterModel>>> ConnectAsync(
      std::vector<CombineData<UserCharacterModel>> combineDatas);
};
}  // namespace RevenantEvolution

namespace RevenantCollection {
struct UseCase {
  static Task<std::optional<std::vector<RevenantStoryPacket>>> ConnectAsync(AccountPtr account);
};
}  // namespace RevenantCollection

namespace Lock {
struct UseCase {
  static Task<> ConnectAsync(HeroPtr hero);
};
}  // namespace Lock

namespace ClaimRevenantStoryReward {
struct UseCase {
  static Task<std::optional<RewardList>> ConnectAsync(int revenantGroupId, int storyId);
};
}  // namespace ClaimRevenantStoryReward

}  // namespace Hero

namespace Character {

namespace LevelUp {
struct UseCase {
  // Returns the stacks of the items spent.
  static Task<std::optional<ItemList>> ConnectAsync(AccountPtr account, HeroPtr hero, int levelUpCount = 1);
};
}  // namespace LevelUp

namespace Ascension {
struct UseCase {
  static Task<> ConnectAsync(AccountPtr account, HeroPtr hero);
};
}  // namespace Ascension

}  // namespace Character
}  // namespace Api
