/*
 * Moves nodes between the ring of each queue and one shared list of spare nodes.
 */
#include "battle/actions/action_event.h"

#include "battle/battle_memory.h"

namespace battle {

struct EventQueue::Node {
  explicit Node(const ActionEvent& first) : event(first) {}
  // All nodes are destroyed together, when the battle's memory is released.
  ~Node() { mSpare = nullptr; }

  ActionEvent event;
  Node* next = nullptr;
};

void EventQueue::Push(const ActionEvent& event) {
  Node* node = mSpare;
  if (node) {
    mSpare = node->next;
    node->event = event;
  } else {
    node = Make<Node>(event);
  }
  // A lone node points to itself. Pushing C after A and B links C to A, then B to C.
  node->next = mLast ? mLast->next : node;
  if (mLast) mLast->next = node;
  mLast = node;
}

ActionEvent EventQueue::Pop() {
  Node* const first = mLast->next;
  if (first == mLast)
    mLast = nullptr;
  else
    mLast->next = first->next;
  first->next = mSpare;
  mSpare = first;
  // The node is already spare, but its event stays intact until a later Push.
  return first->event;
}

}  // namespace battle
