// Of a password the world holds only a salted key. Making one takes some 20 ms, so that guessing from a stolen file is
// slow; these functions may run on any thread.
#pragma once
#include <string>

namespace localserver {

struct PasswordKey {
  std::string salt, key;  // both are empty without a password

  // With an empty salt it draws a new one.
  static PasswordKey Of(const std::string& password, std::string salt);
  bool Is(const std::string& storedKey) const;  // in constant time
};

}  // namespace localserver
