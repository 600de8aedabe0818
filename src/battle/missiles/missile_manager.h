#pragma once

#include "battle/battle_enums.h"
#include "data/skills/data_missile_script.h"
#include "engine/object/object.h"

namespace Korvane {

class BattlePrefabCache;
class DamageParameter;
class GoMissileBase;
class MissileShooter;

// The missiles that fly in a room.
class MissileManager : public std::enable_shared_from_this<MissileManager> {
 public:
  explicit MissileManager(std::shared_ptr<BattlePrefabCache> prefabCache);
  ~MissileManager();

  Task<> InitializeAsync();
  Task<> PreloadAsync(std::vector<DataMissileScript::DataEntity> missiles);
  // For shooters.
  Task<Ptr<GoMissileBase>> GetAsync(E_Team myTeam, std::shared_ptr<DataMissile> data,
                                    std::shared_ptr<DamageParameter> damageParameter,
                                    std::shared_ptr<MissileShooter> shooter,
                                    std::optional<glm::vec3> targetPos, int inheritCount);
  void OnDestroyMissileEvent(GoMissileBase& missile);
  void ClearFieldMissile();
  void ClearFieldMissileByTeam(E_Team targetTeam);
  void Clear();

  // ‰ added to the speed of a side's missiles from now on.
  void SetGlobalSpeedModifier(E_Team team, int speedModifierRate);
  bool IsExistMissile() const { return !_fieldMissiles.empty(); }
  const std::vector<Ptr<GoMissileBase>>& FieldMissiles() const { return _fieldMissiles; }

 private:
  std::shared_ptr<BattlePrefabCache> _prefabCache;
  std::vector<Ptr<GoMissileBase>> _fieldMissiles;
  std::array<int, 3> _speedModifiers{};  // by team
};

}  // namespace Korvane
