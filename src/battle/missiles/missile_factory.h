#pragma once

#include "battle/missiles/go_missile_base.h"
#include "common/pools/simple_pool.h"

namespace Korvane {

class BattlePrefabCache;

// Makes the missiles that the manager hands out, and keeps them for further shots.
class MissileFactory {
 public:
  explicit MissileFactory(std::shared_ptr<BattlePrefabCache> prefabCache);
  ~MissileFactory();

  using PathCounts = std::vector<std::pair<std::string, int>>;
  Task<> PreLoadAsync(PathCounts list);
  // Hidden; null, with an error, where there is none.
  Task<Ptr<GoMissileBase>> GetAsync(Shared<DataMissile> dataMissile);
  void Return(GoMissileBase& missile) { _pool.Return(missile.Host()); }
  void Clear() { _pool.Clear(); }

 private:
  std::shared_ptr<BattlePrefabCache> _prefabCache;
  SimplePool _pool{"MissilePool"};
};

}  // namespace Korvane
