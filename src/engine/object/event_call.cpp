/*
 * Finds the component on the target that has the named operation and hands it the value, or logs a
 * warning if none takes it.
 */
#include "engine/object/event_call.h"

#include "engine/core/log.h"

namespace engine {

void EventCall::Run(const Value& eventValue) const {
  if (!target) return;
  std::string_view name = operation;
  // "PopupShop.SelectTab" gives className "PopupShop" and name "SelectTab"; without a dot
  // className stays empty and no component is ruled out.
  auto dot = name.find('.');
  auto className = dot == name.npos ? "" : name.substr(0, dot);
  if (dot != name.npos) name.remove_prefix(dot + 1);
  // A copy, since the operation may change the list.
  for (auto component : std::vector(target->Components())) {
    if (!className.empty() && component->GetClass().name != className) continue;
    if (component->CallOperation(name, value.empty() ? eventValue : Value(value))) return;
  }
  LogWarning("{} has no operation \"{}\"", target->Name(), operation);
}

void RunAll(const EventCalls& calls, const Value& eventValue) {
  auto now = calls;  // the first may destroy the control that holds them
  for (auto& call : now) call.Run(eventValue);
}

}  // namespace engine
