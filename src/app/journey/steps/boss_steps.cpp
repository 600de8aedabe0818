/*
 * Adds a step that keeps a boss alive for a set number of seconds so that its attacks can be
 * watched and pictured. It waits for a living boss whose AI has started, then makes the hero and
 * the field's enemies invincible. Once a second the shield is lifted for one measured blow. The
 * step fails if the boss falls early or shoots fewer than twice.
 */
#include "app/journey/step.h"
#include "battle/characters/character_animation.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/stage/enemy_manager.h"

namespace Korvane {
namespace {

GoCharacterEnemy* FightingBoss() {
  auto battle = BattleManager::Instance();
  if (!battle || !battle->EnemyManager) return nullptr;
  for (auto& enemy : battle->EnemyManager->FieldEnemies())
    if (enemy && enemy->IsBoss() && enemy->IsStartAI && !enemy->IsDie()) return enemy.Get();
  return nullptr;
}

// Against pets and relics, which fight on by themselves.
void ShieldEnemies(bool isOn) {
  for (auto& enemy : BattleManager::Instance()->EnemyManager->FieldEnemies())
    if (enemy) enemy->SetEventInvincibility(isOn);
}

Task<> PictureBoss(Step step, std::string name, int second) {
  // The step is this coroutine's own copy, so new words here leave the caller's step as it was.
  step.words = {"picture", fmt::format("{}-{:02}.png", name, second)};
  co_await FormOf(step.words).play(step);
}

// A strong team fells a boss before it has shown its moves. Here the hero only stands there, unhurt, while
// the boss loses nine tenths of its health bit by bit.
Task<> OutlastBoss(Step step) {
  co_await step.WaitFor([] { return FightingBoss() != nullptr; });
  LifePtr<GoCharacterEnemy> boss = FightingBoss();
  auto players = BattleManager::Instance()->PlayerManager;
  Ptr hero = players->ControlHero();
  hero->ControlOff();
  hero->SetInvincibilityMode(true);
  ShieldEnemies(true);
  int attacks = 0, seconds = step.Integer(2);
  // Counts by reference, so the subscription must end before the counter does; being declared
  // after it, it is destroyed first.
  ScopedSubscription shots = boss->Animation()->OnShootEvent.Subscribe([&attacks](auto&) { ++attacks; });
  for (int second = 1; second <= seconds; ++second) {
    co_await Delay(1);
    // The boss can vanish during the delay, hence the test of the pointer before its use.
    if (!boss || boss->IsDie()) step.Fail("the boss fell early");
    ShieldEnemies(false);
    float share = 0.9f / static_cast<float>(seconds);
    // Health lost in other ways counts towards the fall. With 30 seconds a share is 0.03, so at
    // second 10 the line is 0.7, and a boss already at 0.65 is spared the blow.
    if (boss->Status()->GetHpInfo().Rate > 1 - share * static_cast<float>(second))
      boss->ForceDamage(static_cast<int>(share * static_cast<float>(boss->Status()->MaxHp())),
                        {E_DamageType::Unknown}, false, E_ElementType::Neutral);
    // After the last second the shield stays off.
    ShieldEnemies(second < seconds);
    if (second % 11 == 0) co_await PictureBoss(step, boss->DataEnemy()->Master->Key, second);
  }
  if (attacks < 2) step.Fail("the boss hardly attacked");
  hero->SetInvincibilityMode(false);
  players->ControlOn(false);
}

[[maybe_unused]] const bool bossSteps = AddSteps({{"outlast boss NUMBER", &OutlastBoss, 30}});

}  // namespace
}  // namespace Korvane
