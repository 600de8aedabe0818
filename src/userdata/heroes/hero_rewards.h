#pragma once

#include "data/rewards/reward_extension.h"
#include "userdata/heroes/user_character_use_case.h"

namespace Korvane::RewardExtension {

// The held hero that a reward gave, or a preview of what it will give; null for other rewards.
Shared<UserCharacterModel> GetCharacterModel(const Reward& reward);
Shared<DataCharacterHero> GetDataRevenant(const Reward& reward);
// What analytics are told of it: item_type, item_id, item_name and item_num.
std::vector<std::pair<std::string, std::string>> ToDictionary(const Reward& reward);

}  // namespace Korvane::RewardExtension
