/*
 * Moves characters to places they choose themselves: on a walk about the room, away from a target,
 * out of a missile's way or off a trap. The first three tasks share a helper that asks the
 * navigation grid for a path, gets its points later through a callback and counts through them.
 * Until that answer comes a tick must do nothing, as an empty path also looks finished. The last
 * two choose one place and leave the way there to NcPathMover, unless a hero dashes instead.
 */
#include "battle/ai/nc_move_base.h"
#include "battle/characters/go_character_hero.h"
#include "battle/gimmicks/go_trap_ground.h"
#include "battle/missiles/go_missile_base.h"
#include "battle/missiles/missile_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/directions.h"
#include "battle/stage/stage_background_manager.h"
#include "battle/stage/stage_manager.h"
#include "engine/core/random.h"
#include "engine/navigation/navigation_grid.h"

// Those who choose themselves where to go.
namespace Korvane {
namespace {

// Follows a path from point to point.
struct WaypointMover : NcMoveBase {
 protected:
  // Forgets the old path before asking, so IsReady stays false until points have come. Without
  // such a grid, or with an empty answer, the task ends as a success, the default of End.
  void Search(glm::vec3 goal, E_PathGraphType graph) {
    _path.clear();
    _next = 0;
    _nearest = std::numeric_limits<float>::max();
    auto* grid = NavigationGrid::Find(EnumName(graph));
    if (!grid) return End();
    _search = grid->RequestPath(Agent()->Position(), goal, [this](std::vector<glm::vec3> path) {
      if (path.empty()) return End();
      _path = std::move(path);
    });
    _search.AddTo(_disposable);
  }
  bool IsReady() const { return !_path.empty(); }
  // True for an empty path too (0 >= 0), so ask IsReady first. WayToNext may only be called while
  // this is false.
  bool IsAtEnd() const { return _next >= _path.size(); }
  glm::vec3 WayToNext() const { return _path[_next] - Agent()->Position(); }
  glm::vec3 FirstWay() const { return _path.size() > 1 ? _path[1] - _path[0] : glm::vec3(0); }
  float PathLength() const {
    float length = 0;
    for (size_t i = 1; i < _path.size(); ++i) length += glm::distance(_path[i - 1], _path[i]);
    return length;
  }
  // A wall or others may keep its body from coming so near.
  void CheckNext(float distance) {
    constexpr float longestPush = 0.5f;
    float left = glm::length(WayToNext());
    // Only a gain of more than 0.05 on the best distance so far is progress, so trembling against
    // a wall doesn't count, while slow steps add up. Time in which it can't move isn't held
    // against the point either.
    if (left < _nearest - 0.05f || !CanMove()) {
      _nearest = left;
      _pushTime = 0;
    }
    // The time runs only while the point is out of reach. A body stuck 0.6 away with a distance of
    // 0.2 gives up after half a second, about 25 ticks of 0.02, and turns to the next point.
    if (left >= distance && (_pushTime += TeamDelta()) < longestPush) return;
    ++_next;
    // Any distance beats this, so the next tick measures afresh and zeroes _pushTime.
    _nearest = std::numeric_limits<float>::max();
  }
  void OnStopped() override {
    // A late answer would otherwise fill the path, or call End, after the stop.
    _search.Dispose();
    NcMoveBase::OnStopped();
  }

  // The corner of the room that lies most in that direction.
  glm::vec3 CornerTowards(glm::vec3 from, glm::vec3 direction, float minDistance) const {
    auto& corners = BattleManager::Instance()->Stage->BackgroundManager->WorldCorner;
    // Remains the answer when every corner is within minDistance of the agent.
    glm::vec3 best = Agent()->Position();
    float bestAngle = 1000;
    for (auto corner : corners) {
      // The angle is seen from `from`, the nearness from the agent. From (0, 0, 0) towards (1, 0,
      // 0), a corner at (5, 0, 5) is 45 degrees off and beats one at (-5, 0, 5), which is 135 off.
      float angle = AngleBetween(direction, corner - from);
      if (glm::distance(corner, Agent()->Position()) <= minDistance || angle >= bestAngle) continue;
      best = corner, bestAngle = angle;
    }
    return best;
  }

