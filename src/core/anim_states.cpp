/*
 * Updates an animation's named numbers, or sends an event, as a state begins.
 */
#include "core/anim_states.h"

#include "engine/base/log.h"
#include "engine/base/random.h"

namespace core {

void SMPlayAnimation::OnStateEnter(AnimationNumbers& numbers) const {
  int& count = numbers["PlayCount"];
  // A missing number reads as 0 and is drawn. A drawn 3 becomes 2, 1, 0 at the next entries, then
  // a new draw follows.
  count = count != 0 ? count - 1 : engine::Random::IntBetween(PlayCountMin, PlayCountMax);
}

void SMRandomTransition::OnStateEnter(AnimationNumbers& numbers) const {
  numbers["Random"] = engine::Random::IntBetween(Min, Max);
}

void SMSendEvent::OnStateEnter(AnimationNumbers&) const {
  if (eventTarget && !eventTarget->Send(eventName)) {
    engine::Log::Error("{} has no method {}", eventTarget->Path(), eventName);
  }
}

}  // namespace core
