#pragma once

#include <array>
#include <string_view>

#include "engine/core/living.h"
#include "engine/core/subscription.h"
#include "engine/object/component_class.h"
#include "engine/object/routine.h"

namespace engine {

class Object;

// A part of an object: what it shows or does. component_class.h tells how to declare one.
class Component : public Living {
 public:
  static const ComponentClass& Class();
  virtual const ComponentClass& GetClass() const = 0;
  // The same without a call, once it belongs to an object.
  const ComponentClass& KnownClass() const { return *_class; }
  ~Component() override;

  // As a class or an interface; null where it is no such thing.
  template <class T>
  T* As() {
    // Asking its class is much quicker, where the wanted one has a class of its own.
    if constexpr (requires {
                    requires std::is_same_v<decltype(&T::GetClass), const ComponentClass& (T::*)() const>;
                  })
      return _class->Is(T::Class()) ? static_cast<T*>(this) : nullptr;
    else
      return FindInterface<T>();
  }

  // The object it belongs to.
  Object& Host() const { return *_host; }
  bool Enabled() const { return _enabled; }
  void SetEnabled(bool enabled);
  // Enabled, and its object and all above it are active.
  bool IsActive() const { return _active; }

  // Leaves its object at once; its handles read null at the end of the frame.
  void Destroy();
  void DestroyNow();

  // Runs a routine that ends when this is hidden, disabled or destroyed.
  Routine Start(Routine routine);
  void StopRoutines();

  // Calls one of its OPERATIONS; false for an unknown name, which is ignored.
  bool CallOperation(std::string_view name, const Value& value = {});

  // On the same object.
  template <class T>
  T* Get() const;
  template <class T>
  T& Need() const;
  template <class T>
  T& GetOrAdd() const;

  template <class List>
  void DescribeFields(List&) {}
  template <class List>
  static void DescribeOperations(List&) {}
  template <class List>
  static void DescribeChildren(List&) {}

 protected:
  Component() = default;

  // Once, when the object comes to life; parents before children.
  virtual void OnCreated() {}
  // Each time it becomes active, inside the call that activates it.
  virtual void OnActivated() {}
  // Once, before its first frame.
  virtual void OnStarted() {}
  virtual void OnFrame() {}
  virtual void OnLateFrame() {}
  virtual void OnStep() {}
  virtual void OnDeactivated() {}
  virtual void OnDestroyed() {}

 private:
  friend class Object;
  friend struct ComponentHooks;

  // All components of a class have it at the same place, so the compiler's slow search is needed once.
  template <class T>
  T* FindInterface() {
    for (auto& [interface, offset] : _class->interfaces)
      if (interface == &typeid(T))
        return offset ? reinterpret_cast<T*>(reinterpret_cast<std::byte*>(this) + *offset) : nullptr;
    auto* found = dynamic_cast<T*>(this);
    auto& place = _class->interfaces.emplace_back(&typeid(T));
    if (found) place.offset = reinterpret_cast<std::byte*>(found) - reinterpret_cast<std::byte*>(this);
    return found;
  }

  void Awaken();
  void UpdateActive();
  void FinishHooks();

  const ComponentClass* _class = nullptr;
  Object* _host = nullptr;
  Keep<Living> _hostMemory;  // once destroyed, for code that still runs in it
  std::array<int, 3> _hookSlots{-1, -1, -1};
  bool _enabled = true;
  bool _awake = false;
  bool _active = false;
  bool _started = false;
  bool _waitsForStart = false;
  bool _finished = false;
  RecycledVector<Routine> _routines;
};

}  // namespace engine
