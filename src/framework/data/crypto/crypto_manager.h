#pragma once

#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/reflect/type.h"
#include "framework/framework.h"

namespace Tarsel {

ENUM(PaddingMode, None = 1, PKCS7, Zeros, ANSIX923, ISO10126);
ENUM(CipherMode, CBC = 1, ECB, OFB, CFB, CTS);
ENUM(EncryptIvOrigin, Begin, End);

struct CryptoOption {
  FIELDS((int, KeySize, 128), (int, BlockSize, 128), (PaddingMode, Padding, PaddingMode::PKCS7),
         (CipherMode, Mode, CipherMode::CBC))

  int KeyBytes() const { return KeySize / 8; }
  int BlockBytes() const { return BlockSize / 8; }
  bool IsAES() const { return BlockSize == 128 && (KeySize == 128 || KeySize == 192 || KeySize == 256); }
};

// A wrong key, damaged data, or an option that no cipher here can serve.
struct CryptoError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// AES with a key of its own.
class Encrypter {
 public:
  Encrypter(std::string key, CryptoOption option) : _key(std::move(key)), _option(option) {}
  // With a fresh random vector, which is put before or after the cipher text.
  std::string Encrypt(std::string_view data, EncryptIvOrigin origin) const;
  // The cipher text alone.
  std::string Encrypt(std::string_view data, std::string_view iv) const;

 private:
  std::string _key;
  CryptoOption _option;
};

class Decrypter {
 public:
  Decrypter(std::string key, CryptoOption option) : _key(std::move(key)), _option(option) {}
  std::string Decrypt(std::string_view data, std::string_view iv) const;

 private:
  std::string _key;
  CryptoOption _option;
};

// Writes and reads the blobs of save records and master files: the vector, then the cipher text.
class CryptoManager {
 public:
  // The key as Base64 text.
  CryptoManager(std::string_view base64Key, CryptoOption option);

  std::string Encrypt(std::string_view data) const {
    return _encrypter.Encrypt(data, EncryptIvOrigin::Begin);
  }
  std::string Decrypt(std::string_view data) const;

 private:
  CryptoOption _option;
  Encrypter _encrypter;
  Decrypter _decrypter;
};

}  // namespace Tarsel
