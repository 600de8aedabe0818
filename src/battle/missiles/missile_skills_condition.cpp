// Skills that raise the damage or the critical hits of a missile under a condition.

#include "battle/missiles/missile_skill_cooltime_manager.h"
#include "battle/missiles/missile_skill_kinds.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/condition_property_up.h"
#include "battle/rules/overlap_attack_manager.h"
#include "data/characters/units.h"

namespace Korvane {

namespace {

using Type = E_MissileSkillType;
using Condition = ConditionPropertyUp::E_Condition;
using Property = ConditionPropertyUp::E_Property;
using Attack = DataMissile::E_AttackType;

// Turns one skill row into bonuses while the missile is being set up. Numbers and kind of
// condition are fixed here; whether the condition holds is judged later, by the bonus.
class MissileSkillConditionUp final : public MissileSkillBase {
 public:
  void Initialize(GoMissileBase& missile, Shared<DataMissileSkill> data) override {
    // The base comes first, as Add and Master work on the missile and data it stores.
    MissileSkillBase::Initialize(missile, std::move(data));
    AddBonuses(missile.Data()->AttackType);
  }

 private:
  // Returns the bonus so that callers can hang callbacks on it after the missile has got it.
  ConditionPropertyUp& Add(Condition condition, int conditionValue, Property property, int upValue) {
    auto bonus = std::make_shared<ConditionPropertyUp>(condition, conditionValue, property, upValue);
    _missile->AddConditionPropertyUp({bonus});
    return *bonus;
  }

  void AddBonuses(Attack attack) {
    auto& row = Master();
    int level = Level(), value = row.SkillValue;
    // Tag skills take their strength from Param2, other attacks from Param1.
    // TargetHpUnderCriticalUp doesn't use this, since there Param2 is the critical damage.
    int byAttack = attack == Attack::TagSkill ? row.Param2 : row.Param1;
    switch (_data->SkillType) {
      case Type::TargetHpUnderDamageUp:
        // With a SkillValue of 500, a Param1 of 100 and level 3 the limit is 500 and the bonus
        // 300.
        Add(Condition::TargetHpUnder, value, Property::DamageUpByNoShield, byAttack * level);
        break;
      case Type::TargetHpUnderCriticalUp:
        Add(Condition::TargetHpUnder, value, Property::Critical, row.Param1 * level);
        Add(Condition::TargetHpUnder, value, Property::CriticalDamage, row.Param2 * level);
        break;
      case Type::TargetHpOverDamageUp:  // grows with the square of its level
        // A strength of 100 gives 100, 400 and 900 at levels 1 to 3.
        Add(Condition::TargetHpOver, value, Property::DamageUpByNoShield, byAttack * level * level);
        break;
      case Type::TargetHpOverCriticalUp:
        Add(Condition::TargetHpOver, value, Property::Critical, byAttack * level);
        break;
      case Type::NormalAttackDamageUp:
        // The kind of attack is known already, so missiles of another kind don't even get the
        // bonus.
        if (attack == Attack::Normal) Add(Condition::NormalAttack, 0, Property::DamageUp, value * level);
        break;
      case Type::ChargeAttackDamageUp:
        if (attack == Attack::ChargeSkill) Add(Condition::ChargeAttack, 0, Property::DamageUp, value * level);
        break;
      case Type::TagSkillDamageUp:
        if (attack == Attack::TagSkill) Add(Condition::TagSkill, 0, Property::DamageUp, value * level);
        break;
      case Type::ChargeAttackCriticalUp:
        if (attack == Attack::ChargeSkill) Add(Condition::ChargeAttack, 0, Property::Critical, value * level);
        break;
      case Type::CCDamageUp:
        Add(Condition::CCDotAll, 0, Property::DamageUp, value * level);
        break;
      case Type::DistanceOverDamageUp:
        Add(Condition::DistanceOver, value, Property::DamageUp, row.Param1 * level);
        break;
      case Type::DistanceUnderDamageUp:
        Add(Condition::DistanceUnder, value, Property::DamageUp, row.Param1 * level);
        break;
      case Type::DotDamageUp:
        Add(DotCondition(), 0, Property::DamageUp, value * level);
        break;
      case Type::ChampionDamageUp:
      case Type::BossDamageUp:  // counts for champions too, not for bosses
        Add(Condition::Champion, 0, Property::DamageUp, value * level);
        break;
      case Type::MonsterTypeCriticalUp:
        AddForMonsterType(Property::Critical);
        break;
      case Type::MonsterTypeCriticalDamageUp:
        AddForMonsterType(Property::CriticalDamage);
        break;
      case Type::DamageUpByProb:
        AddByChance();
        break;
      case Type::OverlapAttack:
        AddForRepeatedHits();
        break;
      default:
        break;
    }
  }

