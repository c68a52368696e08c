// Prepares what the first scene needs. Called by main.cpp.
#pragma once
#include <string>

namespace app {

// `language` as on the command line; empty: the one used last. `gateway`: Landing::gatewayAddress.
void Start(const std::string& language, const std::string& gateway);

}  // namespace app
