#include "engine/base/bytes.h"

#include <fmt/format.h>

#include <stdexcept>

namespace engine {

void ByteReader::Fail(std::string_view reason) const { throw std::runtime_error(fmt::format("{}: {}", mName, reason)); }

}  // namespace engine
