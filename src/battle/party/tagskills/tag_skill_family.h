#pragma once

// What the files of the tag skills use.
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/driver/battle_manager.h"
#include "battle/driver/battle_time.h"
#include "battle/missiles/go_missile_base.h"
#include "battle/party/player_manager.h"
#include "battle/party/tagskills/tag_skill_players.h"
#include "battle/rules/battle_util.h"
#include "battle/rules/character_status_hero.h"
#include "battle/rules/damage_parameter.h"
#include "battle/rules/directions.h"
#include "battle/stage/enemy_manager.h"
#include "battle/time_effects/time_effect_manager.h"
#include "framework/data/util/mathf_ext.h"

namespace Korvane {

// Whether a character still lives the same life: enemies come again as others.
class SameLife {
 public:
  explicit SameLife(GoCharacterBase& character) : _character(&character), _data(character.Data) {}
  bool IsAlive() const { return _character && _character->Data == _data && !_character->IsDie(); }
  GoCharacterBase& operator*() const { return *_character; }
  GoCharacterBase* operator->() const { return &*_character; }

 private:
  Ptr<GoCharacterBase> _character;
  std::shared_ptr<DataCharacter> _data;
};

}  // namespace Korvane
