/*
 * Gives the content checks small sets of rows and files with known mistakes and compares the
 * complaints they write. In the fixture's tests, sources go to a temporary folder,
 * ReadSourceTables() turns the JSON into tables, and the checks add to one list of complaints in
 * the order they are called. ElementsAre therefore also proves that nothing else was named and
 * that the order holds, while HasSubstr leaves the rest of the wording free. The last test fills
 * the game's own tables in memory instead, because CheckNeededRows() takes no tables.
 */
#include <gmock/gmock.h>

#include "engine/draw/texture.h"
#include "master/config_masters.h"
#include "master/event_masters.h"
#include "master/hero_masters.h"
#include "master/missile_masters.h"
#include "master/mode_masters.h"
#include "master/reward_masters.h"
#include "master/run_masters.h"
#include "master/shop_masters.h"
#include "master/skill_masters.h"
#include "master/world_masters.h"
#include "packer/art.h"
#include "packer/kinds.h"
#include "packer/named_files.h"
#include "packer/needed_rows.h"
#include "packer/references.h"
#include "packer/second_rows.h"
#include "packer/texts.h"
#include "packer/worlds.h"
#include "support/master_rows.h"
#include "support/temp_folder.h"

namespace Korvane {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Each test gets a new fixture and so an empty folder. Tests that go through several cases have to
// empty it themselves between them.
class ContentCheckTest : public testing::Test {
 protected:
  // The name of the file is the name of the table, and the rows are written as they stand, so a
  // case can also hold broken JSON or a table that doesn't exist.
  void Table(const std::string& name, const std::string& rows) {
    Files::Write(_folder / ("master/" + name + ".json"), rows);
  }
  // Reads everything under master and runs two of the checks. Mistakes found while reading come
  // first in the result. Other checks, such as CheckParameters(), have to be called by the test
  // itself.
  Complaints Check() {
    Complaints complaints;
    auto tables = ReadSourceTables(_folder / "master", complaints);
    // TXT_SHIPPED stands for a text that is known without a row in LocalizeMaster.
    CheckReferences(tables, {"TXT_SHIPPED"}, complaints);
    CheckSampleRows(tables, complaints);
    return complaints;
  }

  TempFolder _folder;
};

TEST_F(ContentCheckTest, NamesFileRowAndColumnOfEveryMistake) {
  // Each case has to bring exactly one complaint. The row number counts the entries of the file,
  // so the rows that a list such as "id": [3, 4] unfolds into share one number and differ by the
  // key in brackets. An entry with "like" takes over the cells of an earlier one, and a mistake it
  // merely takes over isn't named again. Of the products 9 to 12, only 9 is named: 10 repeats it,
  // 11 has a BuyCount and 12 has a Price, so it isn't free.
  struct Case {
    std::string table, rows, complaint;
  } cases[] = {
      {"GuideTipMaster", R"([{"id": 7, "Guide_Locate": "Misson"}])",
       "GuideTipMaster.json: row 1 (7), Guide_Locate: \"Misson\" is no E_GuideType"},
      {"EquipSkillMaster", R"([{"id": 3, "SkillType": "Status", "SkillId": "Might"}])",
       "row 1 (3), SkillId: \"Might\" is no SkillId of StatusSkillMaster"},
      {"EnemySummonMaster", R"([{"Key": "Pack", "Monster10": "Wolf"}])",
       "row 1 (Pack), Monster10: \"Wolf\" is no row of EnemyMaster"},
      {"EnemyMaster",
       R"([{"Key": "Cub", "ElementType": "Fire", "MoveType": "Walk", "Grade": "Normal", "Icon": "Mon_Cub"},
           {"Key": "Bear", "like": "Cub"}])",
       "row 2 (Bear), Icon: \"Mon_Cub\" is that of Cub"},
      {"GloomriftRoomMaster",
       R"([{"Id": 1, "RoomId": 9, "RoomType": "Battle", "ClearCondition": "Default"}])",
       "row 1 (1), Id: no stage has this room"},
      {"ShopPopUpProductInfoMaster",
       R"([{"id": 9, "GoodsType": "Coin", "Price": 5, "ConditionType": "RevenantLevl.1030.10"}])",
       "row 1 (9), ConditionType: \"RevenantLevl\" is no PurchaseLimitType"},
      {"ShopPopUpProductInfoMaster",
       R"([{"id": 9, "GoodsType": "Coin", "ConditionType": "Daily", "Enable": true}, {"id": 10, "like": 9},
           {"id": 11, "like": 9, "BuyCount": 1}, {"id": 12, "like": 9, "Price": 5}])",
       "row 1 (9), BuyCount: a free product needs it"},
      {"ShopPopUpProductInfoMaster", R"([{"id": 9, "GoodsType": "IAP"}])",
       "row 1 (9), id: \"9\" is no ProductID of ShopIAPInfoMaster"},
      {"MissileMaster", R"([{"MissileId": "Bolt", "BulletType": ""}])", "row 1 (Bolt), BulletType: is empty"},
      {"BgmMaster", R"([{"id": 1}, {"id": 2, "Loop": 1}])", "row 2 (2), Loop: no such column"},
      {"BgmMaster", R"([{"id": 1}, {"id": 1}])", "row 2 (1), id: stands twice, first in row 1 of "},
      {"BgmMaster", R"([{"id": 4, "IsLoop": "yes"}])",
       "row 1 (4), IsLoop: expected an integer, found \"yes\""},
      {"BgmMaster", R"([{"id": 4,])", "BgmMaster.json: "},
      {"EventMaster", R"([{"Id": 7, "EventType": "Spin", "EndDate": "soon"}])",
       "row 1 (7), EndDate: \"soon\" is no date"},
      {"EventMaster", R"([{"Id": 7, "EventType": "Spin", "EndDate": "01.03.2027"}])",
       "row 1 (7), EndDate: \"01.03.2027\" is no date"},
      {"EventMaster",
       R"([{"Id": 7, "EventType": "Spin", "StartDate": "20260202000000", "EndDate": "2026-02-01"}])",
       "row 1 (7), EndDate: isn't later than StartDate"},
      {"EventMaster", R"([{"Id": 7, "EventType": "Bingo", "EventTargetID": 2}])",
       "row 1 (7), EventTargetID: \"2\" is no row of BingoMaster"},
      {"EventMaster", R"([{"Id": 7, "EventType": "Spin", "EventTargetID": 2}])",
       "row 1 (7), EventTargetID: \"2\" is no row of SpinMaster"},
      {"AttendanceMaster", R"([{"Id": 3, "AttendanceId": 5, "type": "Event"}])",
       "AttendanceId: \"5\" is no AttendanceId of AttendanceRewardMaster"},
      {"BgmMaster", R"([{"id": 4}, {"id": 5, "like": 3}])", "row 2: like: no entry above begins with 3"},
      // Whoever builds on a mistake has made none.
      {"BgmMaster", R"([{"id": 4, "like": 3}, {"id": 5, "like": 4}, {"id": 6, "like": 3}])",
       "row 1: like: no entry above begins with 3"},
      {"BgmMaster", R"([{"id": 4, "IsLoop": "yes"}, {"id": [5, 6], "like": 4}])",
       "row 1 (4), IsLoop: expected an integer, found \"yes\""},
      {"EquipSkillMaster",
       R"([{"id": [3, 4], "SkillType": "Status", "SkillId": "Might"}, {"id": 5, "like": 3}])",
       "row 1 (3), SkillId: \"Might\" is no SkillId of StatusSkillMaster"},
      {"BgmMaster", R"([{"id": [4, 5], "IsLoop": [1, 0, 1]}])",
       "row 1: id lists 2 cells, but IsLoop lists 3"},
      {"BmgMaster", "[]", "BmgMaster.json: no master table has this name"},
      {"ShopPopUpProductInfoMaster",
       R"([{"id": 1, "GoodsType": "Coin", "Price": 9, "DiscountPrice": 6}, {"id": 2, "like": 1, "Price": 5}])",
       "row 2: Price is new, but DiscountPrice is still that of 1"},
      {"HeroSkillMaster", R"([{"id": 3, "HeroSkillId": "Dud", "SkillType": "Revive"}])",
       "row 1 (Dud), HeroSkillId: no group offers this relic, and nobody has this skill"},
  };
  for (auto& [table, rows, complaint] : cases) {
    Table(table, rows);
    EXPECT_THAT(Check(), ElementsAre(HasSubstr(complaint))) << rows;
    // A table left behind would be read along with the next case and bring its complaint again.
    Files::Delete(_folder / "master");
  }
}

