#pragma once

#include "data/run/data_relic_prob_main.h"
#include "data/run/data_stage_penalty.h"
#include "master/battle_masters.h"

namespace Korvane {

// Draws what happens in a special room of one id; the same may come again.
class DataStageEvent {
 public:
  // The same seed gives the same events; 0 gives others each time.
  DataStageEvent(int roomId, int seed);

  // Null where nothing can be drawn.
  Row<SpecialRoomConfigMaster> Pick();

 private:
  WeightedChoice<Row<SpecialRoomConfigMaster>> _choice;
};

// What an event needs while it runs: the relics that it offers.
class DataStageEventEntityBase {
 public:
  DataStageEventEntityBase(int skillGroupId, int randomSeed);

  Relics Pick(const Relics& selectSkills, const std::vector<std::string>& weaponTypes, int count) const {
    return _offers ? _offers->Pick(selectSkills, count, weaponTypes) : Relics();
  }

 private:
  std::optional<DataRelicProbMain> _offers;  // without a skill group there are none
};

// Relics at the price of a penalty.
class DataStageEventDeathCall : public DataStageEventEntityBase {
 public:
  DataStageEventDeathCall(Row<DeathCallMaster> master, int randomSeed);

  Row<DeathCallMaster> Master;
  DataStagePenaltyGroup PenaltyGroup;
};

// A companion who offers relics, one of them for healing.
class DataStageEventPomeranian : public DataStageEventEntityBase {
 public:
  DataStageEventPomeranian(Row<PomeranianMaster> master, int randomSeed);

  Relics PickHeal(const Relics& selectSkills, const std::vector<std::string>& weaponTypes, int count) const {
    return _heals.Pick(selectSkills, weaponTypes, count);
  }

  Row<PomeranianMaster> Master;

 private:
  DataStageEventEntityBase _heals;
};

}  // namespace Korvane
