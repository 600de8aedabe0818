#pragma once

#include "battle/stage/applied_handlers.h"
#include "data/run/data_world.h"
#include "framework/framework.h"

namespace Korvane {

class PlayerManager;
class StagePenaltyApplyHandler;

// The penalties of the run, laid on the heroes anew in each room.
class StagePenaltyManager {
 public:
  explicit StagePenaltyManager(std::shared_ptr<PlayerManager> player);
  ~StagePenaltyManager();

  // Those that the run has already.
  void Initialize(const DataWorld::Penalties& penalties);
  // A new one, which the run keeps.
  void Apply(Shared<DataStagePenalty> penalty);
  void Release(const Shared<DataStagePenalty>& penalty);
  // The first with that key.
  void ReleaseByName(std::string_view penaltyName);
  // The share of a room's soul that they leave.
  float SoulRate() const;

  std::shared_ptr<PlayerManager> Player;

 private:
  void ApplyOnly(Shared<DataStagePenalty> penalty);

  AppliedHandlers<StagePenaltyApplyHandler, DataStagePenalty> _penalties;
};

}  // namespace Korvane
