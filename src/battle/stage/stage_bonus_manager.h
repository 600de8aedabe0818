#pragma once

#include "battle/stage/applied_handlers.h"
#include "data/run/data_world.h"
#include "framework/framework.h"

namespace Korvane {

class PlayerManager;
class StageBonusApplyHandler;

// The bonuses of the run, given to the heroes anew in each room.
class StageBonusManager {
 public:
  explicit StageBonusManager(std::shared_ptr<PlayerManager> player);
  ~StageBonusManager();

  // Those that the run has already.
  void Initialize(const DataWorld::Bonuses& bonuses);
  // A new one, which the run keeps.
  void Apply(Shared<DataStageBonus> bonus);
  // The run loses it too.
  void Release(const Shared<DataStageBonus>& bonus);

  std::shared_ptr<PlayerManager> Player;

 private:
  void ApplyOnly(Shared<DataStageBonus> bonus);

  AppliedHandlers<StageBonusApplyHandler, DataStageBonus> _bonuses;
};

}  // namespace Korvane
