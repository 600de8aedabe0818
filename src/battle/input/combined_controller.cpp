#include "battle/input/combined_controller.h"

namespace Korvane {

CombinedController::CombinedController(Parts parts) : _parts(std::move(parts)) {
  auto passOn = [this](auto& from, auto& to) {
    from.Subscribe([&to](const auto& value) { to.Publish(value); }).AddTo(_listening);
  };
  for (auto& part : _parts) {
    passOn(part->OnInput, OnInput);
    passOn(part->OnRelease, OnRelease);
    passOn(part->OnDoubleTouch, OnDoubleTouch);
    passOn(part->OnDash, OnDash);
  }
}

void CombinedController::Start() {
  _isOn = true;
  for (auto& part : _parts) part->Start();
}

void CombinedController::Stop() {
  _isOn = false;
  for (auto& part : _parts) part->Stop();
}

void CombinedController::Direction4Only(bool on) {
  for (auto& part : _parts) part->Direction4Only(on);
}

}  // namespace Korvane
