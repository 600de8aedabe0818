/*
 * Turns an attack into the damage it does to one character. ResultDamage gathers the target's
 * state and the base damage into a Hit, then adds critical, monster, condition, element and boss
 * bonuses, each as a share of that same base. The sum is then scaled by the target's reductions
 * and by up to three kinds of armour. Asking for condition bonuses has effects, since it can draw
 * chances and run callbacks, so each property is asked for at most once a hit.
 */
#include "battle/characters/go_character_base.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/character_status.h"
#include "battle/rules/condition_property_up.h"
#include "battle/rules/damage_parameter.h"
#include "data/characters/data_character_enemy.h"
#include "data/skills/data_monster_damage_bonus.h"
#include "engine/core/random.h"
#include "master/config_masters.h"

namespace Korvane {

namespace {

int RoundedDamage(float value) { return MathfExt::RoundUpToInt(value); }
int DamageShare(float rate, int damage) { return RoundedDamage(rate * static_cast<float>(damage)); }

// What armour leaves of damage: half of it where it equals the constant.
int Reduced(int damage, int armour, const char* constant) {
  int whole = armour + GlobalConfigMaster::GetInt(constant, 1000);
  // An armour of minus the constant would divide by zero; it counts as none.
  float taken = whole == 0 ? 0 : static_cast<float>(armour) / static_cast<float>(whole);
  // With a constant of 1000, armour of 250 takes 250 / 1250 = 0.2 and leaves 80%. Armour of -200
  // takes -0.25, which raises the damage to 125%.
  return DamageShare(std::max(0.0f, 1 - taken), damage);
}

E_ElementType WeakTo(E_ElementType element) {
  switch (element) {
    case E_ElementType::Fire:
      return E_ElementType::Water;
    case E_ElementType::Water:
      return E_ElementType::Lightning;
    case E_ElementType::Lightning:
      return E_ElementType::Fire;
    default:
      return E_ElementType::None;
  }
}

}  // namespace

// One hit that is being computed.
struct DamageParameter::Hit {
  GoCharacterBase& target;
  GoCharacterEnemy* enemy;  // the target, if it is one
  float hpRate;
  float distance;
  int base;

