/*
 * Counts successive hits of each attacker on one target and shows the count with a mark there.
 * Attack finds or creates the attacker's entry, starts over when the target changes and adds one.
 * A subscription to every step clears entries whose target is gone, dead or left alone too long,
 * yet the entries themselves stay until the manager's own Clear. If the marker prefab can't be
 * loaded, the counting works without marks.
 */
#include "battle/rules/overlap_attack_manager.h"

#include "battle/characters/go_character_base.h"
#include "battle/room/battle_prefab_cache.h"
#include "battle/room/battle_time.h"
#include "engine/core/loop.h"
#include "engine/templates/object_pool.h"

namespace Korvane {

REGISTER_COMPONENT(OverlapAttackMarker);

void OverlapAttackMarker::SetCount(int count) {
  // With three objects, a count of 1 shows the first and 5 shows the third; 0 gives -1, which
  // hides them all.
  int shown = std::min(static_cast<int>(_crosshairObjects.size()), count) - 1;
  for (int i = 0; i < static_cast<int>(_crosshairObjects.size()); ++i)
    _crosshairObjects[static_cast<size_t>(i)]->SetActive(i == shown);
}

// ── One attacker ──

void OverlapAttackManager::Data::SetCount(int count) {
  _count = count;
  // Every hit comes through here, so the idle time starts again with each.
  _curTime = 0;
  OnUpdateCount.Publish(count);
  if (_marker) _marker->Need<OverlapAttackMarker>().SetCount(count);
}

void OverlapAttackManager::Data::SetTarget(GoCharacterBase& target) {
  // Clear empties _target, so it has to come before the new one is set. Subscribers hear a 0
  // before the new count.
  Clear();
  _target = target;
  if (!_marker) return;
  _marker->SetParent(&target.Host());
  _marker->SetPosition(target.GetPosition(E_CharacterPosition::Center));
  _marker->SetActive(true);
}

void OverlapAttackManager::Data::Clear() {
  _target = nullptr;
  SetCount(0);
  if (!_marker) return;
  _marker->SetParent(nullptr);
  _marker->SetActive(false);
}

void OverlapAttackManager::Data::Process() {
  if (_count < 1) return;
  // Idle time runs on the clock of the target's team.
  if (_target) _curTime += BattleTime::GetDeltaTime(_target->MyTeam());
  if (_curTime > _clearTime || !_target || _target->IsDie())
    Clear();
  else if (_marker)
    _marker->SetActive(_target->IsActive());
}

// ── All ──

OverlapAttackManager::OverlapAttackManager() = default;
// The marks don't all go with the room: those that hung on a body stay where all bodies are kept.
OverlapAttackManager::~OverlapAttackManager() {
  Stop();
  for (auto& [id, data] : _attackers)
    if (data->_marker) data->_marker->Destroy();
}

Task<> OverlapAttackManager::InitializeAsync(std::shared_ptr<BattlePrefabCache> cache) {
  if (auto original = co_await cache->GetOrLoadAsync("Prefabs/OverlapAttackMarker"))
    _pool = ObjectPool::Create(original->Original());
}

void OverlapAttackManager::Start() {
  Stop();
  _update = EveryStep().Subscribe([this] {
    for (auto& [id, data] : _attackers) data->Process();
  });
}

void OverlapAttackManager::Clear() {
  for (auto& [id, data] : _attackers) {
    data->Clear();
    // An entry has a mark only if _pool existed when it was made, so the pool needs no check.
    if (data->_marker) _pool->Return(*data->_marker);
  }
  // References that Attack returned are no longer valid after this.
  _attackers.clear();
}

OverlapAttackManager::Data& OverlapAttackManager::Attack(int executorId, GoCharacterBase& target,
                                                         float clearTime) {
  auto& data = _attackers[executorId];
  if (!data) {
    data = std::make_unique<Data>();
    data->_clearTime = clearTime;
    data->_marker = _pool ? &_pool->Rent() : nullptr;
  }
  // Hits on A, A, B, A count 1, 2, 1, 1. After an idle clearing the target is null, so hitting the
  // same one again starts at 1 as well.
  if (data->Target() != &target) data->SetTarget(target);
  data->SetCount(data->Count() + 1);
  return *data;
}

bool OverlapAttackManager::CanOverlapAttack(int executorId, const GoCharacterBase& target) const {
  // Looks with find because [] would add a null entry, which the next step would then try to
  // process.
  auto data = _attackers.find(executorId);
  return data != _attackers.end() && data->second->Target() == &target;
}

int OverlapAttackManager::GetOverlapCount(int executorId) const {
  auto data = _attackers.find(executorId);
  return data == _attackers.end() ? 0 : data->second->Count();
}

}  // namespace Korvane
