/*
 * Deep-copies an object tree in two passes. The first builds sleeping objects and components and
 * records which copy belongs to which original; the second writes the settings, turning references
 * within the tree to the copies and leaving those that point outside it. The Instantiate functions
 * then hand the sleeping copy to Object::Awaken, so whatever must hold before it wakes is set or
 * passed along first.
 */
#include <memory_resource>

#include "engine/reflect/mixed.h"
#include "engine/templates/template.h"

namespace engine {
namespace {

// Copies a tree, then its settings: these may refer to any of its objects and components.
class Copier {
 public:
  Keep<Object> Copy(const Object& original) {
    auto copy = CopyTree(original);
    // Pairs come in the order the tree was walked, an object's components before those of its
    // children.
    for (auto& [from, to] : _components) CopySettings(*from, *to);
    return copy;
  }

 private:
  friend void engine::CopyValue(const Type&, const void*, void*);

  Keep<Object> CopyTree(const Object& original) {
    auto copy = Object::CreateAsleep(original.Name());
    // The entry is made for objects and components alike, since a setting may refer to either.
    _copies.emplace(&original, copy.Get());
    copy->SetLayer(original.Layer());
    copy->SetTag(original.Tag());
    if (!original.ActiveSelf()) copy->SetActive(false);
    copy->SetLocalPosition(original.LocalPosition());
    copy->SetLocalRotation(original.LocalRotation());
    copy->SetLocalScale(original.LocalScale());
    for (auto& component : original.Components()) {
      auto& added = copy->Add(component->GetClass());
      if (!component->Enabled()) added.SetEnabled(false);
      _copies.emplace(component.Get(), &added);
      _components.emplace_back(component.Get(), &added);
    }
    for (int i = 0; i < original.ChildCount(); ++i) copy->AddAsleep(CopyTree(original.Child(i)));
    return copy;
  }

  // Both sides have the same class, because CopyTree added `to` by the class of `from`; so one
  // field offset fits both.
  void CopySettings(const Component& from, Component& to) {
    for (auto& field : from.GetClass().fields)
      CopyValue(field.type(), reinterpret_cast<const char*>(&from) + field.offset,
                reinterpret_cast<char*>(&to) + field.offset);
  }

  // Descends by kind until it reaches a reference or a plain value, so a reference deep in a list
  // of records is redirected too.
  void CopyValue(const Type& type, const void* from, void* to) {
    using Kind = Type::Kind;
    auto* readable = const_cast<void*>(from);  // a type reaches into a value through plain pointers
    switch (type.kind) {
      case Kind::Reference: {
        auto* referred = type.referredLiving(from);
        // Null and objects outside the tree have no entry, so they are passed on unchanged. A
        // button's link to its own child becomes a link to the copied child.
        auto copy = _copies.find(referred);
        type.referTo(to, copy == _copies.end() ? referred : copy->second);
        break;
      }
      case Kind::Optional:
        if (auto* content = type.get(readable)) {
          CopyValue(type.element(), content, type.emplace(to));
        } else {
          // Emptied explicitly, as the target may hold a value already.
          type.reset(to);
        }
        break;
      case Kind::Mixed:
        // The class of the content is known only at run time. The target first becomes that same
        // class, then its content is filled in.
        if (auto* mixedClass = type.mixedClass(from)) {
          CopyValue(mixedClass->type(), type.get(readable), type.emplaceAs(to, mixedClass));
        } else {
          type.emplaceAs(to, nullptr);
        }
        break;
      case Kind::List:
        // The elements must exist before at() can give their places.
        type.resize(to, type.count(from));
        for (size_t i = 0; i < type.count(from); ++i)
          CopyValue(type.element(), type.at(readable, i), type.at(to, i));
        break;
      case Kind::Map:
        // Otherwise keys that only the target had would remain. Keys are handed over as they are;
        // the values go through CopyValue.
        type.clear(to);
        VisitMap(type, from, [&](const void* key, const void* value) {
          CopyValue(type.element(), value, type.slot(to, key));
        });
        break;
      case Kind::Record:
        for (auto& field : type.fields())
          CopyValue(field.type(), static_cast<const char*>(from) + field.offset,
                    static_cast<char*>(to) + field.offset);
        break;
      default:
        type.copy(to, from);
    }
  }

  // Declared before _copies, which allocates from it and so must be destroyed first.
  std::pmr::monotonic_buffer_resource _memory;
  std::pmr::unordered_map<const Living*, Living*> _copies{&_memory};
  std::vector<std::pair<const Component*, Component*>> _components;
};

}  // namespace

// A fresh Copier knows no copies, so each reference keeps its target.
void CopyValue(const Type& type, const void* from, void* to) { Copier().CopyValue(type, from, to); }

Keep<Object> CopyAsleep(const Object& original) { return Copier().Copy(original); }

Object& Instantiate(const Object& original, Object* parent) {
  return Object::Awaken(CopyAsleep(original), parent);
}

Object& InstantiateHidden(const Object& original, Object* parent) {
  auto copy = CopyAsleep(original);
  // Switched off while still asleep, so that it is already inactive when Awaken gets it.
  copy->SetActive(false);
  return Object::Awaken(std::move(copy), parent);
}

Object& InstantiateAt(const Object& original, glm::vec3 position, glm::quat rotation, Object* parent) {
  // The copy has no parent at this point, so the placement is given to Awaken as a step to run
  // instead of being done here.
  return Object::Awaken(CopyAsleep(original), parent, nullptr, [&](Object& copy) {
    copy.SetPosition(position);
    copy.SetRotation(rotation);
  });
}

}  // namespace engine
