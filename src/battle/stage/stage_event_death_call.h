#pragma once

#include "battle/stage/stage_event_manager.h"
#include "data/run/data_stage_event.h"

namespace Korvane {

// A voice after a fight that offers a relic, for a penalty over the next rooms.
class StageEventDeathCall final : public StageEventBase {
 public:
  StageEventDeathCall(Row<DeathCallMaster> master, int seed);

  E_StageEventType EventType() const override { return E_StageEventType::DeathCall; }
  // It has no place in the room: any but the zero position does nothing.
  Task<> ExecuteAsync(glm::vec3 position) override;

 private:
  struct Offer {
    Shared<DataHeroSkill> Skill;
    Shared<DataStagePenalty> Penalty;
    Row<StageEventScriptMaster> Script;
    int BoardKey = 0;
  };
  Offer MakeOffer();
  Offer ReadBoard() const;
  Task<> Accept(Offer offer);

  std::optional<DataStageEventDeathCall> _data;
  int _seed;
};

}  // namespace Korvane
