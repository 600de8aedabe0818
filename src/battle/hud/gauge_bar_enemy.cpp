/*
 * Fills an enemy's bar with shield, element and status icons, and a boss's with the name too.
 * Initialize ends in the virtual Present, so a boss's bar adds its name without an Initialize of
 * its own.
 */
#include "battle/hud/gauge_bar_enemy.h"

#include "battle/characters/go_character_enemy.h"
#include "ui/kit/parts.h"

namespace Korvane {

REGISTER_COMPONENT(GaugeBarEnemy);
REGISTER_COMPONENT(GaugeBarBoss);

void GaugeBarEnemy::Initialize(GoCharacterBase& character, bool isBoss) {
  Super::Initialize(character, isBoss);
  if (_shieldGaugeBar) _shieldGaugeBar->Initialize();
  if (_buffIconView) {
    _buffIconView->Clear();  // the bar's last owner had them
    _buffIconView->InitializeAsync().Forget();
  }
  Present(character);
}

void GaugeBarEnemy::Present(const GoCharacterBase& character) {
  // Elements beyond Neutral share its look, the last of the four.
  Ui::Look(_typeUiTypeSetting, std::min(character.GetElementType(), E_ElementType::Neutral));
}

void GaugeBarEnemy::SetBuff(Shared<DataTimeEffect> effect) {
  // The icon view is optional; without it buffs are ignored.
  if (_buffIconView) _buffIconView->SetIconAsync(std::move(effect), false).Forget();
}

void GaugeBarEnemy::EndBuff(const std::string& effectType) {
  if (_buffIconView) _buffIconView->EndIcon(effectType);
}

void GaugeBarBoss::Present(const GoCharacterBase& character) {
  Super::Present(character);
  Ui::Text(_name, character.Data->Name());
}

}  // namespace Korvane
