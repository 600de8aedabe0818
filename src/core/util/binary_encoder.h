#pragma once

#include "engine/reflect/msgpack.h"
#include "framework/framework.h"

namespace Korvane {

// A declared value as bytes that also tell its type.
struct BinaryEncoder {
  template <class T>
  static std::string SerializeObject(const T& obj) {
    return ToMessagePack(std::string(FullNameOf<T>())) + ToMessagePack(obj);
  }
  // Throws FormatError, also for the bytes of another type.
  template <class T>
  static T DeserializeObject(std::string_view data) {
    MessagePackReader reader(data);
    if (auto name = reader.ReadString(); name != FullNameOf<T>())
      throw FormatError(fmt::format("a {} is no {}", name, FullNameOf<T>()));
    return FromMessagePack<T>(reader.Rest());
  }
};

}  // namespace Korvane
