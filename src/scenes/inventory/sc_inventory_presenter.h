#pragma once

#include "scenes/scene_kit.h"
#include "ui/figures/character_spine_view.h"

namespace Korvane {

class ScInventoryView : public Component {
  COMPONENT(ScInventoryView, Component)
  SETTINGS((Ptr<UIButton>, _conversionButton), (Ptr<UIButton>, _characterCombineButton),
           (Ptr<UIButton>, _fusionButton), (Ptr<UICharacterStaticSpineDialogueView>, _spineView))
 public:
  Task<> InitializeAsync();
};

// The workroom, from which the player combines heroes, fuses equipment and changes its options.
class ScInventoryPresenter : public ScenePresenter<E_Scene::ScInventory> {
  COMPONENT(ScInventoryPresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScInventoryView>, _view))
 public:
  Task<> InitializeAsync() override;
  Task<> FinishOpenAsync() override;
};

}  // namespace Korvane
