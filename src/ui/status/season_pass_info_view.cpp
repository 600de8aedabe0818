/*
 * Shows the player's level, experience and remaining time in the season pass, and marks whether a
 * reward waits. Initialize has to come before UpdateInfo, and each update ends with CheckReward.
 * The experience needed for a level is read from the configuration at each use, with a default
 * SeasonPassConfig where there is none.
 */
#include "ui/status/season_pass_info_view.h"

#include "common/localization/localize.h"
#include "data/config/global_config.h"
#include "framework/data/config/server_time.h"
#include "master/config_masters.h"
#include "ui/buttons/ui_button.h"
#include "ui/kit/countdown.h"
#include "ui/kit/parts.h"

namespace Korvane {

REGISTER_COMPONENT(SeasonPassInfoView);

namespace {

int ExpForPassLevel() {
  return GlobalConfigMaster::GetDataAtJson<SeasonPassConfig>().value_or(SeasonPassConfig()).LevelupNeedExp;
}

// The last season's may still be in the tables. Null where there is none.
Row<ShopProductInfoMaster> PassOnSale() {
  auto passes = ShopProductInfoMaster::Where<&ShopProductInfoMaster::ConditionType>("SeasonPass");
  if (passes.empty()) return nullptr;
  // An empty date leaves that side open. The start is included and the end isn't: a pass that ends
  // at 12:00 is no longer on sale at 12:00 sharp.
  auto onSale = std::ranges::find_if(passes, [now = ServerTime::NowDateTime()](auto& pass) {
    return pass->Enable && (pass->StartDate.empty() || ToDateTime(pass->StartDate) <= now) &&
           (pass->EndDate.empty() || ToDateTime(pass->EndDate) > now);
  });
  return onSale == passes.end() ? passes.front() : *onSale;
}

}  // namespace

void SeasonPassInfoView::Initialize(UserSeasonPassUseCase seasonPassUseCase,
                                    const UserSeasonPassInfoModel& info, DateTime endDate) {
  // UpdateInfo calls value() on this, which throws while it is empty, and keeps _currentLevel when
  // its model is null, so both are set first.
  _seasonPassUseCase = seasonPassUseCase;
  _currentLevel = info.CurrentLevel;
  UpdateInfo(info, nullptr);
  Ui::Countdown(_dateText, endDate, {.LeadKey = "UI_EVENT_TIMER_DESC", .EndedKey = "UI_SHOP_TIME_IS_UP"});
}

void SeasonPassInfoView::UpdateInfo(const UserSeasonPassInfoModel& info, const UserSeasonPassModel* model) {
  if (auto product = PassOnSale()) Ui::Text(_seasonTitleText, Localize::Get(product->ProductNameKey));

  // The last of the levels is the reward that repeats.
  bool isAtEnd = _seasonPassUseCase.value().GetMaxLevel() == info.CurrentLevel + 1;
  // With a highest level of 31, a CurrentLevel of 30 is the end. The gauge is then full and its
  // text shows the needed amount twice, whatever GainExp is.
  if (isAtEnd)
    _currentLevel = info.CurrentLevel;
  else if (model)
    _currentLevel = model->Level;
  int needed = ExpForPassLevel();
  Ui::Text(_seasonInfoLevel, std::to_string(_currentLevel));
  Ui::Text(_seasonInfoGaugeText, fmt::format("{}/{}", isAtEnd ? needed : info.GainExp, needed));
  if (_seasonInfoGauge) _seasonInfoGauge->Set(isAtEnd ? 1 : GetFillAmount(info));
  CheckReward(info);
}

void SeasonPassInfoView::CheckReward(const UserSeasonPassInfoModel& info) {
  auto waits = [&](auto& level) {
    // Repeat rewards need the paid pass, but not that the level is opened.
    if (info.IsOpenPaidPass && level->RepeatRewardCount > 0) return true;
    return info.IsOpened(level->Level) &&
           (level->IsReward() || (info.IsOpenPaidPass && level->IsRewardPaid()));
  };
  bool isWaiting = std::ranges::any_of(UserSeasonPassUseCase().GetAll(), waits) || CheckLastLevelReward(info);
  Ui::Look(_reward, isWaiting ? 0 : 1);
}

float SeasonPassInfoView::GetFillAmount(const UserSeasonPassInfoModel& info) {
  int needed = ExpForPassLevel();
  return needed > 0 ? static_cast<float>(info.GainExp) / static_cast<float>(needed) : 0;
}

bool SeasonPassInfoView::CheckLastLevelReward(const UserSeasonPassInfoModel& info) {
  int needed = ExpForPassLevel();
  // Without the first test, a need of 0 would make a reward wait at all times.
  return needed > 0 && info.GainExp >= needed;
}

Stream<Unit> SeasonPassInfoView::OnClickSeasonInfo() const { return ClicksOf(_seasonInfoButton); }
Stream<Unit> SeasonPassInfoView::OnClickSeasonHelp() const { return ClicksOf(_seasonHelpButton); }

}  // namespace Korvane
