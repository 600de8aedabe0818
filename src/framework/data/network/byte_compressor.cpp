/*
 * Packs and unpacks message bodies with zlib, then turns the bits of the whole buffer by one
 * place. Both directions share one loop that drains a zlib stream in chunks; the caller's step
 * says whether it deflates or inflates. The rotation comes last when packing and so must come
 * first when unpacking.
 */
#include "framework/data/network/byte_compressor.h"

#include <zlib.h>

#include "engine/reflect/json.h"

namespace Tarsel {
namespace {

// Adding 16 to the window bits makes zlib write and expect a gzip header and trailer instead of
// its own.
constexpr int GzipFormat = MAX_WBITS + 16;

// Runs a zlib stream over all of the input, whose end `step` reports with Z_STREAM_END.
template <class Step>
std::string Run(z_stream& stream, std::string_view input, size_t maxSize, Step step) {
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(input.data()));
  stream.avail_in = static_cast<uInt>(input.size());
  std::string output;
  for (int result = Z_OK; result != Z_STREAM_END;) {
    char chunk[16384];
    stream.next_out = reinterpret_cast<Bytef*>(chunk);
    stream.avail_out = sizeof chunk;
    result = step();
    // Input that breaks off ends here as well: inflate can't get any further and returns
    // Z_BUF_ERROR, so the loop doesn't spin.
    if (result != Z_OK && result != Z_STREAM_END) throw FormatError("not a whole gzip stream");
    output.append(chunk, sizeof chunk - stream.avail_out);
    // Checked after each chunk, so a small input that unpacks hugely is stopped at most one chunk
    // past the limit.
    if (output.size() > maxSize) throw FormatError(fmt::format("it unpacks to more than {} bytes", maxSize));
  }
  return output;
}

}  // namespace

std::string ByteCompressor::Compress(std::string_view bytes) {
  z_stream stream{};
  if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, GzipFormat, 8, Z_DEFAULT_STRATEGY) != Z_OK)
    throw std::bad_alloc();
  // Frees zlib's state on every way out, also when Run throws.
  std::unique_ptr<z_stream, decltype(&deflateEnd)> end(&stream, &deflateEnd);
  auto result = Run(stream, bytes, SIZE_MAX, [&] { return deflate(&stream, Z_FINISH); });
  BitShift::RotateLeft(result);
  return result;
}

std::string ByteCompressor::Decompress(std::string bytes) {
  BitShift::RotateRight(bytes);
  z_stream stream{};
  if (inflateInit2(&stream, GzipFormat) != Z_OK) throw std::bad_alloc();
  std::unique_ptr<z_stream, decltype(&inflateEnd)> end(&stream, &inflateEnd);
  return Run(stream, bytes, MaxUnpackedSize, [&] { return inflate(&stream, Z_NO_FLUSH); });
}

bool BitShift::ShiftLeft(std::string& bytes) {
  unsigned carry = 0;
  // Goes from the last byte to the first, as each byte's highest bit moves into the byte before
  // it. 81 80 (hex) becomes 03 00 and gives 1, which RotateLeft puts at the end: 03 01.
  for (size_t i = bytes.size(); i-- > 0;) {
    unsigned byte = static_cast<uint8_t>(bytes[i]);
    bytes[i] = static_cast<char>(byte << 1 | carry);
    carry = byte >> 7;
  }
  return carry;
}

bool BitShift::ShiftRight(std::string& bytes) {
  unsigned carry = 0;
  for (auto& place : bytes) {
    unsigned byte = static_cast<uint8_t>(place);
    place = static_cast<char>(byte >> 1 | carry << 7);
    carry = byte & 1;
  }
  return carry;
}

void BitShift::RotateLeft(std::string& bytes) {
  // An empty buffer gives no bit, so back() isn't called on it.
  if (ShiftLeft(bytes)) bytes.back() |= '\x01';
}

void BitShift::RotateRight(std::string& bytes) {
  if (ShiftRight(bytes)) bytes.front() |= '\x80';
}

}  // namespace Tarsel
