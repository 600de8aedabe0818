#pragma once

#include "data/run/data_stage_room_battle.h"
#include "data/run/data_stage_room_relic.h"

namespace Korvane {

// A room of the guided first battle.
class DataStageRoomTutorial final : public DataStageRoomBase {
 public:
  explicit DataStageRoomTutorial(Shared<DataStageRoomBattle> battle);

  // Stories before and after the battle; empty for none.
  std::string EventScriptBefore() const { return Tutorial() ? Tutorial()->EventScriptBefore : ""; }
  std::string EventScriptAfter() const { return Tutorial() ? Tutorial()->EventScriptAfter : ""; }

  std::string CreateRawData() const override;
  void Load(std::string_view json, int deathcallId) override;

  Shared<DataStageRoomBattle> DataBattle;
  Shared<Korvane::DataStageRoomRelic> DataStageRoomRelic;  // null where the room offers none
  std::string EventBehaviourName;
  int RelicId = 0;

 private:
  const RoomMasterTutorial* Tutorial() const { return dynamic_cast<const RoomMasterTutorial*>(Master.get()); }
};

}  // namespace Korvane
