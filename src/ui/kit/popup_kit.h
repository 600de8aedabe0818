#pragma once

// What a popup is usually made of. CONTRIBUTING.md has the recipe.

#include "common/localization/localize.h"
#include "common/navigation/open_popup.h"
#include "common/navigation/scene_move.h"
#include "common/presenter/scopes.h"
#include "common/presenter/taps.h"
#include "common/sound/sound_extension.h"
#include "engine/core/loop.h"
#include "engine/core/text.h"
#include "engine/ui/slider.h"
#include "framework/data/config/server_time.h"
#include "framework/presentation/popup/popup_base.h"
#include "master/config_masters.h"
#include "ui/kit/countdown.h"
#include "ui/kit/messages.h"
#include "ui/kit/parts.h"
#include "ui/kit/prices.h"
#include "ui/kit/rewards.h"
#include "ui/kit/scroll_list.h"
#include "ui/kit/tabs.h"
#include "userdata/account/user_data_model.h"
