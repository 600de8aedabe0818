/*
 * Finds the reward tier that a standing earns and writes ranks and tiers as text. Running and
 * finished seasons share one search and differ only in the share they pass to it. StandingAmong
 * brings both kinds of standings into one form, so the same search and views serve either.
 */
#include "popups/rankings/ranking_tiers.h"

#include "common/localization/localize.h"

namespace Korvane {
namespace {

RankingTier FindTier(const UserDurirudeRankMyInfo& standing, int64_t share) {
  if (standing.MyRank == 0) return nullptr;
  // The first tier that covers the player wins, so the rows have to run from the narrowest limit
  // to the widest. With rank limits 1 and 10, rank 7 fails the first and takes the second.
  for (auto& tier : TiersOf(standing.RankingType))
    if ((IsShareTier(tier) ? share : standing.MyRank) <= tier->RankingValue) return tier;
  return nullptr;
}

}  // namespace

std::vector<RankingTier> TiersOf(E_RankingType type) {
  auto rows = DurirudeRankingRewardMaster::Where<&DurirudeRankingRewardMaster::RankingType>(EnumName(type));
  return {rows.begin(), rows.end()};
}

bool IsShareTier(const RankingTier& tier) {
  return tier && tier->RankingRewardType == EnumName(E_RankingRewardType::Percent);
}

// The server rounds shares down, so who now stands at 10 % may be just outside the best 10 %.
RankingTier TierOf(const UserDurirudeRankMyInfo& standing) {
  // A share of 10 is tested as 11, so it misses a tier with limit 10 and falls to the next wider
  // one.
  return FindTier(standing, standing.TopRankingPer + 1);
}

RankingTier TierOfResult(const UserDurirudeRankMyInfo& result) {
  return FindTier(result, result.TopRankingPer);
}

std::string RankText(int64_t rank) {
  return rank == 0 ? "-" : Localize::Get("UI_WORLD_DURIRUDE_TXT_CURRENT_RANGKING", {rank});
}

// The tier must not be null: IsShareTier would answer false and the next step would read it.
std::string TierText(const RankingTier& tier) {
  if (!IsShareTier(tier)) return RankText(tier->RankingValue);
  // A running share of 100 is tested as 101, which only a limit above 100 can cover. Such a limit
  // still reads as 100.
  return Localize::Get("UI_WORLD_DURIRUDE_TXT_RANKING_GROUP", {std::min(tier->RankingValue, 100)});
}

UserDurirudeRankMyInfo StandingAmong(const std::vector<UserDurirudeRankMyInfo>& standings,
                                     E_RankingType type) {
  auto found = std::ranges::find(standings, type, &UserDurirudeRankMyInfo::RankingType);
  return found == standings.end() ? UserDurirudeRankMyInfo{.RankingType = type} : *found;
}

UserDurirudeRankMyInfo StandingAmong(const std::vector<MyPrevDurirudeRankingPacket>& results,
                                     E_RankingType type) {
  // The result's values are given by position, so they have to follow the field order of
  // UserDurirudeRankMyInfo.
  for (auto& result : results)
    if (static_cast<E_RankingType>(result.RankingType) == type)
      return {type, result.TopRankingPer, result.Rank, result.Score};
  return {.RankingType = type};
}

}  // namespace Korvane
