#pragma once

#include "engine/core/lifetime.h"
#include "engine/object/object.h"
#include "framework/framework.h"

namespace engine {
class ObjectPool;
}

namespace Korvane {

class BattlePrefabCache;
class GoCharacterBase;

// The mark on a target that somebody hits again and again.
class OverlapAttackMarker final : public Component {
  COMPONENT(OverlapAttackMarker, Component)
  SETTINGS((std::vector<Ptr<Object>>, _crosshairObjects, 3))  // one for each hit; the last stays
 public:
  void SetCount(int count);
};

// Counts how often each attacker has hit the same target in a row.
class OverlapAttackManager {
 public:
  class Data {
   public:
    GoCharacterBase* Target() const { return _target.Get(); }  // null after some idle time
    int Count() const { return _count; }
    Subject<int> OnUpdateCount;

   private:
    friend class OverlapAttackManager;
    void SetTarget(GoCharacterBase& target);
    void SetCount(int count);
    void Clear();
    void Process();

    LifePtr<GoCharacterBase> _target;
    int _count = 0;
    Ptr<Object> _marker;
    float _curTime = 0, _clearTime = 0;
  };

  OverlapAttackManager();
  ~OverlapAttackManager();

  Task<> InitializeAsync(std::shared_ptr<BattlePrefabCache> cache);
  void Start();
  void Stop() { _update.Dispose(); }
  void Clear();

  // Attackers go by the ids of their objects. The clear time counts for an attacker's first hit only.
  Data& Attack(int executorId, GoCharacterBase& target, float clearTime);
  bool CanOverlapAttack(int executorId, const GoCharacterBase& target) const;
  int GetOverlapCount(int executorId) const;

 private:
  std::map<int, std::unique_ptr<Data>> _attackers;
  Shared<ObjectPool> _pool;
  Subscription _update;
};

}  // namespace Korvane
