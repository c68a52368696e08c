#include "features/rewards/view_fight_power.h"

#include "data/tables/Sfx.h"
#include "engine/widgets/interface.h"
#include "ui/ports/guide_port.h"
#include "ui/sound/sfx_manager.h"
#include "ui/view_manager.h"

namespace features {

VIEW(features::ViewFightPower, ui::View, "View/Rewards/ViewFightPower")

void ViewFightPower::Show(int oldPower, int newPower, engine::Callback<> closed) {
  if (oldPower >= newPower) return;
  const auto views = ui::ViewManager::GetViews<ViewFightPower>();
  const auto open = std::ranges::find_if_not(views, &ViewFightPower::IsClosing);
  ViewFightPower& view = open != views.end() ? **open : ui::ViewManager::Show<ViewFightPower>();
  view.SetInfo(oldPower, newPower);
  view.afterClose.Add(std::move(closed));
}

void ViewFightPower::ShowBelow(int oldPower, int newPower) {
  Show(oldPower, newPower);
  // The plate is 70 units high. A phone keeps the lower edge of its screen for gestures.
  const float foot = std::max(-320.0f, engine::Interface::Root()->SafeArea().bottom);
  for (auto* popup : ui::ViewManager::GetViews<ViewFightPower>()) popup->GetObject().SetPosition({0, foot + 37, 0});
}

// Without heroes the total is 1.
void ViewFightPower::SetInfo(int oldPower, int newPower) {
  if (mGuideSpeaks) oldPower = mOldPower;  // all that rises meanwhile is shown as one
  mOldPower = oldPower;
  labelAddPowerValue->text = fmt::format("+{}", oldPower == 1 ? newPower : newPower - oldPower);
  const bool isOpen = mWait && !mGuideSpeaks;
  mWait.Stop();
  if (isOpen)
    Play(oldPower, newPower);
  else
    mWait = Run(WaitForPlay(oldPower, newPower));
}

// The guide stands where the number would be, and her lesson is what has raised it.
engine::Routine<> ViewFightPower::WaitForPlay(int oldPower, int newPower) {
  mGuideSpeaks = true;
  // What opens during the lesson lies below it, and what the player opens later above.
  Get<engine::Panel>()->depth = ui::GuidePort::instance->IsTutorialShowing() ? 9 : 0;
  co_await engine::Until([] { return !ui::GuidePort::instance->IsTutorialShowing(); });
  mGuideSpeaks = false;
  if (mPanelTween) mPanelTween->Play(showAnim);
  co_await engine::Seconds(0.5f);
  Play(oldPower, newPower);
}

void ViewFightPower::Play(int oldPower, int newPower) {
  ui::SFXManager::Instance().Play(data::ERId::SFX_POWER_UP);
  if (mTotalPowerTween.Playing()) return mTotalPowerTween.Retarget(newPower, 0.5f);
  labelPowerValue->text = std::to_string(oldPower);
  mTotalPowerTween =
      CountTo(this, oldPower, newPower, 0.5f, [this](int power) { labelPowerValue->text = std::to_string(power); })
          .Delay(0.1f)
          .Eased(engine::Ease::Linear)
          .OnDone({this, &ViewFightPower::WaitClose});
}

engine::Routine<> ViewFightPower::WaitClose() {
  co_await engine::Seconds(1);
  Close();
}

void ViewFightPower::OnStart() {
  const engine::Vec2 button = engine::Interface::FromScreen(engine::Input::Pointer());
  engine::Input::pressed.Add(this, [this, button](const engine::Touch& touch) {
    constexpr float Reach = 60;  // interface units from where the button was tapped
    if (!mGuideSpeaks && glm::distance(engine::Interface::FromScreen(touch.position), button) > Reach) Close();
  });
  mPanelTween = std::exchange(playTween, {});
  if (mGuideSpeaks)
    Get<engine::Widget>()->alpha = 0;
  else
    mPanelTween->Play(showAnim);
}
void ViewFightPower::OnClose() {
  if (mPanelTween) mPanelTween->Play(hideAnim);
}

}  // namespace features
