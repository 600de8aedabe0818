#pragma once

#include <optional>

#include "battle/room/battle_enums.h"
#include "data/skills/data_missile_script.h"
#include "engine/object/object.h"

namespace engine {
class ObjectPool;
}

namespace Korvane {

class BattlePrefabCache;
class DamageParameter;
class GoMissileBase;
class MissileFactory;
class MissileShooter;

// The missiles that fly in a room.
class MissileManager : public std::enable_shared_from_this<MissileManager> {
 public:
  explicit MissileManager(std::shared_ptr<BattlePrefabCache> prefabCache);
  ~MissileManager();

  Task<> InitializeAsync();
  // Makes missiles ready for these entries, and for what their missiles shoot.
  Task<> PreloadAsync(std::vector<DataMissileScript::DataEntity> missiles);
  // For shooters. Null, with an error, where there is no such missile.
  Task<Ptr<GoMissileBase>> GetAsync(E_Team myTeam, Shared<DataMissile> data,
                                    std::shared_ptr<DamageParameter> damageParameter,
                                    std::shared_ptr<MissileShooter> shooter,
                                    std::optional<glm::vec3> targetPos, int inheritCount);
  // For a missile that has ended: it can be shot again.
  void OnDestroyMissileEvent(GoMissileBase& missile);
  // All vanish at once.
  void ClearFieldMissile();
  void ClearFieldMissileByTeam(E_Team targetTeam);
  void Clear();

  // ‰ added to the speed of a side's missiles from now on.
  void SetGlobalSpeedModifier(E_Team team, int speedModifierRate);
  bool IsExistMissile() const { return !_fieldMissiles.empty(); }
  const std::vector<Ptr<GoMissileBase>>& FieldMissiles() const { return _fieldMissiles; }

  // Boxes by which some missiles feel what is right ahead.
  Shared<ObjectPool> ForwardOnlyBoxPool;

 private:
  static void AttachLight(GoMissileBase& missile);

  std::unique_ptr<MissileFactory> _factory;
  std::vector<Ptr<GoMissileBase>> _fieldMissiles;
  std::array<int, 3> _speedModifiers{};  // by team
};

}  // namespace Korvane