  Condition DotCondition() const {
    std::string_view element = Master().TargetId;
    if (element == "All") return Condition::CCDotAll;
    if (element == "Poison") return Condition::CCDotDamagePoison;
    if (element == "Lightning") return Condition::CCDotDamageLightning;
    // Unknown names are logged and then count as fire.
    if (element != "Fire") LogError("invalid dot damage type {}", element);
    return Condition::CCDotDamageFire;
  }

  void AddForMonsterType(Property property) {
    // TargetId must name a condition; otherwise it is logged and the missile flies without this
    // bonus.
    if (auto condition = TryParseEnum<Condition>(Master().TargetId))
      Add(*condition, Master().SkillValue, property, _data->Param1 * Level());
    else
      LogError("{} : Condition {} Invalid", Master().SkillId, Master().TargetId);
  }

  // Once it has counted, the whole side waits.
  void AddByChance() {
    auto cooltimes = BattleManager::Instance()->MissileSkillCooltimeManager;
    auto team = _missile->MyTeam;
    // The first question starts the clock, so with a Param2 of 10 no missile gets the bonus in the
    // ten seconds after it.
    if (!cooltimes->Check(team, Type::DamageUpByProb, _data->Param2)) return;
    // The clock is cleared only when a bonus has counted; until then, missiles made after the wait
    // each carry their own chance. The callback keeps the manager and the team, so it doesn't need
    // this skill.
    Add(Condition::Prob, _data->Param1, Property::DamageUp, Level() * _data->SkillValue).OnAfterSucceed =
        [cooltimes, team](GoCharacterBase&) { cooltimes->Clear(team, Type::DamageUpByProb); };
  }

  // For each hit on the same target in a row.
  void AddForRepeatedHits() {
    auto* executor = _damageParameter->Executor.Get();
    // Only first-generation missiles with an attacker take part. The count is read as the missile
    // is set up, so hits that land during its flight don't raise its bonus.
    if (_inheritCount >= 1 || !executor) return;
    auto manager = BattleManager::Instance()->OverlapAttackManager;
    int id = executor->Id(), count = manager ? manager->GetOverlapCount(id) : 0;
    // With Param1 10, Param2 5 and Param3 40, counts of 0 to 4 give 0, 10, 15, 20 and 25, and from
    // 5 on 40; the level multiplies that.
    int up = count < 1 ? 0 : count > 4 ? _data->Param3 : _data->Param1 + (count - 1) * _data->Param2;
    // Added even at 0, because its callbacks are what reports this missile's hits to the manager.
    auto& bonus = Add(Condition::OverlapAttack, id, Property::DamageUp, up * Level());
    if (!manager) return;
    // Set for success and failure alike, so a hit is reported whether the bonus applied or not.
    bonus.OnAfterSucceed =
        bonus.OnAfterFailed = [manager, id, time = ConvertIntToTime(_data->SkillValue)](
                                  GoCharacterBase& target) { manager->Attack(id, target, time); };
  }
};

}  // namespace

Shared<MissileSkillBase> MakeConditionSkill(E_MissileSkillType type) {
  using enum E_MissileSkillType;
  // Must agree with the switch in AddBonuses: a type missing here is never made, and one without a
  // case there makes a skill that adds nothing.
  constexpr Type types[] = {TargetHpUnderDamageUp,
                            TargetHpUnderCriticalUp,
                            TargetHpOverDamageUp,
                            TargetHpOverCriticalUp,
                            NormalAttackDamageUp,
                            ChargeAttackDamageUp,
                            TagSkillDamageUp,
                            ChargeAttackCriticalUp,
                            CCDamageUp,
                            DistanceOverDamageUp,
                            DistanceUnderDamageUp,
                            DotDamageUp,
                            ChampionDamageUp,
                            BossDamageUp,
                            MonsterTypeCriticalUp,
                            MonsterTypeCriticalDamageUp,
                            DamageUpByProb,
                            OverlapAttack};
  return std::ranges::count(types, type) > 0 ? std::make_shared<MissileSkillConditionUp>() : nullptr;
}

}  // namespace Korvane
