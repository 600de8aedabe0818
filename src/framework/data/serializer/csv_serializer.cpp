/*
 * Turns records into lines of separated cells and reads such lines back. Writing puts a header
 * line first and quotes cells where needed. Reading splits the text into lines and these into
 * cells, guesses each cell's type, and files it under its column's name; ToMembers then keeps the
 * columns that the record type knows. Reading takes only commas as separators, whatever writing
 * was given.
 */
#include "framework/data/serializer/csv_serializer.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/text.h"

namespace Tarsel {
namespace {

bool Contains(const CsvSerializer::Names& names, std::string_view name) {
  return std::ranges::find(names, name) != names.end();
}

std::string Join(std::string_view separator, const std::vector<std::string>& cells) {
  std::string line;
  for (size_t i = 0; i < cells.size(); ++i) {
    if (i > 0) line += separator;
    // A cell with the separator, a quote or a line break in it goes into quotes, with its own
    // quotes doubled: say "hi" becomes "say ""hi""".
    bool plain = cells[i].find(separator) == std::string::npos &&
                 cells[i].find_first_of("\"\r\n") == std::string::npos;
    line += plain ? cells[i] : '"' + ReplaceAll(cells[i], "\"", "\"\"") + '"';
  }
  return line + "\n";
}

// At the ends that lie outside quotes.
std::vector<std::string> SplitOutsideQuotes(std::string_view text, std::string_view separators) {
  // Begins with one empty part, so even an empty text gives one, and callers may use the first
  // without asking.
  std::vector<std::string> parts(1);
  bool quoted = false;
  for (char letter : text) {
    // A doubled quote switches twice and so changes nothing. The quotes stay in the part; ReadCell
    // takes them off.
    if (letter == '"') quoted = !quoted;
    if (quoted || separators.find(letter) == separators.npos)
      parts.back() += letter;
    else
      parts.emplace_back();
  }
  return parts;
}

std::string Trim(std::string text, std::string_view letters = " \t") {
  // Where there are only such letters, the search gives npos, and min makes that the whole length.
  // The next line then adds 1 to npos, which wraps to 0.
  text.erase(0, std::min(text.find_first_not_of(letters), text.size()));
  text.erase(text.find_last_not_of(letters) + 1);
  return text;
}

Value ReadCell(std::string cell) {
  cell = Trim(std::move(cell));
  // The size is checked so that a single quote isn't taken for both the opening and the closing
  // one.
  if (cell.size() > 1 && cell.front() == '"' && cell.back() == '"')
    cell = ReplaceAll(cell.substr(1, cell.size() - 2), "\"\"", "\"");
  Value text(Trim(ReplaceAll(std::move(cell), "\\", "")));
  // Whole numbers stay whole only within the range of int: 3000000000 fails the comparison and is
  // tried as a double.
  if (auto whole = text.TryInt(); whole && *whole == static_cast<int>(*whole)) return *whole;
  if (auto number = text.TryDouble()) return *number;
  return text;
}

}  // namespace

std::string CsvSerializer::Header(std::string_view separator, const Type& type, const Names& exceptList) {
  std::vector<std::string> names;
  for (auto& field : type.fields())
    if (!Contains(exceptList, field.name)) names.emplace_back(field.name);
  return Join(separator, names);
}

std::string CsvSerializer::ToCsvFields(std::string_view separator, const Value& object,
                                       const Names& exceptList) {
  std::vector<std::string> cells;
  // Cells come in the order of the object's members, which has to be the order of the type's
  // fields, as Header writes those.
  for (auto& [name, value] : object.AsMembers())
    if (!Contains(exceptList, name)) cells.push_back(value.AsString());
  return Join(separator, cells);
}

std::vector<CsvSerializer::Line> CsvSerializer::Read(std::string_view csv) {
  std::vector<Line> rows;
  if (csv.empty()) {
    LogError("Tip CSV is Null or Empty!");
    return rows;
  }
  auto lines = SplitOutsideQuotes(csv, "\r\n");
  if (lines.size() < 2) {
    LogError("Line is Empty");
    return rows;
  }
  auto names = SplitOutsideQuotes(lines[0], ",");
  for (size_t i = 1; i < lines.size(); ++i) {
    auto cells = SplitOutsideQuotes(lines[i], ",");
    // Drops empty lines too, such as the one that splitting finds inside "\r\n" or after the last
    // line break.
    if (cells[0].empty()) continue;
    auto& row = rows.emplace_back();
    // Surplus cells are ignored, and columns that a short line doesn't reach are missing from its
    // row.
    for (size_t j = 0; j < std::min(names.size(), cells.size()); ++j)
      row[Trim(names[j])] = ReadCell(std::move(cells[j]));
  }
  return rows;
}

Value CsvSerializer::ToMembers(const Line& line, const Type& type, const Names& exceptList) {
  Value::Members members;
  for (auto& [name, value] : line) {
    if (Contains(exceptList, name)) continue;
    if (std::ranges::find(type.fields(), name, &Field::name) == type.fields().end())
      LogError("key not found : {}", name);
    else
      members.emplace_back(name, value);
  }
  return members;
}

}  // namespace Tarsel
