#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec3.hpp>

#include "engine/core/living.h"
#include "engine/core/stream.h"
#include "engine/object/component.h"
#include "engine/object/layers.h"

namespace engine {

class LoadedScene;
class Rectangle;

// A thing in a scene: a place in the tree, a position, and components that give it looks and behaviour.
//
// x points right, y up, z forward. Yaw turns +z towards +x, positive pitch looks down.
class Object final : public Living {
 public:
  // A new active object: the last child of `parent`, or a root of the active scene.
  static Object& Create(std::string name, Object* parent = nullptr);
  ~Object() override;

  const std::string& Name() const { return _name; }
  void SetName(std::string name) { _name = std::move(name); }
  // Unique for the life of the program.
  int Id() const { return _id; }
  engine::Layer Layer() const { return _layer; }
  void SetLayer(engine::Layer layer) { _layer = layer; }
  void SetLayerOfAll(engine::Layer layer);  // of everything below it too
  engine::Tag Tag() const { return _tag; }
  void SetTag(engine::Tag tag) { _tag = tag; }

  // ── Life ──
  bool ActiveSelf() const { return _activeSelf; }
  bool ActiveInTree() const { return _activeInTree; }
  void SetActive(bool active);
  // Leaves its parent at once; hooks run and handles read null at the end of the frame.
  void Destroy();
  void DestroyNow();
  // Says once that this is destroyed.
  Stream<Unit> Destroyed() const { return _destroyed; }

  // ── Tree ──
  Object* Parent() const { return _parent.Get(); }
  // As the last child. Keeping the world placement changes the local one.
  void SetParent(Object* parent, bool keepWorldPlacement = true);
  int ChildCount() const { return static_cast<int>(_children.size()); }
  Object& Child(int index) const { return *_children.at(static_cast<size_t>(index)); }
  // A copy, so that children may come and go in a loop over it.
  std::vector<Ptr<Object>> Children() const;
  int SiblingIndex() const;
  void SetSiblingIndex(int index);
  void SetAsLastSibling() { SetSiblingIndex(INT32_MAX); }
  bool IsWithin(const Object& other) const;  // at or below it
  // Destroyed, itself or with something above it, though its last hooks may still wait for the frame's end.
  bool IsLeaving() const;
  Object& Root();
  // By name or "a/b" path: direct children first, then depth-first. Hidden ones too.
  Object* Find(std::string_view path) const;
  // Any active object of the loaded scenes.
  static Object* FindAnywhere(std::string_view name);
  LoadedScene* Scene() const;

  // ── Components ──
  template <class T>
  T& Add() {
    return static_cast<T&>(Add(T::Class()));
  }
  Component& Add(const ComponentClass& componentClass);
  // By class or interface; null where there is none.
  template <class T>
  T* Get() const;
  // Throws MissingObject where there is none, which ends only the running task or handler.
  template <class T>
  T& Need() const {
    return *Ptr<T>(Get<T>());
  }
  template <class T>
  T* GetExact() const;
  template <class T>
  std::vector<T*> GetAll() const;
  template <class T>
  T& GetOrAdd() {
    if (auto* found = Get<T>()) return *found;
    return Add<T>();
  }
  Component* Get(const ComponentClass& componentClass) const;
  Component& GetOrAdd(const ComponentClass& componentClass);
  // Itself included, depth-first; what is hidden only on request.
  template <class T>
  T* GetInChildren(bool hidden = false) const;
  template <class T>
  std::vector<T*> GetAllInChildren(bool hidden = false) const;
  // Without a list of them, so `visit` must leave the tree as it is.
  template <class T, class Visit>
  void ForEachInChildren(bool hidden, Visit visit) const;
  template <class T>
  T* GetInParents(bool hidden = false) const;
  // In all loaded scenes.
  template <class T>
  static std::vector<T*> FindAll(bool hidden = false);
  const std::vector<Keep<Component>>& Components() const { return _components; }

