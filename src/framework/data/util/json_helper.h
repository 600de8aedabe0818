/*
 * Converts between a vector of records and JSON text by way of a wrapper record, whose one
 * reflected field puts an object at the root of the JSON instead of a bare array.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/reflect/json.h"
#include "framework/framework.h"

namespace Tarsel {

// Lists of records as {"Items":[…]}.
struct JsonHelper {
  template <class T>
  struct Wrapper {
    FIELDS((std::vector<T>, Items))
  };

  template <class T>
  static std::vector<T> FromJson(std::string_view json) {
    return engine::FromJson<Wrapper<T>>(json).Items;
  }
  template <class T>
  static std::string ToJson(std::vector<T> items, bool prettyPrint = false) {
    Wrapper<T> wrapper;
    wrapper.Items = std::move(items);
    return engine::ToJson(wrapper, prettyPrint);
  }
};

}  // namespace Tarsel
