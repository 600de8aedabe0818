/*
 * Runs the season pass scene: it draws the pass from the state in _pass and answers the taps that
 * the list and the buttons publish. Each action first checks what it can locally, then asks the
 * server, and redraws through ShowPass when that succeeded. ShowPass reads _pass anew, so whatever
 * an action has to write there must be written before the call. Where a request fails or the
 * player declines, the action ends and the screen stays as it was.
 */
#include "scenes/season_pass/sc_season_pass_presenter.h"

#include "api/event/event_use_cases.h"
#include "api/shop/shop_use_cases.h"
#include "core/badges/game_red_dot_manager.h"
#include "master/reward_masters.h"
#include "popups/help/popup_help.h"
#include "popups/shop/popup_season_pass.h"
#include "popups/shop/shop_purchase.h"

namespace Korvane {

REGISTER_COMPONENT(ScSeasonPassView);
REGISTER_SCENE(ScSeasonPassPresenter);

namespace {

Task<> ShowPassRewardInfoAsync(SeasonPassRewardData data) {
  // The same first reward that the row's icon stands for. A group without rewards opens nothing.
  auto rewards = RewardMasterExtension::ToRewardBases(data.RewardGroup);
  if (!rewards.empty()) co_await Ui::ShowDetailAsync(rewards.front());
}

}  // namespace

void ScSeasonPassView::Initialize(const UserSeasonPassInfoModel& seasonPassInfo,
                                  const std::vector<UserSeasonPassUseCase::ModelPtr>& seasonPassModels,
                                  bool reposition) {
  _buySeasonPassButton->SetEtc(seasonPassInfo.IsOpenPaidPass);
  _listView->Initialize(seasonPassInfo, seasonPassModels, reposition);
}

Task<> ScSeasonPassPresenter::InitializeAsync() {
  co_await ScenePresenterBase::InitializeAsync();
  ShowBackButton();
  _user = InitializeSceneMenu().User;
  auto info = _pass.GetInfo();
  // Ahead of ShowPass, which updates this same view.
  _seasonPassInfoView->Initialize(_pass, *info, info->RemainTime);
  ShowPass(true);
  auto& list = *_view->_listView;
  OnTap(list.OnClickReward, this, &ScSeasonPassPresenter::ClaimAsync);
  OnTap(list.OnClickRewardInfo, this, &ShowPassRewardInfoAsync);
  OnTap(list.OnClickPaidOpen, this, &ScSeasonPassPresenter::UnlockLevelAsync);
  OnTap(_view->_buySeasonPassButton, this, &ScSeasonPassPresenter::BuyPassAsync);
  OnTap(_view->_infoButton, this, [] { return OpenPopupAsync<PopupHelpCommon>(E_GuideType::Seasonpass); });
}

// Redraws the list, the info panel and the season pass red dot together, so that they don't
// disagree after a change. Pass false after an action on a row, to leave the list where the player
// is.
void ScSeasonPassPresenter::ShowPass(bool reposition) {
  auto info = _pass.GetInfo();
  _view->Initialize(*info, _pass.GetAll(), reposition);
  _seasonPassInfoView->UpdateInfo(*info, _pass.GetCurrentModel().get());
  GameRedDotManager::Instance().UpdateSeasonPass();
}

bool ScSeasonPassPresenter::HasSeasonEnded() const {
  // RemainTime is the moment of the end, not a duration; at that very moment the season counts as
  // ended.
  bool hasEnded = _pass.GetInfo()->RemainTime <= ServerTime::NowDateTime();
  if (hasEnded) Ui::Toast("UI_SEASONPASS_ENDED");
  return hasEnded;
}

// Takes the reward by value, as it is still needed after the request. Its state dates from when
// the row was filled.
Task<> ScSeasonPassPresenter::ClaimAsync(SeasonPassRewardData data) {
  auto info = _pass.GetInfo();
  // Must precede the check for Locked: without the paid pass each paid reward is Locked too, and
  // the player would be told of the level instead of the purchase.
  if (data.IsPaidReward && !info->IsOpenPaidPass)
    co_return Ui::Toast("TOASTMSG_SEASONPASS_TXT_SEASONPASS_BUY_NOTICE");
  if (data.State == PassRewardState::Locked) co_return Ui::Toast("TOASTMSG_SEASONPASS_LOCK_REWARD");
  // For the repeating reward Claimed means that none is waiting, so it gets the message of a
  // locked one.
  if (data.State == PassRewardState::Claimed)
    co_return Ui::Toast(data.IsRepeatReward ? "TOASTMSG_SEASONPASS_LOCK_REWARD"
                                            : "TOASTMSG_COMMON_TXT_ALREADY_RECEIVED_REWARD");
  if (HasSeasonEnded()) co_return;
  int season = info->SeasonPassNumber;
  auto claim = data.IsRepeatReward ? Api::Event::SeasonPassRepeatReward::UseCase::ConnectAsync(season)
                                   : Api::Event::SeasonPassReward::UseCase::ConnectAsync(season, data.Level,
                                                                                         data.IsPaidReward);
  auto rewards = co_await claim;
  if (!rewards) co_return;
  // The claim is noted before the redraw, and the rewards come last, over a list that is already
  // up to date.
  NoteClaim(data);
  ShowPass(false);
  co_await Ui::ShowRewardsAsync(*rewards);
}

void ScSeasonPassPresenter::NoteClaim(const SeasonPassRewardData& data) {
  auto level = _pass.GetModel(data.Level);
  if (data.IsRepeatReward) {
    // From 3 waiting rewards, one claim leaves 2 and the flag true; from 1 it leaves 0 and the
    // flag false. For a normal level the flag means the opposite, that the reward is taken.
    level->RepeatRewardCount = std::max(level->RepeatRewardCount - 1, 0);
    level->UpdatePaidGainReward(level->RepeatRewardCount > 0);  // on the last level: more are waiting
  } else if (data.IsPaidReward) {
    level->UpdatePaidGainReward(true);
  } else {
    level->UpdateGainReward(true);
  }
  _pass.Update(*level);
}

Task<> ScSeasonPassPresenter::UnlockLevelAsync() {
  if (HasSeasonEnded()) co_return;
  auto price = SeasonPassUnlockData::FromConfig();
  // Spares the player a question whose answer would lead nowhere.
  if (_user->GetCurrencyAmount(price.Currency) < price.UnlockCost)
    co_return Ui::Toast(price.Currency == GoodsType::Moonstone ? "TOASTMSG_COMMON_NOT_ENOUGH_GEM"
                                                               : "TOASTMSG_COMMON_NOT_ENOUGH_CURRENCY");
  if (!co_await Ui::AskAsync("SYSTEM_POPUP_SEASONPASS_UNLOCK_REWARD_LEVEL", {price.UnlockCost})) co_return;
  if (HasSeasonEnded()) co_return;  // while it was asked
  if (!co_await Api::Event::SeasonPassLevelPaidOpen::UseCase::ConnectAsync(_pass.GetInfo()->SeasonPassNumber,
                                                                           _user))
    co_return;
  // Unlike a claim, nothing is written to _pass here; the redraw takes what it holds after the
  // request.
  ShowPass(false);
  Ui::Toast("TOASTMSG_SEASONPASS_UNLOCK_REWARD_LEVEL");
}

Task<> ScSeasonPassPresenter::BuyPassAsync() {
  // The product is looked up after this request, and a pass that isn't on sale ends the action
  // quietly.
  if (!co_await Api::Shop::Info::UseCase::ConnectAsync(ShopMenuType::SeasonPass)) co_return;
  auto product = ShopUseCase().GetModel(ShopMenuType::SeasonPass);
  auto info = _pass.GetInfo();
  if (!product) co_return;
  if (!co_await OpenPopupAsync<PopupShopSeasonPassDetail>(*info, product, !info->IsOpenPaidPass)) co_return;
  if (HasSeasonEnded()) co_return;
  // The detail popup was the confirmation, so the purchase doesn't ask again.
  auto rewards = co_await ShopPurchase::BuyAsync(_user, product, ShopPurchase::Confirmation::Given);
  if (!rewards) co_return;
  // Fetched again, since the popup and the purchase were awaited in between. The paid track must
  // be open in _pass before the redraw, or its rewards would stay locked.
  info = _pass.GetInfo();
  info->UpdateOpenSeasonPass(true);
  _pass.Update(*info);
  ShowPass(true);
  co_await ShopPurchase::ShowResultAsync(*rewards, "UI_SEASONPASS_BUY_COMPLETE_SUCCESS");
}

}  // namespace Korvane
