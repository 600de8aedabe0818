/*
 * Fills the function slots through which other layers ask about a battle, so that they needn't
 * know its classes. ConnectBattleHooks sets the slots once, and each answer looks the battle up
 * anew when it is called. Progress, Summary and the abandoning go through Running, which also
 * wants a hero under control; the other two check only what they use. Without a battle the answers
 * are empty, zero or false.
 */
#include "battle/characters/go_character_hero.h"
#include "battle/driver/battle_event_collector.h"
#include "battle/driver/game_over_analyzer.h"
#include "battle/driver/scene_param.h"
#include "battle/hooks.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "common/hooks.h"
#include "core/analytics/battle_summary.h"
#include "core/session/session.h"
#include "core/sound/sound_manager.h"
#include "data/run/data_world.h"
#include "data/run/world_clear_mission.h"
#include "data/skills/data_hero_skill.h"
#include "data/skills/status_skill_manager.h"
#include "userdata/seasons/user_season_pass_model.h"

// What lower layers ask of the running battle.
namespace Korvane {
namespace {

// Beyond the battle itself it asks for the collector, the players and a controlled hero, because
// the callers dereference all three unchecked.
BattleManager* Running() {
  auto battle = BattleManager::Instance();
  return battle && battle->EventCollector && battle->PlayerManager && battle->PlayerManager->ControlHero()
             ? battle.Get()
             : nullptr;
}

std::optional<BattleProgress> Progress() {
  auto* battle = Running();
  if (!battle) return std::nullopt;
  auto& counts = *battle->EventCollector;
  // Then the world's current room is the one behind it.
  bool isBesidePortal = battle->DataMap != battle->DataWorld->CurrentMap;
  // A clear beside the portal must not pass for a clear of the world's current room, so both
  // conditions have to hold.
  return BattleProgress{.World = battle->DataWorld,
                        .IsRoomClear = battle->IsRoomClear && !isBesidePortal,
                        .ChargeStartCount = counts.ChargeStartCount,
                        .TagCount = counts.TagCount,
                        .ReviveCount = counts.ReviveCount,
                        .PlayerDamageCount = counts.PlayerDamageCount,
                        .BattleTimeSec = counts.BattleTimeSec,
                        .HpRates = counts.HpRates(*battle->PlayerManager)};
}

// The battle counts the refreshes that are left: 3 granted and 1 left make 2 used. Should more be
// left than were granted, the result is 0, not a negative number.
int UsedRelicShopRefreshes(const BattleManager& battle) {
  int granted = SceneParam::GrantedRelicShopRefreshes(UserSeasonPassUseCase().GetInfo()->IsOpenPaidPass);
  return std::max(granted - battle.RelicShopRefreshCount, 0);
}

BattleSummary Summary() {
  auto* battle = Running();
  if (!battle) return {};
  auto& players = *battle->PlayerManager;
  auto& counts = *battle->EventCollector;
  BattleSummary summary{.WorldId = battle->DataWorld->WorldId,
                        .Main = players.ControlHero()->DataHero,
                        .Sub = players.SubHero() ? players.SubHero()->DataHero : nullptr,
                        .PickItems = battle->SceneParam()->PickItems,
                        .PlayTimeSec = counts.PlayTimeSec,
                        .NormalHitCount = counts.NormalHitCount,
                        .ChargeStartCount = counts.ChargeStartCount,
                        .TagCount = counts.TagCount,
                        .RelicShopRefreshCount = UsedRelicShopRefreshes(*battle),
                        .SoulLevel = battle->GetCurrentLevel(),
                        .SoulTotal = battle->Soul()};
  for (auto& skill : players.SelectSkills()) summary.SkillNames.push_back(skill->Name());
  // A hint is given only for a defeat: everyone has fallen, or one has and no automatic tag can
  // bring in the other.
  if (players.IsAllDie() || (players.IsAnyDie() && !players.IsAutoTagAvailable()))
    summary.DefeatHint = BattleGameOverAnalyzer::Analyze(*players.ControlHero());
  return summary;
}

// Doesn't use Running, so picked skills are counted even while no hero is under control.
int CountPickedSkills() {
  auto battle = BattleManager::Instance();
  return battle && battle->PlayerManager ? static_cast<int>(battle->PlayerManager->SelectSkills().size()) : 0;
}

}  // namespace

void ConnectBattleHooks() {
  ConnectCommonHooks();
  PickedSkillCount = &CountPickedSkills;
  CurrentBattleProgress = &Progress;
  DescribeBattle = &Summary;
  SoundManager::Instance().IsBattleDecided = [] {
    // Captures nothing and asks for the instance on each call, so the slot stays valid from one
    // battle to the next.
    auto battle = BattleManager::Instance();
    return battle && (battle->GaveUp() || battle->IsGameOver || battle->IsTimeOut);
  };
  Session::AbandonBattle = [] {
    if (auto* battle = Running()) battle->Abandon();
  };
}

}  // namespace Korvane
