/*
 * Encrypts and decrypts byte strings with AES through OpenSSL. Encrypter and Decrypter both end in
 * Transform, which checks option, key and vector before it touches the data. CryptoManager joins
 * the two for blobs that carry their vector in front, so that a blob can be read with the key and
 * the option alone.
 */
#include "framework/data/crypto/crypto_manager.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include "framework/data/util/base64.h"
#include "framework/data/util/raw_bytes.h"

namespace Tarsel {
namespace {

const EVP_CIPHER* CipherOf(const CryptoOption& option) {
  bool known = (option.Mode == CipherMode::CBC || option.Mode == CipherMode::ECB) &&
               (option.Padding == PaddingMode::PKCS7 || option.Padding == PaddingMode::None);
  if (!option.IsAES() || !known)
    throw CryptoError(fmt::format("no cipher for {} bits in blocks of {}, {}, {}", option.KeySize,
                                  option.BlockSize, EnumName(option.Mode), EnumName(option.Padding)));
  // This is the name OpenSSL knows it by: 256 bits and CBC give "AES-256-CBC".
  auto name = fmt::format("AES-{}-{}", option.KeySize, EnumName(option.Mode));
  return EVP_get_cipherbyname(name.c_str());
}

std::string Transform(std::string_view data, std::string_view key, std::string_view iv,
                      const CryptoOption& option, bool encrypt) {
  auto* cipher = CipherOf(option);
  if (static_cast<int>(key.size()) != option.KeyBytes())
    throw CryptoError(fmt::format("a key of {} bytes instead of {}", key.size(), option.KeyBytes()));
  // ECB makes no use of the vector, but one of 16 bytes is asked for in that mode too.
  if (static_cast<int>(iv.size()) != option.BlockBytes()) throw CryptoError("no initialisation vector");
  std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(),
                                                                          &EVP_CIPHER_CTX_free);
  // Padding adds at most one block, the size of the vector: 20 bytes become 32, and 36 are
  // reserved.
  std::string result(data.size() + iv.size(), '\0');
  int length = 0, rest = 0;
  // The chain stops at the first step that fails. The final step writes behind what the update
  // wrote; without padding it fails unless the data fills whole blocks.
  bool done =
      EVP_CipherInit_ex(context.get(), cipher, nullptr, Raw(key), Raw(iv), encrypt) &&
      EVP_CIPHER_CTX_set_padding(context.get(), option.Padding == PaddingMode::PKCS7) &&
      EVP_CipherUpdate(context.get(), Raw(result), &length, Raw(data), static_cast<int>(data.size())) &&
      EVP_CipherFinal_ex(context.get(), Raw(result) + length, &rest);
  if (!done) throw CryptoError(encrypt ? "can't encrypt" : "can't decrypt: a wrong key or damaged data");
  result.resize(static_cast<size_t>(length + rest));
  return result;
}

}  // namespace

std::string Encrypter::Encrypt(std::string_view data, EncryptIvOrigin origin) const {
  std::string iv(static_cast<size_t>(_option.BlockBytes()), '\0');
  if (RAND_bytes(Raw(iv), static_cast<int>(iv.size())) != 1) throw CryptoError("no random numbers");
  auto text = Encrypt(data, iv);
  return origin == EncryptIvOrigin::Begin ? iv + text : text + iv;
}

std::string Encrypter::Encrypt(std::string_view data, std::string_view iv) const {
  return Transform(data, _key, iv, _option, true);
}

std::string Decrypter::Decrypt(std::string_view data, std::string_view iv) const {
  return Transform(data, _key, iv, _option, false);
}

CryptoManager::CryptoManager(std::string_view base64Key, CryptoOption option)
    : _option(option), _encrypter(FromBase64(base64Key), option), _decrypter(FromBase64(base64Key), option) {}

std::string CryptoManager::Decrypt(std::string_view data) const {
  auto ivLength = static_cast<size_t>(_option.BlockBytes());
  if (data.size() < ivLength) throw CryptoError("too short to be encrypted data");
  // The vector must stand in front, so what Encrypter wrote with EncryptIvOrigin::End can't be
  // read here.
  return _decrypter.Decrypt(data.substr(ivLength), data.substr(0, ivLength));
}

}  // namespace Tarsel