  // ── Placement ──
  glm::vec3 LocalPosition() const { return _rectangle ? PositionOfRectangle() : _position; }
  void SetLocalPosition(glm::vec3 position);
  glm::quat LocalRotation() const { return _rotation; }
  void SetLocalRotation(glm::quat rotation) {
    _rotation = rotation;
    NoteMove();
  }
  glm::vec3 LocalScale() const { return _scale; }
  void SetLocalScale(glm::vec3 scale) {
    _scale = scale;
    NoteMove();
  }
  void SetLocalScale(float scale) { SetLocalScale(glm::vec3(scale)); }

  glm::vec3 Position() const;
  void SetPosition(glm::vec3 position);
  glm::quat Rotation() const;
  void SetRotation(glm::quat rotation);
  glm::vec3 Scale() const;  // its own times that of all above

  // Degrees about x, y and z, applied in the order z, x, y.
  glm::vec3 LocalAngles() const;
  void SetLocalAngles(glm::vec3 degrees);
  glm::vec3 Angles() const;
  void SetAngles(glm::vec3 degrees);

  glm::vec3 Forward() const { return Rotation() * glm::vec3(0, 0, 1); }
  glm::vec3 Right() const { return Rotation() * glm::vec3(1, 0, 0); }
  glm::vec3 Up() const { return Rotation() * glm::vec3(0, 1, 0); }
  void LookAt(glm::vec3 point);
  // By at most so many radians.
  void TurnTowards(glm::vec3 direction, float maxRadians);

  glm::vec3 ToWorld(glm::vec3 localPoint) const;
  // Along an axis whose scale is zero everything is at 0.
  glm::vec3 ToLocal(glm::vec3 worldPoint) const;
  glm::mat4 LocalMatrix() const;
  glm::mat4 WorldMatrix() const;

  // An interface element's, whose place follows from its parent's size; null for others.
  const Ptr<engine::Rectangle>& Rectangle() const { return _rectangle; }

  // ── For modules that follow places in the world ──
  // From now on it is listed when it moves, and what is above it when that does.
  void WatchMoves();
  // Fills the list with the watched objects that have moved since the last call. Those below them have moved
  // too.
  static void TakeMoved(std::vector<Ptr<Object>>& moved);
  bool IsWatched() const { return _isWatched; }
  // Whether, since this was last asked, somebody new watches it or it has come below another object.
  bool TakeNews() { return std::exchange(_hasNews, false); }

  // ── For loaders of templates and scenes ──
  // An object whose components sleep: no hook runs until Awaken.
  static Keep<Object> CreateAsleep(std::string name);
  void AddAsleep(Keep<Object> child);
  // Puts a sleeping tree in its place and brings it to life, even if its top is hidden. Objects hidden
  // inside it wait until they are first shown. Without a parent it becomes a root of the scene. `prepare`
  // sees it in its place, still asleep.
  static Object& Awaken(Keep<Object> tree, Object* parent, LoadedScene* scene = nullptr,
                        const std::function<void(Object&)>& prepare = nullptr);
  // The same for a scene's roots, which all stand in it before the first hook runs. Hidden ones wait too.
  static void AwakenAll(const std::vector<Keep<Object>>& roots, LoadedScene& scene);

 private:
  friend class Component;
  friend struct ComponentHooks;
  friend class engine::Rectangle;
  friend class LoadedScene;
  friend class Scenes;

  explicit Object(std::string name);
  void AwakenTree();
  void UpdateActive();
  Keep<Object> Detach();
  void Attach(Keep<Object> self, Object* parent, LoadedScene* scene, int index = INT32_MAX);
  std::vector<Keep<Object>>* Siblings() const;
  void Finish();
  void FinishHooks();
  void DieAll();
  template <class Visit>
  bool Walk(bool hidden, Visit&& visit) const;
  void NoteMove() {
    if (_isWatched && !_hasMoved) ListMove();
  }
  void ListMove();
  glm::vec3 PositionOfRectangle() const;

