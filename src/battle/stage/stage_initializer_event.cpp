/*
 * Plays a stage event in place of a fight: creation looks the event up, starts it and leaves it
 * running, and the gates open once it has ended. A room without a usable event goes straight to
 * Finish, so it doesn't stay shut.
 */
#include "battle/stage/stage_initializer_event.h"

#include "battle/stage/stage_background_manager.h"
#include "battle/stage/stage_event_manager.h"
#include "battle/stage/stage_manager.h"
#include "data/run/data_stage_room_event.h"

namespace Korvane {

Task<> StageInitializerEvent::CreateAsync(Penalties) {
  if (_dataRoom->IsComplete) co_return;
  auto* room = dynamic_cast<DataStageRoomEvent*>(_dataRoom.get());
  auto manager = _manager.lock();
  Shared<StageEventBase> stageEvent;
  if (!room || !room->EventMaster)
    LogError("[{}] event master null => {}", _dataRoom->StagePrefab(), _dataRoom->RoomId());
  else if (stageEvent = manager->EventManager->GetEvent(*room->EventMaster, room->RandomSeed()); !stageEvent)
    LogError("invalid. ");
  if (!stageEvent) {
    Finish();
    co_return;
  }
  manager->EventManager->EventStart(*stageEvent);
  Run(stageEvent).Forget();
}

Task<> StageInitializerEvent::Run(Shared<StageEventBase> stageEvent) {
  auto position = _manager.lock()->BackgroundManager->GetEventPosition();
  co_await Tolerate(stageEvent->ExecuteAsync(position), "stage event");
  // Tolerate only reports a failure, so the gates open after a failed event too.
  if (!IsLeft()) Finish();
}

void StageInitializerEvent::Finish() {
  _manager.lock()->BackgroundManager->GateOpen();
  CompleteRoom();
}

}  // namespace Korvane
