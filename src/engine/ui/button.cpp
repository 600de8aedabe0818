#include "engine/ui/button.h"

namespace engine {

REGISTER_COMPONENT(Button);

void Button::Click() {
  Keep<Button> button(this);  // a subscriber may destroy it
  _clicks.Publish();
  RunAll(onClick);
}

void Button::OnPointerClick(const PointerEvent&) {
  if (Reacts()) Click();
}

}  // namespace engine
