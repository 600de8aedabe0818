#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/ordered_map.h"
#include "engine/reflect/json.h"
#include "framework/framework.h"

namespace Tarsel {

// Records as lines of text below a line with their fields' names.
struct CsvSerializer {
  using Names = std::vector<std::string>;
  using Line = OrderedMap<std::string, Value>;  // whole numbers, numbers and texts by column

  template <class T>
  static std::string ToCsv(std::string_view separator, const std::vector<T>& objects,
                           const Names& exceptList = {}) {
    auto csv = Header(separator, TypeOf<T>(), exceptList);
    for (auto& object : objects) csv += ToCsvFields(separator, ToValue(object), exceptList);
    return csv;
  }

  // Lines without a first cell are left out.
  static std::vector<Line> Read(std::string_view csv);
  // Throws FormatError for a cell that doesn't fit its field.
  template <class T>
  static std::vector<T> Read(std::string_view csv, const Names& exceptList = {}) {
    std::vector<T> rows;
    for (auto& line : Read(csv))
      ReadValue(ToMembers(line, TypeOf<T>(), exceptList), TypeOf<T>(), &rows.emplace_back());
    return rows;
  }

 private:
  static std::string Header(std::string_view separator, const Type& type, const Names& exceptList);
  static std::string ToCsvFields(std::string_view separator, const Value& object, const Names& exceptList);
  static Value ToMembers(const Line& line, const Type& type, const Names& exceptList);
};

}  // namespace Tarsel
