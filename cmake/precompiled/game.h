// Precompiled for the layers from `userdata` up: the interface, the tables and the account.
#pragma once

#include "ground.h"

#include "engine/anim/animator.h"
#include "engine/anim/tween.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/templates/template.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

#include "data/characters/data_character_hero.h"
#include "data/equipment/data_item.h"
#include "data/packets/account_packets.h"
#include "data/rewards/reward_base.h"
#include "master/config_masters.h"
#include "userdata/account/user_data_model.h"
#include "userdata/repositories/use_case.h"
