/*
 * Checks encryption in both directions against the openssl command line tool, so that a mistake
 * made alike in writing and reading can't hide. A blob from CryptoManager is a 16-byte
 * initialisation vector followed by AES-128-CBC ciphertext, and the tests cut or join it at that
 * point.
 */
#include "framework/data/crypto/crypto_manager.h"

#include <gtest/gtest.h>

#include "engine/io/files.h"
#include "engine/reflect/json.h"
#include "framework/data/util/base64.h"
#include "support/shell.h"

namespace Tarsel {
namespace {

// The last two bits of the text mean nothing, and need not be zero.
constexpr auto Key = "AAECAwQFBgcICQoLDA0ODe==";
// The same 16 bytes as Key, in the form that openssl takes.
constexpr auto KeyHex = "000102030405060708090a0b0c0d0e0d";

TEST(Crypto, OpensslReadsWhatWeWrite) {
  const std::string text = "An ordinary text, longer than one block.";
  auto blob = CryptoManager(Key, {}).Encrypt(text);
  auto iv = ToHex(blob.substr(0, 16));
  EXPECT_EQ(Shell(fmt::format("openssl enc -d -aes-128-cbc -K {} -iv {}", KeyHex, iv), blob.substr(16)),
            text);
}

TEST(Crypto, WeReadWhatOpensslWrites) {
  std::string iv = "0123456789abcdef";
  auto text = Shell(fmt::format("openssl enc -aes-128-cbc -K {} -iv {}", KeyHex, ToHex(iv)), "from outside");
  EXPECT_EQ(CryptoManager(Key, {}).Decrypt(iv + text), "from outside");
}

TEST(Crypto, BlobsHaveAFreshVectorAndWholeBlocks) {
  CryptoManager crypto(Key, {});
  EXPECT_NE(crypto.Encrypt("same"), crypto.Encrypt("same"));
  // Padding adds at least one byte, so 15 bytes fill one block and 16 need two; with the vector
  // that makes 32 and 48. Empty data still takes a whole block.
  for (auto [length, blob] : {std::pair(0, 32), {15, 32}, {16, 48}}) {
    std::string data(static_cast<size_t>(length), 'x');
    auto encrypted = crypto.Encrypt(data);
    EXPECT_EQ(encrypted.size(), static_cast<size_t>(blob));
    EXPECT_EQ(crypto.Decrypt(encrypted), data);
  }
}

TEST(Crypto, WhatCantBeReadFails) {
  CryptoManager crypto(Key, {});
  auto blob = crypto.Encrypt("a text");
  EXPECT_THROW(crypto.Decrypt(""), CryptoError);
  // Twenty bytes hold the vector and just 4 bytes of a 16-byte block.
  EXPECT_THROW(crypto.Decrypt(blob.substr(0, 20)), CryptoError);
  // A 16-byte key can't serve a KeySize of 256 bits, which needs 32.
  EXPECT_THROW(CryptoManager("AAECAwQFBgcICQoLDA0ODw==", {.KeySize = 256}).Encrypt(""), CryptoError);
  EXPECT_THROW(CryptoManager("no key", {}), FormatError);
  // With End the vector comes last: six characters pad to one block, so the first 16 bytes are
  // ciphertext and the rest is the vector.
  auto end = Encrypter(FromBase64(Key), {}).Encrypt("a text", EncryptIvOrigin::End);
  EXPECT_EQ(Decrypter(FromBase64(Key), {}).Decrypt(end.substr(0, 16), end.substr(16)), "a text");
}

}  // namespace
}  // namespace Tarsel
