#pragma once

#include <functional>
#include <string>

#include "engine/core/stream.h"
#include "framework/framework.h"

namespace Tarsel {

// Finds the files of master tables, each named after its record class.
struct MasterLoader {
  static std::string DirectoryName;  // below the persistent folder: "Master/"

  static std::string PathOf(std::string_view recordClass);
  // The MessagePack inside a table's file. Throws where there is no file or it isn't sound.
  static std::string Load(std::string_view recordClass);
  // False before the first download.
  static bool Exists(std::string_view recordClass);
  static std::string Unwrap(std::string_view fileBytes);
  static std::string Wrap(std::string_view messagePack);
  // The record classes whose files turned out damaged.
  static Subject<std::string>& Damaged();
  // Another place for Load to take tables from; null for the files.
  static void SetSource(std::function<std::string(std::string_view recordClass)> source);

  // Every table used so far is read again at its next use.
  static void ClearCacheAll();
  static void OnClearCacheAll(std::function<void()> clearCache);
};

}  // namespace Tarsel
