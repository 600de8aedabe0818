#pragma once

#include "engine/object/event_call.h"
#include "engine/ui/control.h"
#include "engine/ui/pointer_event.h"

namespace engine {

class Label;

// One of several texts, which the player picks from a list that opens on a tap. A tap elsewhere closes it.
class Dropdown : public Control, public ClickHandler {
  COMPONENT(Dropdown, Control)
  SETTINGS((int, value),                         // read it; write it through Set
           (std::vector<std::string>, options),  // after a change call Refresh
           (Ptr<Label>, caption),                // shows the chosen one
           (Ptr<Object>, list),                  // hidden until it is opened
           (Ptr<Object>, item),                  // in the list; each option gets a copy, whose label shows it
           (EventCalls, onChange))
  OPERATIONS(Set, SetSilently, Open, Close)
 public:
  // Real changes only.
  Stream<int> Changes() const { return _changes; }
  // The current choice first, then the changes.
  Stream<int> Values() const { return WithCurrent(value, Changes()); }
  // The index is clamped.
  void Set(int index);
  // Nobody is told.
  void SetSilently(int index);
  // Shows the text of the present choice anew.
  void Refresh();

  bool IsOpen() const { return !_rows.empty(); }
  void Open();
  void Close();
  void OnPointerClick(const PointerEvent& event) override;

 protected:
  void OnCreated() override;
  void OnDeactivated() override { Close(); }

 private:
  bool Change(int index);
  void MakeRow(int index, Object& holder);
  Subject<int> _changes;
  std::vector<Ptr<Object>> _rows;
  Ptr<Object> _outside;  // takes taps beside the open list
};

}  // namespace engine
