/*
 * Tasks by which enemies and bosses summon, change phase, throw hooks, switch gimmicks, gain or
 * lose protections, and play animations and sounds. InstantTask runs Do and ends within the same
 * call, while SummonTask checks its limit, runs the summoning of its kind and ends when that is
 * over. Timed tasks add up TeamDelta in OnTick and take their effect back in OnStopped. Coroutines
 * started with Forget can go on after their task has ended, which is why many of them check after
 * a wait whether the character still exists.
 */
#include "battle/ai/tree_node.h"
#include "battle/characters/character_animation.h"
#include "battle/characters/character_components.h"
#include "battle/characters/enemy_special_skill_handler.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/driver/battle_manager.h"
#include "battle/driver/battle_prefab_cache.h"
#include "battle/gimmicks/go_balrog_hook.h"
#include "battle/gimmicks/go_chain_character.h"
#include "battle/gimmicks/go_gimmick_base.h"
#include "battle/gimmicks/go_gimmick_shooters.h"
#include "battle/stage/enemy_manager.h"
#include "battle/stage/stage_background_manager.h"
#include "battle/stage/stage_manager.h"
#include "battle/time_effects/time_effect_manager.h"
#include "common/pools/simple_pool.h"
#include "core/sound/sound_manager.h"

// What enemies and bosses can do beside moving and attacking.
namespace Korvane {
namespace {

// Done at once.
struct InstantTask : ActionTask {
 protected:
  virtual void Do() = 0;
  // Final, so a derived task supplies nothing but Do. End follows directly, so anything that takes
  // time has to run on without the task.
  void OnStarted() final {
    Do();
    End();
  }
};

// ── Summoning ──

struct SummonTask : ActionTask {
  FIELDS((int, LimitSummonCount, 3), (std::string, SummonKey))  // an empty key: see the kind

 protected:
  virtual Task<> SummonAsync() = 0;
  // The limit is compared once, before summoning: with LimitSummonCount 3, an enemy that has 2
  // monsters goes ahead and one that has 3 ends at once. Reaching the limit is not reported as a
  // failure. Those who aren't enemies are logged and end too.
  void OnStarted() final {
    if (!Enemy()) LogError("Only enemy can use");
    if (!Enemy() || Enemy()->CurrentSummonMonsterCount >= LimitSummonCount) return End();
    Process().Forget();
  }
  void OnResumed() final { End(); }
  // With the animation; `summon` comes at its event, unless the enemy jumps before.
  Task<> Animate(std::function<void()> summon) {
    Ptr<CharacterAnimation> animation = Enemy()->Animation();
    Subscriptions events;
    animation->OnSummon.AsStream().First().Subscribe([summon](Unit) { summon(); }).AddTo(events);
    animation->OnJumpStart.Subscribe([&events](Unit) { events.Clear(); }).AddTo(events);
    co_await animation->SummonAsync();
  }

 private:
  // What the task waits for is up to the kind: the end of the animation, the summoning itself, or
  // nothing.
  Task<> Process() {
    co_await SummonAsync();
    End();
  }
};

// Around itself.
struct NcSummon final : SummonTask {
  MIXED_RECORD(NcSummon)
  FIELDS_AFTER(SummonTask, (int, SummonIndex, 1))
 protected:
  Task<> SummonAsync() override {
    // The enemy is held by Ptr and checked at the event, as it may be destroyed while the
    // animation plays.
    return Animate([this, enemy = Ptr(Enemy())] {
      if (enemy) enemy->SummonAsync(SummonIndex, SummonKey);
    });
  }
};
REGISTER_MIXED_RECORD(NcSummon);

struct NcSummonWithoutMotion final : SummonTask {
  MIXED_RECORD(NcSummonWithoutMotion)
  FIELDS_AFTER(SummonTask, (int, SummonIndex, 1))
 protected:
  Task<> SummonAsync() override {
    // The summoning is started but not awaited; the finished task returned below lets Process end
    // straight away.
    Enemy()->SummonAsync(SummonIndex, SummonKey);
    return Task<>::FromResult();
  }
};
REGISTER_MIXED_RECORD(NcSummonWithoutMotion);

// At places of the room, from 0 to 1.
struct NcSummonByCoordinate final : SummonTask {
  MIXED_RECORD(NcSummonByCoordinate)
  FIELDS_AFTER(SummonTask, (bool, WithoutMotion), (std::vector<glm::vec2>, Positions))
 protected:
  Task<> SummonAsync() override {
    // Without motion the summoning itself is returned, so the task lasts until it is done. With
    // motion the task lasts as long as the animation, and the summoning runs on by itself.
    if (WithoutMotion) return Enemy()->SummonAsync(Places(), SummonKey);
    return Animate([this, enemy = Ptr(Enemy())] {
      if (enemy) enemy->SummonAsync(Places(), SummonKey).Forget();
    });
  }

