#include "features/events/lovehero/vadida.h"

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/base/strings.h"
#include "engine/widgets/interface.h"

namespace features {

using engine::Seconds, engine::Vec2, engine::Vec3;
using namespace data::ERId;

COMPONENT(features::VadidaEventDialog, engine::Component)
COMPONENT(features::VadidaEventHand, engine::Component)
COMPONENT(features::VadidaEventAnimation, engine::Touchable)

static constexpr const char *RestClip = "SP_Idle1", *RubClip = "SP_Touch", *KissClip = "SP_Kiss_Copy";

void VadidaEventDialog::ShowText(const std::string& words) {
  if (!mSpeech.Running()) mSpeech = Run(Speak(words));
}

engine::Routine<> VadidaEventDialog::Speak(std::string words) {
  labelText->text.clear();
  playTweener->Show(true);
  playTweener->Play(100);
  co_await Seconds(0.5f);
  for (size_t end = 0; end < words.size();) {
    end = engine::NextCharacter(words, end);
    labelText->text = words.substr(0, end);
    co_await Seconds(0.02f);
  }
  co_await Seconds(3);
  playTweener->Play(200);
  co_await Seconds(0.5f);
  playTweener->Show(false);
}

void VadidaEventDialog::Hidden() {
  mSpeech.Stop();
  if (playTweener) playTweener->Show(false);
}

void VadidaEventHand::Play() {
  Stop();
  mShow = Run(Demonstrate());
}

void VadidaEventHand::Stop() {
  mShow.Stop();
  mSwipe.Kill();
  if (spriteHand) spriteHand->Show(false);
}

engine::Routine<> VadidaEventHand::Demonstrate() {
  constexpr int Appear = 100, Dip = 200, Passes = 6;
  constexpr float Pause = 0.5f, Pass = 0.3f;
  engine::Object& hand = spriteHand->GetObject();
  hand.SetActive(true);
  hand.SetPosition(Vec3(swipeFrom, 0));
  spriteHand->name = "ui_TutorialHand01";
  engine::PlayTweens(hand, Appear);
  co_await Seconds(Pause);
  spriteHand->name = "ui_TutorialHand02";
  engine::PlayTweens(hand, Dip);
  co_await Seconds(Pause);
  mSwipe = engine::MoveTo(hand, Vec3(swipeTo, 0), Pass);
  mSwipe.Eased(engine::Ease::InOutCubic).Loop(Passes, engine::Loop::BackAndForth);
  co_await Seconds(Pass * Passes);
  spriteHand->name = "ui_TutorialHand01";
  engine::PlayTweens(hand, Dip);
  co_await Seconds(Pause);
  engine::PlayTweens(hand, Appear, true, false);
}

void VadidaEventAnimation::Created() { figure->marked.Add(this, &VadidaEventAnimation::OnMark); }

void VadidaEventAnimation::Shown() {
  mFinger.reset();
  ShowFlour(mCanTouching ? 1 : 0);  // she may have been left in the middle of a kiss
  Rest(6);
  ShowHand();
  loveChanged.Raise(0);
}

void VadidaEventAnimation::Hidden() {
  if (effects) effects->DestroyChildren();
  if (hand) hand->Stop();
}

void VadidaEventAnimation::UpdateInfo(bool canTouch, bool summoned, bool canReceivedReward) {
  mCanTouching = canTouch;
  mHasSummoned = summoned;
  mCanReceivedReward = canReceivedReward;
  ShowFlour(canTouch ? 1 : 0);
  ShowHand();
}

void VadidaEventAnimation::ShowHand() {
  if (Running() && mCanTouching && !mCanReceivedReward) hand->Play();
}

void VadidaEventAnimation::ShowFlour(float left) {
  const auto& colours = figure->Data()->colours;
  figure->SetColour("flour", engine::Lerp(colours.at("shawl"), colours.at("flour"), left));
}

void VadidaEventAnimation::Rest(float firstVariation) {
  mPhase = Phase::Resting;
  figure->speed = 1;
  figure->CrossFade(RestClip);
  CancelCalls();
  Every(firstVariation, 8, {this, &VadidaEventAnimation::StartPlayingDifferentIdleAnimation});
}

void VadidaEventAnimation::StartPlayingDifferentIdleAnimation() {
  if (mPhase != Phase::Resting) return;
  figure->CrossFade(fmt::format("SP_Idle{}", engine::Random::Int(2, 4)));
  figure->Queue(RestClip);
}

void VadidaEventAnimation::OnPress(const engine::Press& press) {
  if (mCanReceivedReward) return words->ShowText(data::Loc::Str(LOC_HURRY_UP_GET_REWARDS));
  if (!mCanTouching) return words->ShowText(data::Loc::Str(mHasSummoned ? LOC_TXT_VADIDA_1 : LOC_TXT_VADIDA_2));
  if (mFinger || mPhase == Phase::BackToKiss || mPhase == Phase::Kissing) return;
  mFinger = press.touch;
  mRub.Start(press.screen);
  mSinceEffect = 0.6f;
  hand->Stop();
  StartPlayAnimation();
}

void VadidaEventAnimation::OnRelease(const engine::Press& press) {
  if (mFinger != press.touch) return;
  mFinger.reset();
  EndPlayAnimation(!press.cutOff);
}

void VadidaEventAnimation::FixedUpdate() {
  if (!mCanTouching) return;
  if (mFinger) FollowFinger();
  if (mPhase == Phase::BackToRest && !figure->IsPlaying()) Rest(8);
  if (mPhase == Phase::BackToKiss && !figure->IsPlaying()) {
    mPhase = Phase::Kissing;
    figure->speed = 1;
    figure->CrossFade(KissClip);
  }
  const bool won = mPhase == Phase::BackToKiss || mPhase == Phase::Kissing;
  const float love = won ? 1 : figure->Clip() == RubClip ? figure->Share() : 0;
  if (mPhase != Phase::Resting) ShowFlour(1 - love);
  loveChanged.Raise(love);
}

void VadidaEventAnimation::FollowFinger() {
  constexpr float BetweenEffects = 0.8f;
  const engine::Touch* touch = engine::Input::Find(*mFinger);
  if (!touch) return;
  const Vec2 at = engine::Interface::ToObject(GetObject(), engine::Interface::FromScreen(touch->position));
  mRub.Step(touch->position, GetObject().Get<engine::Widget>()->Box().Contains(at));
  if (!mRub.Rubs()) return EndPlayAnimation();
  mSinceEffect += engine::Time::FixedStep;
  if (mSinceEffect > BetweenEffects) {
    mSinceEffect = 0;
    PlayEffect(touchEffect, at);
  }
  if (mPhase != Phase::Rubbed) return StartPlayAnimation();
  if (!figure->IsPlaying()) EndPlayAnimation();
}

void VadidaEventAnimation::StartPlayAnimation() {
  mPhase = Phase::Rubbed;
  figure->speed = 1;
  figure->CrossFade(RubClip);
}

void VadidaEventAnimation::EndPlayAnimation(bool mayWin) {
  constexpr float Enough = 0.85f;  // of the clip
  if (mPhase != Phase::Rubbed) return;
  mPhase = mayWin && figure->Share() > Enough ? Phase::BackToKiss : Phase::BackToRest;
  if (mPhase == Phase::BackToKiss) mFinger.reset();  // further rubbing must not take the earned kiss away
  figure->speed = -1;
}

void VadidaEventAnimation::OnMark(const std::string& mark) {
  if (mark == "Blow") PlayEffect(kissEffect, {0, 0});
  if (mark != "KissAnimationEnd") return;
  Rest(8);
  kissEnded.Raise();
}

void VadidaEventAnimation::PlayEffect(const engine::Template& effect, Vec2 at) {
  engine::Object& made = effect.Make(effects.Get());
  made.SetPosition(Vec3(at, 0));
  made.Destroy(3);
}

}  // namespace features
