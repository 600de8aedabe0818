/*
 * Converts a variant value to the kind a caller asks for, and looks up or changes its children.
 * The Try methods return nullopt where the held value has no such conversion, and lean on one
 * another: TryBool on TryDouble, TryDouble on TryInt. Const lookups that find nothing return
 * references to static empties, so reads can be chained through absent members.
 */
#include "engine/reflect/value.h"

#include <charconv>

namespace engine {
namespace {

// The number that the whole text spells.
template <class T>
std::optional<T> ParseNumber(std::string_view text) {
  T number{};
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // from_chars stops at the first character it can't use, so "5x" is caught by the check on the
  // end; empty or out-of-range text sets the error.
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return number;
}

}  // namespace

bool SameInAnyCase(std::string_view a, std::string_view b) {
  return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                    [](unsigned char x, unsigned char y) { return std::tolower(x) == std::tolower(y); });
}

std::optional<int64_t> Value::TryInt() const {
  constexpr double limit = 9223372036854775808.0;  // 2^63
  if (auto number = std::get_if<int64_t>(&_data)) return *number;
  if (auto number = std::get_if<double>(&_data)) {
    // 2^63 itself is excluded because int64_t ends one below it, while -2^63 fits. NaN fails the
    // comparisons and 2.5 the trunc test.
    if (*number >= -limit && *number < limit && std::trunc(*number) == *number)
      return static_cast<int64_t>(*number);
  }
  if (auto flag = std::get_if<bool>(&_data)) return *flag ? 1 : 0;
  if (auto text = std::get_if<std::string>(&_data)) return ParseNumber<int64_t>(*text);
  return std::nullopt;
}

std::optional<double> Value::TryDouble() const {
  if (auto number = std::get_if<double>(&_data)) return *number;
  // Parsed here rather than through TryInt, which would refuse "2.5".
  if (auto text = std::get_if<std::string>(&_data)) return ParseNumber<double>(*text);
  if (auto number = TryInt()) return static_cast<double>(*number);
  return std::nullopt;
}

std::optional<bool> Value::TryBool() const {
  if (auto flag = std::get_if<bool>(&_data)) return *flag;
  if (auto text = std::get_if<std::string>(&_data)) {
    if (SameInAnyCase(*text, "true")) return true;
    if (SameInAnyCase(*text, "false")) return false;
  }
  if (auto number = TryDouble()) return *number != 0;
  return std::nullopt;
}

std::optional<std::string> Value::TryString() const {
  if (auto text = std::get_if<std::string>(&_data)) return *text;
  if (auto flag = std::get_if<bool>(&_data)) return *flag ? "true" : "false";
  if (auto number = std::get_if<int64_t>(&_data)) return std::to_string(*number);
  if (auto number = std::get_if<double>(&_data)) return fmt::format("{}", *number);
  return std::nullopt;
}

const Value::List& Value::AsList() const& {
  static const List empty;
  auto list = std::get_if<List>(&_data);
  return list ? *list : empty;
}

const Value::Members& Value::AsMembers() const& {
  static const Members empty;
  auto members = std::get_if<Members>(&_data);
  return members ? *members : empty;
}

const Value* Value::Find(std::string_view name) const {
  const Value* inAnotherCase = nullptr;
  for (auto& [key, value] : AsMembers()) {
    if (key == name) return &value;
    // Only remembered, as an exact match may still follow: with members ID and id, "id" finds the
    // second and "Id" the first.
    if (!inAnotherCase && SameInAnyCase(key, name)) inAnotherCase = &value;
  }
  return inAnotherCase;
}

const Value& Value::operator[](std::string_view name) const& {
  static const Value null;
  auto found = Find(name);
  return found ? *found : null;
}

Value::List Value::AsList() && { return IsList() ? std::get<List>(std::move(_data)) : List(); }

Value::Members Value::AsMembers() && { return IsObject() ? std::get<Members>(std::move(_data)) : Members(); }

Value Value::operator[](std::string_view name) && { return std::as_const(*this)[name]; }

// Only the exact case matches here, unlike in Find, so setting "id" beside "ID" adds a second
// member.
void Value::Set(std::string_view name, Value value) {
  for (auto& [key, old] : AsMembers()) {
    if (key == name) {
      const_cast<Value&>(old) = std::move(value);
      return;
    }
  }
  Append(std::string(name), std::move(value));
}

Value& Value::Append(Value value) {
  if (IsNull()) _data = List();
  // Throws std::bad_variant_access if the value is neither null nor a list. The returned reference
  // lasts until a later append reallocates the vector.
  return std::get<List>(_data).emplace_back(std::move(value));
}

Value& Value::Append(std::string name, Value value) {
  if (IsNull()) _data = Members();
  return std::get<Members>(_data).emplace_back(std::move(name), std::move(value)).second;
}

}  // namespace engine
