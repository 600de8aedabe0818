#include "framework/data/assets/master_table.h"

#include "engine/reflect/msgpack.h"

namespace Tarsel {
namespace {

std::map<std::string_view, MasterInfo>& Described() {
  static std::map<std::string_view, MasterInfo> tables;
  return tables;
}

}  // namespace

void MasterInfo::Describe(std::vector<MasterInfo> tables) {
  for (auto& table : tables) Described().emplace(table.name, table);
}

const MasterInfo* MasterInfo::Find(std::string_view name) {
  auto found = Described().find(name);
  return found == Described().end() ? nullptr : &found->second;
}

RawMasterTable::RawMasterTable(std::string_view bytes, const MasterInfo& info) {
  MessagePackReader reader(bytes);
  auto& type = info.type();
  size_t count = reader.ReadMapSize();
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
    if (reader.SkipNull()) {
      _rows.emplace_back();
      continue;
    }
    reader.Read(type, _rows.emplace_back(info.makeRow()).get());
  }
}

size_t RawMasterTable::Find(int key) const {
  auto found = _byNumber.find(key);
  return found == _byNumber.end() ? nowhere : found->second;
}

size_t RawMasterTable::Find(std::string_view key) const {
  auto found = _byText.find(key);
  return found == _byText.end() ? nowhere : found->second;
}

RawMasterTable::Grouping RawMasterTable::GroupBy(ColumnText column) const {
  std::unordered_map<std::string, std::vector<size_t>> groups;
  for (size_t i = 0; i < _rows.size(); ++i)
    if (_rows[i]) groups[column(_rows[i].get())].push_back(i);
  Grouping grouping;
  grouping.order.reserve(_rows.size());
  for (auto& [value, places] : groups) {
    size_t start = grouping.order.size();
    grouping.order.insert(grouping.order.end(), places.begin(), places.end());
    grouping.ranges.emplace(value, std::pair(start, grouping.order.size()));
  }
  return grouping;
}

}  // namespace Tarsel
