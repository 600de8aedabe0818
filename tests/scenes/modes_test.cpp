/*
 * Checks the rules behind the side modes without drawing a screen: which levels are open, when
 * entries come back, and who may sweep. Each test puts table rows in place first and user data
 * next, then builds the object under test from them. Rows belong to the fixture, but user data and
 * preferences are shared by the process, so the fixture empties them at its end.
 */
#include "engine/io/preferences.h"
#include "framework/upward.h"
#include "master/hero_masters.h"
#include "scenes/modes/level_groups.h"
#include "scenes/modes/sweep_roster.h"
#include "support/interface_test.h"
#include "support/master_rows.h"
#include "userdata/heroes/user_character_use_case.h"
#include "userdata/worlds/user_world_info_model.h"

namespace Korvane {
namespace {

class SideModesTest : public InterfaceTest {
 protected:
  SideModesTest() { rows.Add<HeroTagSkillMaster>({.Key = "Dash"}); }
  ~SideModesTest() override {
    RepositoryMain::Reset();
    UserGameSaveData::Instance() = {};
    Preferences::DeleteAll();
  }

  // The row has to be added before the model is asked for by the same id. Each hero gets a group
  // of its own, and MaxLevel 30 leaves room for the levels used here.
  SweepRoster::Hero AddHero(int id, const char* rarity, const char* element, int level) {
    rows.Add<RevenantMaster>({.id = id,
                              .GroupKey = id,
                              .Rarity = rarity,
                              .Grade = 1,
                              .ElementType = element,
                              .MaxLevel = 30,
                              .TagSkill = "Dash",
                              .HpMin = 100,
                              .HpMax = 3000});
    return UserCharacterUseCase().GetDefaultModel(id, level);
  }

  MasterRows rows;
};

TEST_F(SideModesTest, LevelsAreOpenUpToTheFirstGapAndASavedChoiceStaysAmongThem) {
  // The worlds are 11, 12 and 13, but each level waits for the world in OpenWorldId, so clearing
  // worlds 1, 2 and 3 is what opens them.
  for (int level : {1, 2, 3})
    rows.Add<WorldMaster>(
        {.World = 10 + level, .GroupId = 7, .Index = level, .WorldType = "Zedizev", .OpenWorldId = level});
  auto levels = LevelGroup::AllOf(WorldType::Zedizev).at(0);
  auto clear = [](int world) { UserWorldInfoUseCase().Set({.WorldId = world, .IsClear = true}); };
  // World 3 alone opens nothing, because level 1 still waits for world 1 and counting stops at the
  // first gap.
  clear(3);
  EXPECT_EQ(ZedizevData(levels).OpenCount, 0);
  EXPECT_EQ(MaterialData(levels, MaterialType::Gold).OpenCount, 1) << "its first level is always open";
  clear(1);
  EXPECT_EQ(ZedizevData(levels).OpenCount, 1);
  clear(2);
  // All three levels are open now, at indices 0 to 2. A saved -1 becomes 0 and a saved 9 becomes
  // 2.
  for (auto [saved, selected] : {std::pair(-1, 0), {0, 0}, {1, 1}, {9, 2}}) {
    UserGameSaveData::Instance().Abadons["7_CurrentSelectLevel"] = saved;
    ZedizevData dungeon(levels);
    EXPECT_EQ(dungeon.CurrentSelectLevel, selected) << saved;
    EXPECT_EQ(dungeon.IsNextLevelNew(), selected == 1) << saved;
  }
}

// The lobby would begin the new day twice.
TEST_F(SideModesTest, EntriesDontComeBackBeforeTheDayEndsByTheClientsClock) {
  GlobalConfigText = [](const std::string&, const std::string&) { return "05:00:00"; };
  // With the day ending at 05:00:00, a told time of 04:59:58 is moved to 05:00:00, while 05:00:01
  // is kept.
  auto reset = DateTime::Of(2024, 3, 5, 5), later = reset.AddSeconds(1);
  for (auto [told, expected] : {std::pair(reset.AddSeconds(-2), reset), {later, later}}) {
    RepositoryMain::Instance().User.Set({.WorldChallangeInitRemainDateTime = told});
    EXPECT_EQ(MaterialData::ResetTime(), expected);
  }
  // The fixture's destructor doesn't touch this hook, so the test itself puts back one that
  // answers with the fallback.
  GlobalConfigText = [](const std::string&, const std::string& fallback) { return fallback; };
}

TEST_F(SideModesTest, OnlyRestedHeroesWhoMeetAConditionCanSweep) {
  // Meeting one of the two conditions is enough: weak is N and level 1, yet passes the second.
  SweepMaster rules{.REQUIRE_RARITY_1 = "SR",
                    .REQUIRE_GRADE_1 = 1,
                    .REQUIRE_ELEMENT_1 = "Fire",
                    .REQUIRE_LV_1 = 10,
                    .REQUIRE_RARITY_2 = "any",
                    .REQUIRE_GRADE_2 = 1,
                    .REQUIRE_ELEMENT_2 = "Water",
                    .REQUIRE_LV_2 = 1};
  auto now = DateTime().AddSeconds(1000);
  auto young = AddHero(1, "SR", "Fire", 9), common = AddHero(2, "R", "Fire", 20);
  auto resting = AddHero(3, "SR", "Fire", 20), weak = AddHero(4, "N", "Water", 1);
  auto strong = AddHero(5, "SR", "Fire", 30), middling = AddHero(6, "SR", "Fire", 10);
  // A return time equal to now still counts as resting.
  resting->SweepReturnDateTime = now;

  SweepRoster roster({young, common, resting, weak, strong, middling}, rules, now);
  std::vector<SweepRoster::Hero> listed;
  for (auto& candidate : roster.Candidates()) listed.push_back(candidate.CharacterData);
  EXPECT_THAT(listed, testing::ElementsAre(strong, middling, weak, resting, young, common));

  // Resting and young are refused, weak and strong take the two places, and middling finds none
  // free. Toggling weak again frees the first place, which middling then takes.
  for (auto& hero : {resting, young, weak, strong, middling}) roster.Toggle(hero);
  EXPECT_THAT(roster.Chosen(), testing::ElementsAre(weak, strong));
  for (auto& hero : {weak, middling}) roster.Toggle(hero);
  EXPECT_THAT(roster.Chosen(), testing::ElementsAre(middling, strong));

  // Only strong could go, and ChooseStrongest leaves both places empty rather than fill one.
  SweepRoster lonely({strong, resting}, rules, now);
  lonely.ChooseStrongest();
  EXPECT_THAT(lonely.Chosen(), testing::ElementsAre(nullptr, nullptr));
}

}  // namespace
}  // namespace Korvane
