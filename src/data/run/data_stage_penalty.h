#pragma once

#include "data/run/run_raw_data.h"
#include "data/run/seeds.h"
#include "framework/data/util/weighted_choice.h"
#include "master/run_masters.h"

namespace Korvane {

class DataCharacterHero;

// A handicap laid on a run for some rooms or for the rest of it.
class DataStagePenalty : public DataStagePenaltyRawData {
 public:
  // Of a strength drawn between the row's bounds.
  explicit DataStagePenalty(Row<StagePenaltyMaster> master);
  DataStagePenalty(Row<StagePenaltyMaster> master, int value);
  explicit DataStagePenalty(const DataStagePenaltyRawData& rawData);
  const DataStagePenaltyRawData& GetRawData() const { return *this; }

  // Remembers the hero that the penalty was laid on.
  void StampHero(const DataCharacterHero& hero);
  int TargetRevenantId() const { return TargetHeroId; }

  // Ends it after so many more cleared rooms.
  void SetReleaseRoomCount(int count, E_StageEventType eventType);
  void RoomClearProcess();
  bool IsPenaltyEnd() const { return CheckPenaltyEndByRoomClear && RemainCountByRoomClear < 1; }
  // Its strength as its text tells it: what is lost or added in per cent; of slower tags, seconds.
  int ToldStrength() const;

  Row<StagePenaltyMaster> Master;
  E_StagePenaltyType PenaltyType{};
};

// An advantage given to a run; its operations are those of a penalty.
class DataStageBonus : public DataStageBonusRawData {
 public:
  explicit DataStageBonus(Row<StageBonusMaster> master);
  DataStageBonus(Row<StageBonusMaster> master, int value);
  explicit DataStageBonus(const DataStageBonusRawData& rawData);
  const DataStageBonusRawData& GetRawData() const { return *this; }

  void StampHero(const DataCharacterHero& hero);

  void SetReleaseRoomCount(int count, E_StageEventType eventType);
  void RoomClearProcess();
  bool IsBonusEnded() const { return CheckBonusEndByRoomClear && RemainCountByRoomClear < 1; }

  Row<StageBonusMaster> Master;
  E_StageBonusType BonusType{};
};

// Draws from the rows of one key, each at most once.
template <class T, class TMaster>
class StageEffectGroup {
 public:
  // The same seed gives the same draws; 0 gives others each time.
  StageEffectGroup(const NullableString& key, int seed) : _choice(DiceOf(seed)) {
    for (auto& row : TMaster::template Where<&TMaster::Key>(key)) {
      if (row->ProbWeight > 0) _choice.Add(row, row->ProbWeight);
    }
  }

  // Null when none is left.
  Shared<T> Pick() {
    return _choice.Count() > 0 ? std::make_shared<T>(_choice.RemoveChoice().first) : nullptr;
  }

 private:
  WeightedChoice<Row<TMaster>> _choice;
};
using DataStagePenaltyGroup = StageEffectGroup<DataStagePenalty, StagePenaltyMaster>;
using DataStageBonusGroup = StageEffectGroup<DataStageBonus, StageBonusMaster>;

}  // namespace Korvane
