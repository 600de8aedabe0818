/*
 * Chooses where the hero should go next by trying out short straight walks against what threatens
 * him. NextStep refreshes the list of shots, rates standing still, and only if that is bad
 * compares twelve directions. SafeSeconds gives the ratings, looking at shots where they will be
 * and at red ground as it is now. The speed of a shot comes from two looks in a row, so the same
 * object has to be kept and asked again and again during a fight.
 */
#include "app/journey/steps/careful_hero.h"

#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/gimmicks/go_trap_ground.h"
#include "battle/gimmicks/warning_attack_guides.h"
#include "battle/missiles/go_missile_laser.h"
#include "battle/missiles/missile_manager.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/stage/enemy_manager.h"
#include "engine/navigation/navigation_grid.h"

namespace Korvane {
namespace {

// Also the dividing line in SafeSeconds' answers: above it, no shot hits and the walk ends off red
// ground.
constexpr double outlook = 0.8;  // seconds
constexpr float bodyRadius = 0.5f;
constexpr float beamRadius = 0.35f;  // with some room to spare

glm::vec3 OnGround(glm::vec3 place) { return {place.x, 0, place.z}; }

// The nearest point is kept within the segment. From x 0 to x 4, a place at x 6 gives a share of
// 24 / 16, cut to 1, and so a distance of 2. Here length is the squared length; when it is zero,
// the distance to the start counts.
float DistanceToLine(glm::vec3 place, glm::vec3 from, glm::vec3 to) {
  auto way = to - from;
  float length = glm::dot(way, way);
  float share = length > 0 ? std::clamp(glm::dot(place - from, way) / length, 0.0f, 1.0f) : 0;
  return glm::distance(place, from + way * share);
}

// A thin line still counts as wide as a beam: width 0.2 reaches 0.35 + 0.5 = 0.85 from its middle,
// width 1 reaches 1.0. Fewer than two points cover nothing.
bool Covers(const LineRenderer& line, glm::vec3 place) {
  for (size_t i = 1; i < line.points.size(); ++i)
    if (DistanceToLine(OnGround(place), OnGround(line.points[i - 1]), OnGround(line.points[i])) <
        std::max(line.width / 2, beamRadius) + bodyRadius)
      return true;
  return false;
}

// Measured in the fan's own space, where its radius is 1 and its middle points along y. Ten
// degrees are added on either side, so an opening of 90 covers up to 55 from the middle.
bool Covers(const GroundFan& fan, glm::vec3 place) {
  auto local = fan.Host().ToLocal(place);
  float angle = glm::degrees(std::abs(std::atan2(local.x, local.y)));
  return glm::length(glm::vec2(local)) < 1 && angle < fan.overrides.Get<float>("_Angle", 90) / 2 + 10;
}

// How far the place lies outside the box on each axis, negative within it. Height is left out, and
// a place less than a body's radius from the edge is covered.
bool Covers(const WorldVisual& mark, glm::vec3 place) {
  auto bounds = mark.WorldBounds();
  auto off = glm::abs(place - bounds.Center()) - bounds.Size() * 0.5f;
  return std::max(off.x, off.z) < bodyRadius;
}

// A trap counts whatever state it is in, from less than 1.0 away.
bool HasSpikes(glm::vec3 place) {
  constexpr float trapRadius = 0.5f;
  return std::ranges::any_of(Object::FindAll<GoTrapGround>(), [&](auto* trap) {
    return glm::distance(OnGround(trap->Host().Position()), OnGround(place)) < trapRadius + bodyRadius;
  });
}

bool IsInBeam(glm::vec3 place) {
  return std::ranges::any_of(Object::FindAll<GoMissileLaserBase>(), [&](auto* beam) {
    return beam->MyTeam == E_Team::Enemy && !beam->IsDestroyed() &&
           DistanceToLine(OnGround(place), OnGround(beam->Host().Position()),
                          OnGround(beam->GetHitBoxPosition())) < beamRadius + bodyRadius;
  });
}

bool IsGroundRed(glm::vec3 place) {
  if (HasSpikes(place) || IsInBeam(place)) return true;
  for (auto* warning : Object::FindAll<WarningAttackGuideBase>())
    for (auto* mark : warning->Host().GetAllInChildren<WorldVisual>()) {
      // The overload is chosen by static type, so without these casts lines and fans would be
      // measured by their boxes.
      auto* line = dynamic_cast<LineRenderer*>(mark);
      auto* fan = dynamic_cast<GroundFan*>(mark);
      if (line ? Covers(*line, place) : fan ? Covers(*fan, place) : Covers(*mark, place)) return true;
    }
  return false;
}

// Without a grid or a cell the place is not free, so the hero isn't sent off the map.
bool IsFree(glm::vec3 place) {
  auto* grid = NavigationGrid::Find("Default");
  auto* cell = grid ? grid->CellAt(place) : nullptr;
  return cell && cell->walkable;
}

}  // namespace

void CarefulHero::LookAtShots() {
  constexpr float shotRadius = 0.4f;
  // The old places are taken out and the map filled anew, so shots that are gone drop out by
  // themselves.
  auto before = std::exchange(_seen, {});
  double seconds = Time::Now() - std::exchange(_lookedAt, Time::Now());
  _shots.clear();
  auto note = [&](const Object& object, float radius) {
    auto place = OnGround(object.Position());
    _seen[object.Id()] = place;
    auto last = before.find(object.Id());
    // A shot seen for the first time is taken to stand still until the next look. One that moved
    // 0.5 in 0.1 seconds gets a way of 5 a second. Two looks at the same moment would otherwise
    // divide by zero.
    bool isKnown = last != before.end() && seconds > 0;
    auto way = isKnown ? (place - last->second) / static_cast<float>(seconds) : glm::vec3(0);
    _shots.push_back({place, way, radius});
  };
  auto battle = BattleManager::Instance();
  for (auto& missile : battle->MissileManager->FieldMissiles())
    if (missile && missile->MyTeam == E_Team::Enemy && !missile->IsDestroyed())
      note(missile->Host(), shotRadius);
  for (auto& enemy : battle->EnemyManager->FieldEnemies())
    if (enemy && enemy->IsBoss() && !enemy->IsDie()) note(enemy->Host(), enemy->ColliderRadius);
}

bool CarefulHero::IsInDanger(glm::vec3 place, double seconds) const {
  return std::ranges::any_of(_shots, [&](auto& shot) {
    return glm::distance(OnGround(place), shot.place + shot.way * static_cast<float>(seconds)) <
           shot.radius + bodyRadius;
  });
}

// A hit by a shot returns its time, 0.1 to 0.8. Otherwise the walk is searched backwards for red
// ground, so what is found is the last red on the way: at 0.8 it returns 0.8, at 0.4 it returns
// 1.2, and with none 1.6.
double CarefulHero::SafeSeconds(glm::vec3 from, glm::vec3 way) const {
  constexpr double glance = 0.1;
  for (double seconds = glance; seconds <= outlook; seconds += glance)
    if (IsInDanger(from + way * static_cast<float>(seconds), seconds)) return seconds;
  // Of the ways out of red ground the shortest is the best.
  for (double seconds = outlook; seconds > 0; seconds -= 2 * glance)
    if (IsGroundRed(from + way * static_cast<float>(seconds))) return 2 * outlook - seconds;
  return 2 * outlook;
}

std::optional<glm::vec3> CarefulHero::NextStep() {
  constexpr int directions = 12;
  constexpr float strikingReach = 2.2f, shootingReach = 6;
  auto battle = BattleManager::Instance();
  auto* hero = battle->PlayerManager->ControlHero();
  auto* enemy = hero ? battle->EnemyManager->GetClosestCharacter(hero->Position()) : nullptr;
  if (!enemy) return std::nullopt;
  LookAtShots();
  auto from = hero->Position(), toEnemy = OnGround(enemy->Position() - from);
  double staying = SafeSeconds(from, {});
  // Standing is fine, so he moves only to come within reach, and only if the approach is as free
  // of danger.
  if (staying > outlook) {
    bool isNear = glm::length(toEnemy) < (hero->IsLongRangeWeaponType() ? shootingReach : strikingReach);
    // When near there is no direction to work out, which also keeps normalize from a zero vector.
    auto approach = isNear ? glm::vec3(0) : glm::normalize(toEnemy) * hero->MoveSpeed();
    return isNear || SafeSeconds(from, approach) <= outlook ? std::nullopt : std::optional(enemy->Position());
  }
  std::optional<glm::vec3> best;
  // A direction has to beat standing still; if none does, the answer is empty and he stays.
  double longest = staying;
  for (int i = 0; i < directions; ++i) {
    float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / directions;
    auto way = glm::vec3(std::sin(angle), 0, std::cos(angle)) * hero->MoveSpeed();
    // Two points stand for the whole way, 0.3 and 0.8 seconds out.
    if (!IsFree(from + way * 0.3f) || !IsFree(from + way * static_cast<float>(outlook))) continue;
    double safe = SafeSeconds(from, way);
    if (safe <= longest) continue;
    longest = safe;
    // The goal is half a second off: 2 units at a speed of 4.
    best = from + way * 0.5f;
  }
  return best;
}

}  // namespace Korvane
