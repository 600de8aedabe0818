#pragma once

#include "battle/hud/hp_gauge_bar.h"

namespace Korvane {

class DataTimeEffect;
class ShieldGaugeBar;

// The bar that a character owns. A hero's has a child "iconRoot" for status icons.
class GaugeBarBase : public Component {
  COMPONENT(GaugeBarBase, Component)
  SETTINGS((Ptr<Korvane::HpGaugeBar>, _hpGaugeBar))
 public:
  Ptr<Korvane::HpGaugeBar> HpGaugeBar() const { return _hpGaugeBar; }
  // Null for one who can't have a shield.
  virtual Korvane::ShieldGaugeBar* ShieldGaugeBar() const { return nullptr; }

  // A boss's stays where it is, others float above their owners.
  virtual void Initialize(GoCharacterBase& character, bool isBoss);
  // Says whose it is, where it does.
  virtual void Present(const GoCharacterBase& character) {}
  // Shows a buff or debuff on it, until its time is up or it ends.
  virtual void SetBuff(Shared<DataTimeEffect> effect) {}
  virtual void EndBuff(const std::string& effectType) {}

  void UpdateGauge(const CharacterStatus::HpParam& hp) { _hpGaugeBar->UpdateGauge(hp); }
  Task<> DieAsync() { return _hpGaugeBar->DieAsync(); }
  void Reset() { _hpGaugeBar->Reset(); }
};

}  // namespace Korvane
