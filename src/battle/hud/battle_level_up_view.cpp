/*
 * Shows gains of experience on a slider beside a level number. ShowExpProgress only queues a gain;
 * OnFrame starts them one at a time while the view is playing, and ShowExpAnimationAsync fills the
 * slider once for each level before it moves to the remaining share. Initialize has to come first,
 * since it sets the level and the maximum and empties the queue.
 */
#include "battle/hud/battle_level_up_view.h"

#include "common/localization/localize.h"
#include "engine/core/delay_while_alive.h"
#include "ui/kit/parts.h"

namespace Korvane {

REGISTER_COMPONENT(BattleLevelUpView);

void BattleLevelUpView::Initialize(int currentLevel, int maxLevel, float currentRate) {
  _isFull = currentLevel == maxLevel;
  _expSlider->Initialize(0, 1, _isFull ? 1 : currentRate);
  Ui::Text(_levelNumber, currentLevel);
  if (_group) _group->alpha = 0;
  _currentLevel = currentLevel;
  _maxLevel = maxLevel;
  _expProgressQueue.clear();
  Ui::Hide(_stepDescription);
}

Task<> BattleLevelUpView::ShowAsync() {
  Host().SetActive(true);
  _isPlaying = true;
  // Stops a fade that still runs, which would pull the same alpha the other way.
  _tw.Kill();
  if (_group) {
    _group->alpha = 0;
    _tw = Tween::To(*_group, &CanvasGroup::alpha, 1, 0.3f);
  }
  co_await DelayWhileAlive(0.4, Clock::Unscaled);
}

Task<> BattleLevelUpView::HideAsync() {
  if (!_group) co_return;
  // OnFrame takes gains only while _isPlaying is set, so the flag falls after this wait. Cleared
  // earlier, a queued gain would stay and the wait would not end.
  co_await Until([this] { return !IsCounting(); });
  co_await DelayWhileAlive(0.08);
  if (!_group) co_return;
  _tw = Tween::To(*_group, &CanvasGroup::alpha, 0, 0.15f);
  co_await DelayWhileAlive(0.08);
  _isPlaying = false;
  Host().SetActive(false);
}

void BattleLevelUpView::OnFrame() {
  if (!_isPlaying || _isGainExpInProgress || _expProgressQueue.empty()) return;
  auto info = _expProgressQueue.front();
  _expProgressQueue.pop_front();
  ShowExpAnimationAsync(info).Forget();
}

Task<> BattleLevelUpView::ShowExpAnimationAsync(ExpGainInfo info) {
  _isGainExpInProgress = true;
  // Lowers the flag however the task ends; if it stayed up, OnFrame would start no further gain.
  ScopedSubscription end = Subscription::FromAction([this] { _isGainExpInProgress = false; });
  Ui::Show(_levelNumber);
  _expSlider->SetEaseDuration(0.3f);
  // From level 3 of 10, a gain of two levels and a rate of 0.4 fills the slider, shows 4, empties
  // it, fills it again, shows 5, empties it and ends at 0.4.
  for (int i = 0; i < info.LevelUpCount; ++i) {
    co_await UpdateGaugeAsync(1);
    _isFull = _currentLevel + 1 >= _maxLevel;
    if (_isFull) {
      PlayLevelUpAsync(Localize::Get("SYSTEM_COMMON_TXT_ABILITY_MAX_EN")).Forget();
      co_await DelayWhileAlive(0.1, Clock::Unscaled);
    } else {
      PlayLevelUpAsync(std::to_string(++_currentLevel)).Forget();
      co_await DelayWhileAlive(0.8, Clock::Unscaled);
      _expSlider->SetImmediateValue(0);
    }
  }
  if (!_isFull) co_await UpdateGaugeAsync(info.CurrentRate);
}

Task<> BattleLevelUpView::UpdateGaugeAsync(float rate) {
  _expSlider->SetValue(rate);
  co_await _expSlider->OnComplete().Next();
}

Task<> BattleLevelUpView::PlayLevelUpAsync(std::string level) {
  auto clip = _levelupAnimation ? _levelupAnimation->Clip() : nullptr;
  // Without a bridge or the event in the clip, nothing would tell when to change the number, so it
  // changes at once.
  if (!clip || !_levelupAnimationEventBridge || !clip->FindEvent("OnEventTrigger")) {
    Ui::Text(_levelNumber, level);
    if (!clip) co_return;
  }
  // Lasts only as long as this animation, so later events don't write this level again.
  ScopedSubscription turn;
  if (_levelupAnimationEventBridge)
    turn =
        _levelupAnimationEventBridge->OnEvent().Subscribe([this, level] { Ui::Text(_levelNumber, level); });
  co_await _levelupAnimation->PlayAsync();
}

Task<> BattleLevelUpView::ShowInstantLevelAsync(float currentRate, int levelUpCount) {
  co_await ShowAsync();
  _expSlider->SetImmediateValue(currentRate);
  // At level 8 of 10, one level more shows 9. Two more reach the maximum: its text appears and
  // _currentLevel stays 8.
  bool isBelowMax = _currentLevel + levelUpCount < _maxLevel;
  if (isBelowMax) _currentLevel += levelUpCount;
  Ui::Text(_levelNumber,
           isBelowMax ? std::to_string(_currentLevel) : Localize::Get("SYSTEM_COMMON_TXT_ABILITY_MAX_EN"));
  co_await DelayWhileAlive(0.8, Clock::Unscaled);
  co_await HideAsync();
}

void BattleLevelUpView::UpdateStepDescription(std::string description) {
  Ui::Show(_stepDescription);
  Ui::Text(_stepDescription, std::move(description));
}

void BattleLevelUpView::UpdateTimer(std::string timerText) { Ui::Text(_timerText, std::move(timerText)); }

}  // namespace Korvane
