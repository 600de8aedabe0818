#pragma once

#include <string>
#include <string_view>

#include "framework/framework.h"

namespace Tarsel {

// The bodies of the game server's requests and replies: gzip, with the whole result rotated left by one bit.
struct ByteCompressor {
  static std::string Compress(std::string_view bytes);
  static constexpr size_t MaxUnpackedSize = 8 << 20;  // bytes; a full inventory takes a twentieth of it
  // Throws FormatError for anything that Compress doesn't make, and for more than that.
  static std::string Decompress(std::string bytes);
};

// A whole buffer as one row of bits, the first byte's highest bit first.
struct BitShift {
  // A zero comes in at the other end. They give the bit that has left.
  static bool ShiftLeft(std::string& bytes);
  static bool ShiftRight(std::string& bytes);
  static void RotateLeft(std::string& bytes);
  static void RotateRight(std::string& bytes);
};

}  // namespace Tarsel
