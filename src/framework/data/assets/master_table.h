#pragma once

#include <map>
#include <memory>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/reflect/nullable_string.h"
#include "engine/reflect/type.h"
#include "framework/framework.h"

namespace Tarsel {

// What is known of a master table without its record class.
struct MasterInfo {
  std::string_view name;  // of the record class, and of its file
  const Type& (*type)();
  bool keysAreText;
  std::shared_ptr<void> (*makeRow)();

  // Tables that can be loaded. The game's are described in one place.
  static void Describe(std::vector<MasterInfo> tables);
  static const MasterInfo* Find(std::string_view name);
};

// A loaded table. It knows nothing of the class of its rows, so that it is compiled once and not for each
// table in every file that uses one.
class MasterTable {
 public:
  using AnyRow = std::shared_ptr<void>;
  using AnyRows = std::span<const AnyRow>;

  // Throws FormatError.
  MasterTable(std::string_view bytes, const MasterInfo& info);

  AnyRows AllRows() const { return _rows; }
  // Null for a missing one.
  const AnyRow& Find(int key) const;
  const AnyRow& Find(std::string_view key) const;
  // The rows whose column holds the value, in the order of the file.
  using ColumnText = std::string (*)(const void* row);
  AnyRows Group(ColumnText column, const std::string& value) const;

 private:
  struct Grouping {
    std::vector<AnyRow> rows;  // group by group
    std::unordered_map<std::string, std::pair<size_t, size_t>> ranges;
  };
  std::vector<AnyRow> _rows;
  std::unordered_map<int, size_t> _byNumber;
  std::vector<std::string> _texts;  // the index refers to them
  std::unordered_map<std::string_view, size_t> _byText;
  mutable std::unordered_map<ColumnText, Grouping> _groupings;  // made when first asked for
};

// Where a record class finds its table: reads it when it is first used, and again after MasterLoader has
// dropped all tables. Where that fails the error is logged, and the next use tries again.
class MasterSlot {
 public:
  explicit MasterSlot(std::string_view recordClass);
  const std::shared_ptr<const MasterTable>& Table();
  // Of the loaded table, or null. `Get` tells of a missing row, once.
  MasterTable::AnyRow Get(int key);
  MasterTable::AnyRow Get(std::string_view key);
  MasterTable::AnyRow GetOrDefault(int key);
  MasterTable::AnyRow GetOrDefault(std::string_view key);
  void Clear() { _table = nullptr; }

 private:
  void NoteMissing(const std::string& key);
  std::string_view _recordClass;
  std::shared_ptr<const MasterTable> _table;
  std::set<std::string> _missing;
};

// A column's value as the key of a group.
std::string GroupKeyOf(int64_t value);
std::string GroupKeyOf(const NullableString& value);

}  // namespace Tarsel
