#pragma once

#include "scenes/battle/sc_battle_presenter.h"
#include "scenes/story/sc_dialogue_presenter.h"
#include "scenes/team/sc_battle_ready_presenter.h"

// For work on one scene: put beside its presenter, such a starter opens it without the game's start-up.
namespace Korvane {

class ScBattleDebugPresenter final : public DebugStarterBase<ScBattlePresenter> {
  COMPONENT(ScBattleDebugPresenter, DebugStarterBase<ScBattlePresenter>)
};

class ScBattleReadyDebugPresenter final : public DebugStarterBase<ScBattleReadyPresenter> {
  COMPONENT(ScBattleReadyDebugPresenter, DebugStarterBase<ScBattleReadyPresenter>)
};

class ScDialogueDebugPresenter final : public DebugStarterBase<ScDialoguePresenter> {
  COMPONENT(ScDialogueDebugPresenter, DebugStarterBase<ScDialoguePresenter>)
};

}  // namespace Korvane
