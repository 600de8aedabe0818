/*
 * Searches and edits the object tree below a given object, and copies settings between components.
 * FirstWithin tests an object itself and FirstChildOrDefault goes through its children; they call
 * each other, which makes the search depth first.
 */
#include "core/util/object_extension.h"

namespace Korvane {
namespace {

Object* FirstWithin(Object& object, const TransformExtensions::Query& query) {
  return query(object) ? &object : TransformExtensions::FirstChildOrDefault(object, query);
}

}  // namespace

void TransformExtension::DestroyChildren(Object& t, const std::vector<Ptr<Object>>& exclude) {
  for (auto& child : t.Children())
    if (std::ranges::find(exclude, child) == exclude.end()) child->Destroy();
}

std::string TransformExtension::GetPath(const Object& current) {
  return current.Parent() ? GetPath(*current.Parent()) + "/" + current.Name() : current.Name();
}

Object* TransformExtensions::FirstChildOrDefault(const Object& parent, const Query& query) {
  for (auto& child : parent.Children())
    if (auto* found = FirstWithin(*child, query)) return found;
  return nullptr;
}

std::vector<Object*> TransformExtensions::FindAll(const Object& parent, const Query& query) {
  std::vector<Object*> matches;
  // The search leaves a child at its first match: where both A/B and A/C match, only B is returned
  // for A.
  for (auto& child : parent.Children())
    if (auto* found = FirstWithin(*child, query)) matches.push_back(found);
  return matches;
}

void TransformExtensions::ResetTransform(Object& object, bool isLocal) {
  object.SetLocalScale(glm::vec3(1));
  if (isLocal) {
    object.SetLocalPosition(glm::vec3(0));
    object.SetLocalAngles(glm::vec3(0));
  } else {
    object.SetPosition(glm::vec3(0));
    object.SetAngles(glm::vec3(0));
    // With the local scale at 1 from above, Scale() gives what the parents contribute. Under
    // parents of scale 2 the local scale becomes 0.5, and the world scale 1.
    object.SetLocalScale(1.0f / object.Scale());
  }
}

void GameObjectExtension::SetActiveInChildren(Object* gameObject, bool active) {
  if (!gameObject) return;
  for (auto& child : gameObject->Children())
    if (child) child->SetActive(active);
}

bool ComponentExtension::CopySettings(Component& paste, const Component& copy) {
  auto& own = paste.GetClass();
  if (&own != &copy.GetClass()) return false;
  // The fields of the base class come first in the list, so skipping as many as it has leaves the
  // class's own. A field whose type has no copy function keeps its value in `paste`.
  for (auto& field : std::span(own.fields).subspan(own.base ? own.base->fields.size() : 0))
    if (auto assign = field.type().copy)
      assign(reinterpret_cast<char*>(&paste) + field.offset,
             reinterpret_cast<const char*>(&copy) + field.offset);
  return true;
}

}  // namespace Korvane
