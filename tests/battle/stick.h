#pragma once

#include "battle/input/hero_controller.h"
#include "engine/core/loop.h"

namespace Korvane {

// With it a test steers the hero as a player does.
struct Stick final : IHeroController {
  void Start() override { isOn = true; }
  void Stop() override { isOn = false; }
  bool IsOn() const override { return isOn; }
  bool IsFourWays() const { return _isDirection4; }
  void Push(glm::vec2 direction, double seconds, float power = 1) {
    for (double time = 0; time < seconds; time += 1.0 / 60) {
      OnInput.Publish({.Power = power, .Direction = direction});
      Loop::Frame();
    }
  }
  bool isOn = true;
};

}  // namespace Korvane
