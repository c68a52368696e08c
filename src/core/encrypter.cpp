#include "core/encrypter.h"

#include <nettle/base64.h>
#include <nettle/cbc.h>
#include <nettle/des.h>
#include <nettle/md5.h>

#include <algorithm>
#include <stdexcept>

namespace core {
namespace {

struct Cipher CBC_CTX(des_ctx, DES_BLOCK_SIZE);

Cipher MakeCipher(const Encrypter::Block& key, const Encrypter::Block& iv) {
  Cipher cipher;
  des_set_key(&cipher.ctx, key.data());
  CBC_SET_IV(&cipher, iv.data());
  return cipher;
}

std::span<const std::uint8_t> AsBytes(std::string_view text) {
  return {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()};
}

}  // namespace

Encrypter::Bytes Encrypter::Encrypt(std::span<const std::uint8_t> plain, const Block& key, const Block& iv) {
  Bytes data(plain.begin(), plain.end());
  std::size_t padding = DES_BLOCK_SIZE - data.size() % DES_BLOCK_SIZE;
  data.resize(data.size() + padding, static_cast<std::uint8_t>(padding));
  Cipher cipher = MakeCipher(key, iv);
  CBC_ENCRYPT(&cipher, des_encrypt, data.size(), data.data(), data.data());
  return data;
}

Encrypter::Bytes Encrypter::Decrypt(std::span<const std::uint8_t> cipherText, const Block& key, const Block& iv) {
  if (cipherText.empty() || cipherText.size() % DES_BLOCK_SIZE != 0) {
    throw std::invalid_argument("Cipher text is not made of whole blocks");
  }
  Bytes data(cipherText.size());
  Cipher cipher = MakeCipher(key, iv);
  CBC_DECRYPT(&cipher, des_decrypt, data.size(), data.data(), cipherText.data());
  std::uint8_t padding = data.back();
  if (padding < 1 || padding > DES_BLOCK_SIZE ||
      !std::all_of(data.end() - padding, data.end(), [&](std::uint8_t byte) { return byte == padding; })) {
    throw std::invalid_argument("Cipher text has wrong padding");
  }
  data.resize(data.size() - padding);
  return data;
}

DeviceEncrypter::DeviceEncrypter(std::string_view deviceId) {
  std::array<std::uint8_t, MD5_DIGEST_SIZE> digest;
  md5_ctx context;
  md5_init(&context);
  md5_update(&context, deviceId.size(), AsBytes(deviceId).data());
  md5_digest(&context, digest.size(), digest.data());
  std::copy_n(digest.begin(), mKey.size(), mKey.begin());
  std::copy_n(digest.begin() + mKey.size(), mIv.size(), mIv.begin());
}

std::string DeviceEncrypter::EncryptText(std::string_view plain) const {
  Encrypter::Bytes cipher = Encrypt(AsBytes(plain));
  std::string text(BASE64_ENCODE_RAW_LENGTH(cipher.size()), '\0');
  base64_encode_raw(text.data(), cipher.size(), cipher.data());
  return text;
}

std::string DeviceEncrypter::DecryptText(std::string_view base64) const {
  Encrypter::Bytes cipher(BASE64_DECODE_LENGTH(base64.size()));
  std::size_t size = cipher.size();
  base64_decode_ctx context;
  base64_decode_init(&context);
  if (!base64_decode_update(&context, &size, cipher.data(), base64.size(), base64.data()) ||
      !base64_decode_final(&context)) {
    throw std::invalid_argument("Not a Base64 text");
  }
  cipher.resize(size);
  Encrypter::Bytes plain = Decrypt(cipher);
  return {plain.begin(), plain.end()};
}

}  // namespace core
