#pragma once

#include "scenes/scene_kit.h"

namespace Korvane {

// Worlds side by side, from the first of which a battle begins at once.
class ScSubWorldSelectPresenter final : public ScenePresenter<E_Scene::ScSubWorldSelect> {
  COMPONENT(ScSubWorldSelectPresenter, ScenePresenterBase)
 public:
  Task<> InitializeAsync() override;
};

}  // namespace Korvane
