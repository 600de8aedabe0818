#pragma once

#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/reflect/type.h"
#include "engine/reflect/value.h"

namespace engine {

// Text or bytes that are not what they should be.
struct FormatError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Throws FormatError.
Value ParseJson(std::string_view text);
// One line, or indented by two blanks.
std::string WriteJson(const Value& value, bool indented = false);

// Described types by their fields' names: written in declared order, read in any case. A missing or null
// member keeps the field's default, one of a wrong type throws FormatError that names it, an unknown one
// is skipped. Enums are written as numbers and read as either.
void ReadJson(std::string_view text, const Type& type, void* target);
std::string WriteJson(const Type& type, const void* source, bool indented = false);

template <class T>
T FromJson(std::string_view text) {
  T result{};
  ReadJson(text, TypeOf<T>(), &result);
  return result;
}
template <class T>
std::string ToJson(const T& value, bool indented = false) {
  return WriteJson(TypeOf<T>(), &value, indented);
}

// The same through a Value. The place in a map for a key is made if it isn't there.
void* MapSlot(const Type& type, void* map, const Value& key);
void ReadValue(const Value& value, const Type& type, void* target);
Value WriteValue(const Type& type, const void* source);

// While it lives, its listener hears of each word that nothing takes: a member that is no field, and a name
// that is none of its enum's. Content is read so, where such a word is a mistake; in a reply it comes from a
// newer server.
class UnknownWords {
 public:
  using Listener = std::function<void(const std::string& complaint)>;
  explicit UnknownWords(Listener listener);
  UnknownWords(const UnknownWords&) = delete;
  ~UnknownWords();

 private:
  Listener _listener;
  Listener* _outer;
};

// While it lives, settings that refer to an object are read as what the finder gives for their text.
class ReferenceScope {
 public:
  using Finder = std::function<Object*(const std::string& path)>;
  explicit ReferenceScope(Finder finder);
  ReferenceScope(const ReferenceScope&) = delete;
  ~ReferenceScope();

 private:
  Finder _finder;
  Finder* _outer;
};

template <class T>
T FromValue(const Value& value) {
  T result{};
  ReadValue(value, TypeOf<T>(), &result);
  return result;
}
template <class T>
Value ToValue(const T& value) {
  return WriteValue(TypeOf<T>(), &value);
}

}  // namespace engine