 private:
  // Worked out when the summoning happens, so with motion the places are converted at the summon
  // event, not when the task starts.
  std::vector<glm::vec3> Places() const {
    std::vector<glm::vec3> places;
    for (auto position : Positions)
      places.push_back(BattleUtil::NormalizePositionToWorldPosition(position, true));
    return places;
  }
};
REGISTER_MIXED_RECORD(NcSummonByCoordinate);

// ── Bosses ──

struct NcChangePhase final : ActionTask {
  MIXED_RECORD(NcChangePhase)
  FIELDS((int, PhaseIndex, 1), (bool, CollisionEnable, true), (bool, HideSetting))
 protected:
  void OnStarted() override {
    // Hiding is only for a character whose IsMoveFixedUpdate is true; for others the task ends
    // before anything has changed.
    if (HideSetting && !Character()->IsMoveFixedUpdate()) return End();
    _change = Run(Change());
  }
  void OnStopped() override { _change.Stop(); }

 private:
  // Showing comes first, so that the phase change can be seen. Without the half second, an Idle
  // from before the change could end the wait for Idle too early.
  Routine Change() {
    auto* character = Character();
    if (!HideSetting) Show(true);
    character->Animation()->SetPhase(PhaseIndex);
    co_await Delay(0.5);
    co_await character->Animation()->AwaitStateAsync({"Idle"});
    // A second look after the waits: HideSetting with IsMoveFixedUpdate now false shows the
    // character and activates its collision, although the task was started to hide it.
    bool hides = HideSetting && character->IsMoveFixedUpdate();
    if (HideSetting) Show(!hides);
    if (hides)
      character->CollisionDeactivate();
    else
      character->CollisionActivate();
    End();
  }
  // The root and the hide flag have to change together, always to opposite values, so go through
  // here rather than setting one of them.
  void Show(bool show) {
    Character()->CharacterRoot->SetActive(show);
    Character()->SetHideSettingByAI(!show);
  }
  Routine _change;
};
REGISTER_MIXED_RECORD(NcChangePhase);

struct NcSpecialSkill final : InstantTask {
  MIXED_RECORD(NcSpecialSkill)
  FIELDS((int, SkillIndex, 1), (bool, DisableExistingTrigger, true))
 protected:
  void Do() override {
    // SkillIndex starts at 1 in the tree but at 0 in the enemy: 2 is passed as 1. Characters that
    // aren't enemies are skipped silently.
    if (Enemy()) Enemy()->ForceActivateSpecialSkill(SkillIndex - 1, DisableExistingTrigger);
  }
};
REGISTER_MIXED_RECORD(NcSpecialSkill);

struct NcDisableSpecialSkill final : InstantTask {
  MIXED_RECORD(NcDisableSpecialSkill)
  FIELDS((int, SkillIndex, 1))
 protected:
  void Do() override {
    // The same shift from 1-based to 0-based as when activating, so the two tasks agree on what an
    // index means.
    if (Enemy()) Enemy()->ForceDeactivateSpecialSkill(SkillIndex - 1);
  }
};
REGISTER_MIXED_RECORD(NcDisableSpecialSkill);

struct NcChainCharacter final : InstantTask {
  MIXED_RECORD(NcChainCharacter)
  FIELDS((bool, Enable))
 protected:
  void Do() override {
    // Any character can be released, and having no chain is fine. Only an enemy that isn't already
    // chained can start one.
    if (!Enable) {
      if (auto* chain = Character()->CurrentChain()) chain->Release();
    } else if (Enemy() && !Enemy()->IsChained()) {
      EnemySpecialSkillHandler::Execute(
          DataEnemySpecialSkill(EnemySpecialSkillMaster::Get("ChainCharacterForAI")), *Enemy());
    }
  }
};
REGISTER_MIXED_RECORD(NcChainCharacter);

// Throws a hook that drags the target near.
struct NcBalrogHook final : ActionTask {
  MIXED_RECORD(NcBalrogHook)
  FIELDS((std::string, MotionName, "Attack1"), (float, HookMoveAnimationSpeedRate, 2.0f),
         (int, PullSpeed, 50), (float, LifeTime, 5.0f))
 protected:
  void OnStarted() override {
    // Negative means that nothing has been thrown yet. It is set again at each start because the
    // value of an earlier run may still be there.
    _time = -1;
    if (Enemy())
      ThrowAsync().Forget();
    else
      LogError("use only enemy");
  }
  void OnTick() override {
    // The clock stands still until the throw sets it to 0, as the addition is skipped while _time
    // is negative. With LifeTime 5, the task ends at the first tick that brings the sum above 5.
    if (_time >= 0 && (_time += TeamDelta()) > LifeTime) End();
  }
  void OnResumed() override { End(); }
  // The subscription goes first, so that no shoot event can create another hook after this one has
  // been released.
  void OnStopped() override {
    _shot.Dispose();
    if (_hook) _hook->Release();
    _hook = nullptr;
  }

