// An animation state machine for the figure on its object. Each state plays a clip; when one pass of it is over, the
// first transition whose condition holds leads on. Without one the state stays. In a template:
//
//   { "type": "ClipStates", "states": [
//       { "name": "Work", "clip": "Chop", "count": { "PlayCountMin": 2, "PlayCountMax": 5 },
//         "next": [{ "to": "Done", "when": "PlayCount", "is": 0 }, { "to": "Work" }] },
//       { "name": "Done", "clip": "Idle", "send": { "eventName": "GotoCastleFromWood" } } ] }
#pragma once
#include <map>
#include <optional>
#include <string>

#include "engine/draw/model.h"
#include "engine/scene/type.h"

namespace engine {

// The numbers that states count down or choose at random, by name. The conditions of transitions compare them.
using AnimationNumbers = std::map<std::string, int, std::less<>>;

// Counts "PlayCount" down to 0, then draws a new one: how often the state plays before another has its turn.
struct SMPlayAnimation {
  int PlayCountMin = 2, PlayCountMax = 5;  // both included
  void OnStateEnter(AnimationNumbers& numbers) const;
};
RECORD(SMPlayAnimation, (PlayCountMin, PlayCountMax))

// Sets "Random" to a random number, by which the transitions choose.
struct SMRandomTransition {
  int Min = 1, Max = 2;  // both included
  void OnStateEnter(AnimationNumbers& numbers) const;
};
RECORD(SMRandomTransition, (Min, Max))

// Calls a method by name on the components of the target, if there is one.
struct SMSendEvent {
  std::string eventName;
  void OnStateEnter(Object* eventTarget) const;
};
RECORD(SMSendEvent, (eventName))

struct ClipTransition {
  std::string to;
  std::string when;  // the name of a number; empty always holds
  int is = 0;
};
RECORD(ClipTransition, (to, when, is))

struct ClipState {
  std::string name;
  std::string clip;  // empty: the clip of the state's own name
  std::optional<SMPlayAnimation> count;
  std::optional<SMRandomTransition> draw;
  std::optional<SMSendEvent> send;
  std::vector<ClipTransition> next;
};
RECORD(ClipState, (name, clip, count, draw, send, next))

class ClipStates : public Component {
 public:
  std::vector<ClipState> states;  // the first is entered at the start, unless another was played before
  Ref<Object> eventTarget;        // who hears what states send; whoever places the figure sets it

  // Enters a state at once. A name that no state has is a state that only plays the clip of that name.
  void Play(std::string name);
  const std::string& State() const { return mState; }

  void Started() override;
  void Update() override;

 private:
  const ClipState* Find(std::string_view name) const;

  std::string mState;
  AnimationNumbers mNumbers;
  float mPassLeft = 0;  // seconds of the clip
};

}  // namespace engine
