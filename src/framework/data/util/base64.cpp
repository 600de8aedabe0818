/*
 * Converts between bytes and Base64 with OpenSSL's block functions, which write into buffers sized
 * beforehand; the strings are then cut to their real length.
 */
#include "framework/data/util/base64.h"

#include <openssl/evp.h>

#include "engine/reflect/json.h"
#include "framework/data/util/raw_bytes.h"

namespace Tarsel {

std::string ToBase64(std::string_view bytes) {
  // Each three bytes begun take four characters: 4 bytes give (4 + 2) / 3 * 4 = 8.
  std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');  // a closing zero is written too
  text.resize(static_cast<size_t>(EVP_EncodeBlock(Raw(text), Raw(bytes), static_cast<int>(bytes.size()))));
  return text;
}

std::string FromBase64(std::string_view text) {
  std::string bytes(text.size() / 4 * 3, '\0');
  int length =
      text.size() % 4 == 0 ? EVP_DecodeBlock(Raw(bytes), Raw(text), static_cast<int>(text.size())) : -1;
  if (length < 0) throw FormatError("not Base64 text");
  // The padding is decoded as zeros.
  size_t padding = text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0;
  // "TQ==" decodes to three bytes, of which two are padding, so one is left.
  bytes.resize(static_cast<size_t>(length) - padding);
  return bytes;
}

}  // namespace Tarsel
