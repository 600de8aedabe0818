/*
 * Picks the game over text from the damage types a hero took last. Table rows are tried by
 * ascending Priority, and the first whose key names one of those types decides; the boss row's
 * text also gets the name of the first boss among the spawned enemies.
 */
#include "battle/driver/game_over_analyzer.h"

#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/room/battle_manager.h"
#include "battle/stage/enemy_manager.h"
#include "common/localization/localize.h"
#include "master/battle_masters.h"

namespace Korvane {
namespace {

std::string NameOfBoss() {
  for (auto& enemy : BattleManager::Instance()->EnemyManager->SpawnedEnemies())
    if (enemy && enemy->IsBoss()) return std::string(enemy->DataEnemy()->Master->Name);
  return {};
}

}  // namespace

std::string BattleGameOverAnalyzer::Analyze(const GoCharacterHero& hero) {
  auto all = GameOverTextMaster::GetList();
  std::vector<Row<GameOverTextMaster>> rows(all.begin(), all.end());
  std::ranges::stable_sort(rows, {}, [](auto& row) { return row->Priority; });
  for (auto& row : rows) {
    auto type = TryParseEnum<E_DamageType>(row->Key);
    auto& last = hero.LastDamageTypes;
    // A key that is no E_DamageType is passed over, not an error.
    if (!type || std::ranges::find(last, *type) == last.end()) continue;
    return type == E_DamageType::Boss ? Localize::Get(row->TextKey, {NameOfBoss()}) : std::string(row->Text);
  }
  // Also reached when LastDamageTypes is empty.
  auto unknown = GameOverTextMaster::GetOrDefault(EnumName(E_DamageType::Unknown));
  return unknown ? std::string(unknown->Text) : std::string();
}

}  // namespace Korvane
