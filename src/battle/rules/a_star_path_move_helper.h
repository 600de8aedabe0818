#pragma once

#include "battle/rules/battle_field_object.h"
#include "engine/navigation/path_interpolator.h"

namespace Korvane {

// Shows a field object the way to a place. It moves nothing itself:
//
//   _path->SetTarget(door);
//   // every frame
//   if (_path->Update(1)) Arrived();
//   else hero->Move(_path->Direction());
class AStarPathMoveHelper {
 public:
  // With `recalculate` it follows a target that moves.
  AStarPathMoveHelper(BattleFieldObject& parent, float stopByDistance, bool recalculate,
                      E_PathGraphType graph);
  ~AStarPathMoveHelper() { Clear(); }
  AStarPathMoveHelper(const AStarPathMoveHelper&) = delete;

  void SetTargetPosition(glm::vec3 targetPos);
  void SetTarget(Object* target);
  void Clear();
  // Goes on along the path at a share of the object's speed. True once it has arrived or found no way.
  bool Update(float speedRate);

  glm::vec3 Direction() const;
  glm::vec3 Position() const;  // on the path
  const std::vector<glm::vec3>& Path() const { return _path; }
  bool IsReady() const { return _isSearchComplete && !_isError; }
  bool IsComplete() const;
  bool IsError() const { return _isError; }

  float StopByDistance;              // so near to the end it has arrived
  float RecalculatePathTime = 0.1f;  // seconds between looks at a target that moves

 private:
  void Search(glm::vec3 targetPos);
  void SearchOn(E_PathGraphType graph);
  void Follow(std::vector<glm::vec3> path);

  Ptr<BattleFieldObject> _parent;
  bool _isRecalculate;
  E_PathGraphType _graphType;
  std::vector<glm::vec3> _path;
  PathInterpolator _interpolator;
  glm::vec3 _currentTargetPos{0};
  bool _isSearchComplete = false;
  bool _isError = false;
  Subscription _search, _recalculate;
};

// Flies an object to a place that may move, ever faster.
class ChaseMoveHelper {
 public:
  // Speeds in units and radians a second.
  ChaseMoveHelper(Object& object, glm::vec3 targetDirection, float moveSpeed, float curveSpeed)
      : _object(object), _direction(targetDirection), _currentSpeed(moveSpeed), _curveSpeed(curveSpeed) {}

  float Speed() const { return _currentSpeed; }
  void ChangeSpeed(float speed) { _currentSpeed = speed; }
  // False once it is there. At three times the speed and more it flies straight.
  bool Update(float delta, glm::vec3 targetPos, float speedRate = 1);

 private:
  Ptr<Object> _object;
  glm::vec3 _direction;
  float _currentSpeed, _curveSpeed;
};

}  // namespace Korvane