 private:
  std::vector<glm::vec3> _path;
  size_t _next = 0;
  float _nearest = 0, _pushTime = 0;  // to the next point, and how long it has come no nearer
  Subscription _search;
};

// Walks leg after leg, by turns at the fast and the slow rate, until LifeTime is used up. Resting
// and waiting for a path don't count towards it.
struct NcWalkAroundPath final : WaypointMover {
  MIXED_RECORD(NcWalkAroundPath)
  FIELDS_AFTER(NcMoveBase, (float, SpeedRateMin, 1.0f), (float, SpeedRateMax, 1.0f),
               (int, SearchArea, 5000),  // 1000 for each unit
               (float, RestTime), (float, LifeTime, 2.0f), (E_PathGraphType, PathType))

 protected:
  void OnStarted() override {
    if (!BeginMove()) return;
    _curTime = 0;
    // The same choice that NextLeg is about to make, so the first leg has no change of speed to
    // ease.
    _speedRate = _isFastNext ? SpeedRateMax : SpeedRateMin;
    NextLeg();
  }
  void OnTick() override {
    if (!IsReady()) return;
    if (IsAtEnd()) {
      Agent()->Stop();
      return NextLeg();
    }
    // Comes before the first leg too, and starts only when the path is there.
    if (_restTime < RestTime) {
      _restTime += TeamDelta();
      return;
    }
    _curTime += TeamDelta();
    // Closes a share of the gap equal to the tick in seconds: from 1 towards 2, a tick of 0.02
    // gives 1.02. The clamp keeps a tick of more than a second from overshooting.
    _speedRate += (_targetSpeedRate - _speedRate) * std::clamp(TeamDelta(), 0.0f, 1.0f);
    Move(WayToNext(), _speedRate);
    CheckNext(0.2f);
    if (_curTime > LifeTime) End();
  }

 private:
  void NextLeg() {
    _restTime = 0;
    auto place = PickFarNode(Agent()->Position(), Agent()->Position(), SearchArea);
    if (!place) return End();
    // Uses the old value and flips it. A new run doesn't reset the flag, so the turns carry on
    // across runs.
    _targetSpeedRate = std::exchange(_isFastNext, !_isFastNext) ? SpeedRateMax : SpeedRateMin;
    Search(*place, PathType);
  }

  float _curTime = 0, _restTime = 0, _speedRate = 1, _targetSpeedRate = 1;
  bool _isFastNext = true;
};
REGISTER_MIXED_RECORD(NcWalkAroundPath);

// Flees from its target into a corner of the room.
struct NcRunawayFromTarget final : WaypointMover {
  MIXED_RECORD(NcRunawayFromTarget)
  FIELDS_AFTER(NcMoveBase, (float, SpeedRate, 1.0f), (float, SearchCornerDistanceOver, 3.0f),
               (float, StopByDistance, 0.1f),  // far enough
               (bool, IsStopByTime), (float, StopTime, 5.0f))

 protected:
  void OnStarted() override {
    _target = Character() ? Character()->Target() : nullptr;
    _curTime = 0;
    Flee();
  }
  void OnTick() override {
    if (!IsReady()) return;
    // With a time limit, a corner reached only means looking for the next one.
    if (IsAtEnd()) return IsStopByTime ? Flee() : End();
    Agent()->Move(WayToNext(), SpeedRate, LookAtDirection, MoveAnimation);
    CheckNext(0.1f);
    if (_target && glm::distance(_target->Position(), Agent()->Position()) > StopByDistance) return End();
    if (IsStopByTime && (_curTime += TeamDelta()) > StopTime) End();
  }

