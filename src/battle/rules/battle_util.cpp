/*
 * Answers which side fights which by plain comparisons, and looks for free room with overlap
 * spheres. IsPositionAvailable is the test beneath both place searches here: one snaps to the
 * walkable grid and feels its way outward, the other walks back from an end point. The sides and
 * places need no object; the world camera given to the constructor serves WorldToUIPosition.
 */
#include "battle/rules/battle_util.h"

#include "engine/core/random.h"
#include "engine/draw/camera.h"
#include "framework/data/util/mathf_ext.h"

namespace Korvane {

BattleUtil::BattleUtil(Camera* world, Camera* ui) : _worldCamera(world), _uiCamera(ui) {}

glm::vec3 BattleUtil::WorldToUIPosition(glm::vec3 pos) const { return _worldCamera->WorldToScreen(pos); }

// ── Sides ──

E_Team BattleUtil::GetTargetTeamType(E_Team myTeam) {
  return myTeam == E_Team::Player ? E_Team::Enemy : E_Team::Player;
}

LayerMask BattleUtil::GetCollisionLayerByTargetTeam(E_Team targetTeam) {
  if (targetTeam == E_Team::Player) return LayerMaskTargetPlayer;
  return targetTeam == E_Team::Enemy ? LayerMaskTargetEnemy : LayerMaskDefault;
}

bool BattleUtil::IsTargetTag(E_Team myTeam, engine::Tag targetTag) {
  // Neutral differs from both sides, so either tag is a target for it; tags of other kinds never
  // are.
  if (targetTag == Tag::Enemy) return myTeam != E_Team::Enemy;
  return targetTag == Tag::Player && myTeam != E_Team::Player;
}

bool BattleUtil::IsTeamTag(E_Team myTeam, engine::Tag targetTag) {
  return (myTeam == E_Team::Player && targetTag == Tag::Player) ||
         (myTeam == E_Team::Enemy && targetTag == Tag::Enemy);
}

bool BattleUtil::IsTargetTeam(E_Team myTeam, E_Team targetTeam) {
  // Neutral may hit every team, its own included, while Player and Enemy never get Neutral as a
  // target.
  return myTeam == E_Team::Neutral || targetTeam == GetTargetTeamType(myTeam);
}

// ── Places ──

bool BattleUtil::IsPositionAvailable(glm::vec3 position, float radius, LayerMask layerMask) {
  if (layerMask == 0) layerMask = LayerMaskCharacter | LayerMaskFieldObjectWithUnwalkable;
  // The sphere's centre is lifted by 0.5, so with a radius below that it stays clear of whatever
  // lies at the position's own height.
  return Physics::OverlapSphere(position + glm::vec3(0, 0.5f, 0), radius, layerMask, Physics::Triggers::Met)
      .empty();
}

glm::vec3 BattleUtil::GetNearestPositionWithCheckSphere(glm::vec3 pos, float radius, int depth,
                                                        LayerMask layerMask) {
  auto nearest = GetNearestPosition(pos);
  if (IsPositionAvailable(nearest, radius, layerMask)) return nearest;
  std::optional<glm::vec3> best;
  int least = 0;
  for (glm::vec3 way : {glm::vec3(0, 0, 1), {0, 0, -1}, {-1, 0, 0}, {1, 0, 0}}) {
    auto found = GetNearestPositionWithCheckSphereRecursive(nearest + way, way, radius, depth, layerMask);
    if (!found) continue;
    // Rounding to whole units makes equally far finds tie, and a tie keeps the earlier direction:
    // 3 units towards -z beats 3 towards +x.
    int distance = MathfExt::RoundToEvenInt(glm::distance(*found, nearest));
    if (best && distance >= least) continue;
    best = found;
    least = distance;
  }
  return best.value_or(nearest);
}

glm::vec3 BattleUtil::GetAvailablePosition(glm::vec3 startPosition, glm::vec3 endPosition, float radius) {
  constexpr float step = 0.1f;
  float distance = glm::distance(startPosition, endPosition);
  auto way = distance > 0.00001f ? (startPosition - endPosition) / distance : glm::vec3(0);
  way.y = 0;
  // A distance of 0.55 gives 5 tries, from 0 to 0.4 off the end; under 0.1 there are none and the
  // start comes back untested.
  for (int i = 0, count = static_cast<int>(distance / step); i < count; ++i) {
    auto position = endPosition + way * (step * static_cast<float>(i));
    if (IsPositionAvailable(position, radius)) return position;
  }
  return startPosition;
}

glm::vec3 BattleUtil::GetRandomPositionWithinBounds(const Bounds& bounds) {
  float x = Random::Range(bounds.min.x, bounds.max.x);
  return {x, 0, Random::Range(bounds.min.z, bounds.max.z)};
}

glm::vec3 BattleUtil::GetPositionWithCharacterPosition(glm::vec3 bottomPosition, glm::vec3 topPosition,
                                                       E_CharacterPosition characterPosition) {
  if (characterPosition == E_CharacterPosition::Top) return topPosition;
  return characterPosition == E_CharacterPosition::Center ? (bottomPosition + topPosition) * 0.5f
                                                          : bottomPosition;
}

RayHit BattleUtil::RayCastTo(glm::vec3 origin, glm::vec3 dest, LayerMask layers, float maxDist) {
  return Physics::RayCast(origin, dest - origin, maxDist, layers, Physics::Triggers::Met);
}

RayHit BattleUtil::SphereCastTo(glm::vec3 origin, glm::vec3 dest, float radius, LayerMask layers,
                                float maxDist) {
  return Physics::SphereCast(origin, radius, dest - origin, maxDist, layers, Physics::Triggers::Met);
}

bool BattleUtil::GetRayCastReflectVector(glm::vec3 pos, glm::vec3 direction, LayerMask layerMask,
                                         glm::vec3& result) {
  // The ray sets out one direction length behind pos, so a surface that pos already touches can
  // still be met.
  auto hit = Physics::RayCast(pos - direction, direction, 10, layerMask, Physics::Triggers::Met);
  bool isNear = hit && glm::distance(hit.point, pos) < 5;
  // Written in either case. A direction of (0.6, 0, 0.8) against a normal of (-1, 0, 0) becomes
  // (-0.6, 0, 0.8).
  result = isNear ? glm::reflect(direction, hit.normal) : -direction;
  return isNear;
}

}  // namespace Korvane
