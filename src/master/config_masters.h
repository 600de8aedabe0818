#pragma once

#include "engine/reflect/json.h"
#include "framework/data/assets/master_base.h"
#include "master/enums.h"

namespace Korvane {

// One named configuration value. The getters return the default only for a key without a row; what a row
// leaves out is 0 or null.
struct GlobalConfigMaster : MasterBase<std::string, GlobalConfigMaster> {
  FIELDS((int, id), (NullableString, Key), (NullableString, TeamType), (NullableString, ValueString),
         (int, ValueInt), (float, ValueFloat))

  static int GetInt(std::string_view key, int defaultValue);
  static float GetFloat(std::string_view key, float defaultValue);
  static NullableString GetString(std::string_view key, NullableString defaultValue);
  static int GetInt(E_GlobalConfig key, int defaultValue) { return GetInt(EnumName(key), defaultValue); }
  static float GetFloat(E_GlobalConfig key, float defaultValue) {
    return GetFloat(EnumName(key), defaultValue);
  }
  static NullableString GetString(E_GlobalConfig key, NullableString defaultValue) {
    return GetString(EnumName(key), std::move(defaultValue));
  }
  // The row's number, or 0.
  static int GetId(std::string_view key);

  // A key's text as JSON, read anew at each call; nothing for an absent or empty text. Throws FormatError.
  template <class T>
  static std::optional<T> GetDataAtJson(std::string_view key) {
    auto text = GetString(key, "");
    return text.empty() ? std::nullopt : std::optional(FromJson<T>(text));
  }
  // From the key named after the record, or after what the list holds.
  template <class T>
  static std::optional<T> GetDataAtJson() {
    if constexpr (requires { typename T::value_type; }) {
      return GetDataAtJson<T>(PlainNameOf<typename T::value_type>());
    } else {
      return GetDataAtJson<T>(PlainNameOf<T>());
    }
  }
};

}  // namespace Korvane
