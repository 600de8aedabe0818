/*
 * Casts a beam from where the missile stands and works out its end anew on each update.
 * ShootInternal prepares hit box, range and height, then calls UpdateMissile, which OnFlight
 * repeats. UpdateMissile turns and moves the beam, measures how far it gets and passes the end to
 * the virtual SetPosition. There the base places the hit box, and the derived classes add their
 * lines and effects. Deactivate sets _isOff, which stops the updates until the next shot.
 */
#include "battle/missiles/go_missile_laser.h"

#include "battle/gimmicks/warning_attack_guide_manager.h"
#include "battle/missiles/go_collision_attacker.h"
#include "battle/missiles/missile_shooter.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/battle_util.h"
#include "battle/rules/collision_event_handler.h"
#include "battle/rules/directions.h"
#include "data/characters/units.h"
#include "data/skills/data_missile_script.h"
#include "engine/core/random.h"

namespace Korvane {

REGISTER_COMPONENT(GoMissileLaserBase);
REGISTER_COMPONENT(GoMissileLaser);
REGISTER_COMPONENT(GoMissileLaserAlt);

namespace {

constexpr LayerMask walls = MaskOf(Layer::Wall, Layer::WallBottom);
constexpr float wayWidth = 0.5f;

// Half of the target's own.
float RadiusOf(const Object& target) {
  // The capsule may sit on the target or on its parent. With none, 0 lets the beam reach the
  // target's position itself.
  auto* capsule = target.Get<CapsuleCollider>();
  if (!capsule && target.Parent()) capsule = target.Parent()->Get<CapsuleCollider>();
  return capsule ? capsule->radius * 0.5f : 0;
}

void Face(Object& object, glm::vec3 direction) {
  // Without a direction there is nothing to look at, so the object keeps its rotation.
  if (UnitOf(direction) != glm::vec3(0)) object.LookAt(object.Position() + direction);
}

}  // namespace

void GoMissileLaserBase::OnAwake() {
  if (_hitEffectRoot) _hitEffectRoot->SetActive(false);
  if (!_hitBox) _hitBox = Host().GetInChildren<GoCollisionAttacker>(true);
  if (!_hitBox) return;
  _capsuleCollider = _hitBox->Get<CapsuleCollider>();
  // The hit box's handler takes the place of the missile's own, so that Clear in the base stops
  // and deactivates the one that is hit by the beam.
  if (auto* handler = _hitBox->Get<Korvane::CollisionEventHandler>()) {
    _collisionEventHandler = handler;
    handler->GetCollider();
  }
}

Task<> GoMissileLaserBase::ShowWarningAsync() {
  // The line runs beside the base's warning, and only the latter is waited for.
  ShowWayAsync().Forget();
  return GoMissileBase::ShowWarningAsync();
}

Task<> GoMissileLaserBase::ShowWayAsync() {
  auto battle = BattleManager::Instance();
  if (!battle || !battle->WaringGuide) co_return;
  auto life = Life();
  auto way = co_await battle->WaringGuide->SpawnLine(Host(), wayWidth, walls, 0, 0, 0);
  // The shot may have begun or ended while the line was being made. HideWay has then already run
  // and would miss it, so it is hidden here.
  if (way && (life.IsOver() || _isFlying))
    way->Hide();
  else
    _way = way;
}

void GoMissileLaserBase::HideWay() {
  // Called at the shot and again in Clear; the exchange makes the second call harmless.
  if (auto* way = std::exchange(_way, nullptr).Get()) way->Hide();
}

void GoMissileLaserBase::Clear() {
  HideWay();
  GoMissileBase::Clear();
}

void GoMissileLaserBase::ShootInternal() {
  HideWay();
  if (_hitBox)
    _hitBox->Initialize(DamageParam(), KnockBackPower(),
                        [this](engine::Tag tag) { return IsTargetTag(tag); });
  // Reset before the base is called, because the base may end the beam at once, and that must not
  // be undone.
  _isOff = false;
  GoMissileBase::ShootInternal();
  // An ended beam must not be drawn again by the update below.
  if (_flagDestroyed) return;
  _maxDistance = Master().UseAbsDistance == 1
                     ? ConvertIntToDistance(Random::Range(Master().DistanceMin, Master().DistanceMax))
                     : 50;
  // Remembered because a parent is followed in x and z only.
  _initHeight = Host().Position().y;
  // Places the beam at once, without waiting for the first flight step.
  UpdateMissile();
}

LayerMask GoMissileLaserBase::TargetLayers() const {
  // EnemyOnly looks for field objects whatever the team; otherwise the team decides whom the beam
  // can meet.
  if (_penetrationType == PenetrationType::EnemyOnly) return BattleUtil::LayerMaskFieldObject;
  if (MyTeam == E_Team::Player) return BattleUtil::LayerMaskTargetEnemy;
  return MyTeam == E_Team::Enemy ? BattleUtil::LayerMaskTargetPlayer : BattleUtil::LayerMaskDefault;
}

void GoMissileLaserBase::UpdateMissile() {
  if (_isOff) return;
  auto& object = Host();
  // Turning to the target comes first, so a parent whose direction is followed has the last word.
  if (_target && _selfUpdateTarget) Face(object, Level(_target->Position() - object.Position()));
  if (_parent && _updateType != UpdateType::None) {
    auto position = _parent->Position();
    object.SetPosition({position.x, _initHeight, position.z});
    if (_updateType == UpdateType::ParentPositionWithDirection) Face(object, _parent->Forward());
  }

  auto from = object.Position(), forward = object.Forward();
  float toTarget = std::numeric_limits<float>::max();
  if (_stopAtTarget && _target) toTarget = glm::distance(from, _target->Position()) - RadiusOf(*_target);
  // The nearest limit wins. With a range of 50, a target 12 away whose capsule radius is 0.5 gives
  // 11.75, and a wall at 8 shortens that to 8.
  float length = std::min(toTarget, _maxDistance);
  constexpr auto met = Physics::Triggers::Met;
  if (auto wall = Physics::RayCast(from, forward, _maxDistance, walls, met))
    length = std::min(length, wall.distance);
  if (_penetrationType != PenetrationType::All) {
    // Cast only as far as the length found so far, so nobody behind a wall is hit.
    auto hits = Physics::RayCastAll(from, forward, length, TargetLayers(), met);
    // So many hits are passed before one stops the beam: with 2 it ends at hits[2], the third.
    // This relies on the hits being in order of distance. A negative number counts as 0.
    auto passed = static_cast<size_t>(std::max(0, Master().Penetration));
    if (hits.size() > passed) {
      auto& hit = hits[passed];
      SetPosition(hit.point, std::min(toTarget, hit.distance), true, hit.normal);
      return;
    }
  }
  // An end at a wall or in the open isn't a hit, so _hitEffectRoot stays hidden there. The forward
  // direction stands in for the normal.
  SetPosition(from + forward * length, length, false, forward);
}

void GoMissileLaserBase::SetPosition(glm::vec3 endPos, float distance, bool isHit, glm::vec3 hitNormal) {
  if (_hitEffectRoot) {
    _hitEffectRoot->SetPosition(endPos);
    _hitEffectRoot->SetActive(isHit);
  }
  if (!_hitBox) return;
  auto& box = _hitBox->Host();
  box.SetPosition(endPos);
  // The box sits at the far end and looks back, so its z axis runs towards the start of the beam.
  Face(box, Host().Position() - endPos);
  if (!_capsuleCollider) return;
  float reach = box.LocalPosition().z;
  _capsuleCollider->height = reach;
  // With a reach of 10 the centre is at 4.5. A capsule lying along z then spans -0.5 to 9.5: half
  // a unit beyond the end, and as much short of the start.
  _capsuleCollider->center = {0, 0, reach * 0.5f - 0.5f};
}

glm::vec3 GoMissileLaserBase::GetHitBoxPosition() const {
  return _hitBox ? _hitBox->Host().Position() : Host().Position();
}

Task<> GoMissileLaserBase::CoroutineLifeTimeComplete() {
  co_await Life().NextFrame();
  Deactivate();
}

void GoMissileLaserBase::DestroyProcess(E_MissileDestroyType destroyType, bool immediate) {
  if (!Alive() || _flagDestroyed) return;
  _flagDestroyed = true;
  if (!immediate) {
    BattleUtil::CreateEffectAsync(Master().DestroyEffect, GetHitBoxPosition(), 2).Forget();
    DestroyMissile(destroyType);
  }
  // The beam goes dark before EndUse, which hands the missile back and may lead to a new shot.
  Deactivate();
  EndUse();
}

void GoMissileLaserBase::DestroyMissile(E_MissileDestroyType destroyType) {
  if (Master().DestroyMissileScript.empty() || !IsDestroyTypeMatched(destroyType)) return;
  auto damage = DamageParam();
  // The child starts at the far end of the beam, not where the missile stands, and keeps its
  // direction.
  MissileShooter()
      ->ShootAsync({.ShootPos = GetHitBoxPosition(),
                    .Direction = Host().Forward(),
                    .MissileScript = std::make_shared<DataMissileScript>(Master().DestroyMissileScript),
                    .DamageParameter = damage->Copy(&Host(), damage->AttackRate),
                    .Team = MyTeam})
      .Forget();
}

// ── With several points ──

void GoMissileLaser::OnAwake() {
  GoMissileLaserBase::OnAwake();
  // Lines given in the settings are kept; the children are searched only when there are none.
  if (!_lineRenderers.empty()) return;
  LogTrace("Finding line renderers : {}", Host().Name());
  for (auto* line : Host().GetAllInChildren<LineRenderer>(true)) _lineRenderers.emplace_back(line);
}

void GoMissileLaser::SetPosition(glm::vec3 endPos, float distance, bool isHit, glm::vec3 hitNormal) {
  GoMissileLaserBase::SetPosition(endPos, distance, isHit, hitNormal);
  // At least two points, or the division by count - 1 below would be by zero. With 5 points and a
  // distance of 20 they lie at 0, 5, 10, 15 and 20.
  int count = std::max(_posCount, 2);
  for (auto& line : _lineRenderers) {
    if (!line) continue;
    // Local points along z turn and move with the missile.
    line->inWorld = false;
    line->points.resize(static_cast<size_t>(count));
    for (int i = 0; i < count; ++i)
      line->points[static_cast<size_t>(i)] = {
          0, 0, static_cast<float>(i) * distance / static_cast<float>(count - 1)};
  }
}

// ── With a changing material ──

void GoMissileLaserAlt::OnAwake() {
  GoMissileLaserBase::OnAwake();
  // The base has to run first, as it may be what finds _hitBox.
  if (!HitEffect && _hitBox) HitEffect = _hitBox->Host().Find("hit");
  _laser = Get<LineRenderer>();
  for (auto* effect : Host().GetAllInChildren<ParticleSystem>(true)) _effects.emplace_back(effect);
  if (!HitEffect) return;
  for (auto* effect : HitEffect->GetAllInChildren<ParticleSystem>(true)) _hit.emplace_back(effect);
}

void GoMissileLaserAlt::ShootInternal() {
  GoMissileLaserBase::ShootInternal();
  // Ends the material changes of an earlier shot before new ones start.
  CleanUp();
  if (!_laser) return;
  for (auto& animation : _materialAnimationInfos) {
    float length = animation.AnimationCurve.EndTime();
    if (animation.PropertyName.empty() || animation.AnimationCurve.Keys.empty()) continue;
    // The value runs from 0 to the curve's end in as many seconds, so the curve plays in its own
    // time. The tween refers to the entry in _materialAnimationInfos, which must not be moved or
    // removed while it runs.
    for (auto* material : _laser->OwnMaterials())
      _tweeners.push_back(Tween::Value(*this, 0.0f, length, length, [material, &animation](float time) {
        material->Set(animation.PropertyName, animation.AnimationCurve.At(time));
      }));
  }
}

void GoMissileLaserAlt::SetPosition(glm::vec3 endPos, float distance, bool isHit, glm::vec3 hitNormal) {
  GoMissileLaserBase::SetPosition(endPos, distance, isHit, hitNormal);
  auto from = Host().Position();
  if (_laser) {
    _laser->SetEnabled(true);
    // World points, both at _positionYOverride, keep the line level whatever the height of the two
    // ends.
    _laser->inWorld = true;
    _laser->points = {{from.x, _positionYOverride, from.z}, {endPos.x, _positionYOverride, endPos.z}};
  }
  if (!HitEffect) return;
  glm::vec3 end{endPos.x, _positionYOverride, endPos.z};
  HitEffect->SetPosition(end + hitNormal * HitOffset);
  // Without a hit the normal is the beam's own direction, so the effect looks onward along it.
  if (isHit && useLaserRotation)
    HitEffect->SetRotation(Host().Rotation());
  else
    HitEffect->LookAt(end + hitNormal);
  // This runs on every update, so effects that are already playing are left alone and not
  // restarted.
  for (auto& effect : _hit)
    if (effect && !effect->IsPlaying()) effect->Play();
}

void GoMissileLaserAlt::Deactivate() {
  GoMissileLaserBase::Deactivate();
  // SetPosition switches the line on again at the next shot.
  if (_laser) _laser->SetEnabled(false);
  for (auto& effect : _effects)
    if (effect && effect->IsPlaying()) effect->Stop();
  CleanUp();
}

void GoMissileLaserAlt::CleanUp() {
  for (auto& tween : _tweeners) tween.Kill();
  _tweeners.clear();
}

}  // namespace Korvane
