#include "battle/input/touch_controller.h"

#include "engine/core/loop.h"
#include "engine/draw/screen.h"
#include "engine/input/input.h"
#include "framework/presentation/widgets/pointer_streams.h"

namespace Korvane {

namespace {

constexpr double dashTime = 0.3;
constexpr float dashDistance = 150;  // pixels; in a window smaller than a phone's screen as much less
constexpr double doubleTapTime = 0.25;

const Touch* TouchOf(int finger) {
  auto& touches = Input::Touches();
  auto touch = std::ranges::find(touches, finger, &Touch::finger);
  return touch == touches.end() ? nullptr : &*touch;
}

std::optional<Touch::Phase> MousePhase() {
  auto* mouse = TouchOf(0);
  return mouse ? std::optional(mouse->phase) : std::nullopt;
}

glm::vec2 Normalized(glm::vec2 v) { return v == glm::vec2(0) ? v : glm::normalize(v); }

}  // namespace

bool InputTouch::IsTouch() const { return TouchOf(_finger) != nullptr; }
bool InputTouch::IsTouchDown() const {
  auto* touch = TouchOf(_finger);
  return touch && touch->phase == Touch::Phase::Began;
}
bool InputTouch::IsTouchUp() const {
  auto* touch = TouchOf(_finger);
  return touch && touch->phase == Touch::Phase::Ended;
}
glm::vec2 InputTouch::TouchPosition() const {
  auto* touch = TouchOf(_finger);
  return touch ? touch->position : glm::vec2(0);
}

bool InputMouse::IsTouch() const { return MousePhase() && !IsTouchUp(); }
bool InputMouse::IsTouchDown() const { return MousePhase() == Touch::Phase::Began; }
bool InputMouse::IsTouchUp() const { return MousePhase() == Touch::Phase::Ended; }
glm::vec2 InputMouse::TouchPosition() const { return Input::PointerPosition(); }

TouchController::TouchController(glm::vec2 referenceSize, float radius, std::shared_ptr<IInputBase> input)
    : _input(std::move(input)), _referenceSize(referenceSize), _radius(radius) {
  LogTrace("ui radius size {0}, {1}:{2}", _radius * Scale(), Screen::Size().x, Screen::Size().y);
}

float TouchController::Scale() const {
  auto scale = Screen::Size() / _referenceSize;
  return std::min(scale.x, scale.y);
}

void TouchController::SetDependencyUI(const std::vector<Ptr<EventTriggerHandler>>& touchBoxes) {
  _areas.Clear();
  _lock = true;
  for (auto& area : touchBoxes) {
    area->OnEventDown()
        .Subscribe([this](const PointerEvent& event) {
          if (!_isFirstTouch) return;
          _lock = false;
          _finger = event.finger;
          _input->Follow(_finger);
        })
        .AddTo(_areas);
    area->OnEventUp()
        .Subscribe([this](const PointerEvent& event) {
          if (event.finger != _finger) return;
          _lock = true;
          Release();
        })
        .AddTo(_areas);
  }
}

void TouchController::Start() {
  _running.Clear();
  EveryFrame().Subscribe([this] { Update(); }).AddTo(_running);
  // The tap that has just ended a pause, or a choice for which time stood still, is none of the fight.
  auto taps = EveryFrame().Skip(1).Filter(
      [input = _input](Unit) { return Time::Scale() > 0 && Time::Delta() > 0 && input->IsTouchUp(); });
  GroupByGap(taps, doubleTapTime)
      .Subscribe([this](const std::vector<Unit>& group) {
        if (group.size() > 1) OnDoubleTouch.Publish();
      })
      .AddTo(_running);
}

void TouchController::Stop() {
  Release();
  _running.Clear();
}

void TouchController::Release() {
  _isFirstTouch = true;
  OnRelease.Publish();
}

void TouchController::Update() {
  if (!_lock) {
    if (_input->IsTouch())
      Steer();
    else if (!_isFirstTouch)
      Release();
  }
  CheckDash();
}

void TouchController::Steer() {
  auto position = _input->TouchPosition();
  if (std::exchange(_isFirstTouch, false)) {
    _startPosition = position;
    _isTouched = true;
    _touchStartTime = Time::Now(Clock::Unscaled);
  }
  auto way = position - _startPosition;
  float power = std::clamp(glm::length(way) / (_radius * Scale()), 0.0f, 1.0f);
  if (_isDirection4) (std::abs(way.x) > std::abs(way.y) ? way.y : way.x) = 0;
  OnInput.Publish({power, Normalized(way), _startPosition});
}

void TouchController::CheckDash() {
  if (!_input->IsTouchUp() || !std::exchange(_isTouched, false)) return;
  auto way = _input->TouchPosition() - _startPosition;
  if (Time::Now(Clock::Unscaled) - _touchStartTime <= dashTime &&
      glm::length(way) >= std::min(Scale(), 1.0f) * dashDistance)
    OnDash.Publish({1, Normalized(way), _startPosition});
}

}  // namespace Korvane
