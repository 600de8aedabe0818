#include "battle/ai/nc_move_base.h"

#include "battle/characters/character_animation.h"
#include "battle/driver/battle_manager.h"
#include "battle/rules/collision_event_handler.h"
#include "data/characters/data_character.h"
#include "engine/core/random.h"
#include "engine/navigation/navigation_grid.h"

namespace Korvane {

bool NcMoveBase::BeginMove() {
  _disposable.Clear();
  if (auto* character = Character()) character->IsKnockBackLock = IgnoreKnockback;
  if (!CanMove()) {
    End();
    return false;
  }
  if (auto* handler = Agent()->CollisionHandler())
    handler->OnEnterCollision.Subscribe([this](const Contact* contact) { OnContact(*contact); })
        .AddTo(_disposable);
  _moveTime = 0;
  EveryStep()
      .Subscribe([this](Unit) {
        _moveTime += TeamDelta();
        if (IsStopByObstacle && _moveTime > 0.2f) _checkStopByObstacle = true;
        _hitCheckPerFrame = false;
      })
      .AddTo(_disposable);
  return true;
}

void NcMoveBase::OnContact(const Contact& contact) {
  auto tag = contact.other.Host().Tag();
  bool flies = Character() && Character()->Data->MoveType == E_MoveType::Flying;
  bool counts = tag == Tag::Wall || (!flies && (tag == Tag::Obstacle || tag == Tag::Water));
  if (_hitCheckPerFrame || !counts) return;
  if (IsStopByObstacle && _checkStopByObstacle) return End();
  _hitCheckPerFrame = true;
  OnCollisionObstacle(contact);
}

void NcMoveBase::Move(glm::vec3 direction, float speedRate) {
  if (CanMove()) {
    Agent()->Move(direction, speedRate, LookAtDirection, MoveAnimation);
    return;
  }
  Agent()->Stop();
  if (auto* body = Agent()->Rigidbody()) body->velocity = {};
}

void NcMoveBase::OnStopped() {
  _disposable.Clear();
  if (auto* agent = Agent()) agent->Stop();
  auto* character = Character();
  if (!character) return;
  character->IsKnockBackLock = false;
  if (auto* animation = character->Animation()) animation->SetMoveSpeed(1);
}

// ── Dashing ──

void DashGate::Open(GoCharacterBase* character) {
  _character = character;
  auto* animation = character ? character->Animation() : nullptr;
  _canMove = !animation || !animation->IsExistDash;
  if (!animation) return;
  if (!_canMove) _dash = animation->OnDash.AsStream().First().Subscribe([this](Unit) { _canMove = true; });
  animation->Dash(true);
}

void DashGate::Close() {
  _dash.Dispose();
  if (_character && _character->Animation()) _character->Animation()->Dash(false);
}

// ── Paths ──

void NcPathMover::StartPath(float stopByDistance) {
  bool follows = RecalculatePathTime > 0;
  _path = std::make_unique<AStarPathMoveHelper>(*Agent(), stopByDistance, follows, PathType);
  _path->RecalculatePathTime = follows ? std::max(0.1f, RecalculatePathTime) : 0;
  _curStopTime = 0;
  _dash.Open(Character());
  if (auto battle = BattleManager::Instance())
    battle->OnSwapCharacter.Subscribe([this](auto&) { OnSwap(); }).AddTo(_disposable);
}

void NcPathMover::OnTick() {
  if (Time::Scale() == 0 || !_path) return;
  if (!_path->IsReady()) {
    if (_path->IsError()) End();
    return;
  }
  bool arrived = _path->Update(SpeedRate);
  if (arrived && StopType != E_MoveStopTypeForAI::Time) return End();
  if (IsThere()) return End();
  if (!_dash.CanMove()) return;
  Move(_path->Direction(), SpeedRate);
  if (StopType == E_MoveStopTypeForAI::Distance) return;
  _curStopTime += Time::Delta();
  if (_curStopTime > StopTime) End();
}

void NcPathMover::OnStopped() {
  if (_path) _path->Clear();
  _dash.Close();
  NcMoveBase::OnStopped();
}

// ── Far places ──

std::optional<glm::vec3> PickFarNode(glm::vec3 origin, glm::vec3 reference, int searchArea, bool atLeastOne) {
  auto* grid = NavigationGrid::Find(EnumName(E_PathGraphType::Default));
  if (!grid) return std::nullopt;
  float reach = static_cast<float>(searchArea) * 0.001f;
  std::vector<glm::vec3> places;
  for (auto& cell : grid->Cells())
    if (cell.walkable && glm::distance(cell.position, origin) <= reach) places.push_back(cell.position);
  std::ranges::stable_sort(places, std::greater(), [&](glm::vec3 place) {
    return std::hypot(place.x - reference.x, place.y - reference.y);
  });
  size_t count = std::max<size_t>(places.size() / 2, atLeastOne ? 1 : 0);
  places.resize(std::min(count, places.size()));
  if (places.empty()) return std::nullopt;
  // A place behind a wall can't be reached.
  for (int attempt = 0; attempt < 4; ++attempt) {
    auto place = places[static_cast<size_t>(Random::Range(0, static_cast<int>(places.size())))];
    if (grid->FindPath(origin, place).size() > 1) return place;
  }
  return std::nullopt;
}

}  // namespace Korvane
