#pragma once

#include "data/run/data_relic_prob_main.h"
#include "data/run/data_stage_room_base.h"

namespace Korvane {

// A room that offers relics.
class DataStageRoomRelic final : public DataStageRoomBase {
 public:
  DataStageRoomRelic(Row<Korvane::StageMaster> stageMaster, int skillGroupId)
      : DataStageRoomBase(std::move(stageMaster)), SkillGroupId(skillGroupId) {}

  // How many relics are offered, and how many of them may be taken.
  int SelectSkillCount() const;
  int SelectSkillLimit() const;

  // The same offer each time, until the table is refreshed.
  Relics Pick(const Relics& selectSkills, const std::vector<std::string>& weaponTypes, int count) const {
    return DataRelicProbMain(SkillGroupId, _randomSeed).Pick(selectSkills, count, weaponTypes);
  }
  void RefreshRelicTable();

  std::string CreateRawData() const override;
  void Load(std::string_view json, int deathcallId) override;

  int SkillGroupId;
};

}  // namespace Korvane
