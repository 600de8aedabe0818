/*
 * Starts the sub-world selection scene: base first, then scene menu and back button.
 */
#include "scenes/lobby/sc_sub_world_select_presenter.h"

namespace Korvane {

REGISTER_SCENE(ScSubWorldSelectPresenter);

Task<> ScSubWorldSelectPresenter::InitializeAsync() {
  co_await ScenePresenterBase::InitializeAsync();
  InitializeSceneMenu();
  ShowBackButton();
}

}  // namespace Korvane
