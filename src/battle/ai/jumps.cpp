/*
 * Moves characters without walking, by a leap or by setting their position. For a leap, LeapTask
 * checks that the character may move, halts him and ties its end to a coroutine; JumpTask fills
 * that in by asking its subclass for an aim, finding room to land near it, showing a warning there
 * and then jumping. TeleportTask has the same split, with FindPlace in the place of the aim. Where
 * no aim or place is found, nobody moves and the task still ends in the usual way.
 */
#include "battle/ai/nc_move_base.h"
#include "battle/gimmicks/warning_attack_guide_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/directions.h"
#include "battle/stage/stage_background_manager.h"
#include "battle/stage/stage_manager.h"
#include "engine/core/random.h"
#include "engine/physics/physics.h"

// Those who leap somewhere, and those who are there at once.
namespace Korvane {
namespace {

// Negative, so downwards. The leaps share it and differ in their time.
constexpr float gravity = -20;

// The share of the way from min to max.
float ShareOf(float value, float min, float max) {
  // Equal bounds would divide by zero and give 0, the shortest flight. Otherwise 6.5 between 3 and
  // 10 gives 0.5, and values outside the bounds are cut to 0 or 1.
  return min == max ? 0 : std::clamp((value - min) / (max - min), 0.0f, 1.0f);
}

// Ends when it has landed, also if a hit has halted it meanwhile: what follows belongs to the landing.
struct LeapTask : ActionTask {
 protected:
  virtual Task<> JumpAsync() = 0;

 private:
  void OnStarted() override {
    if (!Character()->IsMoveFixedUpdate()) return End();
    // Ends the walking first, so that it doesn't mix with the flight.
    Agent()->Stop();
    EndAfter(JumpAsync());
  }
};

struct JumpTask : LeapTask {
  FIELDS((float, TimeMin, 1.0f), (float, TimeMax, 2.0f), (bool, IsLookTarget, true),
         (bool, ShowWarningGround, true),
         (std::string, WarningPrefabName, "Common/Ingame/WarningAttackGroundBig"))

 protected:
  struct Aim {
    glm::vec3 point{0};
    float share = 0;  // from the shortest flight to the longest
  };
  virtual std::optional<Aim> FindAim() = 0;
  // Layers the landing place must keep clear of in addition; none unless a subclass names some.
  virtual LayerMask Blockers() const { return 0; }

 private:
  Task<> JumpAsync() override {
    auto aim = FindAim();
    if (!aim) co_return;
    LifePtr<GoCharacterBase> character = Character();
    auto* capsule = dynamic_cast<CapsuleCollider*>(character->Collider.Get());
    // The capsule's radius is in the body's own measure and has to be scaled: 0.4 at scale 2 needs
    // 0.8 of room. Other colliders count as 0.5.
    float radius = capsule ? capsule->radius * character->Host().Scale().x : 0.5f;
    // Shifts the landing to where the body fits. The flight time still follows from the aim, not
    // from the shifted point.
    auto landing = BattleUtil::GetNearestPositionWithCheckSphere(aim->point, radius, 0, Blockers());
    float time = TimeMin + (TimeMax - TimeMin) * aim->share;

    // Declared before the subscription that refers to it, so it is destroyed after it.
    LifetimeSource life;
    // Ends the lifetime handed to the warning, so a warning still being spawned is tied to the
    // character's death.
    ScopedSubscription death = character->OnDieBefore.Subscribe([&life](auto&) { life.End(); });
    Ptr<WarningAttackGuideBase> warning;
    // Who is killed in the air falls on, but threatens nobody any more.
    ScopedSubscription fall = character->Status()->OnDie.Subscribe([&warning] {
      // Held by reference, because the warning is filled in only after this subscription exists.
      if (warning) warning->Hide();
    });
    // The leap waits until the warning has been spawned. The warning gets the flight's time, so
    // both run equally long.
    if (ShowWarningGround)
      warning = co_await BattleManager::Instance()->WaringGuide->SpawnGround(WarningPrefabName, landing, 1,
                                                                             time, life.Current());
    // Hides the warning however the coroutine is left, also when it is cancelled in mid-flight. It
    // copies the pointer, so it has to come after the spawn.
    ScopedSubscription hide = Subscription::FromAction([warning] {
      if (warning) warning->Hide();
    });
    co_await character->JumpAsync(landing, time, IsLookTarget, gravity, false);
  }
};

struct NcJumpAround final : JumpTask {
  MIXED_RECORD(NcJumpAround)
  FIELDS_AFTER(JumpTask, (float, DistanceMin, 3.0f), (float, DistanceMax, 10.0f), (bool, IsDirection4Only),
               (int, SearchArea, 5000))

 protected:
  std::optional<Aim> FindAim() override {
    auto from = Agent()->Position();
    std::optional<glm::vec3> point;
    if (IsDirection4Only)
      point = AheadOfWall(from);
    else
      point = PickFarNode(from, from, SearchArea);
    if (!point) return std::nullopt;
    // Further leaps take longer: with the default fields 3 units take 1 second and 10 take 2.
    return Aim{*point, ShareOf(glm::distance(*point, from), DistanceMin, DistanceMax)};
  }

 private:
  glm::vec3 AheadOfWall(glm::vec3 from) const {
    auto direction = Turned({0, 0, 1}, static_cast<float>(Random::Range(0, 4)) * 90);
    auto wall = Physics::RayCast(from, direction, 100, MaskOf(Layer::Wall, Layer::WallBottom));
    float distance = Random::Range(DistanceMin, DistanceMax);
    // A wall shortens the leap, even below DistanceMin: at 2 units from the wall the leap is 2 at
    // most, and ShareOf cuts its time to the shortest.
    return from + direction * (wall ? std::min(distance, wall.distance) : distance);
  }
};
REGISTER_MIXED_RECORD(NcJumpAround);

struct NcJumpForward final : JumpTask {
  MIXED_RECORD(NcJumpForward)
  FIELDS_AFTER(JumpTask, (float, DistanceMin, 1.0f), (float, DistanceMax, 1.0f))

