#pragma once

#include "battle/ai/tree_node.h"
#include "battle/characters/go_character_base.h"
#include "battle/rules/a_star_path_move_helper.h"

namespace engine {
struct Contact;
}

namespace Korvane {

// Moves somebody by a speed that it gives in each tick. Who can't move now is held still.
struct NcMoveBase : ActionTask {
  FIELDS((bool, IsStopByObstacle),  // touching something ends it, once a run of it has lasted 0.2 s
         (bool, MoveAnimation, true), (bool, LookAtDirection, true), (bool, IgnoreKnockback))

 protected:
  // Each kind begins with this; false where it is over already.
  bool BeginMove();
  void OnStopped() override;
  void Move(glm::vec3 direction, float speedRate);
  bool CanMove() const { return !Character() || Character()->IsMoveFixedUpdate(); }
  // Ran against something that doesn't end it.
  virtual void OnCollisionObstacle(const Contact& contact) {}

  Subscriptions _disposable;  // of this run

 private:
  void OnContact(const Contact& contact);

  float _moveTime = 0;
  bool _checkStopByObstacle = false;
  bool _hitCheckPerFrame = false;
};

// Waits for the moment in which somebody's dash begins, if it has such an animation.
class DashGate {
 public:
  void Open(GoCharacterBase* character);
  void Close();
  // To be asked in each tick.
  bool CanMove();

 private:
  Ptr<GoCharacterBase> _character;
  bool _canMove = false;
  Subscription _dash;
};

// Walks to something on the way that the room's net shows.
struct NcPathMover : NcMoveBase {
  FIELDS_AFTER(NcMoveBase, (float, SpeedRate, 1.0f),
               (float, RecalculatePathTime),  // seconds between looks at where it is now; 0 for never
               (float, StopTime, 5.0f), (E_PathGraphType, PathType, E_PathGraphType::Large),
               (E_MoveStopTypeForAI, StopType, E_MoveStopTypeForAI::DistanceOrTime))

 protected:
  void StartPath(float stopByDistance);
  void OnTick() override;
  void OnStopped() override;
  // Ends it early, on its way.
  virtual bool IsThere() const { return false; }
  // The heroes have changed places.
  virtual void OnSwap() { End(); }

  std::unique_ptr<AStarPathMoveHelper> _path;
  float _curStopTime = 0;
  DashGate _dash;
};

// Somewhere far from `reference` that can be reached from `origin`, for a cost of 1000 for each unit; nothing
// where there is none. It is drawn from the farther half, but from one place at least where asked.
std::optional<glm::vec3> PickFarNode(glm::vec3 origin, glm::vec3 reference, int searchArea,
                                     bool atLeastOne = false);

}  // namespace Korvane
