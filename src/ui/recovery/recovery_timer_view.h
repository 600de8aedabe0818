#pragma once

#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "framework/presentation/animation/animation_clip_player.h"
#include "ui/recovery/recovery_timer.h"
#include "userdata/account/user_recovery_model.h"

namespace Korvane {

// "3/10", and the time to the next point.
class BaseRecoveryTimerView : public Component {
  COMPONENT(BaseRecoveryTimerView, Component)
  SETTINGS((Ptr<Object>, _timeRoot), (Ptr<Label>, _textTime), (Ptr<Label>, _currentPointText),
           (Ptr<Label>, _maxPointText),  // without one, the other shows both
           (Ptr<Button>, _button), (Ptr<AnimationClipPlayerBase>, _recoveryEffect),
           (int, _limitPoint),  // the highest number shown; 0 for any
           (bool, _isShowHour))
 public:
  // The timer starts from the model as it is now.
  void Initialize(const UserRecoveryModel& recoveryModel, std::shared_ptr<RecoveryTimer> timer);
  // Lets go of the timer too.
  void Hide();
  Stream<Unit> OnSelect() const;
  int Current() const { return _timer ? _timer->CurrentPoint.Value() : 0; }
  int MaxPoint() const { return _maxPoint; }

 protected:
  virtual void UpdatePoint(int current);
  void OnDestroyed() override { Release(); }

 private:
  void UpdateTime(int64_t remainSecond);
  Task<> PlayEffectAsync();
  void Release();

  int _maxPoint = 0;
  int _lastPoint = INT32_MAX;  // so that the first one is no gain
  std::shared_ptr<RecoveryTimer> _timer;
  Subscriptions _disposables;
};

// The same with a block for each point.
class BlockRecoveryTimerView : public BaseRecoveryTimerView {
  COMPONENT(BlockRecoveryTimerView, BaseRecoveryTimerView)
  SETTINGS((std::vector<Ptr<Object>>, _gaugeList),
           (std::vector<Ptr<Object>>, _overGaugeList))  // beyond the maximum
 protected:
  void UpdatePoint(int current) override;
};

// As they are called in templates.
class FillAmountRecoveryTimerView : public BaseRecoveryTimerView {
  COMPONENT(FillAmountRecoveryTimerView, BaseRecoveryTimerView)
};
class TicketRecoveryTimerView : public BaseRecoveryTimerView {
  COMPONENT(TicketRecoveryTimerView, BaseRecoveryTimerView)
};

}  // namespace Korvane