 private:
  static constexpr float pullSpeedRate = 2;

  Task<> ThrowAsync() {
    Ptr<GoCharacterEnemy> enemy = Enemy();
    enemy->SetPassShootEvent();
    auto original = co_await BattleManager::Instance()->PrefabCache->GetOrLoadAsync("Prefabs/GoBalrogHook");
    if (!original || !enemy || !IsRunning()) co_return;
    enemy->Animation()->Attack(MotionName);
    // The hook appears at the first shoot event of the motion, aimed at whomever the enemy targets
    // at that moment. If either of them has gone by then, the task ends without a hook.
    _shot = enemy->Animation()->OnShootEvent.AsStream().First().Subscribe([this, enemy, original](auto&) {
      if (!enemy || !enemy->Target()) return End();
      _hook = Instantiate(*original).Get<GoBalrogHook>();
      _hook->Initialize(*enemy, *enemy->Target(), pullSpeedRate, static_cast<float>(PullSpeed));
      _time = 0;
    });
  }

  Ptr<GoBalrogHook> _hook;
  Subscription _shot;
  float _time = -1;  // since the throw
};
REGISTER_MIXED_RECORD(NcBalrogHook);

struct NcGimmickActivate final : InstantTask {
  MIXED_RECORD(NcGimmickActivate)
  FIELDS((bool, UseSelf), (int, GroupId, 1), (bool, Enable, true), (std::vector<int>, MissileIndexes))
 protected:
  void Do() override {
    // UseSelf rules out the group search: an agent that isn't a gimmick leaves everything as it
    // is.
    if (UseSelf) {
      if (auto* self = dynamic_cast<GoGimmickBase*>(Agent())) Switch(*self);
      return;
    }
    // Switches every gimmick of the group, not just the first one found.
    for (auto& gimmick : BattleManager::Instance()->Stage->BackgroundManager->Gimmicks())
      if (gimmick && gimmick->GroupId == GroupId) Switch(*gimmick);
  }

 private:
  void Switch(GoGimmickBase& gimmick) const {
    auto* tower = dynamic_cast<GoGimmickMissileTower*>(&gimmick);
    // With no indexes given, the tower is only activated and its missiles aren't chosen here. The
    // choice comes before Activate.
    if (Enable && tower && !MissileIndexes.empty()) tower->ActivateMissiles(MissileIndexes);
    if (Enable)
      gimmick.Activate();
    else
      gimmick.DeActivate();
  }
};
REGISTER_MIXED_RECORD(NcGimmickActivate);

struct NcForceDestroy final : ActionTask {
  MIXED_RECORD(NcForceDestroy)
  FIELDS((bool, PlayDieAnimation, true), (float, DieAnimationDelay), (std::string, CustomEffectName),
         (float, CustomEffectDelay), (bool, EffectDestroyWithParent, true), (float, Size, 1.0f),
         (E_CharacterPosition, Position, E_CharacterPosition::Top))
 protected:
  void OnStarted() override {
    // An effect kept from an earlier run goes back to the pool before ShowEffect can overwrite the
    // pointer to it.
    if (_effect) BattleManager::Instance()->EffectPool->Return(*_effect);
    _effect = nullptr;
    if (Enemy()) {
      if (!CustomEffectName.empty()) ShowEffect().Forget();
      Remove().Forget();
    }
    // Doesn't wait for the two routines. Their delays run side by side from the start, so the
    // removal may come before the effect or after it.
    End();
  }

