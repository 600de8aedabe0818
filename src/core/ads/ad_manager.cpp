/*
 * Loads adverts ahead of time and plays one when a reward is offered. AdManager holds one AdMob
 * for each requested format, and each of these keeps at most one loaded advert and one running
 * load. PlayAsync rewards spared members outright, otherwise uses the first ready advert, and
 * loads on the spot if none is ready. Showing takes the advert out of its AdMob, and its opening
 * starts the load of the next, so the slot can refill while the player watches.
 */
#include "core/ads/ad_manager.h"

#include "core/analytics/analytics.h"
#include "core/analytics/service_settings.h"
#include "core/session/session.h"
#include "core/util/project_util.h"
#include "engine/core/loop.h"
#include "engine/core/text.h"
#include "framework/data/config/server_time.h"
#include "framework/presentation/input/input_block_controller.h"
#include "master/shop_masters.h"
#include "userdata/account/user_data_model.h"

namespace Korvane {

// The adverts of one format, one loaded at a time.
class AdMob : public std::enable_shared_from_this<AdMob> {
 public:
  explicit AdMob(AdFormat format)
      : _format(format), _name(format == AdFormat::Rewarded ? "Rewarded ad" : "Rewarded Interstitial ad") {}

  bool IsReady() const { return _advert && _advert->CanShow(); }
  Task<> LoadAsync(const std::string& placement) {
    // Callers share a load that is still running; a new one starts only when there is none or the
    // last has finished. The placement of a caller who joins is not reported.
    if (!_loading || _loading.Done()) _loading = LoadNextAsync(placement);
    return _loading;
  }
  Task<E_AdMobRewardType> PlayAsync(std::string placement);

 private:
  Task<> LoadNextAsync(std::string placement);
  void Report(const Advert& advert, const char* event, const std::string& placement,
              double seconds = 0) const {
    Analytics::ThinkingDataEventLogger.Ads(event, ServiceSettings::Instance().AdUnitId, placement,
                                           ReplaceAll(ProjectUtil::CurrentSceneName(), "Sc", ""),
                                           advert.Info(), seconds);
  }

