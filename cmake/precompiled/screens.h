// Precompiled for popups and scenes.
#pragma once

#include "game.h"

#include "common/presenter/scene_presenter.h"
#include "ui/kit/popup_kit.h"