  int Of(int perMille) const { return DamageShare(ConvertIntToRate(perMille), base); }
};

int DamageParameter::GetConditionPropertyUp(const Hit& hit, ConditionPropertyUp::E_Property property) const {
  if (!_conditionPropertyUp) return 0;
  int sum = 0;
  // Callbacks wait until the whole list has been asked, so nothing they change can alter this sum
  // or disturb the loop over the shared list. The pointers held here keep a bonus alive even if a
  // callback takes it off that list.
  std::vector<std::pair<std::shared_ptr<ConditionPropertyUp>, bool>> asked;
  for (auto& bonus : *_conditionPropertyUp) {
    if (bonus->Property != property) continue;
    bool isActive = bonus->IsActive(Executor.Get(), hit.target, hit.hpRate, hit.distance, DamageTypes);
    if (isActive) sum += bonus->GetPropertyUpValue(ElapsedTimeForMissile);
    if (bonus->OnAfterSucceed || bonus->OnAfterFailed) asked.emplace_back(bonus, isActive);
  }
  for (auto& [bonus, isActive] : asked)
    if (isActive) bonus->Succeed(hit.target);
  for (auto& [bonus, isActive] : asked)
    if (!isActive) bonus->Failed(hit.target);
  return sum;
}

float DamageParameter::GetElementModifier(const GoCharacterBase& character) const {
  // None is ruled out first because WeakTo also gives None for a target without a weakness, and
  // the two would match.
  if (ElementType == E_ElementType::None || ElementType != WeakTo(character.GetElementType())) return 0;
  const char* kind = nullptr;
  if (IsDamageType(E_DamageType::Missile))
    kind = "ElementModifierMissile";
  else if (IsDamageType(E_DamageType::MeleeMissile) || IsDamageType(E_DamageType::BodyAttack))
    kind = "ElementModifierMelee";
  else if (IsDamageType(E_DamageType::DotDamage) || IsDamageType(E_DamageType::DotDamage_Fire) ||
           IsDamageType(E_DamageType::DotDamage_Lightning) || IsDamageType(E_DamageType::DotDamage_Poison))
    kind = "ElementModifierDot";
  if (!kind) return 0;
  // An attack without an executor reads the Enemy settings. A player's missile reads
  // PlayerElementModifierMissile; the default of 0.2 and an ElementDamageRate of 0.1 give 0.3.
  bool isPlayers = Executor && Executor->Tag() == Tag::Player;
  return GlobalConfigMaster::GetFloat((isPlayers ? "Player" : "Enemy") + std::string(kind), 0.2f) +
         ElementDamageRate;
}

float DamageParameter::DistanceTo(const GoCharacterBase& character) const {
  auto& players = BattleManager::Instance()->PlayerManager;
  // For an enemy target the distance runs from the hero under control, whoever attacks, and height
  // is left out. Other targets are measured from an enemy executor in all three dimensions. The 0
  // that remains tells the distance conditions that it is unknown.
  if (character.MyTeam() == E_Team::Enemy && players && players->ControlHero()) {
    auto way = players->ControlHero()->Position() - character.Position();
    return glm::length(glm::vec2(way.x, way.z));
  }
  bool isEnemys = Executor && Executor->Tag() == Tag::Enemy;
  return isEnemys ? glm::distance(Executor->Position(), character.Position()) : 0;
}

int DamageParameter::BaseDamage(const GoCharacterBase& character) const {
  // An attack set for the target's team, even one of 0, replaces Attack() and with it the
  // missile's rate.
  int attack = _extensionAttackByTeam[static_cast<size_t>(character.MyTeam())].value_or(Attack());
  int base = RoundedDamage(AttackRate * static_cast<float>(attack) * CharacterAttackRate);
  if (_damageCalculateType == DamageCalculateType::Normal) return base;
  // The base so far is read as ‰ of the target's greatest hit points: 50 against 2000 comes to 100
  // before rounding.
  base = RoundedDamage(static_cast<float>(base) * 0.001f * static_cast<float>(character.Status()->MaxHp()));
  if (_damageCalculateType == DamageCalculateType::NormalWithPercentHp)
    base += RoundedDamage(AttackRate * static_cast<float>(_additionalAttack) * CharacterAttackRate);
  return base;
}

// Needs hit.enemy to be set, so ResultDamage calls it for enemies only.
int DamageParameter::MonsterBonus(const Hit& hit) const {
  int damage = 0;
  if (!hit.enemy->ShieldHp || hit.enemy->ShieldHp->Current() <= 0)
    damage += hit.Of(GetConditionPropertyUp(hit, ConditionPropertyUp::E_Property::DamageUpByNoShield));
  if (!_monsterDamageBonusList) return damage;
  auto& data = *hit.enemy->DataEnemy();
  for (auto& bonus : *_monsterDamageBonusList) {
    if (!bonus || !hit.enemy->IsMonsterType(bonus->MonsterTypes)) continue;
    auto& row = *bonus->Master;
    // A boss takes the boss value even when it is reinforced.
    damage += hit.Of(data.Grade == E_EnemyGrade::Boss ? row.Boss
                     : data.IsReinforce               ? row.Champion
                                                      : row.Normal);
  }
  return damage;
}

DamageParameter::Result DamageParameter::ResultDamage(GoCharacterBase& character) const {
  using Up = ConditionPropertyUp::E_Property;
  auto& status = *character.Status();
  auto* enemy = dynamic_cast<GoCharacterEnemy*>(&character);
  Hit hit{character, enemy, status.GetHpInfo().Rate, DistanceTo(character), BaseDamage(character)};

  int roll = Random::Range(0, 1001);
  // Asked even when _applyCritical is off, so the callbacks of these bonuses run all the same.
  int critical = Critical + GetConditionPropertyUp(hit, Up::Critical);
  bool isCritical = _applyCritical && roll <= critical;

  // Bonuses add up instead of multiplying: a base of 100 with a critical rate of 0.5 and 200‰ of
  // DamageUp makes 170, not 180.
  int damage = hit.base;
  if (isCritical)
    damage += DamageShare(
        CriticalDamageRate + ConvertIntToRate(GetConditionPropertyUp(hit, Up::CriticalDamage)), hit.base);
  if (enemy) damage += MonsterBonus(hit);
  damage += hit.Of(GetConditionPropertyUp(hit, Up::DamageUp));
  damage += hit.Of(GetConditionPropertyUp(hit, Up::ElapsedTimeDamageUp));
  float element = GetElementModifier(character);
  damage += DamageShare(element, hit.base);
  if (enemy && enemy->IsBoss()) damage += DamageShare(BossDamageRate, hit.base);

  float reduce = character.GetDamageReduce(DamageTypes) + character.GetStageBonusDamageReduce(DamageTypes) +
                 status.DamageReduceRate();
  if (auto* hero = dynamic_cast<GoCharacterHero*>(&character))
    if (auto* attacker = Executor ? Executor->Get<GoCharacterEnemy>() : nullptr)
      reduce += hero->GetDamageReduce(*attacker);
  // The reduction is held between 0 and 1 before the increase is added. A reduction of 0.3 and an
  // increase of 0.5 give 1.2, and a reduction of 1.5 still lets an increase of 0.2 through.
  float factor = std::max(0.0f, std::clamp(1 - reduce, 0.0f, 1.0f) + status.DamageIncreaseRate());
  if (std::abs(1 - factor) > 1e-6f) {
    damage = DamageShare(factor, damage);
    LogTrace("DamageFactor Result : {}", factor);
  }

  // Each armour works on what the one before it left: 1000 damage halved here and halved again as
  // a critical hit ends at 250.
  damage = Reduced(damage, status.Def(), "DefConst");
  if (isCritical) damage = Reduced(damage, status.CriticalDamageReduce(), "CriticalDamageReduceConst");
  if (element > 0) damage = Reduced(damage, status.ElementDamageReduce(), "ElementDamageReduceConst");
  return {damage, isCritical};
}

}  // namespace Korvane
