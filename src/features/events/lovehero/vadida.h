// The innkeeper on her page: the player rubs the flour off her shawl, and she blows him a kiss. Her template is
// Heroes/Model/vadida_event.
#pragma once
#include "engine/draw/model.h"
#include "engine/scene/templates.h"
#include "engine/widgets/buttons.h"
#include "engine/widgets/play_tween.h"
#include "features/events/lovehero/rub_measure.h"

namespace features {

// Her speech bubble, which types its text.
class VadidaEventDialog : public engine::Component {
 public:
  PART(engine::PlayTween, playTweener);
  PART(engine::Label, labelText);

  void ShowText(const std::string& words);  // ignored while another text shows
  void Hidden() override;

 private:
  engine::Routine<> Speak(std::string words);
  engine::RoutineRef mSpeech;
};

// The hand that shows how to rub.
class VadidaEventHand : public engine::Component {
 public:
  PART(engine::Sprite, spriteHand);
  engine::Vec2 FIELD(swipeFrom), FIELD(swipeTo);

  void Play();
  void Stop();

 private:
  engine::Routine<> Demonstrate();
  engine::RoutineRef mShow;
  engine::Tween mSwipe;
};

// The innkeeper's figure. The size of the component's object is the area that can be rubbed.
class VadidaEventAnimation : public engine::Touchable {
 public:
  PART(engine::Model, figure);
  PART(VadidaEventDialog, words);
  PART(VadidaEventHand, hand);
  PART(engine::Object, effects);
  engine::Template FIELD(touchEffect), FIELD(kissEffect);

  engine::Event<float> loveChanged;  // 0 to 1: how far the rubbing has come
  engine::Event<> kissEnded;

  void UpdateInfo(bool canTouch, bool summoned, bool canReceivedReward);

  void Created() override;
  void Shown() override;
  void Hidden() override;
  void FixedUpdate() override;
  void OnPress(const engine::Press& press) override;
  void OnRelease(const engine::Press& press) override;

 private:
  // After the rubbing her clip runs backwards to its start; from there she rests or kisses.
  enum class Phase { Resting, Rubbed, BackToRest, BackToKiss, Kissing };

  void Rest(float firstVariation);  // seconds until she does something else
  void StartPlayingDifferentIdleAnimation();
  void FollowFinger();
  void StartPlayAnimation();
  void EndPlayAnimation(bool mayWin = true);  // enough rubbing earns the kiss
  void OnMark(const std::string& mark);
  void PlayEffect(const engine::Template& effect, engine::Vec2 at);
  void ShowHand();
  void ShowFlour(float left);  // 0 to 1

  bool mCanTouching = false, mHasSummoned = false, mCanReceivedReward = false;
  Phase mPhase = Phase::Resting;
  std::optional<int> mFinger;  // the touch that is down on her
  RubMeasure mRub;
  float mSinceEffect = 0;  // seconds
};

}  // namespace features
