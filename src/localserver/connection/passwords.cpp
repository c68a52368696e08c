#include "localserver/connection/passwords.h"

#include <nettle/memops.h>
#include <nettle/pbkdf2.h>

#include <random>

namespace localserver {

PasswordKey PasswordKey::Of(const std::string& password, std::string salt) {
  constexpr size_t SaltBytes = 16, KeyBytes = 32;
  constexpr unsigned Rounds = 100'000;
  if (password.empty()) return {};
  for (std::random_device source; salt.size() < SaltBytes;) salt += char(source());
  std::string key(KeyBytes, '\0');
  const auto bytes = [](const std::string& text) { return reinterpret_cast<const uint8_t*>(text.data()); };
  pbkdf2_hmac_sha256(password.size(), bytes(password), Rounds, salt.size(), bytes(salt), key.size(),
                     reinterpret_cast<uint8_t*>(key.data()));
  return {salt, key};
}

bool PasswordKey::Is(const std::string& storedKey) const {
  return storedKey.size() == key.size() && memeql_sec(storedKey.data(), key.data(), key.size());
}

}  // namespace localserver
