#include "battle/ai/tree_node.h"
#include "battle/characters/character_animation.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/driver/battle_manager.h"
#include "battle/driver/battle_time_scale_controller.h"
#include "battle/hud/battle_ui.h"
#include "battle/hud/hero_tag_buttons_view.h"
#include "battle/party/player_manager.h"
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
  void OnStarted() final {
    if (auto battle = BattleManager::Instance()) Do(*battle);
    End();
  }
};

#define EVENT_TASK(Self, fields, action)                                  \
  struct Self final : EventTask {                                         \
    MIXED_RECORD(Self)                                                    \
   fields protected : void Do(BattleManager& battle) override { action; } \
  };                                                                      \
  REGISTER_MIXED_RECORD(Self)

GoCharacterHero& HeroOf(BattleManager& battle) { return *battle.PlayerManager->ControlHero(); }

struct NcTutorialAnimatorParameters final : EventTask {
  MIXED_RECORD(NcTutorialAnimatorParameters)
  FIELDS((int, TutorialType), (bool, EventTrigger))
 protected:
  void Do(BattleManager& battle) override {
    if (TutorialType != 0) battle.UI->SetAnimatorTutorialType(TutorialType);
    if (EventTrigger) battle.UI->SetAnimatorTutorialEvent();
  }
};
REGISTER_MIXED_RECORD(NcTutorialAnimatorParameters);

EVENT_TASK(NcTutorialBlocker, FIELDS((bool, Enable, true)), battle.UI->SetTutorialBlocker(Enable));

struct NcTutorialChargeAttack final : EventTask {
  MIXED_RECORD(NcTutorialChargeAttack)
 protected:
  void Do(BattleManager& battle) override {
    auto& hero = HeroOf(battle);
    hero.UpdateCharge(false);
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
    _ready.Dispose();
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
    Board().Set("enemy", enemies.empty() ? Ptr<Object>() : Ptr(enemies.front()->Host()));
    battle.UI->InitializeTutorialInfoView(TitleKey, DescriptionKey, GoalDescriptionKey, ShowCount);
  }
};
REGISTER_MIXED_RECORD(NcTutorialInfoInitialize);

struct NcWaitForTagSkill final : ActionTask {
  MIXED_RECORD(NcWaitForTagSkill)
 protected:
  void OnStarted() override {
    InputBlockController::ForceRelease();
    auto& players = *BattleManager::Instance()->PlayerManager;
    auto* hero = players.SubHero() ? players.SubHero() : players.ControlHero();
    _tag = hero->OnTagSkill.Subscribe([this](Unit) { End(); });
  }
  void OnStopped() override { _tag.Dispose(); }

 private:
  Subscription _tag;
};
REGISTER_MIXED_RECORD(NcWaitForTagSkill);

// ── Events ──

EVENT_TASK(NcEventEnemyInvincible, FIELDS((bool, enableInvincibility, true)),
           for (auto& enemy : battle.EnemyManager->FieldEnemies())
               enemy->SetEventInvincibility(enableInvincibility));
EVENT_TASK(NcEventLockChargeAttack, FIELDS((bool, lockChargeAttack, true)),
           battle.PlayerManager->DisableCharge = lockChargeAttack);
EVENT_TASK(NcEventLockTagButton, FIELDS((bool, lockTagButton, true)),
           auto& tags = *battle.UI->TagButtonView();
           lockTagButton ? tags.Lock() : tags.Unlock());
EVENT_TASK(NcEventPlayerControl, FIELDS((bool, enableControl, true)),
           if (enableControl) battle.PlayerManager->ControlOn(battle.PlayerManager->DisableCharge);
           else HeroOf(battle).ControlOff());
EVENT_TASK(NcEventStartBattle, , );

// Slows a side, or with 1 lets it go again.
struct NcEventTimeScale final : EventTask {
  NESTED_ENUM(E_TargetTeam, All, Enemy, Player, Neutral);
  MIXED_RECORD(NcEventTimeScale)
  FIELDS((E_TargetTeam, targetTeam), (float, timeScale, 1.0f))
 protected:
  void Do(BattleManager& battle) override {
    for (auto team : EnumValues<E_Team>()) {
      auto name = EnumName(team);
      if (targetTeam != E_TargetTeam::All && EnumName(targetTeam) != name) continue;
      if (timeScale == 1)
        battle.TimeScale->RemoveTimeScale(Board().Get<int>(name));
      else
        Board().Set(name, battle.TimeScale->SetTimeScale(team, timeScale));
    }
  }
};
REGISTER_MIXED_RECORD(NcEventTimeScale);

}  // namespace
}  // namespace Korvane
