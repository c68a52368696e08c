#pragma once
#include "localserver/world/world.h"

namespace localserver {

// Adds an account without a password, whose player stands before the first tutorial.
Account& AddAccount(World& world, const std::string& login);

}  // namespace localserver
