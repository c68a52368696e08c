#include "tutorial/overlay/hand.h"

#include "engine/base/clock.h"

namespace tutorial {

COMPONENT(tutorial::WidgetTutorialWave, engine::Component)
COMPONENT(tutorial::TutorialHand, engine::Component)

using engine::InterfaceTween;

constexpr float TapSeconds = 0.9f, PressedShare = 0.35f;

void WidgetTutorialWave::PlayOnce() {
  Play();
  Stop();
}

void WidgetTutorialWave::Play() {
  ShowRings(true);
  for (InterfaceTween* tween : GetObject().AllBelow<InterfaceTween>(true)) {
    tween->loop = InterfaceTween::Loop::Again;
    tween->Play();
  }
}

void WidgetTutorialWave::Stop() {
  for (InterfaceTween* tween : GetObject().AllBelow<InterfaceTween>(true)) tween->loop = InterfaceTween::Loop::Once;
}

void WidgetTutorialWave::ShowRings(bool shown) {
  for (const auto& ring : rings) ring->SetActive(shown);
}

void TutorialHand::Resume() {
  mTaps = true;
  mSeconds = 0;
  wave->Play();
}

void TutorialHand::Pause() {
  mTaps = false;
  wave->Stop();
  wave->ShowRings(false);
}

void TutorialHand::SetPressed(bool pressed) { sprite->name = pressed ? "ui_TutorialHand02" : "ui_TutorialHand01"; }

void TutorialHand::Update() {
  if (!mTaps) return;
  mSeconds = std::fmod(mSeconds + engine::Time::realDelta, TapSeconds);
  SetPressed(mSeconds < TapSeconds * PressedShare);
}

}  // namespace tutorial
