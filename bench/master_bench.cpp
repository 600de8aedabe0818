/*
 * Measures how long generated master tables take to load, and how fast rows are found by key, by
 * group and by scan. Tables makes the rows once through the reflected field lists and keeps them
 * as MessagePack bytes. UseTables makes these bytes the source of MasterLoader, so a benchmark
 * that goes through the loader calls it before its loop. LoadAllTablesAlone passes the loader by
 * and parses nearly the same bytes with the JSON library, as a yardstick.
 */
#include <benchmark/benchmark.h>

#include <nlohmann/json.hpp>
#include <random>

#include "master/catalogue.h"
#include "master/hero_masters.h"
#include "master/master_writer.h"
#include "master/reward_masters.h"

// All tables of a large game: 200,000 rows. "Alone" is what the JSON library takes for the same rows.

namespace Korvane {
namespace {

constexpr int kRows = 200'000;

// The casts are unchecked, so field must point to a value of just this kind; any kind but the
// first three is taken for a NullableString. Integers are shifted by 0 to 31 bits, which mixes
// large and small ones and so the lengths of their encodings.
void Fill(const Type& type, void* field, std::mt19937& random) {
  if (type.kind == Type::Kind::Bool) {
    *static_cast<bool*>(field) = random() % 2;
  } else if (type.kind == Type::Kind::Int) {
    *static_cast<int*>(field) = static_cast<int>(random() >> (random() % 32));
  } else if (type.kind == Type::Kind::Float) {
    *static_cast<float*>(field) = static_cast<float>(random() % 1000) / 8;
  } else if (random() % 4 != 0) {
    // Three in four strings are set, to 0 to 23 characters; the fourth stays as makeRow left it.
    static_cast<NullableString*>(field)->Set(std::string(random() % 24, 'x'));
  }
}

// Row i of a table has the key i and is one of ten rows of its group.
void NumberRow(const MasterInfo& master, const Field& key, void* row, int i) {
  auto number = std::to_string(i);
  for (auto& field : master.type().fields()) {
    void* place = static_cast<char*>(row) + field.offset;
    bool isGroup = field.name == "GroupKey";
    // The key is recognised by its address, so it must be a reference into this same field list,
    // not a copy.
    if (&field != &key && !isGroup) continue;
    if (field.type().kind == Type::Kind::Int) {
      *static_cast<int*>(place) = isGroup ? i / 10 : i;
    } else {
      static_cast<NullableString*>(place)->Set(number);
    }
  }
}

const std::map<std::string, std::string, std::less<>>& Tables() {
  static const auto tables = [] {
    std::map<std::string, std::string, std::less<>> all;
    // The fixed seed gives each run the same tables, so that times can be compared.
    std::mt19937 random(1);
    for (auto& master : AllMasters()) {
      MasterWriter writer(master.type(), master.keysAreText);
      // The lookups below count on 50,000 rewards. The other tables share 150,000 rows evenly: if
      // there were 30 of them, each would get 5,000.
      int rows = master.name == "RewardMaster" ? 50'000 : (kRows - 50'000) / (int(AllMasters().size()) - 1);
      for (int i = 0; i < rows; ++i) {
        auto row = master.makeRow();
        for (auto& field : master.type().fields()) {
          Fill(field.type(), static_cast<char*>(row.get()) + field.offset, random);
        }
        // Comes after Fill, which has put random values into the key and the group as well.
        NumberRow(master, writer.KeyField(), row.get(), i);
        writer.Add(row.get());
      }
      all.emplace(master.name, writer.Bytes());
    }
    return all;
  }();
  return tables;
}

void UseTables() {
  MasterLoader::SetSource([](std::string_view name) { return Tables().find(name)->second; });
}

void LoadAllTables(benchmark::State& state) {
  UseTables();
  for (auto _ : state) {
    size_t rows = 0;
    for (auto& master : AllMasters())
      rows += MasterTable(MasterLoader::Load(master.name), master).AllRows().size();
    benchmark::DoNotOptimize(rows);
    // Without this the next round could find its tables in the cache.
    MasterLoader::ClearCacheAll();
  }
}

// The library takes no numbers for keys, so it gets the same bytes as one list of keys and rows.
void LoadAllTablesAlone(benchmark::State& state) {
  std::vector<std::string> lists;
  for (auto& [name, table] : Tables()) {
    MessagePackReader reader(table);
    auto count = reader.ReadMapSize();
    MessagePackWriter list;
    // A map stores keys and values in turn, so only its header has to change: 5,000 rows become a
    // list of 10,000 elements.
    list.WriteListSize(2 * count);
    lists.push_back(list.bytes + std::string(reader.Rest()));
  }
  for (auto _ : state) {
    std::vector<nlohmann::json> all;
    for (auto& list : lists) all.push_back(nlohmann::json::from_msgpack(list));
    benchmark::DoNotOptimize(all);
  }
}

void FindByKey(benchmark::State& state) {
  UseTables();
  int key = 0;
  // 7919 shares no factor with 50,000, so the steps reach each key once before they repeat, and in
  // no neighbourly order: 47,514 is followed by 5,433.
  for (auto _ : state) benchmark::DoNotOptimize(RewardMaster::Get(key = (key + 7919) % 50'000));
}

void ReadOneGroupOf50000Rows(benchmark::State& state) {
  UseTables();
  int group = 0;
  for (auto _ : state) {
    int sum = 0;
    // Ten rows to a group make 5,000 groups out of 50,000 rows.
    for (auto& row : RewardMaster::Where<&RewardMaster::GroupKey>(group = (group + 7919) % 5000))
      sum += row->Id;
    benchmark::DoNotOptimize(sum);
  }
}

// Asks for the same groups in the same order as the benchmark above, but looks at all 50,000 rows
// for each.
void ReadOneGroupByScan(benchmark::State& state) {
  UseTables();
  int group = 0;
  for (auto _ : state) {
    int sum = 0;
    group = (group + 7919) % 5000;
    for (auto& row : RewardMaster::GetList()) {
      if (row->GroupKey == group) sum += row->Id;
    }
    benchmark::DoNotOptimize(sum);
  }
}

BENCHMARK(LoadAllTables)->Unit(benchmark::kMillisecond);
BENCHMARK(LoadAllTablesAlone)->Unit(benchmark::kMillisecond);
BENCHMARK(FindByKey);
BENCHMARK(ReadOneGroupOf50000Rows);
BENCHMARK(ReadOneGroupByScan);

}  // namespace
}  // namespace Korvane
