/*
 * Keeps the day's entries for a group of worlds. The constructor copies the count out of the
 * account, and UseOne and ChargeByAdvertAsync write a new one back through StoreEntries. An object
 * made earlier doesn't notice a later charge, so a fresh one is needed to show it.
 */
#include "scenes/ready/daily_entries.h"

#include "api/world/world_endpoints.h"
#include "core/ads/ad_manager.h"
#include "data/config/global_config.h"

namespace Korvane {
namespace {

constexpr auto entryAdvert = "Charge Elixir";

DailyBattleResetCount EntryRules() {
  // Without the setting, default rules apply.
  return GlobalConfigMaster::GetDataAtJson<DailyBattleResetCount>().value_or(DailyBattleResetCount());
}

void StoreEntries(WorldChallengeCountPacket count) {
  auto user = GetHeaderUserModel();
  user->UpdateWorldChallengeCount(count);
  UserDataUseCase().Update(*user);
}

}  // namespace

DailyEntries::DailyEntries(int worldGroupId)
    : _count{.WorldGroupId = worldGroupId, .EnterableCount = static_cast<uint8_t>(PerDay())} {
  auto user = UserDataUseCase().GetModel();
  if (!user) return;
  auto& counts = user->WorldChallengeCounts;
  auto held = std::ranges::find(counts, worldGroupId, &WorldChallengeCountPacket::WorldGroupId);
  // Replaces the full count set above, the advert flag included.
  if (held != counts.end()) _count = *held;
}

int DailyEntries::PerDay() { return EntryRules().InitCount; }

std::string DailyEntries::Text() const {
  return Localize::Get("UI_ZEDIZEV_ENTER_COUNT_TXT", {Left(), PerDay()});
}

std::string DailyEntries::AdvertText() const {
  int offered = EntryRules().ChargeCountByAd;
  // With one entry per advert this is "1/1" before the advert and "0/1" after it.
  return fmt::format("{}/{}", _count.IsChargeByAd ? 0 : offered, offered);
}

void DailyEntries::UseOne() {
  // Keeps the count from being lowered past zero.
  if (Left() == 0) return;
  --_count.EnterableCount;
  StoreEntries(_count);
}

void DailyEntries::LoadAdvert() { AdManager::Instance().LoadAsync(entryAdvert); }

Task<> DailyEntries::ChargeByAdvertAsync(int worldGroupId, Ptr<ScenePresenterBase> screen) {
  auto backKey = HoldBackKey(*screen);
  auto result = co_await AdManager::Instance().PlayAsync(entryAdvert);
  // The back key is given back before the result is looked at, so no early return can keep it
  // held.
  backKey.Dispose();
  if (result == E_AdMobRewardType::Failed) Ui::Toast("SYSTEM_ERROR_NOT_COMPLETE_ADS");
  // A failed advert is reported above; one that merely brought no reward ends without a word.
  if (result != E_AdMobRewardType::Rewarded) co_return;
  Api::World::ChargeChallengeCount::Request request{.ActionType = SpecificActionType::Ad,
                                                    .WorldGroupId = worldGroupId};
  // The new count is the server's, not a local sum. IsChargeByAd is set with it, so OffersAdvert
  // stays false once these entries are used up.
  if (auto reply = co_await request.ConnectAsync())
    StoreEntries({.WorldGroupId = worldGroupId, .EnterableCount = reply->CurrentCount, .IsChargeByAd = true});
}

}  // namespace Korvane
