/*
 * Picks something to walk to, hands it to an AStarPathMoveHelper and follows the direction that
 * this gives. The kinds of NcPathMover choose a target in OnStarted and leave most of the ticking
 * to their base; ShortWalk and NcMoveByCoordinate keep a helper of their own and drive it
 * themselves. The order at the start matters: BeginMove comes first, and a false from it ends the
 * matter, then the helper is made, and only then can it be given its target.
 */
#include "battle/ai/nc_move_base.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/gimmicks/go_drop_item.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/team_manager.h"
#include "battle/stage/enemy_manager.h"
#include "battle/stage/field_drop_manager.h"
#include "engine/core/random.h"
#include "engine/navigation/navigation_grid.h"

// Those who walk to something along a path.
namespace Korvane {
namespace {

// Null and things that are no characters count as not dead, so callers have to look for null
// themselves.
bool IsDead(BattleFieldObject* object) {
  auto* character = dynamic_cast<GoCharacterBase*>(object);
  return character && character->IsDie();
}

struct NcRunToTargetByPath : NcPathMover {
  MIXED_RECORD(NcRunToTargetByPath)
  FIELDS_AFTER(NcPathMover, (E_TargetForAI, TargetTeam, E_TargetForAI::Player), (float, StopByDistance, 0.2f))

 protected:
  void OnStarted() override {
    if (!BeginMove()) return;
    if (!Character()) return End();
    auto* target = BattleUtil::GetTargetForAI(TargetTeam, Agent().Get());
    if (!target || IsDead(target)) return End();
    StartPath(StopByDistance);
    _path->SetTarget(&target->Host());
  }
  // Looks for the target anew but keeps the path helper. The time starts over, so that the walk to
  // the new target gets the full StopTime.
  void OnSwap() override {
    auto* target = BattleUtil::GetTargetForAI(TargetTeam, Agent().Get());
    if (!target || IsDead(target)) return End();
    _path->SetTarget(&target->Host());
    _curStopTime = 0;
  }
};
REGISTER_MIXED_RECORD(NcRunToTargetByPath);

struct NcMoveToClosestAttackTarget : NcPathMover {
  MIXED_RECORD(NcMoveToClosestAttackTarget)
  FIELDS_AFTER(NcPathMover, (float, StopByDistanceOffset, 0.2f))

 protected:
  void OnStarted() override {
    if (!BeginMove()) return;
    auto battle = BattleManager::Instance();
    auto* target =
        battle && Character() ? battle->EnemyManager->GetClosestEnemy(Agent()->Position()) : nullptr;
    // Without an enemy the tree is told Failure.
    if (!target) return End(false);
    StartPath(StopByDistanceOffset);
    _path->SetTarget(&target->Host());
  }
};
REGISTER_MIXED_RECORD(NcMoveToClosestAttackTarget);

// A hero charges on its way.
struct NcMoveToClesestAttackTargetWithCharge final : NcMoveToClosestAttackTarget {
  MIXED_RECORD(NcMoveToClesestAttackTargetWithCharge)

 protected:
  void OnStarted() override {
    NcMoveToClosestAttackTarget::OnStarted();
    // The base may have ended within its own OnStarted. OnStopped has run by then, and a charge
    // begun now would not be switched off by it.
    _hero = IsRunning() ? Hero() : nullptr;
    if (_hero) _hero->UpdateCharge(true);
  }
  void OnStopped() override {
    NcMoveToClosestAttackTarget::OnStopped();
    // Kept from the start, so that the charge ends on the hero on whom it began; null where none
    // began.
    if (_hero) _hero->UpdateCharge(false);
    _hero = nullptr;
  }

 private:
  Ptr<GoCharacterHero> _hero;
};
REGISTER_MIXED_RECORD(NcMoveToClesestAttackTargetWithCharge);

// Until it can hit the target.
struct NcMoveToEffectiveRange final : NcPathMover {
  MIXED_RECORD(NcMoveToEffectiveRange)
  // Trees name a team too, but only the target counts.
  FIELDS_AFTER(NcPathMover, (BoardObject, target), (E_TargetForAI, TargetTeam, E_TargetForAI::Enemy),
               (float, StopByDistanceOffsetMin, 0.2f), (float, StopByDistanceOffsetMax, 1.2f))

