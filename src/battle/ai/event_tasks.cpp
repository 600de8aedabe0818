/*
 * Lets a behaviour tree steer the running battle from outside the fight: its UI, the controlled
 * hero, the enemies and the speed of time. Most tasks go through EventTask, which fetches the
 * battle, hands it to Do and ends within the same start. Two others wait for the player instead
 * and end from a subscription tied to their run. The board carries what outlasts a task: the
 * tutorial's player and enemy, and for a slowed team the handle that a later run needs to lift the
 * slowdown.
 */
#include "battle/ai/tree_node.h"
#include "battle/characters/character_animation.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/hud/battle_ui.h"
#include "battle/hud/hero_tag_buttons_view.h"
#include "battle/input/hero_controller.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_time_scale_controller.h"
#include "battle/rules/character_status_hero.h"
#include "battle/stage/enemy_manager.h"
#include "framework/presentation/input/input_block_controller.h"

// What stages a battle for the player: the tutorial, and scripted events.
namespace Korvane {
namespace {

// Done at once, if there is a battle.
struct EventTask : ActionTask {
 protected:
  virtual void Do(BattleManager& battle) = 0;
  // Ends without a battle too, so that a tree doesn't hang on the node. Since End follows Do
  // directly, nothing begun in Do may count on the task still running.
  void OnStarted() final {
    if (auto battle = BattleManager::Instance()) Do(*battle);
    End();
  }
};

// Needs a controlled hero to exist, for a reference can't stand for none.
GoCharacterHero& HeroOf(BattleManager& battle) { return *battle.PlayerManager->ControlHero(); }

struct NcTutorialAnimatorParameters final : EventTask {
  MIXED_RECORD(NcTutorialAnimatorParameters)
  FIELDS((int, TutorialType), (bool, EventTrigger))
 protected:
  void Do(BattleManager& battle) override {
    // 0 leaves the tutorial type as it is, so a record can fire the event alone. With both set,
    // the type goes in first and is in place when the event arrives.
    if (TutorialType != 0) battle.UI->SetAnimatorTutorialType(TutorialType);
    if (EventTrigger) battle.UI->SetAnimatorTutorialEvent();
  }
};
REGISTER_MIXED_RECORD(NcTutorialAnimatorParameters);

struct NcTutorialBlocker final : EventTask {
  MIXED_RECORD(NcTutorialBlocker)
  FIELDS((bool, Enable, true))

 protected:
  void Do(BattleManager& battle) override { battle.UI->SetTutorialBlocker(Enable); }
};
REGISTER_MIXED_RECORD(NcTutorialBlocker);

struct NcTutorialChargeAttack final : EventTask {
  MIXED_RECORD(NcTutorialChargeAttack)
 protected:
  void Do(BattleManager& battle) override {
    auto& hero = HeroOf(battle);
    hero.UpdateCharge(false);
    // The count is set before the trigger, so it is already 1 when the attack begins. Nobody waits
    // for the animation: the task ends while it plays.
    hero.Animation()->SetChargeCount(1);
    hero.Animation()->SetTriggerAsync("ChargeAttack").Forget();
  }
};
REGISTER_MIXED_RECORD(NcTutorialChargeAttack);

struct NcTutorialChargeMove final : EventTask {
  MIXED_RECORD(NcTutorialChargeMove)
 protected:
  void Do(BattleManager& battle) override {
    auto& hero = HeroOf(battle);
    hero.UpdateCharge(true);
    // Drops the wait of an earlier run whose charge never became ready, so the effect isn't shown
    // twice.
    _ready.Dispose();
    // Kept in a field and not tied to the run, because the run is over as soon as Do returns, long
    // before the charge is ready. First lets it fire once.
    _ready = hero.StatusHero->OnChargeReady.AsStream().First().Subscribe([hero = Ptr(hero)](auto&) {
      if (hero) hero->ShowChargeReadyEffect(1);
    });
  }

