#pragma once

#include "engine/object/object.h"
#include "framework/framework.h"

namespace Korvane {

struct TransformExtension {
  // Its direct children, but for those named.
  static void DestroyChildren(Object& t, const std::vector<Ptr<Object>>& exclude = {});
};

struct GameObjectExtension {
  // Its direct children; null is ignored.
  static void SetActiveInChildren(Object* gameObject, bool active);
};

struct ComponentExtension {
  static void SetActiveInChildren(Component* component, bool active) {
    GameObjectExtension::SetActiveInChildren(component ? &component->Host() : nullptr, active);
  }
  // Gives `paste` the settings that the class of both declares itself. Null where their classes differ.
  template <class T>
  static T* GetCopyOf(T& paste, const Component& copy) {
    return CopySettings(paste, copy) ? &paste : nullptr;
  }

 private:
  static bool CopySettings(Component& paste, const Component& copy);
};

}  // namespace Korvane
