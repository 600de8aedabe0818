#pragma once

#include "data/enums/game_enums.h"
#include "master/room_masters.h"

namespace Korvane {

using MonsterKeys = std::array<std::string, 20>;

// The monsters of a room's or a wave's row by their place; most tables have only the first twelve.
template <class T>
MonsterKeys MonstersOf(const T& row) {
  MonsterKeys monsters{row.Monster1, row.Monster2, row.Monster3, row.Monster4,  row.Monster5,  row.Monster6,
                       row.Monster7, row.Monster8, row.Monster9, row.Monster10, row.Monster11, row.Monster12};
  if constexpr (requires { row.Monster20; }) {
    monsters[12] = row.Monster13;
    monsters[13] = row.Monster14;
    monsters[14] = row.Monster15;
    monsters[15] = row.Monster16;
    monsters[16] = row.Monster17;
    monsters[17] = row.Monster18;
    monsters[18] = row.Monster19;
    monsters[19] = row.Monster20;
  }
  return monsters;
}

// What a room is made of, the same for every mode; each mode has a table of its own. Columns that a mode's
// table lacks are 0 or empty.
struct RoomMasterBase {
  virtual ~RoomMasterBase() = default;

  int Id = 0;
  int RoomId = 0;
  E_RoomType RoomType{};
  float CameraSize = 0;
  int HealItemDropProb = 0;  // ‰
  int HealItemDropCount = 0;
  std::string ReinforceId;
  int ReinforceProb = 0;  // ‰
  int ReinforceLimitCount = 0;
  std::string ReinforceTargets;
  std::string StagePrefab;
  std::string ExtraWaveKey;
  MonsterKeys Monsters;
  int Timeout = 0;  // s
  E_BattleClearConditionType ClearConditionType{};
  int TargetCount = 0;
  int SoulMin = 0;
  int SoulMax = 0;  // exclusive
  std::string MessageGroupKey;
};

// Text that decides how a room works: an unknown one throws FormatError, and the room isn't built.
template <DescribedEnum E>
E RequireEnum(std::string_view text) {
  if (auto value = TryParseEnum<E>(text)) return *value;
  throw FormatError(fmt::format("{} has no member \"{}\"", EnumInfoOf<E>().Name(), text));
}

template <class T>
struct RoomMasterOf : RoomMasterBase {
  explicit RoomMasterOf(Row<T> master);

  Row<T> Master;
};

using RoomMasterGloomrift = RoomMasterOf<GloomriftRoomMaster>;
using RoomMasterDurirude = RoomMasterOf<DurirudeRoomMaster>;
using RoomMasterStorehouse = RoomMasterOf<StorehouseRoomMaster>;
using RoomMasterZedizev = RoomMasterOf<ZedizevRoomMaster>;

struct RoomMasterInvasion : RoomMasterOf<InvasionRoomMaster> {
  explicit RoomMasterInvasion(Row<InvasionRoomMaster> master);

  int Step;
  E_StepType StepType;
  int SkillGroupId;
  int Soul;
};

struct RoomMasterTutorial : RoomMasterOf<TutorialRoomMaster> {
  explicit RoomMasterTutorial(Row<TutorialRoomMaster> master);

  // Stories before and after the battle.
  std::string EventScriptBefore;
  std::string EventScriptAfter;
};

template <class T>
RoomMasterOf<T>::RoomMasterOf(Row<T> master) : Master(std::move(master)) {
  const T& row = *Master;
  Id = row.Id;
  if constexpr (requires { row.RoomID; })
    RoomId = row.RoomID;
  else
    RoomId = row.RoomId;
  RoomType = RequireEnum<E_RoomType>(row.RoomType);
  CameraSize = row.CameraSize;
  HealItemDropProb = row.HealItemDropProb;
  HealItemDropCount = row.HealItemDropCount;
  StagePrefab = row.StagePrefab;
  ExtraWaveKey = row.ExtraWaveKey;
  Monsters = MonstersOf(row);
  if constexpr (requires { row.ReinforceId; }) {
    ReinforceId = row.ReinforceId;
    ReinforceProb = row.ReinforceProb;
    ReinforceLimitCount = row.ReinforceLimitCount;
    ReinforceTargets = row.ReinforceTargets;
  }
  if constexpr (requires { row.Timeout; }) Timeout = row.Timeout;
  if constexpr (requires { row.ClearCondition; }) {
    ClearConditionType = RequireEnum<E_BattleClearConditionType>(row.ClearCondition);
    TargetCount = row.TargetCount;
  }
  // The rooms of a Zedizev dungeon pay no soul, whatever their columns say.
  if constexpr (requires { row.SoulMin; } && !std::is_same_v<T, ZedizevRoomMaster>) {
    SoulMin = row.SoulMin;
    SoulMax = row.SoulMax;
  }
  if constexpr (requires { row.MessageGroupkey; }) MessageGroupKey = row.MessageGroupkey;
}

inline RoomMasterInvasion::RoomMasterInvasion(Row<InvasionRoomMaster> master)
    : RoomMasterOf(std::move(master)),
      Step(Master->Step),
      StepType(RequireEnum<E_StepType>(Master->StepType)),
      SkillGroupId(Master->SkillGroupID),
      Soul(Master->Soul) {}

inline RoomMasterTutorial::RoomMasterTutorial(Row<TutorialRoomMaster> master)
    : RoomMasterOf(std::move(master)),
      EventScriptBefore(Master->EventScriptBeforeBattle),
      EventScriptAfter(Master->EventScriptAfterBattle) {}

}  // namespace Korvane
