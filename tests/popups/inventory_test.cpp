/*
 * Checks what the inventory lists, in which order, and how its grid and popups show it. The first
 * kind of test passes models made by hand to plain functions and compares ids. The second kind
 * instantiates real templates on the canvas and reads the views, which needs the folders and the
 * loader that the fixture sets up first. Pieces go straight to the function or view under test and
 * not through the account.
 */
#include "engine/io/files.h"
#include "engine/templates/plain.h"
#include "engine/templates/template.h"
#include "framework/data/assets/asset_services.h"
#include "popups/inventory/inventory_listing.h"
#include "popups/inventory/popup_equip_levelup.h"
#include "popups/inventory/popup_inventory_list_view.h"
#include "popups/inventory/popup_use_item.h"
#include "popups/workroom/popup_combine_results.h"
#include "support/interface_test.h"
#include "support/master_rows.h"
#include "support/temp_folder.h"

namespace Korvane {
namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

class InventoryTest : public InterfaceTest {
 protected:
  InventoryTest() {
    Files::SetFolders(folder / "data", "sandbox/content");
    AssetServices::Loader = std::make_shared<ResourcesAssetLoader>(PlainTemplates());
    // The rows that the tests refer to by number: 1 is the lowest, 2 has the same rarity but a
    // higher grade, and 3 is above both in rarity and grade.
    rows.Add<EquipMaster>({.id = 1, .Rarity = "R", .Grade = 1, .EquipType = "Hat", .MaxLevel = 9});
    rows.Add<EquipMaster>({.id = 2, .Rarity = "R", .Grade = 3, .EquipType = "Ring", .MaxLevel = 9});
    rows.Add<EquipMaster>({.id = 3, .Rarity = "UR", .Grade = 5, .EquipType = "Pet", .MaxLevel = 9});
  }
  ~InventoryTest() override {
    // The scenes go first, while the account and the loader that their views were made with are
    // still there.
    Scenes::Clear();
    RepositoryMain::Reset();
    AssetServices::Loader = nullptr;
  }

  // The uid is the caller's choice. The row for equipId has to be among the fixture's or added by
  // the test beforehand.
  static HeldEquip Piece(int64_t uid, int equipId, int level = 1, bool isLock = false) {
    return std::make_shared<UserEquipModel>(
        UserEquipEntity{.Uid = uid, .EquipId = equipId, .Level = level, .IsLock = isLock});
  }
  // Adds the item's master row as well, so a test should use each id once. A maxAmount of 0 means
  // no limit.
  HeldItem Stack(int id, const char* invenType, int grade, int count = 1, int maxAmount = 0) {
    rows.Add<ItemMaster>(
        {.id = id, .ItemType = "Material", .InvenType = invenType, .MaxAmount = maxAmount, .Grade = grade});
    return std::make_shared<UserItemModel>(UserItemEntity{.Count = count, .ItemId = id});
  }
  static std::vector<int64_t> Uids(const HeldEquips& pieces) {
    std::vector<int64_t> uids;
    for (auto& piece : pieces) uids.push_back(piece->Uid);
    return uids;
  }
  PopupInventoryListView& MakeGrid() {
    return *Instantiate(*LoadTemplate("Prefabs/UI/Inventory/EquipGrid"), canvas)
                .Get<PopupInventoryListView>();
  }

