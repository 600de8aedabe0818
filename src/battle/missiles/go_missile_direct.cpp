/*
 * Sets a missile down at a strike place chosen when it is shot, and lets it sink onto that place
 * from above if it has a start speed. ShootAsync fixes the place and the starting height, then
 * hands over to the base. ShootInternal switches on the collision handler that OnInitialized had
 * switched off. OnFlight then lowers the missile until it lands and ends it there; without speed
 * it stays put.
 */
#include "battle/missiles/go_missile_direct.h"

#include "battle/room/battle_manager.h"
#include "battle/rules/collision_event_handler.h"
#include "battle/rules/directions.h"
#include "battle/stage/stage_background_manager.h"
#include "battle/stage/stage_manager.h"
#include "data/characters/units.h"
#include "engine/core/random.h"

namespace Korvane {

REGISTER_COMPONENT(GoMissileDirect);

namespace {
// Against the camera's view, at 45 degrees.
constexpr glm::vec3 upAndBack{0, 0.70710677f, 0.70710677f};
}  // namespace

void GoMissileDirect::OnInitialized(std::optional<glm::vec3> targetPos) {
  _targetPos = targetPos.value_or(Host().Position());
  _currentSpeed = 0;
  CollisionHandler()->Deactivate();
}

Task<> GoMissileDirect::ShootAsync() {
  _resultPosition = ChoosePlace();
  _currentSpeed = static_cast<float>(_data->SpeedStart());
  // The offset lies along upAndBack, so the fall in OnFlight leads back to the place: about 21.2
  // units of way. At speed 1000, which is 10 units per second, that takes some 2.1 seconds without
  // acceleration.
  Host().SetPosition(_currentSpeed > 0 ? _resultPosition + glm::vec3(0, 15, 15) : _resultPosition);
  return GoMissileBase::ShootAsync();
}

glm::vec3 GoMissileDirect::ChoosePlace() {
  auto& row = Master();
  if (row.UpdateTarget == 1)
    if (auto* target = FindTarget()) _targetPos = target->Position();
  bool isAtTarget = _data->MissileType == E_MissileLogicType::DirectTarget;
  auto place = isAtTarget ? _targetPos : Host().Position();
  if (_data->SpawnPositionType == E_MissileSpawnPosition::Bottom) place.y = 0;
  if (_data->SpawnPositionType == E_MissileSpawnPosition::Top) place.y = 1;
  if (row.UseAbsDistance == 1)
    place = GetRandomPos(place, ConvertIntToDistance(row.DistanceMin), ConvertIntToDistance(row.DistanceMax));
  if (row.UseCustomPosition == 1)
    place += Host().Rotation() * glm::vec3(row.CustomPositionX, row.CustomPositionY, row.CustomPositionZ);
  return place;
}

glm::vec3 GoMissileDirect::GetRandomPos(glm::vec3 center, float distanceMin, float distanceMax) const {
  auto battle = BattleManager::Instance();
  if ((distanceMin <= 0 && distanceMax <= 0) || !battle || !battle->Stage) return center;
  auto room = battle->Stage->BackgroundManager->WorldBound;
  // The cap at the room's longer side may not fall below the minimum, or the range would be
  // reversed. In a room of 20 by 12, 3 to 50 becomes 3 to 20.
  distanceMax = std::max(distanceMin, std::min(distanceMax, std::max(room.Size().x, room.Size().z)));
  glm::vec3 place;
  for (int i = 0; i < 11; ++i) {
    auto way =
        Turned(Host().Forward(), Random::Range(0.0f, 360.0f)) * Random::Range(distanceMin, distanceMax);
    place = {center.x + way.x, way.y, center.z + way.z};
    if (room.Contains(place)) return place;
  }
  // After eleven misses the last try is pushed into the room, so it may lie nearer than
  // distanceMin.
  return glm::clamp(place, room.min, room.max);
}

void GoMissileDirect::ShootInternal() {
  CollisionHandler()->Activate();
  GoMissileBase::ShootInternal();
  if (_currentSpeed > 0) _currentSpeed = static_cast<float>(_data->SpeedStart());
}

void GoMissileDirect::OnFlight(float delta) {
  if (_currentSpeed <= 0) return;
  _currentSpeed = Accelerate(_currentSpeed, delta);
  auto place = Host().Position() - upAndBack * (delta * _currentSpeed * 0.01f);
  bool hasLanded = place.y <= 0.05f;
  if (hasLanded) place.y = 0;
  Host().SetPosition(place);
  if (hasLanded) DestroyProcess(E_MissileDestroyType::LifeTimeEnd, false);
}

}  // namespace Korvane
