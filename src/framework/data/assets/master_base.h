#pragma once

#include <deque>
#include <set>

#include "engine/core/log.h"
#include "engine/reflect/msgpack.h"
#include "framework/data/assets/master_loader.h"
#include "framework/data/assets/row.h"

namespace Tarsel {

// Rows in the order of their file. Holds on to them: it may be walked over while their table is dropped.
template <class T>
class Rows : public std::span<const Row<T>> {
 public:
  Rows() = default;
  Rows(std::shared_ptr<const void> owner, const std::vector<Row<T>>& rows)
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

// A loaded table.
template <class TKey, class T>
class MasterTable {
 public:
  using Key = std::conditional_t<std::is_same_v<TKey, int>, int, std::string_view>;

  // Throws FormatError.
  explicit MasterTable(std::string_view bytes);

  const std::vector<TKey>& Keys() const { return _keys; }
  const std::vector<Row<T>>& AllRows() const { return _rows; }
  Row<T> Find(Key key) const {
    auto at = _byKey.find(key);
    return at == _byKey.end() ? nullptr : _rows[at->second];
  }
  // The rows with that value in that column.
  template <auto Column>
  const std::vector<Row<T>>& Where(const ColumnType<Column>& value) const;
  // True the first time.
  bool NoteMissing(Key key) const { return _missing.emplace(key).second; }

 private:
  std::vector<TKey> _keys;
  std::vector<Row<T>> _rows;
  std::unordered_map<Key, size_t> _byKey;
  mutable std::map<const void*, std::shared_ptr<void>> _groups;  // made when first asked for
  mutable std::set<TKey> _missing;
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
  using Table = MasterTable<TKey, T>;
  using Key = typename Table::Key;
  static constexpr bool KeysAreText = !std::is_same_v<TKey, int>;

  // Null for a missing row, which is logged once, unless the key itself says "none" (0 or empty).
  static Row<T> Get(Key key);
  // For a row that may well be missing.
  static Row<T> GetOrDefault(Key key, Row<T> fallback = nullptr);
  // All rows, in the order of the file.
  static Rows<T> GetList();
  // Those with that value in that column, in the order of the file. Costs no more than they do.
  template <auto Column>
  static Rows<T> Where(const ColumnType<Column>& value);
  // The first of them that also has the other values in the other columns, or null:
  // First<&EquipMaster::GroupKey, &EquipMaster::Grade>(groupKey, 1).
  template <auto Column, auto... Others>
  static Row<T> First(const ColumnType<Column>& value, const ColumnType<Others>&... others);
  // Null while it can't be loaded.
  static std::shared_ptr<const Table> GetDictionary() { return Loaded(); }
  static void ClearCache() { Cache() = nullptr; }

 private:
  static std::shared_ptr<const Table>& Cache();
  static const std::shared_ptr<const Table>& Loaded();
};

template <class TKey, class T>
MasterTable<TKey, T>::MasterTable(std::string_view bytes) {
  MessagePackReader reader(bytes);
  size_t count = reader.ReadMapSize();
  _keys.reserve(count);  // the index refers to them
  _rows.reserve(count);
  _byKey.reserve(count);
  for (size_t i = 0; i < count; ++i) {
    if constexpr (std::is_same_v<TKey, int>) {
      reader.Read(TypeOf<int>(), &_keys.emplace_back());
    } else {
      _keys.emplace_back(reader.ReadString());
    }
    if (!_byKey.emplace(_keys.back(), i).second)
      throw FormatError(fmt::format("{} stands twice", _keys.back()));
    if (reader.SkipNull()) {
      _rows.emplace_back();
      continue;
    }
    auto row = std::make_shared<T>();
    reader.Read(TypeOf<T>(), row.get());
    _rows.emplace_back(std::move(row));
  }
}

template <class TKey, class T>
template <auto Column>
const std::vector<Row<T>>& MasterTable<TKey, T>::Where(const ColumnType<Column>& value) const {
  using Index = std::unordered_map<ColumnType<Column>, std::vector<Row<T>>>;
  static const char column = 0;  // its address names the column
  auto& slot = _groups[&column];
  if (!slot) {
    auto index = std::make_shared<Index>();
    for (auto& row : _rows) {
      if (row) (*index)[(*row).*Column].push_back(row);
    }
    slot = std::move(index);
  }
  static const std::vector<Row<T>> none;
  auto& index = *static_cast<Index*>(slot.get());
  auto group = index.find(value);
  return group == index.end() ? none : group->second;
}

template <class TKey, class T>
std::shared_ptr<const MasterTable<TKey, T>>& MasterBase<TKey, T>::Cache() {
  static std::shared_ptr<const Table> cache;
  [[maybe_unused]] static const bool registered = (MasterLoader::OnClearCacheAll(&ClearCache), true);
  return cache;
}

template <class TKey, class T>
const std::shared_ptr<const MasterTable<TKey, T>>& MasterBase<TKey, T>::Loaded() {
  auto& cache = Cache();
  if (cache) return cache;
  try {
    cache = std::make_shared<Table>(MasterLoader::Load(PlainNameOf<T>()));
  } catch (const std::exception& error) {
    LogError("{}: {}", PlainNameOf<T>(), error.what());
  }
  return cache;
}

template <class TKey, class T>
Row<T> MasterBase<TKey, T>::GetOrDefault(Key key, Row<T> fallback) {
  auto& table = Loaded();
  auto row = table ? table->Find(key) : nullptr;
  return row ? row : fallback;
}

template <class TKey, class T>
Row<T> MasterBase<TKey, T>::Get(Key key) {
  auto& table = Loaded();
  if (!table) return nullptr;
  auto row = table->Find(key);
  if (!row && key != Key() && table->NoteMissing(key)) LogWarning("{} has no row {}", PlainNameOf<T>(), key);
  return row;
}

template <class TKey, class T>
Rows<T> MasterBase<TKey, T>::GetList() {
  auto& table = Loaded();
  return table ? Rows<T>(table, table->AllRows()) : Rows<T>();
}

template <class TKey, class T>
template <auto Column>
Rows<T> MasterBase<TKey, T>::Where(const ColumnType<Column>& value) {
  auto& table = Loaded();
  return table ? Rows<T>(table, table->template Where<Column>(value)) : Rows<T>();
}

template <class TKey, class T>
template <auto Column, auto... Others>
Row<T> MasterBase<TKey, T>::First(const ColumnType<Column>& value, const ColumnType<Others>&... others) {
  for (auto& row : Where<Column>(value)) {
    if ((((*row).*Others == others) && ...)) return row;
  }
  return nullptr;
}

}  // namespace Tarsel

template <class T>
inline constexpr bool std::ranges::enable_borrowed_range<Tarsel::Rows<T>> = true;
