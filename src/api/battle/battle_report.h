#pragma once

#include "api/common/reward_intake.h"
#include "data/characters/data_character_hero.h"
#include "data/packets/battle_packets.h"
#include "data/run/data_world.h"
#include "data/run/world_clear_mission.h"

namespace Api::Battle {

// What the battle tells when a room or the run is over.
struct BattleReport {
  BattleRevenantPacket Main;                // the controlled hero
  std::optional<BattleRevenantPacket> Sub;  // none in a party of one
  int WorldId = 0;
  Shared<DataStageRoomBase> Room;
  std::shared_ptr<DataWorldClearMission> ClearMission;  // null where the world has no stars
  float BattleTime = 0;                                 // in this room, in seconds
  int DamageCount = 0;                                  // hits that the heroes took in it
  int EnemyKillCount = 0;
  int BossKillCount = 0;
  int Point = 0;       // of the run
  int ResultSoul = 0;  // counts where there are no points
};

// The part of a run that the server decides when a room is entered. The run's own record derives from it.
struct RunState {
  Shared<DataCharacterHero> DataHero;
  Shared<DataCharacterHero> DataHeroSub;  // null for a party of one
  Shared<Korvane::DataWorld> DataWorld;
  std::vector<SelectSkillBoardPacket> SelectableSkillBoards;
  int FieldDropCount = 0;
  int RelicShopRefreshCount = 0;
  int ContinueCount = 0;
};

namespace ClearRoom {
// What the result popup shows. The level and the experience are the account's.
struct Reward {
  int RewardCoin = 0;
  int Level = 0;
  int PrevExp = 0;
  int Exp = 0;
  int ExpAdd = 0;
  int LevelUpCount = 0;
  Korvane::Reward FirstClearItem;
  RewardList Rewards;
  RewardList RankUpItems;  // for new levels
};
}  // namespace ClearRoom

// What a clear or a sweep has paid. All of it is credited; shown are the rewards of `cause` and, apart from
// them, those for new levels.
struct PaidRewards {
  PaidRewards(const std::vector<RewardPacket>& packets, CauseType cause, AccountPtr account = nullptr);
  // The levels and the experience, from what they were before.
  void TellExperience(ClearRoom::Reward& result) const;

  RewardList Shown;
  RewardList LevelUps;

 private:
  int _levelBefore = 0, _expBefore = 0;
};

}  // namespace Api::Battle
