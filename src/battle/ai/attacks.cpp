/*
 * Behaviour tree tasks that make a character attack. Some hand their attack to EndAfter, so that
 * the task ends with it; others run a coroutine or a subscription over several steps and call End
 * themselves. Turning to the target is kept apart from the attack: a timer does it on its own
 * steps for a set time. Since a task can be stopped halfway, OnStopped ends the looks, loops and
 * shots that it may have left going.
 */
#include "battle/ai/nc_character_look_at_timer.h"
#include "battle/ai/tree_node.h"
#include "battle/characters/character_animation.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/missiles/missile_shooter.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_time.h"
#include "battle/rules/team_manager.h"
#include "battle/stage/enemy_manager.h"
#include "engine/templates/object_pool.h"

// Those who attack.
namespace Korvane {

// Ends the look before first, so one timer turns its character to one target at most. With no
// target, or a time of 0 or less, it does nothing more than that.
void NcCharacterLookAtTimer::Start(GoCharacterBase& character, Object* target, float time) {
  Stop();
  if (!target || time <= 0) return;
  _steps = EveryStep().Subscribe(
      [this, character = Ptr(character), target = Ptr(target), time, elapsed = 0.0f](Unit) mutable {
        if ((elapsed += Time::Delta()) > time) Stop();
        if (character && target) character->LookAtUpdate(target->Position());
      });
}

namespace {

// An attack with an animation, whose events shoot a skill.
struct AttackTask : ActionTask {
  FIELDS((std::string, MotionName, "Attack1"), (int, SkillIndex, 1), (float, LookAtTime))

 protected:
  void LookAt(Object* target) { _lookAt.Start(*Character(), target, LookAtTime); }
  Task<> Attack(Ptr<Object> target) {
    // Chosen before the animation starts, so that its events find the right skill.
    Character()->SetAttackSkill(SkillIndex);
    return Character()->AttackAsync(MotionName, std::move(target));
  }
  void OnStopped() override { _lookAt.Stop(); }

 private:
  NcCharacterLookAtTimer _lookAt;
};

// Goes on until the target is dead or another one; a hero strikes once.
struct NcAttackBBTarget final : AttackTask {
  MIXED_RECORD(NcAttackBBTarget)
  FIELDS_AFTER(AttackTask, (BoardObject, target))

 protected:
  void OnStarted() override {
    // The target is fixed for this run. OnTick compares it with the one on the board, so a new
    // choice there ends the task instead of redirecting the attack.
    _curTarget = target.Get<BattleFieldObject>(Board());
    _elapse = 0;
    _hasBegun = false;
    if (!_curTarget || IsDead()) return End();
    AttackAsync().Forget();
  }
  void OnTick() override {
    if (!_curTarget || target.Get(Board()) != &_curTarget->Host() || IsDead()) return End();
    _elapse += BattleTime::GetDeltaTime(E_Team::Player);
    constexpr float longestCharge = 4;  // a charged attack comes before the others, and is not to be cut off
    // For a hero only; an enemy goes on until its target is dead or changed. Until the first
    // attack returns, the limit is longestCharge, then AttackAnimTime from that moment. With an
    // animation of 1.2 seconds, a charge of 3 is not cut off, and the task ends 1.2 seconds after
    // it.
    if (Hero() && _elapse >= (_hasBegun ? Hero()->AttackAnimTime() : longestCharge)) End();
  }
  void OnStopped() override {
    if (Hero()) Hero()->StopAutoAttack();
    AttackTask::OnStopped();
  }

 private:
  bool IsDead() const {
    // A target that is no character has no death to ask for, so it counts as alive for as long as
    // it exists.
    auto* character = dynamic_cast<GoCharacterBase*>(_curTarget.Get());
    return character && character->IsDie();
  }
  Task<> AttackAsync() {
    LookAt(&_curTarget->Host());
    if (Hero())
      co_await ThisRun().Wait(Hero()->AutoAttackAsync());
    else
      co_await ThisRun().Wait(Attack(_curTarget->Host()));
    // The count starts again here, so that the time spent in the first attack is not held against
    // the animation's time.
    _elapse = 0;
    _hasBegun = true;
  }

  Ptr<BattleFieldObject> _curTarget;
  float _elapse = 0;
  bool _hasBegun = false;
};
REGISTER_MIXED_RECORD(NcAttackBBTarget);

// Sends a hero against the enemy closest at the start and keeps to that one. It ends with false if
// there is no living enemy or its agent is no hero, otherwise with the attack, or sooner if the
// enemy is gone or has less than 1 HP.
struct NcHeroAttackClosestTarget final : AttackTask {
  MIXED_RECORD(NcHeroAttackClosestTarget)

 protected:
  void OnStarted() override {
    auto battle = BattleManager::Instance();
    _curTarget = battle ? battle->EnemyManager->GetClosestEnemy(Agent()->Position()) : nullptr;
    if (!_curTarget || _curTarget->IsDie() || !Hero()) return End(false);
    LookAt(&_curTarget->Host());
    EndAfter(Hero()->AutoAttackAsync());
  }
  void OnTick() override {
    if (!_curTarget || _curTarget->CurrentHp() < 1) End();
  }
  void OnStopped() override {
    if (Hero()) Hero()->StopAutoAttack();
    AttackTask::OnStopped();
  }

