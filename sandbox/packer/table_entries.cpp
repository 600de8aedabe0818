/*
 * Expands an entry of a table's source into rows: it takes over columns from the entry that it is
 * "like", spreads lists over the rows and numbers them. RowsOf has to get the entries in the order
 * of the source, for it remembers the last number and files each completed entry by the key of its
 * first row, for later ones to build on. KeepAsItIs does the filing for an entry where RowsOf
 * threw.
 */
#include "table_entries.h"

#include "engine/reflect/json.h"

namespace Korvane {
namespace {

constexpr std::string_view Like = "like";
// The second, where there is one, is what the player pays.
constexpr std::string_view Price = "Price", DiscountPrice = "DiscountPrice";

// A list of records is one cell, which holds them as text.
bool ListsCells(const Value& cell) {
  return cell.IsList() && !cell.AsList().empty() && !cell.AsList()[0].IsObject();
}

// All lists must have one length. With three cells each under Level and Power, a plain Name is
// repeated in all three rows; without a list there is one row.
size_t RowCount(const Value& entry) {
  const std::pair<std::string, Value>* longest = nullptr;
  for (auto& column : entry.AsMembers()) {
    if (!ListsCells(column.second)) continue;
    if (longest && longest->second.AsList().size() != column.second.AsList().size())
      throw FormatError(fmt::format("{} lists {} cells, but {} lists {}", longest->first,
                                    longest->second.AsList().size(), column.first,
                                    column.second.AsList().size()));
    longest = &column;
  }
  return longest ? longest->second.AsList().size() : 1;
}

}  // namespace

// _countsOn compares _key and _number, so it has to stay declared after them.
TableEntries::TableEntries(const Type& rowType, const Field& key)
    : _key(key.name), _number(rowType.fields().front().name), _countsOn(_key == _number) {}

std::vector<Value> TableEntries::RowsOf(const Value& entry) {
  auto whole = WithWhatItIsLike(entry);
  std::vector<Value> rows(RowCount(whole));
  auto number = whole[_number].TryInt();
  if (!number && _countsOn && !whole.Has(_number)) number = _last + 1;
  // A single number counts up over the rows: 101 with three rows gives 101, 102 and 103.
  for (size_t i = 0; i < rows.size(); ++i) {
    rows[i] = Value(Value::Members());
    if (number) rows[i].Set(_number, *number + static_cast<int64_t>(i));
    for (auto& [name, cell] : whole.AsMembers())
      if (!number || name != _number) rows[i].Append(name, ListsCells(cell) ? cell.AsList()[i] : cell);
  }
  if (auto last = rows.back()[_number].TryInt()) _last = *last;
  _byKey[rows.front()[_key].AsString()] = std::move(whole);
  return rows;
}

void TableEntries::KeepAsItIs(const Value& entry) {
  auto& key = entry[_key];
  // emplace leaves an entry that is already filed under this key as it was.
  _byKey.emplace(ListsCells(key) ? key.AsList()[0].AsString() : key.AsString(), entry);
  _byKey.emplace(entry[Like].AsString(), Value());  // which may be missing
  _last = entry[_number].AsInt(_last);
}

Value TableEntries::WithWhatItIsLike(const Value& entry) const {
  if (!entry.Has(Like)) return entry;
  auto name = entry[Like].AsString();
  auto found = _byKey.find(name);
  if (found == _byKey.end())
    throw FormatError(fmt::format(
        "{}: no entry above begins with {}, nor one in the files before this in the alphabet", Like, name));
  if (entry.Has(Price) && !entry.Has(DiscountPrice) && !found->second[DiscountPrice].IsNull())
    throw FormatError(fmt::format("{} is new, but {} is still that of {}", Price, DiscountPrice, name));
  Value whole{Value::Members()};
  // The key and the number are never taken over. A list that is taken over brings its length
  // along, which the entry's own lists then have to match.
  for (auto& [column, cell] : found->second.AsMembers())
    if (column != _key && column != _number && !entry.Has(column)) whole.Append(column, cell);
  for (auto& [column, cell] : entry.AsMembers())
    if (column != Like) whole.Append(column, cell);
  return whole;
}

}  // namespace Korvane
