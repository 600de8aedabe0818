/*
 * Gives missions their progress text and rewards, and lists them by type. Each list starts from
 * ModelsOfType, which copies the matching entities of the repository into models.
 * GetAllWithMissionType then sorts these by a pair of numbers, while IdsOf filters them by state
 * and keeps the repository's order.
 */
#include "userdata/missions/mission_model.h"

#include <ranges>

#include "data/rewards/reward_extension.h"

namespace Korvane {
namespace {

// To be claimed, under way, claimed.
int OrderOf(MissionStateType state) {
  return state == MissionStateType::Complete ? 0 : state == MissionStateType::Progress ? 1 : 2;
}

// Missions with the same key stay in their order.
template <class Key>
std::vector<MissionUseCase::ModelPtr> SortedBy(Key key, const std::vector<MissionUseCase::ModelPtr>& models) {
  // Pairs compare by their first number, then by the second. A plain map would drop missions with
  // equal keys, such as event missions of one state and target.
  std::multimap<std::pair<int, int>, MissionUseCase::ModelPtr> sorted;
  for (auto& model : models) sorted.emplace(key(*model), model);
  auto values = std::views::values(sorted);
  return {values.begin(), values.end()};
}

}  // namespace

std::vector<Reward> MissionModel::RewardItems() const {
  return Data ? RewardMasterExtension::ToRewardBases(Data->RewardGroupKey) : std::vector<Reward>();
}

std::string MissionModel::Progress() const {
  auto& condition = Data->ConditionMaster;
  if (condition && condition->ConditionGroupType == "Battle" &&
      condition->ConditionType == "TargetWorldClear")
    return State == MissionStateType::Progress ? "0/1" : "1/1";
  int target = Data->GetTargetValue();
  // The count is capped at the target, so 7 of 5 shows as "5/5".
  return fmt::format("{}/{}", std::min(Count, target), target);
}

MissionUseCase::ModelPtr MissionUseCase::GetModel(int missionId) const {
  // The base class must be named here, since the plain name would call this method again without
  // end.
  auto model = UseCase::GetModel(missionId);
  if (!model) LogError("mission id not found  : {}", missionId);
  return model;
}

std::vector<MissionUseCase::ModelPtr> MissionUseCase::ModelsOfType(MissionType type) const {
  std::vector<ModelPtr> models;
  for (auto& entity : _repository->GetAll()) {
    if (entity->MissionType == type) models.push_back(ModelOf(entity));
  }
  return models;
}

std::vector<MissionUseCase::ModelPtr> MissionUseCase::GetAllWithMissionType(MissionType type) const {
  auto key = [type](const MissionModel& mission) {
    switch (type) {
      case MissionType::Guide:
        // Guide missions have just two groups: those to be claimed, then all others by id, whether
        // under way or claimed.
        return std::pair(mission.IsGetReward() ? 0 : 1, mission.MissionId);
      case MissionType::Event:
        return std::pair(OrderOf(mission.State), mission.GetTargetId());
      default:
        return std::pair(OrderOf(mission.State), mission.MissionId);
    }
  };
  return SortedBy(key, ModelsOfType(type));
}

std::vector<MissionUseCase::ModelPtr> MissionUseCase::GetAllWithMissionType(MissionType type,
                                                                            int targetId) const {
  auto models = ModelsOfType(type);
  // A mission without data has the target -1, so it drops out unless -1 is asked for.
  std::erase_if(models, [&](auto& model) { return model->GetTargetId() != targetId; });
  auto key = [](const MissionModel& mission) { return std::pair(OrderOf(mission.State), mission.MissionId); };
  return SortedBy(key, models);
}

std::vector<int> MissionUseCase::IdsOf(MissionType type, int toggleIndex, MissionStateType state) const {
  std::vector<int> ids;
  for (auto& model : ModelsOfType(type)) {
    if (model->State == state && (toggleIndex < 0 || model->GetTargetId() == toggleIndex))
      ids.push_back(model->MissionId);
  }
  return ids;
}

}  // namespace Korvane
