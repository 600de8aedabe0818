#pragma once

#include <span>

#include "framework/data/assets/master_loader.h"
#include "framework/data/assets/master_table.h"
#include "framework/data/assets/row.h"

namespace Tarsel {

// A table keeps its rows without their class. Both pointers are of the same form, so a row, or many, can be
// read as what they are.
template <class T>
const Row<T>* RowsAs(const MasterTable::AnyRow* rows) {
  static_assert(sizeof(Row<T>) == sizeof(MasterTable::AnyRow));
  return reinterpret_cast<const Row<T>*>(rows);
}

// Rows in the order of their file. Holds on to them: it may be walked over while their table is dropped.
template <class T>
class Rows : public std::span<const Row<T>> {
 public:
  Rows() = default;
  Rows(std::shared_ptr<const void> owner, MasterTable::AnyRows rows)
      : std::span<const Row<T>>(RowsAs<T>(rows.data()), rows.size()), _owner(std::move(owner)) {}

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
  static Row<T> Get(Key key) { return AsRow(Slot().Get(key)); }
  // For a row that may well be missing.
  static Row<T> GetOrDefault(Key key, Row<T> fallback = nullptr) {
    auto row = AsRow(Slot().GetOrDefault(key));
    return row ? row : fallback;
  }
  // All rows, in the order of the file.
  static Rows<T> GetList() {
    auto& table = Slot().Table();
    return table ? Rows<T>(table, table->AllRows()) : Rows<T>();
  }
  // The rows with that value in that column, in the order of the file; found by an index.
  template <auto Column>
  static Rows<T> Where(const ColumnType<Column>& value) {
    auto& table = Slot().Table();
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
  static void ClearCache() { Slot().Clear(); }

 private:
  static MasterSlot& Slot() {
    static MasterSlot slot(PlainNameOf<T>());
    return slot;
  }
  static Row<T> AsRow(const MasterTable::AnyRow& row) { return *RowsAs<T>(&row); }
};

}  // namespace Tarsel

template <class T>
inline constexpr bool std::ranges::enable_borrowed_range<Tarsel::Rows<T>> = true;
