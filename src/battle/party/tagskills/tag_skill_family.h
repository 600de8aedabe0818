/*
 * Gathers the includes that tag skills share and adds small helpers: reaching the current battle,
 * hiding an object for a while, and testing that a character is there and not dead.
 */
#pragma once

// What the files of the tag skills use.
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/missiles/go_missile_base.h"
#include "battle/party/player_manager.h"
#include "battle/party/tagskills/tag_skill_players.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_time.h"
#include "battle/rules/battle_util.h"
#include "battle/rules/character_status_hero.h"
#include "battle/rules/damage_parameter.h"
#include "battle/rules/directions.h"
#include "battle/stage/enemy_manager.h"
#include "battle/time_effects/time_effect_manager.h"
#include "framework/data/util/mathf_ext.h"

namespace Korvane {

// Needs a battle to exist, since the instance is dereferenced as it is.
inline BattleManager& Battle() { return *BattleManager::Instance(); }

// Nothing is seen of it until the result goes.
inline ScopedSubscription Vanish(Object& body) {
  // A second call on the same body saves the 0 set by the first, so overlapping results must go in
  // reverse order.
  auto scale = body.LocalScale();
  body.SetLocalScale(0);
  return Subscription::FromAction([body = Ptr(body), scale] {
    if (body) body->SetLocalScale(scale);
  });
}

inline bool IsStanding(const LifePtr<GoCharacterBase>& character) { return character && !character->IsDie(); }

}  // namespace Korvane