 private:
  Subscription _ready;
};
REGISTER_MIXED_RECORD(NcTutorialChargeMove);

struct NcTutorialInfoInitialize final : EventTask {
  MIXED_RECORD(NcTutorialInfoInitialize)
  FIELDS((std::string, TitleKey), (std::string, DescriptionKey), (std::string, GoalDescriptionKey),
         (bool, ShowCount))
 protected:
  void Do(BattleManager& battle) override {
    auto& enemies = battle.EnemyManager->FieldEnemies();
    Board().Set("player", Ptr(HeroOf(battle).Host()));
    // With no enemy on the field a null is written, so that an enemy from an earlier run doesn't
    // linger on the board.
    Board().Set("enemy", enemies.empty() ? Ptr<Object>() : Ptr(enemies.front()->Host()));
    battle.UI->InitializeTutorialInfoView(TitleKey, DescriptionKey, GoalDescriptionKey, ShowCount);
  }
};
REGISTER_MIXED_RECORD(NcTutorialInfoInitialize);

struct NcWaitForTagSkill final : ActionTask {
  MIXED_RECORD(NcWaitForTagSkill)
 protected:
  void OnStarted() override {
    // An input block still in force would keep the player from doing what this task waits for.
    InputBlockController::ForceRelease();
    auto* hero = BattleManager::Instance()->PlayerManager->TagPartner();
    hero->OnTagSkill.Subscribe([this](Unit) { End(); }).AddTo(ThisRun());
  }
};
REGISTER_MIXED_RECORD(NcWaitForTagSkill);

// Until the player has drawn a finger over the field: with that the battle begins, and the hero walks. For a
// dash until a flick has made the hero leap, who stands still otherwise.
struct NcWaitForStick final : ActionTask {
  MIXED_RECORD(NcWaitForStick)
  FIELDS((bool, Dash))
 protected:
  void OnStarted() override {
    InputBlockController::ForceRelease();
    auto battle = BattleManager::Instance();
    if (Dash)
      battle->Controller->OnDash
          .Subscribe([this, hero = Ptr(HeroOf(*battle))](const InputInfo& flick) {
            // The task lasts until the dash is over, not just until the flick. If the hero is
            // gone, the flick is ignored and the wait goes on.
            if (hero) EndAfter(hero->Dash({flick.Direction.x, flick.Direction.y, 0}, true));
          })
          .AddTo(ThisRun());
    else
      battle->Controller->OnInput
          .Subscribe([this](const InputInfo& drag) {
            // A mere touch or a tremble doesn't count: a power of 0.1 keeps waiting, 0.11 ends the
            // task.
            if (drag.Power > 0.1f) End();
          })
          .AddTo(ThisRun());
  }
};
REGISTER_MIXED_RECORD(NcWaitForStick);

// ── Events ──

struct NcEventEnemyInvincible final : EventTask {
  MIXED_RECORD(NcEventEnemyInvincible)
  FIELDS((bool, enableInvincibility, true))

 protected:
  void Do(BattleManager& battle) override {
    // Reaches the enemies on the field at this moment; those who appear later need another run.
    for (auto& enemy : battle.EnemyManager->FieldEnemies()) enemy->SetEventInvincibility(enableInvincibility);
  }
};
REGISTER_MIXED_RECORD(NcEventEnemyInvincible);

struct NcEventLockChargeAttack final : EventTask {
  MIXED_RECORD(NcEventLockChargeAttack)
  FIELDS((bool, lockChargeAttack, true))

 protected:
  // Just sets the flag. NcEventPlayerControl passes it on when it gives control back.
  void Do(BattleManager& battle) override { battle.PlayerManager->DisableCharge = lockChargeAttack; }
};
REGISTER_MIXED_RECORD(NcEventLockChargeAttack);

struct NcEventLockTagButton final : EventTask {
  MIXED_RECORD(NcEventLockTagButton)
  FIELDS((bool, lockTagButton, true))

 protected:
  void Do(BattleManager& battle) override {
    auto& tags = *battle.UI->TagButtonView();
    lockTagButton ? tags.Lock() : tags.Unlock();
  }
};
REGISTER_MIXED_RECORD(NcEventLockTagButton);

struct NcEventPlayerControl final : EventTask {
  MIXED_RECORD(NcEventPlayerControl)
  FIELDS((bool, enableControl, true))

 protected:
  void Do(BattleManager& battle) override {
    // Hands over the present charge lock, so giving control back doesn't undo an earlier
    // NcEventLockChargeAttack.
    if (enableControl)
      battle.PlayerManager->ControlOn(battle.PlayerManager->DisableCharge);
    else
      HeroOf(battle).ControlOff();
    HeroOf(battle).ActiveAI(enableControl);  // auto battle, if it is on
  }
};
REGISTER_MIXED_RECORD(NcEventPlayerControl);

struct NcEventStartBattle final : EventTask {
  MIXED_RECORD(NcEventStartBattle)

 protected:
  void Do(BattleManager&) override {}
};
REGISTER_MIXED_RECORD(NcEventStartBattle);

// Slows a side, or with 1 lets it go again.
struct NcEventTimeScale final : EventTask {
  // Apart from All, the names must match those of E_Team, since the two are compared as text.
  NESTED_ENUM(E_TargetTeam, All, Enemy, Player, Neutral);
  MIXED_RECORD(NcEventTimeScale)
  FIELDS((E_TargetTeam, targetTeam), (float, timeScale, 1.0f))
 protected:
  void Do(BattleManager& battle) override {
    for (auto team : EnumValues<E_Team>()) {
      auto name = EnumName(team);
      if (targetTeam != E_TargetTeam::All && EnumName(targetTeam) != name) continue;
      // The team's name is also the board key for its handle. The old scale goes before a new one
      // comes, so two runs don't add up: Enemy at 0.5 and then at 0.2 leaves 0.2 alone, and Enemy
      // at 1 afterwards removes that and sets nothing.
      battle.TimeScale->RemoveTimeScale(Board().Get<int>(name));
      if (timeScale != 1) Board().Set(name, battle.TimeScale->SetTimeScale(team, timeScale));
    }
  }
};
REGISTER_MIXED_RECORD(NcEventTimeScale);

}  // namespace
}  // namespace Korvane
