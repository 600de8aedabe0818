#pragma once

#include "battle/room/battle_enums.h"
#include "battle/time_effects/time_effect_base.h"

// Only for the manager of timed effects.
namespace Korvane {

using TimeEffect = Shared<TimeEffectBase>;

// Throws std::invalid_argument for a kind of crowd control that doesn't exist.
TimeEffect CreateTimeEffect(const DataTimeEffect& data);

// Damage and healing over time.
TimeEffect CreateDotDamage(const DataTimeEffect& data);
TimeEffect CreateDotHeal(const DataTimeEffect& data);
// Fire for an effect that names none.
E_DotDamageType DotDamageTypeOf(const DataTimeEffect& data);

TimeEffect CreateEvasion();
TimeEffect CreateAirborne();
TimeEffect CreateConfusion();
TimeEffect CreateDelayExplosion();
TimeEffect CreateShieldByHpRate();

}  // namespace Korvane
