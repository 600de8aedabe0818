/*
 * Looks at the touches each frame and, when the first one has just begun, moves the particle
 * system there and restarts it, unless the game data turns the effect off.
 */
#include "ui/utility/ui_touch_effect.h"

#include "engine/input/input.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {

REGISTER_COMPONENT(UITouchEffect);

void UITouchEffect::OnFrame() {
  auto& touches = Input::Touches();
  if (!_touchEffectParticleSystem || !GameDataManager::Instance().EnableTouchEffect || touches.empty())
    return;
  if (touches[0].phase != Touch::Phase::Began) return;
  _touchEffectParticleSystem->Host().SetPosition({touches[0].position, 0});
  _touchEffectParticleSystem->Stop();
  _touchEffectParticleSystem->Play();
}

}  // namespace Korvane
