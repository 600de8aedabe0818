#pragma once

#include "engine/assets/asset.h"
#include "engine/object/object.h"

namespace engine {

// A tree of objects with components that copies are made of. Its file (NAME.template.json) reads
//
//   {
//     "name": "PopupShop", "active": false,
//     "Rectangle": {"sizeDelta": [900, 1200]},
//     "PopupShop": {"buyButton": "Body/Buy", "fadeTime": 0.3, "icons": ["Icon1", "Icon2"]},
//     "children": [
//       {"name": "Body", "children": [{"template": "Prefabs/UI/BlueButton", "name": "Buy"}]}
//     ]
//   }
//
// A member named like a component class is that component with its settings; a list stands for several of
// that class. Other members: name, active, layer, tag, position, angles, scale. "template" starts from a copy
// of another one and changes or adds what is written here.
//
// A reference is the object's name or path below the top. "/" is the top itself, and a path that begins with
// "./" or "../" starts at the component's own object.
class Template final : public Asset {
 public:
  static constexpr AssetKind Kind = AssetKind::Template;
  explicit Template(Keep<Object> original) : _original(std::move(original)) {}
  // A plain one: see plain.h.
  static Shared<Template> StandIn(const std::string& path);

  // Asleep: none of its components ever runs.
  const Object& Original() const { return *_original; }
  // Of its top, for a look at its settings.
  template <class T>
  const T* Get() const {
    return _original->Get<T>();
  }

 private:
  Keep<Object> _original;
};

// Copies an object with everything below it: the last child of `parent`, or a root of the active scene. The
// copy has the original's name, place, settings and active flag; references within the tree point into the
// copy, others to what they pointed to. Objects in a scene, hidden or not, can be copied as well.
Object& Instantiate(const Object& original, Object* parent = nullptr);
// Hidden, whatever the original is.
Object& InstantiateHidden(const Object& original, Object* parent = nullptr);
// At a place in the world.
Object& InstantiateAt(const Object& original, glm::vec3 position, glm::quat rotation = {1, 0, 0, 0},
                      Object* parent = nullptr);

inline Object& Instantiate(const Template& original, Object* parent = nullptr) {
  return Instantiate(original.Original(), parent);
}
inline Object& InstantiateHidden(const Template& original, Object* parent = nullptr) {
  return InstantiateHidden(original.Original(), parent);
}
inline Object& InstantiateAt(const Template& original, glm::vec3 position, glm::quat rotation = {1, 0, 0, 0},
                             Object* parent = nullptr) {
  return InstantiateAt(original.Original(), position, rotation, parent);
}

// Copies the component's object and gives the copy's component.
template <std::derived_from<Component> T>
T& Instantiate(const T& original, Object* parent = nullptr) {
  return *Instantiate(original.Host(), parent).template Get<T>();
}

// With everything in it; only assets and objects are shared.
void CopyValue(const Type& type, const void* from, void* to);

// An asleep copy, not yet placed.
Keep<Object> CopyAsleep(const Object& original);

}  // namespace engine
