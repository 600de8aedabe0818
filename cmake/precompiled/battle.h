// Precompiled for the battle.
#pragma once

#include "game.h"

#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
