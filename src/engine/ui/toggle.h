#pragma once

#include "engine/object/event_call.h"
#include "engine/ui/control.h"
#include "engine/ui/pointer_event.h"

namespace engine {

class ToggleGroup;

// A switch that is on or off.
class Toggle : public Control, public ClickHandler {
  COMPONENT(Toggle, Control)
  SETTINGS((bool, isOn),               // read it; write it through Set
           (Ptr<Object>, checkMark),   // shown while it is on
           (Ptr<Object>, offMark),     // shown while it is off
           (Ptr<ToggleGroup>, group),  // in which only one is on
           (EventCalls, onChange))
  OPERATIONS(Set, SetSilently)
 public:
  // Real changes only, off as well as on.
  Stream<bool> Changes() const { return _changes; }
  // The current state first, then the changes.
  Stream<bool> Values() const { return WithCurrent(isOn, Changes()); }
  void Set(bool on);
  // Nobody is told.
  void SetSilently(bool on);
  void OnPointerClick(const PointerEvent& event) override;

 protected:
  void OnCreated() override;

 private:
  friend class ToggleGroup;
  bool Change(bool on);
  void ShowMarks();
  Subject<bool> _changes;
};

// Keeps one toggle on at a time: switching one on switches the others off.
class ToggleGroup : public Component {
  COMPONENT(ToggleGroup, Component)
  SETTINGS((bool, allowNone))  // the player may switch the last one off
 public:
  // Null when none is on.
  Toggle* On() const;

 private:
  friend class Toggle;
  std::vector<Ptr<Toggle>> _toggles;
};

}  // namespace engine
