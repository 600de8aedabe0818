#pragma once

#include "data/skills/data_missile_script.h"
#include "engine/core/living.h"
#include "engine/core/task.h"

namespace Korvane {

class GoCharacterHero;

// Plays the skill with which a hero comes into play. Each kind of tag skill is one of these.
class TagSkillPlayerBase : public std::enable_shared_from_this<TagSkillPlayerBase> {
 public:
  // Null for an unknown kind.
  static Task<std::shared_ptr<TagSkillPlayerBase>> GenerateAsync(Ptr<GoCharacterHero> hero);
  virtual ~TagSkillPlayerBase() = default;

  // Afterwards the player has control.
  Task<> PlayAsync();
  bool IsPlaying() const { return _isPlaying; }

  std::vector<DataMissileScript::DataEntity> GetMissileScriptEntities() const;
  // Of "Param1" to "Param5".
  void AddParamBonus(const std::string& paramName, int addValue);
  void RemoveParamBonus(const std::string& paramName, int addValue);
  void CleanUp();

 protected:
  bool _isPlaying = false;
};

}  // namespace Korvane
