#include "battle/driver/battle_continue.h"

#include "api/battle/battle_use_cases.h"
#include "battle/popups/popup_battle_continue.h"
#include "core/ads/ad_manager.h"
#include "core/app.h"
#include "core/main_menu/main_menu_manager.h"
#include "master/config_masters.h"
#include "userdata/account/user_data_model.h"

namespace Korvane {
namespace {

constexpr const char* placement = "Charge Elixir";

// One offer, for as long as it stands.
struct Offer : std::enable_shared_from_this<Offer> {
  Ptr<PopupBattleContinue> Popup;
  std::shared_ptr<UserDataModel> User;
  bool IsAdAvailable = false;
  bool IsChoosing = false;  // closing it is no refusal now
  Completion<bool> Answer;

  void GoOn(const char* toast) {
    if (toast) App::Popup->ShowToastMessage(toast);
    if (Popup) Popup->UpdateCountDown();
    IsChoosing = false;
  }

  Task<> Choose(E_PayType payType) {
    IsChoosing = true;
    if (payType == E_PayType::Gem &&
        User->FreeGem < GlobalConfigMaster::GetInt(E_GlobalConfig::ContinueMoonstone, 10))
      co_return GoOn("UI_GLOOMRIFT_FAIL_EMPTY_GEM");
    if (payType == E_PayType::Ads) {
      if (!IsAdAvailable) co_return GoOn("TOASTMSG_CONTINUE_NO_COUNT_AD");
      Popup->SetBackKeyLock(true);
      auto result = co_await AdManager::Instance().PlayAsync(placement);
      if (Popup) Popup->SetBackKeyLock(false);
      if (result == E_AdMobRewardType::Closed) co_return GoOn(nullptr);
    }
    auto reply = co_await Api::Battle::Continue::UseCase::ConnectAsync(payType, User);
    if (!reply) co_return GoOn(nullptr);
    if (Popup) Popup->Hide();
    Answer.Set(true);
  }
};

}  // namespace

Task<bool> BattleContinueUseCase::ContinueAsync() {
  AdManager::Instance().LoadAsync(placement);
  auto offer = std::make_shared<Offer>();
  offer->Popup = co_await App::Popup->CreateAsync<PopupBattleContinue>();
  offer->User = App::MainMenu ? App::MainMenu->GetHeaderUserModel() : nullptr;
  if (!offer->User) offer->User = UserDataUseCase().GetModel();
  if (!offer->Popup || !offer->User) co_return false;
  int adverts = std::max(0, GlobalConfigMaster::GetInt("ContinueCountAD", 1) - offer->User->ReviveAdsCount);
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
