// How an enemy takes damage, with its shield, and how it dies.
#include "battle/characters/character_components.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/hud/battle_ui.h"
#include "battle/hud/shield_gauge_bar.h"
#include "battle/room/battle_camera.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_time.h"
#include "battle/room/behaviour_tree_owner.h"
#include "battle/rules/collision_event_handler.h"
#include "battle/rules/damage_parameter.h"
#include "battle/rules/directions.h"
#include "battle/rules/field_indicator.h"
#include "battle/time_effects/time_effect_manager.h"
#include "common/sound/sound_extension.h"
#include "core/analytics/analytics.h"
#include "core/effects/look_at_target_for_character.h"
#include "core/sound/sound_manager.h"
#include "engine/core/random.h"
#include "master/config_masters.h"

namespace Korvane {

namespace {

constexpr E_CharacterPosition center = E_CharacterPosition::Center;

// Joins the names with commas and leaves none at the end: no types give an empty text, two give
// "A,B".
std::string TextOf(const std::vector<E_DamageType>& damageTypes) {
  std::string text;
  for (auto type : damageTypes) text += (text.empty() ? "" : ",") + std::string(EnumName(type));
  return text;
}

}  // namespace

// ── Damage ──

void GoCharacterEnemy::OnDamageProcess(ICollisionAttacker& attacker, int damage, bool isCritical, bool) {
  auto param = attacker.DamageParam();
  // A refused hit leaves no trace, since the AI flag, the counter and the camera shake all come
  // after this check.
  if (IsInvincibility() || IsDie() || !param) return;
  // Raised before the tutorial and shield checks, so the AI learns of a hit even when no hit
  // points are lost. Each such hit also restarts the timer.
  IsDamagedForAI = true;
  _curTimeForDamagedFlag = 0;
  auto battle = BattleManager::Instance();
  if (isCritical && battle && battle->Camera) battle->Camera->Shake(0.1f, 0.5f);
  // Leaves before the shield and the counter are touched. In the charge lesson a plain hit
  // therefore costs the enemy nothing, though a critical one has already shaken the camera.
  if (IsProtectedByTutorial(param->DamageTypes)) return;

  // The split has to come before the log, which asks the shield for its state after this hit.
  auto [hpDamage, absorbed] = TakeByShield(*param, damage);
  ++_damageCount;
  // The test for at least 1 absorbed point keeps a hit on an already broken shield from being
  // logged as the one that broke it.
  if (absorbed >= 1 && ShieldHp->IsBroken())
    LogHit("Battle_EnemyShieldBreak", *param, absorbed);
  else if (ShieldHp->IsActive())
    LogHit("Battle_EnemyShieldHit", *param, absorbed);
  Start(CoroutineDamageEffect(0.2f)).Forget();
  // A hit the shield swallowed whole has counted and shown its effect, but it neither pushes nor
  // stops the enemy and leaves LastDamageTypes as it was.
  if (hpDamage < 1) return;

  ShakeByDamage();
  PushBack(attacker, *param);
  // Stored before the hit points fall, so that whatever the status sets off already finds the
  // types of this hit.
  LastDamageTypes = param->DamageTypes;
  _characterStatus->Damaged(hpDamage);
  if (!IsDie()) {
    if (StopsBy(*param, isCritical)) StopByDamage();
    return;
  }
  LogHit("Battle_EnemyDie", *param, absorbed);
}

bool GoCharacterEnemy::IsProtectedByTutorial(std::span<const E_DamageType> damageTypes) const {
  auto battle = BattleManager::Instance();
  // One ChargeAttack among the types is enough to let a hit through during the lesson. Without a
  // battle nothing is protected.
  return battle && battle->IsChargeLesson() &&
         std::ranges::find(damageTypes, E_DamageType::ChargeAttack) == damageTypes.end();
}

bool GoCharacterEnemy::CanBeKilledAtOnce() const {
  // An empty list holds no ChargeAttack, so IsProtectedByTutorial({}) is true for the whole charge
  // lesson and rules out an instant kill, whatever the attack.
  return !IsBoss() && !Status()->HandsDamageOver() && !IgnoreHitDamage && !IsInvincibility() &&
         !IsProtectedByTutorial({});
}

// Plain attacks hardly touch a shield, and nothing gets past one that stands.
GoCharacterEnemy::ShieldSplit GoCharacterEnemy::TakeByShield(const DamageParameter& damage, int amount) {
  if (!damage.IsHeroSpecialAttack()) {
    // Without an active shield a plain hit passes whole and unscaled; the rate below matters only
    // while one stands.
    if (!ShieldHp->IsActive()) return {amount, 0};
    float rate = ConvertIntToRate(GlobalConfigMaster::GetInt("ShieldNormalAttackRate", 150));
    // Truncation can bring a weak hit down to nothing: at a rate of 0.25 a hit of 10 costs the
    // shield 2, a hit of 3 costs it 0.
    amount = MathfExt::TruncateToInt(rate * static_cast<float>(amount));
  }
  // Damaged hands back what the shield did not take. If 100 goes in and 30 comes back, 30 goes on
  // to the hit points and 70 counts as absorbed. For plain hits both are scaled points.
  int left = ShieldHp->Damaged(amount);
  return {left, amount - left};
}

void GoCharacterEnemy::DamageByManual(std::shared_ptr<DamageParameter> damageParameter) {
  // A single damage-over-time type among several makes the whole packet count as such, and then
  // IgnoreDotDamage decides instead of IgnoreHitDamage. The parameter must not be null.
  bool isDot = std::ranges::any_of(damageParameter->DamageTypes, &IsDotDamage);
  if (isDot ? !IgnoreDotDamage : !IgnoreHitDamage) DamageByOwnPart(std::move(damageParameter));
}

void GoCharacterEnemy::DamageByOwnPart(std::shared_ptr<DamageParameter> damageParameter) {
  // Callers that come here directly pass over both ignore flags, which are checked in
  // DamageByManual.
  if (IsInvincibility()) return;
  auto result = damageParameter->ResultDamage(*this);
  int hpDamage = TakeByShield(*damageParameter, result.Damage).HpDamage;
  ++_damageCount;
  if (hpDamage > 0)
    ForceDamage(hpDamage, damageParameter->DamageTypes, result.IsCritical, damageParameter->ElementType);
}

void GoCharacterEnemy::LogHit(const char* eventName, const DamageParameter& damage, int absorbed) const {
  // Damage without an executor, or from one that is not a hero, is not logged.
  auto* hero = damage.Executor ? damage.Executor->Get<GoCharacterHero>() : nullptr;
  if (!hero) return;
  Analytics::FirebaseEventLogger.LogCustomCharacterEvent(eventName, hero->DataHero->Master->id,
                                                         {{.IntParamName = "Damage",
                                                           .IntParam = absorbed,
                                                           .FloatParamName = {},
                                                           .StringParamName = "AttackType",
                                                           .StringParam = TextOf(damage.DamageTypes)}});
}

void GoCharacterEnemy::ShowDamage(const DamageInfo& damage) {
  bool isSpecial = std::ranges::any_of(damage.DamageTypes, [](auto type) {
    return type == E_DamageType::ChargeAttack || type == E_DamageType::TagSkill;
  });
  // Mirrors the rules for taking damage: a standing shield hides the numbers of plain hits, while
  // charge attacks and tag skills still show theirs.
  if (IsInvincibility() || (ShieldHp->IsActive() && !isSpecial) || IsProtectedByTutorial(damage.DamageTypes))
    return;
  auto place = Position();
  // An empty list has no index to draw, so the text then appears at the enemy's own position.
  if (!_damageTextPositions.empty())
    place += _damageTextPositions[static_cast<size_t>(
        Random::Range(0, static_cast<int>(_damageTextPositions.size())))];
  auto type = damage.IsCritical ? E_DamageTextType::Critical : E_DamageTextType::Damage;
  if (auto* text = ShowText(type, place, std::to_string(damage.Damage)))
    text->SetElement(damage.ElementType, damage.IsCritical);
}

// ── Shaken, pushed, stopped ──

void GoCharacterEnemy::ShakeByDamage() {
  auto& master = *_cachedDataEnemy->Master;
  // Enemies with a damage animation time are left out, as StopByDamage answers a hit with a clip
  // for them.
  if (master.IgnoreShakeByDamage == 0 && master.DamageAnimationTime == 0) ShakeModel(0.15f, 0.5f);
}

void GoCharacterEnemy::ShakeModel(float duration, float strength, int vibrato) {
  // The old shake is ended and the model put back to rest before the new one starts. Otherwise
  // quick hits would begin from a shifted place and the model could drift.
  _shakeTweener.Kill();
  auto way = UnitOf({Random::Range(-1.0f, 1.0f), 0, Random::Range(-1.0f, 1.0f)});
  CharacterModeling->SetLocalPosition(_characterModelingLocalPosition);
  // Dividing by the scale keeps the visible swing the same for all sizes: strength 0.5 on a model
  // of scale 2 becomes a local offset of 0.25.
  _shakeTweener = Tween::Shake(*CharacterModeling, duration, way * strength / CharacterModeling->Scale().x,
                               {.vibrato = vibrato});
  _shakeTweener.OnComplete([this] { CharacterModeling->SetLocalPosition(_characterModelingLocalPosition); });
}

void GoCharacterEnemy::PushBack(const ICollisionAttacker& attacker, const DamageParameter& damage) {
  if (attacker.KnockBackPower() < 1 || IsSuperArmor) return;
  // The push normally leads away from the attacking object, such as a missile; with this flag it
  // leads away from whoever fired it.
  bool fromShooter = damage.Executor && damage.ApplyShooterAsKnockbackOrigin;
  auto origin = fromShooter ? damage.Executor->Position() : attacker.AttackerObject().Position();
  // Resistance takes its share off the distance: 2 units against a resistance of 0.25 leave 1.5.
  // At 1 or more nothing is left and the push is skipped.
  float power = ConvertIntToDistance(attacker.KnockBackPower()) *
                (1 - ConvertIntToRate(_cachedDataEnemy->KnockbackResist));
  if (power > 0) KnockBackAsync(UnitOf(Position() - origin), power, attacker.KnockBackTime()).Forget();
}

bool GoCharacterEnemy::StopsBy(const DamageParameter& damage, bool isCritical) const {
  if (IsFreeze() || damage.IsAreaOfEffect || !IsStopByDamage()) return false;
  // Any hit that gets this far stops a default-sized enemy, a large one needs a critical hit, and
  // other sizes are not stopped.
  return IsMonsterType(E_MonsterType::DefaultSize) || (isCritical && IsMonsterType(E_MonsterType::LargeSize));
}

void GoCharacterEnemy::StopByDamage() {
  auto& master = *_cachedDataEnemy->Master;
  if (master.DamageAnimationTime <= 0 || _damageAnimationCooldownTime > 0) return;
  // Uses the reduction gathered by earlier stops; this stop adds its own further down. With the
  // fallback values, an animation time of 1 gives stops of 1, 0.8, 0.6, 0.4, 0.2 and then 0.2
  // again, so repeated hits cannot hold an enemy forever.
  _stopDamageTargetTime = master.DamageAnimationTime * (1 - _reduceStopByDamageRate);
  _isDamageStopped = true;
  _curTimeForStopByDamage = 0;
  if (auto clip = _characterAnimation->GetAnimationByDefaultName("DefaultDamage")) {
    // A clip longer than the stop is sped up to fit: length 1 in a stop of 0.5 plays at speed 2. A
    // shorter one keeps its normal speed.
    float speed = clip->Length > _stopDamageTargetTime ? clip->Length / _stopDamageTargetTime : 1;
    ForEachAnimation([speed](CharacterAnimation& animation) { animation.Damage(speed); });
  }
  // Stays paused until UpdateDamageStop finds the time over and calls ContinueTree.
  if (_treeOwner) _treeOwner->PauseBehaviour();
  _reduceStopByDamageRate =
      std::clamp(_reduceStopByDamageRate + GlobalConfigMaster::GetFloat("ReduceDamageStopRate", 0.2f), 0.0f,
                 GlobalConfigMaster::GetFloat("MaxReduceDamageStopRate", 0.8f));
  // Every new stop restarts the wait after which the reduction is forgotten.
  _curTimeReduceStopByDamageForReset = 0;
  _damageAnimationCooldownTime = master.DamageAnimationCooldown;
}

void GoCharacterEnemy::UpdateDamageStop(float delta) {
  // The sum sits behind the flag, so time is only added while the enemy is stopped.
  if (_isDamageStopped && (_curTimeForStopByDamage += delta) > _stopDamageTargetTime) {
    _isDamageStopped = false;
    ContinueTree();
  }
  if (_damageAnimationCooldownTime > 0) _damageAnimationCooldownTime -= delta;
  if (_reduceStopByDamageRate == 0) return;
  _curTimeReduceStopByDamageForReset += delta;
  if (_curTimeReduceStopByDamageForReset > GlobalConfigMaster::GetFloat("ReduceDamageStopResetTime", 2))
    _reduceStopByDamageRate = 0;
}

// ── Shield ──

void GoCharacterEnemy::ForEachShieldGauge(const std::function<void(ShieldGaugeBar&)>& action) {
  for (auto* bar : {_gaugeBar.Get(), _gaugeBossBar.Get()})
    if (auto* gauge = bar ? bar->ShieldGaugeBar() : nullptr) action(*gauge);
}

// With no shield points given, the present shield is left as it is and only its gauges and effect
// are brought into line. The effect is loaded once and reused by later shields.
Task<> GoCharacterEnemy::CreateShieldAsync(int shieldHp, float regenSpeed, float regenWaitTime) {
  if (shieldHp > 0) {
    ShieldHp->Initialize(shieldHp, regenSpeed, regenWaitTime);
    ShieldHp->Start();
  }
  bool isActive = ShieldHp->IsActive();
  ForEachShieldGauge([isActive](auto& gauge) { gauge.Host().SetActive(isActive); });
  if (!isActive) {
    if (_shieldEffect) _shieldEffect->SetActive(false);
    co_return;
  }
  // Has to come before the wait for the effect, or hits taken during loading would not reach the
  // gauges.
  WatchShield();
  if (!_shieldEffect) {
    auto& root = ShieldRoot ? ShieldRoot : CharacterRoot;
    auto effect = co_await BattleUtil::CreateEffectAsync("Common/Mon/vfx_mon_common_shield_01",
                                                         GetPosition(center), 0, root);
    // The effect stays with the pooled body, whoever has that by now.
    if (!effect) co_return;
    _shieldEffect = effect;
    // Without a shield root the effect hangs on the character root, and is raised by 0.75 to sit
    // on the body instead of at its origin.
    effect->SetLocalPosition(ShieldRoot ? glm::vec3(0) : glm::vec3(0, 0.75f, 0));
    effect->SetLocalRotation({1, 0, 0, 0});
    effect->SetLocalScale(1);
  }
  // Asked anew, since the shield may have broken while the effect was loading.
  _shieldEffect->SetActive(ShieldHp->IsActive());
}

void GoCharacterEnemy::WatchShield() {
  // Drops the handlers of an earlier shield; without this, each new shield would add another set
  // and one break would stun twice.
  _disposeShield.Clear();
  auto tie = [this](const Subscription& subscription) { subscription.AddTo(Life()).AddTo(_disposeShield); };
  tie(ShieldHp->OnUpdateHp.Subscribe([this](float rate) {
    if (IsDie() || IsInDieProcess()) return;  // some fall with hit points left
    ForEachShieldGauge([rate](auto& gauge) {
      if (rate > 0) gauge.Host().SetActive(true);
      gauge.UpdateGauge(rate);
    });
    if (rate > 0 && _shieldEffect) _shieldEffect->SetActive(true);  // it may have been broken
    // A whole shield says so in every frame; that is no reason to show the bars.
    if (rate < 1) ShowHpBar();
  }));
  tie(ShieldHp->OnBreakShield.Subscribe([this] { BreakShield().Forget(); }));
}

Task<> GoCharacterEnemy::BreakShield() {
  SoundExtension::Play(E_Se::Mon_ShieldBreak);
  // The burst and the stun wait for the gauge to run down, which RemoveShieldResources limits to
  // half a second.
  co_await RemoveShieldResources();
  BattleUtil::CreateEffectAsync("Common/Mon/vfx_mon_shield_01_broken", GetPosition(center), 2).Forget();
  std::string key = GlobalConfigMaster::GetString("StunForMonsterShieldBreak", "Stun1s");
  if (auto master = TimeEffectMaster::GetOrDefault(key))
    ApplyTimeEffect(std::make_shared<DataTimeEffect>(master, 1));
  else
    LogError("Shield break stun time effect not found : {}", key);
}

void GoCharacterEnemy::RemoveShield() {
  // Must come first: RemoveShieldResources leaves the gauges and the effect alone if it finds the
  // shield still active.
  ShieldHp->ForceRemove();
  RemoveShieldResources().Forget();
}

Task<> GoCharacterEnemy::RemoveShieldResources() {
  std::vector<Task<>> gauges;
  ForEachShieldGauge([&gauges](auto& gauge) {
    // Hidden gauges are left out, so nothing waits for a bar that nobody sees.
    if (gauge.Host().ActiveInTree()) gauges.push_back(gauge.UpdateGaugeAsync(0));
  });
  // Bosses share a gauge, which never comes to rest while another's shield is whole.
  co_await Life().Wait(WhenAny(WhenAll(gauges), Life().Delay(0.5, Clock::Unscaled)));
  // A new shield may have come meanwhile.
  if (ShieldHp->IsActive()) co_return;
  if (_shieldEffect) _shieldEffect->SetActive(false);
  ForEachShieldGauge([](auto& gauge) { gauge.Host().SetActive(false); });
}

// ── The end ──

void GoCharacterEnemy::Clear() {
  GoCharacterBase::Clear();
  // The body is used again, and its next owner must not die with this one's animation.
  _customDieAnimationFunc = nullptr;
}

void GoCharacterEnemy::ShowDieEffect() {
  BattleUtil::CreateEffectAsync("Common/Mon/vfx_mon_common_die_01", GetPosition(center), 2).Forget();
}

// An animator that still has the default clip has none of its own.
bool GoCharacterEnemy::IsDeadAnimationAvailable() const {
  return _characterAnimation->Animator() && !_characterAnimation->GetAnimation("DefaultDead");
}

Task<> GoCharacterEnemy::DieAnimationAsync(bool showEffect) {
  SetAngle(0);
  CharacterRoot->SetActive(true);  // fire may have killed it in hiding
  // A custom animation replaces all that follows, including the common sound, and is not told
  // about showEffect.
  if (auto custom = _customDieAnimationFunc) return custom();
  SoundExtension::Play(E_Se::Die_Monster);
  return IsBoss() ? BossDieAnimation(showEffect) : PlainDieAnimation(showEffect);
}

Task<> GoCharacterEnemy::BossDieAnimation(bool showEffect) {
  _characterAnimation->Freeze(true);
  ShakeModel(2, 0.35f);
  if (showEffect)
    BattleUtil::CreateEffectAsync("Common/Mon/vfx_mon_common_die_02", GetPosition(center), 2).Forget();
  SoundManager::Instance().PlaySe("SE_Boss_Dead_Explotion");
  // The shake was given twice this time, so the model still trembles when its death clip begins.
  co_await Life().Delay(1);
  _characterAnimation->Freeze(false);
  _characterAnimation->SetAnimationSpeed(1);
  if (IsDeadAnimationAvailable()) co_await _characterAnimation->DieAsync();
}

Task<> GoCharacterEnemy::PlainDieAnimation(bool showEffect) {
  if (_isEventControlLock) {  // it has died in a phase
    _characterAnimation->Freeze(false);
    _characterAnimation->SetAnimationSpeed(1);
  }
  if (IsDeadAnimationAvailable()) {
    auto played = _characterAnimation->DieAsync();
    // Counting in battle time means a time stop does not use up the limit of 5. The limit keeps a
    // clip that never reports its end from holding up the death.
    float waited = 0;  // by the clock of its animation, which may stand still
    co_await Life().Until(
        [&] { return played.Done() || (waited += BattleTime::GetDeltaTime(E_Team::Neutral)) > 5; });
    if (!played.Done())
      LogError("{} die animation bug => {}", Host().Name(), _characterAnimation->Animator()->speed);
  }
  if (showEffect) ShowDieEffect();
}

void GoCharacterEnemy::EnemyDieProcess(bool clearTimeEffects) {
  if (_customLookAtHeadTransform) _customLookAtHeadTransform->Off();
  if (clearTimeEffects) _timeEffectManager->Clear();
  _velocity = {};
  CollisionDeactivate();
  DisableTargetMark();
  if (_indicator) _indicator->RemoveIndicator();
  if (_treeOwner) _treeOwner->StopBehaviour();
  _ignoreTargeting = true;  // some fall with hit points left
}

Task<> GoCharacterEnemy::ForceDestroyAsync(bool showAnimation, bool showEffect) {
  // An enemy that is dying already ends by itself.
  if (IsInDieProcess()) co_return;
  // Time effects are kept here, whereas ForceDisappearAsync clears them.
  EnemyDieProcess(false);
  if (showAnimation) {
    co_await DieProcessAsync(showEffect);
  } else {
    // Without the animation this branch marks the death and announces it itself; OnDie follows for
    // both branches once their waiting is over.
    _isInDieProcess = true;
    OnDieBefore.Publish(this);
    if (showEffect) ShowDieEffect();
    co_await Life().Wait(HideHpBarByDie());
  }
  OnDie.Publish(this);
}

// The registry takes its body back at once.
Task<> GoCharacterEnemy::ForceDisappearAsync() {
  // Set before anything else, so that a ForceDestroyAsync arriving later finds the enemy already
  // dying and leaves. OnDie is not published from here.
  _ignoreTargeting = _isInDieProcess = true;
  BattleUtil::CreateEffectAsync("Common/vfx_dust_summon_01", GetPosition(E_CharacterPosition::Bottom), 2)
      .Forget();
  EnemyDieProcess(true);
  _specialSkillHandlers.clear();
  return HideHpBarByDie();
}

}  // namespace Korvane
