/*
 * Turns the JSON sources of the master tables into typed records and gathers the mistakes in them
 * as complaints. An entry goes from AddRows or AddScriptLines through AddEntry, where TableEntries
 * expands it into rows, to AddRow, which fills a record at the offsets of its columns. _rows and
 * _origins grow together, so one index finds both a record and the place it came from. _reading
 * holds that place and has to be set before AddEntry. ReadSourceTables applies the difficulty
 * last, when every table is there.
 */
#include "source_table.h"

#include "difficulty.h"
#include "engine/io/files.h"
#include "engine/reflect/json.h"
#include "master/master_writer.h"
#include "script_lines.h"

namespace Korvane {
namespace {

// An object or a list becomes JSON text, so that it fits into one cell.
Value CellOf(const Value& source, Tarsel::DateTime day) {
  if (source.IsObject() || source.IsList()) return WriteJson(source);
  return source.IsString() ? Value(WithSampleDate(source.AsString(), day)) : source;
}

}  // namespace

SourceTable::SourceTable(const MasterInfo& master, const std::string& folder, Complaints& complaints,
                         Tarsel::DateTime day)
    : _master(&master), _day(day) {
  _key = &MasterWriter(master.type(), master.keysAreText).KeyField();
  _entries = std::make_unique<TableEntries>(master.type(), *_key);
  auto stem = fmt::format("{}/{}", folder, master.name);
  std::vector files{stem + ".json"};
  for (auto& file : Files::List(stem))
    if (file.ends_with(".json")) files.push_back(fmt::format("{}/{}", stem, file));
  for (auto& file : files)
    if (!AddRows(file, complaints)) break;  // the next ones may build on it
  if (master.name == "DialogueLocalizeMaster")
    AddScriptLines(folder + "/../Resources/Prefabs/UI", complaints);

  // Compares the keys as Cell gives them, not as Text does, for which 0 and -1 would both be empty
  // and look like the same key.
  std::map<std::string, size_t> rows;  // by their keys
  for (size_t i = 0; i < Count(); ++i) {
    auto [first, isNew] = rows.emplace(Cell(i, *_key).AsString(), i);
    if (isNew) continue;
    auto& [file, entry, source] = _origins[first->second];
    complaints.push_back(Place(i, _key->name) +
                         fmt::format("stands twice, first in row {} of {}", entry, *file));
  }
}

std::string SourceTable::Bytes() const {
  MasterWriter writer(_master->type(), _master->keysAreText);
  for (auto& row : _rows) writer.Add(row.get());
  return writer.Bytes();
}

// A missing file counts as read, since a table may have only NAME.json, only its folder, or
// neither. False keeps the constructor from reading further files.
bool SourceTable::AddRows(const std::string& file, Complaints& complaints) {
  auto text = Files::Read(file);
  if (!text) return true;
  _reading = {std::make_shared<std::string>(file), 0, nullptr};
  try {
    auto entries = ParseJson(*text);
    if (!entries.IsList()) complaints.push_back(file + ": no list of rows");
    for (auto& entry : entries.AsList()) AddEntry(entry, complaints);
    return entries.IsList();
  } catch (const FormatError& error) {
    complaints.push_back(fmt::format("{}: {}", file, error.what()));
    return false;
  }
}

void SourceTable::AddScriptLines(const std::string& folder, Complaints& complaints) {
  constexpr size_t firstId = 100'000;  // above those written by hand
  for (auto& file : Files::List(folder, true)) {
    if (file.find("/Scripts/") == file.npos) continue;
    _reading = {std::make_shared<std::string>(file), 0, nullptr};
    for (auto& row : LinesOfScript(file, Files::Read(folder + "/" + file).value(), complaints)) {
      // Count() grows with each row added, so the ids stay apart: with 250 rows there already, the
      // first line gets 100250 and, once its row is in, the next one 100251.
      row.Set("id", firstId + Count());
      AddEntry(row, complaints);
    }
  }
}

void SourceTable::AddEntry(const Value& entry, Complaints& complaints) {
  // Counted before any check, so that the entries after a faulty one keep their numbers.
  ++_reading.entry;
  // One copy for all rows of the entry. Origins compare it by pointer, which is how AddRow and
  // Complain know rows of the same entry.
  _reading.source = std::make_shared<Value>(entry);
  auto complain = [&](std::string_view what) {
    complaints.push_back(fmt::format("{}: row {}: {}", *_reading.file, _reading.entry, what));
  };
  if (!entry.IsObject()) return complain("no object of named columns");
  try {
    for (auto& row : _entries->RowsOf(entry)) AddRow(row, complaints);
  } catch (const FormatError& error) {
    complain(error.what());
    _entries->KeepAsItIs(entry);
  }
}

void SourceTable::AddRow(const Value& source, Complaints& complaints) {
  auto record = _rows.emplace_back(_master->makeRow());
  auto row = Count() - 1;
  // An unknown column is told for the first row of an entry only, not again for each row that the
  // entry makes.
  bool isFirst = _origins.empty() || _origins.back() != _reading;
  // Has to come before the cells are read, as Complain looks up the origin of the row.
  _origins.push_back(_reading);
  // The key first, so that complaints can name the row by it.
  for (bool readsKey : {true, false}) {
    for (auto& [name, value] : source.AsMembers()) {
      auto column = Column(name);
      if ((column == _key) != readsKey) continue;
      if (!column) {
        if (isFirst) Complain(row, name, "no such column", complaints);
        continue;
      }
      void* cell = static_cast<char*>(record.get()) + column->offset;
      try {
        ReadValue(CellOf(value, _day), column->type(), cell);
      } catch (const FormatError& error) {
        Complain(row, name, error.what(), complaints);
      }
    }
  }
}

std::string SourceTable::Json() const {
  std::string rows;
  for (auto& row : _rows) rows += (rows.empty() ? "[" : ",\n") + WriteJson(_master->type(), row.get());
  return rows.empty() ? "[]" : rows + "]";
}

const Field* SourceTable::Column(std::string_view name) const {
  for (auto& field : _master->type().fields())
    if (field.name == name) return &field;
  return nullptr;
}

Value SourceTable::Cell(size_t row, const Field& column) const {
  return WriteValue(column.type(), static_cast<char*>(_rows[row].get()) + column.offset);
}

std::string SourceTable::Text(size_t row, const Field& column) const {
  auto value = Cell(row, column);
  return value.IsNumber() && value.AsDouble() <= 0 ? "" : value.AsString();
}

double SourceTable::Number(size_t row, const Field& column) const { return Cell(row, column).AsDouble(); }

const std::set<std::string>& SourceTable::ValuesOf(const Field& column) const {
  // The set of a column is filled when it is first asked for and then kept, so it shows the cells
  // as they stood at that moment.
  auto [values, isNew] = _values.try_emplace(&column);
  for (size_t i = 0; isNew && i < Count(); ++i) values->second.insert(Text(i, column));
  return values->second;
}

bool SourceTable::Has(const Field& column, const std::string& text) const {
  return ValuesOf(column).contains(text);
}

bool SourceTable::HasBeginning(const Field& column, const std::string& text) const {
  auto& values = ValuesOf(column);
  // In sorted order, the first text not below the beginning is the first that can start with it:
  // for "Aster_" among "Aster_Hit" and "Bolt" that is "Aster_Hit".
  auto first = values.lower_bound(text);
  return first != values.end() && first->starts_with(text);
}

void SourceTable::SetText(size_t row, const Field& column, const std::string& text) {
  ReadValue(text, column.type(), static_cast<char*>(_rows[row].get()) + column.offset);
}

std::string SourceTable::Place(size_t row, std::string_view column) const {
  auto& [file, entry, source] = _origins[row];
  return fmt::format("{}: row {} ({}), {}: ", *file, entry, Text(row, *_key), column);
}

void SourceTable::Complain(size_t row, std::string_view column, const std::string& what,
                           Complaints& complaints) const {
  auto& entry = *_origins[row].source;
  // Mistakes are filed under the key of the entry's first row, because that is the name by which
  // "like" refers to an entry.
  auto first = row;  // of those that the entry makes
  while (first > 0 && _origins[first - 1] == _origins[row]) --first;
  auto key = Text(first, *_key), mistake = fmt::format("{}: {}", column, what);
  auto isToldOf = [&](const std::string& other) { return _told.contains({other, mistake}); };
  // The key and listed cells are different in each row, so their mistakes are told for every row.
  bool isOwn = column == _key->name || entry[column].IsList();
  bool isInherited = entry.Has("like") && !entry.Has(column) && isToldOf(entry["like"].AsString());
  if (isOwn || (!isInherited && !isToldOf(key))) complaints.push_back(Place(row, column) + what);
  // Noted even if nothing was told, so that it passes down a chain: where B is like A and C is
  // like B, the mistake of A silences B, and the note on B silences C.
  _told.emplace(key, mistake);
}

SourceTables ReadSourceTables(const std::string& folder, Complaints& complaints, Tarsel::DateTime day) {
  SourceTables tables;
  for (auto& master : AllMasters())
    tables.try_emplace(std::string(master.name), master, folder, complaints, day);
  // The table's name ends at the first dot or slash, so "EquipMaster.json" and
  // "EquipMaster/Swords.json" both belong to EquipMaster.
  for (auto& file : Files::List(folder, true)) {
    if (file.ends_with(".json") && !tables.contains(file.substr(0, file.find_first_of("./"))))
      complaints.push_back(fmt::format("{}/{}: no master table has this name", folder, file));
  }
  ApplyDifficulty(folder + "/../Difficulty.json", tables, complaints);
  return tables;
}

}  // namespace Korvane
