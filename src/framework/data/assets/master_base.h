#pragma once

#include <span>

#include "engine/core/log.h"
#include "framework/data/assets/master_loader.h"
#include "framework/data/assets/master_table.h"
#include "framework/data/assets/row.h"

namespace Tarsel {

// Rows in the order of their file. Holds on to them: it may be walked over while their table is dropped.
template <class T>
class Rows : public std::span<const Row<T>> {
 public:
  Rows() = default;
  Rows(std::shared_ptr<const void> owner, std::span<const Row<T>> rows)
      : std::span<const Row<T>>(rows), _owner(std::move(owner)) {}

 private:
  std::shared_ptr<const void> _owner;
};

template <auto Column>
struct ColumnTypeOf;
template <class T, class V, V T::* Column>
struct ColumnTypeOf<Column> {
  using Type = V;
};
template <auto Column>
using ColumnType = typename ColumnTypeOf<Column>::Type;

// A loaded table with rows of its class.
template <class T>
class MasterTable : public RawMasterTable {
 public:
  MasterTable(std::string_view bytes, const MasterInfo& info) : RawMasterTable(bytes, info) {
    _rows.reserve(RawRows().size());
    for (auto& row : RawRows()) _rows.emplace_back(std::static_pointer_cast<T>(row));
  }

  std::span<const Row<T>> AllRows() const { return _rows; }
  Row<T> At(size_t place) const { return place == nowhere ? nullptr : _rows[place]; }
  // The rows with that value in that column.
  std::span<const Row<T>> Group(ColumnText column, const std::string& value) const {
    auto& grouped = _grouped[column];  // made when first asked for
    if (!grouped.places) {
      grouped.places = std::make_unique<Grouping>(GroupBy(column));
      for (size_t place : grouped.places->order) grouped.rows.push_back(_rows[place]);
    }
    auto range = grouped.places->ranges.find(value);
    if (range == grouped.places->ranges.end()) return {};
    auto [start, end] = range->second;
    return std::span(grouped.rows).subspan(start, end - start);
  }

 private:
  struct Grouped {
    std::unique_ptr<Grouping> places;
    std::vector<Row<T>> rows;
  };
  std::vector<Row<T>> _rows;
  mutable std::map<ColumnText, Grouped> _grouped;
};

// The base of every record class of a master table, which reaches its table through it:
//
//   auto equip = EquipMaster::Get(equipId);
//   for (auto& reward : RewardMaster::Where<&RewardMaster::GroupKey>(groupKey)) …
//
// Table X is the file X.msgpack; its columns are the record's fields in their order, and its keys stand in
// the first column, or, where they are text, in the column "Key" or else the first text column. A comment
// beside a column gives its unit: ‰ of the whole, 0.01 of a world unit, 0.1 of a degree.
//
// The first use reads the file. Where that fails the error is logged, there are no rows, and the next use
// tries again.
template <class TKey, class T>
struct MasterBase {
  using Key = std::conditional_t<std::is_same_v<TKey, int>, int, std::string_view>;
  static constexpr bool KeysAreText = !std::is_same_v<TKey, int>;

  // Null for a missing row, which is logged once, unless the key itself says "none" (0 or empty).
  static Row<T> Get(Key key) {
    auto& table = Loaded();
    if (!table) return nullptr;
    auto place = table->Find(key);
    if (place == RawMasterTable::nowhere && key != Key()) NoteMissing(*table, fmt::format("{}", key));
    return table->At(place);
  }
  // For a row that may well be missing.
  static Row<T> GetOrDefault(Key key, Row<T> fallback = nullptr) {
    auto& table = Loaded();
    auto row = table ? table->At(table->Find(key)) : nullptr;
    return row ? row : fallback;
  }
  // All rows, in the order of the file.
  static Rows<T> GetList() {
    auto& table = Loaded();
    return table ? Rows<T>(table, table->AllRows()) : Rows<T>();
  }
  // Those with that value in that column, in the order of the file. Costs no more than they do.
  template <auto Column>
  static Rows<T> Where(const ColumnType<Column>& value) {
    auto& table = Loaded();
    auto text = [](const void* row) { return GroupKeyOf(static_cast<const T*>(row)->*Column); };
    return table ? Rows<T>(table, table->Group(text, GroupKeyOf(value))) : Rows<T>();
  }
  // The first of them that also has the other values in the other columns, or null:
  // First<&EquipMaster::GroupKey, &EquipMaster::Grade>(groupKey, 1).
  template <auto Column, auto... Others>
  static Row<T> First(const ColumnType<Column>& value, const ColumnType<Others>&... others) {
    for (auto& row : Where<Column>(value)) {
      if ((((*row).*Others == others) && ...)) return row;
    }
    return nullptr;
  }
  static void ClearCache() { Cache() = nullptr; }

 private:
  using Table = std::shared_ptr<const MasterTable<T>>;

  static Table& Cache() {
    static Table cache;
    [[maybe_unused]] static const bool registered = (MasterLoader::OnClearCacheAll(&ClearCache), true);
    return cache;
  }
  static const Table& Loaded() {
    auto& cache = Cache();
    if (!cache) {
      MasterLoader::LoadTable(PlainNameOf<T>(), [](std::string_view bytes, const MasterInfo& info) {
        Cache() = std::make_shared<const MasterTable<T>>(bytes, info);
      });
    }
    return cache;
  }
  static void NoteMissing(const RawMasterTable& table, const std::string& key) {
    if (table.NoteMissing(key)) LogWarning("{} has no row {}", PlainNameOf<T>(), key);
  }
};

}  // namespace Tarsel

template <class T>
inline constexpr bool std::ranges::enable_borrowed_range<Tarsel::Rows<T>> = true;
