#pragma once

#include "engine/templates/object_pool.h"
#include "framework/framework.h"

namespace Korvane {

// Pools for short-lived things, one for each original, below an object of their own.
class SimplePool {
 public:
  // Replaces an object of that name. With `returnToParent` what comes back moves below the pool again.
  explicit SimplePool(const std::string& name = "SimplePool", bool returnToParent = true);
  // Every so many seconds each pool keeps only 30 % of its idle instances, and at least one.
  explicit SimplePool(float shrinkCheckInterval);
  ~SimplePool();
  SimplePool(const SimplePool&) = delete;

  // Hidden; null once the pool's object is gone.
  Object* Rent(const Object& original);
  // Logs an error for an instance that none of these pools has made.
  void Return(Object& instance);
  // The instance stays below its present parent.
  void Return(const Object& original, Object& instance) { GetPool(original)->Return(instance); }
  void ReturnDelay(Object& instance, float seconds);
  // All that are in use, wherever they hang now.
  void ReturnAll();
  Task<> PreloadAsync(const Object& original, int count, int createCountPerFrame);

  // Destroys all instances that hang below the pool's object, those in use too.
  void Clear();
  // Destroys the idle ones of the first original whose name is part of that one.
  void ClearByTargetName(std::string_view name);

  Shared<ObjectPool> GetPool(const Object& original);
  Object* Root() const { return _root.Get(); }
  void SetParent(Object* parent);

 private:
  Ptr<Object> _root;
  bool _returnToParent;
  std::vector<std::pair<int, Shared<ObjectPool>>> _pools;  // by their originals' ids
  Subscriptions _delays;
  ScopedSubscription _shrinking;
};

}  // namespace Korvane
