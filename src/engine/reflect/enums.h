#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace engine {

// The members of an enum, both ways. One exists for each enum declared with ENUM.
class EnumInfo {
 public:
  // `members` is the text between the enum's braces: "Fire, Water = 3, Wind".
  EnumInfo(std::string_view name, std::string_view members);

  std::string_view Name() const { return _name; }
  // In order of declaration.
  std::span<const std::pair<std::string, int>> Members() const { return _members; }
  // The first member with that value; empty for none.
  std::string_view NameOf(int value) const;
  // Exact, and case-sensitive. A number written as text is taken for its value.
  std::optional<int> ValueOf(std::string_view name) const;

 private:
  std::string_view _name;
  std::vector<std::pair<std::string, int>> _members;
  std::vector<std::pair<std::string_view, int>> _byName;  // sorted
  std::vector<std::pair<int, int>> _byValue;              // value → index into _members, sorted
};

// ENUM(E_Element, Fire, Water, Wind = 7); at namespace scope declares `enum class E_Element : int`
// with its names. Values are decimal literals or left out.
#define ENUM(enumName, ...)                                        \
  enum class enumName : int { __VA_ARGS__ };                       \
  inline const ::engine::EnumInfo& DescribeEnum(enumName) {        \
    static const ::engine::EnumInfo info(#enumName, #__VA_ARGS__); \
    return info;                                                   \
  }                                                                \
  static_assert(true)

// The same inside a class.
#define NESTED_ENUM(enumName, ...)                                 \
  enum class enumName : int { __VA_ARGS__ };                       \
  friend const ::engine::EnumInfo& DescribeEnum(enumName) {        \
    static const ::engine::EnumInfo info(#enumName, #__VA_ARGS__); \
    return info;                                                   \
  }                                                                \
  static_assert(true)

template <class E>
concept DescribedEnum = std::is_enum_v<E> && requires(E e) { DescribeEnum(e); };

template <DescribedEnum E>
const EnumInfo& EnumInfoOf() {
  return DescribeEnum(E{});
}

// The member's name, or the number as text where no member has that value.
template <DescribedEnum E>
std::string EnumName(E value) {
  auto name = EnumInfoOf<E>().NameOf(static_cast<int>(value));
  return name.empty() ? std::to_string(static_cast<int>(value)) : std::string(name);
}

template <DescribedEnum E>
std::optional<E> TryParseEnum(std::string_view name) {
  auto value = EnumInfoOf<E>().ValueOf(name);
  return value ? std::optional(static_cast<E>(*value)) : std::nullopt;
}

// Keeps the value it has where the text names no member, and says so.
template <DescribedEnum E>
bool ReadEnum(std::string_view name, E& value) {
  auto parsed = TryParseEnum<E>(name);
  if (parsed) value = *parsed;
  return parsed.has_value();
}

// For text that comes from a table or a reply: an unknown name is logged and becomes `fallback`.
int ParseEnumOr(const EnumInfo& info, std::string_view name, int fallback);
template <DescribedEnum E>
E ParseEnum(std::string_view name, E fallback = E{}) {
  return static_cast<E>(ParseEnumOr(EnumInfoOf<E>(), name, static_cast<int>(fallback)));
}

// All members, in order of declaration.
template <DescribedEnum E>
std::vector<E> EnumValues() {
  std::vector<E> values;
  for (auto& [name, value] : EnumInfoOf<E>().Members()) values.push_back(static_cast<E>(value));
  return values;
}

}  // namespace engine