 private:
  Ptr<GoCharacterEnemy> _curTarget;
};
REGISTER_MIXED_RECORD(NcHeroAttackClosestTarget);

// Holds an animation that repeats.
struct NcAttackLoop : ActionTask {
  MIXED_RECORD(NcAttackLoop)
  FIELDS((int, SkillIndex, 1), (int, LoopAnimatoinIndex, 1), (float, Time, 3.0f), (float, LookAtTime))

 protected:
  // Prepare and Finish are the places for a derived task to add to the loop: before the animation
  // begins, and when Time is up but before the character goes idle.
  virtual void Prepare() { Character()->SetAttackSkill(SkillIndex); }
  virtual void Finish() {}
  void OnStarted() override { LoopAsync().Forget(); }
  void OnStopped() override {
    _lookAt.Stop();
    // The flag is true only while the loop holds the character. Once LoopAsync has cleared it, the
    // character has been sent to idle already and is left alone here.
    if (std::exchange(_isLooping, false)) Character()->Animation()->Idle();
  }

 private:
  Task<> LoopAsync() {
    auto run = ThisRun();
    auto character = Character();
    Ptr<CharacterAnimation> animation = character->Animation();
    _isLooping = true;
    character->Stop();
    animation->Animator()->SetInt("AttackLoopType", LoopAnimatoinIndex);
    // Before AttackLoop, so that whatever waits for the animation's first event is already
    // listening.
    Prepare();
    animation->AttackLoop();
    if (auto* target = character->Target()) _lookAt.Start(*character, &target->Host(), LookAtTime);
    // A hit may end it before it has begun.
    auto isOver = [animation] { return !animation || !animation->Animator()->GetBool("AttackLoop"); };
    co_await run.Wait(animation->AwaitStateAsync({"AttackLoop"}, isOver));
    co_await run.Delay(Time);
    // Before Idle, so that a derived task's shots end with the loop and do not run on into the
    // idle animation.
    Finish();
    _isLooping = false;
    animation->Idle();
    // Whom a phase of his holds meanwhile comes to rest after it.
    auto isHeld = [owner = Ptr(&Owner())] { return !owner || owner->IsPaused(); };
    EndAfter(animation->AwaitStateAsync({"Idle", "Run"}, isHeld));
  }

  NcCharacterLookAtTimer _lookAt;
  bool _isLooping = false;
};
REGISTER_MIXED_RECORD(NcAttackLoop);

// Shoots by itself, beginning with the first event of the animation.
struct NcAttackLoopCombo final : NcAttackLoop {
  MIXED_RECORD(NcAttackLoopCombo)
  FIELDS_AFTER(NcAttackLoop, (float, RepeatTime))  // 0 for a single shot

 protected:
  void Prepare() override {
    auto enemy = Enemy();
    if (!enemy) return;
    enemy->SetPassShootEvent();
    // Only the first event is taken. It tells from which bone to shoot, and later shots are timed
    // from it in steps, not by the animation's further events.
    _shots = enemy->Animation()->OnShootEvent.AsStream().First().Subscribe([this](const Ptr<Object>& bone) {
      Shoot(bone);
      if (RepeatTime > 0)
        _shots = EveryStep().Subscribe([this, bone, left = RepeatTime]() mutable {
          if (Owner().IsPaused() || (left -= TeamDelta()) > 0) return;  // stunned, or its side stands still
          // Adds to what is left instead of setting it, so that lateness does not build up: with a
          // RepeatTime of 0.5 and -0.02 left, the next shot is due in 0.48.
          left += RepeatTime;
          Shoot(bone);
        });
    });
  }
  // Reached both when the time is up and when the task is stopped, so it may run twice in one run.
  void Finish() override { _shots.Dispose(); }
  void OnStopped() override {
    Finish();
    NcAttackLoop::OnStopped();
  }