 private:
  void Flee() {
    if (!_target) return End();
    auto from = _target->Position();
    // A corner within SearchCornerDistanceOver of the agent is passed over, so one who already
    // stands in a corner is sent to another.
    auto corner = CornerTowards(from, Level(Agent()->Position() - from), SearchCornerDistanceOver);
    auto* grid = NavigationGrid::Find(EnumName(E_PathGraphType::Default));
    auto* cell = grid ? grid->NearestWalkable(corner, 1) : nullptr;
    Search(cell ? cell->position : BattleUtil::GetNearestPosition(corner), E_PathGraphType::Default);
  }

  Ptr<BattleFieldObject> _target;
  float _curTime = 0;
};
REGISTER_MIXED_RECORD(NcRunawayFromTarget);

// Runs straight along the first stretch of its path and doesn't follow the later points.
struct NcRunBackward final : WaypointMover {
  MIXED_RECORD(NcRunBackward)
  FIELDS_AFTER(NcMoveBase, (BoardObject, RunTarget), (float, SpeedRate, 1.0f), (float, RunDistance, 3.0f))

 protected:
  void OnStarted() override {
    if (!BeginMove()) return;
    _way = 0;
    // A path shorter than 0.5 is sought again every half second. An empty one has length 0, so a
    // search still unanswered by then is also repeated.
    Interval(0.5)
        .Subscribe([this] {
          if (PathLength() < 0.5f) Escape();
        })
        .AddTo(ThisRun());
    Escape();
  }
  void OnTick() override {
    if (!IsReady()) return;
    Agent()->Move(FirstWay(), SpeedRate);
    // Speed times time, not a difference of positions: at a speed of 4 the default 3 units take
    // 0.75 s.
    _way += TeamDelta() * Agent()->MoveSpeed();
    if (_way >= RunDistance) End();
  }

 private:
  void Escape() {
    auto* target = RunTarget.Get(Board());
    if (!target) return End();
    auto place = Level(Agent()->Position()), from = Level(target->Position());
    auto away = UnitOf(place - from);
    auto goal = BattleUtil::GetNearestPosition(place + away * 5.0f);
    auto& bounds = BattleManager::Instance()->Stage->BackgroundManager->WorldBound;
    // With a wall behind, the goal may end up close by. At 2 units or less, or outside the bounds,
    // a corner on the side away from the target replaces it.
    if (glm::distance(goal, place) <= 2 || !bounds.Contains(goal)) goal = CornerTowards(from, away, 2);
    Search(goal, E_PathGraphType::Default);
  }

  float _way = 0;
};
REGISTER_MIXED_RECORD(NcRunBackward);

// Gets out of the way of a missile: a hero who can dashes.
struct NcEvadeMissile final : NcPathMover {
  MIXED_RECORD(NcEvadeMissile)
  FIELDS_AFTER(NcPathMover, (E_Team, TargetMissileTeam), (float, safeDistance, 3.0f),
               (float, detectThreshold, 2.0f), (float, StopByDistanceOffset, 0.2f),
               (std::vector<Layer>, avoidanceLayerMask), (float, checkRaycastAngle, 160.0f),
               (float, checkRaycastAngleStepDeg, 5.0f), (float, useDashThreshold, 1.0f))
  NcEvadeMissile() { StopTime = std::numeric_limits<float>::infinity(); }

 protected:
  void OnStarted() override {
    if (!BeginMove()) return;
    _isDash = false;
    auto* threat = BattleManager::Instance() && Character() ? FindThreat() : nullptr;
    auto direction = threat ? FreeDirection(Agent()->Position() - threat->Host().Position()) : std::nullopt;
    // Fails, so that a Selector goes on to its next child. There is a direction only where there
    // is a threat, so the threat can't be null below.
    if (!direction) return End(false);
    // By default a missile nearer than 2 units is noticed, and one nearer than 1 is dashed from.
    // Whoever can't dash walks.
    bool isClose = glm::distance(threat->Host().Position(), Agent()->Position()) < useDashThreshold;
    if (isClose && Hero() && Hero()->CanDash()) {
      _isDash = true;
      Hero()->Dash(UnitOf(*direction), false).Forget();
      return;
    }
    StartPath(StopByDistanceOffset);
    _path->SetTargetPosition(Agent()->Position() + *direction * safeDistance);
  }
  void OnTick() override {
    // A dash has started no path, so the base's tick is left out. The flag is set only for a hero,
    // so Hero() is there.
    if (!_isDash)
      NcPathMover::OnTick();
    else if (Hero()->DashComplete())
      End();
  }

