/*
 * Carries the movement tasks: what begins and ends a movement, what happens at obstacles, how a
 * path is followed, and how far places are picked. BeginMove has to come before StartPath, because
 * it clears the subscriptions to which StartPath adds its own. While a path runs, each tick asks
 * the dash gate first, since a dash may move only once its animation has reached the right moment.
 * OnStopped takes back what the beginning set on the agent and the character.
 */
#include "battle/ai/nc_move_base.h"

#include "battle/characters/character_animation.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/collision_event_handler.h"
#include "battle/rules/directions.h"
#include "data/characters/data_character.h"
#include "engine/core/random.h"
#include "engine/navigation/navigation_grid.h"

namespace Korvane {

bool NcMoveBase::BeginMove() {
  _disposable.Clear();
  // Holds for the length of the movement; OnStopped releases it again.
  if (auto character = Character()) character->IsKnockBackLock = IgnoreKnockback;
  // On false the task has already ended, so a caller must not go on setting up the movement.
  if (!CanMove()) {
    End();
    return false;
  }
  if (auto handler = Agent()->CollisionHandler())
    handler->OnEnterCollision.Subscribe([this](const Contact* contact) { OnContact(*contact); })
        .AddTo(_disposable);
  _moveTime = 0;
  EveryStep()
      .Subscribe([this](Unit) {
        _moveTime += TeamDelta();
        if (IsStopByObstacle && _moveTime > 0.2f) _checkStopByObstacle = true;
        // Lets the next step report an obstacle again.
        _hitCheckPerFrame = false;
      })
      .AddTo(_disposable);
  return true;
}

void NcMoveBase::OnContact(const Contact& contact) {
  auto tag = contact.other.Host().Tag();
  bool flies = Character() && Character()->Data->MoveType == E_MoveType::Flying;
  // Those who fly pass over obstacles and water and are held up by walls alone. An agent that is
  // no character counts as walking.
  bool counts = tag == Tag::Wall || (!flies && (tag == Tag::Obstacle || tag == Tag::Water));
  // One contact a step is enough: in a corner two walls touch at once, and a subclass that changes
  // its direction would otherwise do so twice.
  if (_hitCheckPerFrame || !counts) return;
  if (IsStopByObstacle && _checkStopByObstacle) return End();
  _hitCheckPerFrame = true;
  OnCollisionObstacle(contact);
}

void NcMoveBase::Move(glm::vec3 direction, float speedRate) {
  // Asked at each call, as the ability to move can be lost on the way. The velocity is cleared as
  // well, or the body would slide on.
  if (CanMove()) {
    Agent()->Move(direction, speedRate, LookAtDirection, MoveAnimation);
    return;
  }
  Agent()->Stop();
  if (auto* body = Agent()->Rigidbody()) body->velocity = {};
}

void NcMoveBase::OnStopped() {
  // The subscriptions go first, so no contact can reach a task that has stopped.
  _disposable.Clear();
  if (auto agent = Agent()) agent->Stop();
  auto character = Character();
  if (!character) return;
  character->IsKnockBackLock = false;
  if (auto animation = character->Animation()) animation->SetMoveSpeed(1);
}

// ── Dashing ──

void DashGate::Open(GoCharacterBase* character) {
  _character = character;
  auto animation = character ? character->Animation() : nullptr;
  // Without a dash animation there is no moment to wait for, and the gate is open from the start.
  _canMove = !animation || !animation->IsExistDash;
  if (!animation) return;
  // Subscribed before the dash is begun, so that its signal can't be missed.
  if (!_canMove) _dash = animation->OnDash.AsStream().First().Subscribe([this](Unit) { _canMove = true; });
  animation->Dash(true);
}

bool DashGate::CanMove() {
  // A stun or a hit may have broken the animation off before that moment.
  if (!_canMove && _character && !_character->Animation()->Animator()->GetBool("Dash"))
    _character->Animation()->Dash(true);
  return _canMove;
}

void DashGate::Close() {
  // A late signal must not open the gate again.
  _dash.Dispose();
  if (_character && _character->Animation()) _character->Animation()->Dash(false);
}

// ── Paths ──

void NcPathMover::StartPath(float stopByDistance) {
  bool follows = RecalculatePathTime > 0;
  _path = std::make_unique<AStarPathMoveHelper>(*Agent(), stopByDistance, follows, PathType);
  // At 0 or less the path is worked out once and not renewed. Otherwise 0.1 seconds is the least:
  // 0.02 becomes 0.1.
  _path->RecalculatePathTime = follows ? std::max(0.1f, RecalculatePathTime) : 0;
  _curStopTime = 0;
  _dash.Open(Character().Get());
  if (auto battle = BattleManager::Instance())
    battle->OnSwapCharacter.Subscribe([this](auto&) { OnSwap(); }).AddTo(_disposable);
}

void NcPathMover::OnTick() {
  if (!_path) return;
  if (!_path->IsReady()) {
    // A path still being worked out is waited for; one that failed ends the task.
    if (_path->IsError()) End();
    return;
  }
  bool canMove = _dash.CanMove();
  // While the gate is shut the path isn't advanced, just asked whether it is already complete.
  bool arrived = canMove ? _path->Update(SpeedRate) : _path->IsComplete();
  // When time decides, arriving early doesn't end the task; it stays until StopTime has passed.
  if (arrived && StopType != E_MoveStopTypeForAI::Time) return End();
  if (IsThere()) return End();
  if (!canMove) return;
  Move(_path->Direction(), SpeedRate);
  if (StopType == E_MoveStopTypeForAI::Distance) return;
  // Reached only with the gate open, so the wait for the dash doesn't use up the time.
  _curStopTime += TeamDelta();
  if (_curStopTime > StopTime) End();
}

void NcPathMover::OnStopped() {
  if (_path) _path->Clear();
  _dash.Close();
  NcMoveBase::OnStopped();
}

// ── Far places ──

namespace {

// The middles of all cells to which the way is no longer than that, the nearest first.
std::vector<glm::vec3> PlacesWithin(const NavigationGrid& grid, glm::vec3 origin, float reach) {
  using Cell = NavigationGrid::Cell;
  // Null for a place outside the grid as well as for a blocked cell, so callers need a single
  // test.
  auto walkableAt = [&grid](glm::vec3 place) {
    auto* cell = grid.CellAt(place);
    return cell && cell->walkable ? cell : nullptr;
  };
  std::vector<glm::vec3> places;
  std::set<const Cell*> found;
  // Ordered by the length of the way, so the first entry is the shortest. A cell can be in here
  // several times with different lengths; the first one taken out counts and the rest are dropped.
  std::set<std::pair<float, const Cell*>> open;
  if (auto* start = grid.NearestWalkable(origin)) open.emplace(0.0f, start);
  while (!open.empty()) {
    auto [way, cell] = open.extract(open.begin()).value();
    if (!found.insert(cell).second) continue;
    places.push_back(cell->position);
    for (float x : {-grid.cellSize, 0.0f, grid.cellSize}) {
      for (float z : {-grid.cellSize, 0.0f, grid.cellSize}) {
        auto* next = walkableAt(cell->position + glm::vec3(x, 0, z));
        // A diagonal step costs more than a straight one. With cells of 1 and a reach of 2.5, one
        // of each (2.41) is within it, two diagonals (2.83) are not.
        float further = way + std::hypot(x, z);
        if (!next || further > reach || found.contains(next)) continue;
        // No corner is cut.
        if (walkableAt(cell->position + glm::vec3(x, 0, 0)) &&
            walkableAt(cell->position + glm::vec3(0, 0, z)))
          open.emplace(further, next);
      }
    }
  }
  return places;
}

}  // namespace

std::optional<glm::vec3> PickFarNode(glm::vec3 origin, glm::vec3 reference, int searchArea, bool atLeastOne) {
  auto* grid = NavigationGrid::Find(EnumName(E_PathGraphType::Default));
  if (!grid) return std::nullopt;
  // The area is given in thousandths: 5000 is a way of 5 units.
  auto places = PlacesWithin(*grid, origin, static_cast<float>(searchArea) * 0.001f);
  std::ranges::stable_sort(places, std::greater(),
                           [&](glm::vec3 place) { return glm::length(Level(place - reference)); });
  // The farther half, rounded down: 9 places leave 4 to draw from, and a single one leaves none
  // unless atLeastOne is set.
  int count = std::max(static_cast<int>(places.size() / 2), atLeastOne && !places.empty() ? 1 : 0);
  if (count == 0) return std::nullopt;
  return places[static_cast<size_t>(Random::Range(0, count))];
}

}  // namespace Korvane
