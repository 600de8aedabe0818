/*
 * Turns the rarity text of a hero row into the enum.
 */
#include "master/hero_masters.h"

namespace Korvane {

Rarity RevenantMaster::ERarity() const {
  // Qualified, since the column Rarity hides the enum's name in here.
  auto rarity = TryParseEnum<Korvane::Rarity>(Rarity);
  if (!rarity) throw FormatError(fmt::format("\"{}\" is no rarity", Rarity));
  return *rarity;
}

}  // namespace Korvane
