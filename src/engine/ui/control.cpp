/*
 * Tells whether a control takes input, asking the groups around it last.
 */
#include "engine/ui/control.h"

#include "engine/ui/canvas_group.h"

namespace engine {

REGISTER_COMPONENT(Control);

bool Control::Reacts() const { return IsActive() && interactable && CanvasGroup::On(Host()).interactable; }

}  // namespace engine
