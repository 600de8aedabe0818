// Precompiled for popups and scenes.
#pragma once

#include "game.h"

#include "common/localization/localize.h"
#include "common/navigation/open_popup.h"
#include "common/navigation/scene_move.h"
#include "common/presenter/scene_presenter_base.h"
#include "ui/extension/ui_extension.h"
