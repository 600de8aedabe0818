#pragma once

#include <deque>

#include "data/enums/server_enums.h"
#include "data/packets/reward_packets.h"
#include "engine/reflect/type.h"

namespace Korvane {

// Today's entries of one group of worlds.
struct WorldChallengeCountPacket {
  FIELDS((int, WorldGroupId), (uint8_t, EnterableCount), (bool, IsChargeByAd))
};

struct GainStarByStagePacket {
  FIELDS((int, WorldId), (std::deque<bool>, GainStars))  // one for each clear mission of the world
};

struct GloomriftWorldGainStarDataPacket {
  FIELDS((int, WorldGroupId), (std::vector<GainStarByStagePacket>, Data), (uint8_t, GainRewardStep))
};

struct RoomLayoutPacket {
  FIELDS((uint8_t, StageNum), (uint8_t, RoomNum), (Korvane::RoomType, RoomType))
};

// One offer of skills to choose from. `UniqueKey` goes back with the choice.
struct SelectSkillBoardPacket {
  FIELDS((int, UniqueKey), (BattleSkillGetCauseType, CauseType), (int, EventId), (int, GradeUp),
         (int, PickCount), (std::vector<int>, SelectableSkillIds))
};

struct BattleSkillPacket {
  FIELDS((int, SkillId), (uint8_t, Level), (uint8_t, Grade))
};

struct BattleRevenantPacket {
  FIELDS((int64_t, RevenantIdx), (int, RevenantId), (int, HP), (int, MaxHP), (bool, IsMain))
};

// The fight in one room, as it ends. `GainPoint` is the run's points or, where it has none, the room's soul.
struct BattleInfoPacket {
  FIELDS((std::vector<BattleRevenantPacket>, BattleRevenants), (int, HitCount), (int, MonsterKillCount),
         (int, BossKillCount), (int, GainPoint), (int64_t, PlayTime))
};

struct ClearDurirudeWorldPacket {
  FIELDS((int, BestScore), (int64_t, BestPlayTime), (int, WorldId))
};

struct MyDurirudeRankingPacket {
  FIELDS((DurirudeRankingType, RankingType), (int64_t, TopRankingPer), (int64_t, Rank), (int64_t, Score))
};

struct MyPrevDurirudeRankingPacket {
  FIELDS((std::vector<RewardPacket>, RewardData), (DurirudeRankingType, RankingType),
         (int64_t, TopRankingPer), (int64_t, Rank), (int64_t, Score))
};

struct UserDurirudeRankingPacket {
  FIELDS((int64_t, AccountIdx), (std::string, Nickname), (int, MainRevenantId), (int, SubRevenantId),
         (DurirudeRankingType, RankingType), (int64_t, TopRankingPer), (int64_t, Rank), (int64_t, Score))
};

}  // namespace Korvane
