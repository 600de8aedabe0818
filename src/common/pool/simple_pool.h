#pragma once

#include "engine/core/loop.h"
#include "engine/templates/object_pool.h"
#include "framework/framework.h"

namespace Korvane {

// Pools of objects that come and go all the time, such as missiles and effects: one for each original, all
// below one object of the scene.
//
//   auto* spark = pool.Rent(*sparkTemplate);
//   spark->SetActive(true);
//   pool.ReturnDelay(*spark, 0.5f);
class SimplePool {
 public:
  // The pool's object gets this name, and replaces another one that has it. What returns goes back below it,
  // or stays where it is.
  explicit SimplePool(std::string name = "", bool returnToParent = true);
  SimplePool(const SimplePool&) = delete;

  // Holds what was rented too; null once its scene is gone.
  Object* Mono() const { return _mono.Get(); }
  void SetParent(Object& parent) { _mono->SetParent(&parent); }

  Task<> PreloadAsync(const Object& source, int count, int createCountPerFrame);
  // Hidden, with scale 1. Null, with a warning, where the pool's object is gone.
  Object* Rent(const Object& source);
  void Return(Object& instance);
  // After so many seconds of the game's time, unless it has been returned before.
  void ReturnDelay(Object& instance, float time);
  // Destroys everything, also what is rented and lies below the pool.
  void Clear();
  // Of the first original whose name is a part of this one, as "Missile_01" is of "Missile_01(Clone)": what
  // lies idle.
  void ClearByTargetName(std::string_view name);
  const std::shared_ptr<ObjectPool>& GetPool(const Object& source);

 private:
  Ptr<Object> _mono;
  bool _returnToParent;
  std::vector<std::shared_ptr<ObjectPool>> _pools;  // in the order of first use
  std::unordered_map<int, std::shared_ptr<ObjectPool>> _bySource;
  Subscriptions _delays;
};

}  // namespace Korvane
