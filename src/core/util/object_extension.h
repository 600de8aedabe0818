#pragma once

#include "engine/object/object.h"
#include "framework/framework.h"

namespace Korvane {

struct TransformExtension {
  // Destroys the direct children of `t`, but for those named.
  static void DestroyChildren(Object& t, const std::vector<Ptr<Object>>& exclude = {});
  // The names from the root down: "Root/Middle/Leaf".
  static std::string GetPath(const Object& current);
};

struct TransformExtensions {
  using Query = std::function<bool(const Object&)>;

  // The first match below `parent`, depth first; null for none.
  static Object* FirstChildOrDefault(const Object& parent, const Query& query);
  // At most one match for each direct child: the child itself, or else the first below it.
  static std::vector<Object*> FindAll(const Object& parent, const Query& query);
  // To the origin, unturned and of scale 1: within its parent, or in the world.
  static void ResetTransform(Object& object, bool isLocal);
};

struct GameObjectExtension {
  // Shows or hides the direct children; null is ignored.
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