 protected:
  std::optional<Aim> FindAim() override {
    auto& body = Agent()->Host();
    // The ray needs no more than DistanceMax, as walls beyond it can't be reached.
    auto wall = Physics::RayCast(body.Position(), body.Forward(), DistanceMax,
                                 MaskOf(Layer::Wall, Layer::WallBottom));
    float room = wall ? wall.distance : DistanceMax;
    // Both bounds shrink to the room there is. Between 2 and 6 with a wall at 4, the distance lies
    // between 2 and 4, and 3 gives half the time range. With a wall at 1 both are 1, which means
    // the shortest flight.
    float min = std::min(DistanceMin, room), max = std::min(DistanceMax, room);
    float distance = Random::Range(min, max);
    return Aim{body.Position() + body.Forward() * distance, ShareOf(distance, min, max)};
  }
};
REGISTER_MIXED_RECORD(NcJumpForward);

struct NcJumpTarget final : JumpTask {
  MIXED_RECORD(NcJumpTarget)
  // The distances are shares of the way to the target.
  FIELDS_AFTER(JumpTask, (E_TargetForAI, TargetTeam), (float, DistanceMin, 1.0f), (float, DistanceMax, 1.0f))

 protected:
  std::optional<Aim> FindAim() override {
    auto* target = BattleUtil::GetTargetForAI(TargetTeam, Agent().Get());
    if (!target) return std::nullopt;
    float share = Random::Range(DistanceMin, DistanceMax);
    auto from = Agent()->Position();
    // With a share of 0.5 and a target 8 units away the leap is 4 units; above 1 it goes past the
    // target. The default 1 to 1 lands on the target in the shortest time.
    return Aim{from + (target->Position() - from) * share, ShareOf(share, DistanceMin, DistanceMax)};
  }
};
REGISTER_MIXED_RECORD(NcJumpTarget);

struct NcJumpToCoordinate final : JumpTask {
  MIXED_RECORD(NcJumpToCoordinate)
  FIELDS_AFTER(JumpTask, (glm::vec2, Coordinate, 0.5f))

 protected:
  std::optional<Aim> FindAim() override {
    bool flies = Character()->Data->MoveType == E_MoveType::Flying;
    // There is no range of distances to derive a time from, so the share is drawn at random.
    return Aim{BattleUtil::NormalizePositionToWorldPosition(Coordinate, !flies), Random::Value()};
  }
  LayerMask Blockers() const override {
    return BattleUtil::LayerMaskEnemy | BattleUtil::LayerMaskPet |
           BattleUtil::LayerMaskFieldObjectWithUnwalkable;
  }
};
REGISTER_MIXED_RECORD(NcJumpToCoordinate);

struct NcJumpVertical final : LeapTask {
  MIXED_RECORD(NcJumpVertical)
  FIELDS((float, Time, 1.0f))

 private:
  Task<> JumpAsync() override {
    // Start and landing are the same point, so it goes straight up and down, without a warning.
    return Character()->JumpAsync(Agent()->Position(), Time, false, gravity, false);
  }
};
REGISTER_MIXED_RECORD(NcJumpVertical);

// ── There at once ──

struct TeleportTask : ActionTask {
 protected:
  virtual std::optional<glm::vec3> FindPlace() = 0;
  void OnStarted() override {
    if (Character()->IsMoveFixedUpdate()) {
      Agent()->Stop();
      // Stopping comes first, so that no movement under way carries him on from the new place.
      if (auto place = FindPlace()) Agent()->Host().SetPosition(*place);
    }
    End();
  }
};

struct NcDirectMoveAround final : TeleportTask {
  MIXED_RECORD(NcDirectMoveAround)
  FIELDS((int, SearchArea, 5000))
 protected:
  std::optional<glm::vec3> FindPlace() override {
    // Origin and reference are the same, so it picks from the farther half of the places around
    // him.
    return PickFarNode(Agent()->Position(), Agent()->Position(), SearchArea);
  }
};
REGISTER_MIXED_RECORD(NcDirectMoveAround);

struct NcDirectMoveTarget final : TeleportTask {
  MIXED_RECORD(NcDirectMoveTarget)
  FIELDS((E_TargetForAI, TargetTeam), (int, SearchArea, 1000))
 protected:
  std::optional<glm::vec3> FindPlace() override {
    auto* target = BattleUtil::GetTargetForAI(TargetTeam, Agent().Get());
    if (!target) return std::nullopt;
    // Looks around the target but prefers what is far from the agent, so he tends to appear on its
    // far side. So small an area may hold a single place, which has to be enough.
    return PickFarNode(target->Position(), Agent()->Position(), SearchArea, true);
  }
};
REGISTER_MIXED_RECORD(NcDirectMoveTarget);

struct NcDirectMoveByCoordinate final : ActionTask {
  MIXED_RECORD(NcDirectMoveByCoordinate)
  FIELDS((glm::vec2, Coordinate, 0.5f))
 protected:
  void OnStarted() override {
    if (Character()->IsMoveFixedUpdate())
      Agent()->Host().SetPosition(BattleUtil::GetNearestPositionWithCheckSphere(
          BattleUtil::NormalizePositionToWorldPosition(Coordinate, false), 0.3f));
    End();
  }
};
REGISTER_MIXED_RECORD(NcDirectMoveByCoordinate);

}  // namespace
}  // namespace Korvane
