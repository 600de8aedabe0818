/*
 * Shows how last season ended and how far the player has risen in the running one. Each popup
 * picks the standing of either ranking with StandingAmong and hands it to a view of its own. A
 * ranking in which he has none arrives as a standing without a rank, so the views need no case for
 * a missing one.
 */
#include "popups/rankings/popup_durirude_results.h"

namespace Korvane {

REGISTER_COMPONENT(DurirudeResultView);
REGISTER_COMPONENT(PopupDurirudeReward);
REGISTER_COMPONENT(DurirudeRiseView);
REGISTER_COMPONENT(PopupDurirudeRankUpdate);

void DurirudeResultView::Initialize(const UserDurirudeRankMyInfo& result,
                                    const std::vector<Reward>& rewards) {
  Ui::Text(_point, result.Point);
  Ui::Text(_rank, RankText(result.MyRank));
  // The season is over, so the share counts as it stands, without the margin that TierOf adds.
  auto tier = TierOfResult(result);
  Ui::ShowBlockOf(_group, IsShareTier(tier));
  // TierText reads the tier, so null has to be skipped; the block is already hidden then.
  if (tier) Ui::Text(_group, TierText(tier));
  Ui::Rewards(_rewards, rewards);
}

Task<> PopupDurirudeReward::ShowAsync(Shared<UserDurirudeModel> model, std::vector<Reward> cumulativeRewards,
                                      std::vector<Reward> bestRewards) {
  _accum->Initialize(StandingAmong(model->PrevRankMyInfos, E_RankingType::PointStack), cumulativeRewards);
  _record->Initialize(StandingAmong(model->PrevRankMyInfos, E_RankingType::Record), bestRewards);
  co_await ShowAndWaitAsync();
}

void DurirudeRiseView::Initialize(const UserDurirudeRankMyInfo& before, const UserDurirudeModel& current) {
  // Decided for each ranking alone, so one view can be hidden while the other shows a rise.
  Ui::Show(this, current.IsRankUp(before));
  auto now = StandingAmong(current.RankMyInfos, before.RankingType);
  Ui::Text(_rank, fmt::format("{}<style=pantheonrank>{}</style>", now.MyRank,
                              Localize::Get("UI_WORLD_DURIRUDE_TXT_CURRENT_RANGKING_1")));
  // A rise makes the number smaller: from 12 to 5 shows 7. Without an earlier rank the difference
  // would be 0 - 5, so a dash stands there.
  Ui::Text(_rankUp, before.MyRank == 0 ? "-" : std::to_string(before.MyRank - now.MyRank));
  Ui::Text(_point, now.Point);
  Ui::Text(_pointUp, now.Point - before.Point);
}

// The two models have to be separate snapshots; one model passed twice would show no gain.
Task<> PopupDurirudeRankUpdate::ShowAsync(Shared<UserDurirudeModel> prev, Shared<UserDurirudeModel> current) {
  _accum->Initialize(StandingAmong(prev->RankMyInfos, E_RankingType::PointStack), *current);
  _record->Initialize(StandingAmong(prev->RankMyInfos, E_RankingType::Record), *current);
  co_await ShowAndWaitAsync();
}

}  // namespace Korvane
