#include "engine/ui/button.h"

namespace engine {

REGISTER_COMPONENT(Button);

void Button::Click() {
  Keep<Button> button(this);  // a subscriber may destroy it
  auto calls = onClick;       // a subscriber may destroy the button
  _clicks.Publish();
  RunAll(calls);
}

void Button::OnPointerClick(const PointerEvent&) {
  if (Reacts()) Click();
}

}  // namespace engine
