#include "battle/input/keyboard_controller.h"

#include "engine/core/loop.h"
#include "engine/input/input.h"
#include "framework/presentation/popup/waiting_popup.h"

namespace Korvane {

void KeyboardController::Start() {
  _running.Dispose();
  _sendRelease = false;
  _running = EveryFrame().Subscribe([this] { Update(); });
}

void KeyboardController::Stop() {
  OnRelease.Publish();
  _running.Dispose();
}

glm::vec2 KeyboardController::HeldDirection() const {
  constexpr std::pair<Key, glm::vec2> keys[] = {
      {Key::W, {0, 1}}, {Key::S, {0, -1}}, {Key::A, {-1, 0}}, {Key::D, {1, 0}}};
  glm::vec2 direction{0};
  for (auto& [key, way] : keys) {
    if (!Input::Held(key)) continue;
    direction += way;
    if (_isDirection4) break;
  }
  return direction == glm::vec2(0) ? direction : glm::normalize(direction);
}

void KeyboardController::Update() {
  if (Time::Scale() <= 0) return;
  bool isReading = WaitingPopup();
  if (!isReading && Input::Pressed(Key::Space)) OnDoubleTouch.Publish();
  if (Time::Now() < _dashEnd) return;
  auto direction = isReading ? glm::vec2(0) : HeldDirection();
  if (direction == glm::vec2(0)) {
    if (std::exchange(_sendRelease, false)) OnRelease.Publish();
    return;
  }
  _sendRelease = true;
  if (Input::Pressed(Key::Shift)) {
    _dashEnd = Time::Now() + 0.25;
    OnDash.Publish({1, direction, {0, 0}});
  } else {
    OnInput.Publish({1, direction, {0, 0}});
  }
}

}  // namespace Korvane
