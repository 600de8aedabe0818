// The small kinds, clones, missiles, and what stands around an enemy.
#include "battle/characters/enemy_special_skills.h"

#include "battle/characters/go_character_hero.h"
#include "battle/gimmicks/go_auto_rotation.h"
#include "battle/gimmicks/go_chain_character.h"
#include "battle/gimmicks/go_collision_time_effect.h"
#include "battle/gimmicks/warning_attack_guide_manager.h"
#include "battle/missiles/missile_shooter.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_prefab_cache.h"
#include "battle/room/battle_time.h"
#include "battle/rules/character_hp_link_manager.h"
#include "battle/rules/damage_parameter.h"
#include "battle/stage/enemy_manager.h"
#include "data/run/data_stage_map.h"
#include "engine/core/random.h"
#include "engine/core/text.h"

namespace Korvane {

namespace {

// The timers counted by hand in this file add up the enemy team's own time, not that of the
// engine.
float EnemyDelta() { return BattleTime::GetDeltaTime(E_Team::Enemy); }

}  // namespace

// ── Small ones ──

void EnemySpecialSkillHpLink::Apply(GoCharacterEnemy& enemy) {
  std::string key = Master().TargetId;
  // An empty key isn't refused: such enemies are linked under one common key, so they share hit
  // points with each other.
  if (key.empty()) {
    LogError("HP link key invalid(TargetId)");
    key = "TempKey";
  }
  auto& links = *BattleManager::Instance()->HpLinkManager;
  // Linked first, because the info published next is asked for by this key and should count him
  // too.
  links.AddLink(key, enemy);
  enemy.Status()->OnUpdateHp.Publish(links.GetHpInfo(key));  // his bars began with his own
}

// The flag hangs on no subscription. It stays up until ForceDeactivate takes it down, which finds
// the enemy through _enemy.
void EnemySpecialSkillCCIgnore::Apply(GoCharacterEnemy& enemy) {
  _enemy = enemy;
  enemy.IgnoreCC = true;
}

void EnemySpecialSkillCCIgnore::ForceDeactivate() {
  if (_enemy) _enemy->IgnoreCC = false;
}

void EnemySpecialSkillTagSkillLock::Apply(GoCharacterEnemy& enemy) {
  auto players = BattleManager::Instance()->PlayerManager;
  // ForceActivate runs this again. While a lock is held, a second one would be taken, so a filled
  // _disposable means there is nothing to do.
  if (!players || _disposable.Count() > 0) return;
  _enemy = enemy;
  players->TagSkillLock();
  // The unlock comes with ForceDeactivate or with the end of the enemy's life. It captures the
  // manager and not `this`, so it needs nothing of the handler.
  Tie(Subscription::FromAction([players] { players->TagSkillUnlock(); }));
}

E_FieldDropType EnemySpecialSkillCollectFieldDrop::GetFieldDropType() const {
  auto type = TryParseEnum<E_FieldDropType>(Master().TargetId);
  // A TargetId that names no drop type throws instead of falling back to a default, so the caller
  // must reckon with it.
  if (!type) throw FormatError("no drop type " + Master().TargetId);
  return *type;
}

// ── Clones ──

void EnemySpecialSkillDestroyClone::Apply(GoCharacterEnemy& enemy) {
  _enemy = enemy;
  // The last animation is replaced by one that is already over, so no dying body stands among the
  // clones.
  enemy.SetCustomDieAnimation([] { return Task<>::FromResult(); });
  WhenDying([this] {
    auto& map = BattleManager::Instance()->DataMap;
    // Dying in a room that is already complete leaves no clones. Without a map there is nothing to
    // ask, and they come.
    if (!map || !map->CurrentRoom->IsComplete) ActiveSkillAsync().Forget();
  });
}

void EnemySpecialSkillDestroyClone::ForceActivate(GoCharacterEnemy& enemy, bool disableTrigger) {
  _enemy = enemy;
  // Takes away the subscription to its dying, so that its death doesn't bring a second set.
  if (disableTrigger) _disposable.Clear();
  ActiveSkillAsync().Forget();
}

// The enemy may be dead and its body gone before the last clone stands.
Task<> EnemySpecialSkillDestroyClone::ActiveSkillAsync() {
  PlayActiveEffect(_enemy->GetPosition(E_CharacterPosition::Center));
  // Place, direction and level are copied before the first co_await. After it _enemy may be empty,
  // and the loop uses these copies alone.
  auto position = _enemy->Position();
  auto forward = _enemy->Host().Forward();
  int level = _enemy->DataEnemy()->Level;
  auto battle = BattleManager::Instance();
  int count = Master().Param1;
  std::vector<LifePtr<GoCharacterEnemy>> clones;
  for (int i = 0; i < count; ++i) {
    auto data = MakeClone(level);
    // An unknown kind ends the loop, but the clones made so far stay and still begin to act below.
    if (!data) break;
    // Four clones stand at 0, 90, 180 and 270 degrees from its forward direction. The angle goes
    // by i, so one that can't be made leaves its place empty.
    float angle = 360.0f / static_cast<float>(count) * static_cast<float>(i);
    auto place = position + FromAngles({0, angle, 0}) * forward * 0.5f;
    auto clone = co_await battle->EnemyManager->CreateEnemy(data, place);
    if (!clone) continue;
    if (Master().Param6 > 0) clone->ColliderTimer(ConvertIntToTime(Master().Param6));
    clones.push_back(clone);
  }
  // They begin together once the last is made, so the first doesn't fight while others are still
  // being created. One may have gone in the meantime, hence the check.
  for (auto& clone : clones)
    if (clone) clone->StartAI();
}

Shared<DataCharacterEnemy> EnemySpecialSkillDestroyClone::MakeClone(int level) const {
  auto kinds = Split(Master().TargetId, ',');
  // One draw serves both lists: the same index picks the kind here and its reinforcement below.
  size_t kind = PickKind(kinds.size());
  auto row = kinds.empty() ? nullptr : EnemyMaster::Get(kinds[kind]);
  if (!row) {
    LogError("Enemy not found : {}", Master().TargetId);
    return nullptr;
  }
  auto data = std::make_shared<DataCharacterEnemy>(row, level);
  data->SetEventMonster();
  data->IsClonedMonster = true;
  // A list that is too short, or an empty entry at this index, leaves the clone as its kind is.
  auto reinforcements = Split(Master().TargetId2, ',');
  if (kind < reinforcements.size() && !reinforcements[kind].empty())
    data->Reinforce(DataEnemyReinforce(reinforcements[kind], 0).Pick());
  return data;
}

size_t EnemySpecialSkillDestroyClone::PickKind(size_t kinds) const {
  std::array weights{Master().Param2, Master().Param3, Master().Param4, Master().Param5};
  // There are four weights, so of a longer list just the first four kinds can be drawn.
  kinds = std::min(kinds, weights.size());
  int total = 0;
  for (size_t i = 0; i < kinds; ++i) total += weights[i];
  // A single kind needs no draw, and without any weight the first one is taken.
  if (kinds <= 1 || total <= 0) return 0;
  // With weights 30 and 70, a draw of 29 falls to -1 at the first step and gives kind 0. A draw of
  // 30 falls to 0, then to -70, and gives kind 1.
  int draw = Random::Range(0, total);
  for (size_t i = 0; i < kinds; ++i)
    if ((draw -= weights[i]) < 0) return i;
  return 0;
}

void EnemySpecialSkillTimeClone::Apply(GoCharacterEnemy& enemy) {
  _enemy = enemy;
  Tie(EveryFrame().Subscribe([this] { Update(); }));
  // Its death ends the count. A clone that is already being created isn't stopped by this.
  Tie(enemy.OnDie.Subscribe([this] { _disposable.Clear(); }));
}

void EnemySpecialSkillTimeClone::ForceActivate(GoCharacterEnemy& enemy, bool disableTrigger) {
  _enemy = enemy;
  if (disableTrigger) _disposable.Clear();
  ActiveSkillAsync().Forget();
}

void EnemySpecialSkillTimeClone::Update() {
  // While one of these holds, the count stands still but isn't lost.
  if (!BattleManager::Instance()->IsGameStarted || _enemy->IsInDieProcess() || _enemy->IsCantControlState() ||
      !_enemy->IsActive())
    return;
  _curTime += EnemyDelta();
  if (_curTime <= Master().TimeValue) return;
  // What went over is dropped: with TimeValue 5 and a count of 5.02 the next one starts at 0, not
  // at 0.02.
  _curTime = 0;
  ActiveSkillAsync().Forget();
}

Task<> EnemySpecialSkillTimeClone::ActiveSkillAsync() {
  auto row = EnemyMaster::Get(Master().TargetId);
  if (!row) {
    LogError("Enemy not found : {}", Master().TargetId);
    co_return;
  }
  // Counted before the clone exists, so one that fails counts too, as do those the tree forces.
  // With Param1 3 the third call ends the timer and still makes its own clone.
  if (++_curCloneCount >= Master().Param1) _disposable.Clear();
  PlayActiveEffect(_enemy->GetPosition(E_CharacterPosition::Center));
  auto data = std::make_shared<DataCharacterEnemy>(row, _enemy->DataEnemy()->Level);
  data->SetEventMonster();
  data->IsClonedMonster = true;
  auto place = _enemy->Position() + _enemy->Host().Right() * 0.5f;
  // Put on the ground, at whatever height the enemy itself is.
  place.y = 0;
  auto clone = co_await BattleManager::Instance()->EnemyManager->CreateEnemy(data, place);
  if (!clone) co_return;
  clone->ColliderTimer(1);
  // It starts to act when the second in which it can't be touched is over. The wait hangs on the
  // clone's life, not on that of its maker.
  co_await clone->Life().Delay(1);
  clone->StartAI();
}

// ── Missiles ──

void EnemySpecialSkillMissile::Arm(GoCharacterEnemy& enemy) {
  _enemy = enemy;
  if (_missileShooter) return;
  _missileShooter = enemy.CreateMissileShooter();
  _missileScript = std::make_shared<DataMissileScript>(Master().TargetId);
}

// Reads _enemy unchecked, so it must be called while the enemy is there. The result no longer
// needs it.
EnemySpecialSkillMissile::Origin EnemySpecialSkillMissile::GetOrigin() const {
  return {.Position = _enemy->Position(),
          .Center = _enemy->GetPosition(E_CharacterPosition::Center),
          .Forward = _enemy->Host().Forward(),
          .Damage = _enemy->GetDamageParam()};
}

void EnemySpecialSkillMissile::Shoot(const Origin& origin, bool isForward) const {
  auto battle = BattleManager::Instance();
  auto* hero = battle && battle->PlayerManager ? battle->PlayerManager->ControlHero() : nullptr;
  // Without a controlled hero even a shot straight ahead is dropped, because he is handed over as
  // its target.
  if (!hero) return;
  // The height is taken out below so that the shot flies level: a hero at (3, 0, 4) and a centre
  // at (0, 1, 0) give the direction (3, 0, 4).
  auto way = hero->Position() - origin.Center;
  _missileShooter
      ->ShootAsync({.ShootPos = origin.Position + BattleManager::DefaultShootPosUp,
                    .Direction = isForward ? origin.Forward : glm::vec3(way.x, 0, way.z),
                    .MissileScript = _missileScript,
                    .DamageParameter = origin.Damage,
                    .TargetPos = origin.Center,
                    .Target = &hero->Host(),
                    .ShootBone = nullptr,
                    .ShootPoint = nullptr})
      .Forget();
}

void EnemySpecialSkillCounterAttack::Apply(GoCharacterEnemy& enemy) {
  // ForceActivate comes here again. Without this, each hit would be answered by two subscriptions,
  // with two draws.
  _disposable.Clear();
  Arm(enemy);
  _restTime = 0;
  Tie(enemy.OnDamage.Subscribe([this] {
    // With Param1 300 a draw of 300 shoots and one of 301 doesn't. A draw that fails starts no
    // rest, so the next hit may draw again.
    if (_restTime > 0 || Random::Range(0, 1001) > Master().Param1) return;
    Shoot(GetOrigin());
    _restTime = Master().TimeValue;
  }));
  Tie(EveryStep().Subscribe([this] {
    if (_restTime > 0) _restTime -= EnemyDelta();
  }));
  // Ends it before the last animation, so that a dying enemy no longer shoots back.
  WhenDying([this] { _disposable.Clear(); });
}

void EnemySpecialSkillDestroyMissile::Apply(GoCharacterEnemy& enemy) {
  Arm(enemy);
  WhenDying([this] { ActiveSkillAsync().Forget(); });
}

void EnemySpecialSkillDestroyMissile::ForceActivate(GoCharacterEnemy& enemy, bool disableTrigger) {
  Arm(enemy);
  if (disableTrigger) _disposable.Clear();
  ActiveSkillAsync().Forget();
}

Task<> EnemySpecialSkillDestroyMissile::ActiveSkillAsync() {
  auto origin = GetOrigin();
  // Waits on the life of the battle. On the enemy's own life the shot would be lost when its body
  // goes before the time is up.
  co_await BattleManager::Instance().Life().Delay(Master().TimeValue);
  // If it is still there, it shoots from where it stands now, otherwise from where it stood before
  // the wait.
  Shoot(_enemy ? GetOrigin() : origin);
}

void EnemySpecialSkillDestroyExplosion::Apply(GoCharacterEnemy& enemy) {
  Arm(enemy);
  // The enemy keeps this closure, and `self` keeps the handler alive for as long as it does.
  enemy.SetCustomDieAnimation([self = shared_from_this(), this] { return DieAnimation(); });
}

void EnemySpecialSkillDestroyExplosion::ForceActivate(GoCharacterEnemy& enemy, bool disableTrigger) {
  Arm(enemy);
  // Its trigger is the last animation and no subscription, so this is what has to be removed.
  if (disableTrigger) enemy.RemoveCustomDieAnimation();
  DieAnimation().Forget();
}

Task<> EnemySpecialSkillDestroyExplosion::DieAnimation() {
  constexpr int blinks = 15;
  _enemy->Animation()->Freeze(true);
  auto battle = BattleManager::Instance();
  Ptr<WarningAttackGuideBase> ground;
  // Without an effect name or a guide there is no warning, but the countdown runs all the same. If
  // there is one, the count begins after it has been spawned.
  if (!Master().ActiveEffect.empty() && battle->WaringGuide)
    ground = co_await battle->WaringGuide->SpawnGround(Master().ActiveEffect, _enemy->Position(),
                                                       ConvertIntToRate(Master().Param1), Master().TimeValue);
  // Scoped, so that the warning is also hidden if this coroutine is ended before its countdown is
  // through.
  ScopedSubscription warning = Subscription::FromAction([ground] {
    if (ground) ground->Hide();
  });
  // The 15 steps share TimeValue: at 3 seconds each takes 0.2. Even steps are lit, so the first
  // and the last are.
  for (int i = 0; i < blinks; ++i) {
    _enemy->SetRimLight(i % 2 == 0);
    co_await _enemy.Life().Delay(Master().TimeValue / blinks);
  }
  warning.Dispose();
  Shoot(GetOrigin());
  _enemy->Animation()->Freeze(false);
}

void EnemySpecialSkillRepeatMissile::Apply(GoCharacterEnemy& enemy) {
  Arm(enemy);
  _missileShooter->SetParentCharacter(&enemy);
  Tie(EveryStep().Subscribe([this] { Update(); }));
  WhenDying([this] { _disposable.Clear(); });
}

void EnemySpecialSkillRepeatMissile::ForceActivate(GoCharacterEnemy& enemy, bool disableTrigger) {
  Arm(enemy);
  // Stops the repeating shots; the one forced now is still fired.
  if (disableTrigger) _disposable.Clear();
  Shoot(GetOrigin(), true);
}

void EnemySpecialSkillRepeatMissile::Update() {
  auto battle = BattleManager::Instance();
  // In a jump, while hidden or before the game starts, neither the first shot nor the count goes
  // on.
  if (!battle || !battle->IsGameStarted || _enemy->IsJump() || !_enemy->IsActive()) return;
  // The flag is set at the first pass, whether Param1 asks for a shot or not. With Param1 1 and
  // TimeValue 2, shots come at about 0, 2 and 4 seconds.
  if (!std::exchange(_hasBegun, true) && Master().Param1 > 0) Shoot(GetOrigin(), true);
  _curTime += EnemyDelta();
  if (_curTime < Master().TimeValue) return;
  _curTime = 0;
  Shoot(GetOrigin(), true);
}

// ── Around it ──

void EnemySpecialSkillChainCharacter::Apply(GoCharacterEnemy& enemy) {
  _enemy = enemy;
  ApplyAsync().Forget();
}

Task<> EnemySpecialSkillChainCharacter::ApplyAsync() {
  auto battle = BattleManager::Instance();
  auto original = co_await battle->PrefabCache->GetOrLoadAsync("Prefabs/GoChainCharacter");
  // It may have died while the prefab was loading.
  if (!original || !_enemy) co_return;
  if (!_enemy->IsStartAI) {
    co_await _enemy.Life().Until([this] { return _enemy->IsStartAI; });
    co_await _enemy.Life().Delay(1);
  }
  // Asked after the waits, since another enemy's chain may have taken it meanwhile.
  if (_enemy->IsChained()) co_return;
  Ptr<GoCharacterEnemy> partner;
  float least = std::numeric_limits<float>::max();
  for (auto& other : battle->EnemyManager->FieldEnemies()) {
    if (!other || other == _enemy.Get() || other->IsChained() || other->IsDie()) continue;
    float distance = glm::distance(other->Position(), _enemy->Position());
    // At equal distance the earlier one stays: of 4, 2 and 2 the second is taken.
    if (distance >= least) continue;
    least = distance;
    partner = other;
  }
  // There is no second try: if no free enemy is on the field now, it stays without a chain.
  if (!partner) co_return;
  auto damage = std::make_shared<DamageParameter>(E_DamageType::Unknown, _enemy->Status()->Atk(),
                                                  &_enemy->Host(), ConvertIntToRate(Master().Param1));
  if (auto* chain = Instantiate(*original).Get<GoChainCharacter>())
    chain->Initialize(*_enemy, *partner, damage, 0, Master().TimeValue);
}

void EnemySpecialSkillRotationAround::Apply(GoCharacterEnemy& enemy) {
  _enemy = enemy;
  CreateAsync().Forget();
}

Task<> EnemySpecialSkillRotationAround::CreateAsync() {
  auto cache = BattleManager::Instance()->PrefabCache;
  auto original = co_await cache->GetOrLoadAsync("Effect/" + Master().TargetId);
  if (!original || !_enemy) co_return;
  // The ring isn't made as a child of the enemy, so it wouldn't go with the body. The subscription
  // below destroys it.
  auto& ring = Object::Create("Rotation " + _enemy->Host().Name());
  std::vector<Ptr<Object>> objects;
  for (int i = 0; i < Master().Param2; ++i) {
    auto& object = Instantiate(*original, &ring);
    if (!Master().TargetId2.empty()) AddTouchEffect(object);
    objects.emplace_back(object);
  }
  ring.Add<GoAutoRotation>().Initialize(
      &_enemy->Host(), objects, {.RotationSpeed = 100, .RadiusMin = 3, .RadiusMax = 5, .RadiusSpeed = 2});
  Tie(Subscription::FromAction([ring = Ptr(ring)] {
    if (ring) ring->Destroy();
  }));
  // The ring goes when dying begins and not after the last animation.
  WhenDying([this] { _disposable.Clear(); });
}

void EnemySpecialSkillRotationAround::AddTouchEffect(Object& object) const {
  auto row = TimeEffectMaster::GetOrDefault(Master().TargetId2);
  if (!row) {
    LogError("Time effect master not found : {}", Master().TargetId2);
    return;
  }
  auto effect = std::make_shared<DataTimeEffect>(row, 1);
  // The attack is read once, when the ring is made. With Param1 300 and an attack of 55 this is
  // 16.5, rounded up to 17.
  effect->CustomValueByExternal =
      MathfExt::RoundUpToInt(ConvertIntToRate(Master().Param1) * static_cast<float>(_enemy->Status()->Atk()));
  object.GetOrAdd<GoCollisionTimeEffect>().Initialize(
      effect, [](engine::Tag tag) { return BattleUtil::IsTargetTag(E_Team::Enemy, tag); });
}

void EnemySpecialSkillGenerateShield::Apply(GoCharacterEnemy& enemy) {
  _enemy = enemy;
  // Raises nothing; it just sees to it that the shield falls at its death.
  Tie(enemy.OnDie.AsStream().First().Subscribe([this] { ForceDeactivate(); }));
}

void EnemySpecialSkillGenerateShield::ForceActivate(GoCharacterEnemy& enemy, bool) {
  _enemy = enemy;
  _isRaised = true;
  enemy.CreateShieldAsync(_shieldHp, static_cast<float>(Master().Param2), static_cast<float>(Master().Param3))
      .Forget();
  // A shield raised again gets its full time: renewed after 3 of 5 seconds, it falls at 8.
  _lifetime.Dispose();
  // Without a time it stands until ForceDeactivate is called or the enemy dies.
  if (Master().TimeValue <= 0) return;
  _lifetime = Timer(Master().TimeValue).Subscribe([this] { ForceDeactivate(); });
  Tie(_lifetime);
}

void EnemySpecialSkillGenerateShield::ForceDeactivate() {
  _lifetime.Dispose();
  // The timer, the tree and its death can each lead here; the flag lets the shield be removed once
  // for each raising.
  if (std::exchange(_isRaised, false) && _enemy) _enemy->RemoveShield();
}

void EnemySpecialSkillDisappearByTime::Apply(GoCharacterEnemy& enemy) {
  _enemy = enemy;
  _curTime = 0;
  Tie(EveryFrame().Subscribe([this] { Update(); }));
  Tie(enemy.OnDie.AsStream().First().Subscribe([this] { _disposable.Clear(); }));
}

void EnemySpecialSkillDisappearByTime::ForceActivate(GoCharacterEnemy& enemy, bool) {
  _enemy = enemy;
  // Must come before Apply, which would otherwise add a second Update and make the time run twice
  // as fast.
  ForceDeactivate();
  Apply(enemy);
}

void EnemySpecialSkillDisappearByTime::ForceDeactivate() {
  _disposable.Clear();
  // If it is hidden just now, it is faded in again, so that it isn't left faint and out of reach.
  if (std::exchange(_isDisappearMode, false) && _enemy) Show(false);
}

void EnemySpecialSkillDisappearByTime::Update() {
  if (!BattleManager::Instance()->IsGameStarted || !_enemy->IsActive() || _enemy->IsInDieProcess()) return;
  _curTime += EnemyDelta();
  // The length is that of the phase it is in: with Param2 3000 and Param1 1000 it is seen for 3
  // seconds, then gone for 1.
  if (_curTime <= ConvertIntToTime(_isDisappearMode ? Master().Param1 : Master().Param2)) return;
  _curTime = 0;
  _isDisappearMode = !_isDisappearMode;
  Show(_isDisappearMode);
}

void EnemySpecialSkillDisappearByTime::Show(bool isDisappear) {
  // Two fades at once would set the alpha against each other.
  _fade.Kill();
  _fade = Tween::Value(*_enemy, isDisappear ? 1.0f : 0.2f, isDisappear ? 0.2f : 1.0f, 0.2f,
                       [enemy = _enemy](float alpha) {
                         if (enemy) enemy->SetAlpha(alpha);
                       });
  // Collision and bar change when the fade is through, so it can still be hit while it fades out
  // and not yet while it fades in.
  _fade.OnComplete([enemy = _enemy, isDisappear] {
    // Dying has already switched off the collision and the bar; a fade that ends late must not
    // bring them back.
    if (!enemy || enemy->IsInDieProcess()) return;
    if (isDisappear) {
      enemy->CollisionDeactivate();
      enemy->HideHpBar(true);
    } else {
      enemy->CollisionActivate();
      enemy->ShowHpBar();
    }
  });
}

}  // namespace Korvane