 private:
  void Shoot(const Ptr<Object>& bone) {
    auto enemy = Enemy();
    // Asked again for each shot, since the enemy may have died since the one before.
    if (!enemy || enemy->IsDie()) return;
    auto from = bone ? bone->Position() : enemy->Position() + BattleManager::DefaultShootPosUp;
    // Keeps the height above the ground and no higher than the default: a bone at -0.3 shoots from
    // 0.1, and one above DefaultShootPosUp.y from that height.
    from.y = from.y <= 0 ? 0.1f : std::min(from.y, BattleManager::DefaultShootPosUp.y);
    auto* target = enemy->Target();
    enemy->MissileShooter()
        ->ShootAsync({.ShootPos = from,
                      .Direction = enemy->Host().Forward(),
                      .MissileScript = enemy->GetSkill(SkillIndex),
                      .DamageParameter = enemy->DamageParamForShoot(),
                      .TargetPos = enemy->LastLookTargetPosition,
                      .Target = target ? &target->Host() : nullptr,
                      .ShootBone = bone})
        .Forget();
  }
  ScopedSubscription _shots;
};
REGISTER_MIXED_RECORD(NcAttackLoopCombo);

// ── Shooting ──

struct NcShootClosestEnemy final : AttackTask {
  MIXED_RECORD(NcShootClosestEnemy)
 protected:
  void OnStarted() override {
    auto* target = ClosestOpponent();
    if (!target) return End();
    LookAt(&target->Host());
    // Turns at once, so that the attack begins in the right direction; the look started above then
    // follows the target as it moves.
    Character()->LookAtDirect(target->Position());
    EndAfter(Attack(target->Host()));
  }
};
REGISTER_MIXED_RECORD(NcShootClosestEnemy);

struct NcShootTarget final : AttackTask {
  MIXED_RECORD(NcShootTarget)
 protected:
  void OnStarted() override {
    auto* target = Character()->Target();
    auto* character = dynamic_cast<GoCharacterBase*>(target);
    // A dead target, or none, is replaced by a search. One that is no character is kept, since it
    // can't be asked whether it is dead.
    if (!target || (character && character->IsDie())) target = Character()->FindTarget();
    if (!target) return End();
    LookAt(&target->Host());
    Character()->LookAtDirect(target->Position());
    EndAfter(Attack(target->Host()));
  }
};
REGISTER_MIXED_RECORD(NcShootTarget);

struct NcShootForward final : AttackTask {
  MIXED_RECORD(NcShootForward)
 protected:
  void OnStarted() override {
    if (auto* target = Character()->Target()) LookAt(&target->Host());
    // The attack gets no target even if there is one; the target only serves to turn the
    // character.
    EndAfter(Attack(nullptr));
  }
};
REGISTER_MIXED_RECORD(NcShootForward);

// Attacks several times in a row from one routine, which OnStopped can break off at any wait.
// AttackDelay also follows the last attack: with 2 attacks of 0.8 seconds, a StartDelay of 1 and
// an AttackDelay of 0.5, it ends after 1 + 2 * 1.3 = 3.6 seconds.
struct NcShootForwardCombo final : ActionTask {
  MIXED_RECORD(NcShootForwardCombo)
  FIELDS((std::string, MotionName, "Attack1"), (int, SkillIndex, 1), (int, AttackCount, 2),
         (float, AttackDelay), (float, StartDelay), (bool, UpdateTargetDirection, true))

 protected:
  void OnStarted() override {
    if (UpdateTargetDirection) EveryFrame().Subscribe([this] { FaceOpponent(); }).AddTo(ThisRun());
    _attacks = Run(Attacks());
  }
  void OnStopped() override { _attacks.Stop(); }

 private:
  void FaceOpponent() {
    if (auto* target = ClosestOpponent()) Character()->LookAtUpdate(target->Position());
  }

  Routine Attacks() {
    co_await Delay(StartDelay);
    for (int i = 0; i < AttackCount; ++i) {
      Character()->SetAttackSkill(SkillIndex);
      co_await Character()->AttackAsync(MotionName, nullptr);
      co_await Delay(AttackDelay);
    }
    End();
  }
  Routine _attacks;
};
REGISTER_MIXED_RECORD(NcShootForwardCombo);

struct NcShootWithoutMotion final : ActionTask {
  MIXED_RECORD(NcShootWithoutMotion)
  FIELDS((int, SkillIndex, 1), (float, StartDelay), (float, LifeTime),  // 0 for a single shot
         (float, ShotDelay, 1.0f), (bool, UseShootPointSpecial))

 protected:
  void OnStarted() override {
    _delay = StartDelay;
    _life = 0;
    // Begins as if a full ShotDelay had passed, so that the first shot comes as soon as StartDelay
    // is over.
    _sinceShot = ShotDelay;
    EveryFrame().Subscribe([this] { Update(); }).AddTo(ThisRun());
  }

 private:
  void Update() {
    if (_delay > 0) {
      // The start delay runs on Time::Delta, but the life and the gaps between shots on TeamDelta,
      // so the two need not pass at the same pace.
      _delay -= Time::Delta();
      return;
    }
    if (LifeTime <= 0) {
      Shoot();
      return End();
    }
    if (_life > LifeTime) return End();
    _life += TeamDelta();
    _sinceShot += TeamDelta();
    if (_sinceShot < ShotDelay) return;
    Shoot();
    // Set to 0 and not reduced by ShotDelay: a shot that comes at 1.02 instead of 1 is still
    // followed by a full gap.
    _sinceShot = 0;
  }

  void Shoot() {
    Character()->AttackWithoutMotion(SkillIndex, E_CharacterPosition::Center, nullptr, UseShootPointSpecial);
  }
  float _delay = 0, _life = 0, _sinceShot = 0;
};
REGISTER_MIXED_RECORD(NcShootWithoutMotion);

}  // namespace
}  // namespace Korvane
