// Plays the interface tweens of one group, on and below one object, as one.
#pragma once
#include "engine/widgets/interface_tween.h"

namespace engine {

// Leaves out hidden children, and objects with a PlayTween of their own, with all below them: a popup inside a view
// uses the same group numbers.
class PlayTween : public Component {
 public:
  PartRef<Object> target;  // this object when there is none
  int group = 0;
  bool showTarget = false;  // shows a hidden target first
  // Raised once for the latest play, when the last of its tweens has ended; when there is none, in the next frame.
  // Never inside Play(), and endless ones don't count. Handlers that wait when a new play begins stay waiting.
  Handlers<> finished;

  // Plays from the beginning, also when tweens still run. Their first values are shown at once.
  void Play(bool forward = true);
  void Play(int group, bool forward = true);
  bool Playing() const { return mPlaying; }

  // The tweens that Play() would play now.
  std::vector<InterfaceTween*> Find() const;

  void Destroyed() override { mPlaying = false; }

 private:
  friend class InterfaceTween;
  struct Part {
    Ref<InterfaceTween> tween;
    uint32_t play;  // later plays of the same tween, by others, don't count
  };
  static void CheckAll();
  bool Over() const;

  std::vector<Part> mParts;
  int64_t mFrame = 0;  // of the latest Play()
  bool mPlaying = false;
};

// The same without a player: plays every tween of a group on an object, and below it if asked to.
void PlayTweens(Object& target, int group, bool below = true, bool forward = true);
// Stops the tweens of a group, and shows their first values.
void StopTweens(Object& target, int group, bool below = true);

}  // namespace engine
