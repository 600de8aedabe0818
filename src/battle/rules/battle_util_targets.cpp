/*
 * Picks targets and places out of what the running battle holds, so BattleManager must have an
 * instance. GetEnemies gathers the living, TargetsByDistance filters and sorts them, and
 * FindTarget and FindOpenTarget take the first that passes their physics test. GetTargetForAI asks
 * the managers instead and stores its choice in `self`, where CurrentTargetOf finds it on a later
 * call. Places are fitted to the navigation grid, with the stage's bounds deciding what counts as
 * inside the room.
 */
#include "battle/characters/go_character_hero.h"
#include "battle/driver/scene_param.h"
#include "battle/gimmicks/go_gimmick_base.h"
#include "battle/missiles/missile_shooter.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/battle_util.h"
#include "battle/stage/enemy_manager.h"
#include "battle/stage/stage_background_manager.h"
#include "battle/stage/stage_manager.h"
#include "data/characters/data_character_hero.h"
#include "engine/navigation/navigation_grid.h"
#include "framework/data/util/mathf_ext.h"

namespace Korvane {

namespace {

// Characters must be there and willing; other objects that can't be aimed at aren't among the enemies.
bool CanBeTargeted(const BattleFieldObject& object) {
  if (auto* character = dynamic_cast<const GoCharacterBase*>(&object))
    return !character->IsDie() && character->IsActive() && character->CanBeTargeted();
  auto* gimmick = dynamic_cast<const GoGimmickBase*>(&object);
  return !gimmick || gimmick->CanBeTargeted();
}

// Nothing stands between. A body may have several colliders.
bool IsInLineOfFire(glm::vec3 from, const BattleFieldObject& object, LayerMask layers) {
  auto up = BattleManager::DefaultShootPosUp;
  auto hit = Physics::LineCast(from + up, object.Position() + up, layers, Physics::Triggers::Met);
  // The first thing met must be the target itself; a line that meets nothing counts as blocked, so
  // `layers` has to include the target's own layer.
  return hit && object.Collider && hit.collider->Host().IsWithin(object.Host());
}

BattleUtil::FieldObjects TargetsByDistance(E_Team myTeam, glm::vec3 position) {
  auto targets = BattleUtil::GetEnemies(myTeam);
  std::erase_if(targets, [](auto* target) { return !CanBeTargeted(*target); });
  // Distances are compared in whole thousandths, so 2.0001 and 2.0003 tie at 2000 and keep the
  // order of GetEnemies, characters before gimmicks.
  std::ranges::stable_sort(targets, {}, [&](auto* target) {
    return MathfExt::RoundToEvenInt(glm::distance(target->Position(), position) * 1000);
  });
  return targets;
}

// A sphere doesn't meet what it touches from the start, so thinner ones look again. At close quarters
// the widest is left out: it would meet what merely stands beside the target.
bool IsObstacleBetween(glm::vec3 from, glm::vec3 to, float rayRadius) {
  constexpr auto layers = BattleUtil::LayerMaskObstacle | MaskOf(Layer::MissileTower);
  constexpr float closeQuarters = 3;
  float distance = std::min(glm::distance(from, to), 20.0f);
  // A rayRadius of 0.4 tries 0.4, 0.2 and 0.04, but at a distance of 2 just the last two. With a
  // rayRadius of 0 nothing is left out, or no cast would remain.
  return std::ranges::any_of(std::array{rayRadius, rayRadius * 0.5f, rayRadius * 0.1f}, [&](float radius) {
    if (radius > 0 && radius == rayRadius && distance < closeQuarters) return false;
    return bool(BattleUtil::SphereCastTo(from, to, radius, layers, distance));
  });
}

BattleFieldObject* ClosestUnblockedEnemy(const BattleFieldObject& self, float rayRadius) {
  BattleFieldObject* closest = nullptr;
  float least = std::numeric_limits<float>::max();
  for (auto& enemy : BattleManager::Instance()->EnemyManager->Characters()) {
    // A boss whom nothing can hurt for a while would keep auto battle from his core.
    if (!enemy || enemy->IsInDieProcess() || !CanBeTargeted(*enemy)) continue;
    float distance = glm::distance(enemy->Position(), self.Position());
    // The cheap comparison comes before the casts. Of two equally near, the later one wins.
    if (distance > least) continue;
    if (IsObstacleBetween(self.Position(), enemy->Position(), rayRadius)) continue;
    closest = enemy.Get();
    least = distance;
  }
  return closest;
}

bool IsInRoom(glm::vec3 position) {
  auto& stage = BattleManager::Instance()->Stage;
  return stage && stage->BackgroundManager->WorldBound.Contains(position);
}

BattleFieldObject* HeroOf(const Shared<DataCharacterHero>& data) {
  // Without this, empty data would match a hero whose own DataHero is empty.
  if (!data) return nullptr;
  for (auto& hero : BattleManager::Instance()->PlayerManager->Heroes())
    if (hero && hero->DataHero == data) return hero.Get();
  return nullptr;
}

BattleFieldObject* CurrentTargetOf(BattleFieldObject* self) {
  if (!self) return nullptr;
  auto* target = self->CurrentTargetForAI ? self->CurrentTargetForAI.Get() : self->Target();
  auto* character = dynamic_cast<GoCharacterBase*>(target);
  // Objects that aren't characters, and null, pass as they are; a dead character gives way to the
  // closest opponent of `self`.
  if (!character || !character->IsDie()) return target;
  return BattleUtil::GetTargetTeamManager(self->MyTeam())->GetClosestCharacter(self->Position());
}

}  // namespace

ITeamManager* BattleUtil::GetTeamManager(E_Team team) {
  auto battle = BattleManager::Instance();
  if (team == E_Team::Player) return battle->PlayerManager.get();
  return battle->EnemyManager.get();
}

ITeamManager* BattleUtil::GetTargetTeamManager(E_Team myTeam) {
  return GetTeamManager(GetTargetTeamType(myTeam));
}

BattleUtil::FieldObjects BattleUtil::GetEnemies(E_Team myTeam) {
  FieldObjects enemies;
  // Whether a character lets itself be targeted isn't asked here, so the range queries include
  // those that don't; TargetsByDistance sorts them out.
  for (auto& character : GetTargetTeamManager(myTeam)->Characters())
    if (character && !character->IsDie() && !character->IsInDieProcess() && !character->IsGimmick())
      enemies.push_back(character.Get());
  auto& stage = BattleManager::Instance()->Stage;
  if (myTeam == E_Team::Player && stage && stage->BackgroundManager)
    for (auto& gimmick : stage->BackgroundManager->Gimmicks())
      if (gimmick && gimmick->CanBeTargeted()) enemies.push_back(gimmick.Get());
  return enemies;
}

BattleUtil::FieldObjects BattleUtil::GetEnemiesWithinRange(E_Team myTeam, glm::vec3 position, float radius) {
  auto enemies = GetEnemies(myTeam);
  std::erase_if(enemies, [&](auto* enemy) {
    // Measured to the edge of the body: at 5.4 with a ColliderRadius of 0.5 an enemy is 4.9 away
    // and within 5.
    return glm::distance(enemy->Position(), position) - enemy->ColliderRadius > radius;
  });
  return enemies;
}

BattleUtil::FieldObjects BattleUtil::GetEnemiesOutsideRange(E_Team myTeam, glm::vec3 position, float radius) {
  auto enemies = GetEnemies(myTeam);
  std::erase_if(enemies, [&](auto* enemy) {
    // An enemy exactly at the radius is in both this list and the one within range.
    return glm::distance(enemy->Position(), position) - enemy->ColliderRadius < radius;
  });
  return enemies;
}

BattleFieldObject* BattleUtil::FindTarget(E_Team myTeam, glm::vec3 position) {
  auto targets = TargetsByDistance(myTeam, position);
  auto layers = myTeam == E_Team::Player ? LayerMaskTargetEnemy : LayerMaskTargetPlayer;
  for (auto* target : targets)
    if (IsInLineOfFire(position, *target, layers)) return target;
  return targets.empty() ? nullptr : targets.front();
}

bool BattleUtil::IsBehindCover(glm::vec3 from, const BattleFieldObject& target) {
  constexpr float widthOfShots = 0.25f;
  auto up = BattleManager::DefaultShootPosUp, way = target.Position() - from;
  // The cast ends at the target's edge: 6 away with a ColliderRadius of 0.5 leaves 5.5. Within the
  // body itself there is no room for cover.
  float distance = glm::length(way) - target.ColliderRadius;
  if (distance <= 0) return false;
  auto hit = Physics::SphereCast(from + up, widthOfShots, way, distance, LayerMaskFieldObject);
  // A target may stand on a field object layer itself and mustn't count as its own cover.
  return hit && !hit.collider->Host().IsWithin(target.Host());
}

BattleFieldObject* BattleUtil::FindOpenTarget(E_Team myTeam, glm::vec3 position) {
  for (auto* target : TargetsByDistance(myTeam, position))
    if (!IsBehindCover(position, *target)) return target;
  return nullptr;
}

BattleFieldObject* BattleUtil::GetTargetForAI(E_TargetForAI target, BattleFieldObject* self,
                                              bool checkObstacle, float rayRadius) {
  auto battle = BattleManager::Instance();
  BattleFieldObject* found = nullptr;
  switch (target) {
    case E_TargetForAI::Player:
      found = battle->PlayerManager->ControlHero();
      break;
    case E_TargetForAI::Enemy:
      // Without the obstacle check, or without `self`, closeness is measured from the controlled
      // hero and not from `self`, so that hero must exist.
      found =
          checkObstacle && self
              ? ClosestUnblockedEnemy(*self, rayRadius)
              : battle->EnemyManager->GetClosestCharacter(battle->PlayerManager->ControlHero()->Position());
      break;
    case E_TargetForAI::PlayerMain:
      found = HeroOf(battle->SceneParam()->DataHero);
      break;
    case E_TargetForAI::PlayerSub:
      found = HeroOf(battle->SceneParam()->DataHeroSub);
      break;
    case E_TargetForAI::CurrentTarget:
      found = CurrentTargetOf(self);
      break;
  }
  // Null is stored too and so forgets the former target; CurrentTargetOf then falls back to
  // Target().
  if (self) self->CurrentTargetForAI = found;
  return found;
}

glm::vec3 BattleUtil::GetPositionWithCharacterPosition(GoCharacterBase& target,
                                                       E_CharacterPosition characterPosition) {
  auto bottom = target.CharacterRoot->Position();
  if (characterPosition == E_CharacterPosition::Top) return target.HeadTransformForUI()->Position();
  return GetPositionWithCharacterPosition(bottom, target.TopPosition(), characterPosition);
}

std::shared_ptr<MissileShooter> BattleUtil::CreateMissileShooter(E_Team myTeam, Object* owner) {
  return MissileShooter::Create(BattleManager::Instance()->MissileManager, myTeam, owner);
}

// ── Places of the room ──

glm::vec3 BattleUtil::NormalizePositionToWorldPosition(glm::vec2 p, bool checkWalkable) {
  auto& corners = BattleManager::Instance()->Stage->BackgroundManager->WorldCorner;
  auto &first = corners.at(0), &last = corners.at(3);
  p = glm::clamp(p, 0.0f, 1.0f);
  // The z ends are swapped, so p.y grows from the last corner to the first. With corners (-5, 8)
  // and (5, -8) in x and z, p = (0.25, 0.75) gives x = -2.5 and z = 4.
  glm::vec3 position(glm::mix(first.x, last.x, p.x), 0, glm::mix(last.z, first.z, p.y));
  return checkWalkable ? GetNearestPosition(position) : position;
}

glm::vec3 BattleUtil::GetNearestPosition(glm::vec3 targetPos) {
  auto* grid = NavigationGrid::Find("Default");
  if (!grid) return targetPos;
  // Inside the room the nearest cell will do if it is walkable, whatever its tag; otherwise the
  // search goes to walkable cells of the room's ground, and without one the position comes back
  // unchanged.
  if (IsInRoom(targetPos)) {
    auto* cell = grid->Nearest(targetPos);
    if (cell && cell->walkable) return grid->ClosestPoint(*cell, targetPos);
  }
  // 1 is the tag of the room's own ground.
  auto* cell = grid->NearestWalkable(targetPos, 1);
  return cell ? grid->ClosestPoint(*cell, targetPos) : targetPos;
}

std::optional<glm::vec3> BattleUtil::GetNearestPositionWithCheckSphereRecursive(glm::vec3 pos, glm::vec3 dir,
                                                                                float radius, int depth,
                                                                                LayerMask layerMask) {
  // Steps on in a loop. Starting at depth 0 it makes at most 11 tries, and leaving the room ends
  // the search early; a depth above 10 tries nothing.
  for (; depth <= 10 && IsInRoom(pos); ++depth, pos += dir)
    if (IsPositionAvailable(pos, radius, layerMask)) return pos;
  return std::nullopt;
}

}  // namespace Korvane
