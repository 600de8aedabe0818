/*
 * Creates the events of a room and passes on how the player answers them. The two GetEvent
 * overloads choose the class, one by the room's special type and one for a death call; EventStart
 * then ties the event's own subjects to those of the manager, adding the event's type. EventStart
 * has to come before the event publishes its answer.
 */
#include "battle/stage/stage_event_manager.h"

#include "battle/stage/stage_event_death_call.h"
#include "battle/stage/stage_event_pomeranian.h"
#include "battle/stage/stage_initializer_base.h"
#include "data/packets/battle_packets.h"
#include "engine/core/random.h"

namespace Korvane {

StageEventBase::~StageEventBase() = default;

Row<StageEventScriptMaster> StageEventBase::GetScriptMaster(std::string_view key) {
  auto lines = StageEventScriptMaster::Where<&StageEventScriptMaster::GroupKey>(key);
  // The upper bound is exclusive: three lines give an index from 0 to 2.
  if (!lines.empty()) return lines[static_cast<size_t>(Random::Range(0, static_cast<int>(lines.size())))];
  LogError("StageEventScriptMaster not found : {}", key);
  return nullptr;
}

Relics StageEventBase::OfferOf(const SelectSkillBoardPacket& board) {
  Relics offer;
  for (int id : board.SelectableSkillIds) {
    if (auto row = HeroSkillMaster::First<&HeroSkillMaster::id>(id))
      offer.push_back(std::make_shared<DataHeroSkill>(row));
    else
      LogError("unknown skill on offer : {}", id);
  }
  return offer;
}

Shared<StageEventBase> StageEventManager::GetEvent(const SpecialRoomConfigMaster& master, int randomSeed) {
  // Only Pome leads to an event here. The created object calls itself Relic, so that is the type
  // EventStart publishes for it.
  if (TryParseEnum<E_StageEventType>(master.SpecialType) != E_StageEventType::Pome) return nullptr;
  if (master.EventId < 1) {
    LogError("StageEventRelic Key is null");
    return nullptr;
  }
  return std::make_shared<StageEventPomeranian>(master.EventId, randomSeed);
}

Shared<StageEventBase> StageEventManager::GetEvent(Row<DeathCallMaster> master, int randomSeed) {
  return std::make_shared<StageEventDeathCall>(std::move(master), randomSeed);
}

void StageEventManager::EventStart(StageEventBase& stageEvent) {
  auto type = stageEvent.EventType();
  // First lets each answer through once, and the type is copied so that the handler needn't hold
  // the event.
  stageEvent.OnEventAccept.AsStream()
      .First()
      .Subscribe([this, type] { OnEventAccept.Publish(type); })
      .AddTo(_events);
  stageEvent.OnEventReject.AsStream()
      .First()
      .Subscribe([this, type] { OnEventReject.Publish(type); })
      .AddTo(_events);
}

}  // namespace Korvane