  TempFolder folder;
  MasterRows rows;
};

TEST_F(InventoryTest, FlagsLetThroughOnlyWhatTheyName) {
  HeldEquips held = {Piece(1, 1), Piece(2, 2), Piece(3, 3)};
  auto filter = OpenFilterOf(E_InventoryTabType::Equipable);
  EXPECT_THAT(Uids(ListEquipment(held, {}, filter)), ElementsAre(3, 2, 1));
  // The flags stand for grades counted from 1, so the first and the fifth let through the hat of
  // grade 1 and the pet of grade 5, but not the ring of grade 3.
  filter[InventorySortFilterType::Grade] = {true, false, false, false, true};
  EXPECT_THAT(Uids(ListEquipment(held, {}, filter)), ElementsAre(3, 1));
  // Setting all five flags isn't the same as leaving the filter open: the pet passed before and
  // drops out now.
  filter[InventorySortFilterType::Weapon] = {true, true, true, true, true};  // pets have no flag
  EXPECT_THAT(Uids(ListEquipment(held, {}, filter)), ElementsAre(1));
}

TEST_F(InventoryTest, ASaleByRarityBeginsWithWhatIsMissedLeast) {
  HeldEquips held = {Piece(1, 2), Piece(2, 1), Piece(3, 1), Piece(4, 1, 5), Piece(5, 3), Piece(6, 1)};
  // Marks the last piece, uid 6, as worn. It is otherwise equal to 2 and 3 but has to come last in
  // the sale.
  held.back()->SetRevenantIdx(7);
  auto rarities = OpenFilterOf(E_InventoryTabType::Select);
  // An open filter offers nothing here, unlike in the list of equipment: a rarity has to be chosen
  // before anything is up for sale.
  EXPECT_THAT(ListSaleCandidates(held, rarities), IsEmpty());
  rarities[InventorySortFilterType::Grade][1] = true;
  // In this tab the second flag is the rarity R. The plain hats come first, the later uid leading,
  // then the hat at level 5, then the ring of grade 3 and at last the worn hat.
  EXPECT_THAT(Uids(ListSaleCandidates(held, rarities)), ElementsAre(3, 2, 4, 1, 6));
  rows.Add<EquipMaster>({.id = 4, .Rarity = "N", .Grade = 1, .EquipType = "Hat", .MaxLevel = 9});
  held.insert(held.end(), {Piece(7, 4), Piece(8, 4, 3)});
  rarities[InventorySortFilterType::Grade][0] = true;
  // Rarity goes before level: the N hat at level 3, uid 8, is sold before an untrained R one.
  // Being worn outweighs both.
  EXPECT_THAT(Uids(ListSaleCandidates(held, rarities)), ElementsAre(7, 8, 3, 2, 4, 1, 6));
}

TEST_F(InventoryTest, AsManyLevelsAreOfferedAsCanBePaidTogether) {
  rows.Add<EquipMaster>(
      {.id = 4, .Rarity = "R", .Grade = 1, .EquipType = "Hat", .LevelGroupKey = 1, .MaxLevel = 9});
  // Each level costs 100. Two cost 200 and fit into 250; a third would bring the sum to 300,
  // although 250 is enough for any one of them.
  for (int level : {1, 2, 3})
    rows.Add<EquipLevelMaster>(
        {.id = level, .GroupKey = 1, .Level = level, .RewardType = "Goods", .Param1 = "Coin", .Param2 = 100});
  rows.Add<ItemMaster>({.id = 1, .ItemType = "Coin"});
  EXPECT_EQ(AffordableEquipLevels(*Piece(1, 4), UserDataModel({.Gold = 250})), 2);
}

TEST_F(InventoryTest, AFusionTellsThePowerBeforeItAndAfterIt) {
  rows.Add<EquipMaster>({.id = 4, .Rarity = "R", .Grade = 2, .EquipType = "Hat"});
  rows.Add<BattlePowerMaster>({.id = 1, .Type = "Hat", .Rarity = "R", .Grade = 1, .BattlePowerMin = 70});
  rows.Add<BattlePowerMaster>({.id = 2, .Type = "Hat", .Rarity = "R", .Grade = 2, .BattlePowerMin = 90});
  auto layout = LoadTemplate("Prefabs/UI/Popup/PopupCombineResultOne_Grade_Equip");
  auto& popup = *Instantiate(*layout, canvas).Get<PopupCombineResultOne_Grade_Equip>();
  // Nobody waits for the popup, and the texts are read on the next lines. They have to be set
  // before ShowAsync first gives back control.
  popup.ShowAsync(Piece(1, 1), Piece(1, 4)).Forget();
  EXPECT_EQ(popup._battlePower->_before->text, "70");
  EXPECT_EQ(popup._battlePower->_after->text, "90");
  popup.Close();
}

TEST_F(InventoryTest, EachTabOrdersItsOwnItems) {
  using enum E_InventoryTabType;
  HeldItems held = {Stack(1, "Consumable", 1),  Stack(2, "Consumable", 2),  Stack(3, "Consumable", 2),
                    Stack(4, "MemoryPiece", 2), Stack(5, "MemoryPiece", 2), Stack(6, "MemoryPiece", 1),
                    Stack(7, "ETC", 5),         Stack(8, "ETC", 1),         Stack(9, "Hidden", 1)};
  auto ids = [&](E_InventoryTabType tab, std::optional<bool> isDescending) {
    std::vector<int> listed;
    // The filter is the open one of the tab, so only the tab and the direction decide. Item 9 has
    // a type that none of these tabs lists.
    for (auto& item : ListItems(held, tab, isDescending, OpenFilterOf(tab))) listed.push_back(item->ItemId);
    return listed;
  };
  // Among consumables the higher grade leads, and equal grades stay in the order of their ids.
  // Without a direction the grade is ignored.
  EXPECT_THAT(ids(Consumable, true), ElementsAre(2, 3, 1));
  EXPECT_THAT(ids(Consumable, std::nullopt), ElementsAre(1, 2, 3));
  // For memory pieces the ids turn around with the direction too, so the two lists are exact
  // mirrors: 5, 4, 6 and 6, 4, 5.
  EXPECT_THAT(ids(E_InventoryTabType::Piece, true), ElementsAre(5, 4, 6));
  EXPECT_THAT(ids(E_InventoryTabType::Piece, false), ElementsAre(6, 4, 5));
  EXPECT_THAT(ids(Etc, true), ElementsAre(8, 7));
}

TEST_F(InventoryTest, UsesAreCappedAndMemoriesCountInSets) {
  EXPECT_EQ(MostUsesOf(*Stack(1, "Consumable", 1, 7, 5)), 5);
  EXPECT_EQ(MostUsesOf(*Stack(4, "Consumable", 1, 7, 0)), 7) << "without a limit";
  // 120 memory pieces give 2 uses, neither 120 nor the limit of 50. With 30 there is no full set,
  // so the answer is 0 even without a limit.
  EXPECT_EQ(MostUsesOf(*Stack(2, "MemoryPiece", 1, 120, 50)), 2);
  EXPECT_EQ(MostUsesOf(*Stack(3, "MemoryPiece", 1, 30, 0)), 0);
}

TEST_F(InventoryTest, TheGridDimsWhatCannotBeFused) {
  HeldEquips held = {Piece(1, 1), Piece(2, 1),          Piece(3, 1), Piece(4, 1),
                     Piece(5, 2), Piece(6, 2, 1, true), Piece(7, 3), Piece(8, 2)};
  auto& grid = MakeGrid();
  auto isDimmed = [&](int index) {
    return grid.Get<ScrollList>()->RowAt(index)->Get<PopupInventoryListViewItem>()->_equipView->IsDisable();
  };
  // Uid 8 is left out of the list of what can be fused. Of those listed, 6 is locked and 7 is the
  // UR pet, and neither may be selected.
  grid.Initialize(held, {.FusionableList = std::vector<int64_t>{1, 2, 3, 4, 5, 6, 7}});
  EXPECT_THAT(Uids(grid.SelectAllItems()), ElementsAre(1, 2, 3, 4, 5));
  // Rows are counted from 0, so 7 is the piece with uid 8 and 4 the one with uid 5.
  EXPECT_TRUE(isDimmed(7) && !isDimmed(4));
  // Once two hats are chosen, only further hats of that kind fit, so the ring dims. With three the
  // set is full and nothing more can be added, and an empty choice opens the grid again.
  grid.SelectFusionItem({held[0], held[1]});
  EXPECT_THAT(Uids(grid.SelectAllItems()), ElementsAre(3, 4));
  EXPECT_TRUE(isDimmed(4) && !isDimmed(3));
  grid.SelectFusionItem({held[0], held[1], held[2]});
  EXPECT_THAT(grid.SelectAllItems(), IsEmpty());
  grid.SelectFusionItem({});
  EXPECT_THAT(Uids(grid.SelectAllItems()), ElementsAre(1, 2, 3, 4, 5));
}

TEST_F(InventoryTest, ALongGridHasFewRowsAndKeepsItsMarks) {
  HeldEquips held;
  for (int uid = 1; uid <= 2000; ++uid) held.push_back(Piece(uid, 1));
  auto& grid = MakeGrid();
  auto& list = *grid.Get<ScrollList>();
  grid.Initialize(held, {});
  // Rows exist only for a small part of the 2000 pieces. The count is kept to show below that
  // moving through the list adds none.
  int rowCount = list.GetListItemCount();
  EXPECT_LT(rowCount, 100);
  grid.SelectItem(*held[1500], true);
  grid.UpdateSelectItem(*held[1500]);
  auto isMarked = [&](int index) {
    // RowAt can give null for a piece that has no row at the moment, so a mark at 1500 also proves
    // that the grid has moved there.
    auto* row = list.RowAt(index);
    return row && row->Get<PopupInventoryListViewItem>()->_equipView->_selected->ActiveSelf();
  };
  EXPECT_TRUE(isMarked(1500));
  EXPECT_FALSE(isMarked(1501));
  EXPECT_EQ(list.GetListItemCount(), rowCount);
}

TEST_F(InventoryTest, WhoSellsAllThatHeSeesIsLedBackToAPiece) {
  HeldEquips held;
  for (int uid = 1; uid <= 200; ++uid) held.push_back(Piece(uid, 1));
  auto& grid = MakeGrid();
  auto& list = *grid.Get<ScrollList>();
  auto seesLast = [&] {
    auto* row = list.RowAt(static_cast<int>(held.size()) - 1);
    // Both values are turned into distances from the top of the content: how far down the row lies
    // and how far the list is scrolled. A row at -1200 is seen when the list has moved by 1000,
    // while one at -800 has gone past the upper edge.
    return row && -row->Rectangle()->anchoredPosition.y > list._contentRectTransform->anchoredPosition.y;
  };
  grid.Initialize(held, {});
  grid.ScrollTo(199);
  while (seesLast()) held.pop_back();
  // Empty slots make up for what was sold, so the grid keeps 200 places and its length. With 180
  // pieces left that is 20 slots, and the view would rest on them alone if KeepPiecesInSight
  // didn't scroll back.
  grid.Initialize(held, {.EmptySlotCount = 200 - static_cast<int>(held.size())});
  grid.KeepPiecesInSight();
  EXPECT_TRUE(seesLast());
}

}  // namespace
}  // namespace Korvane
