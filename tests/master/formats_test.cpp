/*
 * Writes every master table with random rows as MessagePack and has it read back in two ways.
 * WriteAllTables checks each row with our own reader, saves each table as a file and returns what
 * should be in it. The Python script then prints each file as a line of JSON, which the test
 * compares with that. Python needs its msgpack module for this.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

#include "master/catalogue.h"
#include "master/master_writer.h"
#include "support/temp_folder.h"

namespace Korvane {
namespace {

constexpr auto kPython = "/usr/bin/python3";
// Prints every table of a folder as a line of JSON: its name, and its keys and rows in their order.
constexpr auto kDecoder = R"(
import json, msgpack, os, sys
for name in sorted(os.listdir(sys.argv[1])):
    with open(os.path.join(sys.argv[1], name), 'rb') as file:
        rows = msgpack.unpackb(file.read(), strict_map_key=False, object_pairs_hook=list)
    print(json.dumps([name, rows]))
)";

// Values of all lengths and signs, and now and then a missing text.
void Fill(const Type& type, void* field, std::mt19937& random) {
  // The shift keeps the sign and spreads the sizes: by 24 bits it leaves -128 to 127, by 0 the
  // whole range.
  int number = static_cast<int>(random()) >> (random() % 32);
  switch (type.kind) {
    case Type::Kind::Bool:
      *static_cast<bool*>(field) = number % 2 != 0;
      break;
    case Type::Kind::Int:
      *static_cast<int*>(field) = number;
      break;
    // Sixteenths are exact in a float, so no rounding can make the two sides differ.
    case Type::Kind::Float:
      *static_cast<float*>(field) = static_cast<float>(number % 10000) / 16;
      break;
    default: {
      auto& text = *static_cast<NullableString*>(field);
      // 8 leaves the text missing, 5 makes it empty and 6 gives it letters. With up to 299 of them
      // and two Korean ones it is sometimes longer than 255 bytes.
      if (number % 4 != 0) text.Set(std::string(random() % 300, 'x') + "기사");
      if (number % 4 == 1) text.Set("");
    }
  }
}

// Every record class as one table of three rows, each also read back by ourselves.
std::map<std::string, Value> WriteAllTables(const std::string& folder) {
  // The fixed seed gives the same numbers in every run, so a failure can be repeated.
  std::mt19937 random(5);
  std::map<std::string, Value> written;
  for (auto& master : AllMasters()) {
    auto& type = master.type();
    MasterWriter writer(type, master.keysAreText);
    Value rows{Value::List()};
    for (int i = 0; i < 3; ++i) {
      auto row = master.makeRow(), again = master.makeRow();
      Value columns{Value::List()};
      for (auto& field : type.fields()) {
        // The class is known only by its description here, so a field is found by its offset in
        // bytes.
        auto place = static_cast<char*>(row.get()) + field.offset;
        Fill(field.type(), place, random);
        columns.Append(WriteValue(field.type(), place));
      }
      ReadMessagePack(WriteMessagePack(type, row.get()), type, again.get());
      EXPECT_EQ(WriteValue(type, row.get()), WriteValue(type, again.get())) << master.name;
      writer.Add(row.get());
      // The key field is an element of the type's own list, so the distance from the start is its
      // column.
      auto& key = columns.AsList()[static_cast<size_t>(&writer.KeyField() - type.fields().data())];
      // The script turns a map into a list of pairs, so the expected row is a pair of key and
      // columns too.
      rows.Append(Value(Value::List{key, columns}));
    }
    written[std::string(master.name)] = rows;
    // The stream closes at the end of the statement, so the file is complete before Python opens
    // it.
    std::ofstream(folder + "/" + std::string(master.name), std::ios::binary) << writer.Bytes();
  }
  return written;
}

TEST(MasterFormats, AnotherDecoderReadsEveryTableAsWritten) {
  engine::TempFolder folder;
  std::filesystem::create_directories(folder / "tables");
  auto written = WriteAllTables(folder / "tables");
  std::ofstream(folder / "decode.py") << kDecoder;
  auto command = fmt::format("{0} {1}/decode.py {1}/tables > {1}/rows 2> {1}/errors", kPython, folder.Path());
  ASSERT_EQ(std::system(command.c_str()), 0) << std::ifstream(folder / "errors").rdbuf();

  std::ifstream decoded(folder / "rows");
  std::string line;
  for (; std::getline(decoded, line);) {
    auto table = ParseJson(line);
    auto name = table.AsList()[0].AsString();
    EXPECT_EQ(WriteJson(table.AsList()[1]), WriteJson(written[name])) << name;
    // What is left at the end was written but never came back.
    written.erase(name);
  }
  EXPECT_TRUE(written.empty());
}

}  // namespace
}  // namespace Korvane
