#pragma once

#include "framework/data/assets/master_base.h"
#include "master/master_writer.h"

// Master tables for a test, without files: while this exists, a table holds what was added here, in that
// order, and every other one is empty.
//
//   MasterRows rows;
//   rows.Add<EquipMaster>({.id = 5, .GroupKey = 1, .Rarity = "SSR"});
//   rows.Add<HeroSkillMaster>({.HeroSkillId = "Thorns"});  // found by its key column
class MasterRows {
 public:
  MasterRows() {
    Tarsel::MasterLoader::SetSource([this](std::string_view table) {
      auto found = _tables.find(table);
      return found == _tables.end() ? "\x80" : found->second.Bytes();
    });
  }
  ~MasterRows() { Tarsel::MasterLoader::SetSource(nullptr); }
  MasterRows(const MasterRows&) = delete;

  template <class T>
  void Add(const T& row) {
    auto& type = engine::TypeOf<T>();
    _tables.try_emplace(std::string(type.name), type, T::KeysAreText).first->second.Add(&row);
    T::ClearCache();
  }

 private:
  std::map<std::string, Korvane::MasterWriter, std::less<>> _tables;
};
