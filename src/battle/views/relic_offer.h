#pragma once

#include "battle/room/battle_enums.h"
#include "data/run/data_stage_room_invasion.h"

namespace Korvane {

// A relic on offer.
struct DataRelicShopItem {
  Shared<DataHeroSkill> HeroSkill;
  int Point = 0;            // its price
  bool IsDurirude = false;  // it is bought with the run's points
  E_RelicRangeType RangeType{};
  // Of those that stay chosen beside a further one. It may be null where nothing is bought.
  std::shared_ptr<Property<int>> TotalPoint;

  friend bool operator==(const DataRelicShopItem&, const DataRelicShopItem&) = default;
};

struct DataRelicShopInvasionItem {
  Shared<DataHeroSkill> HeroSkill;
  InvasionSkillData InvasionSkill;
  E_RelicRangeType RangeType{};

  friend bool operator==(const DataRelicShopInvasionItem&, const DataRelicShopInvasionItem&) = default;
};

// Relics with a second text are for everybody, but do other things for heroes who fight at close range.
E_RelicRangeType RangeTypeOf(const DataHeroSkill& relic);
// The text for one side; of a relic without a second text the only one.
std::string DescFor(const DataHeroSkill& relic, bool isLongRange);

DataRelicShopItem FreeOffer(Shared<DataHeroSkill> relic);

}  // namespace Korvane
