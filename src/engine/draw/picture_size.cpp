/*
 * Finds a picture's width and height from its first bytes, without unpacking it. SizeIn tells PNG,
 * JPEG and WebP apart by their marks and reads the size where each format keeps it.
 * PictureSize::Of throws if there is no size, if a side is 0 or if one is too long.
 */
#include "engine/draw/picture_size.h"

namespace engine {
namespace {

// Bytes beyond the end read as 0.
int64_t HighByteFirst(std::string_view bytes, size_t place, size_t count) {
  // The cast below keeps bytes from 0x80 on from turning negative, and 64 bits hold a four-byte
  // size without a sign.
  int64_t number = 0;
  for (size_t i = place; i < place + count; ++i)
    number = number << 8 | (i < bytes.size() ? static_cast<uint8_t>(bytes[i]) : 0);
  return number;
}

int64_t LowByteFirst(std::string_view bytes, size_t place, size_t count) {
  // Goes from the last byte to the first: 34 12 becomes 0x1234.
  int64_t number = 0;
  while (count-- > 0) number = number << 8 | HighByteFirst(bytes, place + count, 1);
  return number;
}

bool StandsAt(std::string_view bytes, size_t place, std::string_view mark) {
  // The place is checked first, as substr throws beyond the end.
  return place <= bytes.size() && bytes.substr(place).starts_with(mark);
}

void Expect(bool condition, const char* complaint) {
  if (!condition) throw std::runtime_error(complaint);
}

// A row of segments, each with a marker and a length; the one that starts the frame has the size.
std::optional<PictureSize> SizeOfJpeg(std::string_view bytes) {
  // Starts behind the two bytes of the opening mark. Past the end a 0 is read, which ends the
  // loop.
  for (size_t place = 2; HighByteFirst(bytes, place, 1) == 0xFF;) {
    auto marker = HighByteFirst(bytes, place + 1, 1);
    // C4, C8 and CC lie among the frame markers but start no frame.
    bool isFrame = (marker & 0xF0) == 0xC0 && marker != 0xC4 && marker != 0xC8 && marker != 0xCC;
    if (isFrame) {
      Expect(HighByteFirst(bytes, place + 9, 1) != 4, "its colours are CMYK, not RGB");
      // The height comes before the width in the file.
      return PictureSize{HighByteFirst(bytes, place + 7, 2), HighByteFirst(bytes, place + 5, 2)};
    }
    if (marker < 0xC0 || (marker >= 0xD0 && marker <= 0xDA)) break;  // these have no place before the frame
    // The length counts its own two bytes but not the marker: a length of 16 leads 18 bytes on. A
    // marker of FF is only filling, passed byte by byte.
    place += marker == 0xFF ? 1 : 2 + static_cast<size_t>(HighByteFirst(bytes, place + 2, 2));
  }
  return std::nullopt;
}

std::optional<PictureSize> SizeOfWebp(std::string_view bytes) {
  constexpr int64_t side = 0x3FFF;  // 14 bits
  // The length in the file leaves out the first 8 bytes.
  Expect(LowByteFirst(bytes, 4, 4) + 8 <= std::ssize(bytes), "it is cut off");
  if (StandsAt(bytes, 12, "VP8X")) {
    Expect((HighByteFirst(bytes, 20, 1) & 2) == 0, "it is animated");
    // Sides are stored less one, here and in VP8L: 399 means 400.
    return PictureSize{LowByteFirst(bytes, 24, 3) + 1, LowByteFirst(bytes, 27, 3) + 1};
  }
  if (StandsAt(bytes, 12, "VP8 "))
    return PictureSize{LowByteFirst(bytes, 26, 2) & side, LowByteFirst(bytes, 28, 2) & side};
  if (!StandsAt(bytes, 12, "VP8L")) return std::nullopt;
  auto both = LowByteFirst(bytes, 21, 4);
  return PictureSize{(both & side) + 1, (both >> 14 & side) + 1};
}

std::optional<PictureSize> SizeIn(std::string_view bytes) {
  if (StandsAt(bytes, 1, "PNG") && StandsAt(bytes, 12, "IHDR") && StandsAt(bytes, 0, "\x89")) {
    // IEND names the last chunk, so a file without it has lost its end.
    Expect(bytes.rfind("IEND") != bytes.npos, "it is cut off");
    return PictureSize{HighByteFirst(bytes, 16, 4), HighByteFirst(bytes, 20, 4)};
  }
  if (StandsAt(bytes, 0, "\xFF\xD8")) return SizeOfJpeg(bytes);
  if (StandsAt(bytes, 0, "RIFF") && StandsAt(bytes, 8, "WEBP")) return SizeOfWebp(bytes);
  return std::nullopt;
}

}  // namespace

PictureSize PictureSize::Of(std::string_view bytes) {
  constexpr int64_t longestSide = 4096;  // pixels; every phone's graphics chip takes that
  auto size = SizeIn(bytes);
  // A JPEG that ends within its frame header can give a side of 0, which is refused here too.
  Expect(size && std::min(size->width, size->height) > 0, "not a PNG, JPEG or WebP picture");
  // A file of a few kilobytes can unpack to gigabytes.
  if (std::max(size->width, size->height) > longestSide)
    throw std::runtime_error(
        fmt::format("a picture of {} by {} pixels is too large", size->width, size->height));
  return *size;
}

}  // namespace engine
