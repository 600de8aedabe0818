#pragma once

#include "battle/hud/battle_buff_icon_view.h"
#include "battle/hud/battle_damage_text_manager.h"
#include "battle/hud/gauge_bar_base.h"
#include "engine/ui/canvas.h"

namespace Korvane {

class ChargeSkillBar;
class GaugeBarDash;
class GoCharacterHero;

// The interface of a battle. It lasts as long as the room, and so does what is tied to it.
class BattleUI : public Component {
  COMPONENT(BattleUI, Component)
  SETTINGS((Ptr<engine::Canvas>, _canvas), (Ptr<BattleBuffIconView>, _buffIconView))
 public:
  Subject<> OnPause;         // somebody wants to pause
  Subject<> OnSkipTutorial;  // confirmed

  Object* CanvasRoot() const { return _canvas ? &_canvas->Host() : nullptr; }
  BattleBuffIconView* BuffIconView() const { return _buffIconView.Get(); }
  std::shared_ptr<BattleDamageTextManager> DamageTextManager;

  // Bars; each goes back when its owner is gone.
  GaugeBarBase* SpawnEnemyHp(GoCharacterBase& character);
  GaugeBarBase* SpawnBossHp(GoCharacterBase& character);
  GaugeBarBase* SpawnHeroHp(GoCharacterBase& character);
  ChargeSkillBar* SpawnChargeBar(GoCharacterHero& hero);
  GaugeBarDash* SpawnDashBar(GoCharacterHero& hero);
  void ReturnHpBar(GaugeBarBase& bar);
};

}  // namespace Korvane
