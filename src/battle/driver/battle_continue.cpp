/*
 * Offers a defeated player a paid continue and turns whatever happens to the offer into one yes or
 * no. ContinueAsync opens the popup and waits on the offer's Answer, not on the popup. A choice
 * runs through Choose: first the advert or the gem check, then the payment at the server.
 * IsChoosing links the two ways out: while it is set, a closing popup gives no answer, and GoOn
 * settles the matter afterwards.
 */
#include "battle/driver/battle_continue.h"

#include "api/battle/battle_use_cases.h"
#include "battle/driver/run_calls.h"
#include "battle/popups/popup_battle_continue.h"
#include "common/navigation/open_popup.h"
#include "common/presenter/scopes.h"
#include "core/ads/ad_manager.h"
#include "core/app.h"
#include "core/main_menu/main_menu_manager.h"
#include "framework/data/config/day_change.h"
#include "master/config_masters.h"
#include "userdata/account/user_data_model.h"

namespace Korvane {
namespace {

constexpr const char* placement = "Charge Elixir";

DateTime lastRevival;  // it tells how many more are left for adverts, as the lobby does

// A battle may outlast the day for which they were told.
int AdvertsLeftToday(const UserDataModel& user) {
  // The model's count holds if the day is still the lobby's, or if a revival was already paid
  // today. Otherwise it is yesterday's, and the configured count for a fresh day is used.
  bool isOfToday = !HasDayChangedSinceLobby() || !HasDayChangedSince(lastRevival);
  return isOfToday ? user.ReviveAdsCount : GlobalConfigMaster::GetInt("ContinueCountAD", 1);
}

// One offer, for as long as it stands.
struct Offer : std::enable_shared_from_this<Offer> {
  Ptr<PopupBattleContinue> Popup;
  std::shared_ptr<UserDataModel> User;
  bool IsAdAvailable = false;
  bool IsChoosing = false;  // closing it is no refusal now
  Completion<bool> Answer;

  Task<> Choose(E_PayType payType) {
    // A second tap while the first is still being handled ends here, so nothing is paid twice.
    if (std::exchange(IsChoosing, true)) co_return;
    auto goOn = Finally([this] { GoOn(); });
    bool mayAsk = payType == E_PayType::Ads ? co_await WatchAdvert() : HasGems();
    // Only the payment is handed over for repeating, so another try at it doesn't demand another
    // advert.
    if (!mayAsk || !co_await RunCalls::RepeatAsync([=, this] { return Pay(payType); }, "SYSTEM_POPUP_NO"))
      co_return;
    if (Popup) Popup->Hide();
    Answer.Set(true);
  }

  // The count runs on, unless the offer is over.
  void GoOn() {
    IsChoosing = false;
    if (Answer.Done()) return;
    // If the popup went while a choice was running, its hide gave no answer. Without this one
    // ContinueAsync would wait forever.
    if (Popup)
      Popup->UpdateCountDown();
    else
      Answer.Set(false);
  }

  bool HasGems() const {
    if (User->FreeGem >= GlobalConfigMaster::GetInt(E_GlobalConfig::ContinueMoonstone, 10)) return true;
    App::Popup->ShowToastMessage("UI_GLOOMRIFT_FAIL_EMPTY_GEM");
    return false;
  }

  Task<bool> WatchAdvert() {
    if (!IsAdAvailable) {
      App::Popup->ShowToastMessage("TOASTMSG_CONTINUE_NO_COUNT_AD");
      co_return false;
    }
    Popup->SetBackKeyLock(true);
    auto result = co_await AdManager::Instance().PlayAsync(placement);
    // The popup may have been destroyed during the advert, hence the second look at it.
    if (Popup) Popup->SetBackKeyLock(false);
    if (result == E_AdMobRewardType::Failed) App::Popup->ShowToastMessage("SYSTEM_ERROR_NOT_COMPLETE_ADS");
    if (result != E_AdMobRewardType::Rewarded) AdManager::Instance().LoadAsync(placement);  // for another try
    co_return result == E_AdMobRewardType::Rewarded;
  }

  Task<bool> Pay(E_PayType payType) {
    if (!co_await Api::Battle::Continue::UseCase::ConnectAsync(payType, User)) co_return false;
    // Set only once the server has accepted, for gems as well as adverts; AdvertsLeftToday relies
    // on it.
    lastRevival = ServerTime::NowDateTime();
    co_return true;
  }
};

}  // namespace

Task<bool> BattleContinueUseCase::ContinueAsync() {
  // Begun before the popup exists, to give the advert time to load while the player decides.
  AdManager::Instance().LoadAsync(placement);
  auto offer = std::make_shared<Offer>();
  offer->Popup = co_await CreatePopupAsync<PopupBattleContinue>();
  offer->User = App::MainMenu ? App::MainMenu->GetHeaderUserModel() : nullptr;
  if (!offer->User) offer->User = UserDataUseCase().GetModel();
  int adverts = AdvertsLeftToday(*offer->User);
  offer->IsAdAvailable = adverts > 0;
  offer->Popup->OnContinue.Subscribe([offer](E_PayType payType) { offer->Choose(payType).Forget(); })
      .AddTo(*offer->Popup);
  // Not tied to the popup, which is destroyed by an earlier subscriber.
  offer->Popup->OnHideComplete.Subscribe([offer](Unit) {
    if (!offer->IsChoosing) offer->Answer.Set(false);
  });
  offer->Popup->ShowAsync(offer->User, offer->IsAdAvailable, adverts).Forget();
  co_return co_await offer->Answer.GetTask();
}

}  // namespace Korvane
