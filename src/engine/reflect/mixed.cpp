/*
 * Keeps a registry of classes by name in a function-local static, so that registrations during
 * static initialisation find it built whatever their order.
 */
#include "engine/reflect/mixed.h"

namespace engine {
namespace {

std::unordered_map<std::string_view, const MixedClass*>& ByName() {
  static std::unordered_map<std::string_view, const MixedClass*> classes;
  return classes;
}

}  // namespace

const MixedClass* MixedClass::Find(std::string_view name) {
  auto at = ByName().find(name);
  return at == ByName().end() ? nullptr : at->second;
}

bool MixedClass::Register(const MixedClass& mixedClass) {
  // The first class under a name stays; a later one gets false.
  return ByName().emplace(mixedClass.name, &mixedClass).second;
}

}  // namespace engine
