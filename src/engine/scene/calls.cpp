// Delayed and repeated calls, in the order in which they are due.
#include "engine/scene/engine.h"
#include "engine/scene/world.h"

namespace engine {
namespace {

struct Call {
  Callback<> callback;
  float period;  // 0: once
  Owner owner;
  bool Gone() const { return owner.Gone() || callback.Gone(); }
};
using Key = std::pair<double, uint64_t>;  // when, and the number of the call
std::map<Key, Call>& Calls() {
  static auto& calls = *new std::map<Key, Call>;
  return calls;
}
uint64_t sLastNumber = 0;

}  // namespace

void DelayedCalls::Add(Component* owner, float first, float period, Callback<> call) {
  if (owner && owner->Expired()) return;
  Calls().emplace(Key(DueAfter(Time::now, first), ++sLastNumber), Call{std::move(call), period, owner});
}

void DelayedCalls::Cancel(const Component* owner, const Callback<>* call) {
  std::erase_if(Calls(), [&](const auto& entry) {
    return entry.second.owner == owner && (!call || entry.second.callback == *call);
  });
}

void DelayedCalls::Run() {
  // What is added meanwhile is due now at the earliest and has a higher number, so it comes last.
  const uint64_t last = sLastNumber;
  while (!Calls().empty()) {
    const auto next = Calls().begin();
    if (next->first.first > Time::now || next->first.second > last) break;
    auto node = Calls().extract(next);
    if (node.mapped().Gone()) continue;
    const Callback<> callback = node.mapped().callback;
    if (const float period = node.mapped().period; period > 0) {
      // A repeated call goes back into the list before it runs, so that it can cancel itself. It runs once a frame at
      // most, and does not make up for missed times.
      const double due = node.key().first + period;
      node.key().first = due > Time::now ? due : Time::now + period;
      Calls().insert(std::move(node));
    }
    Guard("delayed call", callback);
  }
}

void DelayedCalls::Clean() {
  std::erase_if(Calls(), [](const auto& entry) { return entry.second.Gone(); });
}

void DelayedCalls::Clear() { Calls().clear(); }

void Engine::After(float seconds, Callback<> call) { DelayedCalls::Add(nullptr, seconds, 0, std::move(call)); }

}  // namespace engine
