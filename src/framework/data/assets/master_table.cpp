/*
 * Reads master tables from MessagePack and looks their rows up by key or by the value of a column.
 * MasterInfo describes how a table's rows are made, MasterTable holds the parsed rows with their
 * indexes, and MasterSlot loads a table at first use, keeps it until it is cleared and logs what
 * is missing. A failed load leaves the slot empty, so the next use tries again.
 */
#include "framework/data/assets/master_table.h"

#include "engine/reflect/msgpack.h"
#include "framework/data/assets/master_loader.h"

namespace Tarsel {
namespace {

std::map<std::string_view, MasterInfo>& Described() {
  static std::map<std::string_view, MasterInfo> tables;
  return tables;
}

}  // namespace

void MasterInfo::Describe(std::vector<MasterInfo> tables) {
  // The first description of a name stays; emplace ignores a later one. The map's keys are views,
  // so the text of the names must outlive it.
  for (auto& table : tables) Described().emplace(table.name, table);
}

const MasterInfo* MasterInfo::Find(std::string_view name) {
  auto found = Described().find(name);
  return found == Described().end() ? nullptr : &found->second;
}

MasterTable::MasterTable(std::string_view bytes, const MasterInfo& info) {
  MessagePackReader reader(bytes);
  auto& type = info.type();
  size_t count = reader.ReadMapSize();
  // Space for the full count keeps the elements from moving while the lists are filled, so
  // references to the texts in _texts hold.
  _rows.reserve(count);
  _texts.reserve(count);
  for (size_t i = 0; i < count; ++i) {
    bool isNew = true;
    if (info.keysAreText) {
      isNew = _byText.emplace(_texts.emplace_back(reader.ReadString()), i).second;
    } else {
      int key = 0;
      reader.Read(TypeOf<int>(), &key);
      isNew = _byNumber.emplace(key, i).second;
    }
    if (!isNew) throw FormatError(fmt::format("the {}th key of {} stands twice", i + 1, info.name));
    // The place is taken even for a null row, because the key indexes store `i` as the position in
    // _rows.
    auto& row = _rows.emplace_back();
    if (reader.SkipNull()) continue;
    row = info.makeRow();
    reader.Read(type, row.get());
  }
}

// Find returns a reference, so a miss needs an empty row that outlives the call.
static const MasterTable::AnyRow noRow;

const MasterTable::AnyRow& MasterTable::Find(int key) const {
  auto found = _byNumber.find(key);
  return found == _byNumber.end() ? noRow : _rows[found->second];
}

const MasterTable::AnyRow& MasterTable::Find(std::string_view key) const {
  auto found = _byText.find(key);
  return found == _byText.end() ? noRow : _rows[found->second];
}

MasterTable::AnyRows MasterTable::Group(ColumnText column, const std::string& value) const {
  auto [grouping, isNew] = _groupings.try_emplace(column);
  auto& [rows, ranges] = grouping->second;
  // The first call for a column sorts the rows into blocks, and later calls only look up the
  // range. Values a, b, a may give a the range (0, 2) and b (2, 1). The blocks come in no set
  // order, but rows within one keep the order of the file.
  if (isNew) {
    std::unordered_map<std::string, std::vector<AnyRow>> groups;
    for (auto& row : _rows)
      if (row) groups[column(row.get())].push_back(row);
    rows.reserve(_rows.size());
    for (auto& [key, members] : groups) {
      ranges.emplace(key, std::pair(rows.size(), members.size()));
      rows.insert(rows.end(), members.begin(), members.end());
    }
  }
  auto range = ranges.find(value);
  return range == ranges.end() ? AnyRows() : AnyRows(rows).subspan(range->second.first, range->second.second);
}

MasterSlot::MasterSlot(std::string_view recordClass) : _recordClass(recordClass) {
  // The registration keeps `this`, so a slot must neither move nor be destroyed while clearings
  // can come.
  MasterLoader::OnClearCacheAll([this] { Clear(); });
}

const std::shared_ptr<const MasterTable>& MasterSlot::Table() {
  if (_table) return _table;
  try {
    auto* info = MasterInfo::Find(_recordClass);
    if (!info) throw std::logic_error("the table isn't described");
    _table = std::make_shared<MasterTable>(MasterLoader::Load(_recordClass), *info);
    // A freshly read table may lack other rows, so missing keys are logged anew.
    _missing.clear();
  } catch (const FormatError& error) {
    LogError("{}: {}", _recordClass, error.what());
    // Load publishes what it can't unwrap; contents that unwrap but don't parse come to light
    // here.
    MasterLoader::Damaged().Publish(std::string(_recordClass));
  } catch (const std::exception& error) {
    LogError("{}: {}", _recordClass, error.what());
  }
  return _table;
}

MasterTable::AnyRow MasterSlot::GetOrDefault(int key) {
  auto& table = Table();
  return table ? table->Find(key) : nullptr;
}

MasterTable::AnyRow MasterSlot::GetOrDefault(std::string_view key) {
  auto& table = Table();
  return table ? table->Find(key) : nullptr;
}

MasterTable::AnyRow MasterSlot::Get(int key) {
  auto row = GetOrDefault(key);
  if (!row && key != 0) NoteMissing(std::to_string(key));
  return row;
}

MasterTable::AnyRow MasterSlot::Get(std::string_view key) {
  auto row = GetOrDefault(key);
  if (!row && !key.empty()) NoteMissing(std::string(key));
  return row;
}

void MasterSlot::NoteMissing(const std::string& key) {
  // Without a table the failed load has been logged already, and a warning for the key would
  // mislead.
  if (_table && _missing.insert(key).second) LogWarning("{} has no row {}", _recordClass, key);
}

// The eight raw bytes serve as a map key and aren't meant to be read. Smaller integers widen
// first, so a column and the value sought give equal keys.
std::string GroupKeyOf(int64_t value) { return {reinterpret_cast<const char*>(&value), sizeof value}; }

std::string GroupKeyOf(const NullableString& value) {
  // Null becomes one zero byte, which keeps it apart from the empty text.
  return value.IsNull() ? std::string(1, '\0') : std::string(value);
}

}  // namespace Tarsel
