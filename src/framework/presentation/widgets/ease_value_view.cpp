/*
 * Shows a number that a tween carries to its target. The tween writes _currentValue, and the
 * subscriptions made in OnCreated draw each value: bars through SetPosition, texts through
 * SetText. A subclass of a bar that overrides OnCreated has to call the base one, or its values
 * are not drawn.
 */
#include "framework/presentation/widgets/ease_value_view.h"

#include "framework/data/util/mathf_ext.h"

namespace Tarsel {

REGISTER_COMPONENT(EaseValueViewBase);
REGISTER_COMPONENT(EaseBarBase);
REGISTER_COMPONENT(EaseSlider);
REGISTER_COMPONENT(EaseText);
REGISTER_COMPONENT(Gauge);

void EaseValueViewBase::SetValue(float value) {
  if (_tweenAnimation) _tweenAnimation->Restart();
  // The old move has to end first, or two tweens would write the same value. The new one starts
  // from where the display stands: broken off at 5 on the way to 10, it goes on from 5 and takes
  // the full duration.
  _tween.Kill();
  _tween = Tween::To(
               *this, [this] { return _currentValue.Value(); }, [this](float now) { _currentValue = now; },
               value, _easeDuration)
               .SetEase(_ease)
               .SetClock(_clock)
               .OnComplete([this] { _subjectComplete.Publish(); });
}

void EaseValueViewBase::SetImmediateValue(float value) {
  _tween.Kill();
  _currentValue = value;
}

// Initialize needs this: when the maximum goes from 100 to 200, a value of 50 stays the same but
// its share falls from 0.5 to 0.25.
void EaseValueViewBase::ShowAnew(float value) { _currentValue.SetAndPublish(value); }

void EaseValueViewBase::Complete() {
  if (_tween.Active()) _tween.Complete();
}

void EaseValueViewBase::Stop() { _tween.Kill(); }

// ── Bars ──

void EaseBarBase::OnCreated() {
  CurrentValue().Subscribe([this](float value) { SetPosition(value); }).AddTo(*this);
}

void EaseBarBase::Initialize(float minValue, float maxValue, float initialValue) {
  _minValue = minValue;
  _maxValue = maxValue;
  ShowAnew(initialValue);
}

float EaseBarBase::Share(float value) const {
  // With a range from 10 to 100, a value of 5 gives 0.1 and one of 250 gives 1.
  return _maxValue > 0 ? std::min(1.0f, std::max(_minValue, value) / _maxValue) : 0;
}

void EaseSlider::SetPosition(float value) {
  if (!_slider) _slider = Get<Slider>();
  if (_slider) _slider->Set(Share(value));
  if (OnUpdate) OnUpdate(value);
}

void EaseText::OnCreated() {
  CurrentValue()
      .Subscribe([this](float value) { SetText(std::to_string(MathfExt::RoundToEvenInt(value))); })
      .AddTo(*this);
}

void EaseText::SetText(const std::string& text) {
  if (_textLabel) _textLabel->text = text;
}

// ── Gauge ──

void Gauge::OnCreated() {
  if (_bar) {
    _barImage = _bar->Get<Image>();
    // A bar scaled to 0.5 needs offsets twice as long to cover the same width.
    if (float scale = _bar->Host().LocalScale().x; scale != 0) _localMoveRate = 1 / scale;
  }
  if (_startToBorderSpace && _barImage && _barImage->sprite && _barImage->type == ImageType::Sliced)
    _startBorderSize = _localMoveRate * (_barImage->sprite->Border.x + _barImage->sprite->Border.z);
  // Comes last because drawing a value uses the image and sizes found above.
  Super::OnCreated();
}

void Gauge::SetPosition(float value) {
  if (_container && _bar) {
    // For a container 200 wide, a rate of 1, borders of 20 and padding of 5, barWidth is 170. The
    // bar then ends at 110 for a value of 0.5, at 195 for 1, and at 5 for 0, where the borders get
    // no room either.
    float barWidth = _localMoveRate * _container->Width() - _startBorderSize - 2 * _paddingX;
    float end = _paddingX + (value > 0 ? _startBorderSize + barWidth * value : 0);
    if (_barImage && _barImage->type == ImageType::Filled) {
      _barImage->fillAmount = Share(value);
    } else {
      _bar->SetOffsetMax({end, _bar->OffsetMax().y});
      if (_paddingX > 0) _bar->anchoredPosition.x = _paddingX;
    }
    if (_focus) _focus->anchoredPosition.x = end;
  }
  if (OnUpdate) OnUpdate(value);
}

Rectangle& Gauge::FocusTransform() {
  if (!_focus) {
    auto& focus = Object::Create("Focus(Runtime Created)", &_container->Host()).Add<Rectangle>();
    // Anchored to the left edge, because SetPosition measures the bar's end from there.
    focus.anchorMin = focus.anchorMax = {0, 0.5f};
    focus.anchoredPosition = _bar->OffsetMax();
    _focus = &focus;
  }
  return *_focus;
}

}  // namespace Tarsel
