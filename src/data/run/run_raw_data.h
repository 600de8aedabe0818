#pragma once

#include "data/enums/common_enums.h"
#include "data/enums/game_enums.h"
#include "engine/reflect/type.h"

// The run as a suspended battle stores it.
namespace Korvane {

class DataEquip;

// One thing that an enemy dropped.
struct DropInfo {
  FIELDS((int, WaveIndex), (int, EnemyIndex), (E_ItemType, ItemType), (int, ItemId),
         (int, ItemValue))  // the amount, or a piece's level

  bool IsDrop(int wave, int enemyIndex) const { return WaveIndex == wave && EnemyIndex == enemyIndex; }
  // Null, with an error, for anything but equipment.
  Shared<DataEquip> GetDataEquip() const;
};

struct DataStagePenaltyRawData {
  FIELDS((int, MasterId), (int, Value),                                      // its strength
         (bool, CheckPenaltyEndByRoomClear), (int, RemainCountByRoomClear),  // if so, after how many
         (E_StageEventType, PenaltyCountEventType), (int, TargetHeroId), (int, CustomValue))
};

// Relics that the player is taking from one of the server's boards, and what he takes upon himself for them.
struct RelicPick {
  FIELDS((int, BoardKey), (std::vector<int>, SkillIds), (std::vector<DataStagePenaltyRawData>, Penalties))
};

struct DataStageBonusRawData {
  FIELDS((int, MasterId), (int, Value), (bool, CheckBonusEndByRoomClear), (int, RemainCountByRoomClear),
         (E_StageEventType, BonusCountEventType), (int, TargetHeroId), (int, CustomValue))
};

struct DataStageMapRawData {
  FIELDS((int, StageMasterKey), (int, WorldId), (int, CurrentRoomNodeId),
         (std::vector<std::string>, RoomDatas), (std::string, RelicPriceTableKey), (int, BaseLevel),
         (int, RandomSeed), (bool, CanPenaltyBuy))
};

struct DataWorldRawData {
  FIELDS((int, WorldIndex), (std::vector<DropInfo>, DropInfos), (std::vector<DataStageMapRawData>, MapDatas),
         (std::vector<DataStagePenaltyRawData>, Penalties), (std::vector<DataStageBonusRawData>, Bonuses),
         (int, CurrentMapIndex), (int, EventRecoveryRate), (int, EventRecoveryRemainCount))
};

}  // namespace Korvane
