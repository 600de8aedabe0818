#pragma once

#include "battle/hud/battle_buff_icon_view.h"
#include "battle/hud/gauge_bar_base.h"
#include "battle/hud/shield_gauge_bar.h"
#include "ui/variants/ui_type_setting.h"

namespace Korvane {

// An enemy's: with its shield, its element, and what acts on it.
class GaugeBarEnemy : public GaugeBarBase {
  COMPONENT(GaugeBarEnemy, GaugeBarBase)
  SETTINGS((Ptr<Korvane::ShieldGaugeBar>, _shieldGaugeBar),
           (Ptr<UITypeSetting>, _typeUiTypeSetting),  // fire, water, lightning, others
           (Ptr<BattleBuffIconView>, _buffIconView))
 public:
  Korvane::ShieldGaugeBar* ShieldGaugeBar() const override { return _shieldGaugeBar.Get(); }
  void Initialize(GoCharacterBase& character, bool isBoss) override;
  void Present(const GoCharacterBase& character) override;
  void SetBuff(Shared<DataTimeEffect> effect) override;
  void EndBuff(const std::string& effectType) override;
};

// The large one at the top of the screen, for all bosses together.
class GaugeBarBoss : public GaugeBarEnemy {
  COMPONENT(GaugeBarBoss, GaugeBarEnemy)
  SETTINGS((Ptr<Label>, _name))
 public:
  void Present(const GoCharacterBase& character) override;
};

}  // namespace Korvane
