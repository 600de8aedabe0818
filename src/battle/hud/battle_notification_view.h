#pragma once

#include "engine/anim/tween_animation.h"
#include "engine/ui/label.h"
#include "framework/framework.h"

namespace Korvane {

// Plays the tweens "Appear" and "Disappear", with a pause in between. Without tweens it ends at once.
Task<> AppearForAMoment(Ptr<TweenAnimation> tween, float seconds);

// A line of text that comes for a moment during a battle.
class BattleNotificationView : public Component {
  COMPONENT(BattleNotificationView, Component)
  SETTINGS((Ptr<TweenAnimation>, _tween), (float, _waiting, 2.0f), (Ptr<Label>, _desc))
 public:
  // Ends when it has gone. The text's {0} is the count.
  Task<> ShowAsync(std::string descKey, int count);
};

}  // namespace Korvane
