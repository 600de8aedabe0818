/*
 * Tasks by which a boss changes phase, forces or cancels special skills, starts or releases a
 * chain, throws a hook, switches gimmicks or removes itself. The instant ones do their work in Do;
 * the others begin in OnStarted, carry on in a coroutine or an event handler and report the result
 * through End. OnStopped clears up what a stopped task would leave behind. Waits are bound either
 * to the run of the task or to the life of the enemy, and that choice decides what may still
 * happen once the task has ended.
 */
#include "battle/ai/tree_node.h"
#include "battle/characters/character_animation.h"
#include "battle/characters/enemy_special_skill_handler.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/gimmicks/go_balrog_hook.h"
#include "battle/gimmicks/go_chain_character.h"
#include "battle/gimmicks/go_gimmick_base.h"
#include "battle/gimmicks/go_gimmick_shooters.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_prefab_cache.h"
#include "battle/stage/enemy_manager.h"
#include "battle/stage/stage_background_manager.h"
#include "battle/stage/stage_manager.h"
#include "common/pools/simple_pool.h"

// What bosses can do beside moving and attacking.
namespace Korvane {
namespace {

struct NcChangePhase final : ActionTask {
  MIXED_RECORD(NcChangePhase)
  FIELDS((int, PhaseIndex, 1), (bool, CollisionEnable, true), (bool, HideSetting))
 protected:
  void OnStarted() override {
    if (HideSetting && !Character()->IsMoveFixedUpdate()) return End();
    _change = Run(Change());
  }
  // The routine is stopped first, so none of its later steps can switch visibility or collision
  // after this. The dead and the dying are left out, so that their collision isn't switched on
  // again.
  void OnStopped() override {
    _change.Stop();
    // One that has come out of hiding can be hit, however far it got.
    if (!HideSetting && !Character()->IsDie() && !Character()->IsInDieProcess())
      Character()->CollisionActivate();
  }

 private:
  // A character that is to appear is shown before its phase is set. The half second comes before
  // the wait for Idle, because an Idle left over from before the phase change could otherwise
  // satisfy that wait at once.
  Routine Change() {
    auto character = Character();
    if (!HideSetting) Show(true);
    character->Animation()->SetPhase(PhaseIndex);
    co_await Delay(0.5);
    co_await character->Animation()->AwaitStateAsync({"Idle"});
    // Asked again, since the answer may have changed during the waits. If it has turned false, a
    // character that was to hide is shown and gets its collision instead.
    bool hides = HideSetting && character->IsMoveFixedUpdate();
    if (HideSetting) Show(!hides);
    if (hides)
      character->CollisionDeactivate();
    else
      character->CollisionActivate();
    End();
  }
  // Keeps two things opposite: Show(false) switches the root off and sets the hide flag to true.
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
    // The tree counts skills from 1 and the enemy from 0, so the default 1 is passed as 0.
    if (Enemy()) Enemy()->ForceActivateSpecialSkill(SkillIndex - 1, DisableExistingTrigger);
  }
};
REGISTER_MIXED_RECORD(NcSpecialSkill);

struct NcDisableSpecialSkill final : InstantTask {
  MIXED_RECORD(NcDisableSpecialSkill)
  FIELDS((int, SkillIndex, 1))
 protected:
  void Do() override {
    // Shifted by one as in NcSpecialSkill, so equal SkillIndex values mean the same skill in both
    // tasks.
    if (Enemy()) Enemy()->ForceDeactivateSpecialSkill(SkillIndex - 1);
  }
};
REGISTER_MIXED_RECORD(NcDisableSpecialSkill);

struct NcChainCharacter final : InstantTask {
  MIXED_RECORD(NcChainCharacter)
  FIELDS((bool, Enable))
 protected:
  void Do() override {
    // Releasing works for any character that has a chain. Starting one needs an enemy that isn't
    // chained yet, so running the task again adds no second chain.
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
    if (Enemy()) return ThrowAsync().Forget();
    LogError("use only enemy");
    End(false);
  }
  void OnResumed() override { End(); }
  // Releases the hook however the task came to stop, and clears the pointer so that the next run
  // doesn't find the old hook.
  void OnStopped() override {
    if (_hook) _hook->Release();
    _hook = nullptr;
  }

 private:
  static constexpr float pullSpeedRate = 2;

