#include "source_table.h"

#include "engine/io/files.h"
#include "engine/reflect/json.h"
#include "master/master_writer.h"
#include "script_lines.h"

namespace Korvane {
namespace {

Value CellOf(const Value& source, Tarsel::DateTime day) {
  if (source.IsObject() || source.IsList()) return WriteJson(source);
  return source.IsString() ? Value(WithSampleDate(source.AsString(), day)) : source;
}

}  // namespace

SourceTable::SourceTable(const MasterInfo& master, const std::string& folder, Complaints& complaints,
                         Tarsel::DateTime day)
    : _master(&master), _day(day) {
  MasterWriter writer(master.type(), master.keysAreText);
  _key = &writer.KeyField();
  auto stem = fmt::format("{}/{}", folder, master.name);
  AddRows(stem + ".json", complaints);
  for (auto& file : Files::List(stem)) AddRows(fmt::format("{}/{}", stem, file), complaints);
  if (master.name == "DialogueLocalizeMaster")
    AddScriptLines(folder + "/../Resources/Prefabs/UI", complaints);

  std::set<std::string> keys;
  for (size_t i = 0; i < Count(); ++i) {
    writer.Add(_rows[i].get());
    auto key = WriteValue(_key->type(), static_cast<char*>(_rows[i].get()) + _key->offset).AsString();
    if (!keys.insert(key).second) complaints.push_back(Place(i, _key->name) + "stands twice");
  }
  _bytes = writer.Bytes();
}

void SourceTable::AddRows(const std::string& file, Complaints& complaints) {
  auto text = Files::Read(file);
  if (!text) return;
  _files[Count()] = file;
  try {
    auto rows = ParseJson(*text);
    if (!rows.IsList()) complaints.push_back(file + ": no list of rows");
    for (auto& row : rows.AsList()) AddRow(row, complaints);
  } catch (const FormatError& error) {
    complaints.push_back(fmt::format("{}: {}", file, error.what()));
  }
}

void SourceTable::AddScriptLines(const std::string& folder, Complaints& complaints) {
  constexpr size_t firstId = 100'000;  // above those written by hand
  for (auto& file : Files::List(folder, true)) {
    if (file.find("/Scripts/") == file.npos) continue;
    _files[Count()] = file;
    for (auto& row : LinesOfScript(file, Files::Read(folder + "/" + file).value(), complaints)) {
      row.Set("id", firstId + Count());
      AddRow(row, complaints);
    }
  }
}

void SourceTable::AddRow(const Value& source, Complaints& complaints) {
  auto record = _rows.emplace_back(_master->makeRow());
  auto row = Count() - 1;
  if (!source.IsObject()) complaints.push_back(Place(row, "") + "no object of named columns");
  // The key first, so that complaints can name the row by it.
  for (bool readsKey : {true, false}) {
    for (auto& [name, value] : source.AsMembers()) {
      auto column = Column(name);
      if (!column) {
        if (!readsKey) complaints.push_back(Place(row, name) + "no such column");
        continue;
      }
      if ((column == _key) != readsKey) continue;
      void* cell = static_cast<char*>(record.get()) + column->offset;
      try {
        ReadValue(CellOf(value, _day), column->type(), cell);
      } catch (const FormatError& error) {
        complaints.push_back(Place(row, name) + error.what());
      }
    }
  }
}

const Field* SourceTable::Column(std::string_view name) const {
  for (auto& field : _master->type().fields())
    if (field.name == name) return &field;
  return nullptr;
}

std::string SourceTable::Text(size_t row, const Field& column) const {
  auto value = WriteValue(column.type(), static_cast<char*>(_rows[row].get()) + column.offset);
  return value.IsNumber() && value.AsDouble() <= 0 ? "" : value.AsString();
}

bool SourceTable::Has(const Field& column, const std::string& text) const {
  auto [values, isNew] = _values.try_emplace(&column);
  for (size_t i = 0; isNew && i < Count(); ++i) values->second.insert(Text(i, column));
  return values->second.contains(text);
}

std::string SourceTable::Place(size_t row, std::string_view column) const {
  auto& [firstRow, file] = *std::prev(_files.upper_bound(row));
  return fmt::format("{}: row {} ({}){}{}: ", file, row - firstRow + 1, Text(row, *_key),
                     column.empty() ? "" : ", ", column);
}

SourceTables ReadSourceTables(const std::string& folder, Complaints& complaints, Tarsel::DateTime day) {
  SourceTables tables;
  for (auto& master : AllMasters())
    tables.try_emplace(std::string(master.name), master, folder, complaints, day);
  for (auto& file : Files::List(folder, true)) {
    if (file.ends_with(".json") && !tables.contains(file.substr(0, file.find_first_of("./"))))
      complaints.push_back(fmt::format("{}/{}: no master table has this name", folder, file));
  }
  return tables;
}

}  // namespace Korvane
