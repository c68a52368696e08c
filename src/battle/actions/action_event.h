// A message to a chain of actions (action.h). A kind of event is any small plain struct; action_events.h has the common
// ones, and every folder may declare more:
//
//   struct UEAttackTargetLost { BattleObject* lostTarget; };
//
//   SendActionEventUpwards(UEAttackTargetLost{target});    to the ancestors; the sender is its source
//   group.SendActionEvent({GEMadeDamage{&mGroup}, this});  down a chain, with a source
//   unit.SendActionEvent(GEStartShoot{});                  down a chain, without one
//
//   if (const auto* lost = event.As<UEAttackTargetLost>()) ...
//   if (event.Is<GEActionComplete>() && event.IsFrom<SBUnitGroupMarchPath>()) event.SetUsed();
//   if (const auto* charge = event.SourceAs<UnitGroupChargeAttackAction>()) ...
#pragma once
#include <cstddef>
#include <new>
#include <type_traits>

namespace battle {

class Action;

class ActionEvent {
  static constexpr std::size_t MaxPayloadSize = 32;  // two map vectors

 public:
  template <class Kind>
    requires std::is_class_v<Kind> && std::is_aggregate_v<Kind>
  ActionEvent(const Kind& payload, Action* source = nullptr) : sourceAction(source), mKind(&Tag<Kind>) {
    static_assert(sizeof(Kind) <= MaxPayloadSize && alignof(Kind) <= alignof(void*));
    static_assert(std::is_trivially_copyable_v<Kind>, "an event holds numbers and pointers only");
    new (mPayload) Kind(payload);
  }

  template <class Kind>
  bool Is() const {
    return mKind == &Tag<Kind>;
  }
  // Returns the event's data, or null if the event is of another kind. The pointer is valid until the handler returns.
  template <class Kind>
  const Kind* As() const {
    return Is<Kind>() ? std::launder(reinterpret_cast<const Kind*>(mPayload)) : nullptr;
  }
  // Returns the source, or null unless it is of that class or of one derived from it.
  template <class ActionClass>
  const ActionClass* SourceAs() const {
    return dynamic_cast<const ActionClass*>(sourceAction);
  }
  template <class ActionClass>
  bool IsFrom() const {
    return SourceAs<ActionClass>() != nullptr;
  }

  // A used event reaches no further action.
  void SetUsed() { mIsExpire = true; }
  bool IsExpire() const { return mIsExpire; }

  Action* sourceAction;  // may be null, and may have been exited since

 private:
  // The address of Tag<Kind> identifies the kind. It is not const, so that no linker merges two of them.
  template <class Kind>
  static inline char Tag = 0;

  const char* mKind;
  alignas(void*) std::byte mPayload[MaxPayloadSize];
  bool mIsExpire = false;
};

// A first-in, first-out queue of events. All queues share their nodes and use them again, so sending allocates nothing
// once a battle is under way. The nodes are battle memory.
class EventQueue {
 public:
  EventQueue() = default;
  EventQueue(const EventQueue&) = delete;
  EventQueue& operator=(const EventQueue&) = delete;

  bool IsEmpty() const { return mLast == nullptr; }
  void Push(const ActionEvent& event);
  ActionEvent Pop();  // the queue must not be empty
  void Clear() {
    while (!IsEmpty()) Pop();
  }

 private:
  struct Node;
  static inline Node* mSpare = nullptr;

  Node* mLast = nullptr;  // the nodes form a ring: the last one points to the first
};

}  // namespace battle