TEST_F(ContentCheckTest, NamesEachRowThatIsWrongByWhatItHasFromASoundOne) {
  // The first event ends on 1 February and has no start, so it is sound. Events 2 and 3 take over
  // that end but start in March and April, so each has made a mistake of its own. Event 4 adds
  // nothing to 3 and isn't named.
  Table("EventMaster", R"([{"Id": 1, "EventType": "Spin", "EndDate": "2026-02-01"},
    {"Id": 2, "like": 1, "StartDate": "2026-03-01"}, {"Id": 3, "like": 1, "StartDate": "2026-04-01"},
    {"Id": 4, "like": 3}])");
  EXPECT_THAT(Check(), ElementsAre(HasSubstr("(2), EndDate"), HasSubstr("(3), EndDate")));
}

TEST_F(ContentCheckTest, AHeroWhoIsLikeAnotherHasMemoriesAndASkinOfHisOwn) {
  // Row 2 is another grade of the hero in group 8 and may share his PieceId 5 and skin 3. Row 3
  // opens group 9 and takes over both, which makes them wrong. Row 4 belongs to group 9 as well
  // and only repeats what row 3 did.
  Table("RevenantMaster", R"([
    {"id": 1, "GroupKey": 8, "PieceId": 5, "DefaultSkinId": 3}, {"id": 2, "like": 1, "Grade": 2},
    {"id": 3, "like": 1, "GroupKey": 9}, {"id": 4, "like": 3, "Grade": 2}])");
  auto complaints = Check();
  // The rows are too sparse to be sound in other ways, so only complaints about shared values are
  // kept.
  std::erase_if(complaints, [](auto& complaint) { return complaint.find("is that of") == complaint.npos; });
  EXPECT_THAT(complaints, ElementsAre(HasSubstr("row 3 (3), PieceId: \"5\" is that of 8"),
                                      HasSubstr("row 3 (3), DefaultSkinId: \"3\" is that of 8")));
}

// The second row of each table does without.
TEST_F(ContentCheckTest, SomeColumnsMustNotBeEmpty) {
  // In each case the first row lacks a cell it needs, and the second shows when the cell may be
  // missing. A usable item needs an InvenType, for example, and one that isn't usable does not.
  // ContinueTime needs a ValueInt even though its ValueFloat is set, while GoblinTime does with
  // the ValueFloat.
  struct Case {
    std::string table, rows, complaint;
  } cases[] = {
      {"GloomriftRoomMaster",
       R"([{"Id": 1, "ClearCondition": "AttackHitCount"}, {"Id": 2, "ClearCondition": "KillCount"}])",
       "(1), TargetCount: "},
      {"SelectSkillConditionMaster", R"([{"SkillGroupID": 1, "Count": 3}, {"SkillGroupID": 2}])",
       "(1), SelectLimit: "},
      {"ItemMaster", R"([{"id": 1, "Usable": true}, {"id": 2, "Usable": false}])", "(1), InvenType: "},
      {"GlobalConfigMaster",
       R"([{"id": 1, "Key": "ContinueTime", "ValueFloat": 10}, {"id": 2, "Key": "GoblinTime", "ValueFloat": 5}])",
       "(ContinueTime), ValueInt: "},
      {"ShopIAPInfoMaster", R"([{"id": 1, "DiscountPrice": 5}, {"id": 2, "Price": 5}])", "(1), Price: "},
      {"GachaMasterRev",
       R"([{"GachaID": 1, "RequiredAmount1": 1, "Enable": true}, {"GachaID": 2, "Enable": false}])",
       "(1), RequiredAmount10: "},
  };
  for (auto& [table, rows, complaint] : cases) {
    Table(table, rows);
    Complaints complaints;
    // Reading and checking write to the same list, so these rows also have to be read without a
    // complaint. References aren't checked here, which is why the rows can do without the tables
    // they would point to.
    CheckParameters(ReadSourceTables(_folder / "master", complaints), complaints);
    EXPECT_THAT(complaints, ElementsAre(HasSubstr(complaint))) << rows;
    Files::Delete(_folder / "master");
  }
}

TEST_F(ContentCheckTest, FollowsReferencesOfSeveralNamesAndByKind) {
  // A row with a plain word and a table without rows bring no complaint.
  Table("BanNickNameMaster", R"([{"id": 1, "BanNickName": "admin"}])");
  Table("RevenantLevelTableMaster", "[]");
  // LocationKey names two texts, split at the semicolon. The first is among the texts passed to
  // the check and the second is in LocalizeMaster below, so each part is looked up in both places.
  Table("ItemMaster", R"([
    {"id": 5, "ItemType": "Coin", "NameKey": "TXT_SHIPPED", "LocationKey": "TXT_SHIPPED;TXT_OWN"}])");
  Table("LocalizeMaster", R"([{"Key": "TXT_OWN"}])");
  // The same AssetId 5 is looked up in a table that depends on RewardType. As Goods it finds the
  // item above, as Equipment it finds nothing in EquipMaster.
  Table("RewardMaster", R"([
    {"Id": 1, "AssetId": 5, "RewardType": "Goods", "param1": "Coin"},
    {"Id": 2, "AssetId": 5, "RewardType": "Equipment"}])");
  EXPECT_THAT(Check(), ElementsAre(HasSubstr("row 2 (2), AssetId: \"5\" is no row of EquipMaster")));
}

