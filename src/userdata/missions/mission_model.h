#pragma once

#include "data/missions/data_mission.h"
#include "data/rewards/reward_base.h"
#include "userdata/repositories/use_case.h"

namespace Korvane {

// A mission as far as it has come. One of a type without missions has no data.
struct MissionModel : MissionEntity {
  explicit MissionModel(const MissionEntity& entity)
      : MissionEntity(entity), Data(DataMission::Create(MissionType, MissionId)) {}

  std::vector<Reward> RewardItems() const;
  // Its reward waits to be claimed.
  bool IsGetReward() const { return State == MissionStateType::Complete; }
  // "3/5". A world is cleared or not, whatever the count. Only for one with data.
  std::string Progress() const;
  // -1 for one without data.
  int GetTargetId() const { return Data ? Data->GetTargetId() : -1; }

  Shared<DataMission> Data;
};

class MissionUseCase : public UseCase<MissionModel, &RepositoryMain::Mission> {
 public:
  using UseCase::Set;
  using UseCase::UseCase;

  // Null, with an error, for a mission that the account doesn't have.
  ModelPtr GetModel(int missionId) const;
  // In the order of display, those to be claimed first; all of a type, or those of one list of it.
  std::vector<ModelPtr> GetAllWithMissionType(MissionType type) const;
  std::vector<ModelPtr> GetAllWithMissionType(MissionType type, int targetId) const;
  // The ids of those to be claimed, and of those claimed already, in all lists (-1) or in one.
  std::vector<int> GetRewardMissionList(MissionType type, int toggleIndex = -1) const {
    return IdsOf(type, toggleIndex, MissionStateType::Complete);
  }
  std::vector<int> GetRewardedMissionList(MissionType type, int toggleIndex = -1) const {
    return IdsOf(type, toggleIndex, MissionStateType::ReceivedReward);
  }

  // How many cumulative rewards of a track were claimed.
  uint8_t Get(E_MissionRepeatType track) const { return _repository->Get(track); }
  void Set(E_MissionRepeatType track, uint8_t step) { _repository->Set(track, step); }

 private:
  std::vector<ModelPtr> ModelsOfType(MissionType type) const;
  std::vector<int> IdsOf(MissionType type, int toggleIndex, MissionStateType state) const;
};

}  // namespace Korvane
