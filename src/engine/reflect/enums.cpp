/*
 * Turns the text of an enum's declaration into tables that map member names to values and back.
 * The constructor parses the text once and builds two sorted indexes over the member list, which
 * the lookups then search by halves. ParseEnumOr adds a logged fallback to the lookup by name.
 */
#include "engine/reflect/enums.h"

#include <charconv>

#include "engine/core/log.h"

namespace engine {
namespace {

std::string_view Trim(std::string_view text) {
  while (!text.empty() && std::isspace(static_cast<unsigned char>(text.front()))) text.remove_prefix(1);
  while (!text.empty() && std::isspace(static_cast<unsigned char>(text.back()))) text.remove_suffix(1);
  return text;
}

// Takes the whole text or nothing: "12" gives 12, while "12x", "" and a number too big for an int
// give none.
std::optional<int> ParseNumber(std::string_view text) {
  int value = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return value;
}

}  // namespace

EnumInfo::EnumInfo(std::string_view name, std::string_view members) : _name(name) {
  // A member without a value is one more than the last: "Fire, Water = 3, Wind" gives 0, 3, 4.
  int next = 0;
  while (!members.empty()) {
    auto comma = members.find(',');
    auto member = Trim(members.substr(0, comma));
    members = comma == members.npos ? std::string_view() : members.substr(comma + 1);
    if (member.empty()) continue;  // after a trailing comma
    if (auto equals = member.find('='); equals != member.npos) {
      next = ParseNumber(Trim(member.substr(equals + 1))).value();
      member = Trim(member.substr(0, equals));
    }
    _members.emplace_back(member, next++);
  }
  // Runs once _members has stopped growing, because _byName views the strings inside it and a
  // reallocation could leave the views dangling.
  for (size_t i = 0; i < _members.size(); ++i) {
    _byName.emplace_back(_members[i].first, _members[i].second);
    _byValue.emplace_back(_members[i].second, static_cast<int>(i));
  }
  std::sort(_byName.begin(), _byName.end());
  std::sort(_byValue.begin(), _byValue.end());
}

std::string_view EnumInfo::NameOf(int value) const {
  // Index 0 is the lowest there is, so among equal values the search lands on the member declared
  // first.
  auto at = std::lower_bound(_byValue.begin(), _byValue.end(), std::pair(value, 0));
  if (at == _byValue.end() || at->first != value) return {};
  return _members[static_cast<size_t>(at->second)].first;
}

std::optional<int> EnumInfo::ValueOf(std::string_view name) const {
  auto at =
      std::lower_bound(_byName.begin(), _byName.end(), name,
                       [](const auto& member, std::string_view wanted) { return member.first < wanted; });
  if (at != _byName.end() && at->first == name) return at->second;
  return ParseNumber(name);
}

int ParseEnumOr(const EnumInfo& info, std::string_view name, int fallback) {
  if (auto value = info.ValueOf(name)) return *value;
  LogWarning("{} has no member \"{}\"", info.Name(), name);
  return fallback;
}

}  // namespace engine