TEST_F(ContentCheckTest, NamesKindsWithoutARowAndRowsThatCantWork) {
  // Candle gives Revive a row, so that kind must not be reported as unused, but it lacks Param2.
  // Dud has a kind that does nothing. Feast lies one above its limit of 1000.
  Table("HeroSkillMaster", R"([
    {"HeroSkillId": "Candle", "SkillType": "Revive", "Param1": 1, "MaxLevel": 1},
    {"HeroSkillId": "Dud", "SkillType": "DotDamageUp", "MaxLevel": 1},
    {"HeroSkillId": "Feast", "SkillType": "InstantHeal", "Param1": 1001, "MaxLevel": 1}])");
  Table("HeroTagSkillMaster", R"([{"Key": "Moth", "SkillType": "SummonPet", "Param2": 700, "Param3": 300}])");
  // A warning time without a range can't work, so Ray is named. Glint has neither and passes.
  Table("MissileMaster", R"([
    {"MissileId": "Ray", "BulletType": "Lazer", "Prefab": "Ray", "Scale": 1000, "WarningTime": 1},
    {"MissileId": "Glint", "BulletType": "Lazer", "Prefab": "Ray", "Scale": 1000}])");
  // A 0 counts as not set.
  Table("RewardMaster", R"([{"Id": 8, "param2": 0}])");
  Complaints kinds, parameters;
  // Whatever reading complains of lands in the first list, so the exact comparison of the second
  // sees only CheckParameters().
  auto tables = ReadSourceTables(_folder / "master", kinds);
  CheckIdleKinds(tables, kinds);
  CheckKindsInUse(tables, kinds);
  // With so few rows many kinds have none, so the test looks for single complaints and doesn't
  // compare the whole list.
  EXPECT_THAT(kinds, testing::Contains("HeroSkillMaster: no row has the SkillType Levitation"));
  EXPECT_THAT(kinds, testing::Contains(HasSubstr("(Dud), SkillType: DotDamageUp does nothing")));
  EXPECT_THAT(kinds, testing::Not(testing::Contains(HasSubstr("SkillType Revive"))));
  CheckParameters(tables, parameters);
  // The complaints come in the order of the check and not of the tables: Moth stands before
  // Candle, although HeroTagSkillMaster was written later and its name sorts later.
  EXPECT_THAT(parameters, ElementsAre(HasSubstr("(Moth), Param3: 300 can't work: it must be at least 1000"),
                                      HasSubstr("(Candle), Param2: can't work unless it is set"),
                                      HasSubstr("(Feast), Param1: 1001 can't work: it must be at most 1000"),
                                      HasSubstr("(Ray), WarningRange: can't work unless it is set"),
                                      HasSubstr("(8), param2: can't work unless it is set")));
}

TEST_F(ContentCheckTest, ARelicMayDoWhateverTheGameKnowsAndNothingElse) {
  // A relic names a script without the number at its end. Bit_Random fits Bit_Random_1 and Disc
  // fits Disc_1, but Bit fits none, because what follows it is more than a number.
  Table("MissileScriptMaster",
        R"([{"id": [1, 2, 3, 4], "Key": ["Bit_Random_1", "Bit_Random_2", "Disc_1", "Disc_Big"]}])");
  Table("TimeEffectMaster", R"([{"SkillId": "Slow"}])");
  Table("StatusSkillMaster", R"([{"id": 1, "SkillId": "Might"}])");
  Table("DamageReduceMaster", R"([{"id": 1, "Key": "Ward"}])");
  // What a SkillId means depends on the SkillType. Oak needs Ward in DamageReduceMaster, Bog may
  // use a name that no table here has, and Haste and Idle name a column instead of a row. A
  // negative Param1 counts as set, so Haste passes with -50 and Idle without one does not. Loop
  // has none either, but its kind asks for at least 100 and so the 0 is shown.
  Table("HeroSkillMaster", R"([
    {"HeroSkillId": "Dice", "SkillType": "AttackCountMissile", "SkillId": "Bit_Random", "MaxLevel": 1},
    {"HeroSkillId": "Disc", "SkillType": "AttackCountMissile", "SkillId": "Disc", "MaxLevel": 1},
    {"HeroSkillId": "Half", "SkillType": "AttackCountMissile", "SkillId": "Bit", "MaxLevel": 1},
    {"HeroSkillId": "Echo", "SkillType": "EnemyHitMissileFromTarget", "Param1": 1000, "MaxLevel": 1},
    {"HeroSkillId": "Loop", "SkillType": "EnemyHitMissileFromTarget", "MaxLevel": 1},
    {"HeroSkillId": "Bog", "SkillType": "Guardian", "SkillId": "Bog", "SkillId2": "Slow", "Param1": 1, "MaxLevel": 1},
    {"HeroSkillId": "Haste", "SkillType": "TagSkillStatus", "SkillId": "Param2", "Param1": -50, "MaxLevel": 1},
    {"HeroSkillId": "Idle", "SkillType": "TagSkillStatus", "SkillId": "Param2", "MaxLevel": 1},
    {"HeroSkillId": "Milk", "SkillType": "HealObtainCountMaxHpUp", "Param2": 50, "MaxLevel": 1},
    {"HeroSkillId": "Oak", "SkillType": "DamageReduce", "SkillId": "Ward", "StatusSkill": "Might", "MaxLevel": 3}])");
  Complaints complaints;
  auto tables = ReadSourceTables(_folder / "master", complaints);
  CheckReferences(tables, {}, complaints);
  CheckParameters(tables, complaints);
  // The helper tables hold just enough for the references, so complaints about them are dropped.
  std::erase_if(complaints,
                [](auto& complaint) { return complaint.find("HeroSkillMaster.json") == complaint.npos; });
  // Half comes first because references are checked before parameters.
  EXPECT_THAT(complaints, ElementsAre(HasSubstr("(Half), SkillId: \"Bit\" is no Key of MissileScriptMaster"),
                                      HasSubstr("(Idle), Param1: can't work unless it is set"),
                                      HasSubstr("(Loop), Param1: 0 can't work: it must be at least 100")));
}