 private:
  Task<> ShowEffect() {
    Ptr<GoCharacterEnemy> enemy = Enemy();
    co_await Delay(CustomEffectDelay);
    // The enemy can be gone after the delay, for instance if DieAnimationDelay is shorter than
    // CustomEffectDelay.
    if (!enemy) co_return;
    auto place = Position == E_CharacterPosition::Top ? enemy->HeadTransformForUI()->Position()
                                                      : enemy->GetPosition(Position);
    _effect = co_await BattleUtil::CreateEffectAsync(
        CustomEffectName, place, 0, EffectDestroyWithParent ? Ptr(enemy->Host()) : Ptr<Object>());
    if (_effect) _effect->SetLocalScale(Size);
  }
  Task<> Remove() {
    Ptr<GoCharacterEnemy> enemy = Enemy();
    co_await Delay(DieAnimationDelay);
    // The battle itself may be over after the delay, so the manager is checked as well as the
    // enemy.
    if (enemy && BattleManager::IsExist())
      BattleManager::Instance()->EnemyManager->ForceRemove(*enemy, PlayDieAnimation);
  }
  Ptr<Object> _effect;
};
REGISTER_MIXED_RECORD(NcForceDestroy);

// ── What somebody withstands ──

struct NcIgnoreDamage final : InstantTask {
  MIXED_RECORD(NcIgnoreDamage)
  FIELDS((bool, IgnoreHitDamage, true), (bool, IgnoreDotDamage, true))
 protected:
  // Writes both flags, so a field set to false takes that protection away. Nothing here resets
  // them later, unlike in NcIgnoreDamageByTime.
  void Do() override {
    Character()->IgnoreDotDamage = IgnoreDotDamage;
    Character()->IgnoreHitDamage = IgnoreHitDamage;
  }
};
REGISTER_MIXED_RECORD(NcIgnoreDamage);

struct NcIgnoreDamageByTime final : ActionTask {
  MIXED_RECORD(NcIgnoreDamageByTime)
  FIELDS((bool, IgnoreHitDamage, true), (bool, IgnoreDotDamage, true), (float, Time, 2.0f))
 protected:
  void OnStarted() override {
    _curTime = 0;
    Character()->IgnoreDotDamage = IgnoreDotDamage;
    Character()->IgnoreHitDamage = IgnoreHitDamage;
  }
  void OnTick() override {
    // Time has to be exceeded, not just reached: with Time 2 and ticks of 0.5, the fourth tick
    // gives 2.0 and goes on, and the fifth gives 2.5 and ends.
    if ((_curTime += TeamDelta()) > Time) End();
  }
  // Both flags become false whatever they were before the task, including a protection that
  // NcIgnoreDamage had set. It runs on an early stop too, so the protection can't stay on by
  // accident.
  void OnStopped() override { Character()->IgnoreDotDamage = Character()->IgnoreHitDamage = false; }

 private:
  float _curTime = 0;
};
REGISTER_MIXED_RECORD(NcIgnoreDamageByTime);

// Hit points may run out without a death.
struct NcIgnoreDeath final : InstantTask {
  MIXED_RECORD(NcIgnoreDeath)
  FIELDS((bool, IgnoreDeath), (bool, CheckDeath, true))
 protected:
  void Do() override { Character()->Status()->SetNoDieWithNoRecovery(IgnoreDeath, CheckDeath); }
};
REGISTER_MIXED_RECORD(NcIgnoreDeath);

struct NcIgnoreDeathTimer final : InstantTask {
  MIXED_RECORD(NcIgnoreDeathTimer)
  FIELDS((float, Time))
 protected:
  void Do() override { Protect(*Character(), Time).Forget(); }

