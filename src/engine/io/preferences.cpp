/*
 * Keeps texts and whole numbers by key in one map in memory, backed by a JSON file in the
 * persistent folder. Each access goes through TheStore, which loads the file at first use and
 * again once the folder has changed. Setters change the map and mark it; Flush writes the whole
 * map if it is marked, also when the device reports a pause.
 */
#include "engine/io/preferences.h"

#include <map>
#include <variant>

#include "engine/core/log.h"
#include "engine/io/device.h"
#include "engine/io/files.h"
#include "engine/reflect/json.h"

namespace engine {
namespace {

struct Store {
  std::map<std::string, std::variant<std::string, int>> values;
  // The file the values belong to; empty until the first load.
  std::string file;
  bool changed = false;
};

std::string FileName() { return Files::PersistentFolder() + "/preferences.json"; }

void KeepAside(const std::string& file, const std::string& text) {
  try {
    Files::Write(file, text);
  } catch (const FileError& error) {
    // Logged and not thrown, so that a failed copy doesn't stop the preferences from being used.
    LogError("They can't be kept: {}", error.what());
  }
}

void Read(Store& store) {
  auto text = Files::Read(store.file);
  if (!text) return;
  try {
    auto all = ParseJson(*text);
    if (!all.IsObject()) throw FormatError("no object");
    for (auto& [key, value] : all.AsMembers()) {
      if (value.IsInt())
        store.values[key] = static_cast<int>(value.AsInt());
      else
        store.values[key] = value.AsString();
    }
  } catch (const FormatError& error) {
    auto copy = store.file + ".damaged";
    LogError("The preferences can't be read and begin anew; the old ones are kept as {}: {}", copy,
             error.what());
    KeepAside(copy, *text);
  }
}

Store& TheStore() {
  static Store store;
  static const bool watching = [] {
    Device::Pauses().Subscribe([](bool paused) {
      if (paused) Preferences::Flush();
    });
    return true;
  }();
  (void)watching;
  // A new persistent folder shows here as another name. The old folder's values are dropped with
  // whatever wasn't flushed.
  if (auto file = FileName(); store.file != file) {
    store = {.file = file};
    Read(store);
  }
  return store;
}

template <class T>
const T* Find(const std::string& key) {
  auto& values = TheStore().values;
  auto found = values.find(key);
  // Null for a missing key and for a value of the other type: after SetString("level", "5"),
  // GetInt("level", 1) returns 1.
  return found == values.end() ? nullptr : std::get_if<T>(&found->second);
}

}  // namespace

bool Preferences::Has(const std::string& key) { return TheStore().values.contains(key); }

std::string Preferences::GetString(const std::string& key, const std::string& fallback) {
  auto* value = Find<std::string>(key);
  return value ? *value : fallback;
}

int Preferences::GetInt(const std::string& key, int fallback) {
  auto* value = Find<int>(key);
  return value ? *value : fallback;
}

void Preferences::SetString(const std::string& key, std::string value) {
  TheStore().values[key] = std::move(value);
  TheStore().changed = true;
}

void Preferences::SetInt(const std::string& key, int value) {
  TheStore().values[key] = value;
  TheStore().changed = true;
}

void Preferences::Delete(const std::string& key) {
  // Removing a key that isn't there leaves the mark alone, so it causes no write.
  if (TheStore().values.erase(key) > 0) TheStore().changed = true;
}

void Preferences::DeleteAll() {
  TheStore().values.clear();
  TheStore().changed = true;
}

bool Preferences::Flush() {
  auto& store = TheStore();
  if (!store.changed) return true;
  Value::Members all;
  for (auto& [key, value] : store.values)
    std::visit([&, name = &key](auto& v) { all.emplace_back(*name, Value(v)); }, value);
  try {
    Files::Write(store.file, WriteJson(Value(std::move(all)), true));
    // Reached only if Write didn't throw. After a failure the mark stays, and the next Flush tries
    // again.
    store.changed = false;
  } catch (const FileError& error) {
    LogError("The preferences can't be saved now: {}", error.what());
  }
  return !store.changed;
}

// The empty file name never equals FileName(), so the next access reads the file. Changes not yet
// flushed are lost.
void Preferences::Reload() { TheStore() = {}; }

}  // namespace engine