TEST_F(ContentCheckTest, RoomsAreOfOneKindAndFloorsOpenInTheirOrderAndShowTheirChiefs) {
  // Room 7 is a relic room here but a battle in the stage below. Room 8 agrees with it, and room 9
  // has no row to compare with.
  Table("GloomriftRoomMaster",
        R"([{"Id": 1, "RoomId": [7, 8], "RoomType": ["Relic", "Boss"], "Monster1": ["", "Bear"]}])");
  // Sequence decides the order, not the place in the list: the rooms are entered as 7, 9, 8. The
  // last is room 8 with Bear, while the stage's world shows Wolf.
  Table("StageMaster", R"([{"Id": 1, "WorldId": 11, "StageId": 1, "Sequence": [1, 3, 2], "RoomId": [7, 8, 9],
    "RoomType": ["Battle", "Boss", "Battle"]}])");
  // The order of the rows matters, as a floor has to open after the floor before it. World 101 is
  // a Storehouse and is passed over, so 12 should open after 21. World 21 keeps identifier 1 of
  // world 11 although it belongs to another group, and 12 keeps the Index of 11 within the same
  // group. World 31 has the same identifier, too, but another Difficulty, and brings no complaint.
  Table("WorldMaster", R"([
    {"World": 11, "WorldType": "Gloomrift", "GroupId": 1, "Index": 1, "identifier": 1, "DisplayBoss": "Wolf"},
    {"World": 101, "WorldType": "Storehouse", "GroupId": 1, "Index": 1, "OpenWorldId": 12},
    {"World": 21, "like": 11, "GroupId": 2, "OpenWorldId": 11, "DisplayBoss": null},
    {"World": 12, "like": 11, "OpenWorldId": 11, "DisplayBoss": null},
    {"World": 31, "like": 11, "GroupId": 3, "OpenWorldId": 12, "Difficulty": 2, "DisplayBoss": null}])");
  Complaints complaints;
  CheckWorlds(ReadSourceTables(_folder / "master", complaints), complaints);
  EXPECT_THAT(complaints,
              ElementsAre(HasSubstr("row 1 (1), RoomType: GloomriftRoomMaster has \"Relic\" for room 7"),
                          HasSubstr("(12), OpenWorldId: the floors' stage before it in the table is \"21\""),
                          HasSubstr("(21), identifier: another floor has this number"),
                          HasSubstr("(12), Index: another stage of group 1 has this number"),
                          HasSubstr("(11), DisplayBoss: \"Bear\" leads the last room")));
}

TEST_F(ContentCheckTest, SecondRowsThatTheGameWouldMixUpOrNeverReachAreNamed) {
  // The screen's layout has two slots for recipe cards. From this the check knows that a group may
  // have two materials, so the third row of group 9 below is one too many.
  Files::Write(_folder / "Scenes/ScCharacterCombine.scene.json",
               R"(["box Slot*2 198x270 +ScCharacterCombineRecipeCard _emptyCard=Asked"])");
  // Each case may need several tables, since many of these mistakes lie between two of them. An
  // empty complaint means that none may come. The episode before is found within the same story:
  // episode 3 belongs to CharKey 5 and must open after 1, because 2 belongs to CharKey 6. Season
  // pass 14 has no dates and is on sale at any time, so it overlaps with 15 whatever dates that
  // has.
  struct Case {
    std::map<std::string, std::string> tables;
    std::string complaint;
  } cases[] = {
      {{{"ShopProductInfoMaster", R"([{"id": 11}])"},
        {"ShopPopUpProductInfoMaster", R"([{"id": [10, 11]}])"}},
       "ShopPopUpProductInfoMaster.json: row 1 (11), id: ShopProductInfoMaster has this number, too"},
      {{{"MissionMaster", R"([{"id": 101}])"}, {"EventMissionMaster", R"([{"id": 101}])"}},
       "row 1 (101), id: MissionMaster has this number, too"},
      {{{"EventStoryMaster", R"([{"Id": 1}, {"Id": 2, "OpenStoryId": 1}, {"Id": 11}])"}},
       "row 3 (11), OpenStoryId: must be 2, the episode before it"},
      {{{"RevenantStoryMaster", R"([{"Id": [1, 2, 3], "CharKey": [5, 6, 5], "OpenStoryId": [0, 0, 2]}])"}},
       "row 1 (3), OpenStoryId: must be 1, the episode before it"},
      {{{"MainStoryMaster", R"([{"Id": 7, "Dialogue": "Dawn"}])"},
        {"EventStoryMaster", R"([{"Id": 9, "Dialogue": "Dawn"}])"}},
       "row 1 (9), Dialogue: \"Dawn\" is that of MainStoryMaster 7"},
      {{{"RevenantStoryMaster", R"([{"Id": [1, 2], "CharKey": [5, 6], "DialogueIntro": "Dawn"}])"}},
       "row 1 (2), DialogueIntro: \"Dawn\" is that of RevenantStoryMaster 1"},
      {{{"DurirudeMaster", R"([{"Id": 3, "World": 200101, "Season": 2}])"}},
       "row 1 (3), Id: must be that of its world, 200101"},
      {{{"EventMaster", R"([{"Id": 3, "EventType": "DefaultAttendance", "EventTargetID": 8}])"}},
       "row 1 (3), EventTargetID: the regular check-in has the book 1"},
      {{{"EventMaster", R"([{"Id": 3, "EventType": "EventCollect", "EventTargetID": 3}])"},
        {"EventCollectMaster", R"([{"Id": [1, 2], "Group": [1, 2]}])"}},
       "row 1 (3), EventTargetID: must be one of the albums"},
      {{{"EventCollectMaster",
         R"([{"Id": [1, 2, 3, 4], "Group": [1, 2, 2, 2], "CollectSlotID": [0, 5, 6, 3]}])"}},
       "row 1 (4), CollectSlotID: 3 stands for the whole album"},
      {{{"ShopProductInfoMaster", R"([
          {"id": 14, "ConditionType": "SeasonPass", "Enable": true},
          {"id": 15, "like": 14, "StartDate": "2026-02-01", "EndDate": "2026-03-01"}])"}},
       "row 2 (15), StartDate: the season pass 14 is on sale at the same time"},
      {{{"GuideMissionMaster", R"([{"id": [1, 2], "GroupNo": [5, 6]}])"}},
       "row 1 (2), GroupNo: the guide has five steps"},
      {{{"RevenantEvoultionMaterialMaster", R"([{"id": [1, 2, 3, 4], "MaterialGroup": [8, 9, 9, 9]}])"}},
       "row 1 (4), MaterialGroup: the screen has places for 2 heroes"},
      {{{"EventStoryMaster", R"([{"Id": [1, 2], "OpenStoryId": [0, 1], "Dialogue": "Dawn"}])"}}, ""},
  };
  for (auto& [tables, complaint] : cases) {
    for (auto& [table, rows] : tables) Table(table, rows);
    Complaints complaints;
    // Takes the folder as well as the tables, because it also reads the scene written above.
    CheckSecondRows(_folder.Path(), ReadSourceTables(_folder / "master", complaints), complaints);
    if (complaint.empty())
      EXPECT_THAT(complaints, testing::IsEmpty()) << "a chapter may run again with its old scripts";
    else
      EXPECT_THAT(complaints, ElementsAre(HasSubstr(complaint)));
    // Only the tables go. The scene has to stay for the cases after this one.
    Files::Delete(_folder / "master");
  }
}

