#pragma once

#include "engine/object/object.h"
#include "framework/framework.h"

namespace engine {
class RigidBody;
}

namespace Korvane {

class CollisionEventHandler;

// Runs straight ahead until its time is over. A wall stops it only if it has met nothing before.
class GoMaidIllusion final : public Component {
  COMPONENT(GoMaidIllusion, Component)
 public:
  Task<> RunAsync(float speed, float time);
  void Stop() { _velocity = {}; }
  void Complete();

 protected:
  void OnCreated() override;
  void OnFrame() override;
  void OnStep() override;

 private:
  Ptr<RigidBody> _rigidbody;
  Ptr<CollisionEventHandler> _collisionEventHandler;
  glm::vec3 _velocity{0};
  float _targetTime = 3, _curTime = 0;
  std::optional<Completion<>> _task;  // while it runs
};

}  // namespace Korvane
