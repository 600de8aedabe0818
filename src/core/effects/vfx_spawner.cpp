/*
 * Runs one loop that waits, picks a template, spawns a round of copies and then hides or destroys
 * them. It ends after one round or goes on, depending on the settings.
 */
#include "core/effects/vfx_spawner.h"

#include "engine/core/loop.h"
#include "engine/core/random.h"

namespace Korvane {

REGISTER_COMPONENT(VfxSpawner);

void VfxSpawner::OnActivated() {
  // Being shown again during a round must not start a second loop.
  if (!_isRunning && !_templates.empty()) SpawnLoop().Forget();
}

Task<> VfxSpawner::SpawnLoop() {
  _isRunning = true;
  // Resets the flag however the coroutine ends, so a later activation can spawn again.
  ScopedSubscription ending(Subscription::FromAction([this] { _isRunning = false; }));
  while (Alive()) {
    co_await Until([this] { return IsActive(); });
    co_await Delay(_spawnStartDelay);
    auto effect =
        _templates[static_cast<size_t>(Random::Range(0, static_cast<int>(_templates.size())))].Shared();
    if (!IsActive() || !effect) {
      // Without this wait, a missing effect and a start delay of 0 could keep the loop spinning
      // within one frame.
      co_await NextFrame();
      continue;
    }
    co_await SpawnRound(effect);
    if (_spawnOnce) co_return;
  }
}

Task<> VfxSpawner::SpawnRound(Shared<Template> effect) {
  for (int i = 0; i < _spawnCount && Alive(); ++i) {
    auto around = [](float range) { return Random::Range(-range, range); };
    glm::vec3 offset{around(_rangeX), around(_rangeY), around(_rangeZ)};
    _templatePool.emplace_back(
        InstantiateAt(*effect, Host().Position() + offset, effect->Original().LocalRotation()));
    // Also follows the last copy: three copies at the default delays are hidden about 2.3 seconds
    // after the first appears.
    co_await Delay(_spawnBetweenDelay);
  }
  co_await Delay(_deactivationDelay);
  HideAll();
}

void VfxSpawner::HideAll() {
  for (auto& copy : _templatePool) {
    // A copy may have been destroyed elsewhere meanwhile.
    if (!copy) continue;
    copy->SetActive(false);
    if (_destroyTemplatesAfterUse) copy->Destroy();
  }
  if (_destroyTemplatesAfterUse) _templatePool.clear();
}

}  // namespace Korvane