TEST_F(ContentCheckTest, OneFileSaysHowHardFightsAre) {
  // The rows give one value each for Hp and Attack. The upper ends aren't written here and have to
  // come from the factors below.
  Table("EnemyMaster", R"([
    {"Key": "Cub", "Grade": "Normal", "HpMin": 10, "AttackMin": 4},
    {"Key": "Bear", "Grade": "Boss", "HpMin": 10, "AttackMin": 4}])");
  // Stage 3 of group 2 and stage 1 of group 3, to tell apart what depends on the index and what on
  // the group.
  Table("WorldMaster", R"([{"World": 7, "GroupId": 2, "Index": 3}, {"World": 8, "GroupId": 3, "Index": 1}])");
  Table("StageMaster", R"([{"Id": [1, 2, 3], "WorldId": [7, 7, 8], "Level": [1, 34, 1]}])");
  // Each pair holds the factors for the lower and the upper end. Cub gets 10 * 2 = 20 and 10 * 13
  // = 130 Hp, and 4 * 1.5 = 6 and 4 * 9 = 36 Attack, while Bear is a boss and uses the other
  // pairs. MoreLevels is sorted by group and index: the third number of group 2 is 15, so levels 1
  // and 34 of world 7 become 16 and 49. Group 3 isn't listed and keeps its level 1.
  Files::Write(_folder / "Difficulty.json", R"({
    "Enemies": {"Hp": [2, 13], "Attack": [1.5, 9]}, "Bosses": {"Hp": [3, 20], "Attack": [1, 5]},
    "WorldBattlePower": [1000, 4000], "MoreLevels": {"2": [5, 10, 15]}})");
  Complaints complaints;
  // The file beside the folder is applied while the tables are read. No other call is needed.
  auto tables = ReadSourceTables(_folder / "master", complaints);
  EXPECT_THAT(complaints, testing::IsEmpty());
  // Goes row by row and, within a row, in the order of the columns given. A column that the table
  // doesn't have must not be asked for, as the result is dereferenced unchecked.
  auto cells = [&](const std::string& name, std::initializer_list<std::string_view> columns) {
    auto& table = tables.at(name);
    std::vector<std::string> texts;
    for (size_t row = 0; row < table.Count(); ++row)
      for (auto column : columns) texts.push_back(table.Text(row, *table.Column(column)));
    return texts;
  };
  EXPECT_THAT(cells("EnemyMaster", {"HpMin", "HpMax", "AttackMin", "AttackMax"}),
              ElementsAre("20", "130", "6", "36", "30", "200", "4", "20"));
  // The first stage of a group gets the lower end, 1000, whichever group it is.
  EXPECT_THAT(cells("WorldMaster", {"WorldBattlePower"}), ElementsAre("2000", "1000"));
  EXPECT_THAT(cells("StageMaster", {"Level"}), ElementsAre("16", "49", "1"));
}

TEST_F(ContentCheckTest, RowsBuildOnOthers) {
  // The first entry unfolds into two rows, and its Id is counted up from 5 to 6. The second takes
  // over both rows, counts from 9 and clears Param1 with null. The third has no Id and no "like",
  // so it gets the next number, 11, and its other missing cells are 0 for numbers and null for
  // texts.
  Table("RevenantLevelTableMaster", R"([
    {"Id": 5, "GroupKey": 1, "Level": [1, 2], "RewardType": "Goods", "Param1": ["Coin", "Gem"], "Param2": 7},
    {"Id": 9, "like": 5, "GroupKey": 2, "Param1": null}, {"Param2": 3}])");
  // Here Key is the key and not id. The list counts the id up from 4 to 5, but Bear, which builds
  // on Cub, gets neither a copy of its id nor a new one.
  Table("EnemyMaster", R"([{"id": 4, "Key": ["Cub", "Wolf"]}, {"Key": "Bear", "like": "Cub", "HpMin": 9}])");
  // An editor's leftover isn't JSON and would bring a complaint if it were read as a part of the
  // table.
  Files::Write(_folder / "master/EnemyMaster/.cats.json.swp", "an editor's");
  Complaints complaints;
  auto tables = ReadSourceTables(_folder / "master", complaints);
  EXPECT_THAT(complaints, testing::IsEmpty());
  EXPECT_EQ(tables.at("RevenantLevelTableMaster").Json(),
            R"([{"Id":5,"GroupKey":1,"Level":1,"RewardType":"Goods","Param1":"Coin","Param2":7},
{"Id":6,"GroupKey":1,"Level":2,"RewardType":"Goods","Param1":"Gem","Param2":7},
{"Id":9,"GroupKey":2,"Level":1,"RewardType":"Goods","Param1":null,"Param2":7},
{"Id":10,"GroupKey":2,"Level":2,"RewardType":"Goods","Param1":null,"Param2":7},
{"Id":11,"GroupKey":0,"Level":0,"RewardType":null,"Param1":null,"Param2":3}])");
  auto& enemies = tables.at("EnemyMaster");
  std::vector<std::string> rows;
  for (size_t i = 0; i < enemies.Count(); ++i)
    rows.push_back(enemies.Text(i, *enemies.Column("id")) + enemies.Text(i, enemies.KeyColumn()));
  EXPECT_THAT(rows, ElementsAre("4Cub", "5Wolf", "Bear"));
}

TEST_F(ContentCheckTest, CellsOfJsonAreWrittenAsText) {
  // ValueString holds JSON itself. It may be written as an object, without escaped quotes, and
  // arrives as compact text.
  Table("GlobalConfigMaster", R"([{"Key": "BingoConfig", "ValueString": {"MaxTileOpenCount": 9}}])");
  Complaints complaints;
  auto tables = ReadSourceTables(_folder / "master", complaints);
  auto& config = tables.at("GlobalConfigMaster");
  EXPECT_EQ(config.Text(0, *config.Column("ValueString")), R"({"MaxTileOpenCount":9})");
}

