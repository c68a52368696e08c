// The hand that shows where to tap, and the rings that spread from its fingertip.
#pragma once
#include "engine/widgets/images.h"
#include "engine/widgets/interface_tween.h"

namespace tutorial {

class WidgetTutorialWave : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Object>> FIELD(rings);  // each is moved by its own tweens

  void PlayOnce();  // from the start, and shows the rings
  void Play();      // over and over
  void Stop();      // after the pass that is under way
  void ShowRings(bool shown);
};

// The fingertip is at the position of the object. The hand taps over and over until Pause(); then its owner calls
// SetPressed().
class TutorialHand : public engine::Component {
 public:
  PART(engine::Sprite, sprite);
  PART(WidgetTutorialWave, wave);

  void Resume();
  void Pause();
  void SetPressed(bool pressed);

  void Created() override { Resume(); }
  void Update() override;

 private:
  bool mTaps = false;
  float mSeconds = 0;  // since the last tap began
};

}  // namespace tutorial
