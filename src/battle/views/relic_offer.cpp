/*
 * Derives a relic's range type and its text for one side from whether its second text is empty.
 */
#include "battle/views/relic_offer.h"

namespace Korvane {

E_RelicRangeType RangeTypeOf(const DataHeroSkill& relic) {
  return relic.Desc2().empty() ? E_RelicRangeType::Long_Range : E_RelicRangeType::Common;
}

std::string DescFor(const DataHeroSkill& relic, bool isLongRange) {
  auto other = isLongRange ? std::string() : relic.Desc2();
  return other.empty() ? relic.Desc() : other;
}

DataRelicShopItem FreeOffer(Shared<DataHeroSkill> relic) {
  // Read first, since the next line moves the pointer away.
  auto rangeType = RangeTypeOf(*relic);
  return {.HeroSkill = std::move(relic), .RangeType = rangeType};
}

}  // namespace Korvane
