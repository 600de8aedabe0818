#include "core/util/object_extension.h"

namespace Korvane {

void TransformExtension::DestroyChildren(Object& t, const std::vector<Ptr<Object>>& exclude) {
  for (auto& child : t.Children())
    if (std::ranges::find(exclude, child) == exclude.end()) child->Destroy();
}

void GameObjectExtension::SetActiveInChildren(Object* gameObject, bool active) {
  if (!gameObject) return;
  for (auto& child : gameObject->Children())
    if (child) child->SetActive(active);
}

bool ComponentExtension::CopySettings(Component& paste, const Component& copy) {
  auto& own = paste.GetClass();
  if (&own != &copy.GetClass()) return false;
  for (auto& field : std::span(own.fields).subspan(own.base ? own.base->fields.size() : 0))
    if (auto assign = field.type().copy)
      assign(reinterpret_cast<char*>(&paste) + field.offset,
             reinterpret_cast<const char*>(&copy) + field.offset);
  return true;
}

}  // namespace Korvane
