/*
 * Checks the bookkeeping of a run without entering a room: souls that add up to levels, event
 * counts that go through JSON and back, and a battle log written as text and as CSV. The first
 * case works on the battle's tables and events, the other two on objects of their own.
 */
#include "battle/driver/battle_break.h"
#include "battle/driver/battle_event_collector.h"
#include "battle/driver/scene_param.h"
#include "data/run/data_world.h"
#include "engine/io/preferences.h"
#include "master/run_masters.h"
#include "support/battle_test.h"
#include "support/temp_folder.h"
#include "userdata/heroes/user_team_model.h"

namespace Korvane {
namespace {

class RunTest : public BattleTest {};

TEST_F(RunTest, SoulRaisesTheLevel) {
  rows.Add<SoulLevelMaster>({.Level = 1, .GainExp = 10});
  rows.Add<SoulLevelMaster>({.Level = 2, .GainExp = 20});
  rows.Add<SoulLevelMaster>({.Level = 3, .GainExp = 30});
  std::string told;
  battle->OnGetSoul.Subscribe([&](int soul) { told += fmt::format("+{} ", soul); });
  battle->OnUpdateSoul.Subscribe([&](int soul) { told += fmt::format("={} ", soul); });
  battle->OnLevelUp.Subscribe([&](int levels) { told += fmt::format("^{} ", levels); });
  battle->AddSoul(7);
  // The total of 32 passes 10, which ends level 1, and 10 + 20 = 30, which ends level 2. Both
  // levels are told in one event, after the gain and the new total.
  battle->AddSoul(25);
  EXPECT_EQ(told, "+7 =7 +25 =32 ^2 ");
  EXPECT_EQ(battle->GetCurrentLevel(), 3);
  // Of 15 souls 10 went into level 1, so 5 of the 20 that level 2 needs are there: a quarter.
  EXPECT_FLOAT_EQ(battle->GetCurrentExpRate(15), 0.25f);
  EXPECT_EQ(battle->GetLevelUpCount(32, 25), 2);
}

TEST_F(RunTest, CountsSurviveABreak) {
  BattleEventCollector counts;
  counts.ChargeStartCount = 3;
  counts.HitPenaltyPoint = 40;
  counts.RelicBuyPoint = 5;
  // A count comes through only if the raw data carries it, the JSON text holds it and the
  // constructor takes it back.
  BattleEventCollector later(FromJson<BattleEventCollectorRawData>(ToJson(counts.GetRawData())));
  EXPECT_EQ(later.ChargeStartCount, 3);
  EXPECT_EQ(later.HitPenaltyPoint, 40);
  EXPECT_EQ(later.RelicBuyPoint, 5);
}

TEST_F(RunTest, TheLogCanBeReadAndCounted) {
  BattleLogManager log;
  const std::string columns = "<CSV Log>\nTimeTick, LogType, Log, TargetId, LogValue\n";
  EXPECT_EQ(log.ToCsv(), "<BattleLog MapInfoLogs>\n\n\n" + columns);
  auto noon = DateTime::Of(2024, 3, 5, 12).Ticks;
  auto ada = std::make_shared<BattleCharacterInfoEntity>(FromJson<BattleCharacterInfoEntity>(
      R"({"Id": 7, "Name": "Ada", "Atk": 1, "AtkSpeed": 2, "Hp": 3, "MaxHp": 4, "Critical": 5, "MoveSpeed": 6})"));
  log.LogData = {
      .MapInfoLogs = {{noon, 10011, ada}},
      .Logs = {{noon, "Die", "Die Ada", 7, 0}, {noon, "GetSoul", "Get Soul (Total 135)", 35, 135}}};
  // Both forms of the log open with this text, so it is written once; an absent partner shows as a
  // dash.
  const std::string maps =
      "<BattleLog MapInfoLogs>\n2024-03-05 12:00:00 : Start World Key 10011\n"
      "[Main] HeroId 7 Ada : Hp 3/4, Atk 1, AtkSpeed 2, Critical 5, MoveSpeed 6\n[Sub] -\n";
  EXPECT_EQ(log.ToString(),
            maps +
                "<Log>\n2024-03-05 12:00:00 : Die > Die Ada. TargetId 7, LogValue 0\n"
                "2024-03-05 12:00:00 : GetSoul > Get Soul (Total 135). TargetId 35, LogValue 135");
  EXPECT_EQ(log.ToCsv(), maps + "\n" + columns +
                             "2024-03-05 12:00:00, Die, Die Ada, 7, 0\n"
                             "2024-03-05 12:00:00, GetSoul, Get Soul (Total 135), 35, 135");
}

}  // namespace
}  // namespace Korvane
