/*
 * Chooses what an agent aims at or walks to, and turns him. The choosing tasks finish within their
 * start and mostly leave their result on the board for later nodes; several report failure when
 * there is nothing to choose, and then leave the variable as it was. The turning tasks either snap
 * round at the start or turn a little in each tick, measured in the team's own time, so a slowed
 * team also turns more slowly. Their timers are set back at each start, because a task object can
 * run again.
 */
#include "battle/ai/tree_node.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/gimmicks/go_door.h"
#include "battle/gimmicks/go_drop_item.h"
#include "battle/gimmicks/go_gimmick_pads.h"
#include "battle/gimmicks/go_goal.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/directions.h"
#include "battle/rules/team_manager.h"
#include "battle/stage/enemy_manager.h"
#include "battle/stage/field_drop_manager.h"
#include "battle/stage/stage_background_manager.h"
#include "battle/stage/stage_manager.h"
#include "engine/core/random.h"

// Whom somebody aims at, and where he looks.
namespace Korvane {
namespace {

struct NcSetAttackTarget final : ActionTask {
  MIXED_RECORD(NcSetAttackTarget)
  FIELDS((BoardObject, attackTarget), (E_TargetForAI, TargetTeam, E_TargetForAI::Enemy),
         (float, rayRadius, 0.7f))
 protected:
  void OnStarted() override {
    if (!Agent() || !BattleManager::IsExist()) return End(false);
    // The result goes to the board unchecked and the task succeeds whatever it was, so failure
    // here means a missing agent or battle, not a missing target.
    attackTarget.Set(Board(), BattleUtil::GetTargetForAI(TargetTeam, Agent().Get(), true, rayRadius));
    End();
  }
};
REGISTER_MIXED_RECORD(NcSetAttackTarget);

struct NcSetTarget final : ActionTask {
  MIXED_RECORD(NcSetTarget)
  FIELDS((E_TargetForAI, Target, E_TargetForAI::PlayerMain))
 protected:
  void OnStarted() override {
    // A wrong setting is logged and no search is made, but the task ends as usual and the tree
    // goes on.
    if (Target == E_TargetForAI::CurrentTarget)
      LogError("invalid setting. NcSetTarget => CurrentTarget");
    else
      BattleUtil::GetTargetForAI(Target, Agent().Get());
    End();
  }
};
REGISTER_MIXED_RECORD(NcSetTarget);

struct NcSetClosestEnemy final : ActionTask {
  MIXED_RECORD(NcSetClosestEnemy)
  FIELDS((BoardObject, target))
 protected:
  void OnStarted() override {
    target.Set(Board(), BattleManager::Instance()->EnemyManager->GetClosestCharacter(Agent()->Position()));
    End();
  }
};
REGISTER_MIXED_RECORD(NcSetClosestEnemy);

struct NcSetDestination final : ActionTask {
  MIXED_RECORD(NcSetDestination)
  FIELDS((std::string, destination))  // a variable
 protected:
  void OnStarted() override {
    auto battle = BattleManager::Instance();
    auto* enemy = battle ? battle->EnemyManager->GetClosestEnemy(Agent()->Position()) : nullptr;
    // Stores the position of this moment, not the enemy, so the destination doesn't follow him
    // when he walks on. With no enemy the variable keeps its old value and the task fails.
    if (enemy) Board().Set(destination, enemy->Position());
    End(enemy != nullptr);
  }
};
REGISTER_MIXED_RECORD(NcSetDestination);

struct NcSetDoorBB final : ActionTask {
  MIXED_RECORD(NcSetDoorBB)
  FIELDS((BoardObject, targetDoor))
 protected:
  void OnStarted() override {
    auto& doors = BattleManager::Instance()->Stage->BackgroundManager->Doors;
    // Takes the first door of the list, whatever its distance from the agent.
    if (!doors.empty()) targetDoor.Set(Board(), doors.front().Get());
    End(!doors.empty());
  }
};
REGISTER_MIXED_RECORD(NcSetDoorBB);

// Where the controlled hero has to go himself, for the room doesn't end or open by fighting alone.
struct NcSetPlaceToReachBB final : ActionTask {
  MIXED_RECORD(NcSetPlaceToReachBB)
  FIELDS((BoardObject, target))
 protected:
  void OnStarted() override {
    auto battle = BattleManager::Instance();
    auto* hero = battle ? battle->PlayerManager->ControlHero() : nullptr;
    // For anyone but the controlled hero, and while he is invisible by the system's doing, there
    // is no place and the task fails, so the tree can fall back to another branch.
    auto* place = hero && Agent() == hero && !hero->IsSystemInvisibilityOn() ? Place(*battle) : nullptr;
    if (place) target.Set(Board(), place);
    End(place != nullptr);
  }

