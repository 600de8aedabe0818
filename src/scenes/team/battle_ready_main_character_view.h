#pragma once

#include "battle/views/character_3d_view.h"
#include "ui/utility/ui_raycast.h"
#include "userdata/heroes/user_character_model.h"

namespace Korvane {

// A hero's model, which the player can turn.
class BattleReadyMainCharacterView final : public Component {
  COMPONENT(BattleReadyMainCharacterView, Component)
  SETTINGS((Ptr<Character3DView>, _character3DView), (Ptr<UIRaycast>, _touchBox))
 public:
  Shared<UserCharacterModel> Data;  // whom it was last told to show; null for nobody

  // With `bSwap` the hero makes an entrance.
  Task<> InitializeAsync(Shared<UserCharacterModel> data, bool bSwap);
  void CleanUp() { _character3DView->RemoveCharacter(); }
  void PlaySwapAnimation() { _character3DView->LobbySwapAnimation(); }
};

}  // namespace Korvane
