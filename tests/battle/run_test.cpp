#include "battle/driver/battle_event_collector.h"
#include "battle/driver/scene_param.h"
#include "data/run/data_world.h"
#include "master/run_masters.h"
#include "support/battle_test.h"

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
  battle->AddSoul(25);
  EXPECT_EQ(told, "+7 =7 +25 =32 ^2 ");
  EXPECT_EQ(battle->GetCurrentLevel(), 3);
  EXPECT_FLOAT_EQ(battle->GetCurrentExpRate(15), 0.25f);
  EXPECT_EQ(battle->GetLevelUpCount(32, 25), 2);
}

TEST_F(RunTest, CountsSurviveABreak) {
  BattleEventCollector counts;
  counts.ChargeStartCount = 3;
  counts.HitPenaltyPoint = 40;
  counts.RelicBuyPoint = 5;
  BattleEventCollector later(FromJson<BattleEventCollectorRawData>(ToJson(counts.GetRawData())));
  EXPECT_EQ(later.ChargeStartCount, 3);
  EXPECT_EQ(later.HitPenaltyPoint, 40);
  EXPECT_EQ(later.RelicBuyPoint, 5);
}

}  // namespace
}  // namespace Korvane
