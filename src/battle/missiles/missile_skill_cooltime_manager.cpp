/*
 * Keeps one clock per team and skill type and advances it every step by that team's delta time. A
 * clock exists only once Check, Pass or Clear has touched it, and it counts up from its last
 * reset.
 */
#include "battle/missiles/missile_skill_cooltime_manager.h"

#include "battle/room/battle_time.h"

namespace Korvane {

void MissileSkillCooltimeManager::Initialize(Object& parent) {
  _entities = {{E_Team::Player, {}}, {E_Team::Enemy, {}}};
  _update.Dispose();
  _update = EveryStep().Subscribe([this] {
    for (auto& [team, entities] : _entities)
      for (auto& [type, time] : entities) time += BattleTime::GetDeltaTime(team);
  });
  _update.AddTo(parent);
}

bool MissileSkillCooltimeManager::Check(E_Team team, E_MissileSkillType skillType, int cooltime) {
  auto entities = _entities.find(team);
  return entities == _entities.end() || entities->second[skillType] >= static_cast<float>(cooltime);
}

bool MissileSkillCooltimeManager::Pass(E_Team team, E_MissileSkillType skillType, float seconds) {
  // With 5 seconds the first call stores 5, succeeds and resets to 0; the next success needs 5
  // more.
  auto& passed = _entities[team].try_emplace(skillType, seconds).first->second;
  if (passed < seconds) return false;
  passed = 0;
  return true;
}

void MissileSkillCooltimeManager::Clear(E_Team team, E_MissileSkillType skillType) {
  if (auto entities = _entities.find(team); entities != _entities.end()) entities->second[skillType] = 0;
}

}  // namespace Korvane
