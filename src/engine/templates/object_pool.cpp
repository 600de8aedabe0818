#include "engine/templates/object_pool.h"

#include "engine/core/loop.h"
#include "engine/templates/template.h"

namespace engine {

REGISTER_COMPONENT(PooledObject);

ObjectPool::ObjectPool(const Object& original, Object* parent)
    : _original(const_cast<Object*>(&original)), _parent(parent) {}

Shared<ObjectPool> ObjectPool::Create(const Object& original, Object* parent) {
  return Shared<ObjectPool>(new ObjectPool(original, parent));
}

PooledObject& ObjectPool::Make() {
  auto& copy = InstantiateHidden(*_original, _parent.Get());
  auto& pooled = copy.GetOrAdd<PooledObject>();
  _copies.emplace(copy.Id(), pooled);
  copy.Destroyed().Subscribe([pool = weak_from_this(), id = copy.Id()](Unit) {
    if (auto self = pool.lock()) self->_copies.erase(id);
  });
  return pooled;
}

Object& ObjectPool::Rent() {
  Ptr<PooledObject> copy;
  // Some may have gone with their scene.
  while (!copy && !_idle.empty()) {
    copy = _idle.back();
    _idle.pop_back();
  }
  if (!copy) copy = Make();
  copy->_idle = false;
  ++copy->_use;
  copy->Host().SetLocalScale(1);
  return copy->Host();
}

bool ObjectPool::Return(Object& object) {
  auto* copy = Owns(object) ? object.Get<PooledObject>() : nullptr;
  if (!copy || copy->_idle) return false;
  copy->_idle = true;
  ++copy->_use;
  _idle.emplace_back(copy);
  object.SetActive(false);
  return true;
}

std::vector<Ptr<Object>> ObjectPool::InUse() const {
  std::vector<Ptr<Object>> inUse;
  for (auto& [id, copy] : _copies)
    if (copy && !copy->_idle) inUse.emplace_back(copy->Host());
  return inUse;
}

Task<> ObjectPool::PreloadAsync(int count, int perFrame) {
  while (IdleCount() < count) {
    for (int i = 0; i < std::max(1, perFrame) && IdleCount() < count; ++i) {
      auto& copy = Make();
      copy._idle = true;
      _idle.emplace_back(copy);
    }
    if (IdleCount() < count) co_await NextFrame();
  }
}

void ObjectPool::Shrink(float share, int atLeast) {
  std::erase(_idle, nullptr);
  auto keep = std::max(atLeast, static_cast<int>(share * static_cast<float>(IdleCount())));
  while (IdleCount() > keep) {
    auto copy = _idle.back();
    _idle.pop_back();
    copy->Host().Destroy();
  }
}

}  // namespace engine
