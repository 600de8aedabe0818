/*
 * Describes the battle rooms of several kinds of play, and the extra waves they can call in. A
 * room record holds its own setup, from timing and drops to the stage and the monster slots, and
 * points through ExtraWaveKey to the wave rows with that Key. The records repeat many columns but
 * declare them separately, and their names, order and presence differ, so a change to one kind of
 * room doesn't reach the others. The tables have int keys, so the first field is the key and not
 * RoomId.
 */
#pragma once

#include "framework/data/assets/master_base.h"

namespace Korvane {

// Room of a main-floor world or a battle-experience world.
struct GloomriftRoomMaster : MasterBase<int, GloomriftRoomMaster> {
  // RoomId is an ordinary column beside the key Id. Timeout is in whole seconds, while
  // MinimumClearTimeSecond can hold fractions. Chances are in ‰: a HealItemDropProb of 250 is one
  // in four.
  FIELDS((int, Id), (int, RoomId), (NullableString, RoomType), (int, SoulMin), (int, SoulMax),
         (float, MinimumClearTimeSecond), (int, Timeout /*s*/), (NullableString, ClearCondition),
         (int, TargetCount), (NullableString, MessageGroupkey), (float, CameraSize),
         (int, HealItemDropProb /*‰*/), (int, HealItemDropCount), (NullableString, ReinforceId),
         (int, ReinforceProb /*‰*/), (int, ReinforceLimitCount), (NullableString, ReinforceTargets),
         (NullableString, StagePrefab), (NullableString, ExtraWaveKey), (NullableString, Monster1),
         (NullableString, Monster2), (NullableString, Monster3), (NullableString, Monster4),
         (NullableString, Monster5), (NullableString, Monster6), (NullableString, Monster7),
         (NullableString, Monster8), (NullableString, Monster9), (NullableString, Monster10),
         (NullableString, Monster11), (NullableString, Monster12))
};

// Room of an Zedizev dungeon.
struct ZedizevRoomMaster : MasterBase<int, ZedizevRoomMaster> {
  // The columns of GloomriftRoomMaster in the same order, with InfoMissionDes added at the end.
  // Nothing ties the two lists together, so a column wanted in both has to be added twice.
  FIELDS((int, Id), (int, RoomId), (NullableString, RoomType), (int, SoulMin), (int, SoulMax),
         (float, MinimumClearTimeSecond), (int, Timeout /*s*/), (NullableString, ClearCondition),
         (int, TargetCount), (NullableString, MessageGroupkey), (float, CameraSize),
         (int, HealItemDropProb /*‰*/), (int, HealItemDropCount), (NullableString, ReinforceId),
         (int, ReinforceProb /*‰*/), (int, ReinforceLimitCount), (NullableString, ReinforceTargets),
         (NullableString, StagePrefab), (NullableString, ExtraWaveKey), (NullableString, Monster1),
         (NullableString, Monster2), (NullableString, Monster3), (NullableString, Monster4),
         (NullableString, Monster5), (NullableString, Monster6), (NullableString, Monster7),
         (NullableString, Monster8), (NullableString, Monster9), (NullableString, Monster10),
         (NullableString, Monster11), (NullableString, Monster12), (NullableString, InfoMissionDes))
};

// Room of a material-dungeon world.
struct StorehouseRoomMaster : MasterBase<int, StorehouseRoomMaster> {
  // Has a single Soul where the main-floor room has SoulMin and SoulMax, so code that handles both
  // kinds can't read the amount in the same way. InfoMissionDes stands in the middle of the list,
  // not at its end as in ZedizevRoomMaster.
  FIELDS((int, Id), (int, RoomId), (NullableString, RoomType), (int, Soul), (int, Timeout /*s*/),
         (NullableString, ClearCondition), (NullableString, InfoMissionDes), (int, TargetCount),
         (NullableString, MessageGroupkey), (float, MinimumClearTimeSecond), (float, CameraSize),
         (int, HealItemDropProb /*‰*/), (int, HealItemDropCount), (NullableString, ReinforceId),
         (int, ReinforceProb /*‰*/), (int, ReinforceLimitCount), (NullableString, ReinforceTargets),
         (NullableString, StagePrefab), (NullableString, ExtraWaveKey), (NullableString, Monster1),
         (NullableString, Monster2), (NullableString, Monster3), (NullableString, Monster4),
         (NullableString, Monster5), (NullableString, Monster6), (NullableString, Monster7),
         (NullableString, Monster8), (NullableString, Monster9), (NullableString, Monster10),
         (NullableString, Monster11), (NullableString, Monster12))
};

// Room of a tower world.
struct DurirudeRoomMaster : MasterBase<int, DurirudeRoomMaster> {
  // A tower room has point columns in place of souls, and no Timeout, ClearCondition or
  // TargetCount. GainMinPoint and GainMaxPoint are each followed by a time in seconds. The skill
  // group of its relic selection is kept apart, in SelectSkillRoomClearMaster.
  FIELDS((int, Id), (int, RoomId), (NullableString, RoomType), (int, GainMinPoint), (int, MinPointTime /*s*/),
         (int, GainMaxPoint), (int, MaxPointTime /*s*/), (float, MinimumClearTimeSecond),
         (NullableString, MessageGroupkey), (float, CameraSize), (int, HealItemDropProb /*‰*/),
         (int, HealItemDropCount), (NullableString, ReinforceId), (int, ReinforceProb /*‰*/),
         (int, ReinforceLimitCount), (NullableString, ReinforceTargets), (NullableString, StagePrefab),
         (NullableString, ExtraWaveKey), (NullableString, Monster1), (NullableString, Monster2),
         (NullableString, Monster3), (NullableString, Monster4), (NullableString, Monster5),
         (NullableString, Monster6), (NullableString, Monster7), (NullableString, Monster8),
         (NullableString, Monster9), (NullableString, Monster10), (NullableString, Monster11),
         (NullableString, Monster12))
};

// Room of a tutorial battle.
struct TutorialRoomMaster : MasterBase<int, TutorialRoomMaster> {
  // The only room kind here with event scripts, one for before the battle and one for after it;
  // either may be null. It has no Timeout, and MessageGroupkey comes last, behind the monsters.
  FIELDS((int, Id), (int, RoomId), (NullableString, RoomType), (int, SoulMin), (int, SoulMax),
         (float, MinimumClearTimeSecond), (NullableString, ClearCondition), (int, TargetCount),
         (float, CameraSize), (int, HealItemDropProb /*‰*/), (int, HealItemDropCount),
         (NullableString, ReinforceId), (int, ReinforceProb /*‰*/), (int, ReinforceLimitCount),
         (NullableString, ReinforceTargets), (NullableString, EventScriptBeforeBattle),
         (NullableString, EventScriptAfterBattle), (NullableString, StagePrefab),
         (NullableString, ExtraWaveKey), (NullableString, Monster1), (NullableString, Monster2),
         (NullableString, Monster3), (NullableString, Monster4), (NullableString, Monster5),
         (NullableString, Monster6), (NullableString, Monster7), (NullableString, Monster8),
         (NullableString, Monster9), (NullableString, Monster10), (NullableString, Monster11),
         (NullableString, Monster12), (NullableString, MessageGroupkey))
};

// Step of an invasion room; the rows carrying one RoomID are the room's steps in file order.
struct InvasionRoomMaster : MasterBase<int, InvasionRoomMaster> {
  // One room can span several rows, so RoomID repeats and is not the key. As the steps follow file
  // order, sorting the rows differently changes the room even if Step stays the same; MasterWriter
  // keeps the order in which rows were added. There are twenty monster slots instead of twelve,
  // and no reinforce columns.
  FIELDS((int, Id), (int, RoomID), (int, World), (int, Step), (NullableString, StepType),
         (NullableString, RoomType), (int, SkillGroupID), (int, Soul), (int, Timeout /*s*/),
         (NullableString, ClearCondition), (int, TargetCount), (float, MinimumClearTimeSecond),
         (float, CameraSize), (int, HealItemDropProb /*‰*/), (int, HealItemDropCount),
         (NullableString, StagePrefab), (NullableString, ExtraWaveKey), (NullableString, Monster1),
         (NullableString, Monster2), (NullableString, Monster3), (NullableString, Monster4),
         (NullableString, Monster5), (NullableString, Monster6), (NullableString, Monster7),
         (NullableString, Monster8), (NullableString, Monster9), (NullableString, Monster10),
         (NullableString, Monster11), (NullableString, Monster12), (NullableString, Monster13),
         (NullableString, Monster14), (NullableString, Monster15), (NullableString, Monster16),
         (NullableString, Monster17), (NullableString, Monster18), (NullableString, Monster19),
         (NullableString, Monster20), (NullableString, InfoMissionDes))
};

// Extra wave; the rows sharing a Key are the extra waves of every room whose ExtraWaveKey equals it, in file
// order.
struct BattleExtraWaveMaster : MasterBase<int, BattleExtraWaveMaster> {
  // Although a field is named Key, the table has int keys, so id is its key and many rows can
  // share one Key. Two rows with ids 7 and 8 and the same Key are two waves for each room that
  // names it, taken in file order and not by Index. A ReinforceProb of 50 is 5%.
  FIELDS((int, id), (NullableString, Key), (int, Index), (NullableString, ConditionType),
         (int, ConditionValue), (int, RepeatCount), (int, LimitSpawn), (int, RandomOrder),
         (NullableString, ReinforceId), (int, ReinforceProb /*‰*/), (int, ReinforceLimitCount),
         (NullableString, ReinforceTargets), (NullableString, Monster1), (NullableString, Monster2),
         (NullableString, Monster3), (NullableString, Monster4), (NullableString, Monster5),
         (NullableString, Monster6), (NullableString, Monster7), (NullableString, Monster8),
         (NullableString, Monster9), (NullableString, Monster10), (NullableString, Monster11),
         (NullableString, Monster12), (NullableString, Monster13), (NullableString, Monster14),
         (NullableString, Monster15), (NullableString, Monster16), (NullableString, Monster17),
         (NullableString, Monster18), (NullableString, Monster19), (NullableString, Monster20))
};

}  // namespace Korvane
