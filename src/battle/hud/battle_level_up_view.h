#pragma once

#include <deque>

#include "engine/ui/canvas_group.h"
#include "framework/presentation/animation/animation_clip_player.h"
#include "framework/presentation/widgets/ease_value_view.h"
#include "ui/animation/ui_animation_event_bridge.h"

namespace Korvane {

// The soul level of the run and the way to the next one. Gains are shown one after the other.
class BattleLevelUpView : public Component {
 public:
  struct ExpGainInfo {
    float CurrentRate = 0;  // share of the way to the next level, after the gain
    int LevelUpCount = 0;
  };
  COMPONENT(BattleLevelUpView, Component)
  SETTINGS((Ptr<CanvasGroup>, _group), (Ptr<Label>, _levelNumber), (Ptr<EaseSlider>, _expSlider),
           (Ptr<AnimationClipPlayer>, _levelupAnimation),
           (Ptr<UIAnimationEventBridge>, _levelupAnimationEventBridge),  // any event: the number changes now
           (Ptr<Label>, _stepDescription), (Ptr<Label>, _timerText))     // of the invasion event
 public:
  void Initialize(int currentLevel, int maxLevel, float currentRate);
  Task<> ShowAsync();
  // Waits until every gain has been shown.
  Task<> HideAsync();
  void ShowExpProgress(float currentRate, int levelUpCount) {
    _expProgressQueue.push_back({currentRate, levelUpCount});
  }
  bool IsCounting() const { return _isGainExpInProgress || !_expProgressQueue.empty(); }
  // Comes, shows the result and goes.
  Task<> ShowInstantLevelAsync(float currentRate, int levelUpCount);
  void UpdateStepDescription(std::string description);
  void UpdateTimer(std::string timerText);

 protected:
  void OnFrame() override;

 private:
  Task<> ShowExpAnimationAsync(ExpGainInfo info);
  Task<> UpdateGaugeAsync(float rate);
  Task<> PlayLevelUpAsync(std::string level);

  Tween _tw;
  bool _isPlaying = false;
  bool _isGainExpInProgress = false;
  bool _isFull = false;  // there is no further level
  int _currentLevel = 0, _maxLevel = 0;
  std::deque<ExpGainInfo> _expProgressQueue;
};

}  // namespace Korvane
