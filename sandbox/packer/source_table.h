#pragma once

#include <map>
#include <set>

#include "engine/reflect/value.h"
#include "master/catalogue.h"
#include "sample_dates.h"
#include "table_entries.h"

namespace Korvane {

// What is wrong with the content, each with its place.
using Complaints = std::vector<std::string>;

// A master table as its readable source gives it: docs/tables.md tells how that is written.
class SourceTable {
 public:
  // The rows are those of NAME.json, then those of the files in the folder NAME. Without any it is empty.
  SourceTable(const MasterInfo& master, const std::string& folder, Complaints& complaints,
              Tarsel::DateTime day);

  std::string_view Name() const { return _master->name; }
  size_t Count() const { return _rows.size(); }
  std::string Bytes() const;  // as MessagePack

  std::string Json() const;  // every row with all its columns

  const Field* Column(std::string_view name) const;
  const Field& KeyColumn() const { return *_key; }
  // What a cell says; empty for a number that says "none" (0 or less) too.
  std::string Text(size_t row, const Field& column) const;
  double Number(size_t row, const Field& column) const;  // 0 for a text that is none
  bool Has(const Field& column, const std::string& text) const;
  bool HasBeginning(const Field& column, const std::string& text) const;
  void SetText(size_t row, const Field& column, const std::string& text);
  template <class Master>
  Master& Row(size_t row) {
    return *static_cast<Master*>(_rows[row].get());
  }
  template <class Master>
  const Master& Row(size_t row) const {
    return *static_cast<const Master*>(_rows[row].get());
  }

  // "EquipMaster.json: row 3 (100001), Icon: …"
  std::string Place(size_t row, std::string_view column) const;
  // Says it there, but not again of rows that have the mistake from another one.
  void Complain(size_t row, std::string_view column, const std::string& what, Complaints& complaints) const;

 private:
  // False where the file can't be read.
  bool AddRows(const std::string& file, Complaints& complaints);
  void AddScriptLines(const std::string& folder, Complaints& complaints);
  void AddEntry(const Value& entry, Complaints& complaints);
  void AddRow(const Value& source, Complaints& complaints);
  Value Cell(size_t row, const Field& column) const;
  const std::set<std::string>& ValuesOf(const Field& column) const;

  const MasterInfo* _master;
  struct Origin {
    std::shared_ptr<std::string> file;
    int entry;                            // from 1
    std::shared_ptr<const Value> source;  // as it stands there
    bool operator==(const Origin&) const = default;
  };
  Origin _reading;
  std::vector<Origin> _origins;  // of the rows
  Tarsel::DateTime _day;         // of the sample dates
  const Field* _key;
  std::unique_ptr<TableEntries> _entries;
  std::vector<std::shared_ptr<void>> _rows;
  mutable std::map<const Field*, std::set<std::string>> _values;  // of the columns asked for
  mutable std::set<std::pair<std::string, std::string>> _told;  // rows by their keys, and what is wrong there
};

// All tables of the game by name.
using SourceTables = std::map<std::string, SourceTable, std::less<>>;
SourceTables ReadSourceTables(const std::string& folder, Complaints& complaints,
                              Tarsel::DateTime day = JourneyDay());

}  // namespace Korvane
