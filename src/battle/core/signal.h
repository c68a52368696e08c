// An event with any number of handlers, which Raise() calls. Messages to actions are another matter (action_event.h).
//
//   unit.OnHitEvent.Add(this, [this](IDamageSource&, int points) { mLeft -= points; });   a part of the simulation
//   unit.OnHitEvent.Listen(this, &HealthBar::OnHit);                                       a view or a screen
//   unit.OnHitEvent.Remove(this);
//
// Handlers run in the order of addition over a snapshot, so they may add and remove handlers and raise the signal
// again. Raising takes no memory.
#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/event.h"

namespace battle {

template <class... A>
class Signal {
 public:
  // An error in this handler is an error of the step. `owner` only names the handler for Remove().
  void Add(const void* owner, std::function<void(A...)> handler) {
    auto next = Copy();
    next->push_back({owner, std::move(handler)});
    mHandlers = std::move(next);
  }
  // For screens and other observers: an error is logged and never reaches the step, and an owner that is gone is
  // skipped.
  template <class Owner, class Handler>
  void Listen(Owner* owner, Handler handler) {
    Add(owner, [callback = engine::Callback<A...>(owner, std::move(handler))](A... a) {
      engine::Guard("battle listener", [&] { callback(a...); });
    });
  }
  // Removes all handlers of this owner.
  void Remove(const void* owner) {
    if (!mHandlers) return;
    auto next = Copy();
    std::erase_if(*next, [&](const Entry& entry) { return entry.owner == owner; });
    mHandlers = next->empty() ? nullptr : std::move(next);
  }
  void Clear() { mHandlers.reset(); }
  bool Empty() const { return !mHandlers; }

  void Raise(A... a) const {
    if (!mHandlers) return;
    const auto running = mHandlers;
    for (const Entry& entry : *running) entry.handler(a...);
  }

 private:
  struct Entry {
    const void* owner;
    std::function<void(A...)> handler;
  };
  using List = std::vector<Entry>;

  std::shared_ptr<List> Copy() const {
    return mHandlers ? std::make_shared<List>(*mHandlers) : std::make_shared<List>();
  }

  std::shared_ptr<const List> mHandlers;
};

}  // namespace battle
