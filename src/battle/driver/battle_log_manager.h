#pragma once

#include "engine/core/subscription.h"
#include "engine/reflect/type.h"
#include "framework/framework.h"

namespace Korvane {

class BattleManager;
class GoCharacterHero;

// One thing that has happened.
struct BattleLogEntity {
  FIELDS((int64_t, TimeTick), (std::string, LogType), (std::string, Log), (int, TargetId), (int, LogValue))
};

// A hero as it begins a map.
struct BattleCharacterInfoEntity {
  FIELDS((int, Id), (std::string, Name), (int, Atk), (int, AtkSpeed), (int, Hp), (int, MaxHp),
         (int, Critical), (int, CriticalDamage),  // ‰
         (int, MoveSpeed))                        // in 0.01 of a unit

  BattleCharacterInfoEntity() = default;
  explicit BattleCharacterInfoEntity(const GoCharacterHero& hero);
};

struct BattleMapInfoEntity {
  FIELDS((int64_t, TimeTick), (int, WorldKey), (std::shared_ptr<BattleCharacterInfoEntity>, Main),
         (std::shared_ptr<BattleCharacterInfoEntity>, Sub))  // null in a party of one
};

struct BattleLogData {
  FIELDS((std::vector<BattleMapInfoEntity>, MapInfoLogs), (std::vector<BattleLogEntity>, Logs))
};

// What has happened in a run so far. It is kept with a suspended battle.
class BattleLogManager {
 public:
  NESTED_ENUM(BattleLogType, Damaged, RelicGet, Event, RoomEnter, GameOver, Die, GetSoul, UseSoul, RandomBox);

  BattleLogManager() = default;
  explicit BattleLogManager(BattleLogData data) : LogData(std::move(data)) {}

  // Writes down from now on what happens in this room.
  void Start(BattleManager& manager);
  void Stop() { _dispose.Clear(); }
  void Log(BattleLogType type, const std::string& text, int targetId, int value);

  std::string ToString() const;
  std::string ToCsv() const;
  BattleLogData LogData;

 private:
  void AddMapInfo(BattleManager& manager);
  void WatchHero(GoCharacterHero& hero);

  Subscriptions _dispose;
};

}  // namespace Korvane
