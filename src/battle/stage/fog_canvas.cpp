/*
 * Moves the fog picture after the controlled hero late in each frame and sets how dense it is
 * through its alpha.
 */
#include "battle/stage/fog_canvas.h"

#include "battle/characters/go_character_hero.h"
#include "battle/hud/floating_element.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/battle_util.h"

namespace Korvane {

REGISTER_COMPONENT(FogCanvas);

void FogCanvas::SetIntensity(float intensity) { _fogImage->SetAlpha(std::clamp(intensity, 0.0f, 1.0f)); }

void FogCanvas::OnLateFrame() {
  auto battle = BattleManager::Instance();
  // Without a battle, a hero or a camera, the fog stays where it last was.
  auto* hero = battle && battle->PlayerManager ? battle->PlayerManager->ControlHero() : nullptr;
  auto* camera = hero ? battle->Util->WorldCamera() : nullptr;
  auto& fog = _fogImage->Host();
  if (camera) fog.SetPosition(FloatingElementByUICamera::PlaceOver(fog, *camera, hero->Position()));
}

}  // namespace Korvane