 protected:
  void OnStarted() override {
    if (!BeginMove()) return;
    _target = target.Get<GoCharacterBase>(Board());
    if (!Character() || !_target || _target->IsDie()) return End();
    // Drawn once for each run, so that walkers don't all halt at the same distance. With a range
    // of 5 and the default offsets, it lies between 3.8 and 4.8, which is inside the range.
    _reach = Character()->EffectiveRange() - Random::Range(StopByDistanceOffsetMin, StopByDistanceOffsetMax);
    if (IsThere()) return End();
    StartPath(_reach);
    _path->SetTarget(&_target->Host());
  }
  bool IsThere() const override {
    return _target && glm::distance(Agent()->Position(), _target->Position()) < _reach;
  }

 private:
  Ptr<GoCharacterBase> _target;
  float _reach = 0;
};
REGISTER_MIXED_RECORD(NcMoveToEffectiveRange);

// A door is in the wall, where no path leads: the last steps go straight.
struct NcMoveToTargetTransform final : NcPathMover {
  MIXED_RECORD(NcMoveToTargetTransform)
  FIELDS_AFTER(NcPathMover, (BoardObject, target), (float, StopByDistance, 0.2f))
  NcMoveToTargetTransform() { PathType = E_PathGraphType::Default; }

 protected:
  void OnStarted() override {
    // OnTick goes by this, so a door from an earlier run must not remain when the new goal has
    // none.
    _door = std::nullopt;
    if (!BeginMove()) return;
    auto* goal = target.Get(Board());
    if (!goal) return End();
    StartPath(StopByDistance);
    auto* collider = goal->Get<Collider>();
    if (!collider) return _path->SetTarget(goal);
    auto center = collider->WorldBounds().Center();
    // A trigger counts as a door: the path leads to a place before it, and OnTick does the rest.
    // With a solid collider the path leads to the center of its bounds, and the door stays unset.
    if (collider->isTrigger) _door = center;
    _path->SetTargetPosition(_door ? PlaceBefore(center) : center);
  }
  void OnTick() override {
    // The straight part begins when the path has failed, is done, or has come within 2 units of
    // the door, height aside. From then on the base no longer ticks, so distance and time are
    // checked here; the time goes on from what the path has used, whatever StopType says.
    bool isAtDoor = _door && _path && (_path->IsError() || _path->IsComplete() || glm::length(WayIn()) < 2);
    if (!isAtDoor) return NcPathMover::OnTick();
    _curStopTime += TeamDelta();
    if (glm::length(WayIn()) < StopByDistance || _curStopTime > StopTime) return End();
    Move(WayIn(), SpeedRate);
  }
  void OnSwap() override {
    // A door stays the goal whoever is on the field, so its path is kept and only the time starts
    // over.
    if (!_door) _path->SetTarget(target.Get(Board()));
    _curStopTime = 0;
  }

 private:
  glm::vec3 WayIn() const {
    auto way = *_door - Agent()->Position();
    return {way.x, 0, way.z};
  }
  // Rooms are left upwards.
  glm::vec3 PlaceBefore(glm::vec3 door) const {
    auto* grid = NavigationGrid::Find(EnumName(PathType));
    // Steps back from the door along z until a path of more than one point leads there. For a door
    // at z = 10 it tries 10, 9.5 and so on down to 6.5, eight places in all. If none will do, or
    // there is no grid, the door itself is the goal.
    for (float back = 0; grid && back < 4; back += 0.5f) {
      auto place = door - glm::vec3(0, 0, back);
      if (grid->FindPath(Agent()->Position(), place).size() > 1) return place;
    }
    return door;
  }

