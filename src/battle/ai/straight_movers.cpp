/*
 * Moves somebody by a direction, a target or a position, with no path asked for. Each kind calls
 * BeginMove, sets its counters anew and then, tick by tick, moves and checks its limits of time
 * and distance. What is tied to one run is subscribed into _disposable. The charge and the stroll
 * don't end at an obstacle that is reported to OnCollisionObstacle, but turn there and change
 * their speed.
 */
#include "battle/ai/nc_move_base.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/collision_event_handler.h"
#include "battle/rules/directions.h"
#include "engine/core/random.h"
#include "engine/physics/contact.h"

// Those who move without looking for a way.
namespace Korvane {
namespace {

struct NcMoveDirection final : NcMoveBase {
  MIXED_RECORD(NcMoveDirection)
  FIELDS_AFTER(NcMoveBase, (E_MoveStopTypeForAI, StopType), (float, MoveSpeedRate, 1.0f),
               (glm::vec3, Direction, 0.0f), (float, TargetDistance, 1.0f), (float, StopTime))

 protected:
  void OnStarted() override {
    if (BeginMove()) _curTime = _currentDistance = 0;
  }
  void OnTick() override {
    Move(Direction, MoveSpeedRate);
    // A StopTime of 0 sets no limit. Where there is one, it holds for each StopType.
    if (StopTime > 0 && (_curTime += TeamDelta()) > StopTime) return End();
    // The distance is reckoned from the speed, not measured, so it grows even while something
    // blocks the way. At speed 2, rate 1.5 and ticks of 0.1 s, each adds 0.3, and a TargetDistance
    // of 1 is reached in the fourth.
    _currentDistance += Agent()->MoveSpeed() * MoveSpeedRate * TeamDelta();
    if (_currentDistance >= TargetDistance && StopType != E_MoveStopTypeForAI::Time) End();
  }

 private:
  float _curTime = 0, _currentDistance = 0;
};
REGISTER_MIXED_RECORD(NcMoveDirection);

struct NcMoveToTargetDirecton final : NcMoveBase {
  MIXED_RECORD(NcMoveToTargetDirecton)
  FIELDS_AFTER(NcMoveBase, (E_TargetForAI, TargetTeam), (E_MoveStopTypeForAI, StopType),
               (float, MoveSpeed, 1.0f), (float, TargetTime, 2.0f), (bool, IsDirection4Only),
               (float, StopByDistance, 1.0f), (float, RecalculatePathTime))

 protected:
  void OnStarted() override {
    if (!BeginMove()) return;
    if (!Character()) return End();
    _curTime = _sinceLook = 0;
    Aim();
    // Aim ends the task if there is no living target; nothing may be subscribed for a run that is
    // over.
    if (!IsRunning()) return;
    BattleManager::Instance()->OnSwapCharacter.Subscribe([this](auto&) { Aim(); }).AddTo(_disposable);
  }
  void OnTick() override {
    if (!IsTargetAlive()) return End();
    Move(_direction, MoveSpeed);
    // With 0 the direction from the start is kept, even if the target walks off. Otherwise the new
    // one counts from the next tick, as this tick has moved already.
    if (RecalculatePathTime > 0 && (_sinceLook += TeamDelta()) > RecalculatePathTime) {
      _direction = TargetDirection();
      _sinceLook = 0;
    }
    if (TargetTime > 0 && StopType != E_MoveStopTypeForAI::Distance && (_curTime += TeamDelta()) > TargetTime)
      return End();
    if (StopType != E_MoveStopTypeForAI::Time &&
        glm::distance(Agent()->Position(), _target->Position()) <= StopByDistance)
      End();
  }

 private:
  void Aim() {
    _target = BattleUtil::GetTargetForAI(TargetTeam, Agent().Get());
    if (!IsTargetAlive()) return End();
    _direction = UnitOf(TargetDirection());
  }
  bool IsTargetAlive() const {
    // A target that isn't a character can't die, so it counts as alive for as long as it exists.
    auto* character = dynamic_cast<GoCharacterBase*>(_target.Get());
    return _target && !(character && character->IsDie());
  }
  glm::vec3 TargetDirection() const {
    auto way = _target->Position() - Agent()->Position();
    // Sets the shorter of the two axes to zero: a way of 3 in x and -1 in z becomes 3 in x alone.
    // If both are equal, x is dropped.
    if (IsDirection4Only) (std::abs(way.x) > std::abs(way.z) ? way.z : way.x) = 0;
    return way;
  }

