// Tweens that sit in templates, on the object that they move. They belong to numbered groups (100 shows a view, 200
// hides it) that a PlayTween plays. They go on while hidden, and in real time, since views lock input meanwhile.
#pragma once
#include "engine/scene/ease.h"
#include "engine/widgets/images.h"
#include "engine/widgets/widget.h"

namespace engine {

class InterfaceTween : public Component {
 public:
  enum class Loop { Once, Again, BackAndForth };
  BOOST_DESCRIBE_NESTED_ENUM(Loop, Once, Again, BackAndForth)

  int group = 0;
  float time = 0.2f, delay = 0;
  Easing ease = Ease::OutQuad;
  Loop loop = Loop::Once;  // set to Once while it runs, the pass that is under way is the last
  bool autoStart = false;  // plays by itself when it starts: what glows, turns or breathes
  Handlers<> finished;     // in the frame in which it reached its end, forward or back

  // Plays from the start, or backwards from the end. The first value is shown at once.
  void Play(bool forward = true);
  void Resume(bool forward);  // from where it stands, without delay
  void Stop() { mPlaying = false; }
  // Shows the value at the start (or, backwards, at the end), and stops.
  void Reset(bool forward = true);
  bool Playing() const { return mPlaying; }
  // Shows the value at a share of its time.
  void Sample(float share);
  float Share() const { return mShare; }

  static void Advance(float seconds);  // all that play: once a frame

  void Started() override {
    if (autoStart) Play();
  }

 protected:
  virtual void Apply(float share) = 0;  // 0: from, 1: to; eases may lead beyond
  Widget& OwnWidget();                  // the object gets a plain one when it has none

 private:
  friend class PlayTween;
  void Step(float seconds);

  float mShare = 0, mWaited = 0;
  bool mPlaying = false, mForward = true, mListed = false;
  uint32_t mPlay = 0;  // counts its plays
};

// The tweens below differ only in what they write.
class TweenAlpha : public InterfaceTween {
 public:
  float from = 0, to = 1;

 protected:
  void Apply(float share) override { OwnWidget().alpha = std::clamp(Lerp(from, to, share), 0.0f, 1.0f); }
};

class TweenColour : public InterfaceTween {
 public:
  Colour from, to;

 protected:
  void Apply(float share) override { OwnWidget().colour = Lerp(from, to, share); }
};

class TweenScale : public InterfaceTween {
 public:
  Vec2 from{0.9f, 0.9f}, to{1, 1};

 protected:
  void Apply(float share) override { GetObject().SetScale(Vec3(Lerp(from, to, share), 1)); }
};

// Places relative to the parent; with `relative`, relative to wherever a layout puts the object.
class TweenPosition : public InterfaceTween {
 public:
  Vec2 from{0, 0}, to{0, 0};
  bool relative = false;

 protected:
  void Apply(float share) override;
};

// Degrees, counter-clockwise.
class TweenRotation : public InterfaceTween {
 public:
  float from = 0, to = 360;

 protected:
  void Apply(float share) override { GetObject().SetRotation(FromEuler({0, 0, Lerp(from, to, share)})); }
};

class TweenWidth : public InterfaceTween {
 public:
  float from = 0, to = 100;

 protected:
  void Apply(float share) override { GetObject().SetSize({Lerp(from, to, share), GetObject().Size().y}); }
};

class TweenHeight : public InterfaceTween {
 public:
  float from = 0, to = 100;

 protected:
  void Apply(float share) override { GetObject().SetSize({GetObject().Size().x, Lerp(from, to, share)}); }
};

}  // namespace engine
