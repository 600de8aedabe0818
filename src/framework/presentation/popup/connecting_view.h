#pragma once

#include "engine/object/object.h"
#include "framework/framework.h"

namespace Tarsel {

// Tells the player that the game waits for the server. The full loading picture comes before it.
class ConnectingView : public Component {
  COMPONENT(ConnectingView, Component)
 protected:
  void OnCreated() override;
};

}  // namespace Tarsel
