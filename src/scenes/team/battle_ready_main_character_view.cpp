/*
 * Shows a hero's 3D model and remembers him in Data; null removes the model and returns a finished
 * task.
 */
#include "scenes/team/battle_ready_main_character_view.h"

namespace Korvane {

REGISTER_COMPONENT(BattleReadyMainCharacterView);

Task<> BattleReadyMainCharacterView::InitializeAsync(Shared<UserCharacterModel> data, bool bSwap) {
  Data = std::move(data);
  if (Data) return _character3DView->InitializeAsync(Data->DataCharacter, _touchBox, false, bSwap);
  CleanUp();
  return Task<>::FromResult();
}

}  // namespace Korvane