  // What placing reads comes first, to lie close together.
  Ptr<Object> _parent;
  Ptr<engine::Rectangle> _rectangle;
  glm::vec3 _position{0};
  glm::quat _rotation{1, 0, 0, 0};
  glm::vec3 _scale{1};
  int _id;
  engine::Layer _layer = engine::Layer::Default;
  engine::Tag _tag = engine::Tag::None;
  bool _activeSelf = true;
  bool _activeInTree = false;
  bool _awake = false;
  bool _dying = false;
  bool _isWatched = false;
  bool _hasMoved = false;
  bool _hasNews = false;          // for those that watch it
  LoadedScene* _scene = nullptr;  // of a root
  std::string _name;
  std::vector<Keep<Object>> _children;
  std::vector<Keep<Component>> _components;
  Subject<Unit> _destroyed;
};

glm::quat FromAngles(glm::vec3 degrees);
glm::vec3 ToAngles(glm::quat rotation);

// ── Definitions of the templates above ──

template <class T>
T* Object::Get() const {
  for (auto& component : _components)
    if (auto* found = component->As<T>()) return found;
  return nullptr;
}

template <class T>
T* Object::GetExact() const {
  for (auto& component : _components)
    if (component->_class == &T::Class()) return static_cast<T*>(component.Get());
  return nullptr;
}

template <class T>
std::vector<T*> Object::GetAll() const {
  std::vector<T*> found;
  for (auto& component : _components)
    if (auto* match = component->As<T>()) found.push_back(match);
  return found;
}

template <class Visit>
bool Object::Walk(bool hidden, Visit&& visit) const {
  if (!hidden && !_activeSelf) return false;
  if (visit(*this)) return true;
  for (auto& child : _children)
    if (child->Walk(hidden, visit)) return true;
  return false;
}

template <class T>
T* Object::GetInChildren(bool hidden) const {
  T* found = nullptr;
  Walk(hidden, [&](const Object& object) { return (found = object.Get<T>()) != nullptr; });
  return found;
}

template <class T>
std::vector<T*> Object::GetAllInChildren(bool hidden) const {
  std::vector<T*> found;
  ForEachInChildren<T>(hidden, [&](T& match) { found.push_back(&match); });
  return found;
}

template <class T, class Visit>
void Object::ForEachInChildren(bool hidden, Visit visit) const {
  Walk(hidden, [&](const Object& object) {
    for (auto& component : object._components)
      if (auto* match = component->As<T>()) visit(*match);
    return false;
  });
}

template <class T>
T* Object::GetInParents(bool hidden) const {
  for (const Object* object = this; object; object = object->Parent())
    if (hidden || object->_activeSelf)
      if (auto* found = object->Get<T>()) return found;
  return nullptr;
}

template <class T>
T* Component::Get() const {
  return _host->Get<T>();
}
template <class T>
T& Component::Need() const {
  return _host->Need<T>();
}
template <class T>
T& Component::GetOrAdd() const {
  return _host->GetOrAdd<T>();
}

template <class T>
void Ptr<T>::DescribeReference(Type& type) {
  type.refer = [](void* reference, Object* object) {
    auto& ptr = *static_cast<Ptr<T>*>(reference);
    if constexpr (std::is_same_v<T, Object>)
      ptr = object;
    else
      ptr = object ? object->Get<T>() : nullptr;
  };
  type.referred = [](const void* reference) -> Object* {
    auto* target = static_cast<const Ptr<T>*>(reference)->Get();
    if constexpr (std::is_same_v<T, Object>)
      return target;
    else if constexpr (std::is_base_of_v<Component, T>)
      return target ? &target->Host() : nullptr;
    else
      return target ? &dynamic_cast<Component&>(*target).Host() : nullptr;
  };
  type.referTo = [](void* reference, Living* living) {
    *static_cast<Ptr<T>*>(reference) = living ? dynamic_cast<T*>(living) : nullptr;
  };
  type.referredLiving = [](const void* reference) -> Living* {
    auto* target = static_cast<const Ptr<T>*>(reference)->Get();
    if constexpr (std::is_base_of_v<Living, T>)
      return target;
    else
      return dynamic_cast<Living*>(target);
  };
  if constexpr (requires { T::Class(); }) type.target = [] { return &T::Class(); };
}

}  // namespace engine

#include "engine/object/scenes.h"
