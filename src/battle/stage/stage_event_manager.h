#pragma once

#include "data/run/data_relic_prob_main.h"
#include "engine/core/stream.h"
#include "engine/core/task.h"
#include "master/battle_masters.h"

namespace Korvane {

class StageInitializerBase;
struct SelectSkillBoardPacket;

// Something that happens in a room beside or in place of a fight.
class StageEventBase : public std::enable_shared_from_this<StageEventBase> {
 public:
  virtual ~StageEventBase();

  virtual E_StageEventType EventType() const = 0;
  // All of it, from its offer to its end.
  virtual Task<> ExecuteAsync(glm::vec3 position) = 0;

  Subject<> OnEventAccept, OnEventReject;

  // What is said there: one of the group's lines by chance, or null.
  static Row<StageEventScriptMaster> GetScriptMaster(std::string_view key);

 protected:
  // The server's offer; unknown skills are left out.
  static Relics OfferOf(const SelectSkillBoardPacket& board);
};

// The events of a room.
class StageEventManager {
 public:
  // Null for an unknown event.
  static Shared<StageEventBase> GetEvent(const SpecialRoomConfigMaster& master, int randomSeed);
  static Shared<StageEventBase> GetEvent(Row<DeathCallMaster> master, int randomSeed);
  // Tells how the player answers it.
  void EventStart(StageEventBase& stageEvent);

  Subject<E_StageEventType> OnEventAccept, OnEventReject;
  // Of a fight that an event has begun, or null.
  Shared<StageInitializerBase> EventBattleStageInitiailizer;

 private:
  Subscriptions _events;
};

}  // namespace Korvane
