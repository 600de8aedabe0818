#pragma once

#include "engine/anim/tween_animation.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "framework/framework.h"

namespace Tarsel {

// A display whose number moves smoothly to each new value, also while the game stands still.
class EaseValueViewBase : public Component {
  COMPONENT(EaseValueViewBase, Component)
  SETTINGS((Ease, _ease, Ease::Linear), (float, _easeDuration, 0.2f),
           (Ptr<TweenAnimation>, _tweenAnimation))  // plays with each new value
 public:
  // What it shows now, which may still be on its way.
  float Value() const { return _currentValue; }
  void SetValue(float value);
  void SetImmediateValue(float value);
  // Both do nothing while it rests. Stopped, it stays where it is and nobody is told.
  void Complete();
  void Stop();
  // The display has arrived at a value.
  Stream<Unit> OnComplete() const { return _subjectComplete; }
  void SetEaseDuration(float duration) { _easeDuration = duration; }

 protected:
  const Property<float>& CurrentValue() const { return _currentValue; }
  // At once, and draws it even if it is the same.
  void ShowAnew(float value);

  Clock _clock = Clock::Unscaled;

 private:
  Subject<Unit> _subjectComplete;
  Property<float> _currentValue;
  Tween _tween;
};

// What bars have in common: a range, and everybody who wants to hear of each step.
class EaseBarBase : public EaseValueViewBase {
  COMPONENT(EaseBarBase, EaseValueViewBase)
 public:
  std::function<void(float)> OnUpdate;

  void Initialize(float minValue, float maxValue, float initialValue);
  void Initialize(float maxValue) { Initialize(0, maxValue, 0); }
  virtual void SetPosition(float value) = 0;

 protected:
  void OnCreated() override;
  // The share of the maximum, never below that of the minimum.
  float Share(float value) const;

 private:
  float _minValue = 0, _maxValue = 1;
};

class EaseSlider : public EaseBarBase {
  COMPONENT(EaseSlider, EaseBarBase)
  SETTINGS((Ptr<Slider>, _slider))  // from 0 to 1; without one, that on its own object
 public:
  void SetPosition(float value) override;
};

class EaseText : public EaseValueViewBase {
  COMPONENT(EaseText, EaseValueViewBase)
  SETTINGS((Ptr<Label>, _textLabel))
 public:
  // Until the next value.
  void SetText(const std::string& text);

 protected:
  void OnCreated() override;
};

// A bar that grows from the left end of its frame. Values are shares of the whole.
class Gauge : public EaseBarBase {
  COMPONENT(Gauge, EaseBarBase)
  SETTINGS((Ptr<Rectangle>, _container), (Ptr<Rectangle>, _bar),
           (Ptr<Rectangle>, _focus),           // stands at the bar's end
           (bool, _startToBorderSpace, true),  // room for the borders of the bar's sprite
           (float, _paddingX))                 // on each side
 public:
  void SetPosition(float value) override;
  // Made when first asked for.
  Rectangle& FocusTransform();

 protected:
  void OnCreated() override;

 private:
  Ptr<Image> _barImage;
  float _startBorderSize = 0;
  float _localMoveRate = 1;
};

}  // namespace Tarsel
