#pragma once

#include "battle/popups/relic_popups.h"

// Relics with a second text are for everybody, but do other things for heroes who fight at close range.
namespace Korvane {

E_RelicRangeType RangeTypeOf(const DataHeroSkill& relic);
// The text for one side; of a relic without a second text the only one.
std::string DescFor(const DataHeroSkill& relic, bool isLongRange);

DataRelicShopItem FreeOffer(std::shared_ptr<DataHeroSkill> relic);

}  // namespace Korvane
