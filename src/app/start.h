// What must stand before the first scene is built. For main.cpp.
#pragma once
#include <string>

namespace app {

// `language` as on the command line; empty: as last time. `gateway` is an address.
void Start(const std::string& language, const std::string& gateway);

}  // namespace app
