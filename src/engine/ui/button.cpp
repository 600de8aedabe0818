#include "engine/ui/button.h"

namespace engine {

REGISTER_COMPONENT(Button);

void Button::Click() {
  _clicks.Publish();
  Invoke(onClick);
}

void Button::OnPointerClick(const PointerEvent&) {
  if (Reacts()) Click();
}

}  // namespace engine
