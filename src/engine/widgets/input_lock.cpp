#include "engine/widgets/input_lock.h"

namespace engine {

static std::vector<Ref<const Referable>>& Holds() {
  static std::vector<Ref<const Referable>> holds;
  return holds;
}

void InputLock::Hold(const Referable& owner) { Holds().push_back(&owner); }

void InputLock::Release(const Referable& owner) {
  const auto hold = std::ranges::find(Holds(), Ref<const Referable>(&owner));
  if (hold != Holds().end()) Holds().erase(hold);
}

bool InputLock::Locked() {
  std::erase_if(Holds(), [](const auto& hold) { return !hold; });
  return sCount > 0 || !Holds().empty();
}

void InputLock::Clear() {
  Holds().clear();
  sCount = 0;
}

}  // namespace engine
