/*
 * Looks up a configuration row by key and reads one typed column of it, so a row that fills only
 * ValueFloat gives GetInt a 0 and not the caller's default.
 */
#include "master/config_masters.h"

namespace Korvane {

int GlobalConfigMaster::GetInt(std::string_view key, int defaultValue) {
  auto row = GetOrDefault(key);
  return row ? row->ValueInt : defaultValue;
}

float GlobalConfigMaster::GetFloat(std::string_view key, float defaultValue) {
  auto row = GetOrDefault(key);
  return row ? row->ValueFloat : defaultValue;
}

NullableString GlobalConfigMaster::GetString(std::string_view key, NullableString defaultValue) {
  auto row = GetOrDefault(key);
  return row ? row->ValueString : defaultValue;
}

int GlobalConfigMaster::GetId(std::string_view key) {
  auto row = GetOrDefault(key);
  return row ? row->id : 0;
}

}  // namespace Korvane
