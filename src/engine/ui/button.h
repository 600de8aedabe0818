/*
 * Publishes a click on its stream first and then runs the calls listed in onClick; a pointer's
 * click counts only while the control reacts.
 */
#pragma once

#include "engine/object/event_call.h"
#include "engine/ui/control.h"
#include "engine/ui/pointer_event.h"

namespace engine {

class Button : public Control, public ClickHandler {
  COMPONENT(Button, Control)
  SETTINGS((EventCalls, onClick))
  OPERATIONS(Click)
 public:
  Stream<Unit> Clicks() const { return _clicks; }
  // Clicks it by code, interactable or not.
  void Click();
  void OnPointerClick(const PointerEvent& event) override;

 private:
  Subject<Unit> _clicks;
};

}  // namespace engine
