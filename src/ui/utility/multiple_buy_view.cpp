/*
 * Lets the player choose how many to buy with a slider, buttons for least and most, and plus and
 * minus buttons that run while held. Each of these ends in Show, which stores the count, writes
 * the label, tells the listeners and moves the slider. Initialize binds the controls for one
 * maximum and may be called again, as it first drops the former subscriptions and stops a run in
 * progress.
 */
#include "ui/utility/multiple_buy_view.h"

#include "framework/presentation/widgets/pointer_streams.h"
#include "framework/upward.h"
#include "ui/buttons/ui_btn_utility.h"

namespace Korvane {

REGISTER_COMPONENT(MultipleBuyView);

namespace {

// Null for a missing button or one without the component; the setters below then do nothing.
UIBtnUtility* LooksOf(const Ptr<Button>& button) { return button ? button->Get<UIBtnUtility>() : nullptr; }

}  // namespace

void MultipleBuyView::Show(int count) {
  // Raises low counts to _least, so callers may pass 0 for the smallest choice.
  count = std::max(count, _least);
  _buyCount = count;
  if (_count) _count->text = fmt::format("(+{})", count);
  _subjectChange.Publish(count);
  // Set silently, or the slider's change would lead straight back into Show.
  if (_slider) _slider->SetSilently(static_cast<float>(count));
}

void MultipleBuyView::Initialize(int maxBuyCount, const std::string& desc, bool setMax, int currentBuyCount) {
  _disposable.Clear();
  _run.Kill();
  // Has to be set before the buttons are bound, since RunWhileHeld binds nothing at a maximum of
  // 0.
  _maxBuyCount = std::max(0, maxBuyCount);
  if (_desc && !desc.empty()) _desc->text = desc;
  if (_slider) {
    _slider->wholeNumbers = true;
    _slider->SetRange(static_cast<float>(_least), static_cast<float>(_maxBuyCount));
    _slider->Changes()
        .Subscribe(
            [this](float value) { Show(std::min(std::max(1, static_cast<int>(value)), _maxBuyCount)); })
        .AddTo(_disposable);
  }
  ShowOnClick(_min, 0);
  ShowOnClick(_max, maxBuyCount);
  RunWhileHeld(_minus, 0, -1);
  RunWhileHeld(_plus, maxBuyCount, 1);
  if (_plus)
    _plus->Clicks()
        .Subscribe([this] {
          PlaySoundEffect("Touch");
          _plusPress.Publish();
        })
        .AddTo(_disposable);
  // Comes last, when the slider already has its new range.
  Show(setMax ? _maxBuyCount : std::clamp(currentBuyCount, 0, _maxBuyCount));
}

void MultipleBuyView::PlusButtonRedDot(bool isRedDot) {
  if (auto* looks = LooksOf(_plus)) looks->SetRedDot(isRedDot);
}

void MultipleBuyView::MinButtonRedDot(bool isRedDot) {
  if (auto* looks = LooksOf(_minus)) looks->SetRedDot(isRedDot);
}

void MultipleBuyView::PlusButtonType(bool type) {
  if (auto* looks = LooksOf(_plus)) looks->SetButtonType(type ? E_ButtonType::Enable : E_ButtonType::Disable);
}

void MultipleBuyView::MinButtonType(bool type) {
  if (auto* looks = LooksOf(_minus))
    looks->SetButtonType(type ? E_ButtonType::Enable : E_ButtonType::Disable);
}

void MultipleBuyView::ShowOnClick(const Ptr<Button>& button, int count) {
  if (!button) return;
  button->Clicks()
      .Subscribe([this, count] {
        PlaySoundEffect("Touch");
        if (_maxBuyCount > 0) Show(count);
      })
      .AddTo(_disposable);
}

// A short tap makes one step; held, it runs to the end and the release adds a last one.
void MultipleBuyView::RunWhileHeld(const Ptr<Button>& button, int end, int step) {
  if (!button || _maxBuyCount <= 0) return;
  auto& pointer = button->GetOrAdd<EventTriggerHandler>();
  pointer.OnEventDown()
      .Subscribe([this, end, step] {
        _run.Kill();
        // Gives each step the same time, whatever the distance: from 8, a run up to 20 lasts 12
        // intervals and one down lasts 7, to the count of 1. At the end already, it lasts none.
        int steps = step > 0 ? end - _buyCount : _buyCount - 1;
        _run = Tween::Value(*this, static_cast<float>(_buyCount), static_cast<float>(end),
                            _interval * static_cast<float>(std::max(0, steps)),
                            [this](float count) { Show(static_cast<int>(count)); })
                   .SetDelay(0.2f)
                   .SetEase(Ease::Linear);
      })
      .AddTo(_disposable);
  pointer.OnEventUp()
      .Subscribe([this, step] {
        // Stopped before the last step, or the run would go on and overwrite it. At a maximum of
        // 20, a release of plus at 20 stays there.
        _run.Kill();
        Show(std::clamp(_buyCount + step, 0, _maxBuyCount));
      })
      .AddTo(_disposable);
}

}  // namespace Korvane
