/*
 * Checks how bodies for the network are packed. ByteCompressor gzips a text and then rotates the
 * bits of the whole result one place to the left; a Python version, run through the shell, reads
 * what it writes and writes what it reads. The records become MessagePack arrays that hold their
 * fields in order.
 */
#include <gtest/gtest.h>

#include "engine/reflect/json.h"
#include "engine/reflect/msgpack.h"
#include "framework/data/network/base_request.h"
#include "framework/data/network/byte_compressor.h"
#include "support/shell.h"

namespace Tarsel {
namespace {

// The same format, written by someone else.
constexpr auto Pack = R"(python3 -c '
import sys, gzip
b = gzip.compress(sys.stdin.buffer.read()); n = int.from_bytes(b, "big"); top = len(b) * 8 - 1
sys.stdout.buffer.write(((n << 1 | n >> top) & ((1 << top + 1) - 1)).to_bytes(len(b), "big"))')";
// Undoes Pack: the lowest bit of the whole number goes back to the top before unzipping.
constexpr auto Unpack = R"(python3 -c '
import sys, gzip
b = sys.stdin.buffer.read(); n = int.from_bytes(b, "big"); top = len(b) * 8 - 1
sys.stdout.buffer.write(gzip.decompress((n >> 1 | (n & 1) << top).to_bytes(len(b), "big")))')";

TEST(ByteCompressor, AgreesWithAnotherImplementation) {
  std::string text = R"({"Version":"1.7.0"})";
  for (int i = 0; i < 20000; ++i) text += std::to_string(i * i);
  auto body = ByteCompressor::Compress(text);
  // Gzip data starts with 1f 8b 08. Moved left by one bit, with the top bit of the next byte
  // coming in below, that gives 3f 16 10.
  EXPECT_EQ(body.substr(0, 3), "\x3f\x16\x10");
  EXPECT_EQ(Shell(Unpack, body), text);
  EXPECT_EQ(ByteCompressor::Decompress(Shell(Pack, text)), text);
  EXPECT_EQ(ByteCompressor::Decompress(ByteCompressor::Compress("")), "");
}

TEST(ByteCompressor, DamagedBodiesFail) {
  auto body = ByteCompressor::Compress("an answer of some length");
  // Nothing, a text that isn't gzip, and a body cut by 9 bytes, one more than the 8-byte gzip
  // trailer.
  for (auto& bad : {std::string(), std::string("<html>"), body.substr(0, body.size() - 9)})
    EXPECT_THROW(ByteCompressor::Decompress(bad), FormatError) << bad.size();
}

TEST(BitShift, RotatesTheWholeRow) {
  std::string bytes = "\x81\x02\x7f";
  BitShift::RotateLeft(bytes);
  // The top bit of 81 leaves at the front and comes in at the end, turning 7f into ff rather than
  // fe.
  EXPECT_EQ(bytes, "\x02\x04\xff");
  BitShift::RotateRight(bytes);
  EXPECT_EQ(bytes, "\x81\x02\x7f");
  bytes = "\x80";
  BitShift::RotateLeft(bytes);
  EXPECT_EQ(bytes, "\x01");
}

TEST(NetworkRecords, AreStoredAsListsOfTheirFields) {
  CommonRequest request{.Uuid = 5'000'000'000, .SessionToken = "t", .ResourceVersion = 3};
  // The Uuid doesn't fit in 32 bits, and fields left at their defaults still take their places in
  // the list.
  EXPECT_EQ(WriteJson(ParseMessagePack(ToMessagePack(request))), R"([5000000000,"t","1.7.0",3,0,0,2])");
  Error error{.Code = 7, .Common = std::make_shared<CommonResponse>()};
  error.Common->AlertInfoDic[2] = {1, 5};
  auto again = FromMessagePack<Error>(ToMessagePack(error));
  EXPECT_EQ(again.Common->AlertInfoDic, error.Common->AlertInfoDic);
  // An array of 7 and the string "x": a string where a record belongs leaves Common null instead
  // of failing.
  EXPECT_FALSE(FromMessagePack<Error>("\x92\x07\xa1x").Common);
}

}  // namespace
}  // namespace Tarsel
