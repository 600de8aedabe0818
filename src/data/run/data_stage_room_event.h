#pragma once

#include "data/run/data_stage_room_base.h"
#include "master/battle_masters.h"

namespace Korvane {

// A room with an event in place of a battle.
class DataStageRoomEvent final : public DataStageRoomBase {
 public:
  // The event may be missing.
  DataStageRoomEvent(Row<SpecialRoomConfigMaster> eventMaster, Row<Korvane::StageMaster> stageMaster)
      : DataStageRoomBase(std::move(stageMaster)), EventMaster(std::move(eventMaster)) {}

  std::string CreateRawData() const override;
  void Load(std::string_view json, int deathcallId) override;

  Row<SpecialRoomConfigMaster> EventMaster;
};

}  // namespace Korvane
