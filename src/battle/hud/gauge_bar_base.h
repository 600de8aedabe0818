#pragma once

#include "battle/rules/character_status.h"
#include "engine/object/object.h"

namespace Korvane {

class DataTimeEffect;
class GoCharacterBase;
class ShieldGaugeBar;

// A bar of hit points that belongs to a character.
class GaugeBarBase : public Component {
  COMPONENT(GaugeBarBase, Component)
 public:
  virtual void Initialize(GoCharacterBase& character, bool isBoss);
  virtual void UpdateGauge(const CharacterStatus::HpParam& hp);
  void Reset();  // as before its last moment
  // Of a shield; null for one who can't have one.
  virtual Korvane::ShieldGaugeBar* ShieldGaugeBar() const { return nullptr; }
  // Shows a buff or debuff on it.
  virtual void SetBuff(std::shared_ptr<DataTimeEffect> effect) {}
  // The bar's last moment.
  virtual Task<> DieAsync();
};

}  // namespace Korvane
