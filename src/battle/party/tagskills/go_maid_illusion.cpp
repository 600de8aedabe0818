/*
 * Drives an illusion forward at a steady speed and tells the caller when its run is over. RunAsync
 * hands out a task, frames count its time, physics steps renew the velocity, and Complete finishes
 * it.
 */
#include "battle/party/tagskills/go_maid_illusion.h"

#include "battle/rules/collision_event_handler.h"
#include "engine/anim/animator.h"
#include "engine/physics/rigid_body.h"

namespace Korvane {

REGISTER_COMPONENT(GoMaidIllusion);

void GoMaidIllusion::OnCreated() {
  _rigidbody = Get<RigidBody>();
  _collisionEventHandler = Get<CollisionEventHandler>();
}

Task<> GoMaidIllusion::RunAsync(float speed, float time) {
  _task.emplace();
  _velocity = Host().Forward() * speed;
  _curTime = 0;
  _targetTime = time;
  if (_collisionEventHandler)
    _collisionEventHandler->OnEnterCollision.AsStream()
        .First()
        .Subscribe([this](const Contact* contact) {
          if (contact->other.Host().Tag() == Tag::Wall) Complete();
        })
        .AddTo(*this);
  return _task->GetTask();
}

void GoMaidIllusion::OnFrame() {
  if (_task && (_curTime += Time::Delta()) > _targetTime) Complete();
}

void GoMaidIllusion::OnStep() {
  if (_rigidbody) _rigidbody->velocity = _velocity;
}

void GoMaidIllusion::Complete() {
  Stop();
  if (!_task) return;
  // Taken out of _task before it is set, so a second Complete does nothing and a new run started
  // by the waiting code isn't wiped.
  auto task = *std::exchange(_task, std::nullopt);
  if (auto* animator = Get<Animator>()) animator->SetTrigger("End");
  task.Set();
}

}  // namespace Korvane