  Ptr<BattleFieldObject> _target;
  glm::vec3 _direction{0};
  float _curTime = 0, _sinceLook = 0;
};
REGISTER_MIXED_RECORD(NcMoveToTargetDirecton);

// Glides there, whatever its own speed.
struct NcMoveToPosition final : NcMoveBase {
  MIXED_RECORD(NcMoveToPosition)
  FIELDS_AFTER(NcMoveBase, (glm::vec3, Position, 0.0f), (float, SpeedRate, 5.0f),  // units a second
               (float, DistanceThreshold, 0.5f), (bool, IsStopByTime, true), (float, StopTime, 5.0f))

 protected:
  void OnStarted() override {
    if (!BeginMove()) return;
    _target = BattleUtil::GetNearestPositionWithCheckSphere(Position, 0.3f);
    _curTime = 0;
    // A rate of 0 means no glide: it is put there at once.
    if (SpeedRate != 0) return;
    Agent()->Host().SetPosition(_target);
    End();
  }
  void OnTick() override {
    auto way = _target - Agent()->Position();
    float distance = glm::length(way);
    // Comes before the division below, which a distance of 0 must not reach.
    if (distance <= DistanceThreshold) return End();
    // The share of the way is capped at 1, so it can't overshoot. With 0.6 left at 5 units a
    // second, a tick of 0.1 s covers 0.5, while one of 0.2 s would cover 1 and so lands on the
    // target. Who is held still doesn't glide, but the time below runs on.
    if (CanMove())
      Agent()->Host().SetPosition(Agent()->Position() +
                                  way * std::min(1.0f, TeamDelta() * SpeedRate / distance));
    if (LookAtDirection) Agent()->LookAtUpdate(_target);
    if (IsStopByTime && (_curTime += TeamDelta()) > StopTime) End();
  }

 private:
  glm::vec3 _target{0};
  float _curTime = 0;
};
REGISTER_MIXED_RECORD(NcMoveToPosition);

// A charge that bounces off walls.
struct NcRunForward final : NcMoveBase {
  MIXED_RECORD(NcRunForward)
  FIELDS_AFTER(NcMoveBase, (float, SpeedRate, 3.0f), (float, SpeedRateMin, 1.0f), (float, SpeedRateMax, 5.0f),
               (float, SpeedRateAccel),        // a second
               (float, RunDistance, 3000.0f),  // in 0.01 of a unit
               (bool, IsStopByDamage, true),   // and fails then
               (bool, EnableStopTime, true), (float, CheckStopTime, 3.0f), (bool, IsReflectDirection, true),
               (float, CustomAngle), (bool, IsBackward))

 protected:
  void OnStarted() override {
    if (!BeginMove()) return;
    if (Enemy()) Enemy()->IsSuperArmor = true;
    _speedRate = SpeedRate;
    _curTime = _way = 0;
    _lastPosition = Agent()->Position();
    if (IsStopByDamage && Agent()->CollisionHandler())
      Agent()
          ->CollisionHandler()
          ->OnCollisionDamageEvent.Subscribe([this](auto*) { End(false); })
          .AddTo(_disposable);
    EveryStep().Subscribe([this](Unit) { Step(); }).AddTo(_disposable);
    _direction = Level(Turned(Agent()->Host().Forward(), CustomAngle));
    _dash.Open(Character().Get());
  }
  void OnTick() override {
    // Until the dash begins there is neither movement nor time, so CheckStopTime counts from the
    // first move.
    if (!_dash.CanMove()) return;
    Move(UnitOf(_direction) * (IsBackward ? -1.0f : 1.0f), _speedRate);
    if (EnableStopTime && (_curTime += TeamDelta()) > CheckStopTime) End();
  }
  void OnStopped() override {
    _dash.Close();
    NcMoveBase::OnStopped();
    if (Enemy()) Enemy()->IsSuperArmor = false;
  }
  void OnCollisionObstacle(const Contact& contact) override {
    if (!IsReflectDirection) return;
    auto& body = Agent()->Host();
    auto layers = body.Layer() == Layer::EnemyWalkOnTheWater ? BattleUtil::LayerMaskFieldObject
                                                             : BattleUtil::LayerMaskFieldObjectWithUnwalkable;
    glm::vec3 direction;
    // The ray starts 1 unit above the position. If it finds nothing to reflect from, the new
    // direction is the old one bent away from the nearest point of what was touched.
    if (!BattleUtil::GetRayCastReflectVector(body.Position() + glm::vec3(0, 1, 0), body.Forward(), layers,
                                             direction))
      direction = body.Forward() + UnitOf(body.Position() - contact.other.ClosestPoint(body.Position()));
    Agent()->LookAtDirect(body.Position() + direction * 100.0f);
    // Each bounce costs a tenth of the starting rate: 3 becomes 2.7, then 2.4, but not less than
    // SpeedRateMin. The minimum must not lie above the maximum, or std::clamp is undefined.
    _speedRate = std::clamp(_speedRate - SpeedRate * 0.1f, SpeedRateMin, SpeedRateMax);
    _direction = direction;
    Agent()->ColliderTimer(0.05f);
  }

