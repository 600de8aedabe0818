#pragma once

#include "engine/core/log.h"
#include "framework/data/save/save_data.h"

namespace Korvane {

// A save record of which everybody shares one copy.
template <class Record>
struct HeldSaveData : SaveData<Record> {
  // Read when first asked for, and again when the store was emptied since. One that can't be read starts
  // afresh.
  static Record& Instance() {
    if (_isRead && (!_isStored || Record::IsExist())) return _record;
    _isRead = true;
    _isStored = Record::IsExist();
    try {
      _record = Record::Load();
    } catch (const std::exception& error) {
      LogError("{}: {}", Record::SaveName, error.what());
      _record = Record();
    }
    return _record;
  }
  bool Save() const {
    _isStored = true;
    return SaveData<Record>::Save();
  }

 private:
  inline static Record _record;
  inline static bool _isRead = false;
  inline static bool _isStored = false;
};

}  // namespace Korvane
