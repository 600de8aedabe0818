/*
 * Harms or heals a character tick by tick while an effect lasts. A shared base counts the time
 * since the last tick and the last sound; the two kinds supply the blow or the healing, and the
 * sound to go with it. A tick that succeeds restarts the count, shows the row's effect and sets
 * off the additional skill, so the manager is told not to apply that skill at the start.
 */
#include "battle/characters/go_character_base.h"
#include "battle/room/battle_time.h"
#include "battle/rules/battle_util.h"
#include "battle/rules/character_status.h"
#include "battle/rules/damage_parameter.h"
#include "battle/time_effects/time_effect_kinds.h"
#include "common/sound/sound_extension.h"
#include "data/characters/units.h"

namespace Korvane {

namespace {

// Does something again and again while it lasts.
class TimeEffectDotBase : public TimeEffectBase {
 public:
  // A row with zero in Param1 ticks once a second; a duration of zero would let it tick on every
  // frame.
  explicit TimeEffectDotBase(const DataTimeEffect& data)
      : _tickDuration(data.Master->Param1 == 0 ? 1 : ConvertIntToTime(data.Master->Param1)) {}

  void OnUpdate() final {
    if (IsComplete()) return;
    float delta = BattleTime::GetDeltaTime(Target().MyTeam());
    _curTime += delta;
    // A tick that can't be now comes as soon as it can; none is made up for.
    if (_curTime >= _tickDuration && !Target().IsDie() && ApplyDotEffect()) {
      _curTime = 0;
      ShowTick();
    }
    _curTimeForSe += delta;
    if (_curTimeForSe > 3) {
      _curTimeForSe = 0;
      PlaySe();
    }
    TimeEffectBase::OnUpdate();
  }

 protected:
  bool AutoExecuteAddSkill() const final { return false; }
  // False when it isn't possible now.
  virtual bool ApplyDotEffect() = 0;
  virtual void PlaySe() = 0;

  // The caster's share, and one of the target's hit points.
  int Amount() const {
    // Read anew at each tick, so a change of maximum hit points counts from the next one. A
    // SkillValue of zero means the whole external value, not nothing, and a negative Param2 adds
    // nothing. Each share is rounded up by itself: 2.2 and 3.1 make 3 + 4 = 7, not 6.
    auto& row = Master();
    float scale = row.SkillValue == 0 ? 1 : ConvertIntToRate(row.SkillValue);
    return MathfExt::RoundUpToInt(scale * static_cast<float>(Data->CustomValueByExternal)) +
           MathfExt::RoundUpToInt(ConvertIntToRate(std::max(row.Param2, 0)) *
                                  static_cast<float>(Target().Status()->MaxHp()));
  }

 private:
  void ShowTick() {
    auto& effect = Master().CustomEffect;
    auto center = BattleUtil::GetPositionWithCharacterPosition(Target(), E_CharacterPosition::Center);
    if (!effect.empty()) BattleUtil::CreateEffectAsync(effect, center, 2).Forget();
    ExecuteAddSkill();
  }

  float _tickDuration;
  // They don't start at zero, so the first tick comes early: at once for a duration of up to 1
  // second, after 2 seconds for one of 3. The first sound comes as soon as any time passes.
  float _curTime = 1, _curTimeForSe = 3;  // seconds since the last ones
};

class TimeEffectDotDamage final : public TimeEffectDotBase {
 public:
  explicit TimeEffectDotDamage(const DataTimeEffect& data)
      : TimeEffectDotBase(data), _dotType(DotDamageTypeOf(data)) {
    auto& name = data.Master->SkillTypeParam;
    if (name.empty())
      LogError("DoT damage type invalid");
    else if (name == "Fire" || name == "Poison" || name == "Lightning")
      ReadEnum("DotDamage_" + name, _damageType);
    else
      LogError("DoT damage invalid : {}", name);
    ReadEnum(EnumName(_dotType), _elementType);  // poison is none
  }

 private:
  bool ApplyDotEffect() override {
    if (Target().IsInvincibility()) return false;
    auto damage = std::make_shared<DamageParameter>(_damageType, Amount(), nullptr);
    damage->SetConditionPropertyUp(
        std::make_shared<ConditionPropertyUps>(Data->ConditionPropertiesByExternal));
    damage->ElementType = _elementType;
    Target().DamageByManual(damage);
    return true;
  }
  void PlaySe() override {
    // Indexed by the number of the type, so the order must follow E_DotDamageType. All never gets
    // here, as DotDamageTypeOf turns it into Fire.
    constexpr E_Se sounds[] = {E_Se::Condition_Burn, E_Se::Condition_Poison, E_Se::Condition_Shock};
    SoundExtension::Play(sounds[static_cast<int>(_dotType)]);
  }

  E_DamageType _damageType = E_DamageType::Unknown;
  E_DotDamageType _dotType;
  E_ElementType _elementType = E_ElementType::Neutral;
};

class TimeEffectDotHeal final : public TimeEffectDotBase {
 public:
  using TimeEffectDotBase::TimeEffectDotBase;

 private:
  bool ApplyDotEffect() override {
    Target().Heal(Amount(), true);
    return true;
  }
  void PlaySe() override { SoundExtension::Play(E_Se::Get_Healing); }
};

}  // namespace

TimeEffect CreateDotDamage(const DataTimeEffect& data) { return std::make_shared<TimeEffectDotDamage>(data); }
TimeEffect CreateDotHeal(const DataTimeEffect& data) { return std::make_shared<TimeEffectDotHeal>(data); }

E_DotDamageType DotDamageTypeOf(const DataTimeEffect& data) {
  auto type = TryParseEnum<E_DotDamageType>(data.Master->SkillTypeParam).value_or(E_DotDamageType::Fire);
  return type == E_DotDamageType::All ? E_DotDamageType::Fire : type;
}

}  // namespace Korvane
