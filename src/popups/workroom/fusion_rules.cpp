/*
 * Works out from the pieces or heroes given, and from the master tables, what the player can fuse.
 * For both kinds Bases finds what has enough materials, Preview builds the model of the result,
 * and Propose puts together the sets of an automatic fusion. Propose sorts its candidates
 * downwards, gives away materials of the lowest level first and takes what it uses out of its
 * working lists, so that no two sets share it. Equipment is matched within its GroupKey, heroes by
 * the rows of a recipe.
 */
#include "popups/workroom/fusion_rules.h"

#include "userdata/equipment/user_equip_model.h"
#include "userdata/heroes/user_team_model.h"

namespace Korvane {
namespace {

bool IsLowRarity(const UserEquipModel& piece) { return piece.Rarity() < Rarity::SR; }

// Takes the piece of the lowest level that `accept` likes out of the list; null where there is none.
HeldEquip TakeLeastTrained(HeldEquips& list, const std::function<bool(const UserEquipModel&)>& accept) {
  HeldEquip least;
  for (auto& piece : list)
    if (accept(*piece) && (!least || piece->Level < least->Level)) least = piece;
  if (least) std::erase(list, least);
  return least;
}

Row<RevenantEvolutionMaster> EvolutionOf(const UserCharacterModel& hero) {
  return RevenantEvolutionMaster::First<&RevenantEvolutionMaster::RevenantId>(hero.HeroId());
}

// `held` counts the heroes other than the base by their row. The choosiest rows of the recipe are served
// first.
bool HasMaterials(std::vector<HeroFusion::Material> recipe, std::map<const RevenantMaster*, int> held) {
  // False sorts before true, so rows that name a hero come first, then those that ask for an
  // element, then the rest. With one hero of element A and one of B, a row for any element could
  // otherwise take A and leave a row for A with nothing.
  std::ranges::stable_sort(
      recipe, {}, [](auto& row) { return std::pair(row->RevenantId == -1, row->ElementType == "None"); });
  for (auto& row : recipe) {
    auto found = std::ranges::find_if(held, [&](auto& entry) {
      auto& [hero, count] = entry;
      // A row that names its hero must match in rarity and grade here too, which Fits alone
      // doesn't ask. Heroes used up stay in the map with a count of 0.
      return count > 0 && hero->Rarity == row->Rarity && hero->Grade == row->Grade &&
             HeroFusion::Fits(row, *hero);
    });
    if (found == held.end()) return false;
    --found->second;
  }
  // An empty recipe, as of a hero that doesn't evolve, passes the loop untested and must not count
  // as met.
  return !recipe.empty();
}

}  // namespace

// ── Equipment ──

std::set<int64_t> EquipFusion::Bases(const HeldEquips& pieces) {
  std::map<int, HeldEquips> groups;
  for (auto& piece : pieces)
    if (piece->DataEquip) groups[piece->DataEquip->Master->GroupKey].push_back(piece);
  std::set<int64_t> bases;
  for (auto& [key, group] : groups) {
    for (auto& base : group) {
      if (!base->IsFusionable()) continue;
      int missing = base->MaterialsNeeded();
      // Stops at the piece that brings the count to 0: with two needed, the second match makes the
      // base. A need of 0 never gets there, as the first match makes it -1.
      if (std::ranges::any_of(group, [&](auto& piece) { return base->IsMaterial(*piece) && --missing == 0; }))
        bases.insert(base->Uid);
    }
  }
  return bases;
}

HeldEquip EquipFusion::Preview(const UserEquipModel& base) {
  auto next = base.NextGrade();
  return next ? UserEquipUseCase().GetDefaultModel(next->id, base.Level) : nullptr;
}

EquipFusionBatch EquipFusion::Propose(const HeldEquips& pieces, int limit) {
  struct Group {
    HeldEquips Waiting, Skipped;
  };
  HeldEquips candidates;
  std::ranges::copy_if(pieces, std::back_inserter(candidates),
                       [](auto& piece) { return piece->DataEquip && IsLowRarity(*piece); });
  // The waiting lists are filled in this order, and the test of their front below depends on it.
  std::ranges::stable_sort(candidates, std::greater(), &UserEquipEntity::Level);
  std::map<int, Group> groups;
  for (auto& piece : candidates) groups[piece->DataEquip->Master->GroupKey].Waiting.push_back(piece);

  EquipFusionBatch batch;
  for (auto& base : candidates) {
    if (std::ssize(batch) >= std::max(limit, 1)) break;
    auto& [waiting, skipped] = groups[base->DataEquip->Master->GroupKey];
    if (waiting.empty() || waiting.front() != base) continue;  // it has become a material
    waiting.erase(waiting.begin());
    auto isFree = [&](const UserEquipModel& piece) {
      return piece.RevenantIdx == 0 && base->IsMaterial(piece);
    };
    HeldEquip material;
    if (base->IsFusionable()) {
      material = TakeLeastTrained(waiting, isFree);
      // Those skipped as bases can still be used up, but after the ones waiting. Levels 10, 5, 1
      // and 1 that all match give two sets: 10 with the first 1, and 5 with the other.
      if (!material) material = TakeLeastTrained(skipped, isFree);
    }
    if (material)
      batch.push_back({base, {material}});
    else
      skipped.push_back(base);
  }
  return batch;
}

// ── Heroes ──

std::vector<HeroFusion::Material> HeroFusion::RecipeOf(const UserCharacterModel& base) {
  auto evolution = EvolutionOf(base);
  if (!evolution) return {};
  auto rows = RevenantEvoultionMaterialMaster::Where<&RevenantEvoultionMaterialMaster::MaterialGroup>(
      evolution->MaterialGroup);
  return {rows.begin(), rows.end()};
}

Row<RevenantMaster> HeroFusion::HeroAskedBy(const Material& row) {
  return RevenantMaster::GetOrDefault(row->RevenantId);
}

bool HeroFusion::Fits(const Material& row, const RevenantMaster& hero) {
  if (HeroAskedBy(row)) return hero.id == row->RevenantId;
  return hero.Rarity == row->Rarity && hero.Grade == row->Grade &&
         (row->ElementType == "None" || hero.ElementType == row->ElementType);
}

std::set<int64_t> HeroFusion::Bases(const FusionHeroes& heroes) {
  std::map<const RevenantMaster*, int> held;
  for (auto& hero : heroes) ++held[&*hero->DataCharacter->Master];
  std::map<int, bool> isBase;  // by the hero's id: all its copies are alike
  std::set<int64_t> bases;
  for (auto& hero : heroes) {
    auto [known, isNew] = isBase.try_emplace(hero->HeroId());
    if (isNew) {
      // The base can't be its own material, so one is taken off a copy of the counts: of two
      // copies of a hero, one is left for the recipe.
      auto others = held;
      --others[&*hero->DataCharacter->Master];
      known->second = HasMaterials(RecipeOf(*hero), std::move(others));
    }
    if (known->second) bases.insert(hero->Uid);
  }
  return bases;
}

FusionHero HeroFusion::Preview(const UserCharacterModel& base) {
  auto evolution = EvolutionOf(base);
  if (!evolution) return nullptr;
  UserCharacterUseCase heroes;
  auto evolved = heroes.Has(base.Uid) ? heroes.GetModelAs(base.Uid, evolution->EvolutionId)
                                      : heroes.GetDefaultModel(evolution->EvolutionId);
  if (!evolved) return nullptr;
  evolved->UpdateLevel(base.Level);
  evolved->UpdateActive(true);
  evolved->Lock(base.IsLock);
  return evolved;
}

HeroFusionBatch HeroFusion::Propose(const FusionHeroes& heroes, int limit) {
  FusionHeroes waiting;
  std::ranges::copy_if(heroes, std::back_inserter(waiting),
                       [](auto& hero) { return hero->DataCharacter->Rarity < Rarity::SR; });
  std::ranges::stable_sort(waiting, std::greater(), [](auto& hero) {
    return std::tuple(hero->GetCharacterRarityToInt(), hero->Grade(), hero->Level, hero->HeroId());
  });

  UserTeamUseCase teams;
  std::map<int, FusionHeroes> free;  // those still waiting that may be used up, by their id
  // Locked heroes and those in a team stay in waiting, so they can be bases but not materials.
  for (auto& hero : waiting)
    if (!hero->IsLock && !teams.IsInTeam(hero->Uid)) free[hero->HeroId()].push_back(hero);
  for (auto& [id, copies] : free) std::ranges::stable_sort(copies, {}, &UserCharacterModel::Level);

  HeroFusionBatch batch;
  while (!waiting.empty() && std::ssize(batch) < std::max(limit, 1)) {
    auto base = waiting.front();
    waiting.erase(waiting.begin());
    // A base that finds no materials has left both lists as well, so it isn't used up for a later
    // one.
    std::erase(free[base->HeroId()], base);
    auto recipe = RecipeOf(*base);
    FusionHeroes materials;
    std::map<int, size_t> taken;
    for (auto& row : recipe) {
      auto& copies = free[row->RevenantId];
      // The count in taken gives a second row for the same hero the second copy and not the first
      // again. A row with the id -1 finds no copies and leaves the recipe short, so its base is
      // passed over.
      if (size_t next = taken[row->RevenantId]++; next < copies.size()) materials.push_back(copies[next]);
    }
    if (recipe.empty() || materials.size() < recipe.size()) continue;
    batch.push_back({base, materials});
    for (auto& material : materials) {
      std::erase(waiting, material);
      std::erase(free[material->HeroId()], material);
    }
  }
  return batch;
}

}  // namespace Korvane