TEST_F(ContentCheckTest, TextsAreThereInEveryLanguageWithTheSameArguments) {
  // Arguments may change their order between languages but not be missing. The tab ends the key B,
  // so the equals sign after it is part of the text.
  Files::Write(_folder / "Eng.txt", "A = {0} of {1}\nB\tmore = or less\nC = c");
  Files::Write(_folder / "Kor.txt", "A = {1} {0}\nB = 더\nC = c\nC = d");
  // Lacks {1} in A, and C altogether.
  Files::Write(_folder / "Jpn.txt", "A = {0}\nB = もっと\n");
  // Rows of the table are held to the same rules as the files: D loses its argument in Jpn, and E
  // is empty in two languages.
  Table("LocalizeMaster",
        R"([{"Key": "D", "Eng": "{0}", "Kor": "{0}", "Jpn": "x"}, {"Key": "E", "Kor": "e"}])");
  Complaints complaints;
  auto tables = ReadSourceTables(_folder / "master", complaints);
  // Returns the keys of the text files alone. D and E come from the table and aren't among them.
  EXPECT_THAT(CheckTexts(_folder.Path(), tables.at("LocalizeMaster"), complaints),
              ElementsAre("A", "B", "C"));
  // The files' complaints come before those of the table, and a key that stands twice is named
  // with its line in the file.
  EXPECT_THAT(
      complaints,
      ElementsAre(HasSubstr("Kor.txt:4: C stands twice"), HasSubstr("Jpn.txt: A has other arguments"),
                  HasSubstr("Jpn.txt: C is missing"), HasSubstr("row 1 (D), Jpn: has other arguments"),
                  HasSubstr("row 2 (E), Eng: is empty"), HasSubstr("row 2 (E), Jpn: is empty")));
}

TEST_F(ContentCheckTest, LayoutsAndScriptsNameTextsThatAreThere) {
  // The $ stands for a number. Three labels are laid out and only UI_RANK_1 is known below, which
  // is enough.
  Files::Write(_folder / "UI/Popup.template.json",
               R"(["popup @UI_TITLE", "label Rank*3 @UI_RANK_$", "label @UI_LOST"])");
  // A speaker is either the key of a text, the word player, or a hero's name that leads to a key:
  // Aster becomes HERO_ASTER_NAME. Astre is misspelt, so its key isn't found. The double space
  // must not become a part of the name.
  Files::Write(_folder / "UI/Scripts/Dawn.txt",
               "say  Aster\nsay UI_TITLE right\nsay player\nsay Astre left\n");
  Complaints complaints;
  auto tables = ReadSourceTables(_folder / "master", complaints);
  // LocalizeMaster is there to be passed on although no table was written.
  CheckNamedTexts(_folder.Path(), {"UI_TITLE", "UI_RANK_1", "HERO_ASTER_NAME"}, tables.at("LocalizeMaster"),
                  complaints);
  EXPECT_THAT(complaints, ElementsAre(HasSubstr("UI/Popup.template.json: there is no text UI_LOST"),
                                      HasSubstr("UI/Scripts/Dawn.txt: there is no text HERO_ASTRE_NAME")));
}

TEST_F(ContentCheckTest, FilesThatRowsNameAreThere) {
  // Wolf's behaviour exists and uses two attacks, of which only the first is filled in. Bear names
  // a tree that isn't there.
  Table("EnemyMaster",
        R"([{"Key": "Wolf", "AI": "Hunt", "Attack1": "Bite"}, {"Key": "Bear", "AI": "Hnut"}])");
  // Room 1 needs places for two monsters, room 2 names a map that doesn't exist, room 4 names
  // none, and room 3 can only be cleared at a goal that its map lacks.
  Table("GloomriftRoomMaster", R"([
    {"Id": 1, "RoomId": 1, "StagePrefab": "Den", "Monster1": "Wolf", "Monster2": "Bear"},
    {"Id": 2, "RoomId": 2, "StagePrefab": "Cave"}, {"Id": 4, "RoomId": 4},
    {"Id": 3, "RoomId": 3, "StagePrefab": "Den", "ClearCondition": "ReachGoal"}])");
  // Both rows belong to room 5. Row 6 names no map of its own, so its third monster is looked for
  // on the map that row 5 names.
  Table("InvasionRoomMaster", R"([
    {"Id": 5, "RoomID": 5, "StagePrefab": "Den"}, {"Id": 6, "RoomID": 5, "Monster3": "Wolf"}])");
  Table("MainStoryMaster", R"([{"Id": 7, "Dialogue": "Dawn"}])");
  // NcShootForward with index 2 needs Attack2. The special skill with index 3 doesn't ask for an
  // Attack3.
  Files::Write(_folder / "BehaviourTree/Hunt.tree.json", R"({"class": "Sequence", "children": [
    {"class": "NcSpecialSkill", "SkillIndex": 3}, {"class": "NcShootForward", "SkillIndex": 1},
    {"class": "NcShootForward", "SkillIndex": 2}]})");
  // A 101 on the map places Monster1, so Monster2 needs a 102 and Monster3 a 103. A 0 brings no
  // complaint, but 7 is missing from the tile data below.
  Files::Write(_folder / "Tile/Den.csv", "1,101,1\n1,0,7\n");
  Files::Write(_folder / "Tile/TileData.csv", "Name,Id\nGround_01,1\nmon_1,101\n");
  Complaints complaints;
  CheckNamedFiles(_folder.Path(), ReadSourceTables(_folder / "master", complaints), complaints);
  // The unknown tile is named once with its line, although several rooms use this map.
  EXPECT_THAT(complaints, ElementsAre(HasSubstr("(Bear), AI: there is no BehaviourTree/Hnut.tree.json"),
                                      HasSubstr("(Wolf), Attack2: is empty, but BehaviourTree/Hunt"),
                                      HasSubstr("(7), Dialogue: there is no script Dawn"),
                                      HasSubstr("(1), Monster2: Tile/Den.csv has no 102 to place it"),
                                      HasSubstr("(2), StagePrefab: there is no Tile/Cave.csv"),
                                      HasSubstr("(4), StagePrefab: is empty"),
                                      HasSubstr("(3), ClearCondition: Tile/Den.csv has no goal"),
                                      HasSubstr("(6), Monster3: Tile/Den.csv has no 103 to place it"),
                                      "Tile/Den.csv:2: \"7\" is no tile of TileData.csv"));
}

