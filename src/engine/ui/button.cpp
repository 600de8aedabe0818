#include "engine/ui/button.h"

namespace engine {

REGISTER_COMPONENT(Button);

void Button::Click() {
  _clicks.Publish();
  RunAll(onClick);
}

void Button::OnPointerClick(const PointerEvent&) {
  if (Reacts()) Click();
}

}  // namespace engine
