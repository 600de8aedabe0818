#pragma once

#include "engine/object/object.h"
#include "framework/framework.h"

namespace Korvane {

// Lets an object float about its place.
class SimplePerlinNoiseAnimator : public Component {
 public:
  NESTED_ENUM(LoopType, None, Loop, Pingpong);
  COMPONENT(SimplePerlinNoiseAnimator, Component)
  SETTINGS((Ptr<Object>, _target),                                   // without one, its own object
           (glm::vec3, _scale, 0.0f), (glm::vec3, _position, 1.0f),  // how far it goes in all
           (float, _interval, 1.0f),                                 // seconds of a round
           (SimplePerlinNoiseAnimator::LoopType, _loop, LoopType::Loop), (bool, _playOnAwake, true))
  OPERATIONS(Play, Stop)
 public:
  // From where it rests, another way each time.
  void Play();
  // Back to where it was.
  void Stop();
  static glm::vec3 GeneratePerlinVector(glm::vec3 degree, float progress, float randomKey);

 protected:
  void OnActivated() override;
  void OnDeactivated() override { Stop(); }

 private:
  Routine Float();
  Routine _floating;
  bool _isPlay = false;
  glm::vec3 _tempPosition{0}, _tempScale{1};
};

}  // namespace Korvane
