/*
 * Finds the hero that a reward stands for, and flattens rewards of several kinds into text pairs.
 * Each step builds on the one before: the model comes from the reward, the table data from the
 * model, and the pairs from that data.
 */
#include "userdata/heroes/hero_rewards.h"

namespace Korvane::RewardExtension {

Shared<UserCharacterModel> GetCharacterModel(const Reward& reward) {
  auto hero = Get<RewardRevenant>(reward);
  if (!hero || !hero->Data) return nullptr;
  UserCharacterUseCase heroes;
  auto& data = *hero->Data;
  // A RevenantIdx of 0 names no single copy, so the table id decides, and the best trained copy or
  // a preview answers.
  return data.RevenantIdx != 0 ? heroes.GetModel(data.RevenantIdx)
                               : heroes.GetModelWithHeroId(data.RevenantId);
}

Shared<DataCharacterHero> GetDataRevenant(const Reward& reward) {
  auto model = GetCharacterModel(reward);
  return model ? model->DataCharacter : nullptr;
}

std::vector<std::pair<std::string, std::string>> ToDictionary(const Reward& reward) {
  int id = 0, count = 1;
  std::string name;
  if (auto hero = GetDataRevenant(reward)) {
    id = hero->Master->id;
    name = hero->Name();
  } else if (auto cosmetic = GetDataCosmetic(reward)) {
    id = cosmetic->CosmeticId;
    name = cosmetic->Name();
  } else if (auto equip = GetDataEquip(reward)) {
    id = equip->Master->id;
    name = equip->Name();
  } else if (auto item = GetDataItem(reward)) {
    id = item->ItemId;
    name = item->Name();
    count = item->Count;
  }
  // Where none of the lookups matched, the pairs carry id 0, an empty name and a count of 1.
  return {{"item_type", EnumName(reward->Type)},
          {"item_id", std::to_string(id)},
          {"item_name", name},
          {"item_num", std::to_string(count)}};
}

}  // namespace Korvane::RewardExtension