  Task<> ThrowAsync() {
    Ptr<GoCharacterEnemy> enemy = Enemy();
    enemy->SetPassShootEvent();
    auto original = co_await ThisRun().Wait(
        BattleManager::Instance()->PrefabCache->GetOrLoadAsync("Prefabs/GoBalrogHook"));
    // Without the prefab the task fails before any attack animation has begun.
    if (!original) co_return End(false);
    enemy->Animation()->Attack(MotionName);
    // Only the first shoot event counts, so a motion with several of them still throws one hook.
    // The subscription belongs to this run and can't throw for a later one.
    enemy->Animation()
        ->OnShootEvent.AsStream()
        .First()
        .Subscribe([this, enemy, original](auto&) {
          LogTrace("hook shoot");
          // The target is looked up when the hook leaves, not when the motion starts, as it may
          // have gone in between.
          if (!enemy->Target()) return End();
          _hook = Instantiate(*original).Get<GoBalrogHook>();
          _hook->Initialize(*enemy, *enemy->Target(), pullSpeedRate, static_cast<float>(PullSpeed));
          // LifeTime counts from the throw: with 5.0, the time spent on loading and on the motion
          // before the event comes on top.
          EndAfterTeamTime(LifeTime);
        })
        .AddTo(ThisRun());
  }

  Ptr<GoBalrogHook> _hook;
};
REGISTER_MIXED_RECORD(NcBalrogHook);

struct NcGimmickActivate final : InstantTask {
  MIXED_RECORD(NcGimmickActivate)
  FIELDS((bool, UseSelf), (int, GroupId, 1), (bool, Enable, true),
         (std::vector<int>, MissileIndexes, std::vector<int>{0}))
 protected:
  void Do() override {
    // With UseSelf the group is never searched, even if the agent turns out not to be a gimmick;
    // then nothing happens.
    if (UseSelf) {
      if (auto* self = dynamic_cast<GoGimmickBase*>(Agent().Get())) Switch(*self);
      return;
    }
    // Several gimmicks may share a GroupId, and all of them are switched.
    for (auto& gimmick : BattleManager::Instance()->Stage->BackgroundManager->Gimmicks())
      if (gimmick && gimmick->GroupId == GroupId) Switch(*gimmick);
  }

 private:
  void Switch(GoGimmickBase& gimmick) const {
    auto* tower = dynamic_cast<GoGimmickMissileTower*>(&gimmick);
    // A missile tower is told which missiles to use before it is activated. Switching off ignores
    // the indexes.
    if (Enable && tower) tower->ActivateMissiles(MissileIndexes);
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
  // Both routines count their delays from this moment and outlast the task, which ends at once.
  // With CustomEffectDelay 0.5 and DieAnimationDelay 2, the effect is requested 1.5 seconds before
  // the removal.
  void OnStarted() override {
    if (Enemy()) {
      if (!CustomEffectName.empty()) ShowEffect().Forget();
      Remove().Forget();
    }
    End();
  }

 private:
  // It ends with the enemy whom it hangs on, else by itself.
  Task<> ShowEffect() {
    LifePtr<GoCharacterEnemy> enemy = Enemy();
    co_await enemy.Life().Delay(CustomEffectDelay);
    // Top takes its place from the head transform and hangs the effect there; other positions hang
    // it on the host.
    bool isOnTop = Position == E_CharacterPosition::Top;
    Ptr anchor = isOnTop ? enemy->HeadTransformForUI() : &enemy->Host();
    auto place = isOnTop ? anchor->Position() : enemy->GetPosition(Position);
    auto pool = BattleManager::Instance()->EffectPool;
    auto effect = co_await BattleUtil::CreateEffectAsync(
        CustomEffectName, place, EffectDestroyWithParent ? 0 : 2, EffectDestroyWithParent ? anchor : nullptr);
    if (!effect) co_return;
    effect->SetLocalScale(Size);
    // The pool is captured here, so the callback needn't look up the battle manager when the
    // enemy's life ends. The effect is checked, as it may be gone by then.
    if (EffectDestroyWithParent)
      Subscription::FromAction([pool, effect] {
        if (effect) pool->Return(*effect);
      }).AddTo(enemy.Life());
  }
  Task<> Remove() {
    Ptr<GoCharacterEnemy> enemy = Enemy();
    co_await enemy->Life().Delay(DieAnimationDelay);
    BattleManager::Instance()->EnemyManager->ForceRemove(*enemy, PlayDieAnimation);
  }
};
REGISTER_MIXED_RECORD(NcForceDestroy);

}  // namespace
}  // namespace Korvane
