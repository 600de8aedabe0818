#pragma once

#include <glm/vec3.hpp>

#include "data/characters/data_character_enemy.h"
#include "engine/core/lifetime.h"

namespace Korvane {

class GoCharacterEnemy;

// Something special that an enemy does beside its behaviour tree. Each kind knows when; the tree can also
// make it act.
class EnemySpecialSkillHandler : public std::enable_shared_from_this<EnemySpecialSkillHandler> {
 public:
  // Makes the handler and applies it. Null, with an error, for an unknown kind.
  static Shared<EnemySpecialSkillHandler> Execute(DataEnemySpecialSkill data, GoCharacterEnemy& enemy);

  explicit EnemySpecialSkillHandler(DataEnemySpecialSkill data) : Data(std::move(data)) {}
  virtual ~EnemySpecialSkillHandler() = default;

  // From now on it acts by itself.
  virtual void Apply(GoCharacterEnemy& enemy) = 0;
  // Acts now; `disableTrigger`: and no longer by itself, if its kind heeds that.
  virtual void ForceActivate(GoCharacterEnemy& enemy, bool disableTrigger) {}
  // Ends what goes on.
  virtual void ForceDeactivate() {}

  DataEnemySpecialSkill Data;

 protected:
  const EnemySpecialSkillMaster& Master() const { return *Data.Master; }
  void PlayActiveEffect(glm::vec3 pos) const;

  LifePtr<GoCharacterEnemy> _enemy;
};

}  // namespace Korvane
