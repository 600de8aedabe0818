#pragma once

#include "data/run/data_stage_room_battle.h"

namespace Korvane {

// A room of the guided first battle.
class DataStageRoomTutorial final : public DataStageRoomBase {
 public:
  explicit DataStageRoomTutorial(std::shared_ptr<DataStageRoomBattle> battle)
      : DataStageRoomBase(battle->StageMaster), DataBattle(std::move(battle)) {}

  // Stories before and after the battle; empty for none.
  std::string EventScriptBefore() const { return Tutorial() ? Tutorial()->EventScriptBefore : ""; }
  std::string EventScriptAfter() const { return Tutorial() ? Tutorial()->EventScriptAfter : ""; }

  std::shared_ptr<DataStageRoomBattle> DataBattle;

 private:
  const RoomMasterTutorial* Tutorial() const { return dynamic_cast<const RoomMasterTutorial*>(Master.get()); }
};

}  // namespace Korvane
