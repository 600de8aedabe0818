#include "battle/hud/battle_ui.h"

namespace Korvane {

REGISTER_COMPONENT(BattleUI);

GaugeBarBase* BattleUI::SpawnEnemyHp(GoCharacterBase&) { throw std::logic_error("not built yet"); }
GaugeBarBase* BattleUI::SpawnBossHp(GoCharacterBase&) { throw std::logic_error("not built yet"); }
GaugeBarBase* BattleUI::SpawnHeroHp(GoCharacterBase&) { throw std::logic_error("not built yet"); }
GaugeBarBase* BattleUI::SpawnBoxHp(Object&, bool) { throw std::logic_error("not built yet"); }
Task<> BattleUI::ShowWaveInfoAsync(int, int) { throw std::logic_error("not built yet"); }
Task<> BattleUI::ShowWaveBossInfoAsync(std::string, E_ElementType, bool) {
  throw std::logic_error("not built yet");
}
void BattleUI::SetGradeUpRelic(int) { throw std::logic_error("not built yet"); }
void BattleUI::UpdateInvasionTimer(const std::string&) { throw std::logic_error("not built yet"); }
void BattleUI::UpdateInvasionStepDescription(const std::string&) { throw std::logic_error("not built yet"); }
void BattleUI::UpdateTutorialInfoView(int, int) { throw std::logic_error("not built yet"); }
void BattleUI::ReturnHpBar(GaugeBarBase&) { throw std::logic_error("not built yet"); }

}  // namespace Korvane
