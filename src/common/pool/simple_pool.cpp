/*
 * Keeps one ObjectPool per source object, all below a common root object. Rent finds or makes the
 * pool by the source's id, while Return has only the instance and asks each pool whether it owns
 * it. If the root has been destroyed, Rent gives null and Return leaves the instance alone.
 */
#include "common/pool/simple_pool.h"

namespace Korvane {

SimplePool::SimplePool(std::string name, bool returnToParent) : _returnToParent(returnToParent) {
  auto* former = name.empty() ? nullptr : Object::FindAnywhere(name);
  // An older pool of the same name loses its root here.
  if (former) former->Destroy();
  _mono = Object::Create(name.empty() ? "SimplePoolMono" : name);
}

const std::shared_ptr<ObjectPool>& SimplePool::GetPool(const Object& source) {
  auto& pool = _bySource[source.Id()];
  // Entered in both containers: the map serves renting, the list the search for an owner.
  if (!pool) _pools.push_back(pool = ObjectPool::Create(source, _mono.Get()));
  return pool;
}

Task<> SimplePool::PreloadAsync(const Object& source, int count, int createCountPerFrame) {
  return GetPool(source)->PreloadAsync(count, createCountPerFrame);
}

Object* SimplePool::Rent(const Object& source) {
  if (!_mono) {
    LogWarning("_mono is null");
    return nullptr;
  }
  auto& rented = GetPool(source)->Rent();
  // The scale is reset only along with the parent; an instance still below the root keeps its own.
  if (rented.Parent() != _mono.Get()) {
    rented.SetParent(_mono.Get());
    rented.SetLocalScale(1);
  }
  return &rented;
}

void SimplePool::Return(Object& instance) {
  auto owner = std::ranges::find_if(_pools, [&](auto& pool) { return pool->Owns(instance); });
  if (owner == _pools.end()) return LogError("invalid return {}", instance.Name());
  if (!_mono) return;
  if ((*owner)->Return(instance) && _returnToParent && instance.Parent() != _mono.Get())
    instance.SetParent(_mono.Get());
}

void SimplePool::ReturnDelay(Object& instance, float time) {
  Timer(time)
      .Subscribe([this, object = Ptr(instance), sameUse = SameUse(instance)] {
        // If the instance was returned and rented again before the time is up, it belongs to its
        // new user and must stay out.
        if (object && sameUse) Return(*object);
      })
      .AddTo(_delays);
}

void SimplePool::Clear() {
  // Ended first, as a later return would find no owner.
  _delays.Clear();
  for (auto& pool : _pools) pool->Clear();
  _pools.clear();
  _bySource.clear();
  if (!_mono) return;
  for (auto& child : _mono->Children()) child->Destroy();
}

void SimplePool::ClearByTargetName(std::string_view name) {
  for (auto& pool : _pools)
    if (name.find(pool->Original().Name()) != name.npos) return pool->Clear();
}

}  // namespace Korvane
