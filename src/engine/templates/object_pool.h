#pragma once

#include "engine/core/task.h"
#include "engine/object/object.h"

namespace engine {

// On every object of a pool: tells one use of it from the next.
class PooledObject final : public Component {
  COMPONENT(PooledObject, Component)
 public:
  // Changes when the object is rented and when it is returned.
  int Use() const { return _use; }

 private:
  friend class ObjectPool;
  int _use = 0;
  bool _idle = false;
};

// For a coroutine that waits in a pooled object: true while the object is still in the same use.
//
//   SameUse sameUse(Host());
//   co_await Delay(0.2);
//   if (!sameUse) co_return;
class SameUse {
 public:
  explicit SameUse(const Object& object)
      : _object(object.Get<PooledObject>()), _use(_object ? _object->Use() : 0) {}
  explicit operator bool() const { return _object && _object->Use() == _use; }

 private:
  Ptr<PooledObject> _object;
  int _use;
};

// Copies of one original that are used again and again instead of being destroyed.
class ObjectPool : public std::enable_shared_from_this<ObjectPool> {
 public:
  // New copies are made below `parent`, or as roots of the active scene.
  static Shared<ObjectPool> Create(const Object& original, Object* parent = nullptr);

  // Hidden, with scale 1.
  Object& Rent();
  // Hides it and keeps it for a later Rent. Nothing happens, and the result is false, for an object that is
  // idle already or belongs to another pool.
  bool Return(Object& object);
  std::vector<Ptr<Object>> InUse() const;  // the oldest copy first
  // Makes idle copies until there are `count`, so many in a frame.
  Task<> PreloadAsync(int count, int perFrame);
  // Destroys idle copies down to that share of them, but keeps at least so many.
  void Shrink(float share, int atLeast);
  // Destroys all idle copies.
  void Clear() { Shrink(0, 0); }

  const Object& Original() const { return *_original; }
  int IdleCount() const { return static_cast<int>(_idle.size()); }
  bool Owns(const Object& object) const { return _copies.contains(object.Id()); }
  void SetParent(Object* parent) { _parent = parent; }

 private:
  ObjectPool(const Object& original, Object* parent);
  PooledObject& Make();

  Keep<Object> _original;
  Ptr<Object> _parent;
  std::map<int, Ptr<PooledObject>> _copies;  // by their ids
  std::vector<Ptr<PooledObject>> _idle;
};

}  // namespace engine
