/*
 * Joins the rows of the world table with the account's stored progress into models for the
 * screens, and decides which worlds are open. GetModel builds a new model at each call and has
 * IsPreviousClear work out whether the world is open; the lists and LatestOpenWorld are made from
 * such models. Outside the tower, the order of the table's rows decides which world comes before
 * another, so reordering them changes what opens.
 */
#include "userdata/worlds/user_world_info_model.h"

#include <charconv>

#include "data/rewards/reward_extension.h"
#include "engine/core/text.h"
#include "userdata/device/user_game_save_data.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {
namespace {

// In the table's order of its mode; null for the first.
Row<WorldMaster> WorldBefore(const Row<WorldMaster>& world) {
  // Remembers the row passed last until the world itself turns up. For the rows A, B, C and the
  // world C that is B; for A the loop stops at once and the result stays null.
  Row<WorldMaster> previous;
  for (auto& row : WorldMaster::Where<&WorldMaster::WorldType>(world->WorldType)) {
    if (row == world) break;
    previous = row;
  }
  return previous;
}

}  // namespace

UserWorldInfoModel::UserWorldInfoModel(const UserWorldInfoEntity& entity, bool isPreviousClear)
    : UserWorldInfoEntity(entity), Data(WorldId), IsPreviousClear(isPreviousClear) {
  // For a world that the table lacks, rewards, mode and difficulty keep their defaults.
  if (!Data.Master) return;
  auto& world = *Data.Master;
  for (auto& entry : Split(world.DisplayTotalReward, ';')) AddTotalReward(entry);
  if (world.FirstClearReward > 0)
    DisplayFirstRewardItem = RewardMasterExtension::ToDataItem(
        RewardMaster::First<&RewardMaster::GroupKey>(world.FirstClearReward));
  if (world.DisplayItemIds > 0) {
    for (auto& reward : RewardMaster::Where<&RewardMaster::GroupKey>(world.DisplayItemIds)) {
      if (auto item = RewardMasterExtension::ToDataItem(reward)) DisplayItems.push_back(std::move(item));
    }
  }
  // The difficulty is the one that the player has chosen for the mode, not that of the row. For
  // models out of GetAll the two agree.
  if (ReadEnum(world.WorldType, WorldType))
    Difficulty = UserGameSaveData::Instance().GetDifficulty(WorldType);
  else
    LogError("invalid world type : {}", WorldId);
}

void UserWorldInfoModel::AddTotalReward(const std::string& entry) {
  int itemId = 0;
  auto* end = entry.data() + entry.size();
  // An entry is an item only if the number takes up all of it: "12" becomes one of item 12, "12a"
  // becomes an icon, and "0" is dropped.
  if (entry.empty() || std::from_chars(entry.data(), end, itemId).ptr != end)
    DisplayTotalRewardIcon.push_back(entry);
  else if (itemId != 0)
    DisplayTotalReward.emplace_back(itemId, 1);
}

void UserWorldInfoModel::AddDisplayItem(int itemId) {
  if (itemId != 0) DisplayItems.push_back(std::make_shared<DataItem>(itemId, 1));
}

void UserWorldInfoModel::UpdateDifficulty(E_WorldDifficulty difficulty) {
  // The new value is in place before subscribers are told, and setting the same one again tells
  // them nothing.
  if (std::exchange(Difficulty, difficulty) != difficulty) onDifficultyChanged.Publish();
}

UserWorldInfoUseCase::ModelPtr UserWorldInfoUseCase::GetModel(int worldId) const {
  auto entity = _repository->Get(worldId);
  return std::make_shared<UserWorldInfoModel>(entity ? *entity : UserWorldInfoEntity{.WorldId = worldId},
                                              IsPreviousClear(worldId));
}

std::vector<UserWorldInfoUseCase::ModelPtr> UserWorldInfoUseCase::GetAll(E_WorldType mode) const {
  int difficulty = static_cast<int>(UserGameSaveData::Instance().GetDifficulty(mode));
  std::vector<ModelPtr> models;
  for (auto& row : WorldMaster::Where<&WorldMaster::WorldType>(EnumName(mode))) {
    if (row->Difficulty == difficulty) models.push_back(GetModel(row->World));
  }
  return models;
}

std::vector<UserWorldInfoUseCase::ModelPtr> UserWorldInfoUseCase::GetModels(E_WorldType mode,
                                                                            int groupId) const {
  auto models = GetAll(mode);
  std::erase_if(models, [&](auto& model) { return model->Master()->GroupId != groupId; });
  return models;
}

UserWorldInfoUseCase::ModelPtr UserWorldInfoUseCase::LatestOpenWorld() const {
  auto worlds = GetAll(E_WorldType::Gloomrift);
  // Searched from the back, so a closed floor in between doesn't matter: of open, closed, open it
  // is the third.
  auto last =
      std::find_if(worlds.rbegin(), worlds.rend(), [](auto& world) { return world->IsPreviousClear; });
  return last == worlds.rend() ? nullptr : *last;
}

bool UserWorldInfoUseCase::IsClear(int worldId) const {
  auto entity = _repository->Get(worldId);
  return entity && entity->IsClear;
}

bool UserWorldInfoUseCase::IsPreviousClear(int worldId) const {
  auto world = WorldMaster::GetOrDefault(worldId);
  if (!world) return false;
  if (world->WorldType == EnumName(E_WorldType::Durirude)) return IsPreviousTowerClear(worldId);
  bool isFloor = world->WorldType == EnumName(E_WorldType::Gloomrift);
  // The start of a mode needs nothing before it. In Gloomrift an Index of 1 isn't enough: a floor
  // with Index 1 and identifier 11 still needs the row before it cleared.
  if (world->Index <= 1 && (!isFloor || world->identifier <= 1)) return true;
  auto previous = WorldBefore(world);
  return !previous || IsClear(previous->World);
}

bool UserWorldInfoUseCase::IsPreviousTowerClear(int worldId) const {
  auto world = WorldMaster::GetOrDefault(worldId);
  if (!world) return false;
  // For a world of group 3, each row of group 2 must be cleared, and rows of other groups don't
  // matter. If no row has the number below, nothing stands against it and the world is open.
  return world->GroupId <= 1 ||
         std::ranges::all_of(WorldMaster::Where<&WorldMaster::WorldType>(world->WorldType), [&](auto& row) {
           return row->GroupId != world->GroupId - 1 || IsClear(row->World);
         });
}

bool UserWorldInfoUseCase::IsPreviousFirstClear(int worldId) const {
  auto world = WorldMaster::GetOrDefault(worldId);
  if (!world) return false;
  if (world->WorldType == EnumName(E_WorldType::Durirude)) return IsPreviousTowerClear(worldId);
  // The start of the first group never counts as opened by a battle, though it may well be open.
  if (world->GroupId <= 1 && world->Index <= 1) return false;
  auto previous = WorldBefore(world);
  return previous && _repository->Get(previous->World) &&
         previous->World == GameDataManager::Instance().FirstClearWorldId;
}

int UserWorldInfoUseCase::GetWorldCount(E_WorldType mode) const {
  return static_cast<int>(WorldMaster::Where<&WorldMaster::WorldType>(EnumName(mode)).size());
}

int UserWorldInfoUseCase::GetOpendWorldCount(E_WorldType mode) const {
  return static_cast<int>(std::ranges::count_if(WorldMaster::Where<&WorldMaster::WorldType>(EnumName(mode)),
                                                [&](auto& row) { return IsClear(row->World); }));
}

}  // namespace Korvane
