/*
 * Moves a figure through named states, each playing one clip. Play enters a state: it starts the
 * clip, notes its length and then updates the numbers and sends the event. Update runs that length
 * down and, once the pass is over, follows the first transition that holds, which leads back into
 * Play.
 */
#include "engine/draw/clip_states.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/random.h"

namespace engine {

COMPONENT(ClipStates, Component, (states), (Play))

void SMPlayAnimation::OnStateEnter(AnimationNumbers& numbers) const {
  int& count = numbers["PlayCount"];
  // A missing number starts at 0, so the first entry draws one. If 3 is drawn, successive entries
  // give 3, 2, 1 and 0, and the next draws anew.
  count = count != 0 ? count - 1 : Random::IntBetween(PlayCountMin, PlayCountMax);
}

void SMRandomTransition::OnStateEnter(AnimationNumbers& numbers) const {
  numbers["Random"] = Random::IntBetween(Min, Max);
}

void SMSendEvent::OnStateEnter(Object* eventTarget) const {
  if (eventTarget && !eventTarget->Send(eventName)) Log::Error("{} has no method {}", eventTarget->Path(), eventName);
}

const ClipState* ClipStates::Find(std::string_view name) const {
  const auto found = std::ranges::find(states, name, &ClipState::name);
  return found == states.end() ? nullptr : &*found;
}

void ClipStates::Play(std::string name) {
  const ClipState* state = Find(name);
  const std::string& clip = state && !state->clip.empty() ? state->clip : name;
  Model* model = GetObject().Get<Model>();
  // Thrown before anything is changed, so the former state stays in force.
  if (!model || !model->CrossFade(clip))
    throw std::runtime_error(fmt::format("{} has no figure with a clip {}", GetObject().Path(), clip));
  // Must be read before `name` is moved away, since `clip` may refer to it.
  mPassLeft = model->Length(clip);
  mState = std::move(name);
  if (!state) return;
  if (state->count) state->count->OnStateEnter(mNumbers);
  if (state->draw) state->draw->OnStateEnter(mNumbers);
  if (state->send) state->send->OnStateEnter(eventTarget.Get());  // last, since it may play another state
}

void ClipStates::Started() {
  if (mState.empty() && !states.empty()) Play(states.front().name);
}

void ClipStates::Update() {
  const ClipState* state = Find(mState);
  if (!state) return;
  // Counts in seconds of the clip: 2 seconds at speed 2 pass in 1. The absolute value lets clips
  // played backwards end too.
  mPassLeft -= Time::delta * std::abs(GetObject().Get<Model>()->speed);
  if (mPassLeft > 1e-4f) return;
  for (const ClipTransition& transition : state->next)
    if (transition.when.empty() || mNumbers[transition.when] == transition.is) return Play(transition.to);
}

}  // namespace engine
