/*
 * Moves numbers between int64_t or double and memory described only by a Type's size and
 * signedness. WithInteger picks the C++ type, and LoadInt and StoreInt hand it a generic lambda
 * whose argument serves as the typed buffer.
 */
#include "engine/reflect/type.h"

#include <cstring>

namespace engine {
namespace {

// Calls `use` with a value of the integer type that `type` describes.
template <class Use>
auto WithInteger(const Type& type, Use use) {
  switch (type.size) {
    case 1:
      return type.isSigned ? use(int8_t()) : use(uint8_t());
    case 2:
      return type.isSigned ? use(int16_t()) : use(uint16_t());
    case 4:
      return type.isSigned ? use(int32_t()) : use(uint32_t());
    default:
      return type.isSigned ? use(int64_t()) : use(uint64_t());
  }
}

}  // namespace

int64_t LoadInt(const Type& type, const void* source) {
  return WithInteger(type, [&](auto number) {
    std::memcpy(&number, source, sizeof number);
    // A uint64_t from 2^63 up comes out negative.
    return static_cast<int64_t>(number);
  });
}

bool StoreInt(const Type& type, void* target, int64_t value) {
  return WithInteger(type, [&](auto number) {
    // Compares by value across signedness: 300 for a uint8_t or -1 for a uint32_t returns false
    // before the target is touched.
    if (!std::in_range<decltype(number)>(value)) return false;
    number = static_cast<decltype(number)>(value);
    std::memcpy(target, &number, sizeof number);
    return true;
  });
}

void StoreFloat(const Type& type, void* target, double value) {
  if (type.size == sizeof(float)) {
    *static_cast<float*>(target) = static_cast<float>(value);
  } else {
    *static_cast<double*>(target) = value;
  }
}

}  // namespace engine
