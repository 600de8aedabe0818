/*
 * Gathers the includes that the skill family files share, and two small helpers that let a skill
 * change a chosen stat by a float amount without knowing which status method takes it.
 */
#pragma once

// What the files of the skill families use.
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_time.h"
#include "battle/rules/character_status_hero.h"
#include "battle/rules/damage_parameter.h"
#include "battle/rules/directions.h"
#include "battle/skills/hero_skill_kinds.h"
#include "battle/skills/hero_skill_manager.h"
#include "battle/stage/enemy_manager.h"
#include "framework/data/util/mathf_ext.h"

namespace Korvane {

// What many skills raise, each in its own way.
enum class Stat { Attack, AttackSpeed, MoveSpeed, Critical, MaxHp };

// A negative amount takes back an earlier raise of the same size.
inline void Raise(CharacterStatusHero& status, Stat stat, float amount) {
  // The cast cuts towards zero, so 2.7 gives 2 and -2.7 gives -2, and the two still cancel. Move
  // speed alone keeps its fraction.
  int whole = static_cast<int>(amount);
  switch (stat) {
    case Stat::Attack:
      return status.ApplyAttackUp(whole);
    case Stat::AttackSpeed:
      return status.ApplyAttackSpeedUp(whole);
    case Stat::MoveSpeed:
      return status.ApplyMoveSpeedUp(amount);
    case Stat::Critical:
      return status.ApplyCriticalUp(whole);
    case Stat::MaxHp:
      return status.ApplyMaxHpUp(whole);
  }
}

// To a whole number.
inline float Rounded(float amount) { return static_cast<float>(MathfExt::RoundUpToInt(amount)); }

}  // namespace Korvane