 private:
  // Static, with all it needs passed in, because the instant task has ended long before the delay
  // is over. The character may be gone by then and is checked before the protection is lifted.
  static Task<> Protect(Ptr<GoCharacterBase> character, float time) {
    character->Status()->SetNoDieWithNoRecovery(true, true);
    co_await Delay(time);
    if (character) character->Status()->SetNoDieWithNoRecovery(false, true);
  }
};
REGISTER_MIXED_RECORD(NcIgnoreDeathTimer);

// Makes an instant task with a single bool field, whose default is `standard`. In the action, the
// bare flag name means that field, while the one behind Character()-> belongs to the character.
// The action may be any statement, even an `if`, but a comma outside parentheses would split it
// into two macro arguments.
#define IGNORE_TASK(Self, Flag, standard, action) \
  struct Self final : InstantTask {               \
    MIXED_RECORD(Self)                            \
    FIELDS((bool, Flag, standard))                \
   protected:                                     \
    void Do() override { action; }                \
  };                                              \
  REGISTER_MIXED_RECORD(Self)

IGNORE_TASK(NcIgnoreFreeze, IgnoreFreeze, false, Character()->IgnoreFreeze = IgnoreFreeze);
IGNORE_TASK(NcIgnorePulling, IgnorePulling, false, Character()->IgnorePulling = IgnorePulling);
IGNORE_TASK(NcIgnoreStun, IgnoreStun, false, Character()->IgnoreStun = IgnoreStun);
// Defaults to true, unlike its neighbours: left unset, this one turns its protection on, while the
// others turn theirs off.
IGNORE_TASK(NcIgnoreTargeting, IgnoreTargeting, true, Character()->SetIgnoreTargeting(IgnoreTargeting));
// This setting belongs to enemies, so the action checks for one and does nothing for other
// characters.
IGNORE_TASK(NcIgnoreStopByDamage, IgnoreStopByDamage, false,
            if (Enemy()) Enemy()->SetIgnoreStopByDamage(IgnoreStopByDamage));

struct NcIgnoreTargetingByTime final : ActionTask {
  MIXED_RECORD(NcIgnoreTargetingByTime)
  FIELDS((bool, IgnoreTargeting, true), (float, Time, 2.0f))
 protected:
  // The count starts from 0 again, as the same task can run more than once.
  void OnStarted() override {
    _curTime = 0;
    Character()->SetIgnoreTargeting(IgnoreTargeting);
  }
  void OnTick() override {
    if ((_curTime += TeamDelta()) > Time) End();
  }
  // Ends with the character targetable, even if the task ran with IgnoreTargeting false.
  void OnStopped() override { Character()->SetIgnoreTargeting(false); }

 private:
  float _curTime = 0;
};
REGISTER_MIXED_RECORD(NcIgnoreTargetingByTime);

struct NcRecoveryShield final : InstantTask {
  MIXED_RECORD(NcRecoveryShield)
  FIELDS((float, RecoveryRate, 0.5f))
 protected:
  void Do() override {
    // An enemy may have no shield; then there is nothing to recover.
    if (Enemy() && Enemy()->ShieldHp) Enemy()->ShieldHp->Recovery(RecoveryRate);
  }
};
REGISTER_MIXED_RECORD(NcRecoveryShield);

struct NcRemoveTimeEffect final : InstantTask {
  MIXED_RECORD(NcRemoveTimeEffect)
  FIELDS((std::string, SkillId))
 protected:
  void Do() override { Character()->TimeEffect()->RemoveTimeEffectBySkillId(SkillId); }
};
REGISTER_MIXED_RECORD(NcRemoveTimeEffect);

// ── Animations and sounds ──

struct NcSpecialAnimation final : ActionTask {
  MIXED_RECORD(NcSpecialAnimation)
  FIELDS((int, Index, 1))
 protected:
  void OnStarted() override { Play().Forget(); }
  void OnResumed() override { End(); }

 private:
  // The task lasts as long as the animation does, since End comes only after the wait.
  Task<> Play() {
    co_await Character()->Animation()->SpecialAnimationAsync(Index);
    End();
  }
};
REGISTER_MIXED_RECORD(NcSpecialAnimation);

// One of its clips, by name.
struct NcPlayAnimationWithDefaultName final : ActionTask {
  MIXED_RECORD(NcPlayAnimationWithDefaultName)
  FIELDS((std::string, AnimationClipName), (float, AnimationSpeed, 1.0f), (float, StartDelay),
         (float, EndDelay))
 protected:
  void OnStarted() override { Play(Character()->Animation()).Forget(); }
  void OnResumed() override { End(); }
  // Puts the speed back when the task is stopped in the middle of a clip, before Play gets to do
  // so.
  void OnStopped() override { Character()->Animation()->SetAnimationSpeed(1); }

