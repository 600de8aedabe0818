/*
 * Switches a state with its two marks, and switches off the other toggles of a group when one goes
 * on. Toggles join their group on creation. Change does the switching for Set, which tells
 * listeners, and for SetSilently, which doesn't.
 */
#include "engine/ui/toggle.h"

namespace engine {

REGISTER_COMPONENT(Toggle);
REGISTER_COMPONENT(ToggleGroup);

void Toggle::OnCreated() {
  if (group) group->_toggles.push_back(this);
  ShowMarks();
}

bool Toggle::Change(bool on) {
  if (on == isOn) return false;
  isOn = on;
  ShowMarks();
  return true;
}

void Toggle::Set(bool on) {
  if (!Change(on)) return;
  // The others report off before this one reports on. The loop takes a copy, since their listeners
  // could create toggles that join the group.
  if (on && group)
    for (auto& other : std::vector(group->_toggles))
      if (other && other != this) other->Set(false);
  _changes.Publish(on);
  RunAll(onChange, on);
}

void Toggle::SetSilently(bool on) {
  if (!Change(on)) return;
  if (on && group)
    for (auto& other : group->_toggles)
      if (other && other != this) other->Change(false);
}

void Toggle::OnPointerClick(const PointerEvent&) {
  if (!Reacts()) return;
  // Binds clicks alone; Set(false) from code can still leave none on.
  bool isLastOn = isOn && group && !group->allowNone;
  if (!isLastOn) Set(!isOn);
}

void Toggle::ShowMarks() {
  if (checkMark) checkMark->SetActive(isOn);
  if (offMark) offMark->SetActive(!isOn);
}

Toggle* ToggleGroup::On() const {
  for (auto& toggle : _toggles)
    if (toggle && toggle->isOn) return toggle.Get();
  return nullptr;
}

}  // namespace engine
