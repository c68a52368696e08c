#pragma once

namespace net {

struct Version {
  static constexpr const char* Number = "0.9.10";  // servers decide by it whom they let in
};

}  // namespace net
