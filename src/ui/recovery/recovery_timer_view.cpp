/*
 * Shows a recovery timer's points and remaining time, and plays an effect when points are gained.
 * Initialize ties a view to one timer through subscriptions; Release cuts them and stops the
 * timer.
 */
#include "ui/recovery/recovery_timer_view.h"

#include "common/sound/sound_extension.h"

namespace Korvane {

REGISTER_COMPONENT(BaseRecoveryTimerView);
REGISTER_COMPONENT(BlockRecoveryTimerView);
REGISTER_COMPONENT(FillAmountRecoveryTimerView);
REGISTER_COMPONENT(TicketRecoveryTimerView);

void BaseRecoveryTimerView::Initialize(const UserRecoveryModel& recoveryModel,
                                       std::shared_ptr<RecoveryTimer> timer) {
  Release();
  _timer = timer;
  _maxPoint = recoveryModel.MaxPoint;
  timer->OnRemainTimeSec().Subscribe([this](int64_t left) { UpdateTime(left); }).AddTo(_disposables);
  // The remaining time is subscribed before this call, which publishes the first countdown. The
  // points are subscribed after it, so that those recovered since the stamp arrive as one number,
  // not as a second step.
  timer->UpdatePoint(recoveryModel.CurrentPoint, recoveryModel.StampTime);
  timer->CurrentPoint.Subscribe([this](int point) { UpdatePoint(point); }).AddTo(_disposables);
}

void BaseRecoveryTimerView::Release() {
  _disposables.Clear();
  // Stopped explicitly, since others may still hold the timer.
  if (_timer) _timer->Dispose();
  _timer = nullptr;
}

void BaseRecoveryTimerView::Hide() {
  if (_timeRoot) _timeRoot->SetActive(false);
  Release();
}

Stream<Unit> BaseRecoveryTimerView::OnSelect() const {
  return _button ? ButtonClickEventHelper::OnClickEvent(*_button, E_Se::Touch) : Stream<Unit>();
}

void BaseRecoveryTimerView::UpdatePoint(int current) {
  // The limit touches only the text: 120 points with a limit of 99 read 99, while the gain below
  // is judged by 120.
  int shown = _limitPoint > 0 ? std::min(current, _limitPoint) : current;
  if (_maxPointText) _maxPointText->text = std::to_string(_maxPoint);
  if (_currentPointText)
    _currentPointText->text = _maxPointText ? std::to_string(shown) : fmt::format("{}/{}", shown, _maxPoint);
  if (current >= _maxPoint && _timeRoot) _timeRoot->SetActive(false);
  if (current > std::exchange(_lastPoint, current) && _recoveryEffect) PlayEffectAsync().Forget();
}

Task<> BaseRecoveryTimerView::PlayEffectAsync() {
  // A local handle, checked again after the wait, because the effect may be destroyed while it
  // plays.
  auto effect = _recoveryEffect;
  effect->Host().SetActive(true);
  co_await effect->PlayAsync();
  if (effect) effect->Host().SetActive(false);
}

void BaseRecoveryTimerView::UpdateTime(int64_t remainSecond) {
  if (_timeRoot) _timeRoot->SetActive(remainSecond > 0);
  if (remainSecond <= 0 || !_textTime) return;
  int64_t minutes = remainSecond / 60, seconds = remainSecond % 60;
  // 3725 seconds read 01:02:05 with hours and 62:05 without.
  _textTime->text = _isShowHour ? fmt::format("{:02}:{:02}:{:02}", minutes / 60, minutes % 60, seconds)
                                : fmt::format("{:02}:{:02}", minutes, seconds);
}

void BlockRecoveryTimerView::UpdatePoint(int current) {
  auto light = [](const std::vector<Ptr<Object>>& blocks, int count) {
    for (auto& block : blocks)
      if (block) block->SetActive(count-- > 0);
  };
  light(_gaugeList, current);
  // With 7 points of 5, two extra blocks light up; below the maximum the count is negative and
  // none do.
  light(_overGaugeList, current - MaxPoint());
  BaseRecoveryTimerView::UpdatePoint(current);
}

}  // namespace Korvane
