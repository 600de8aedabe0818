/*
 * Adds a null flag to std::string, so that missing text and empty text stay distinct though both
 * have length zero. The flag starts out true; text given to a constructor, an assignment or Set
 * clears it. Edits through inherited members such as append leave it as it was.
 */
#pragma once

#include <fmt/format.h>

#include <string>
#include <string_view>

namespace engine {

// Text that may be missing altogether, which tables, replies and save records tell apart from empty text.
// Reads as an ordinary string; a missing one is empty.
class NullableString : public std::string {
 public:
  NullableString() = default;
  NullableString(std::nullptr_t) {}
  NullableString(const char* text) { *this = text; }
  NullableString(std::string_view text) : std::string(text), _null(false) {}
  NullableString(std::string text) : std::string(std::move(text)), _null(false) {}

  NullableString& operator=(const char* text) {
    _null = text == nullptr;
    // std::string can't be assigned from a null pointer, so missing text is held as empty.
    std::string::operator=(text ? text : "");
    return *this;
  }

  bool IsNull() const { return _null; }
  void Set(std::string_view text) {
    assign(text);
    _null = false;
  }
  void SetNull() {
    clear();
    _null = true;
  }

  friend bool operator==(const NullableString& a, const NullableString& b) {
    return a._null == b._null && std::string_view(a) == std::string_view(b);
  }
  friend bool operator==(const NullableString& a, std::string_view b) {
    return !a._null && std::string_view(a) == b;
  }
  friend bool operator==(const NullableString& a, const std::string& b) { return a == std::string_view(b); }
  // Converts first, so a null pointer equals missing text but not empty text.
  friend bool operator==(const NullableString& a, const char* b) { return a == NullableString(b); }

 private:
  bool _null = true;
};

}  // namespace engine

template <>
struct fmt::formatter<engine::NullableString> : fmt::formatter<std::string_view> {};

template <>
struct std::hash<engine::NullableString> {
  // Missing and empty text share a hash though they compare unequal, which a hash table permits.
  size_t operator()(const engine::NullableString& text) const { return std::hash<std::string_view>()(text); }
};
