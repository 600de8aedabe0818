#pragma once

#include "engine/object/object.h"

namespace Korvane {

// A notice that appears and goes.
class BattleNotificationView : public Component {
  COMPONENT(BattleNotificationView, Component)
 public:
  // A text with a number in it.
  Task<> ShowAsync(std::string descKey, int count);
};

}  // namespace Korvane
