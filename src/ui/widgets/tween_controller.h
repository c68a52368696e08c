// Plays what a template lists: tween groups one after another, with messages and sounds.
#pragma once
#include "engine/audio/audio.h"
#include "engine/widgets/buttons.h"
#include "engine/widgets/play_tween.h"

namespace ui {

class TweenController : public engine::Component {
 public:
  struct Action {
    engine::OptionalRef<engine::Object> Target;  // whose tweens are played
    int TweenGroup = 0;
    std::string Message;  // a method of a component beside this one, called with the target
    std::string Sound;    // a clip
    float Delay = 0;      // before the next step, in seconds; without one it starts in the same frame
  };

  engine::PartRef<engine::Button> FIELD(triggerButton);  // a click on it starts the sequence
  PART(engine::PlayTween, tween);
  engine::PartRef<engine::AudioSource> FIELD(audioSource);
  bool FIELD(autoStart, false);  // without a button, it starts at the end of the first frame
  float FIELD(delayBeforePlay, 0);
  std::vector<Action> FIELD(sequences);
  engine::Event<> onComplete;  // the tweens of the last step have ended; never when that has no target

  void Play() { Run(Sequence()); }
  void Started() override;

 private:
  engine::Routine<> StartLater();
  engine::Routine<> Sequence();
};
RECORD(TweenController::Action, (Target, TweenGroup, Message, Sound, Delay))

// Puts all shown interface tweens on and below its object back to their start.
class ResetTween : public engine::Component {
 public:
  bool FIELD(reset, false);  // when set, the next frame calls DoReset() and clears it

  void DoReset();
  void Update() override;
};

}  // namespace ui
