#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace core {

std::string Md5(std::string_view bytes);  // 16 bytes

// DES in CBC mode with PKCS #7 padding. Errors throw std::invalid_argument.
struct Encrypter {
  using Bytes = std::vector<std::uint8_t>;
  using Block = std::array<std::uint8_t, 8>;

  static Bytes Encrypt(std::span<const std::uint8_t> plain, const Block& key, const Block& iv);
  static Bytes Decrypt(std::span<const std::uint8_t> cipher, const Block& key, const Block& iv);
};

// What one device encrypts, only the same device can read. Encrypted texts are Base64.
class DeviceEncrypter {
 public:
  explicit DeviceEncrypter(std::string_view deviceId);

  Encrypter::Bytes Encrypt(std::span<const std::uint8_t> plain) const { return Encrypter::Encrypt(plain, mKey, mIv); }
  Encrypter::Bytes Decrypt(std::span<const std::uint8_t> cipher) const { return Encrypter::Decrypt(cipher, mKey, mIv); }
  std::string EncryptText(std::string_view plain) const;
  std::string DecryptText(std::string_view base64) const;

 private:
  Encrypter::Block mKey, mIv;
};

}  // namespace core
