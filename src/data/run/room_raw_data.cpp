#include "data/run/room_raw_data.h"

#include "data/run/data_stage_room_event.h"
#include "data/run/data_stage_room_invasion.h"
#include "data/run/data_stage_room_tutorial.h"
#include "engine/reflect/json.h"

namespace Korvane {
namespace {

Row<StageMaster> SavedStage(int id) {
  if (auto row = StageMaster::Get(id)) return row;
  throw FormatError(fmt::format("a room's snapshot names the missing stage {}", id));
}

}  // namespace

std::string DataStageRoomEvent::CreateRawData() const {
  return ToJson(DataStageRoomEventRawData{.EventMasterId = EventMaster ? EventMaster->Id : 0});
}

void DataStageRoomEvent::Load(std::string_view json, int) {
  EventMaster = SpecialRoomConfigMaster::Get(FromJson<DataStageRoomEventRawData>(json).EventMasterId);
}

std::string DataStageRoomRelic::CreateRawData() const {
  return ToJson(DataStageRoomRelicRawData{.RelicMasterId = SkillGroupId});
}

void DataStageRoomRelic::Load(std::string_view json, int) {
  SkillGroupId = FromJson<DataStageRoomRelicRawData>(json).RelicMasterId;
}

std::string DataStageRoomBattle::CreateRawData() const {
  return ToJson(
      DataStageRoomBattleRawData{.MasterId = StageMaster->Id, .Level = MonsterLevel, .Soul = Soul()});
}

void DataStageRoomBattle::Load(std::string_view json, int deathcallId) {
  auto saved = FromJson<DataStageRoomBattleRawData>(json);
  StageMaster = SavedStage(saved.MasterId);
  MonsterLevel = saved.Level;
  _soul = saved.Soul;
  DeathcallEventMaster = DeathCallMaster::Get(std::max(deathcallId, 0));
  ClearConditionType = Master->ClearConditionType;
  TargetConditionCount = Master->TargetCount;
  ObjectiveCount = 0;
  Waves = RoomMasterExtension::GetWaveEntities(*Master, MonsterLevel);
}

std::string DataStageRoomTutorial::CreateRawData() const {
  return ToJson(DataStageRoomTutorialRawData{.EventBehaviourName = EventBehaviourName,
                                             .BattleMasterId = DataBattle->StageMaster->Id,
                                             .BattleMonsterLevel = DataBattle->MonsterLevel});
}

void DataStageRoomTutorial::Load(std::string_view json, int) {
  auto saved = FromJson<DataStageRoomTutorialRawData>(json);
  DataBattle = std::make_shared<DataStageRoomBattle>(SavedStage(saved.BattleMasterId));
  DataBattle->SetBaseLevel(saved.BattleMonsterLevel);
  EventBehaviourName = saved.EventBehaviourName;
}

std::string DataStageRoomInvasion::CreateRawData() const {
  return ToJson(DataStageRoomInvasionRawData{.MasterId = StageMaster->Id, .Level = MonsterLevel});
}

void DataStageRoomInvasion::Load(std::string_view json, int) {
  auto saved = FromJson<DataStageRoomInvasionRawData>(json);
  StageMaster = SavedStage(saved.MasterId);
  MonsterLevel = saved.Level;
  MakeSteps();
}

}  // namespace Korvane