 private:
  // The first match in the list, which need not be the nearest.
  GoMissileBase* FindThreat() const {
    for (auto& missile : BattleManager::Instance()->MissileManager->FieldMissiles())
      if (missile && missile->MyTeam == TargetMissileTeam &&
          glm::distance(missile->Host().Position(), Agent()->Position()) < detectThreshold)
        return missile.Get();
    return nullptr;
  }
  std::optional<glm::vec3> FreeDirection(glm::vec3 away) const {
    std::vector<glm::vec3> free;
    LayerMask layers = 0;
    for (auto layer : avoidanceLayerMask) layers |= MaskOf(layer);
    // 160 degrees in steps of 5 make 32 rays, from -80 to +75 around the way straight back from
    // the missile. The lower bound keeps a step of zero out of the division.
    int rays = static_cast<int>(std::ceil(checkRaycastAngle / std::max(0.01f, checkRaycastAngleStepDeg)));
    for (int i = 0; i < rays; ++i) {
      auto direction =
          Turned(UnitOf(away), static_cast<float>(i) * checkRaycastAngleStepDeg - checkRaycastAngle / 2);
      // With no layers given nothing can block, and every direction is free.
      if (layers == 0 || !Physics::RayCast(Agent()->Position(), direction, safeDistance, layers))
        free.push_back(direction);
    }
    if (free.empty()) return std::nullopt;
    return free[static_cast<size_t>(Random::Range(0, static_cast<int>(free.size())))];
  }

  bool _isDash = false;
};
REGISTER_MIXED_RECORD(NcEvadeMissile);

// Steps off spikes and fire: who strikes from where he stands would stay on them until he falls.
struct NcLeaveTrap final : NcPathMover {
  MIXED_RECORD(NcLeaveTrap)
  NcLeaveTrap() {
    PathType = E_PathGraphType::Default;
    StopTime = 1;
  }

 protected:
  void OnStarted() override {
    if (!BeginMove()) return;
    auto refuge = IsOnTrap(Agent()->Position(), 0) ? Refuge() : std::nullopt;
    // Being on no trap, or finding no refuge, is a success here, while NcEvadeMissile fails when
    // it has nowhere to go.
    if (!refuge) return End();
    StartPath(0.1f);
    _path->SetTargetPosition(*refuge);
  }

 private:
  bool IsOnTrap(glm::vec3 place, float margin) const {
    auto touched = Physics::OverlapSphere(place, Agent()->ColliderRadius + margin, MaskOf(Layer::Trap),
                                          Physics::Triggers::Met);
    return std::ranges::any_of(touched, [](Collider* trap) { return trap->Host().Get<GoTrapGround>(); });
  }
  // The nearest place where he touches none, but in another cell than his own: within one there are no paths.
  std::optional<glm::vec3> Refuge() const {
    std::optional<glm::vec3> refuge;
    auto* grid = NavigationGrid::Find(EnumName(E_PathGraphType::PlayerAuto));
    if (!grid) return refuge;
    auto* own = grid->CellAt(Agent()->Position());
    // Also the limit: cells 3 units away or farther are left out. Each find lowers it, so the last
    // one kept is the nearest.
    float least = 3;
    for (auto& cell : grid->Cells()) {
      float way = glm::distance(cell.position, Level(Agent()->Position()));
      // The overlap query comes last, so only walkable cells nearer than the best so far cost one.
      if (!cell.walkable || &cell == own || way >= least || IsOnTrap(cell.position, 0.1f)) continue;
      least = way;
      refuge = cell.position;
    }
    return refuge;
  }
};
REGISTER_MIXED_RECORD(NcLeaveTrap);

}  // namespace
}  // namespace Korvane
