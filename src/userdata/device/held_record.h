#pragma once

#include "engine/core/log.h"
#include "framework/data/save/save_data.h"

namespace Korvane {

// The one copy of a save record that everybody shares. It is read when first asked for, and again when the
// store was emptied since. One that can't be read starts afresh.
template <class Record>
Record& HeldRecord() {
  static Record record;
  static bool isRead = false, wasStored = false;
  bool isStored = Record::IsExist();
  if (isRead && (isStored || !wasStored)) {
    wasStored = isStored;
    return record;
  }
  isRead = true;
  wasStored = isStored;
  try {
    record = Record::Load();
  } catch (const std::exception& error) {
    LogError("{}: {}", Record::SaveName, error.what());
    record = Record();
  }
  return record;
}

}  // namespace Korvane
