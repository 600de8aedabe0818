/*
 * Sets on a character what it withstands: damage, death, freezing, pulling, stun or being
 * targeted; two more restore a shield and remove time effects. The instant tasks write a value and
 * leave it until something writes it again. The timed ones write at their start and take it back
 * in OnStopped, which runs when the time is up and also when the tree resets them midway. A
 * character is taken for granted, while tasks for enemies check that they have one.
 */
#include "battle/ai/tree_node.h"
#include "battle/characters/character_animation.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/room/battle_manager.h"
#include "battle/time_effects/time_effect_manager.h"

// What somebody withstands.
namespace Korvane {
namespace {

struct NcIgnoreDamage final : InstantTask {
  MIXED_RECORD(NcIgnoreDamage)
  FIELDS((bool, IgnoreHitDamage, true), (bool, IgnoreDotDamage, true))
 protected:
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
    EndAfterTeamTime(Time);
    Character()->IgnoreDotDamage = IgnoreDotDamage;
    Character()->IgnoreHitDamage = IgnoreHitDamage;
  }
  // Both flags go to false, not back to what they were, so this also lifts what an earlier
  // NcIgnoreDamage had set.
  void OnStopped() override { Character()->IgnoreDotDamage = Character()->IgnoreHitDamage = false; }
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
  void Do() override { Protect().Forget(); }

 private:
  // Of all such tasks in the tree, the one that began last says when it ends.
  Task<> Protect() {
    // The count on the board tells a timer whether a later one has begun. Say one of 3 s begins at
    // 0 and gets number 1, another of 3 s begins at 2 and gets number 2. At 3 the first finds 2
    // and leaves the protection on; at 5 the second finds its own number and takes it off. A later
    // but shorter timer thus ends the protection sooner.
    constexpr const char* latest = "IgnoreDeathTimer";
    int number = Board().Get<int>(latest) + 1;
    Board().Set(latest, number);
    Character()->Status()->SetNoDieWithNoRecovery(true, true);
    // Waits on the character's life and not on a run of the task, since Do returns while this is
    // still waiting.
    co_await Character()->Life().Delay(Time);
    if (Board().Get<int>(latest) == number) Character()->Status()->SetNoDieWithNoRecovery(false, true);
  }
};
REGISTER_MIXED_RECORD(NcIgnoreDeathTimer);

struct NcIgnoreFreeze final : InstantTask {
  MIXED_RECORD(NcIgnoreFreeze)
  FIELDS((bool, IgnoreFreeze, false))

 protected:
  void Do() override { Character()->IgnoreFreeze = IgnoreFreeze; }
};
REGISTER_MIXED_RECORD(NcIgnoreFreeze);

struct NcIgnorePulling final : InstantTask {
  MIXED_RECORD(NcIgnorePulling)
  FIELDS((bool, IgnorePulling, false))

 protected:
  void Do() override { Character()->IgnorePulling = IgnorePulling; }
};
REGISTER_MIXED_RECORD(NcIgnorePulling);

struct NcIgnoreStun final : InstantTask {
  MIXED_RECORD(NcIgnoreStun)
  FIELDS((bool, IgnoreStun, false))

 protected:
  void Do() override { Character()->IgnoreStun = IgnoreStun; }
};
REGISTER_MIXED_RECORD(NcIgnoreStun);

struct NcIgnoreTargeting final : InstantTask {
  MIXED_RECORD(NcIgnoreTargeting)
  FIELDS((bool, IgnoreTargeting, true))

 protected:
  void Do() override { Character()->SetIgnoreTargeting(IgnoreTargeting); }
};
REGISTER_MIXED_RECORD(NcIgnoreTargeting);

struct NcIgnoreStopByDamage final : InstantTask {
  MIXED_RECORD(NcIgnoreStopByDamage)
  FIELDS((bool, IgnoreStopByDamage, false))

 protected:
  void Do() override {
    // For a hero this does nothing.
    if (Enemy()) Enemy()->SetIgnoreStopByDamage(IgnoreStopByDamage);
  }
};
REGISTER_MIXED_RECORD(NcIgnoreStopByDamage);

struct NcIgnoreTargetingByTime final : ActionTask {
  MIXED_RECORD(NcIgnoreTargetingByTime)
  FIELDS((bool, IgnoreTargeting, true), (float, Time, 2.0f))
 protected:
  void OnStarted() override {
    EndAfterTeamTime(Time);
    Character()->SetIgnoreTargeting(IgnoreTargeting);
  }
  // Targeting is allowed again at the end, whatever was set before the task began.
  void OnStopped() override { Character()->SetIgnoreTargeting(false); }
};
REGISTER_MIXED_RECORD(NcIgnoreTargetingByTime);

struct NcRecoveryShield final : InstantTask {
  MIXED_RECORD(NcRecoveryShield)
  FIELDS((float, RecoveryRate, 0.5f))
 protected:
  void Do() override {
    // Passed over for those who aren't enemies and for enemies without a shield.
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

}  // namespace
}  // namespace Korvane
