#pragma once

#include <map>

#include "engine/reflect/type.h"
#include "engine/reflect/value.h"

namespace Korvane {

// The rows that the entries of a table's source stand for, as docs/tables.md tells.
class TableEntries {
 public:
  // `key` is the column by which the table finds its rows.
  TableEntries(const Type& rowType, const Field& key);

  // Those of the next entry. Throws FormatError.
  std::vector<Value> RowsOf(const Value& entry);
  // For an entry with a mistake, so that it isn't told again of those that are "like" it, or "like" the same one.
  void KeepAsItIs(const Value& entry);

 private:
  Value WithWhatItIsLike(const Value& entry) const;

  std::string _key, _number;  // columns; a row is numbered by its first one
  bool _countsOn;             // from one entry to the next
  int64_t _last = 0;
  std::map<std::string, Value, std::less<>> _byKey;
};

}  // namespace Korvane
