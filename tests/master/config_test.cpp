/*
 * Looks up config values by key, reads records from JSON texts and finds heroes by group and
 * grade. Each test puts just the rows it needs into a MasterRows, and the static lookups of the
 * master classes then answer from them.
 */
#include <gmock/gmock.h>

#include "master/config_masters.h"
#include "master/hero_masters.h"
#include "support/master_rows.h"

namespace Korvane {
namespace {

struct RefreshCost {
  FIELDS((int, RefreshCount), (int, NeedMoonstone))
};
struct ShopConfig {
  FIELDS((int, Limit), (std::vector<RefreshCost>, RefreshCosts))
};

TEST(GlobalConfig, TheDefaultIsOnlyForAKeyWithoutARow) {
  MasterRows rows;
  rows.Add<GlobalConfigMaster>({.id = 7, .Key = "HealKit", .ValueFloat = 0.5f});
  // The row exists but holds only a float, so the answer is 0 and not the default of 100. Its text
  // is null for the same reason.
  EXPECT_EQ(GlobalConfigMaster::GetInt("HealKit", 100), 0);
  EXPECT_EQ(GlobalConfigMaster::GetFloat(E_GlobalConfig::HealKit, 1), 0.5f);
  EXPECT_TRUE(GlobalConfigMaster::GetString("HealKit", "none").IsNull());
  EXPECT_EQ(GlobalConfigMaster::GetId("HealKit"), 7);
  EXPECT_EQ(GlobalConfigMaster::GetInt("Other", 100), 100);
  // An enum value without a name has no key either and gets the default.
  EXPECT_EQ(GlobalConfigMaster::GetInt(static_cast<E_GlobalConfig>(99), 3), 3);
  EXPECT_EQ(GlobalConfigMaster::GetString("Other", "none"), "none");
  EXPECT_EQ(GlobalConfigMaster::GetId("Other"), 0);
}

TEST(GlobalConfig, ReadsJsonFromTheKeyNamedAfterTheRecord) {
  MasterRows rows;
  // Limit and RefreshCount are left out, which must not keep the rest from being read.
  rows.Add<GlobalConfigMaster>(
      {.Key = "ShopConfig", .ValueString = R"({"RefreshCosts": [{"NeedMoonstone": 5}]})"});
  rows.Add<GlobalConfigMaster>(
      {.Key = "RefreshCost", .ValueString = R"([{"RefreshCount": 1}, {"RefreshCount": 2}])"});
  rows.Add<GlobalConfigMaster>({.Key = "Unlock", .ValueString = R"({"WorldID": 12})"});
  rows.Add<GlobalConfigMaster>({.Key = "Empty"});
  rows.Add<GlobalConfigMaster>({.Key = "Broken", .ValueString = "{"});
  using Numbers = std::map<std::string, int>;
  // No key is given, so the name of the record is used. A list goes by the name of its elements.
  EXPECT_EQ(GlobalConfigMaster::GetDataAtJson<ShopConfig>()->RefreshCosts.at(0).NeedMoonstone, 5);
  EXPECT_EQ(GlobalConfigMaster::GetDataAtJson<std::vector<RefreshCost>>()->at(1).RefreshCount, 2);
  EXPECT_EQ(GlobalConfigMaster::GetDataAtJson<Numbers>("Unlock")->at("WorldID"), 12);
  // A row without text and a missing row both give nothing. Only a text that is no JSON throws.
  EXPECT_FALSE(GlobalConfigMaster::GetDataAtJson<Numbers>("Empty"));
  EXPECT_FALSE(GlobalConfigMaster::GetDataAtJson<Numbers>("Missing"));
  EXPECT_THROW(GlobalConfigMaster::GetDataAtJson<Numbers>("Broken"), FormatError);
}

TEST(HeroMasters, AreFoundByGroupAndGrade) {
  MasterRows rows;
  rows.Add<RevenantMaster>({.id = 13, .GroupKey = 2, .Rarity = "SSR", .Grade = 1});
  rows.Add<RevenantMaster>({.id = 11, .GroupKey = 1, .Rarity = "SR", .Grade = 2});
  rows.Add<RevenantMaster>({.id = 12, .GroupKey = 1, .Rarity = "sr", .Grade = 1});
  // Row 11 of the same group comes first, but its grade is 2.
  EXPECT_EQ(RevenantMaster::GetByGroupKey(1, 1)->id, 12);
  EXPECT_EQ(RevenantMaster::GetByGroupKey(1, 3), nullptr);
  EXPECT_EQ(RevenantMaster::Get(13)->ERarity(), Rarity::SSR);
  // The row with "sr" can be loaded and found. Its spelling matters only when the rarity is asked
  // for.
  EXPECT_THROW(RevenantMaster::Get(12)->ERarity(), FormatError);
}

}  // namespace
}  // namespace Korvane
