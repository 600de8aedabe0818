#pragma once

#include <map>

#include "battle/room/battle_enums.h"
#include "data/enums/game_enums.h"
#include "engine/object/object.h"

namespace Korvane {

// Skills that all missiles of a side wait for together.
class MissileSkillCooltimeManager {
 public:
  ~MissileSkillCooltimeManager() { _update.Dispose(); }

  // Time passes for as long as the parent lives.
  void Initialize(Object& parent);
  // Whether so many seconds of that side's time have passed since the last Clear. The first question starts
  // the clock.
  bool Check(E_Team team, E_MissileSkillType skillType, int cooltime);
  void Clear(E_Team team, E_MissileSkillType skillType);
  // For skills that are ready at first: whether so many seconds have passed since the last success, which
  // this then is.
  bool Pass(E_Team team, E_MissileSkillType skillType, float seconds);

 private:
  using Entities = std::map<E_MissileSkillType, float>;
  std::map<E_Team, Entities> _entities;
  Subscription _update;
};

}  // namespace Korvane
