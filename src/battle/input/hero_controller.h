#pragma once

#include <glm/vec2.hpp>

#include "engine/core/stream.h"
#include "framework/framework.h"

namespace Korvane {

// Where the player wants to go, on the screen.
struct InputInfo {
  float Power = 0;  // from 0 to 1
  glm::vec2 Direction{0};
  glm::vec2 StartPosition{0};  // where the touch began, in pixels
};

// What the player does with the hero.
class IHeroController {
 public:
  virtual ~IHeroController() = default;

  Subject<InputInfo> OnInput;  // every frame while steering
  Subject<> OnRelease;
  Subject<> OnDoubleTouch;
  Subject<InputInfo> OnDash;

  virtual void Start() = 0;
  virtual void Stop() = 0;
  virtual bool IsOn() const { return true; }
  // No diagonals.
  virtual void Direction4Only(bool on) { _isDirection4 = on; }

 protected:
  bool _isDirection4 = false;
};

}  // namespace Korvane
