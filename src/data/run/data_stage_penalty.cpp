/*
 * Creates penalties and bonuses, either with a strength rolled from the table row or with one that
 * is given or was saved, and counts down the rooms they last. What must outlive the object sits in
 * the raw data base, including the countdown, so GetRawData followed by the raw data constructor
 * restores it. The row and the parsed type are looked up again from MasterId.
 */
#include "data/run/data_stage_penalty.h"

#include "data/characters/data_character_hero.h"

namespace Korvane {
namespace {

template <class T>
int RollStrength(const T& row) {
  // The upper end of Range is exclusive, hence the + 1: bounds of 100 and 300 can give 300 as
  // well.
  return row.ParamMin == row.ParamMax ? row.ParamMin : Random::Range(row.ParamMin, row.ParamMax + 1);
}

}  // namespace

DataStagePenalty::DataStagePenalty(Row<StagePenaltyMaster> master) : Master(std::move(master)) {
  MasterId = Master->id;
  Value = RollStrength(*Master);
  if (!ReadEnum(Master->PenaltyType, PenaltyType)) LogError("Parse Error : {}", Master->PenaltyType);
}

// Goes through the raw data constructor, so nothing is rolled and both Value and CustomValue hold
// the given number.
DataStagePenalty::DataStagePenalty(Row<StagePenaltyMaster> master, int value)
    : DataStagePenalty(
          DataStagePenaltyRawData{.MasterId = master->id, .Value = value, .CustomValue = value}) {}

DataStagePenalty::DataStagePenalty(const DataStagePenaltyRawData& rawData)
    : DataStagePenaltyRawData(rawData), Master(StagePenaltyMaster::Get(MasterId)) {
  ReadEnum(Master->PenaltyType, PenaltyType);
}

int DataStagePenalty::ToldStrength() const {
  switch (PenaltyType) {
    case E_StagePenaltyType::TagCooltime:
      return Value;
    case E_StagePenaltyType::Attack:
    case E_StagePenaltyType::AttackSpeed:  // the share that is left
      // Value is in thousandths, and the 5 rounds to the nearest per cent: a Value of 125 leaves
      // 875, and 880 / 10 tells 88.
      return (1000 - Value + 5) / 10;
    default:
      // The same rounding without the subtraction: 125 is told as 13.
      return (Value + 5) / 10;
  }
}

void DataStagePenalty::StampHero(const DataCharacterHero& hero) { TargetHeroId = hero.Master->id; }

// Without this call the penalty has no end by rooms, as RoomClearProcess then counts nothing. With
// a count of 2, it ends at the second cleared room.
void DataStagePenalty::SetReleaseRoomCount(int count, E_StageEventType eventType) {
  CheckPenaltyEndByRoomClear = true;
  RemainCountByRoomClear = count;
  PenaltyCountEventType = eventType;
}

void DataStagePenalty::RoomClearProcess() {
  if (CheckPenaltyEndByRoomClear) --RemainCountByRoomClear;
}

DataStageBonus::DataStageBonus(Row<StageBonusMaster> master) : Master(std::move(master)) {
  MasterId = Master->id;
  Value = RollStrength(*Master);
  if (!ReadEnum(Master->BonusType, BonusType)) LogError("Parse Error : {}", Master->BonusType);
}

DataStageBonus::DataStageBonus(Row<StageBonusMaster> master, int value)
    : DataStageBonus(DataStageBonusRawData{.MasterId = master->id, .Value = value, .CustomValue = value}) {}

// The base is filled first, so MasterId is already the saved one when the row is looked up.
DataStageBonus::DataStageBonus(const DataStageBonusRawData& rawData)
    : DataStageBonusRawData(rawData), Master(StageBonusMaster::Get(MasterId)) {
  ReadEnum(Master->BonusType, BonusType);
}

void DataStageBonus::StampHero(const DataCharacterHero& hero) { TargetHeroId = hero.Master->id; }

void DataStageBonus::SetReleaseRoomCount(int count, E_StageEventType eventType) {
  CheckBonusEndByRoomClear = true;
  RemainCountByRoomClear = count;
  BonusCountEventType = eventType;
}

void DataStageBonus::RoomClearProcess() {
  if (CheckBonusEndByRoomClear) --RemainCountByRoomClear;
}

}  // namespace Korvane
