#pragma once

#include "battle/input/hero_controller.h"
#include "engine/object/object.h"

namespace Tarsel {
class EventTriggerHandler;
}

namespace Korvane {

// One finger on the screen, or what stands for it.
class IInputBase {
 public:
  virtual ~IInputBase() = default;
  // Which one, where several may touch it.
  virtual void Follow(int finger) {}
  virtual bool IsTouch() const = 0;
  virtual bool IsTouchDown() const = 0;  // in this frame, as the next
  virtual bool IsTouchUp() const = 0;
  virtual glm::vec2 TouchPosition() const = 0;  // in pixels
};

class InputTouch final : public IInputBase {
 public:
  void Follow(int finger) override { _finger = finger; }
  bool IsTouch() const override;
  bool IsTouchDown() const override;
  bool IsTouchUp() const override;
  glm::vec2 TouchPosition() const override;

 private:
  int _finger = 0;
};

// The left button, which the engine counts as finger 0.
class InputMouse final : public IInputBase {
 public:
  bool IsTouch() const override;
  bool IsTouchDown() const override;
  bool IsTouchUp() const override;
  glm::vec2 TouchPosition() const override;
};

// A stick that is wherever the finger goes down. A quick flick is a dash.
class TouchController final : public IHeroController {
 public:
  // The radius of the stick is in units of the reference screen.
  TouchController(glm::vec2 referenceSize, float radius, std::shared_ptr<IInputBase> input);

  // It steers by touches that begin on these areas only. While one finger does, others don't disturb it.
  void SetDependencyUI(const std::vector<Ptr<EventTriggerHandler>>& touchBoxes);
  void Start() override;
  void Stop() override;

 private:
  void Update();
  void Steer();
  void CheckDash();
  void Release();
  // Pixels for one unit of the reference screen; the window may change its size during a fight.
  float Scale() const;

  std::shared_ptr<IInputBase> _input;
  int _finger = 0;  // which steers
  glm::vec2 _referenceSize;
  float _radius;
  glm::vec2 _startPosition{0};
  bool _isFirstTouch = true;
  bool _lock = false;
  bool _isTouched = false;
  double _touchStartTime = 0;
  Subscriptions _running, _areas;
};

}  // namespace Korvane
