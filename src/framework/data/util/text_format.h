#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

#include "framework/framework.h"

namespace Tarsel {

// A value for a text's placeholder.
class TextArgument {
 public:
  template <class T>
    requires std::is_arithmetic_v<T>
  TextArgument(T value) {
    if constexpr (std::is_integral_v<T>)
      _value = static_cast<int64_t>(value);
    else
      _value = static_cast<double>(value);
  }
  TextArgument(std::string value) : _value(std::move(value)) {}
  TextArgument(std::string_view value) : _value(std::string(value)) {}
  TextArgument(const char* value) : _value(std::string(value)) {}

  // "N0" 12,345 · "F1" 1.5 · "D2" or "00" 07 · "0.#" · "#,##0" · "P0" 50%; without a form, as it is.
  std::string Format(std::string_view form = {}) const;

 private:
  std::variant<int64_t, double, std::string> _value;
};

using TextArguments = std::vector<TextArgument>;

// Fills "{0}", "{1:N0}" and so on; "{{" stands for a brace. A placeholder without its value stays as it is.
std::string FormatText(std::string_view text, const TextArguments& arguments);

}  // namespace Tarsel
