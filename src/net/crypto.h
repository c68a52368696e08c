// Key agreement and payload cipher of a connection, the same on both sides. Existing servers speak exactly this: it
// hides payloads from a casual look and proves nothing about who is there.
#pragma once
#include <nettle/arcfour.h>

#include <cstdint>
#include <string>
#include <string_view>

namespace net {

struct DH {
  static constexpr uint64_t P = 18446744073709551557u;  // 2^64 - 59
  static constexpr uint64_t G = 5;
  static uint64_t PowModP(uint64_t a, uint64_t b);
};

// One side of a handshake: it sends Public(), and both sides get the same key from the other's value.
class KeyAgreement {
 public:
  KeyAgreement();  // draws its secret
  uint64_t Public() const { return DH::PowModP(DH::G, mSecret); }
  std::string Key(uint64_t theirPublic) const;  // 8 bytes

 private:
  uint64_t mSecret;
};

// The key stream starts anew for every payload, so it is made once, as far as the longest one so far needed it.
class RC4 {
 public:
  explicit RC4(std::string_view key);
  void Encode(std::string& payload);  // enciphers and deciphers

 private:
  arcfour_ctx mCipher;
  std::string mStream;
};

// The client key, as a handshake names it: the first 8 bytes of its MD5 digest.
std::string ClientKeyDigest(std::string_view clientKey);
// The payload key, as a resume proves it: its SHA-1 digest.
std::string PayloadKeyDigest(std::string_view key);

}  // namespace net
