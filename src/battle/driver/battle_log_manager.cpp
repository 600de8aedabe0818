/*
 * Records a run as timed entries and renders that record as readable text or as CSV. Start drops
 * the subscriptions of the room before, then listens to the streams of the battle, the party, the
 * heroes and the stage events, whose handlers write through Log into LogData. The subscriptions
 * live in _dispose, so Stop or the next Start ends them while the entries stay. Both text forms
 * share one map header and one line builder and differ in their format string.
 */
#include "battle/driver/battle_log_manager.h"

#include <fmt/ranges.h>

#include "battle/characters/go_character_hero.h"
#include "battle/driver/battle_reports.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/character_status_hero.h"
#include "battle/stage/stage_event_manager.h"
#include "battle/stage/stage_manager.h"
#include "data/run/data_stage_map.h"
#include "data/run/data_stage_room_battle.h"
#include "data/run/data_stage_room_event.h"
#include "data/skills/data_hero_skill.h"
#include "framework/data/config/server_time.h"
#include "framework/data/util/mathf_ext.h"

namespace Korvane {

// Takes the values as they are at this moment, so later damage doesn't show in the entry. Two
// fractions become scaled integers: a critical damage rate of 1.5 is kept as 1500, a move speed of
// 3.25 as 325. The hero needs its data and its status set, as neither is checked.
BattleCharacterInfoEntity::BattleCharacterInfoEntity(const GoCharacterHero& hero)
    : Id(hero.DataHero->Master->id),
      Name(hero.DataHero->Name()),
      Atk(hero.StatusHero->Atk()),
      AtkSpeed(hero.StatusHero->AtkSpeed()),
      Hp(hero.CurrentHp()),
      MaxHp(hero.StatusHero->MaxHp()),
      Critical(hero.StatusHero->Critical()),
      CriticalDamage(MathfExt::RoundUpToInt(hero.StatusHero->CriticalDamageRate() * 1000)),
      MoveSpeed(MathfExt::RoundUpToInt(hero.StatusHero->MoveSpeed() * 100)) {}

// Keeps the type by its name, so a stored log doesn't depend on the order of the enum, but
// renaming a value changes what is written.
void BattleLogManager::Log(BattleLogType type, const std::string& text, int targetId, int value) {
  LogData.Logs.push_back({.TimeTick = ServerTime::Now(),
                          .LogType = EnumName(type),
                          .Log = text,
                          .TargetId = targetId,
                          .LogValue = value});
}

// Clearing first keeps a second call from writing everything twice. The handlers hold the room by
// value, so they go on naming this one after the map's current room has moved on.
void BattleLogManager::Start(BattleManager& manager) {
  _dispose.Clear();
  auto room = manager.DataMap->CurrentRoom;
  // Notes the party once for a map: with one open room the entry is made, while coming back to the
  // start room with four open adds none.
  if (room->IsStartRoom && manager.DataMap->OpenRoomCount() <= 1) AddMapInfo(manager);
  for (auto& hero : manager.PlayerManager->Heroes())
    if (hero) WatchHero(*hero);
  BattleReports::WatchRoom(manager, _dispose);

  using Type = BattleLogType;
  // A defeat outside a battle room leaves no GameOver entry.
  bool isFight = dynamic_cast<DataStageRoomBattle*>(room.get()) != nullptr;
  manager.OnGameOver
      .Subscribe([=, this](Unit) {
        if (isFight)
          Log(Type::GameOver, "GameOver By Event Battle " + room->StagePrefab(), room->Master->Id, 0);
      })
      .AddTo(_dispose);
  // The soul at the time of subscribing is kept in the handler as the base. Going from 120 to 150
  // writes the gain of 30 as the target id and the total of 150 as the value.
  manager.OnBattleClear
      .Subscribe([this, &manager, before = manager.Soul()](Unit) {
        int soul = manager.Soul();
        Log(Type::GetSoul, fmt::format("Get Soul (Total {})", soul), soul - before, soul);
      })
      .AddTo(_dispose);
  manager.PlayerManager->OnAddHeroSkill
      .Subscribe(
          [this](auto& skill) { Log(Type::RelicGet, "Relic Add " + skill->Name(), skill->Master->id, 0); })
      .AddTo(_dispose);
  // Waits until the player has control, so a room that is left before that has no entry.
  manager.OnGameStart
      .Subscribe([=, this](Unit) {
        Log(Type::RoomEnter, "Room Enter " + EnumName(room->RoomType), room->RoomId(), 0);
        auto* event = dynamic_cast<DataStageRoomEvent*>(room.get());
        if (event && event->EventMaster)
          Log(Type::Event, "Event Start " + std::string(event->EventMaster->SpecialType), room->RoomId(), 0);
      })
      .AddTo(_dispose);
  if (auto events = manager.Stage->EventManager) {
    // Builds one handler for each prefix. The handler keeps only the pointer, so pass literals,
    // which live as long as the program.
    auto log = [=, this](const char* text) {
      return [=, this](E_StageEventType type) { Log(Type::Event, text + EnumName(type), room->RoomId(), 0); };
    };
    events->OnEventAccept.Subscribe(log("Event Accept ")).AddTo(_dispose);
    events->OnEventReject.Subscribe(log("Event Reject ")).AddTo(_dispose);
  }
}

// Needs a hero in control; the partner may be missing and is then stored as null.
void BattleLogManager::AddMapInfo(BattleManager& manager) {
  auto& players = *manager.PlayerManager;
  auto* sub = players.SubHero();
  LogData.MapInfoLogs.push_back({.TimeTick = ServerTime::Now(),
                                 .WorldKey = manager.DataMap->Master()->WorldId,
                                 .Main = std::make_shared<BattleCharacterInfoEntity>(*players.ControlHero()),
                                 .Sub = sub ? std::make_shared<BattleCharacterInfoEntity>(*sub) : nullptr});
}

void BattleLogManager::WatchHero(GoCharacterHero& hero) {
  int id = hero.DataHero->Master->id;
  auto name = std::string(hero.DataHero->Master->Name);
  hero.OnDamageAfter
      .Subscribe([=, this, hero = Ptr(hero)](const GoCharacterBase::DamageAfter& after) {
        // A hit that leaves the hero dead gets no Damaged entry; the death is written by the
        // handler below.
        if (hero->IsDie()) return;
        // Only the first damage type is named. A hit of 25 without a type reads "HP(40/100) By ."
        // and has the value 25.
        auto& types = after.Damage->DamageTypes;
        auto by = types.empty() ? std::string() : EnumName(types.front());
        Log(BattleLogType::Damaged,
            fmt::format("HP({}/{}) By {}.", hero->CurrentHp(), hero->Status()->MaxHp(), by), id,
            after.Damage->Damage);
      })
      .AddTo(_dispose);
  hero.OnDieBefore.Subscribe([=, this](auto&) { Log(BattleLogType::Die, "Die " + name, id, 0); })
      .AddTo(_dispose);
  // A revival shares the type Die with a death, so only the text tells them apart.
  hero.OnRevive.Subscribe([=, this](auto&) { Log(BattleLogType::Die, "Revive " + name, id, 0); })
      .AddTo(_dispose);
}

// ── As text ──

namespace {

std::string TimeText(int64_t ticks) { return ToDateTime(ticks).Format("yyyy-MM-dd HH:mm:ss"); }

std::string TextOf(const std::shared_ptr<BattleCharacterInfoEntity>& hero) {
  // Keeps the [Sub] line in place for a party of one.
  if (!hero) return "-";
  return fmt::format("HeroId {} {} : Hp {}/{}, Atk {}, AtkSpeed {}, Critical {}, MoveSpeed {}", hero->Id,
                     hero->Name, hero->Hp, hero->MaxHp, hero->Atk, hero->AtkSpeed, hero->Critical,
                     hero->MoveSpeed);
}

std::string MapText(const BattleLogData& data) {
  std::vector<std::string> lines;
  for (auto& map : data.MapInfoLogs)
    lines.push_back(fmt::format("{} : Start World Key {}\n[Main] {}\n[Sub] {}", TimeText(map.TimeTick),
                                map.WorldKey, TextOf(map.Main), TextOf(map.Sub)));
  return fmt::format("<BattleLog MapInfoLogs>\n{}", fmt::join(lines, "\n"));
}

// A line for each entry; `form` takes its fields in their order.
std::string LogText(const BattleLogData& data, std::string_view form) {
  // The form is known only at run time, so fmt can't check it while compiling. It may use at most
  // the five fields passed here; a placeholder beyond them throws.
  std::vector<std::string> lines;
  for (auto& log : data.Logs)
    lines.push_back(fmt::format(fmt::runtime(form), TimeText(log.TimeTick), log.LogType, log.Log,
                                log.TargetId, log.LogValue));
  return fmt::to_string(fmt::join(lines, "\n"));
}

}  // namespace

std::string BattleLogManager::ToString() const {
  return MapText(LogData) + "\n<Log>\n" + LogText(LogData, "{} : {} > {}. TargetId {}, LogValue {}");
}

// The map header comes before the table, so a reader of the CSV has to skip to the line with the
// column names.
std::string BattleLogManager::ToCsv() const {
  return MapText(LogData) + "\n\n<CSV Log>\nTimeTick, LogType, Log, TargetId, LogValue\n" +
         LogText(LogData, "{}, {}, {}, {}, {}");
}

}  // namespace Korvane
