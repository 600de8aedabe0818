// How a character is hurt, pushed and healed.
#include "battle/characters/go_character_hero.h"
#include "battle/hud/battle_ui.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/damage_parameter.h"
#include "battle/time_effects/time_effect_manager.h"
#include "data/skills/data_damage_reduce.h"
#include "engine/core/random.h"
#include "engine/physics/rigid_body.h"
#include "engine/templates/object_pool.h"
#include "master/config_masters.h"

namespace Korvane {

namespace {

// Rates simply add up: active entries of 0.25 and 0.5 give 0.75, and an empty list gives 0. The
// sum isn't capped here.
float Reduction(const std::vector<Shared<DataDamageReduce>>& entries,
                std::span<const E_DamageType> damageTypes, bool isMoving) {
  float sum = 0;
  for (auto& entry : entries)
    if (entry->IsActive(damageTypes, isMoving)) sum += entry->ReduceRate;
  return sum;
}

// Takes out the first match only, so an entry that was added twice must be removed twice. One that
// isn't in the list is passed over.
void EraseOne(std::vector<Shared<DataDamageReduce>>& entries, const Shared<DataDamageReduce>& entry) {
  if (auto found = std::ranges::find(entries, entry); found != entries.end()) entries.erase(found);
}

// What an evasion takes from the chance to be hit, in ‰.
int EvasionOf(const char* constant, const char* most, int evasion) {
  // The cap comes before the scaling. With a most of 600 and a constant of 1, an evasion of 750
  // takes 600 ‰; a constant above 1 can still bring the result over the cap.
  int capped = std::clamp(evasion, 0, GlobalConfigMaster::GetInt(most, 600));
  return MathfExt::RoundUpToInt(GlobalConfigMaster::GetFloat(constant, 1) * static_cast<float>(capped));
}

// A shield makes invincible too, but it wears, unless something else protects as well. Who dies in the air can
// be reached until he lands, and a hero dies only once.
bool IsUntouchable(const GoCharacterBase& character) {
  auto* hero = dynamic_cast<const GoCharacterHero*>(&character);
  if (hero && hero->IsDie()) return true;
  auto* effects = character.TimeEffect();
  // Without a shield the plain answer is enough. With one it would be true because of the shield
  // itself, so the other protections are asked one by one below.
  if (!effects || !effects->IsShielded) return character.IsInvincibility();
  return (hero && hero->IsSystemInvisibilityOn()) ||
         std::ranges::any_of(effects->CurrentEffects(), [](auto& effect) {
           return effect->Data->EffectType == E_TimeEffect::Invincibility;
         });
}

}  // namespace

GoDamageText* GoCharacterBase::ShowText(E_DamageTextType type, glm::vec3 position, const std::string& text) {
  auto battle = BattleManager::Instance();
  if (!battle || !battle->UI || !battle->UI->DamageTextManager) return nullptr;
  return &battle->UI->DamageTextManager->Spawn(type, position, text);
}

// ── Collisions ──

void GoCharacterBase::OnCollisionDamageEvent(ICollisionAttacker& attacker) {
  // The checks that only ask come first and those that write come last, so a hit that is ignored,
  // evaded or interrupted leaves no trace in the hit log or the damage timers.
  if (_isGimmick) return;
  auto damage = attacker.DamageParam();
  if (!damage) return;
  if (std::ranges::any_of(damage->DamageTypes,
                          [this](auto type) { return _ignoreDamageType.contains(type); }))
    return;
  // Evasion is drawn before invincibility is looked at, so even an invincible character may show a
  // miss.
  if (attacker.IsCheckEvasion() && Evades(*damage)) {
    ShowText(E_DamageTextType::Evasion, HeadTransformForUI()->Position(), "Miss!");
    return;
  }
  if (IgnoreHitDamage || IsUntouchable(*this)) return;
  // They are asked in ascending order of their hash, and the first that returns true ends it. A
  // callback must not remove its own entry while it is being asked, since the loop still stands on
  // it.
  for (auto& [key, interrupts] : _interruptCollisionDamage)
    if (interrupts && interrupts(attacker)) return;
  auto result = damage->ResultDamage(*this);
  // The order matters: damage below 1 is dropped before it is logged, and a repeated hit is
  // dropped before it can stamp the timers.
  if (result.Damage < 1 || IsRepeatedHit(attacker) || !StampTimes(attacker, *damage)) return;
  EnemyTargetPositionForAI = attacker.AttackerObject().Position();

  // An immune hit isn't dropped but goes on with 0 damage, so its events are still published and
  // OnDamageProcess still runs.
  bool isImmune = IsImmuneBySkill(*damage);
  if (isImmune) {
    ShowText(E_DamageTextType::Immune, HeadTransformForUI()->Position(), "Immune");
    result.Damage = 0;
  }
  auto info = std::make_shared<DamageInfo>(DamageInfo{.Damage = result.Damage,
                                                      .IsCritical = result.IsCritical,
                                                      .IsRelicDamage = damage->IsRelicDamage,
                                                      .ElementType = damage->ElementType,
                                                      .Executor = damage->Executor,
                                                      .DamageTypes = damage->DamageTypes});
  OnCollisionDamage.Publish(&attacker);
  // What a shield takes hurts nobody. What is too much for it comes once more, as forced damage.
  auto told = std::make_shared<DamageInfo>(*info);
  if (_timeEffectManager->IsShielded) told->Damage = 0;
  OnDamage.Publish(told);
  // Someone already dead may be hit again, so Killed is true only if death came during this very
  // call.
  bool wasDead = IsDie();
  OnDamageProcess(attacker, result.Damage, result.IsCritical, isImmune);
  // Unlike what OnDamage was told, this carries the full damage even when a shield took it.
  OnDamageAfter.Publish({info, !wasDead && IsDie()});
}

bool GoCharacterBase::Evades(const DamageParameter& damage) const {
  // The chance to be hit, in ‰. If it starts at 1000 and an evasion takes 200, 800 is left, and a
  // draw of 801 or more is a miss.
  int hit =
      GlobalConfigMaster::GetInt("HitConstDefault", 1000) +
      MathfExt::RoundUpToInt(GlobalConfigMaster::GetFloat("HitConst", 1) * static_cast<float>(Data->Hit()));
  // It lowers the shared chance as well as drawing, so it has to stay the last condition wherever
  // it is used.
  auto misses = [&hit](const char* constant, const char* most, int evasion) {
    hit -= EvasionOf(constant, most, evasion);
    return Random::Range(0, 1001) > hit;
  };
  if (int evasion = _characterStatus->EvasionMissile();
      evasion >= 1 && damage.IsDamageType(E_DamageType::Missile) &&
      misses("EvasionMissileConst", "MaxEvasionMissile", evasion))
    return true;
  // Damage that is both missile and melee gets a second draw, with the first reduction still in
  // force: 1000 less 200 for the missile, then less 100 for melee, leaves 700.
  int evasion = _characterStatus->EvasionMelee();
  bool isMelee =
      damage.IsDamageType(E_DamageType::MeleeMissile) || damage.IsDamageType(E_DamageType::BodyAttack);
  return evasion >= 1 && isMelee && misses("EvasionMeleeConst", "MaxEvasionMelee", evasion);
}

// One hit may reach several colliders.
bool GoCharacterBase::IsRepeatedHit(const ICollisionAttacker& attacker) {
  auto& object = attacker.AttackerObject();
  auto* pooled = object.Get<PooledObject>();
  // A pooled object keeps its id when it is used again, so its use number tells a new shot from
  // the old one. Objects without a pool count as use 0.
  LoggedHit hit{pooled ? pooled->Use() : 0, Time::Now()};
  auto [last, isNew] = _hitLog.try_emplace(object.Id(), hit);
  // A refused hit doesn't renew the time. Of hits at 0, 0.06 and 0.12 the second is refused, and
  // the third counts because it is measured from the first.
  if (!isNew && last->second.Use == hit.Use && hit.Time - last->second.Time < 0.1) return true;
  last->second = hit;
  return false;
}

// Only asks and stamps nothing, so it may be called at will. An attacker without damage is never
// ready.
bool GoCharacterBase::IsDamageTimeCheckerReady(const ICollisionAttacker& attacker) const {
  auto damage = attacker.DamageParam();
  return damage && _damageTimeChecker.IsReady(damage->DamageTypes) &&
         _damageTimeChecker.IsReady(attacker.KeyForDamageTimeCheck());
}

bool GoCharacterBase::StampTimes(const ICollisionAttacker& attacker, const DamageParameter& damage) {
  auto& key = attacker.KeyForDamageTimeCheck();
  if (!_damageTimeChecker.IsReady(damage.DamageTypes)) {
    LogTrace("DamageTime not ready");
    return false;
  }
  if (!_damageTimeChecker.IsReady(key)) {
    LogTrace("DamageTime not ready {}", key);
    return false;
  }
  // Both are stamped only after both were ready; otherwise a hit refused for its key would still
  // make its damage types wait.
  _damageTimeChecker.Stamp(damage.DamageTypes);
  _damageTimeChecker.Stamp(key);
  return true;
}

void GoCharacterBase::OnDamageProcess(ICollisionAttacker& attacker, int damage, bool, bool) {
  // A hit on a shield ends here: no hit points are lost, nothing is counted and no light flashes.
  if (IsInvincibility()) return;
  // Dying may take the attacker's damage with it.
  auto param = attacker.DamageParam();
  _characterStatus->Damaged(damage);
  if (param) LastDamageTypes = param->DamageTypes;
  ++_damageCount;
  Start(CoroutineDamageEffect(0.2f)).Forget();
}

Routine GoCharacterBase::CoroutineDamageEffect(float duration) {
  SetRimLight(true);
  co_await Delay(duration);
  SetRimLight(false);
}

// ── Without a collision ──

void GoCharacterBase::DamageByManual(std::shared_ptr<DamageParameter> damageParameter) {
  if (IsInvincibility()) return;
  // One type of damage over time among several is enough to call off the whole damage.
  if (IgnoreDotDamage && std::ranges::any_of(damageParameter->DamageTypes, &IsDotDamage)) return;
  auto result = damageParameter->ResultDamage(*this);
  // Evasion, the hit log and the damage timers play no part on this way, and the element is always
  // given as neutral.
  ForceDamage(result.Damage, damageParameter->DamageTypes, result.IsCritical, E_ElementType::Neutral);
}

void GoCharacterBase::ForceDamage(int damage, std::vector<E_DamageType> damageTypes, bool isCritical,
                                  E_ElementType elementType) {
  // Nothing is checked, and neither OnDamageAfter nor the damage count is touched. The event gets
  // its own copy of the types, since the original is moved away below.
  OnDamage.Publish(std::make_shared<DamageInfo>(DamageInfo{.Damage = damage,
                                                           .IsCritical = isCritical,
                                                           .ElementType = elementType,
                                                           .Executor = nullptr,
                                                           .DamageTypes = damageTypes}));
  _characterStatus->Damaged(damage);
  LastDamageTypes = std::move(damageTypes);
  Start(CoroutineDamageEffect(0.2f)).Forget();
}

bool GoCharacterBase::IsDotDamage(E_DamageType damageType) {
  // Rests on the order of the enum: a new type of damage over time has to stand between these two
  // to be recognised.
  return damageType >= E_DamageType::DotDamage_Poison && damageType <= E_DamageType::DotDamage_Lightning;
}

// ── Protection ──

void GoCharacterBase::RemoveDamageReduce(const Shared<DataDamageReduce>& entry) {
  EraseOne(_damageReduces, entry);
}
float GoCharacterBase::GetDamageReduce(std::span<const E_DamageType> damageTypes) const {
  return Reduction(_damageReduces, damageTypes, IsMoving());
}
void GoCharacterBase::RemoveStageBonusDamageReduce(const Shared<DataDamageReduce>& entry) {
  EraseOne(_stageBonusDamageReduces, entry);
}
float GoCharacterBase::GetStageBonusDamageReduce(std::span<const E_DamageType> damageTypes) const {
  return Reduction(_stageBonusDamageReduces, damageTypes, IsMoving());
}

void GoCharacterBase::AddInterruptDamage(int hash, std::function<bool(ICollisionAttacker&)> func) {
  // A hash that is already in use gets the new function in place of the old one.
  _interruptCollisionDamage[hash] = std::move(func);
}

void GoCharacterBase::SetIgnoreDamageType(E_DamageType damageType, bool ignoreDamage) {
  // Requests aren't counted: a type that was set twice is free again after one call with false.
  if (ignoreDamage)
    _ignoreDamageType.insert(damageType);
  else
    _ignoreDamageType.erase(damageType);
}

// ── Pushed back ──

Task<> GoCharacterBase::KnockBackAsync(glm::vec3 direction, float power, float time) {
  // A push that is refused here ends at once, without OnKnockBack.
  if (IsKnockBackLock || power <= 0) co_return;
  // A new push replaces the one under way, so two never run together.
  if (_knockback.Running()) _knockback.Stop();
  _knockback = Start(KnockBackCoroutine(direction, power, time == 0 ? 0.1f : time));
  co_await _knockback.GetTask();
  OnKnockBack.Publish(this);
}

Routine GoCharacterBase::KnockBackCoroutine(glm::vec3 direction, float power, float time) {
  co_await NextStep();
  // Its own speed is cleared before the push and again after it, so that no earlier movement is
  // carried on.
  _velocity = {};
  // The direction's length counts too: a unit direction with a power of 2 adds a speed of 30.
  if (auto* body = Rigidbody()) body->AddVelocity(direction * (power * 15));
  co_await Delay(time);
  _velocity = {};
}

// ── Healed ──

void GoCharacterBase::Heal(int heal, bool isApplyAddHeal) {
  // The added rate comes on top of 1 and the result is rounded up: 10 with a rate of 0.25 gives
  // 12.5, so 13.
  float rate = isApplyAddHeal ? 1 + _characterStatus->AddHealRate() : 1;
  int amount = MathfExt::RoundUpToInt(static_cast<float>(heal) * rate);
  _characterStatus->Heal(amount);
  ShowHeal(amount);
}

int GoCharacterBase::HealByRate(float rate, bool isApplyAddHeal, float externalAddHealRate) {
  // Without isApplyAddHeal the external rate is left out as well, not just its own.
  float extra = !isApplyAddHeal           ? 0
                : externalAddHealRate > 0 ? externalAddHealRate
                                          : _characterStatus->AddHealRate();
  // With 1000 hit points at most, a rate of 0.25 and an extra of 0.5 this heals 375. That number
  // is shown and returned, however much its hit points really rise.
  int amount = MathfExt::RoundUpToInt(static_cast<float>(_characterStatus->MaxHp()) * rate * (extra + 1));
  _characterStatus->Heal(amount);
  ShowHeal(amount);
  return amount;
}

void GoCharacterBase::ShowHeal(int amount) {
  ShowText(E_DamageTextType::Heal, HeadTransformForUI()->Position(), std::to_string(amount));
}

}  // namespace Korvane
