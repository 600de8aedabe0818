/*
 * Answers questions about the account's heroes from the stored entities. Models of them are made
 * afresh for each request, so a change to one is lost unless Set or Update stores it. They all
 * come from MakeModel, which looks up the worn pieces and takes the skills lent to everyone from
 * SkillsForAll, itself a walk over all stored heroes. Lookups by hero or group go through
 * BestTrained and fall back on a preview. CanFusion counts entities without making models, while
 * the lists of materials work on models.
 */
#include "userdata/heroes/user_character_use_case.h"

#include "engine/core/random.h"

namespace Korvane {
namespace {

constexpr auto SlotCount = static_cast<size_t>(E_EquipSlot::MaxSlot);

// The heroes that count alike as material of an evolution.
using Kind = std::tuple<std::string, std::string, int>;
// Works for hero rows and recipe rows alike, so that what is held and what is needed can be
// compared by equal keys.
Kind KindOf(const auto& row) { return {row.ElementType, row.Rarity, row.Grade}; }

using HeroModels = std::vector<UserCharacterUseCase::ModelPtr>;

void CollectMaterials(const RevenantEvolutionMaster& evolution, const HeroModels& heroes, HeroModels& found) {
  using Material = RevenantEvoultionMaterialMaster;
  for (auto& material : Material::Where<&Material::MaterialGroup>(evolution.MaterialGroup)) {
    for (auto& hero : heroes) {
      auto& row = *hero->DataCharacter->Master;
      // A RevenantId of -1 means that the material is described by its traits and not by one
      // certain hero.
      bool fits = material->RevenantId == -1
                      ? row.ElementType == material->ElementType && row.Rarity == material->Rarity
                      : row.id == material->RevenantId;
      // The list is carried from one recipe to the next by some callers, so the uid check also
      // skips heroes that an earlier recipe added.
      if (fits && std::ranges::find(found, hero->Uid, &UserCharacterModel::Uid) == found.end())
        found.push_back(hero);
    }
  }
}

UserCharacterEntity PreviewOf(int heroId, int level) {
  // An unknown id still gives an entity, with SkinId 0; it is MakeModel that then logs the error
  // and returns null.
  auto row = RevenantMaster::GetOrDefault(heroId);
  return {.RevenantId = heroId, .Level = level, .SkinId = row ? FirstSkinOf(row->GroupKey) : 0};
}

}  // namespace

std::vector<UserCharacterUseCase::ModelPtr> UserCharacterUseCase::GetAll() const {
  // Worked out once and shared by all models; calling GetModel for each hero would walk the whole
  // list again every time.
  auto lentSkills = SkillsForAll();
  std::vector<ModelPtr> models;
  for (auto& entity : _repository->GetAll()) {
    if (auto model = MakeModel(*entity, lentSkills)) models.push_back(std::move(model));
  }
  return models;
}

UserCharacterUseCase::ModelPtr UserCharacterUseCase::GetModel(int64_t uid) const {
  auto entity = _repository->Get(uid);
  return entity ? MakeModel(*entity, SkillsForAll()) : nullptr;
}

UserCharacterUseCase::ModelPtr UserCharacterUseCase::GetModelWithHeroId(int heroId) const {
  auto held = BestTrained(&UserCharacterEntity::RevenantId, heroId);
  return held ? held : GetDefaultModel(heroId);
}

UserCharacterUseCase::ModelPtr UserCharacterUseCase::GetModelWithGroupKey(int groupKey) const {
  if (auto held = BestTrained(&UserCharacterEntity::GroupKey, groupKey)) return held;
  if (auto row = RevenantMaster::First<&RevenantMaster::GroupKey>(groupKey)) return GetDefaultModel(row->id);
  LogError("Not found revenant master. group key : {}", groupKey);
  return nullptr;
}

// A new copy of a higher form doesn't hide the one on whom the player has spent his coins. Of equals the oldest
// counts, since the list's order changes.
UserCharacterUseCase::ModelPtr UserCharacterUseCase::BestTrained(int UserCharacterEntity::* key,
                                                                 int value) const {
  const UserCharacterEntity* best = nullptr;
  // Tuples compare from left to right: a copy at level 30 beats one at level 1 whatever their ids,
  // at equal levels the higher RevenantId wins, and then the lower uid, which is why it is
  // negated.
  auto training = [](auto& hero) { return std::tuple(hero.Level, hero.RevenantId, -hero.Uid); };
  for (auto& hero : _repository->GetAll())
    if ((*hero).*key == value && (!best || training(*hero) > training(*best))) best = hero.get();
  return best ? GetModel(best->Uid) : nullptr;
}

UserCharacterUseCase::ModelPtr UserCharacterUseCase::GetDefaultModel(int heroId) const {
  auto preview = PreviewOf(heroId, 1);
  preview.Uid = Random::Range(0, std::numeric_limits<int>::max());
  // No skills are passed, so this preview doesn't show what the held heroes lend to everyone.
  return MakeModel(preview, {});
}

UserCharacterUseCase::ModelPtr UserCharacterUseCase::GetDefaultModel(int heroId, int level) const {
  return MakeModel(PreviewOf(heroId, level), {});
}

UserCharacterUseCase::ModelPtr UserCharacterUseCase::GetNextGradeModel(int64_t uid) const {
  auto entity = _repository->Get(uid);
  auto row = entity ? RevenantMaster::Get(entity->RevenantId) : nullptr;
  if (!row) return nullptr;
  // The rarity must match as well as the group: from grade 2 only a row of grade 3 with the same
  // rarity will do.
  auto next =
      RevenantMaster::First<&RevenantMaster::GroupKey, &RevenantMaster::Rarity, &RevenantMaster::Grade>(
          row->GroupKey, row->Rarity, row->Grade + 1);
  return next ? GetModelAs(uid, next->id) : nullptr;
}

UserCharacterUseCase::ModelPtr UserCharacterUseCase::GetModelAs(int64_t uid, int heroId) const {
  auto entity = _repository->Get(uid);
  if (!entity) return nullptr;
  // Level, lock, active state and equipment are taken from the held hero, but not its uid or its
  // chosen skin; the look is the first skin of the new hero's group.
  auto preview = PreviewOf(heroId, entity->Level);
  preview.IsLock = entity->IsLock;
  preview.IsActive = entity->IsActive;
  preview.Equips = entity->Equips;
  // Here the hero already lends what it would lend under the new id, so the preview includes the
  // change in its own shared skills.
  return MakeModel(preview, SkillsForAll(uid, RevenantMaster::GetOrDefault(heroId)));
}

UserCharacterUseCase::ModelPtr UserCharacterUseCase::MakeModel(const UserCharacterEntity& entity,
                                                               LentSkills lentSkills) const {
  std::vector<UserCharacterModel::EquipPtr> equips;
  for (auto uid : entity.Equips) equips.push_back(_equips.GetModel(uid));
  // Previews come without any equipment and are filled up with nulls, since the model reads slots
  // by index and would throw for a missing one.
  if (equips.size() < SlotCount) equips.resize(SlotCount);
  // The constructor throws for a hero without a row. Caught here, one such hero costs only itself
  // and GetAll still returns the others.
  try {
    return std::make_shared<UserCharacterModel>(entity, std::move(equips), std::move(lentSkills));
  } catch (const MissingObject& error) {
    LogError("hero {}: {}", entity.RevenantId, error.what());
    return nullptr;
  }
}

LentSkills UserCharacterUseCase::SkillsForAll(int64_t changedUid, const Row<RevenantMaster>& changed) const {
  StatusSkillList skills;
  std::unordered_map<int, StatusSkillList> known;  // heroes of one kind lend the same
  for (auto& entity : _repository->GetAll()) {
    // Only the hero with changedUid is read as the changed row; without such a row each counts as
    // what is stored.
    auto row = changed && entity->Uid == changedUid ? changed : RevenantMaster::Get(entity->RevenantId);
    if (!row) continue;
    for (auto& ability :
         RevenantAbilityMaster::Where<&RevenantAbilityMaster::AbilityGroupKey>(row->AbilityGroupKey)) {
      if (ability->ApplyType != EnumName(E_AbilityApplyType::All)) continue;
      // The cache saves building the skills again but not adding them: two heroes with the same
      // ability lend its skills twice.
      auto [lent, isNew] = known.try_emplace(ability->id);
      if (isNew) lent->second = DataCharacterAbility(ability).StatusSkills();
      skills.insert(skills.end(), lent->second.begin(), lent->second.end());
    }
  }
  return std::make_shared<SharedStatusSkills>(std::move(skills));
}

void UserCharacterUseCase::Update(const RevenantPacket& packet) {
  auto entity = ToEntity(packet);
  if (!entity) return;
  // The entity from the packet has only empty slots, so without this line each update from the
  // server would undress the hero.
  if (auto stored = _repository->Get(entity->Uid)) entity->Equips = stored->Equips;
  Set(std::move(*entity));
}

std::vector<int64_t> UserCharacterUseCase::GetEquippedList() const {
  std::vector<int64_t> uids;
  for (auto& entity : _repository->GetAll())
    uids.insert(uids.end(), entity->Equips.begin(), entity->Equips.end());
  return uids;
}

std::vector<std::pair<int, std::vector<int64_t>>> UserCharacterUseCase::GetEquippedListWithHeroId() const {
  std::vector<std::pair<int, std::vector<int64_t>>> heroes;
  for (auto& entity : _repository->GetAll()) heroes.emplace_back(entity->RevenantId, entity->Equips);
  return heroes;
}

UserCharacterUseCase::ModelPtr UserCharacterUseCase::GetEquippedCharacter(int64_t equipUid) const {
  // 0 stands for an empty slot, and a search for it would name the first hero with a free one.
  if (equipUid == 0) return nullptr;
  for (auto& entity : _repository->GetAll()) {
    if (std::ranges::find(entity->Equips, equipUid) != entity->Equips.end()) return GetModel(entity->Uid);
  }
  return nullptr;
}

bool UserCharacterUseCase::CanFusion() const {
  // Heroes in here can't be used up: the members of all teams, and the locked ones that the loop
  // below adds.
  std::set<int64_t> kept;
  for (auto& team : _teams->GetAll()) kept.insert(team->Members.begin(), team->Members.end());
  std::map<int, int> heldById;
  std::map<Kind, int> heldByKind;
  for (auto& entity : _repository->GetAll()) {
    if (entity->IsLock) kept.insert(entity->Uid);
    if (kept.contains(entity->Uid)) continue;
    ++heldById[entity->RevenantId];
    if (auto row = RevenantMaster::Get(entity->RevenantId)) ++heldByKind[KindOf(*row)];
  }
  // What a recipe takes of one kind must be there beside the hero itself.
  auto canEvolve = [&](const UserCharacterEntity& hero) {
    // The hero that evolves may itself be locked or in a team; only its materials have to be free.
    auto evolution = RevenantEvolutionMaster::First<&RevenantEvolutionMaster::RevenantId>(hero.RevenantId);
    auto row = RevenantMaster::Get(hero.RevenantId);
    if (!evolution || !row) return false;
    // A free hero is in the counts and can't be its own material. With two free copies of hero 7
    // and a recipe for two of them, each copy finds 2 - 1 = 1, too few. A third, locked copy was
    // never counted, finds 2 - 0 = 2 and can evolve.
    bool isCounted = !kept.contains(hero.Uid);
    auto recipe = RevenantEvoultionMaterialMaster::Where<&RevenantEvoultionMaterialMaster::MaterialGroup>(
        evolution->MaterialGroup);
    std::map<int, int> needById;
    std::map<Kind, int> needByKind;
    for (auto& material : recipe) {
      if (material->RevenantId == -1)
        ++needByKind[KindOf(*material)];
      else
        ++needById[material->RevenantId];
    }
    // An empty recipe would pass both checks, so it is refused first. Needs that nobody meets read
    // as 0 from the maps.
    return !recipe.empty() && std::ranges::all_of(needById, [&](auto& need) {
      return heldById[need.first] - (isCounted && need.first == hero.RevenantId) >= need.second;
    }) && std::ranges::all_of(needByKind, [&](auto& need) {
      return heldByKind[need.first] - (isCounted && need.first == KindOf(*row)) >= need.second;
    });
  };
  return std::ranges::any_of(_repository->GetAll(), [&](auto& hero) { return canEvolve(*hero); });
}

HeroModels UserCharacterUseCase::GetTargetFusionableList(const UserCharacterModel& target) const {
  HeroModels found;
  // Unlike CanFusion, this leaves in locked heroes, team members and even the target itself where
  // they fit the recipe.
  if (auto evolution = RevenantEvolutionMaster::First<&RevenantEvolutionMaster::RevenantId>(target.HeroId()))
    CollectMaterials(*evolution, GetAll(), found);
  return found;
}

HeroModels UserCharacterUseCase::GetTargetFusionableList(const HeroModels& heroes) {
  HeroModels found;
  // The result follows the order of the recipes, not that of the heroes given.
  for (auto& evolution : RevenantEvolutionMaster::GetList()) CollectMaterials(*evolution, heroes, found);
  return found;
}

}  // namespace Korvane
