/*
 * Throws a missile along an arc and ends it where it comes down. The target given at the start
 * only serves to work out how far to throw; the shot then replaces it with the real landing point,
 * which the warning and the flight both use. A coroutine moves the object once a frame until it
 * touches the ground or has covered the way.
 */
#include "battle/missiles/go_missile_parabola.h"

#include "battle/room/battle_time.h"
#include "battle/rules/directions.h"
#include "engine/core/random.h"
#include "framework/data/util/parabola_sampler.h"

namespace Korvane {

REGISTER_COMPONENT(GoMissileParabola);

void GoMissileParabola::OnInitialized(std::optional<glm::vec3> targetPos) {
  if (targetPos) _targetPosition = *targetPos;
}

// Hundredths of a unit, or ‰ of the way to the target.
float GoMissileParabola::Distance() const {
  // With DistanceMin 200, DistanceMax 600 and a progress of 0.5, an even division chooses 400: 4
  // units when absolute, otherwise 0.4 of the way to the target.
  auto& row = Master();
  auto least = static_cast<float>(row.DistanceMin), most = static_cast<float>(row.DistanceMax);
  float chosen = row.DistanceDivision == 1
                     ? least + (most - least) * glm::clamp(_shotIndexProgress, 0.0f, 1.0f)
                     : static_cast<float>(Random::Range(row.DistanceMin, row.DistanceMax));
  if (row.UseAbsDistance == 1) return chosen * 0.01f;
  return glm::length(Level(_targetPosition - Host().Position())) * chosen * 0.001f;
}

void GoMissileParabola::ShootInternal() {
  // Must be read first, since _targetPosition is overwritten two lines below and a relative
  // distance is measured to the old one.
  float distance = Distance();
  auto position = Host().Position(), way = Host().Forward() * distance;
  _targetPosition = {position.x + way.x, way.y, position.z + way.z};
  if (Master().WarningTime > 0) ShowLandingWarningAsync(_targetPosition).Forget();
  GoMissileBase::ShootInternal();
  if (_flagDestroyed) return;
  if (Master().CustomParam1 >= 1)
    Start(Fly(static_cast<float>(Master().CustomParam1) * 0.01f, glm::clamp(distance / 6, 0.1f, 1.0f)))
        .Forget();
  else
    Start(Fly(glm::clamp(distance / 12 * 40, 15.0f, 40.0f), 1)).Forget();
}

Routine GoMissileParabola::Fly(float gravity, float speedFactor) {
  auto& object = Host();
  ParabolaSampler arc(object.Position(), _targetPosition, gravity, 1);
  float length = glm::length(Level(_targetPosition - object.Position()));
  float speed = StartSpeed(), travelled = 0;
  while (travelled <= length) {
    co_await NextFrame();
    float delta = BattleTime::GetDeltaTime(MyTeam);
    speed = Accelerate(speed, delta);
    travelled += speedFactor * WayOf(speed, delta);
    // Without any length the progress would be a division by zero, so the missile ends where it
    // stands.
    if (length <= 0) break;
    auto old = object.Position(), next = arc.SampleByProgress(travelled / length);
    object.SetPosition(next);
    if (BattleTime::GetTimeScale(MyTeam) > 0.2f && next != old) object.LookAt(next + (next - old));
    // It may be shot from the ground, where it rises hardly at all while time is slow.
    if (next.y > 0.05f || next.y >= old.y) continue;
    object.SetPosition({next.x, 0, next.z});
    EffectAsync(Master().ObstacleCollisionEffect, object.Position(), 1).Forget();
    break;
  }
  auto end = object.Position();
  object.SetPosition({end.x, 0.01f, end.z});
  DestroyProcess(E_MissileDestroyType::LifeTimeEnd, false);
}

}  // namespace Korvane
