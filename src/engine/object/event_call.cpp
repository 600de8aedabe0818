#include "engine/object/event_call.h"

#include "engine/core/log.h"

namespace engine {

void EventCall::Run(const Value& eventValue) const {
  if (!target) return;
  for (auto& component : target->Components()) {
    if (!component->GetClass().FindOperation(operation)) continue;
    auto keep = component;
    keep->CallOperation(operation, value.empty() ? eventValue : Value(value));
    return;
  }
  LogWarning("{} has no operation \"{}\"", target->Name(), operation);
}

void RunAll(const EventCalls& calls, const Value& eventValue) {
  auto now = calls;  // the first may destroy the control that holds them
  for (auto& call : now) call.Run(eventValue);
}

}  // namespace engine
