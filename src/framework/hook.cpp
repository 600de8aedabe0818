/*
 * Collects hooks as they are constructed, so that Unset can name those nobody has set and
 * CheckCall can log their calls after RequireAll.
 */
#include "framework/hook.h"

#include "engine/core/log.h"

namespace Tarsel {
namespace {

bool areHooksRequired = false;

// A local static is built on first use, so global hooks in other files can register in whatever
// order they start.
std::vector<const HookBase*>& AllHooks() {
  static std::vector<const HookBase*> hooks;
  return hooks;
}

}  // namespace

HookBase::HookBase(std::string_view name) : _name(name) { AllHooks().push_back(this); }

std::vector<std::string_view> HookBase::Unset() {
  std::vector<std::string_view> names;
  for (auto* hook : AllHooks())
    if (!hook->IsSet()) names.push_back(hook->Name());
  return names;
}

void HookBase::RequireAll() { areHooksRequired = true; }

void HookBase::CheckCall() const {
  if (!_isSet && areHooksRequired) LogError("Nobody has set the hook {}", _name);
}

}  // namespace Tarsel
