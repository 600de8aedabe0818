/*
 * Brings missions from four tables into one shape, so that callers need not know the table. Create
 * sets type and id first, because Read looks up the row by the id and consults the type. Read then
 * copies the shared columns, and the optional ones where a table has them.
 */
#include "data/missions/data_mission.h"

#include "engine/core/text.h"
#include "framework/upward.h"
#include "master/event_masters.h"

namespace Korvane {

// Null only for an unlisted type. With an id that has no row the mission still comes back, after
// an error, without its table data.
Shared<DataMission> DataMission::Create(Korvane::MissionType type, int missionId) {
  auto mission = std::make_shared<DataMission>();
  mission->MissionType = type;
  mission->MissionId = missionId;
  switch (type) {
    case Korvane::MissionType::Mission:
      mission->Read<MissionMaster>("mission");
      break;
    case Korvane::MissionType::Achievement:
      mission->Read<AchievementMaster>("achieve");
      break;
    case Korvane::MissionType::Event:
      mission->Read<EventMissionMaster>("mission");
      break;
    case Korvane::MissionType::Guide:
      mission->Read<GuideMissionMaster>("guide");
      break;
    default:
      return nullptr;
  }
  return mission;
}

template <class T>
void DataMission::Read(const char* kind) {
  auto row = T::GetOrDefault(MissionId);
  if (!row) return LogError("{} id not found : {}", kind, MissionId);
  ConditionMaster = MissionCompleteConditionMaster::GetOrDefault(row->MissionCompleteConditionId);
  RewardGroupKey = row->RewardGroupKey;
  _nameKey = row->NameKey;
  _moveToTarget = row->MoveToTarget;
  // Decided at compile time by whether the row has this column.
  if constexpr (requires { row->RepeatType; }) {
    if (!ReadEnum(row->RepeatType, RepeatType))
      LogError("DataMission MissionMaster ClearType parse error : {}", row->RepeatType);
    // An achievement may stay at None; a mission of another type becomes daily.
    if (RepeatType == E_MissionRepeatType::None && MissionType != Korvane::MissionType::Achievement)
      RepeatType = E_MissionRepeatType::Daily;
  }
  if constexpr (std::is_same_v<T, GuideMissionMaster>) Order = row->Order;
  if constexpr (requires { row->MissionGroupID; }) {
    MissionGroupID = row->MissionGroupID;
    _index = row->Index;
  }
}

std::string DataMission::Name() const { return LocalizeText(_nameKey); }

int DataMission::GetTargetValue() const {
  return ConditionMaster ? FromJsonToInt(ConditionMaster->ConditionTypeValue, "CompleteValue") : 0;
}

int DataMission::GetTargetId() const {
  switch (MissionType) {
    case Korvane::MissionType::Achievement:
      return 2;
    case Korvane::MissionType::Guide:
      return 3;
    case Korvane::MissionType::Event:
      return _index;
    default:
      // Uses the number of the game's E_MissionRepeatType, so reordering that enum changes the
      // result.
      return static_cast<int>(RepeatType) - 1;
  }
}

// The same text can name a scene or a popup: one that is no scene gives Invalid here, and
// PopupToTarget returns it only if it contains "Popup".
E_Scene DataMission::MoveToTarget() const {
  return TryParseEnum<E_Scene>(_moveToTarget).value_or(E_Scene::Invalid);
}

std::string DataMission::PopupToTarget() const {
  return _moveToTarget.find("Popup") == std::string::npos ? "" : _moveToTarget;
}

}  // namespace Korvane
