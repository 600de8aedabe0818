/*
 * Shows the offer to continue after a defeat and counts down the seconds until it closes itself. A
 * choice of payment stops the count and is published through OnContinue; the subscriber then calls
 * Hide, or UpdateCountDown to resume. Hide completes the task that ShowAsync registered for
 * closing.
 */
#include "battle/popups/popup_battle_continue.h"

#include "battle/driver/scene_param.h"
#include "battle/room/battle_manager.h"
#include "common/localization/localize.h"
#include "common/presenter/taps.h"
#include "core/ads/ad_manager.h"
#include "core/app.h"
#include "data/run/data_world.h"
#include "engine/core/loop.h"
#include "framework/presentation/input/input_block_controller.h"
#include "framework/presentation/popup/waiting_popup.h"
#include "master/config_masters.h"
#include "ui/kit/messages.h"
#include "ui/kit/parts.h"
#include "userdata/account/user_data_model.h"

namespace Korvane {

REGISTER_COMPONENT(PopupBattleContinue);

Task<> PopupBattleContinue::ShowAsync(std::shared_ptr<UserDataModel> userDataModel, bool canAds,
                                      int availableAds) {
  SetDisableBackKey(true);
  OnTap(_adsButton, this, &PopupBattleContinue::OnAdsButton);
  OnTap(_gemButton, this, [this] { Choose(E_PayType::Gem); });
  AddCloseTask(_resultCountDownTask.GetTask(), -1);
  if (_adsButton) {
    _adsButton->SetButtonType(canAds ? E_ButtonType::Enable : E_ButtonType::Disable);
    _adsButton->SetLimit(Localize::Get("UI_BATTLE_REVIVE_WATCH_AD_COUNT", {availableAds}));
  }
  UpdateGemInfo(*userDataModel);
  Show(true);
  // Set only here: UpdateCountDown restarts the timer but keeps the seconds left.
  _countDownTime = GlobalConfigMaster::GetInt("ContinueTime", 0);
  UpdateCountDown();
  co_await WaitInputAsync();
  co_await HideAsync();
}

void PopupBattleContinue::UpdateGemInfo(const UserDataModel& user) {
  if (!_gemButton) return;
  int price = GlobalConfigMaster::GetInt(E_GlobalConfig::ContinueMoonstone, 10);
  _gemButton->Initialize(GoodsType::Moonstone, price);
  _gemButton->SetLack(user.FreeGem < price);
  if (auto battle = BattleManager::Instance())
    _gemButton->SetLimit(
        fmt::format("{}/{}", battle->SceneParam()->ContinueCount, battle->DataWorld->Master->ContinueCount));
}

void PopupBattleContinue::Choose(E_PayType payType) {
  // Stopped before publishing, since a subscriber may call UpdateCountDown at once and its new
  // timer must survive.
  _disposable.Dispose();
  OnContinue.Publish(payType);
}

Task<> PopupBattleContinue::OnAdsButton() {
  if (AdManager::Instance().IsReady()) co_return Choose(E_PayType::Ads);
  // The count rests while the message is open and resumes with what was left, if the popup still
  // exists.
  _disposable.Dispose();
  co_await Ui::TellAsync("SYSTEM_POPUP_NOT_READY_AD");
  if (Alive()) UpdateCountDown();
}

// Not while the input is blocked, or something lies above.
bool PopupBattleContinue::IsWithinReach() const {
  auto* waiting = WaitingPopup();
  return !InputBlockController::IsBlocking() && (!waiting || waiting == this);
}

void PopupBattleContinue::UpdateCountDown() {
  _disposable.Dispose();
  _disposable = Timer(0, 1).Subscribe([this] {
    // A tick out of reach takes no second off the count.
    if (!IsWithinReach()) return;
    Ui::Text(_countdown, std::max(0, _countDownTime));
    // From 3 the ticks show 3, 2, 1 and 0; the tick that shows 0 also hides the popup.
    if (--_countDownTime < 0) Hide();
  });
  _disposable.AddTo(*this);
}

void PopupBattleContinue::Hide() {
  _disposable.Dispose();
  _resultCountDownTask.Set();
}

}  // namespace Korvane
