#pragma once

#include "userdata/seasons/user_durirude_model.h"

namespace Korvane {

using RankingTier = Row<DurirudeRankingRewardMaster>;

// What a ranking pays: first the tiers of single ranks, then those of shares of all players.
std::vector<RankingTier> TiersOf(E_RankingType type);
// The tier of a running season that is his for sure, and the one in which he ended the last season. Null for a
// player without a rank, and where no tier covers him.
RankingTier TierOf(const UserDurirudeRankMyInfo& standing);
RankingTier TierOfResult(const UserDurirudeRankMyInfo& result);
bool IsShareTier(const RankingTier& tier);

// "Rank 3", or "-" for none.
std::string RankText(int64_t rank);
// "Rank 3" or "Top 10%".
std::string TierText(const RankingTier& tier);

// The player's standing in that ranking; without a rank where he has none.
UserDurirudeRankMyInfo StandingAmong(const std::vector<UserDurirudeRankMyInfo>& standings,
                                     E_RankingType type);
UserDurirudeRankMyInfo StandingAmong(const std::vector<MyPrevDurirudeRankingPacket>& results,
                                     E_RankingType type);

}  // namespace Korvane
