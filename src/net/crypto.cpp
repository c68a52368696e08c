#include "net/crypto.h"

#include <nettle/sha1.h>

#include <random>
#include <utility>

#include "core/encrypter.h"
#include "engine/base/bytes.h"

namespace net {

// a * b modulo P, for a < P. Doubles and adds, since the product itself doesn't fit 64 bits.
static uint64_t MulModP(uint64_t a, uint64_t b) {
  const auto add = [](uint64_t x, uint64_t y) { return x >= DH::P - y ? x - (DH::P - y) : x + y; };
  uint64_t product = 0;
  for (; b != 0; b >>= 1) {
    if (b & 1) product = add(product, a);
    a = add(a, a);
  }
  return product;
}

uint64_t DH::PowModP(uint64_t a, uint64_t b) {
  a %= P;
  uint64_t power = 1;
  for (; b != 0; b >>= 1) {
    if (b & 1) power = MulModP(power, a);
    a = MulModP(a, a);
  }
  return power;
}

// random_device is the system's secure source on every platform we build for.
KeyAgreement::KeyAgreement() {
  std::random_device source;
  mSecret = uint64_t(source()) << 32 | source();
}

std::string KeyAgreement::Key(uint64_t theirPublic) const {
  std::string key;
  engine::PutNumber(key, DH::PowModP(theirPublic, mSecret));
  return key;
}

RC4::RC4(std::string_view key) { arcfour_set_key(&mCipher, key.size(), reinterpret_cast<const uint8_t*>(key.data())); }

void RC4::Encode(std::string& payload) {
  if (const size_t made = mStream.size(); made < payload.size()) {
    mStream.resize(payload.size());  // the new zeros become the stream
    auto* const rest = reinterpret_cast<uint8_t*>(mStream.data()) + made;
    arcfour_crypt(&mCipher, mStream.size() - made, rest, rest);
  }
  for (size_t i = 0; i < payload.size(); ++i) payload[i] = char(payload[i] ^ mStream[i]);
}

std::string ClientKeyDigest(std::string_view clientKey) { return core::Md5(clientKey).substr(0, 8); }

std::string PayloadKeyDigest(std::string_view key) {
  std::string digest(SHA1_DIGEST_SIZE, '\0');
  sha1_ctx context;
  sha1_init(&context);
  sha1_update(&context, key.size(), reinterpret_cast<const uint8_t*>(key.data()));
  sha1_digest(&context, digest.size(), reinterpret_cast<uint8_t*>(digest.data()));
  return digest;
}

}  // namespace net
