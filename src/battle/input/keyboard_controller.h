#pragma once

#include "battle/input/hero_controller.h"

namespace Korvane {

// The keys W, A, S and D; Shift dashes, Space is a double tap.
class KeyboardController final : public IHeroController {
 public:
  ~KeyboardController() override { _running.Dispose(); }
  void Start() override;
  void Stop() override;

 private:
  void Update();
  glm::vec2 HeldDirection() const;

  Subscription _running;
  double _dashEnd = 0;  // no direction counts before
  bool _sendRelease = false;
};

}  // namespace Korvane
