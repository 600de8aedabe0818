#pragma once

#include "battle/stage/stage_event_manager.h"
#include "data/run/data_stage_event.h"

namespace Korvane {

class GoPomeranian;
class IPopupRelicSelect;

// A dog runs about in the room. Who touches it may choose a relic.
class StageEventPomeranian final : public StageEventBase {
 public:
  StageEventPomeranian(int eventId, int seed);

  E_StageEventType EventType() const override { return E_StageEventType::Relic; }
  Task<> ExecuteAsync(glm::vec3 position) override;

 private:
  Relics MakeOffer(int& boardKey) const;
  Task<> Interact(Ptr<GoPomeranian> dog, Ptr<IPopupRelicSelect> popup, Task<> filled,
                  Row<StageEventScriptMaster> script, int boardKey);
  static Task<> Take(Shared<DataHeroSkill> skill, int boardKey);

  std::optional<DataStageEventPomeranian> _data;
};

}  // namespace Korvane
