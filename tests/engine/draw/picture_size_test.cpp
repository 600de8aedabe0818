/*
 * Checks that a picture's width and height are read from its first bytes, and that unusable files
 * are refused with a message that says why. PictureSize::Of works on the raw bytes alone, and
 * Texture::Decode applies a size limit before it unpacks anything.
 */
#include "engine/draw/picture_size.h"

#include <gmock/gmock.h>

#include "engine/draw/texture.h"

namespace engine {
namespace {

using namespace std::string_literals;

TEST(PictureSize, IsReadFromTheHeadOfEachFormat) {
  // The suffix s keeps the zero bytes; a plain literal would end at the first of them.
  auto webp = "RIFF\0\0\0\0WEBP"s;
  // Every entry describes the same size, 300 × 2, so one expectation serves them all.
  const std::string pictures[] = {
      Texture(300, 2).EncodePng(), "\xFF\xD8\xFF\xE0\0\4ab\xFF\xC4\0\2\xFF\xFF\xC2\0\x11\x08\0\2\x01\x2C\3"s,
      webp + "VP8X\0\0\0\0\0\0\0\0\x2B\1\0\1\0\0"s, webp + "VP8 \0\0\0\0\0\0\0\x9D\x01\x2A\x2C\1\2\0"s,
      webp + "VP8L\0\0\0\0\x2F\x2B\x41\0\0"s};
  for (auto& picture : pictures) {
    auto size = PictureSize::Of(picture);
    EXPECT_EQ(std::pair(size.width, size.height), std::pair(300L, 2L)) << &picture - pictures;
  }
}

TEST(PictureSize, WhatTheGameCannotShowIsRefusedWithAReason) {
  auto png = Texture(8, 8).EncodePng();
  // The shortened PNG still has its whole head, so its size could be read: the end of the file is
  // checked as well.
  const std::pair<std::string, const char*> files[] = {
      {"", "not a PNG"},
      {"GIF89a", "not a PNG"},
      {"\xFF\xD8\xFF\xE0\x7F", "not a PNG"},
      {"RIFF\0\0\0\0WEBP"s, "not a PNG"},
      {png.substr(0, png.size() - 9), "cut off"},
      {"RIFF\x20\0\0\0WEBPVP8L\0\0\0\0\x2F\x2B\x41\0\0"s, "cut off"},
      {"\xFF\xD8\xFF\xC0\0\x14\x08\0\2\0\2\4"s, "CMYK"},
      {"RIFF\0\0\0\0WEBPVP8X\0\0\0\0\2\0\0\0\1\0\0\1\0\0"s, "animated"}};
  for (auto& [bytes, reason] : files)
    EXPECT_THAT([&] { PictureSize::Of(bytes); },
                testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr(reason)));
}

TEST(PictureSize, AHugePictureIsNotUnpacked) {
  // The limit is inclusive and holds for either side: 4096 passes, 4097 doesn't.
  EXPECT_EQ(Texture::Decode(Texture(4096, 1).EncodePng())->Width(), 4096);
  auto huge = Texture(1, 4097).EncodePng();
  huge[huge.size() / 2] ^= 1;  // who unpacked it would find it damaged
  EXPECT_THAT([&] { Texture::Decode(huge); },
              testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr("too large")));
}

}  // namespace
}  // namespace engine
