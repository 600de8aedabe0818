#pragma once

#include <map>
#include <memory>
#include <set>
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

// A loaded table, with its rows as they come from the file. What doesn't need their class is done here, so
// that it is compiled once and not for each table.
class RawMasterTable {
 public:
  static constexpr size_t nowhere = SIZE_MAX;

  // Throws FormatError.
  RawMasterTable(std::string_view bytes, const MasterInfo& info);

  const std::vector<std::shared_ptr<void>>& RawRows() const { return _rows; }
  // The place of a row, or nowhere.
  size_t Find(int key) const;
  size_t Find(std::string_view key) const;
  // True the first time.
  bool NoteMissing(const std::string& key) const { return _missing.insert(key).second; }

  // The rows put together by what a column holds: the places of the rows in their new order, and where each
  // value's begin and end in it.
  struct Grouping {
    std::vector<size_t> order;
    std::unordered_map<std::string, std::pair<size_t, size_t>> ranges;
  };
  using ColumnText = std::string (*)(const void* row);
  Grouping GroupBy(ColumnText column) const;

 private:
  std::vector<std::shared_ptr<void>> _rows;
  std::unordered_map<int, size_t> _byNumber;
  std::vector<std::string> _texts;  // the index refers to them
  std::unordered_map<std::string_view, size_t> _byText;
  mutable std::set<std::string> _missing;
};

// A column's value as the key of a group.
inline std::string GroupKeyOf(int64_t value) { return {reinterpret_cast<const char*>(&value), sizeof value}; }
inline std::string GroupKeyOf(const NullableString& value) {
  return value.IsNull() ? std::string(1, '\0') : std::string(value);
}

}  // namespace Tarsel