TEST_F(ContentCheckTest, SpritesLieWithinTheirPicturesAndFilesThatNothingReadsAreNamed) {
  auto picture = Texture(64, 32).EncodePng();
  // All of these hold the same sound picture, so only their folders and endings can decide whether
  // something reads them.
  for (auto* file : {"Resources/Sheet.png", "AssetBundles/OnDemand/Art/Late.png", "Resources/Old.PNG",
                     "Resources/Old.gif", "AssetBundles/Lost.png", "Images/Banner.jpg", "Pictures/Lost.png"})
    Files::Write(_folder / file, picture);
  // A sprite without corner and size takes the whole picture. Half ends exactly at the edge, 32 +
  // 32 = 64, and is allowed, while Beyond reaches 40 + 32 = 72. Late names a picture of its own,
  // which is found under AssetBundles/OnDemand.
  Files::Write(_folder / "Resources/Icons.atlas.json", R"({"Texture": "Sheet", "Sprites": {
    "All": {}, "Half": {"Corner": [32, 0], "Size": [32, 32]}, "Late": {"Texture": "Art/Late"},
    "Beyond": {"Corner": [40, 0], "Size": [32, 32]}, "Lost": {"Texture": "Shete"}}})");
  // One pixel higher than the picture's 32.
  Files::Write(_folder / "Resources/Sheet.sprite.json", R"({"Size": [64, 33]})");
  // The start of a sound file, so the pictures can be told to be damaged only by looking for their
  // end.
  for (auto* file : {"Resources/Cut.png", "Images/Cut.png"})
    Files::Write(_folder / file, picture.substr(0, 60));
  Files::Write(_folder / "Resources/Icons.txt", "Coin = 🪙");
  // G is no hexadecimal digit, so Luna's colour can't be read.
  Files::Write(_folder / "Resources/FigureLooks.json",
               R"({"Luna": {"Skin": "#3040G0"}, "Sera": {"Head": "Hat"}})");
  Complaints complaints;
  CheckArt(_folder.Path(), complaints);
  EXPECT_THAT(
      complaints,
      ElementsAre(HasSubstr("Resources/Cut.png: it is cut off"), HasSubstr("Images/Cut.png: it is cut off"),
                  HasSubstr("Icons.atlas.json: Beyond: lies outside its picture of 64 by 32 pixels"),
                  HasSubstr("Icons.atlas.json: Lost: there is no picture \"Shete\""),
                  HasSubstr("Sheet.sprite.json: lies outside its picture"),
                  HasSubstr("FigureLooks.json: Luna: FigureLook.Skin: "),
                  HasSubstr("FigureLooks.json: Sera: ")));
  std::vector<std::string> unread;
  // Unread files go to the log and not to the complaints. The listener has to exist before the
  // call to catch the lines.
  LogListener listener([&](LogLevel, std::string_view line) { unread.emplace_back(line); });
  NameUnreadFiles(_folder.Path());
  // The ending is compared with its case, so Old.PNG is named. Images/Cut.png isn't, which shows
  // that Banner.jpg is named for its ending and not for its folder.
  EXPECT_THAT(unread, ElementsAre(HasSubstr("AssetBundles/Lost.png"), HasSubstr("Images/Banner.jpg"),
                                  HasSubstr("Pictures/Lost.png"), HasSubstr("Resources/Old.PNG"),
                                  HasSubstr("Resources/Old.gif")));
}

TEST_F(ContentCheckTest, HeroesWithoutAFilmAreNamedOnce) {
  // Two rows share a name and therefore the same films, so a missing one must be logged once and
  // not for each row.
  Table("RevenantMaster", R"([{"id": 1, "Name": "Aster"}, {"id": 2, "Name": "Aster"}])");
  // TagSkill2 is the one left out. Like unread files, a missing film is logged and is no
  // complaint.
  for (auto film : {"Summon", "TagSkill1", "TagSkill3"})
    Files::Write(_folder / fmt::format("AssetBundles/OnDemand/Video/Aster/Aster{}.mp4", film), "film");
  Complaints complaints;
  auto tables = ReadSourceTables(_folder / "master", complaints);
  std::vector<std::string> lines;
  LogListener listener([&](LogLevel, std::string_view line) { lines.emplace_back(line); });
  NameMissingFilms(_folder.Path(), tables.at("RevenantMaster"));
  EXPECT_THAT(lines, ElementsAre(HasSubstr("AsterTagSkill2.mp4 is missing")));
}

TEST_F(ContentCheckTest, TextsShowFiguresOfTheRowThatActs) {
  // Two rows fit Sniper, and the figure has to come from the second, as the first has no Param1.
  Table("MissilePropertyMaster", R"([{"id": 1, "SkillId": "Sniper"}, {"SkillId": "Sniper", "Param1": 25}])");
  // Found by its HeroSkillId. Its SkillId is different, so a search by the wrong column would find
  // nothing.
  Table("HeroSkillMaster", R"([{"id": 4, "HeroSkillId": "Sniper", "SkillId": "Other", "Param1": 3}])");
  Table("DamageReduceMaster", R"([{"id": 4, "Key": "Ward", "SkillValue": -200}])");
  // A figure names table, key and column, and may be divided: 25 / 10 becomes 2.5. The -200 of
  // Ward becomes 20 without its sign, since the text already says "less". {0} isn't a figure and
  // stays for the game to fill in. Both figures of LOST fail, one for a value that isn't set and
  // one for a row that isn't there.
  Table("LocalizeMaster", R"([
    {"Key": "FAR", "Eng": "{MissilePropertyMaster Sniper Param1 /10} % for {HeroSkillMaster Sniper Param1} s, {0}"},
    {"Key": "LOSS", "Eng": "{DamageReduceMaster Ward SkillValue /10} % less"},
    {"Key": "LOST", "Eng": "{HeroSkillMaster Sniper Param2}", "Kor": "{HeroSkillMaster Nobody Param1}"}])");
  Complaints complaints;
  auto tables = ReadSourceTables(_folder / "master", complaints);
  FillInFigures(tables, complaints);
  auto& texts = tables.at("LocalizeMaster");
  EXPECT_EQ(texts.Text(0, *texts.Column("Eng")), "2.5 % for 3 s, {0}");
  EXPECT_EQ(texts.Text(1, *texts.Column("Eng")), "20 % less");
  EXPECT_THAT(complaints, testing::UnorderedElementsAre(HasSubstr("row 3 (LOST), Eng: a figure "),
                                                        HasSubstr("row 3 (LOST), Kor: a figure ")));
}

