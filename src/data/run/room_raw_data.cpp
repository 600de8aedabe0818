/*
 * Turns stage rooms into JSON snapshots and restores them. Each CreateRawData fills the raw struct
 * of its room kind, passes it to Note and serialises it; the matching Load parses the same struct,
 * calls Recall, then finds master rows by the saved ids and rebuilds what wasn't stored, such as a
 * battle's waves. Both halves must agree on what each field holds.
 */
#include "data/run/room_raw_data.h"

#include "data/run/data_stage_room_event.h"
#include "data/run/data_stage_room_invasion.h"
#include "data/run/data_stage_room_tutorial.h"
#include "engine/reflect/json.h"

namespace Korvane {
namespace {

// Throws instead of returning an empty row, so a Load can go on to use the stage without a check.
Row<StageMaster> SavedStage(int id) {
  if (auto row = StageMaster::Get(id)) return row;
  throw FormatError(fmt::format("a room's snapshot names the missing stage {}", id));
}

}  // namespace

std::string DataStageRoomEvent::CreateRawData() const {
  // A room without an event is saved with the id 0.
  DataStageRoomEventRawData raw{.EventMasterId = EventMaster ? EventMaster->Id : 0};
  Note(raw);
  return ToJson(raw);
}

void DataStageRoomEvent::Load(std::string_view json, int) {
  auto saved = FromJson<DataStageRoomEventRawData>(json);
  Recall(saved);
  EventMaster = SpecialRoomConfigMaster::GetOrDefault(saved.EventMasterId);
}

std::string DataStageRoomRelic::CreateRawData() const {
  DataStageRoomRelicRawData raw{.RelicMasterId = SkillGroupId};
  Note(raw);
  return ToJson(raw);
}

void DataStageRoomRelic::Load(std::string_view json, int) {
  auto saved = FromJson<DataStageRoomRelicRawData>(json);
  Recall(saved);
  SkillGroupId = saved.RelicMasterId;
}

std::string DataStageRoomBattle::CreateRawData() const {
  DataStageRoomBattleRawData raw{.MasterId = StageMaster->Id, .Level = MonsterLevel, .Soul = Soul()};
  Note(raw);
  return ToJson(raw);
}

void DataStageRoomBattle::Load(std::string_view json, int deathcallId) {
  auto saved = FromJson<DataStageRoomBattleRawData>(json);
  Recall(saved);
  StageMaster = SavedStage(saved.MasterId);
  MonsterLevel = saved.Level;
  _soul = saved.Soul;
  // The death call comes from the caller, not from the snapshot; a negative id such as -1 is
  // looked up as 0.
  DeathcallEventMaster = DeathCallMaster::Get(std::max(deathcallId, 0));
  ClearConditionType = Master->ClearConditionType;
  TargetConditionCount = Master->TargetCount;
  // The objective count isn't saved, so it restarts, and the waves are built anew, which needs the
  // stage and level set above.
  ObjectiveCount = 0;
  Waves = RoomMasterExtension::GetWaveEntities(*Master, MonsterLevel);
}

std::string DataStageRoomTutorial::CreateRawData() const {
  DataStageRoomTutorialRawData raw{.EventBehaviourName = EventBehaviourName,
                                   .BattleMasterId = DataBattle->StageMaster->Id,
                                   .BattleMonsterLevel = DataBattle->MonsterLevel};
  Note(raw);
  return ToJson(raw);
}

void DataStageRoomTutorial::Load(std::string_view json, int) {
  auto saved = FromJson<DataStageRoomTutorialRawData>(json);
  Recall(saved);
  DataBattle = std::make_shared<DataStageRoomBattle>(SavedStage(saved.BattleMasterId));
  DataBattle->SetBaseLevel(saved.BattleMonsterLevel);
  EventBehaviourName = saved.EventBehaviourName;
}

std::string DataStageRoomInvasion::CreateRawData() const {
  DataStageRoomInvasionRawData raw{.MasterId = StageMaster->Id, .Level = MonsterLevel};
  Note(raw);
  return ToJson(raw);
}

void DataStageRoomInvasion::Load(std::string_view json, int) {
  auto saved = FromJson<DataStageRoomInvasionRawData>(json);
  Recall(saved);
  StageMaster = SavedStage(saved.MasterId);
  MonsterLevel = saved.Level;
  // Comes last, once the saved stage and level are in place.
  MakeSteps();
}

}  // namespace Korvane