 private:
  // Looks in a fixed order: places the stage names, then in a cleared room the footprints, and in
  // one not yet cleared the goal, then the nearest objective drop. Null means nowhere to go.
  Object* Place(BattleManager& battle) const {
    auto& stage = *battle.Stage;
    // Entries whose object no longer exists are passed over; the first living one wins.
    for (auto& place : stage.PlacesToReach)
      if (place) return place.Get();
    // After the clear neither goal nor drops are considered. The first footprint gimmick decides,
    // even if it has no next print to offer.
    if (battle.IsRoomClear) {
      for (auto& gimmick : stage.BackgroundManager->Gimmicks())
        if (auto* prints = dynamic_cast<GoGimmickEventFootPrint*>(gimmick.Get()))
          return prints->NextFootprint();
      return nullptr;
    }
    if (auto& goal = stage.BackgroundManager->Goal) return &goal->Host();
    if (!battle.FieldDrop) return nullptr;
    auto* thing = battle.FieldDrop->GetClosestFieldDrop(Agent()->Position(), E_FieldDropType::Objective);
    return thing ? &thing->Host() : nullptr;
  }
};
REGISTER_MIXED_RECORD(NcSetPlaceToReachBB);

struct NcLookAtClosestEnemy final : ActionTask {
  MIXED_RECORD(NcLookAtClosestEnemy)
  FIELDS((float, TargetTime, 1.0f), (float, RotationSpeed, 5.0f))  // radians a second
 protected:
  void OnStarted() override { _curTime = 0; }
  void OnTick() override {
    // Sought anew in each tick, so the agent may swing over to another opponent who has come
    // closer. NcLookAtTarget keeps the one it found at its start.
    auto* target = ClosestOpponent();
    if (!target) {
      LogTrace("target null");
      return End();
    }
    _curTime += TeamDelta();
    Agent()->LookAtUpdate(target->Position(), RotationSpeed);
    // The time alone ends it, whether or not the agent faces the target by then.
    if (_curTime > TargetTime) End();
  }

 private:
  float _curTime = 0;
};
REGISTER_MIXED_RECORD(NcLookAtClosestEnemy);

struct NcLookAtTarget final : ActionTask {
  MIXED_RECORD(NcLookAtTarget)
  FIELDS((E_TargetForAI, TargetTeam), (float, TargetTime, 1.0f), (float, RotationSpeed, 5.0f),
         (bool, InvertDirection))
 protected:
  void OnStarted() override {
    _curTime = 0;
    _target = BattleUtil::GetTargetForAI(TargetTeam, Agent().Get());
    // A time of 0 or less means turning at once, below; otherwise OnTick does the turning.
    if (TargetTime > 0) return;
    if (_target) {
      // Inverting mirrors the target through the agent: with the agent at x 2 and the target at x
      // 5 the way is 3, and he looks at x -1.
      auto way = _target->Position() - Agent()->Position();
      Agent()->LookAtDirect(Agent()->Position() + (InvertDirection ? -way : way), false, true);
    }
    End();
  }
  void OnTick() override {
    // Also true when the target has vanished in the middle of the turn.
    if (!_target) {
      LogTrace("NcLookAtTarget : target is null");
      return End();
    }
    _curTime += TeamDelta();
    Agent()->LookAtUpdate(_target->Position(), RotationSpeed, InvertDirection);
    if (_curTime > TargetTime) End();
  }

 private:
  Ptr<BattleFieldObject> _target;
  float _curTime = 0;
};
REGISTER_MIXED_RECORD(NcLookAtTarget);

// Sets pitch and roll to 0. The host is turned directly, so the agent has to take over the new
// rotation afterwards.
void SetYaw(BattleFieldObject& agent, float yaw) {
  agent.Host().SetAngles({0, yaw, 0});
  agent.UpdateRotation();
}

struct NcRotateAround final : ActionTask {
  MIXED_RECORD(NcRotateAround)
  FIELDS((float, Time, 1.0f), (int, Speed, 100))  // degrees a second
 protected:
  void OnStarted() override { _curTime = 0; }
  void OnTick() override {
    // Adds to the present angle, so Speed and Time together give the turn: 100 degrees a second
    // for 1 second make about 100 degrees. A negative speed turns the other way.
    SetYaw(*Agent(), Agent()->Host().Angles().y + TeamDelta() * static_cast<float>(Speed));
    _curTime += TeamDelta();
    if (_curTime > Time) End();
  }

