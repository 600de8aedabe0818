/*
 * Keeps this device's marks and choices in one record, tied to the account that signed in. The
 * setters change a field and save at once, while the getters fall back to a default without adding
 * an entry to the maps.
 */
#include "userdata/device/user_game_save_data.h"

#include "framework/data/config/server_time.h"
#include "userdata/option/option_save_data.h"

namespace Korvane {
namespace {

template <class Map, class Key>
auto ValueOr(const Map& map, const Key& key, typename Map::mapped_type fallback) {
  auto found = map.find(key);
  return found == map.end() ? fallback : found->second;
}

}  // namespace

void UserGameSaveData::BelongTo(int64_t account) {
  if (Account == account) return;
  // A record with account 0 is only claimed, and its contents stay. One of another account is
  // reset to defaults except for the push token, and the linked sign-in providers are cleared from
  // the settings too.
  if (Account != 0) {
    *this = {.DeviceToken = DeviceToken};
    auto& options = OptionSaveData::Instance();
    options.LoginTypeList.clear();  // the only one of the settings that is an account's
    options.Save();
  }
  Account = account;
  Save();
}

bool UserGameSaveData::IsShowPopupTime() const {
  // A value below 1 means that no day was stored.
  return GachaAskPopupTime < 1 || (ServerTime::Today() - DateTime{GachaAskPopupTime}).TotalDays() >= 1;
}

void UserGameSaveData::ChangeData() {
  // Takes the first entry in key order, whatever its event type, with no free spins.
  if (!Events.empty()) SetSpinEvent(Events.begin()->second, 0);
}

void UserGameSaveData::SetSpinEvent(DateTime nextFreeTime, int freeCount) {
  SpinEvent = {nextFreeTime, freeCount};
  Save();
}

void UserGameSaveData::SetAbadonsData(const std::string& key, int value) {
  Abadons[key] = value;
  Save();
}
int UserGameSaveData::GetAbadonData(const std::string& key) const { return ValueOr(Abadons, key, 0); }

void UserGameSaveData::SetMaterialsData(MaterialType type, int value) {
  Materials[type] = value;
  Save();
}
int UserGameSaveData::GetMaterialsData(MaterialType type) const { return ValueOr(Materials, type, 0); }

void UserGameSaveData::SetDifficulty(E_WorldType mode, E_WorldDifficulty difficulty) {
  WorldDifficulties[mode] = difficulty;
  Save();
}
E_WorldDifficulty UserGameSaveData::GetDifficulty(E_WorldType mode) const {
  return ValueOr(WorldDifficulties, mode, E_WorldDifficulty::Normal);
}

}  // namespace Korvane