 private:
  void Step() {
    // Without acceleration the rate isn't clamped here, so a SpeedRate outside the limits holds
    // until the first bounce.
    if (SpeedRateAccel != 0)
      _speedRate = std::clamp(_speedRate + TeamDelta() * SpeedRateAccel, SpeedRateMin, SpeedRateMax);
    // Adds up the way really covered, bounces included. The default of 3000 ends it after 30
    // units.
    _way += glm::distance(Agent()->Position(), _lastPosition);
    _lastPosition = Agent()->Position();
    if (RunDistance < _way * 100) End();
  }

  DashGate _dash;
  float _speedRate = 0, _curTime = 0, _way = 0;
  glm::vec3 _direction{0}, _lastPosition{0};
};
REGISTER_MIXED_RECORD(NcRunForward);

// Strolls about, faster and slower in turns.
struct NcWalkAround final : NcMoveBase {
  MIXED_RECORD(NcWalkAround)
  FIELDS_AFTER(NcMoveBase, (float, TargetTimeMin, 1.0f), (float, TargetTimeMax, 1.0f),
               (float, SpeedRateMax, 1.0f), (float, SpeedRateMin, 1.0f), (bool, IsDirection4))

 protected:
  void OnStarted() override {
    if (!BeginMove()) return;
    _curTime = 0;
    _direction = {Random::Range(-1.0f, 1.0f), 0, Random::Range(-1.0f, 1.0f)};
    if (IsDirection4) _direction.z = 0;
    _targetTime = Random::Range(TargetTimeMin, TargetTimeMax);
    _speedRate = _targetSpeedRate = NextSpeedRate();
  }
  void OnTick() override {
    if ((_curTime += TeamDelta()) > _targetTime) return End();
    // Closes a part of the gap in each tick instead of jumping: from 1 towards 3, ticks of 0.1 s
    // give 1.2, then 1.38. The clamp keeps a long tick from overshooting.
    _speedRate += (_targetSpeedRate - _speedRate) * std::clamp(TeamDelta(), 0.0f, 1.0f);
    Move(_direction, _speedRate);
  }
  void OnCollisionObstacle(const Contact& contact) override {
    // Mirrors the direction at the surface, for a normal of length 1: (1, 0, 0.5) against (-1, 0,
    // 0) becomes (-1, 0, 0.5).
    _direction -= 2 * glm::dot(_direction, contact.normal) * contact.normal;
    _targetSpeedRate = NextSpeedRate();
  }

 private:
  // std::exchange returns the old value while flipping it, so the first call gives the fast rate
  // and the next the slow one. The flag isn't reset between runs, so a new stroll goes on with the
  // turn.
  float NextSpeedRate() { return std::exchange(_isFastNext, !_isFastNext) ? SpeedRateMax : SpeedRateMin; }

  float _curTime = 0, _targetTime = 1, _speedRate = 1, _targetSpeedRate = 1;
  glm::vec3 _direction{0};
  bool _isFastNext = true;
};
REGISTER_MIXED_RECORD(NcWalkAround);

}  // namespace
}  // namespace Korvane