TEST(NeededRows, AreNamedWhereTheyAreMissing) {
  // Holds the rows that the check finds by itself, so it has to live until the check is done.
  MasterRows rows;
  rows.Add<WorldMaster>({.World = 3, .WorldType = "Gloomrift"});
  rows.Add<SoulLevelMaster>({.Level = 2});
  // With a MaxLevel of 3 there are two steps to pay for, from level 1 and from level 2.
  rows.Add<RevenantMaster>({.id = 1, .GroupKey = 8, .Name = "Wren", .MaxLevel = 3});
  rows.Add<GlobalConfigMaster>({.Key = "KarmaShopConfig", .ValueString = "{"});
  // The 7 days also keep bingo events apart, as the events further down show.
  rows.Add<GlobalConfigMaster>({.id = 3, .Key = "BingoConfig", .ValueString = R"({"RewardExpireDays":7})"});
  rows.Add<GlobalConfigMaster>({.id = 2, .Key = "ZedizevOpenWorldKey", .ValueInt = 77});
  rows.Add<GlobalConfigMaster>({.id = 4, .Key = "SubWorldOpenWorldKey", .ValueInt = 7});
  // Asks each group for a form of both rarities. Group 8 gets SR below but no UR, so only UR is
  // missing.
  rows.Add<GlobalConfigMaster>({.id = 1, .Key = "PassiveSkillOpenRarity", .ValueString = "SR:UR"});
  rows.Add<RevenantMaster>({.id = 2, .GroupKey = 8, .Rarity = "SR"});
  rows.Add<RevenantMaster>({.id = 3, .GroupKey = 8, .Rarity = "SR", .Grade = 1});
  rows.Add<WorldMaster>({.World = 5, .WorldType = "Zedizev"});
  // SubWorldOpenWorldKey is 7. Level 91 opens after 8 and agrees with that, but 92 opens after 3,
  // which would be too early.
  for (auto [level, opener] : {std::pair(91, 8), {92, 3}})
    rows.Add<WorldMaster>({.World = level, .Index = 1, .WorldType = "Storehouse", .OpenWorldId = opener});
  for (int tower : {4, 6}) rows.Add<WorldMaster>({.World = tower, .WorldType = "Durirude"});
  // Both rooms sell relics, but only 42 is the last of world 4, where nobody could use them any
  // more.
  for (int room : {41, 42}) {
    rows.Add<StageMaster>({.Id = room, .StageId = 1, .WorldId = 4, .RoomId = room, .Sequence = room});
    rows.Add<SelectSkillRoomClearMaster>({.Id = room, .RoomId = room});
  }
  rows.Add<EventMaster>({.Id = 1, .EventType = "Spin"});
  // Event 3 begins on the day that 2 ends, which is allowed. It has no end itself, so 4 begins
  // while it runs.
  rows.Add<EventMaster>({.Id = 2, .EventType = "Marble", .EndDate = "2026-02-01"});
  rows.Add<EventMaster>({.Id = 3, .EventType = "Marble", .StartDate = "2026-02-01"});
  rows.Add<EventMaster>({.Id = 4, .EventType = "Marble", .StartDate = "2026-03-01"});
  // The days for rewards count as part of a bingo event. Event 5 ends on 8 February and is over 7
  // days later on the 15th, just when 6 begins. Event 6 ends on the 22nd and lasts until 1 March,
  // so 7 begins too early on 28 February.
  for (auto [id, begins, ends] : {std::tuple(5, "2026-02-01", "2026-02-08"),
                                  std::tuple(6, "2026-02-15", "2026-02-22"), std::tuple(7, "2026-02-28", "")})
    rows.Add<EventMaster>({.Id = id, .EventType = "Bingo", .StartDate = begins, .EndDate = ends});
  rows.Add<GloomriftClearRewardMaster>(
      {.Id = 1, .ClearReward = R"([{"StackStarPoint":6,"RewardGroupKey":1}])"});
  rows.Add<RewardMaster>({.Id = 1, .GroupKey = 1});
  // Stage 7 gets group 1 and stage 8 gets 0, which counts as none, so only 8 may be named.
  for (int stage : {7, 8})
    rows.Add<WorldMaster>(
        {.World = stage, .WorldType = "Gloomrift", .ClearMissionGroup = 8 - stage, .RewardGroupId = 1});
  rows.Add<SeasonPassMaster>({.Id = 1, .Season = 2, .Level = 3, .SeasonPassRewardType = "Paid"});
  rows.Add<HeroSkillMaster>({.HeroSkillId = "Parrot", .SkillType = "EnemyHitMissile", .SkillId = "Near"});
  // Near asks for an enemy within a distance, which Parrot's kind never checks, so it would never
  // shoot. It also fires Echo, and Echo fires Near when it is destroyed, which would go on without
  // end.
  rows.Add<MissileScriptMaster>({.id = 1, .Key = "Near", .MissileId = "Echo", .EnemyWithinRangeCheck = 3});
  rows.Add<MissileMaster>({.id = 1, .MissileId = "Echo", .DestroyMissileScript = "Near"});
  Complaints complaints;
  CheckNeededRows(complaints);
  // The sound neighbours of the mistakes above: the event that begins as another ends, the bingo
  // after its days for rewards, stage 7 and level 91.
  for (auto part : {"while 2 runs", "while 5 runs", "WorldMaster: 7 has no", "but 91, a first level"})
    EXPECT_THAT(complaints, testing::Not(testing::Contains(HasSubstr(part))));
  // Only looked for one by one, since so few rows leave many others missing as well.
  for (auto part : {"GlobalConfigMaster: needs a row \"PrologueNames\"",
                    "GlobalConfigMaster: KarmaShopConfig: ",
                    "GameOverTextMaster: needs a row \"Unknown\"",
                    "EquipMaster: needs a row \"140000\"",
                    "ItemMaster: needs a row of \"Coin\"",
                    "GloomriftSkillGroupSoulLevelMaster: has no row for world 3 and soul level 2",
                    "SelectSkillRoomClearMaster: room 42 sells relics at the end of world 4",
                    "RevenantLevelTableMaster: group 8 has no cost for level 1, 2",
                    "RevenantMaster: 3 has no abilities",
                    "MissileMaster: Echo leads to itself by Near",
                    "RevenantLiberationMaster: group 8 has no price for the grade after 0",
                    "HeroTagSkillMaster: needs a row \"Wren_1\"",
                    "RevenantProfileMaster: has no row for group 8",
                    "HeroSkinMaster: has no row for group 8",
                    "EventMaster: 4 begins while 3 runs",
                    "EventMaster: 7 begins while 6 runs",
                    "WorldMaster: 8 has no ClearMissionGroup",
                    "RevenantMaster: group 8 has no form \"UR\", as PassiveSkillOpenRarity asks",
                    "SweepMaster: needs a row \"5\"",
                    "TutorialMaster: needs a row of \"ScBattle\"",
                    "WorldMaster: needs a row \"77\"",
                    "SubWorldOpenWorldKey is 7, but 92, a first level of Storehouse, opens after 3 already",
                    "SpinMaster: needs a row for the event Spin",
                    "SeasonPassMaster: season 2 has no free reward for level 3",
                    "HeroSkillMaster: Parrot never shoots Near, which asks for a distance"})
    EXPECT_THAT(complaints, testing::Contains(HasSubstr(part)));
}

}  // namespace
}  // namespace Korvane
