#pragma once

#include "data/enums/common_enums.h"
#include "data/packets/shop_packets.h"
#include "framework/data/util/date_time.h"
#include "userdata/device/held_save_data.h"

namespace Korvane {

ENUM(MaterialType, Gold, Level, Weapon);

struct SpinEventState {
  FIELDS((DateTime, Item1),  // when the next free spin comes
         (int, Item2))       // free spins left
};

// The choices and marks that only this device needs. Whoever changes a field calls Save() to keep it; the
// setters do so themselves.
struct UserGameSaveData : HeldSaveData<UserGameSaveData> {
  static constexpr std::string_view SaveName = "Korvane.Core.UserGameSaveData";
  using Numbers = std::map<std::string, int>;
  using EventTimes = std::map<EventType, DateTime>;
  using MaterialLevels = std::map<MaterialType, int>;
  using Difficulties = std::map<E_WorldType, E_WorldDifficulty>;

  FIELDS((std::string, DeviceToken),  // for push messages; empty until there is one
         (DateTime, BannerDontShowDate), (std::vector<BannerInfo>, BannerInfos), (E_ServerDev, ServerDev),
         (int, CurrentDurirudeSeasonNum),       // the last in which a floor was cleared
         (DateTime, CurrentDurirudeSeasonEnd),  // its end, as the numbers come again
         (EventTimes, Events),                  // where older versions kept the next free spin
         (SpinEventState, SpinEvent),
         (int64_t, LastMailIdx),                         // the newest mail when nothing was left to collect
         (E_WorldType, OpenExpeditionContents),          // newly opened, to be announced; None after that
         (std::vector<std::string>, AnnouncedContents),  // parts of the game that the lobby has announced
         (int64_t, GachaAskPopupTime),  // the day on which he wasn't to be asked again, see IsShowPopupTime
         (bool, IsBuyStarterPackage),
         (std::vector<int>, GachaSummonVideoPlayIds),  // the summons whose video has played by itself
         (int, PrevMaterialsType), (int, PrevMaterialsOpenCount),
         (MaterialLevels, Materials),  // the level last chosen, from 0
         (int, PrevAbadonWorldIndex), (Numbers, Abadons), (int, gloomriftSelectWorldId),
         (Difficulties, WorldDifficulties),
         (int64_t, Account))  // whose marks and choices these are; 0 in a record of an older version

  // Whoever signs in on the device of another begins with nothing seen or chosen.
  void BelongTo(int64_t account);

  // The player may be asked again before he spends moonstones on a summon or on elixir.
  bool IsShowPopupTime() const;

  // Sets `SpinEvent` to the time that an older version kept in `Events`, at each visit to the title anew.
  void ChangeData();
  void SetSpinEvent(DateTime nextFreeTime, int freeCount);
  // 0 for what was never set.
  void SetAbadonsData(const std::string& key, int value);
  int GetAbadonData(const std::string& key) const;
  void SetMaterialsData(MaterialType type, int value);
  int GetMaterialsData(MaterialType type) const;
  // Normal until the player has chosen.
  void SetDifficulty(E_WorldType mode, E_WorldDifficulty difficulty);
  E_WorldDifficulty GetDifficulty(E_WorldType mode) const;
};

}  // namespace Korvane
