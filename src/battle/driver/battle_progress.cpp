/*
 * Turns the run's soul total into a level, a level cap and a progress fraction, and describes the
 * current battle room's goal for display. No level is stored here: each query walks the soul table
 * from its start through one shared helper, so the level and the fraction rest on the same
 * thresholds. The goal text takes its counts from the enemy manager, the party or the room,
 * depending on the kind of goal. Some queries may come before the party or the stage exists, hence
 * the null checks.
 */
#include "battle/characters/go_character_hero.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/skills/hero_skill_manager.h"
#include "battle/stage/enemy_manager.h"
#include "battle/stage/stage_manager.h"
#include "common/localization/localize.h"
#include "data/run/data_stage_room_battle.h"
#include "data/run/data_world.h"
#include "engine/core/text.h"
#include "master/mode_masters.h"
#include "master/run_masters.h"

// How far the run and its rooms are.
namespace Korvane {
namespace {

struct SoulLevel {
  int Level;
  int GainExp;  // to the next one
};

// Brings both master tables into one shape and keeps their row order, which ReachedLevels needs to
// be ascending.
std::vector<SoulLevel> SoulLevels(bool isInvasion) {
  std::vector<SoulLevel> levels;
  if (isInvasion) {
    for (auto& row : InvasionSoulLevelMaster::GetList()) levels.push_back({row->Level, row->GainExp});
  } else {
    for (auto& row : SoulLevelMaster::GetList()) levels.push_back({row->Level, row->GainExp});
  }
  return levels;
}

// The levels that so much soul reaches.
std::vector<SoulLevel> ReachedLevels(bool isInvasion, int soul) {
  std::vector<SoulLevel> reached;
  int needed = 0;
  for (auto& level : SoulLevels(isInvasion)) {
    // A threshold counts as reached when it is met exactly. With gains of 10, 20 and 30, a soul of
    // 10 passes 0 and 10 but not 30, so two levels are returned. Zero soul still reaches the first
    // level; negative soul reaches none.
    if (soul < needed) break;
    reached.push_back(level);
    needed += level.GainExp;
  }
  return reached;
}

}  // namespace

int BattleManager::GetSoulLevel(int soul) const {
  auto reached = ReachedLevels(IsInvasion(), soul);
  return reached.empty() ? 0 : std::min(reached.back().Level, GetMaxLevel());
}

int BattleManager::GetMaxLevel() const {
  int max = 0;
  for (auto& level : SoulLevels(IsInvasion())) max = std::max(max, level.Level);
  auto* hero = PlayerManager ? PlayerManager->ControlHero() : nullptr;
  // Only the first skill of this type raises the cap; further ones aren't added up.
  if (hero && hero->HeroSkillManager)
    for (auto& skill : hero->HeroSkillManager->Skills())
      if (skill->SkillType == E_HeroSkillType::SoulLevelMaxUp) return max + skill->Master->Param1;
  return max;
}

float BattleManager::GetCurrentExpRate(int soul) const {
  auto reached = ReachedLevels(IsInvasion(), soul);
  // A level without a next one has no gain to divide by, so its rate is 0.
  if (reached.empty() || reached.back().GainExp <= 0) return 0;
  int before = 0;
  // The last reached level is left out of the sum. With gains of 10, 20 and 30, a soul of 15 has
  // 10 behind it and gives (15 - 10) / 20 = 0.25.
  for (size_t i = 0; i + 1 < reached.size(); ++i) before += reached[i].GainExp;
  return static_cast<float>(soul - before) / static_cast<float>(reached.back().GainExp);
}

void BattleManager::ResetRelicShopSkillIds() {
  RelicShopSkillIds.clear();
  SaveRelicShopData();
}

void BattleManager::ResetRelicShopData() {
  RelicShopSkillIds.clear();
  _relicShopCount = 0;
}

// ── The room's goal ──

auto BattleManager::GetTargetInfo() const -> TargetInfo {
  auto* room = DataMap ? dynamic_cast<DataStageRoomBattle*>(DataMap->CurrentRoom.get()) : nullptr;
  if (!room) return {};
  auto goal = room->ClearConditionType;
  // The enumerator's name is part of the text key, so renaming one needs a matching key.
  TargetInfo info{.Title = Localize::Get("UI_WORLD_BATTLE_CLEARCONDITION_" + ToUpper(EnumName(goal))),
                  .RemainTime = static_cast<float>(room->Master->Timeout) - RoomTimer};
  using Goal = E_BattleClearConditionType;
  // Waves show their number in the title and leave Progress unset. The index starts at 0, so index
  // 0 of 3 waves is shown as 1 and 3.
  if (goal == Goal::WaveBattle && !room->Waves.empty()) {
    info.Title = Localize::Get("UI_WORLD_BATTLE_CLEARCONDITION_WAVEBATTLE",
                               {room->CurrentWaveIndex + 1, room->Waves.size()});
    return info;
  }
  // No value means that the goal isn't counted, which hides the progress; a count of 0 is still
  // shown.
  auto done = [&]() -> std::optional<int> {
    switch (goal) {
      case Goal::KillCount:
      case Goal::ProgressKillCount:
        return EnemyManager->KillCount();
      case Goal::BossKillCount:
        return EnemyManager->BossKillCount();
      case Goal::AttackHitCount:
        return EnemyManager->AttackHitCount();
      case Goal::ChargeAttackHitCount:
        return EnemyManager->ChargeAttackHitCount();
      case Goal::ChargeAttackKillCount:
        return EnemyManager->ChargeAttackKillCount();
      case Goal::TagAttackKillCount:
        return EnemyManager->TagAttackKillCount();
      case Goal::ChargeAttackCount:
        return PlayerManager ? PlayerManager->ChargeAttackCount() : 0;  // the title comes before the party
      case Goal::TagCount:
        return PlayerManager ? PlayerManager->TagSkillCount() : 0;
      case Goal::Collect:
        return room->ObjectiveCount;
      default:
        return std::nullopt;
    }
  }();
  int count = room->TargetConditionCount;
  // A target of 0 stands for all the stage's enemies. If that is 0 too, no progress is given.
  if (count == 0 && Stage) count = Stage->GetTotalEnemyCount();
  if (done && count > 0)
    info.Progress = Localize::Get("UI_BATTLE_RESULT_TXT_POPUP_STOREHOUSE_KILL_COUNT_VALUE", {*done, count});
  return info;
}

}  // namespace Korvane
