#include "engine/templates/binding.h"

#include "engine/core/log.h"

namespace engine {

void Binding::Invoke(const Value& value) const {
  auto* target = Target.Get();
  if (!target) return;
  std::string_view call = Call;
  auto dot = call.find('.');
  auto className = dot == call.npos ? "" : call.substr(0, dot);
  auto name = dot == call.npos ? call : call.substr(dot + 1);
  for (auto component : std::vector(target->Components())) {
    if (!className.empty() && component->GetClass().name != className) continue;
    if (component->CallOperation(name, Argument.IsNull() ? value : Value(std::string(Argument)))) return;
  }
  LogWarning("{} has no operation {}", target->Name(), Call);
}

void Invoke(const Bindings& bindings, const Value& value) {
  // A call may destroy the control with its bindings.
  for (auto& binding : Bindings(bindings)) binding.Invoke(value);
}

}  // namespace engine
