/*
 * Opens 0.8 seconds after creation: only then does the handler wake and the loop effect show. The
 * first contact by the player that finds it unlocked publishes OnEnter, and no later one does.
 */
#include "battle/gimmicks/go_portal.h"

#include "battle/rules/collision_event_handler.h"
#include "engine/core/loop.h"

namespace Korvane {

REGISTER_COMPONENT(GoPortal);

void GoPortal::OnCreated() {
  for (auto& effect : {_loopEffect, _endEffect})
    if (effect) effect->SetActive(false);
  InitializeAsync().Forget();
}

Task<> GoPortal::InitializeAsync() {
  co_await Delay(0.8);
  if (!Alive()) co_return;
  if (_loopEffect) _loopEffect->SetActive(true);
  _eventHandler->Activate();
  _eventHandler->OnStay()
      .Subscribe([this](const Ptr<engine::Collider>& other) {
        // Listens to staying, not entering, so a player who stands here during the lock is still
        // noticed when it ends.
        if (_isLockForEnableTiming || _isEnterTriggered || other->Host().Tag() != Tag::Player) return;
        _isEnterTriggered = true;
        OnEnter.Publish(other);
      })
      .AddTo(*this);
}

void GoPortal::Hide() { _eventHandler->Deactivate(); }

Routine GoPortal::CoUnLockCollision() {
  _isLockForEnableTiming = true;
  co_await Frames(2);
  _isLockForEnableTiming = false;
}

}  // namespace Korvane
