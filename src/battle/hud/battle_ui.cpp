#include "battle/hud/battle_ui.h"

namespace Korvane {

REGISTER_COMPONENT(BattleUI);

GaugeBarBase* BattleUI::SpawnEnemyHp(GoCharacterBase&) { throw std::logic_error("not built yet"); }
GaugeBarBase* BattleUI::SpawnBossHp(GoCharacterBase&) { throw std::logic_error("not built yet"); }
GaugeBarBase* BattleUI::SpawnHeroHp(GoCharacterBase&) { throw std::logic_error("not built yet"); }
ChargeSkillBar* BattleUI::SpawnChargeBar(GoCharacterHero&) { throw std::logic_error("not built yet"); }
GaugeBarDash* BattleUI::SpawnDashBar(GoCharacterHero&) { throw std::logic_error("not built yet"); }
void BattleUI::ReturnHpBar(GaugeBarBase&) { throw std::logic_error("not built yet"); }

}  // namespace Korvane
