#pragma once

// What a scene is usually made of. CONTRIBUTING.md has the recipe.

#include "common/presenter/scene_presenter.h"
#include "ui/kit/popup_kit.h"
#include "userdata/account/user_recovery_model.h"
#include "userdata/state/game_data_manager.h"