  AdFormat _format;
  std::string _name;
  std::shared_ptr<Advert> _advert;
  Task<> _loading;
};

Task<> AdMob::LoadNextAsync(std::string placement) {
  std::string problem;
  LogTrace("Loading the {}.", _format == AdFormat::Rewarded ? "rewarded ad" : "rewarded interstitial ad");
  try {
    // Null falls through to the error log below with an empty problem. Neither that nor a
    // runtime_error reaches whoever waits, so they must check IsReady afterwards.
    if (auto advert = co_await AdManager::LoadAdvert(_format, ServiceSettings::Instance().AdUnitId)) {
      _advert = advert;
      LogTrace("{} loaded", _name);
      Report(*advert, "ta_ad_response", placement);
      co_return;
    }
  } catch (const std::runtime_error& error) {
    problem = error.what();
  }
  LogError("{} failed to load an ad with error : {}", _name, problem);
}

Task<E_AdMobRewardType> AdMob::PlayAsync(std::string placement) {
  if (!IsReady()) co_return E_AdMobRewardType::Failed;
  // Taken out before showing, since an advert can be shown once: from here on IsReady is false
  // until the next load fills the slot.
  auto advert = std::exchange(_advert, nullptr);
  Report(*advert, "ta_ad_request", placement);
  // A start value in case OnOpened is never published. Opened at 12:00:00 and closed at 12:00:30,
  // the close event reports 30 seconds.
  auto openedAt = ServerTime::NowDateTime();
  // Both subscriptions capture locals of this coroutine by reference, so they must end with it,
  // which their scope ensures.
  ScopedSubscription opening = advert->OnOpened.Subscribe([&] {
    openedAt = ServerTime::NowDateTime();
    LogTrace("{} full screen content opened.", _name);
    Report(*advert, "ta_ad_show", placement);
    LoadAsync(placement).Forget();  // the next one
  });
  ScopedSubscription clicking =
      advert->OnClicked.Subscribe([&] { Report(*advert, "ta_ad_click", placement); });
  try {
    auto result = co_await advert->ShowAsync() ? E_AdMobRewardType::Rewarded : E_AdMobRewardType::Closed;
    Report(*advert, "ta_ad_close", placement, (ServerTime::NowDateTime() - openedAt).TotalSeconds());
    LogTrace("{} full screen content closed. _rewardType : {}", _name, EnumName(result));
    co_return result;
  } catch (const std::runtime_error& error) {
    LogError("{} failed to open full screen content with error : {}", _name, error.what());
  }
  // Reached only after a failure. Where the advert never opened, OnOpened hasn't started the next
  // load, so it is started here; one still running is shared.
  LoadAsync(placement).Forget();
  co_return E_AdMobRewardType::Failed;
}

namespace {

// Where nobody shows adverts: a moment's wait.
class LocalAdvert final : public Advert {
 public:
  Task<bool> ShowAsync() override {
    // Thrown before OnOpened, as for an advert that doesn't open, so that PlayAsync takes its
    // failure path.
    if (AdManager::LocalResult == E_AdMobRewardType::Failed) throw std::runtime_error("no advert here");
    OnOpened.Publish();
    co_await Delay(0.5, Clock::Unscaled);
    co_return AdManager::LocalResult == E_AdMobRewardType::Rewarded;
  }
};

// One enabled buff with RemoveAD in any membership is enough. Without an account model the answer
// is false.
bool IsSparedAdverts() {
  auto account = GetHeaderUserModel();
  return account && std::ranges::any_of(account->Memberships, [](auto& membership) {
           auto buffs =
               ShopProductBuffMaster::Where<&ShopProductBuffMaster::ProductID>(membership->ProductId);
           return std::ranges::any_of(buffs, [](auto& buff) { return buff->RemoveAD && buff->Enable; });
         });
}

}  // namespace

std::function<Task<std::shared_ptr<Advert>>(AdFormat, std::string)> AdManager::LoadAdvert =
    [](AdFormat, const std::string&) {
      return Task<std::shared_ptr<Advert>>::FromResult(std::make_shared<LocalAdvert>());
    };

AdManager& AdManager::Instance() {
  static AdManager instance;
  return instance;
}

void AdManager::Initialize(const std::vector<AdFormat>& formats) {
  _adverts.clear();
  for (auto format : formats) _adverts.push_back(std::make_shared<AdMob>(format));
  LoadAsync("Start Game");
}

AdMob* AdManager::FindReady() const {
  auto ready = std::ranges::find_if(_adverts, [](auto& advert) { return advert->IsReady(); });
  return ready == _adverts.end() ? nullptr : ready->get();
}

bool AdManager::IsReady() const { return IsSparedAdverts() || FindReady(); }

void AdManager::LoadAsync(const std::string& placement) {
  // Spared members count as ready, so nothing is loaded for them.
  if (IsReady()) return;
  for (auto& advert : _adverts) advert->LoadAsync(placement).Forget();
}

Task<E_AdMobRewardType> AdManager::PlayAsync(std::string placement) {
  Session::EndWithTheDay();
  if (IsSparedAdverts()) co_return E_AdMobRewardType::Rewarded;
  auto block = InputBlockController::BlockWithUsing();
  if (!FindReady()) {
    auto loading = ProjectUtil::ShowLoading();
    // Iterates over a copy, whose shared pointers keep the adverts alive and the loop valid if
    // Initialize replaces the list during a wait.
    for (auto& advert : std::vector(_adverts)) co_await advert->LoadAsync(placement);
  }
  auto* advert = FindReady();
  co_return advert ? co_await advert->PlayAsync(placement) : E_AdMobRewardType::Failed;
}

}  // namespace Korvane
