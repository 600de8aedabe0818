#pragma once

#include "data/equipment/data_item.h"
#include "data/run/data_world_info.h"
#include "userdata/repositories/use_case.h"

namespace Korvane {

// A world as the screens of its mode show it.
class UserWorldInfoModel : public UserWorldInfoEntity {
 public:
  UserWorldInfoModel(const UserWorldInfoEntity& entity, bool isPreviousClear);

  const Row<WorldMaster>& Master() const { return Data.Master; }
  void UpdateWorldClear(bool isClear) { IsClear = isClear; }
  void UpdateGainStars(std::deque<bool> stars) { GainStars = std::move(stars); }
  // How many rewards for the stars of the world's group were claimed.
  uint8_t GainStarRewardStep() const { return GainRewardStep; }
  void UpdateGainStarRewardStep(uint8_t step) { GainRewardStep = step; }
  void UpdateDifficulty(E_WorldDifficulty difficulty);
  // Lists one of that item among what the world gives; 0 is no item.
  void AddDisplayItem(int itemId);

  E_WorldType WorldType{};
  DataWorldInfo Data;
  Shared<DataItem> DisplayFirstRewardItem;  // for the first clear, or null
  std::vector<Shared<DataItem>> DisplayItems;
  std::vector<DataItem> DisplayTotalReward;
  std::vector<std::string> DisplayTotalRewardIcon;  // what is no item, by its icon
  bool IsPreviousClear;                             // the world is open
  E_WorldDifficulty Difficulty{};
  Subject<> onDifficultyChanged;

 private:
  void AddTotalReward(const std::string& entry);
};

class UserWorldInfoUseCase {
 public:
  using ModelPtr = Shared<UserWorldInfoModel>;

  explicit UserWorldInfoUseCase(UserWorldInfoRepository& repository = RepositoryMain::Instance().WorldInfo)
      : _repository(&repository) {}

  // A world that was never cleared has a model too.
  ModelPtr GetModel(int worldId) const;
  // The worlds of a mode in the difficulty that the player has chosen for it.
  std::vector<ModelPtr> GetAll(E_WorldType mode) const;
  std::vector<ModelPtr> GetModels(E_WorldType mode, int groupId) const;
  // The last floor that is open, or null.
  ModelPtr LatestOpenWorld() const;

  bool IsClear(int worldId) const;
  // The world is open: what comes before it is cleared.
  bool IsPreviousClear(int worldId) const;
  // In the tower that is the whole group before.
  bool IsPreviousTowerClear(int worldId) const;
  // The last battle has opened it; in the tower, it is open.
  bool IsPreviousFirstClear(int worldId) const;
  // The worlds of a mode in all difficulties, and those of them that are cleared.
  int GetWorldCount(E_WorldType mode) const;
  int GetOpendWorldCount(E_WorldType mode) const;
  static E_WorldDifficulty GetValidDifficultyMin() { return E_WorldDifficulty::Normal; }
  static E_WorldDifficulty GetValidDifficultyMax() { return E_WorldDifficulty::Hard; }

  // Changes the model at hand, and in the same way what is stored: others may have changed that since.
  template <class Change>
  void Update(UserWorldInfoModel& world, const Change& change) {
    change(world);
    auto stored = GetModel(world.WorldId);
    change(*stored);
    Set(*stored);
  }
  void Set(UserWorldInfoEntity entity) { _repository->Set(std::move(entity)); }

 private:
  UserWorldInfoRepository* _repository;
};

}  // namespace Korvane
