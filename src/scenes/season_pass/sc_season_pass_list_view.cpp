/*
 * Turns the season's levels into row data and fills the scrolling list with it. The data of all
 * rows is computed up front from the pass info and the level models; each row then draws its part
 * and gets its taps bound. Nothing is claimed or bought here: a tap goes out through a subject,
 * for a reward with a copy of it as it was when the row was filled. A change of the pass therefore
 * shows after another Initialize.
 */
#include "scenes/season_pass/sc_season_pass_list_view.h"

#include "data/config/global_config.h"
#include "master/reward_masters.h"
#include "ui/status/season_pass_info_view.h"

namespace Korvane {

REGISTER_COMPONENT(ScSeasonPassListViewItem);
REGISTER_COMPONENT(ScSeasonPassListView);

namespace {

// Not open wins over claimed, so without the paid pass a paid reward is locked whatever its claim
// flag says.
PassRewardState PassStateOf(bool isOpen, bool isClaimed) {
  if (!isOpen) return PassRewardState::Locked;
  return isClaimed ? PassRewardState::Claimed : PassRewardState::Claimable;
}

SeasonPassViewData PassRowOf(const UserSeasonPassInfoModel& info, const UserSeasonPassModel& level,
                             bool isLast) {
  // With rows 1 to 31, row 31 opens together with level 30. Its paid state follows the count of
  // waiting rewards instead of the claim flag: at 0 it reads as claimed, at 1 it is claimable
  // again.
  bool isOpened = info.IsOpened(isLast ? level.Level - 1 : level.Level);
  bool isPaidClaimed = isLast ? level.RepeatRewardCount < 1 : level.IsGainRewardPaid;
  return {.Level = level.Level,
          .IsOpened = isOpened,
          .ShowUnlockButton = level.Level == info.CurrentLevel + 1 && (!isLast || info.IsOpenPaidPass),
          .Free = {.Level = level.Level,
                   .State = PassStateOf(isOpened, level.IsGainReward),
                   .RewardGroup = level.MasterNormal && !isLast ? level.MasterNormal->RewardGroupKey : 0},
          .Paid = {.Level = level.Level,
                   .IsPaidReward = true,
                   .IsRepeatReward = isLast,
                   .State = PassStateOf(isOpened && info.IsOpenPaidPass, isPaidClaimed),
                   .RewardGroup = level.MasterPaid ? level.MasterPaid->RewardGroupKey : 0},
          .RepeatRewardCount = level.RepeatRewardCount,
          .RepeatProgress = isLast && isOpened ? SeasonPassInfoView::GetFillAmount(info) : 0};
}

void ShowPassReward(const Ptr<RewardIconView>& view, const Ptr<UITypeSetting>& looks,
                    const SeasonPassRewardData& data) {
  Ui::Look(looks, data.State);
  if (!view) return;
  // A group may hold several rewards; the icon stands for the first.
  auto row = RewardMaster::First<&RewardMaster::GroupKey>(data.RewardGroup);
  if (auto* icon = view->Initialize(RewardMasterExtension::ToRewardBase(row), RewardTap::Nothing))
    icon->SetRedDot(data.State == PassRewardState::Claimable);
}

}  // namespace

// Expects the levels in ascending order, since the last element is taken for the repeating reward.
// An empty vector gives no rows.
std::vector<SeasonPassViewData> SeasonPassViewData::Of(
    const UserSeasonPassInfoModel& info, const std::vector<UserSeasonPassUseCase::ModelPtr>& levels) {
  std::vector<SeasonPassViewData> rows;
  for (auto& level : levels) rows.push_back(PassRowOf(info, *level, level == levels.back()));
  return rows;
}

SeasonPassUnlockData SeasonPassUnlockData::FromConfig() {
  // Without a config the defaults of SeasonPassConfig apply, and a currency name that doesn't
  // parse becomes Moonstone. The price on the row and the presenter's check of the balance both
  // come from here, so they agree.
  auto cost =
      GlobalConfigMaster::GetDataAtJson<SeasonPassConfig>().value_or(SeasonPassConfig()).LevelUnLockCost;
  return {TryParseEnum<GoodsType>(cost.GoodsType).value_or(GoodsType::Moonstone), cost.NeedValue};
}

void ScSeasonPassListViewItem::UpdateData(const SeasonPassViewData& data) {
  bool isLast = data.Paid.IsRepeatReward;
  Ui::Look(_kind, !isLast);
  Ui::Text(_levelText, isLast ? "∞" : std::to_string(data.Level));
  Ui::Look(_openSlider, data.IsOpened ? 1 : 0);
  ShowPassReward(_normalReward, _normalGetCheck, data.Free);
  ShowPassReward(_paidReward, _paidGetCheck, data.Paid);
  Ui::ShowBlockOf(_paidAccumText, isLast && data.IsOpened);
  Ui::Text(_paidAccumText, data.RepeatRewardCount);
  if (_paidRepeatSlider) _paidRepeatSlider->Set(data.RepeatProgress);
  Ui::Show(_unlockButton, data.ShowUnlockButton);
  if (!data.ShowUnlockButton) return;
  auto price = SeasonPassUnlockData::FromConfig();
  Ui::Price(_unlockButton, price.Currency, price.UnlockCost);
}

void ScSeasonPassListView::Initialize(const UserSeasonPassInfoModel& info,
                                      const std::vector<UserSeasonPassUseCase::ModelPtr>& models,
                                      bool reposition) {
  auto rows = SeasonPassViewData::Of(info, models);
  auto fill = [this](ScSeasonPassListViewItem& row, const SeasonPassViewData& data) { FillRow(row, data); };
  // Rows count from 0: if levels start at 1 and the player is at 4, index 5 is the row of level 6.
  // With 31 rows it stops at 30.
  int ahead =
      std::min(info.CurrentLevel + 1, static_cast<int>(rows.size()) - 1);  // the row after the next level
  if (reposition)
    _list->Show<ScSeasonPassListViewItem>(std::move(rows), fill, ahead);
  else
    _list->Replace<ScSeasonPassListViewItem>(std::move(rows), fill);
}

void ScSeasonPassListView::FillRow(ScSeasonPassListViewItem& row, const SeasonPassViewData& data) {
  row.Host().SetName(fmt::format("Level{}", data.Level));
  // Before the taps, which are bound to what the reward views show once they are filled.
  row.UpdateData(data);
  auto claimOnTap = [this](const Ptr<RewardIconView>& view, const SeasonPassRewardData& reward) {
    if (view) OnTap(view->Shown(), this, [this, reward] { OnClickReward.Publish(reward); });
  };
  claimOnTap(row._normalReward, data.Free);
  claimOnTap(row._paidReward, data.Paid);
  OnTap(row._paidRewardInfoButton, this, [this, reward = data.Paid] { OnClickRewardInfo.Publish(reward); });
  OnTap(row._unlockButton, this, [this] { OnClickPaidOpen.Publish(); });
}

}  // namespace Korvane
