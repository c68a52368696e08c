#include "ui/widgets/tween_controller.h"

namespace ui {

COMPONENT(ui::TweenController, engine::Component, (), (Play))
COMPONENT(ui::ResetTween, engine::Component, (), (DoReset))

void TweenController::Started() {
  if (triggerButton)
    triggerButton->click.Set(this, &TweenController::Play);
  else if (autoStart)
    Run(StartLater());
}

engine::Routine<> TweenController::StartLater() {
  co_await engine::EndOfFrame();
  co_await Sequence();
}

engine::Routine<> TweenController::Sequence() {
  if (delayBeforePlay > 0) co_await engine::Seconds(delayBeforePlay);
  for (const Action& action : sequences) {
    if (action.Target) {
      if (&action == &sequences.back()) tween->finished.Set(this, [this] { onComplete.Raise(); });
      tween->target = engine::PartRef<engine::Object>(action.Target.Get());
      tween->Play(action.TweenGroup);
      if (!action.Message.empty()) GetObject().Send(action.Message, *action.Target);
    }
    if (!action.Sound.empty() && audioSource) audioSource->PlayOnce(engine::Clip::Load(action.Sound));
    if (action.Delay > 0) co_await engine::Seconds(action.Delay);
  }
}

void ResetTween::DoReset() {
  for (auto* tween : GetObject().AllBelow<engine::InterfaceTween>()) tween->Reset();
}

void ResetTween::Update() {
  if (std::exchange(reset, false)) DoReset();
}

}  // namespace ui
