/*
 * Fills the hooks through which lower layers reach input blocking, sound, badges, analytics, the
 * store and the main menu without including them. ConnectCoreHooks assigns function objects and
 * does nothing else; the services are looked up when a hook is called, so they need not be ready
 * when the hooks are set. What the main menu can give is asked of App::MainMenu each time, as it
 * may be null.
 */
#include "core/hooks.h"

#include "api/upward.h"
#include "core/analytics/analytics.h"
#include "core/analytics/outside_services.h"
#include "core/app.h"
#include "core/badges/game_red_dot_manager.h"
#include "core/main_menu/main_menu_manager.h"
#include "core/session/session.h"
#include "core/sound/sound_manager.h"
#include "core/store/iap_manager.h"
#include "framework/presentation/input/input_block_controller.h"
#include "framework/presentation/popup/popup_system_oneday.h"
#include "framework/upward.h"
#include "master/config_masters.h"
#include "userdata/device/user_account.h"
#include "userdata/device/user_game_save_data.h"
#include "userdata/state/event_badges.h"

namespace Korvane {
namespace {

GameRedDotManager& Badges() { return GameRedDotManager::Instance(); }

// Input is blocked from this call until the returned subscription runs its action. The closure
// shares ownership of the block, so copies of the closure release the same one.
ScopedSubscription Block() {
  auto block = std::make_shared<InputBlock>(InputBlockController::BlockWithUsing());
  return Subscription::FromAction([block] { block->Release(); });
}

// The header's model goes first because money and stamina are changed on that very object. The use
// case's model serves while there is no main menu or its header has no user.
std::shared_ptr<UserDataModel> HeaderUser() {
  auto shown = App::MainMenu ? App::MainMenu->GetHeaderUserModel() : nullptr;
  return shown ? shown : UserDataUseCase().GetModel();
}

// CheckAliveApp drops the watches of an earlier login before it sets new ones, so a second login
// doesn't double them. The news of paid orders isn't waited for.
void StartSession(const Api::User::Login::Response& login) {
  Session::CheckAliveApp();
  Analytics::SetRegistrationEventTD(login.Account.TotalLoginDay);
  Analytics::SetRegistrationEventAdjust();
  Analytics::PushNotification.Initialize();
  IAPManager::Instance().AnnouncePaidOrdersAsync().Forget();
}

}  // namespace

void ConnectCoreHooks() {
  GlobalConfigText = [](const std::string& id, const std::string& fallback) -> std::string {
    return GlobalConfigMaster::GetString(id, fallback);
  };
  BlockInput = &Block;
  PlaySoundEffect = [](const std::string& name) { SoundManager::Instance().PlaySe(name); };
  GetHeaderUserModel = &HeaderUser;
  // Unlike HeaderUser this has no second source, so callers get null without a main menu.
  Api::GetHeaderRecoveryModel = [] {
    return App::MainMenu ? App::MainMenu->GetHeaderRecoveryModel() : nullptr;
  };

  PopupSystemOneday::SaveAskedDay = [](DateTime today) {
    UserGameSaveData::Instance().GachaAskPopupTime = today.Ticks;
    UserGameSaveData::Instance().Save();
  };

  HasItemBadge = [](std::string_view key) { return Badges().Has(E_AlertType::Item, std::string(key)); };
  // Badges are kept under text keys, so the number 7 is stored as "7".
  Api::LightBadge = [](E_AlertType kind, int key) { Badges().Add(kind, std::to_string(key)); };
  Api::UpdateMissionBadge = [] { Badges().UpdateMission(); };
  Api::UpdateSeasonPassBadge = [] { Badges().UpdateSeasonPass(); };
  Api::UpdateBattleContentsBadge = [](const UserDataModel& account) {
    Badges().UpdateBattleContents(account);
  };
  Api::UpdateMailBadge = [](int64_t newestMail) { Badges().UpdateMail(newestMail); };

  // The account is loaded anew at each login, so the id belongs to the account in use then.
  Api::ReportLogin = [] { Analytics::FirebaseEventLogger.Login(UserAccount::Load().GamePotMemberId); };
  Api::StartSession = &StartSession;
  Api::SetUserProperty = [](const std::string& name, const std::string& value) {
    OutsideServices::Track("event-analytics", "set_user", Value::Members{{name, value}});
  };
  Api::ReportShopBuy = [](const ShopModel& product) { Analytics::ThinkingDataEventLogger.ShopBuy(product); };
  Api::PurchaseInStore = [](const ShopProductPacket& product) {
    return IAPManager::Instance().PurchaseAsync(product);
  };
}

}  // namespace Korvane
