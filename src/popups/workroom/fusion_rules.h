#pragma once

#include "api/common/combine.h"
#include "master/hero_masters.h"
#include "popups/inventory/inventory_types.h"
#include "userdata/heroes/user_character_model.h"

// What can be fused with what. The server checks it again.
namespace Korvane {

using FusionHero = Shared<UserCharacterModel>;
using FusionHeroes = std::vector<FusionHero>;
using HeroFusionBatch = std::vector<Api::CombineData<UserCharacterModel>>;
using EquipFusionBatch = std::vector<Api::CombineData<UserEquipModel>>;

struct EquipFusion {
  // The uids of the pieces that have their materials among the others.
  static std::set<int64_t> Bases(const HeldEquips& pieces);
  // What the base becomes: the next grade, at its level. Null for the highest.
  static HeldEquip Preview(const UserEquipModel& base);
  // Bases of the rarities N and R, each with a material that nobody wears: at most `limit` sets, and one for a
  // limit of 0.
  static EquipFusionBatch Propose(const HeldEquips& pieces, int limit);
};

struct HeroFusion {
  using Material = Row<RevenantEvoultionMaterialMaster>;

  // One row for each hero that the base takes; none where it doesn't evolve.
  static std::vector<Material> RecipeOf(const UserCharacterModel& base);
  // The hero that a row asks for; null where it asks for any of a rarity, grade and element.
  static Row<RevenantMaster> HeroAskedBy(const Material& row);
  static bool Fits(const Material& row, const RevenantMaster& hero);
  // The uids of the heroes for each row of whose recipe there is another hero, also a locked one or one in a
  // team.
  static std::set<int64_t> Bases(const FusionHeroes& heroes);
  // What the base becomes, at its level. Null where it doesn't evolve.
  static FusionHero Preview(const UserCharacterModel& base);
  // Bases of the rarities N and R whose recipes name their heroes, with materials that are neither locked nor
  // in a team: at most `limit` sets, and one for a limit of 0.
  static HeroFusionBatch Propose(const FusionHeroes& heroes, int limit);
};

}  // namespace Korvane
