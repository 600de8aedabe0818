/*
 * Leads a field object along a path over the navigation grid, and flies objects at a goal without
 * one. SetTarget or SetTargetPosition starts a search; its path arrives in Follow, which sets up
 * the interpolator, and until then Update returns false. Update moves just the point on the path,
 * at the walker's speed in its team's time, and the caller moves the walker along Direction.
 * ChaseMoveHelper moves its object itself and turns it towards the goal ever more sharply.
 */
#include "battle/rules/a_star_path_move_helper.h"

#include "battle/room/battle_time.h"
#include "battle/rules/directions.h"
#include "engine/core/loop.h"
#include "engine/navigation/navigation_grid.h"

namespace Korvane {

namespace {

constexpr float smoothLength = 0.5f;

// Turns one direction towards another by at most maxRadians and returns a unit vector. At a right
// angle (about 1.57), a limit of 0.5 turns it by 0.5, and a limit of 2 returns the goal's
// direction. The second vector must not be zero, since it is normalized first.
glm::vec3 TurnedTowards(glm::vec3 from, glm::vec3 to, float maxRadians) {
  to = glm::normalize(to);
  if (glm::length(from) < 1e-5f) return to;
  from = glm::normalize(from);
  // Rounding can put the dot product of two unit vectors just above 1, for which acos gives no
  // number.
  float angle = std::acos(std::clamp(glm::dot(from, to), -1.0f, 1.0f));
  if (angle <= maxRadians) return to;
  auto axis = glm::cross(from, to);
  // Opposite directions have a cross product of about zero, which gives no axis, so the turn goes
  // about the upright one.
  axis = glm::length(axis) > 1e-5f ? glm::normalize(axis) : glm::vec3(0, 1, 0);
  return glm::angleAxis(maxRadians, axis) * from;
}

}  // namespace

AStarPathMoveHelper::AStarPathMoveHelper(BattleFieldObject& parent, float stopByDistance, bool recalculate,
                                         E_PathGraphType graph)
    : StopByDistance(stopByDistance), _parent(parent), _isRecalculate(recalculate), _graphType(graph) {}

void AStarPathMoveHelper::SetTargetPosition(glm::vec3 targetPos) {
  // A timer left from an earlier SetTarget would lead the path back to that target.
  _recalculate.Dispose();
  Search(targetPos);
}

void AStarPathMoveHelper::SetTarget(Object* target) {
  if (!target) return;
  SetTargetPosition(target->Position());
  if (!_isRecalculate) return;
  _recalculate = Interval(RecalculatePathTime).Subscribe([this, target = Ptr(target)] {
    if (!target || !target->ActiveInTree()) return;
    // Measured from the goal of the last search, not from the last look, so slow steps add up
    // until they reach 1 and bring a new search.
    if (glm::distance(target->Position(), _currentTargetPos) >= 1) Search(target->Position());
  });
  _recalculate.AddTo(*_parent);
}

void AStarPathMoveHelper::Clear() {
  _recalculate.Dispose();
  _search.Dispose();
  _isSearchComplete = false;
}

void AStarPathMoveHelper::Search(glm::vec3 targetPos) {
  _currentTargetPos = targetPos;
  SearchOn(_graphType);
}

// Who finds no wide way takes a narrow one: a ring of pillars would otherwise hold him for good.
// And who stands in a black hole takes the plain way: the one round traps begins outside, and on its first
// steps, taken from within, he would push against a pillar.
void AStarPathMoveHelper::SearchOn(E_PathGraphType graph) {
  // The answer to an older search must not replace the path of this one.
  _search.Dispose();
  auto* grid = _parent ? NavigationGrid::Find(EnumName(graph)) : nullptr;
  if (!grid) {
    // An empty path ends as an error, so Update returns true and the caller does not wait for
    // good.
    Follow({});
    return;
  }
  if (auto* cell = grid->CellAt(_parent->Position());
      graph == E_PathGraphType::PlayerAuto && cell && !cell->walkable)
    return SearchOn(E_PathGraphType::Default);
  auto found = [this, graph](std::vector<glm::vec3> path) {
    // This happens once at most: an empty path on the Default graph goes on to Follow.
    if (path.empty() && graph == E_PathGraphType::Large) return SearchOn(E_PathGraphType::Default);
    Follow(std::move(path));
  };
  _search = grid->RequestPath(Level(_parent->Position()), Level(_currentTargetPos), found);
}

void AStarPathMoveHelper::Follow(std::vector<glm::vec3> path) {
  _path = std::move(path);
  _isSearchComplete = true;
  // A single point gives no direction to walk in, so it counts as no way too.
  if (_path.size() < 2) {
    _isError = true;
    return;
  }
  _interpolator =
      PathInterpolator(_graphType == E_PathGraphType::Four ? _path : SmoothPath(_path, smoothLength));
  // The walker may have moved on during the search; beginning at the path's start could send him
  // back.
  if (_parent) _interpolator.MoveToClosest(_parent->Position());
}

bool AStarPathMoveHelper::IsComplete() const {
  // The comparison is strict, so with a StopByDistance of 0 a remaining distance of 0 is not yet
  // an arrival.
  return _isError || (_isSearchComplete && _interpolator.RemainingDistance() < StopByDistance);
}

bool AStarPathMoveHelper::Update(float speedRate) {
  if (!_isSearchComplete) return false;
  // Checked before the step below, so an arrival is reported by the call after the one that
  // reached it.
  if (IsComplete()) return true;
  _interpolator.MoveTo(_interpolator.Distance() +
                       BattleTime::GetDeltaTime(_parent->MyTeam()) * _parent->MoveSpeed() * speedRate);
  // The walker was stopped or pushed off its path.
  if (glm::distance(_parent->Position(), _interpolator.Position()) > 1)
    _interpolator.MoveToClosest(_parent->Position());
  return false;
}

glm::vec3 AStarPathMoveHelper::Direction() const {
  return IsReady() ? _interpolator.Direction() : _parent->Host().Forward();
}

glm::vec3 AStarPathMoveHelper::Position() const {
  return IsReady() ? _interpolator.Position() : _parent->Position();
}

bool ChaseMoveHelper::Update(float delta, glm::vec3 targetPos, float speedRate) {
  constexpr float maxSpeed = 50, moveAccel = 5, curveAccel = 30;
  // Both speeds grow with the frame's time, not with delta or speedRate. From 10 the speed reaches
  // its limit of 50 after 8 seconds; the turning speed has no limit.
  _currentSpeed = std::min(_currentSpeed + Time::Delta() * moveAccel, maxSpeed);
  _curveSpeed += Time::Delta() * curveAccel;

  auto position = _object->Position();
  auto way = targetPos - position;
  // Close to the goal a limited turn could keep it circling, so there it goes straight.
  if (speedRate < 3 && glm::length(way) > 2) {
    _direction = TurnedTowards(_direction, way, _curveSpeed * delta * speedRate);
    position += _direction * _currentSpeed * delta * speedRate;
    _object->SetPosition(position);
  } else {
    // Covers a share of the way that is left: a speed of 10 and a delta of 0.02 give a fifth of
    // it. The limit of 1 keeps it from flying past the goal.
    position += way * std::clamp(_currentSpeed * delta * speedRate, 0.0f, 1.0f);
    _object->SetPosition(position);
    if (glm::distance(position, targetPos) < 0.5f) return false;
  }
  // The point mirrored from the goal: at 3 with the goal at 5 it looks at 1, so its back is
  // towards the goal.
  _object->LookAt(position + (position - targetPos));
  return true;
}

}  // namespace Korvane
