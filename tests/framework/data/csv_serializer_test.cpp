/*
 * Checks that records survive the way to CSV text and back, and how untyped rows, irregular lines
 * and unknown columns are read.
 */
#include "framework/data/serializer/csv_serializer.h"

#include "engine_test.h"

namespace Tarsel {
namespace {

struct Tip {
  FIELDS((std::string, Text), (int, Count), (float, Rate))
};

TEST(CsvSerializer, ReadsBackWhatItWrites) {
  std::vector<Tip> tips(2);
  // Holds the separator, a quote and a line break, any of which would split or garble the row if
  // written without quoting.
  tips[0].Text = "one, 2\" wide\nthree";
  tips[0].Count = 12;
  tips[1].Text = "x";
  tips[1].Rate = 1.5f;
  auto csv = CsvSerializer::ToCsv(",", tips);
  EXPECT_TRUE(csv.starts_with("Text,Count,Rate\n")) << csv;
  auto read = CsvSerializer::Read<Tip>(csv);
  ASSERT_EQ(read.size(), 2u);
  EXPECT_EQ(read[0].Text, tips[0].Text);
  EXPECT_EQ(read[0].Count, 12);
  EXPECT_EQ(read[1].Rate, 1.5f);
  // The last argument names columns to leave out, and the header is written even without records.
  EXPECT_EQ(CsvSerializer::ToCsv(";", std::vector<Tip>(), {"Count"}), "Text;Rate\n");
}

class CsvTest : public EngineTest {};

TEST_F(CsvTest, StrangeLinesAndColumns) {
  // The quoted 12 loses its surrounding blanks and becomes a number, the row with an empty first
  // cell is skipped, and the surplus cell "e" is dropped.
  auto rows = CsvSerializer::Read("a,b,c\r\n \"12\" ,1.5\r\n,5,6\r\nx,\"b,c\",d,e\r\n");
  ASSERT_EQ(rows.size(), 2u);
  EXPECT_EQ(rows[0]["a"], Value(12));
  EXPECT_EQ(rows[0]["b"], Value(1.5));
  EXPECT_EQ(rows[1]["b"], Value("b,c"));
  EXPECT_EQ(CsvSerializer::Read<Tip>("Text,Other\na,1").at(0).Text, "a");
  EXPECT_TRUE(Logged("key not found : Other"));
  EXPECT_TRUE(CsvSerializer::Read("a,b").empty());
  EXPECT_TRUE(Logged("Line is Empty"));
  EXPECT_THROW(CsvSerializer::Read<Tip>("Count\nmany"), FormatError);
}

}  // namespace
}  // namespace Tarsel
