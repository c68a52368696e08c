/*
 * Encrypts and decrypts bytes with Nettle's DES in CBC mode, and does the same for text under a
 * key and IV derived from an MD5 digest. Text is padded, encrypted and then put into Base64; the
 * way back undoes these steps in reverse order. Each call builds its own cipher context, so calls
 * on one object share only the key and IV, which stay as the constructor set them.
 */
#include "core/encrypter.h"

#include <nettle/cbc.h>
#include <nettle/des.h>
#include <nettle/md5.h>

#include <algorithm>
#include <stdexcept>

#include "core/base64.h"

namespace core {
namespace {

struct Cipher CBC_CTX(des_ctx, DES_BLOCK_SIZE);

Cipher MakeCipher(const Encrypter::Block& key, const Encrypter::Block& iv) {
  Cipher cipher;
  des_set_key(&cipher.ctx, key.data());
  // CBC overwrites this IV with the last cipher block as it runs, so a context serves one message
  // only.
  CBC_SET_IV(&cipher, iv.data());
  return cipher;
}

std::span<const std::uint8_t> AsBytes(std::string_view text) {
  return {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()};
}

}  // namespace

std::string Md5(std::string_view bytes) {
  std::string digest(MD5_DIGEST_SIZE, '\0');
  md5_ctx context;
  md5_init(&context);
  md5_update(&context, bytes.size(), AsBytes(bytes).data());
  md5_digest(&context, digest.size(), reinterpret_cast<std::uint8_t*>(digest.data()));
  return digest;
}

Encrypter::Bytes Encrypter::Encrypt(std::span<const std::uint8_t> plain, const Block& key, const Block& iv) {
  Bytes data(plain.begin(), plain.end());
  // Never 0: 5 bytes get three bytes of value 3, and 8 bytes get a whole block of eight 8s, so
  // Decrypt finds padding in every message.
  std::size_t padding = DES_BLOCK_SIZE - data.size() % DES_BLOCK_SIZE;
  data.resize(data.size() + padding, static_cast<std::uint8_t>(padding));
  Cipher cipher = MakeCipher(key, iv);
  CBC_ENCRYPT(&cipher, des_encrypt, data.size(), data.data(), data.data());
  return data;
}

Encrypter::Bytes Encrypter::Decrypt(std::span<const std::uint8_t> cipherText, const Block& key, const Block& iv) {
  // Encrypt gives at least one block, so empty input cannot come from it. The check also makes
  // data.back() below valid.
  if (cipherText.empty() || cipherText.size() % DES_BLOCK_SIZE != 0) {
    throw std::invalid_argument("Cipher text is not made of whole blocks");
  }
  Bytes data(cipherText.size());
  Cipher cipher = MakeCipher(key, iv);
  CBC_DECRYPT(&cipher, des_decrypt, data.size(), data.data(), cipherText.data());
  std::uint8_t padding = data.back();
  // The range is tested first, as it keeps data.end() - padding within the last block.
  if (padding < 1 || padding > DES_BLOCK_SIZE ||
      !std::all_of(data.end() - padding, data.end(), [&](std::uint8_t byte) { return byte == padding; })) {
    throw std::invalid_argument("Cipher text has wrong padding");
  }
  data.resize(data.size() - padding);
  return data;
}

DeviceEncrypter::DeviceEncrypter(std::string_view deviceId) {
  const std::string digest = Md5(deviceId);
  // The 16 digest bytes are split in half: 0 to 7 become the key, 8 to 15 the IV. Any change here
  // makes texts encrypted earlier unreadable.
  std::copy_n(digest.begin(), mKey.size(), mKey.begin());
  std::copy_n(digest.begin() + mKey.size(), mIv.size(), mIv.begin());
}

std::string DeviceEncrypter::EncryptText(std::string_view plain) const {
  Encrypter::Bytes cipher = Encrypt(AsBytes(plain));
  return EncodeBase64({reinterpret_cast<const char*>(cipher.data()), cipher.size()});
}

std::string DeviceEncrypter::DecryptText(std::string_view base64) const {
  Encrypter::Bytes plain = Decrypt(AsBytes(DecodeBase64(base64)));
  return {plain.begin(), plain.end()};
}

}  // namespace core