  std::optional<glm::vec3> _door;
};
REGISTER_MIXED_RECORD(NcMoveToTargetTransform);

// To something near, for a while.
struct ShortWalk : NcMoveBase {
 protected:
  void WalkTo(Component* target) {
    if (!target) return End();
    _path = std::make_unique<AStarPathMoveHelper>(*Agent(), 0.2f, false, E_PathGraphType::Default);
    _path->SetTarget(&target->Host());
    _curTime = 0;
  }
  void Walk(float speedRate, float time) {
    // A failed path is asked about before an unready one, or the walk could wait for it without
    // end. While the path isn't ready, no time is counted, so `time` limits the walk and not the
    // search.
    if (_path->IsError()) return End();
    if (!_path->IsReady()) return;
    if (_path->Update(speedRate)) return End();
    Move(_path->Direction(), speedRate);
    _curTime += TeamDelta();
    if (_curTime > time) End();
  }
  void OnStopped() override {
    NcMoveBase::OnStopped();
    // There is no helper yet if the very first run ended before WalkTo made one.
    if (_path) _path->Clear();
  }

 private:
  std::unique_ptr<AStarPathMoveHelper> _path;
  float _curTime = 0;
};

struct NcMoveToClosestEnemy final : ShortWalk {
  MIXED_RECORD(NcMoveToClosestEnemy)
  FIELDS_AFTER(NcMoveBase, (float, MoveSpeed, 1.0f), (float, TargetTime, 2.0f), (float, StopByDistance, 1.0f))

 protected:
  void OnStarted() override {
    if (!BeginMove()) return;
    auto* side = BattleUtil::GetTargetTeamManager(Team());
    auto* target =
        side && !side->Characters().empty() ? side->GetClosestCharacter(Agent()->Position()) : nullptr;
    // An empty or missing team gives null, which IsDead lets through; WalkTo ends the task for
    // null as for a dead target.
    WalkTo(IsDead(target) ? nullptr : target);
  }
  void OnTick() override { Walk(MoveSpeed, TargetTime); }
};
REGISTER_MIXED_RECORD(NcMoveToClosestEnemy);

struct NcMoveToClosestFieldDrop final : ShortWalk {
  MIXED_RECORD(NcMoveToClosestFieldDrop)
  FIELDS_AFTER(NcMoveBase, (E_FieldDropType, TargetType), (float, MoveSpeed, 2.0f), (float, TargetTime, 5.0f))

 protected:
  void OnStarted() override {
    if (BeginMove())
      WalkTo(BattleManager::Instance()->FieldDrop->GetClosestFieldDrop(Agent()->Position(), TargetType));
  }
  void OnTick() override { Walk(MoveSpeed, TargetTime); }
};
REGISTER_MIXED_RECORD(NcMoveToClosestFieldDrop);

// To a place of the room, from 0 to 1 over its width and depth.
struct NcMoveByCoordinate final : NcMoveBase {
  MIXED_RECORD(NcMoveByCoordinate)
  FIELDS_AFTER(NcMoveBase, (glm::vec2, Coordinate, 0.5f), (float, SpeedRate, 1.0f),
               (float, StopByDistance, 0.2f), (bool, IsStopByTime), (float, StopTime, 5.0f),
               (E_PathGraphType, _pathType, E_PathGraphType::Large))

 protected:
  void OnStarted() override {
    if (!BeginMove()) return;
    if (Character()) _flies = Character()->Data->MoveType == E_MoveType::Flying;
    _target = BattleUtil::NormalizePositionToWorldPosition(Coordinate, !_flies);
    _path = std::make_unique<AStarPathMoveHelper>(*Agent(), StopByDistance, false, _pathType);
    _path->SetTargetPosition(_target);
    _curTime = 0;
  }
  void OnTick() override {
    if (_path->IsError()) return End();
    if (!_path->IsReady()) return;
    if (_path->Update(SpeedRate)) return End();
    // A flyer heads straight for the target, but the path is still updated above: its error,
    // readiness and arrival decide for flyers too.
    Move(_flies ? _target - Agent()->Position() : _path->Direction(), SpeedRate);
    if (!IsStopByTime) return;
    _curTime += TeamDelta();
    if (_curTime > StopTime) End();
  }
  void OnStopped() override {
    NcMoveBase::OnStopped();
    if (_path) _path->Clear();
  }

 private:
  std::unique_ptr<AStarPathMoveHelper> _path;
  glm::vec3 _target{0};
  float _curTime = 0;
  bool _flies = false;
};
REGISTER_MIXED_RECORD(NcMoveByCoordinate);

}  // namespace
}  // namespace Korvane
