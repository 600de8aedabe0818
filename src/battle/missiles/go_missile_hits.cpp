// What a missile does when it touches something, and how it ends.

#include "battle/characters/character_animation.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/missiles/go_missile_base.h"
#include "battle/missiles/missile_manager.h"
#include "battle/missiles/missile_shooter.h"
#include "battle/missiles/missile_skill_base.h"
#include "battle/room/battle_camera.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/battle_util.h"
#include "battle/rules/collision_event_handler.h"
#include "common/pools/simple_pool.h"
#include "core/sound/sound_manager.h"
#include "core/sound/sound_names.h"
#include "engine/anim/animator.h"
#include "engine/core/random.h"
#include "engine/draw/line_renderer.h"
#include "engine/draw/particle_system.h"
#include "framework/presentation/animation/animation_clip_player.h"

namespace Korvane {

namespace {

// In per cent.
bool Happens(int chance) { return Random::Range(0, 100) < chance; }

// Some have a box that takes the shots in place of their body.
GoCharacterBase* CharacterOf(const engine::Collider& collider) {
  auto& object = collider.Host();
  // A box without a parent has no body to point to, so it is looked at like any other object.
  bool isBox = object.Parent() && object.Name() == "HitBoxForMissile";
  return (isBox ? *object.Parent() : object).Get<GoCharacterBase>();
}

bool LetsIn(const engine::Collider& body, const engine::Collider* missile) {
  // A body without a handler takes every missile; otherwise its handler can refuse this one's
  // collider.
  auto* handler = body.Host().Get<CollisionEventHandler>();
  return !handler || !handler->IsIgnoreEvent(missile);
}

Task<> PauseByHit(LifePtr<GoCharacterBase> character, float seconds) {
  if (!character || !character->Animation()) co_return;
  character->Animation()->PauseAnimation();
  // An enemy that is told to wait still does so after it.
  bool waits = character->IsAiPaused && dynamic_cast<GoCharacterEnemy*>(character.Get());
  // The question whether it waits has to be put before this pause, so that the answer tells of an
  // earlier wait.
  character->PauseLogic();
  co_await Delay(seconds);
  // The character may have gone during the delay, hence the second test.
  if (!character) co_return;
  character->Animation()->ResumeAnimation();
  if (!waits) character->ResumeLogic();
}

Task<> StopByHit(std::shared_ptr<DamageParameter> damage, LifePtr<GoCharacterBase> character, float seconds) {
  // The caller waits for the attacker's pause alone. Without an attacker the struck character is
  // stopped at once, and its own pause runs on unattended.
  auto* executor = damage->Executor.Get();
  if (auto* attacker = executor ? executor->Get<GoCharacterBase>() : nullptr)
    co_await PauseByHit(attacker, seconds);
  PauseByHit(character, seconds).Forget();
}

}  // namespace

// ── Touching ──

void GoMissileBase::ObstacleCollisionProcess(engine::Collider& collider) {
  auto tag = collider.Host().Tag();
  bool isObstacle = tag == Tag::Obstacle || tag == Tag::MissileTower;
  // Obstacles and towers share one ignore switch, walls have their own. Whatever returns here
  // leaves _obstacleCollisionCount as it was, so CheckDestroy won't hold it against the missile.
  if (!(isObstacle && !IgnoreObstacles()) && !(tag == Tag::Wall && !IgnoreWalls())) return;
  PlaySe(Master().HitObstacleSE, Master().HitObstacleSEDelay);
  EffectAsync(Master().ObstacleCollisionEffect, Ptr(collider), 1).Forget();
  ++_obstacleCollisionCount;
  OnCollisionObstacleEvent.Publish(collider);
}

void GoMissileBase::CommonCollisionProcess(engine::Collider& collider, bool isObstacleCollision) {
  CommonCollisionProcessAsync(collider, isObstacleCollision).Forget();
}

Task<> GoMissileBase::CommonCollisionProcessAsync(Ptr<engine::Collider> collider, bool isObstacleCollision) {
  // Taken before the first wait, so that it belongs to this shot and not to a later one of the
  // same object.
  auto life = Life();
  auto battle = BattleManager::Instance();
  auto tag = collider->Host().Tag();
  if (tag == Tag::Player && battle && battle->IsInTagTransition) co_return;

  // With forward-only boxes in use, an ordinary contact doesn't count as an obstacle here, even if
  // its tag is one.
  bool hasBoxAhead = Master().ObstacleForwardOnly != 0 && _manager->ForwardOnlyBoxPool;
  if (!isObstacleCollision && !hasBoxAhead) ObstacleCollisionProcess(*collider);
  if (tag == Tag::Missile) RemoveMissiles(*collider);

  // Kept from before the increment, so that CheckDestroy can tell whether the count has changed
  // since this contact began.
  int attackCount = _attackCount;
  // The obstacle event and the removal of missiles may have ended the other object, so the
  // collider is tested again.
  Ptr character = collider ? CharacterOf(*collider) : nullptr;
  if (character && !LetsIn(*collider, _collisionEventHandler->GetCollider())) co_return;
  if (IsTargetTag(tag)) {
    ShowHit(collider, character.Get());
    ++_attackCount;
    OnAttackEvent.Publish({collider, character});
    if (character && IsScripted()) _shooter->OnHitCharacter.Publish({character, *this});
    // After the weapon's effects this may be another missile already.
    float hitStop = Master().HitStopTime;
    auto damage = _damageParameter;
    // False drops the rest of this contact: no hit stop, no team events and no CheckDestroy, so
    // this hit doesn't end the missile.
    if (!co_await WeaponEffectsAsync(character)) co_return;
    if (hitStop > 0) co_await StopByHit(damage, character, hitStop);
  }
  // If the shot ended during a wait, the object may already serve another one, which must not be
  // charged with this contact.
  if (life.IsOver()) co_return;
  if (character && BattleUtil::IsTeamTag(MyTeam, tag)) {
    OnTeamContactEvent.Publish({collider, character});
    if (IsScripted()) _shooter->OnEnterCharacter.Publish({character, *this});
  }
  CheckDestroy(attackCount);
}

void GoMissileBase::RemoveMissiles(const engine::Collider& collider) {
  auto* other = collider.Host().Get<GoMissileBase>();
  // Missiles of the own team pass each other.
  if (!other || other->MyTeam == MyTeam) return;
  if (Master().IsRemoveMissile == 1) RemoveMissile(*other, true);
  // Apart from the table's switch, a hero's close sword stroke can remove the missile by chance.
  // Param1 is the percentage: with 30, rolls below 30 succeed. This way isn't immediate.
  auto* hero = ShootingHero();
  if (hero && hero->DataHero->DataEquipWeapon && _data->WeaponType == E_WeaponType::Sword &&
      _data->RangeType == DataMissile::E_RangeType::Close &&
      Happens(hero->DataHero->DataEquipWeapon->WeaponMaster->Param1))
    RemoveMissile(*other, false);
}

void GoMissileBase::RemoveMissile(GoMissileBase& other, bool immediate) {
  other.ForceDestroy(immediate);
  OnRemoveMissileEvent.Publish({*this, other});
  if (IsScripted()) _shooter->OnRemoveMissileEvent.Publish({*this, other});
}

void GoMissileBase::ShowHit(const Ptr<engine::Collider>& collider, GoCharacterBase* character) {
  if (!character) return;
  // An invincible character looks and sounds like an obstacle when hit, and the camera doesn't
  // shake.
  if (character->IsInvincibility()) {
    EffectAsync(Master().ObstacleCollisionEffect, collider, 1).Forget();
    PlaySe(Master().HitObstacleSE, Master().HitObstacleSEDelay);
    return;
  }
  // Until the character's damage timer is ready for this missile, repeated contacts show and play
  // nothing.
  if (!character->IsDamageTimeCheckerReady(*this)) return;
  auto* enemy = dynamic_cast<GoCharacterEnemy*>(character);
  bool hitsShield =
      enemy && enemy->ShieldHp && enemy->ShieldHp->IsActive() && enemy->IsShieldEffectAvailable();
  // The answer is kept in hitsShield because the reset comes before the effect is chosen, and
  // asking again afterwards could give another result.
  if (hitsShield) enemy->ResetShieldEffectTime();
  auto battle = BattleManager::Instance();
  if (Master().HitCameraShakeTime > 0 && battle && battle->Camera)
    battle->Camera->Shake(Master().HitCameraShakeTime, Master().HitCameraShakePower);
  if (hitsShield) {
    PlaySe(std::string(EnumName(E_Se::Mon_Damaged_Shield)), 0);
    EffectAsync("Common/Mon/vfx_mon_shield_01_hit", collider, 1).Forget();
  } else {
    EffectAsync(Master().HitEffect, collider, 1).Forget();
    PlaySe(Master().HitDamageSE, Master().HitDamageSEDelay);
  }
}

const GoCharacterHero* GoMissileBase::ShootingHero() {
  // Null when the shooter's character isn't a hero; the weapon effects are then left out.
  return dynamic_cast<const GoCharacterHero*>(MissileShooter()->GetParentCharter());
}

Task<bool> GoMissileBase::WeaponEffectsAsync(LifePtr<GoCharacterBase> character) {
  auto* hero = ShootingHero();
  auto weapon = hero ? hero->DataHero->DataEquipWeapon : nullptr;
  if (!weapon) co_return true;
  if (weapon->WeaponType == E_WeaponType::Sword) {
    if (BattleManager::Instance()->IsChargeLesson()) co_return false;  // there a stroke goes on
    if (!character || !Happens(weapon->WeaponMaster->Param2)) co_return true;
    // Fetched before the delay, since the missile may be over or shot anew once it has passed.
    auto damage = DamageParam();
    co_await Delay(0.005);
    if (character) character->DamageByManual(damage);
  } else if (weapon->WeaponType == E_WeaponType::Gun &&
             _data->AttackType == DataMissile::E_AttackType::Normal) {
    auto* enemy = dynamic_cast<GoCharacterEnemy*>(character.Get());
    // Only an enemy that allows it can be killed by the shot, with Param1 as the chance in per
    // cent. In the other cases the contact goes on as usual.
    if (!enemy || !enemy->CanBeKilledAtOnce() || !Happens(weapon->WeaponMaster->Param1)) co_return true;
    LogTrace("---------- 헤드샷");
    // The largest int is dealt as damage, an amount that no health kept in an int can exceed.
    enemy->Status()->Damaged(std::numeric_limits<int>::max());
  }
  co_return true;
}

void GoMissileBase::CheckDestroy(int attackCountBefore) {
  if (!IsCheckDestroyCondition()) return;
  // The limits say how many may be passed: with _maxPenetrateCount 2, two hits go on and the third
  // ends the missile. Obstacles are asked first, so they decide the destroy type when both limits
  // are exceeded. A missile that goes on may shoot its penetration child, but only after a new hit
  // and up to PenetrateMissileScriptCount: with 1, the second hit brings none.
  if (_obstacleCollisionCount > _maxObstacleCount)
    DestroyProcess(E_MissileDestroyType::Obstacle, false);
  else if (_attackCount > _maxPenetrateCount)
    DestroyProcess(E_MissileDestroyType::Enemy, false);
  else if (_attackCount > 0 && _attackCount != attackCountBefore &&
           !Master().PenetrateMissileScript.empty() && _attackCount <= Master().PenetrateMissileScriptCount)
    CreateChildMissile(Master().PenetrateMissileScript);
}

// ── Ending ──

void GoMissileBase::DestroyProcess(E_MissileDestroyType destroyType, bool immediate) {
  // Several contacts can ask for the end of the same shot. The flag lets the first one through, so
  // effects, child and events come once.
  if (!Alive() || _flagDestroyed) return;
  auto battle = BattleManager::Instance();
  if (_trailEffect && *_isSameTrail && battle) {
    // It fades where it is.
    _trailEffect->SetParent(battle->EffectPool->Root());
    if (auto* animator = _trailEffect->Get<Animator>()) animator->SetTrigger("Destroy");
  }
  _trailEffect = nullptr;
  _flagDestroyed = true;
  // An immediate end leaves out both the destroy effect and the child missile. Otherwise they come
  // before EndUse, while the shot's state is still there.
  if (!immediate) {
    if (!_animation) ShowDestroyEffect();
    DestroyMissile(destroyType);
  }
  EndUse();
}

void GoMissileBase::EndUse() {
  // The order matters: listeners hear of the end while effects and skills are still attached, and
  // Clear is done before the manager gets the missile back. Clearing later could strip a new shot.
  HideWarning();
  OnDestroyEvent.Publish(*this);
  StopRoutines();
  Clear();
  // From now on it may be shot again.
  if (_manager) _manager->OnDestroyMissileEvent(*this);
}

void GoMissileBase::ShowDestroyEffect() {
  PlaySe(Master().DestroySE, Master().DestroySEDelay);
  BattleUtil::CreateEffectAsync(Master().DestroyEffect, GetHitBoxPosition(), 2).Forget();
}

void GoMissileBase::DestroyMissile(E_MissileDestroyType destroyType) {
  if (!Master().DestroyMissileScript.empty() && IsDestroyTypeMatched(destroyType))
    CreateChildMissile(Master().DestroyMissileScript);
}

bool GoMissileBase::IsDestroyTypeMatched(E_MissileDestroyType destroyType) const {
  // All asks whether at least one of the three switches is on, not whether they all are. A value
  // outside the enum throws instead of passing as no match.
  auto& row = Master();
  switch (destroyType) {
    case E_MissileDestroyType::Enemy:
      return row.DestroyMissileEnemy == 1;
    case E_MissileDestroyType::Obstacle:
      return row.DestroyMissileObstacle == 1;
    case E_MissileDestroyType::LifeTimeEnd:
      return row.DestroyMissileLifeTime == 1;
    case E_MissileDestroyType::All:
      return row.DestroyMissileEnemy == 1 || row.DestroyMissileObstacle == 1 ||
             row.DestroyMissileLifeTime == 1;
    case E_MissileDestroyType::None:
      return false;
  }
  throw std::out_of_range("destroyType");
}

void GoMissileBase::Clear() {
  // Routines that still wait on this life find it over when they wake, and stop.
  _lives.End();
  _isFlying = false;
  _collisionEventHandler->StopRoutines();
  _collisionEventHandler->Deactivate();
  // The list is emptied before its effects are given away, so a second Clear can't return the same
  // effect twice. An effect may also be gone already, and without a battle there is no pool to
  // take it.
  for (auto& [name, effect] : std::exchange(_attachEffects, {})) {
    if (!effect) continue;
    if (auto battle = BattleManager::Instance())
      battle->EffectPool->Return(*effect);
    else
      effect->Destroy();
  }
  for (auto& trail : _trailRenderers)
    if (trail) trail->Clear();
  // Emptied first as well, so each skill is released once.
  for (auto& skill : std::exchange(_missileSkills, {})) skill->Release();
}

}  // namespace Korvane
