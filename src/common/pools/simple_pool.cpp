/*
 * Rents out reusable instances, with one ObjectPool for each original id, created on first use and
 * kept in that order. Instances hang below a root object of the scene. Rent works only while that
 * root is alive, whereas Return finds the owning pool by asking each in turn. Delayed returns are
 * subscriptions that hold this object, so they end before the pools do.
 */
#include "common/pools/simple_pool.h"

#include "engine/core/loop.h"

namespace Korvane {
namespace {

// Only in the interface does the order of children count.
void MoveBelow(Object& instance, Object& root) {
  if (instance.Parent() != &root || instance.Rectangle()) instance.SetParent(&root, false);
}

}  // namespace

SimplePool::SimplePool(const std::string& name, bool returnToParent) : _returnToParent(returnToParent) {
  if (auto* old = Object::FindAnywhere(name)) old->Destroy();
  _root = &Object::Create(name);
}

// Delegates to the default name, so it also replaces an object called "SimplePool".
SimplePool::SimplePool(float shrinkCheckInterval) : SimplePool() {
  _shrinking = Interval(shrinkCheckInterval).Subscribe([this] {
    for (auto& [id, pool] : _pools) pool->Shrink(0.3f, 1);
  });
}

SimplePool::~SimplePool() {
  _delays.Close();
  if (_root) _root->Destroy();
}

void SimplePool::SetParent(Object* parent) {
  if (_root) _root->SetParent(parent);
}

Shared<ObjectPool> SimplePool::GetPool(const Object& original) {
  for (auto& [id, pool] : _pools)
    if (id == original.Id()) return pool;
  return _pools.emplace_back(original.Id(), ObjectPool::Create(original, _root.Get())).second;
}

Object* SimplePool::Rent(const Object& original) {
  if (!_root) {
    LogWarning("The pool of {} is gone", original.Name());
    return nullptr;
  }
  auto& instance = GetPool(original)->Rent();
  // An instance may lie idle elsewhere when returns don't move it, so its place is set at each
  // rent.
  MoveBelow(instance, *_root);
  return &instance;
}

void SimplePool::Return(Object& instance) {
  for (auto& [id, pool] : _pools) {
    if (!pool->Owns(instance)) continue;
    if (_returnToParent && _root) MoveBelow(instance, *_root);
    pool->Return(instance);
    return;
  }
  LogError("invalid return {}", instance.Name());
}

void SimplePool::ReturnDelay(Object& instance, float seconds) {
  // Marks the present use: if the instance is returned after 0.2 s and rented again, a 0.5 s delay
  // leaves the new user alone.
  SameUse sameUse(instance);
  Timer(seconds)
      .Subscribe([this, object = Ptr(instance), sameUse] {
        if (sameUse) Return(*object);
      })
      .AddTo(_delays);
}

void SimplePool::ReturnAll() {
  for (auto& [id, pool] : _pools)
    for (auto& instance : pool->InUse()) Return(*instance);
}

Task<> SimplePool::PreloadAsync(const Object& original, int count, int createCountPerFrame) {
  return GetPool(original)->PreloadAsync(count, createCountPerFrame);
}

void SimplePool::Clear() {
  // Goes first, because a delayed return after this would find no pool and log an error.
  _delays.Clear();
  _pools.clear();
  if (!_root) return;
  for (auto& child : _root->Children()) child->Destroy();
}

void SimplePool::ClearByTargetName(std::string_view name) {
  for (auto& [id, pool] : _pools) {
    if (name.find(pool->Original().Name()) == name.npos) continue;
    pool->Clear();
    return;
  }
}

}  // namespace Korvane