 private:
  float _curTime = 0;
};
REGISTER_MIXED_RECORD(NcRotateAround);

struct NcRotateToAngle final : ActionTask {
  MIXED_RECORD(NcRotateToAngle)
  FIELDS((float, TargetAngle), (float, SpeedRate, 5.0f),  // the share of the way in a second; 0 for at once
         (bool, IsStopByTime, true), (float, StopTime, 3.0f))
 protected:
  void OnStarted() override {
    _curTime = 0;
    if (SpeedRate != 0) return;
    // At once, but still within the character's lock limit.
    SetYaw(*Agent(), Clamped(TargetAngle));
    End();
  }
  void OnTick() override {
    float yaw = Agent()->Host().Angles().y;
    // The shorter way round, between -180 and 180: from 350 to 10 the difference is -340, which
    // becomes 20.
    float way = std::remainder(TargetAngle - yaw, 360.0f);
    // Limited to 1, so that a long frame can't overshoot: 0.3 seconds at a rate of 5 would be 1.5
    // times the way.
    float share = std::clamp(TeamDelta() * SpeedRate, 0.0f, 1.0f);
    SetYaw(*Agent(), Clamped(yaw + way * share));
    // Tests what is left after this step. As each step takes a share of the rest, the angle is
    // approached ever more slowly, so less than 5 degrees counts as there.
    if (std::abs(way * (1 - share)) < 5) return End();
    // A lock limit can hold the character further off than that; then it is the time that ends the
    // turn.
    if (IsStopByTime && (_curTime += TeamDelta()) > StopTime) End();
  }

 private:
  float Clamped(float angle) const {
    // Agents that are no characters have no lock and turn freely.
    return Character() ? Character()->GetClampAngleWithinLockLimit(angle) : angle;
  }
  float _curTime = 0;
};
REGISTER_MIXED_RECORD(NcRotateToAngle);

struct NcRandomDirection final : ActionTask {
  MIXED_RECORD(NcRandomDirection)
  FIELDS((bool, Direction4, true), (bool, Diagonal, true), (bool, IsDirect, true))
 protected:
  void OnStarted() override {
    float angle = Direction4 ? static_cast<float>(Random::Range(0, 4)) * 90 : Random::Range(0.0f, 360.0f);
    // Diagonal moves the four directions between the axes: 0, 90, 180 and 270 become 45, 135, 225
    // and 315. For a free angle it changes nothing, as that is random all round anyway.
    _direction = Turned({0, 0, 1}, Diagonal ? angle + 45 : angle);
    if (!IsDirect) return;
    Agent()->LookAtDirect(Agent()->Position() + _direction);
    End();
  }
  void OnTick() override {
    Character()->LookAtUpdateByDirection(_direction, 1);
    // No time limit here: the turn goes on until less than 5 degrees are left.
    if (AngleBetween(_direction, Agent()->Host().Forward()) < 5) End();
  }

 private:
  glm::vec3 _direction{0};
};
REGISTER_MIXED_RECORD(NcRandomDirection);

struct NcDirectionLock final : ActionTask {
  MIXED_RECORD(NcDirectionLock)
  FIELDS((E_Direction4, Direction), (bool, Enable), (float, LockAngleOffset))
 protected:
  void OnStarted() override {
    if (Enable) {
      // Indexed by the enumerator's value, so the order must stay that of E_Direction4.
      constexpr glm::vec3 directions[] = {{0, 0, 1}, {0, 0, -1}, {-1, 0, 0}, {1, 0, 0}};
      // An old lock would hold back the turn that follows, so it is lifted first and set again at
      // the end.
      Character()->SetLockDirection(false);
      Character()->LookAtDirect(Agent()->Position() + directions[static_cast<size_t>(Direction)]);
      Character()->SetLockAngle(LockAngleOffset);
    }
    // With Enable off this is all that happens: the lock goes, the facing stays.
    Character()->SetLockDirection(Enable);
    End();
  }
};
REGISTER_MIXED_RECORD(NcDirectionLock);

// Succeeds once in a life.
struct NcOnce final : ActionTask {
  MIXED_RECORD(NcOnce)
 protected:
  // Stores the present life and judges the one stored before. The first run finds an empty
  // lifetime, which has to count as over, and succeeds; a second run in the same life finds that
  // life still going and fails; in the next life the stored one is over, and it succeeds again.
  void OnStarted() override { End(std::exchange(_usedIn, Life()).IsOver()); }

 private:
  Lifetime _usedIn;
};
REGISTER_MIXED_RECORD(NcOnce);

}  // namespace
}  // namespace Korvane