 private:
  // An empty name or a clip that can't be set ends the task before any delay. The animation is
  // passed as a Ptr and checked after each wait, because its character may be gone by then.
  Task<> Play(Ptr<CharacterAnimation> animation) {
    if (AnimationClipName.empty() || !animation->SetCustomAnimation(AnimationClipName)) co_return End();
    co_await Delay(StartDelay);
    if (!animation) co_return;
    animation->SetAnimationSpeed(AnimationSpeed);
    animation->StartCustomAnimation();
    // EndDelay runs from the start of the clip, not from its end: with StartDelay 0.5 and EndDelay
    // 2, the clip starts at 0.5 and is left at 2.5 seconds.
    co_await Delay(EndDelay);
    if (!animation) co_return;
    animation->ExitCustomAnimation();
    animation->SetAnimationSpeed(1);
    End();
  }
};
REGISTER_MIXED_RECORD(NcPlayAnimationWithDefaultName);

struct NcActiveBodyObject final : InstantTask {
  MIXED_RECORD(NcActiveBodyObject)
  FIELDS((bool, Active, true), (int, BodyObjectIndex, 1), (float, StartDelay), (float, AutoDeactiveTime),
         (float, ScaleMultiplier, 1.0f))
 protected:
  void Do() override {
    auto* objects = Character()->Host().GetInChildren<CharacterComponentObjectActivator>(true);
    if (!objects) return LogError("CharacterComponentObjectActivator not found");
    // Switching off is immediate; the delays and the scale count only for switching on.
    if (!Active) return objects->Set(BodyObjectIndex - 1, false);
    // Turns the 1-based index into a 0-based one and never goes below 0, so 0 and 1 both mean the
    // first object.
    int index = std::max(0, BodyObjectIndex - 1);
    // Without a positive AutoDeactiveTime the object is switched on with no time limit.
    if (AutoDeactiveTime > 0)
      objects->SetActiveWithAutoDeactivate(index, AutoDeactiveTime, StartDelay);
    else
      objects->SetActive(index, true, StartDelay);
    // A multiplier of 1 would change nothing, so the call is left out.
    if (ScaleMultiplier != 1) objects->ApplyScaleMultiplier(index, ScaleMultiplier);
  }
};
REGISTER_MIXED_RECORD(NcActiveBodyObject);

struct NcPlaySe final : InstantTask {
  MIXED_RECORD(NcPlaySe)
  FIELDS((std::string, SeName), (bool, IsLoop), (int, PlayCount, 1), (float, StarDelay),
         (float, InBetweenDelay, 1.0f))
 protected:
  void Do() override {
    if (!SeName.empty()) (IsLoop ? PlayLoop() : PlayTimes()).Forget();
  }

 private:
  // Starts afresh if the sound is already playing. The first round is a single play, and the loop
  // with its pauses takes over once that is through: with StarDelay 1 and a length of 3 seconds,
  // the sound starts at 1 and the loop is requested at 4.
  Task<> PlayLoop() {
    auto& sound = SoundManager::Instance();
    if (sound.IsSePlaying(SeName)) sound.StopSe(SeName);
    float length = sound.GetSELength(SeName);
    co_await Delay(StarDelay);
    sound.PlaySe(SeName);
    co_await Delay(length);
    sound.PlaySe(SeName, {.isLoop = true, .delay = InBetweenDelay});
  }
  // Works as a switch: if the sound is already playing, it is stopped and not played again.
  Task<> PlayTimes() {
    auto& sound = SoundManager::Instance();
    if (sound.IsSePlaying(SeName)) {
      sound.StopSe(SeName);
      co_return;
    }
    co_await Delay(StarDelay);
    // A sound that loops by itself is started once, whatever PlayCount says. For others
    // InBetweenDelay runs from start to start: PlayCount 3 with a delay of 1 plays at 0, 1 and 2
    // seconds after StarDelay.
    int count = SoundManager::IsLoop(SeName) ? 1 : PlayCount;
    for (int i = 0; i < count; ++i) {
      sound.PlaySe(SeName);
      co_await Delay(InBetweenDelay);
    }
  }
};
REGISTER_MIXED_RECORD(NcPlaySe);

// Passes through the others of its side.
struct NcPassEnemy final : InstantTask {
  MIXED_RECORD(NcPassEnemy)
  FIELDS((bool, Enable, true))
 protected:
  void Do() override {
    auto& body = Agent()->Host();
    // Remembered once, before this task first changes the layer; a second run with Enable would
    // otherwise store EnemyFixed as the layer to go back to.
    if (!_baseLayer) _baseLayer = body.Layer();
    body.SetLayer(Enable ? Layer::EnemyFixed : *_baseLayer);
  }

 private:
  std::optional<Layer> _baseLayer;
};
REGISTER_MIXED_RECORD(NcPassEnemy);

}  // namespace
}  // namespace Korvane
