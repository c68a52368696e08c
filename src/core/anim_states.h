#pragma once

#include <map>
#include <string>

#include "engine/scene/object.h"

// What the states of an animation do each time one begins. Animations choose their next state by numbers of their own,
// which they keep by name.
namespace core {

using AnimationNumbers = std::map<std::string, int, std::less<>>;

// Counts "PlayCount" down to 0, then draws a new one: how often the state plays before another has its turn.
struct SMPlayAnimation {
  int PlayCountMin = 2, PlayCountMax = 5;  // both included
  void OnStateEnter(AnimationNumbers& numbers) const;
};

// Draws "Random", by which the animation picks where it goes on.
struct SMRandomTransition {
  int Min = 1, Max = 2;  // both included
  void OnStateEnter(AnimationNumbers& numbers) const;
};

// Calls a method by name on all components of the target, if there is one.
struct SMSendEvent {
  engine::Ref<engine::Object> eventTarget;
  std::string eventName;
  void OnStateEnter(AnimationNumbers& numbers) const;
};

}  // namespace core
