/*
 * Checks how master tables are searched, how long their rows live and when their file is read
 * again. The first two tests fill the tables through MasterRows, the last one sets a source of its
 * own that counts the reads.
 */
#include <gmock/gmock.h>

#include "master/enemy_masters.h"
#include "master/reward_masters.h"
#include "support/master_rows.h"

namespace Korvane {
namespace {

using testing::ElementsAre;

std::vector<int> Ids(const Rows<RewardMaster>& rows) {
  std::vector<int> ids;
  for (auto& row : rows) ids.push_back(row->Id);
  return ids;
}

TEST(MasterTable, GivesRowsByKeyInFileOrderAndByGroup) {
  MasterRows rows;
  // The ids are not sorted, so the order of the file can be told from the order of the keys.
  for (int id : {30, 10, 20}) rows.Add<RewardMaster>({.Id = id, .GroupKey = id == 10 ? 2 : 1});
  rows.Add<EnemyMaster>({.Key = "Boss", .HpMin = 7});

  EXPECT_THAT(Ids(RewardMaster::GetList()), ElementsAre(30, 10, 20));
  EXPECT_THAT(Ids(RewardMaster::Where<&RewardMaster::GroupKey>(1)), ElementsAre(30, 20));
  EXPECT_TRUE(RewardMaster::Where<&RewardMaster::GroupKey>(3).empty());
  // No row has a reward type, so asking for null finds them all.
  EXPECT_THAT(Ids(RewardMaster::Where<&RewardMaster::RewardType>(nullptr)), ElementsAre(30, 10, 20));
  EXPECT_TRUE(RewardMaster::Where<&RewardMaster::RewardType>("").empty())
      << "empty text is not a missing one";
  EXPECT_EQ(EnemyMaster::Get("Boss")->HpMin, 7);
  EXPECT_EQ(EnemyMaster::Get("boss"), nullptr);
  EXPECT_EQ(RewardMaster::GetOrDefault(4, RewardMaster::Get(20))->Id, 20);
  // The lookup itself does not throw, only the access through its empty result does.
  EXPECT_THROW((void)RewardMaster::Get(4)->Id, MissingObject);
}

TEST(MasterTable, RowsOutliveTheirTable) {
  MasterRows rows;
  rows.Add<RewardMaster>({.Id = 1, .param1 = "a longer text than fits into the string itself"});
  auto row = RewardMaster::Get(1);
  auto list = RewardMaster::GetList();
  MasterLoader::ClearCacheAll();
  // The table is read anew and gives a new row, while the list still holds the old one.
  EXPECT_NE(RewardMaster::Get(1), row);
  EXPECT_EQ(list[0], row);
  EXPECT_EQ(row->param1, RewardMaster::Get(1)->param1);
}

TEST(MasterTable, IsReadOnceAndAgainAfterAFailure) {
  int reads = 0;
  std::string file;
  // Holds the locals by reference, so a later change of the file is seen by the next read.
  MasterLoader::SetSource([&](std::string_view) { return ++reads, file; });
  EXPECT_EQ(RewardMaster::Get(1), nullptr);
  EXPECT_TRUE(RewardMaster::GetList().empty());
  // An empty file counts as a failure, so the second call reads again.
  EXPECT_EQ(reads, 2);
  const char* broken[] = {"\x82\x01\xc0\x01\xc0", "\x81\xa1x\xc0", "\x81\x01\x91\xa1x"};
  for (auto bytes : broken) {
    file = bytes;
    EXPECT_EQ(RewardMaster::Get(1), nullptr);
  }
  file = "\x80";
  reads = 0;
  EXPECT_EQ(RewardMaster::Get(1), nullptr);
  EXPECT_EQ(RewardMaster::Get(2), nullptr);
  // This content was accepted, so the second lookup needs no read although it finds no row.
  EXPECT_EQ(reads, 1);
  // The source must go before the locals it refers to.
  MasterLoader::SetSource(nullptr);
}

}  // namespace
}  // namespace Korvane
