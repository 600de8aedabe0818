#pragma once

#include "data/enums/common_enums.h"
#include "data/enums/game_enums.h"
#include "data/enums/server_enums.h"
#include "master/mission_masters.h"

namespace Korvane {

// What the tables say of a mission; how far it has come is the server's to say. Missions come from four
// tables. One that its table lacks has only its id: no name, no goal, no reward and nowhere to go.
class DataMission {
 public:
  // Null for a type without missions.
  static Shared<DataMission> Create(MissionType type, int missionId);

  std::string Name() const;
  // How often something has to be done.
  int GetTargetValue() const;
  // The list it stands in: 0 daily, 1 weekly, 2 achievements, 3 the starter guide; that of an event is its
  // own.
  int GetTargetId() const;

  // Its button leads to a scene or, where that is Invalid, to a popup.
  bool UseMoveButton() const { return !_moveToTarget.empty(); }
  E_Scene MoveToTarget() const;
  std::string PopupToTarget() const;  // empty for none

  int MissionId = 0;
  Korvane::MissionType MissionType{};
  E_MissionRepeatType RepeatType{};
  Row<MissionCompleteConditionMaster> ConditionMaster;  // null for none
  int RewardGroupKey = 0;
  int Order = 0;           // in the guide
  int MissionGroupID = 0;  // of an event's mission

 private:
  template <class T>
  void Read(const char* kind);

  NullableString _nameKey;
  NullableString _moveToTarget;
  int _index = 0;
};

}  // namespace Korvane
