#pragma once

#include <span>
#include <string>
#include <string_view>

#include "engine/reflect/json.h"

namespace engine {

// Described records as arrays in declared order. A short array leaves the remaining fields zero, a long
// one's surplus is skipped, a wrong type throws FormatError.
void ReadMessagePack(std::string_view bytes, const Type& type, void* target);
std::string WriteMessagePack(const Type& type, const void* source);

template <class T>
T FromMessagePack(std::string_view bytes) {
  T result{};
  ReadMessagePack(bytes, TypeOf<T>(), &result);
  return result;
}
template <class T>
std::string ToMessagePack(const T& value) {
  return WriteMessagePack(TypeOf<T>(), &value);
}

// Values of unknown form.
Value ParseMessagePack(std::string_view bytes);
std::string WriteMessagePack(const Value& value);

}  // namespace engine
