/*
 * Brings a localized line of text in and out through named tweens; AppearForAMoment does the
 * timing and can serve other views too.
 */
#include "battle/hud/battle_notification_view.h"

#include "engine/core/loop.h"
#include "ui/kit/parts.h"

namespace Korvane {

REGISTER_COMPONENT(BattleNotificationView);

Task<> AppearForAMoment(Ptr<TweenAnimation> tween, float seconds) {
  if (!tween) co_return;
  tween->RestartAll("Appear");
  co_await Delay(seconds);
  // Tested again because the tweens may have gone during the pause.
  if (!tween) co_return;
  tween->RestartAll("Disappear");
  co_await Delay(tween->LongestDuration("Disappear"));
}

Task<> BattleNotificationView::ShowAsync(std::string descKey, int count) {
  Host().SetActive(true);
  Ui::Localized(_desc, descKey, {count});
  co_await AppearForAMoment(_tween, _waiting);
}

}  // namespace Korvane
