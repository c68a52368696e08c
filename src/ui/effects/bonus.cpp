/*
 * Runs the banner as a coroutine that steps through its tween groups while the caller's button
 * stays disabled; the final callback enables that button again and destroys the banner.
 */
#include "ui/effects/bonus.h"

#include <fmt/format.h>

namespace ui {

COMPONENT(ui::PanBuyGoldBonus, engine::Component)
COMPONENT(ui::MsgBonus, engine::Component)

void PanBuyGoldBonus::Play(int critRate, engine::Callback<> onFinish) {
  // The result replaces the format, so a panel takes one multiplier; MsgBonus::Play() makes a new
  // panel each time.
  labelCritRate->text = fmt::format(fmt::runtime(labelCritRate->text), critRate);
  Run(PlayStages(std::move(onFinish)));
}

engine::Routine<> PanBuyGoldBonus::PlayStages(engine::Callback<> onFinish) {
  const int groups[] = {showAnim, continueAnim, hideAnim};
  for (const int group : groups) {
    playTween->Play(group);
    co_await Next(playTween->finished);
  }
  onFinish();
}

void MsgBonus::Play(int critRate, engine::Button& buyGold) {
  const engine::Ref<engine::Button> button = &buyGold;
  const engine::Ref<PanBuyGoldBonus> panel = &templatePanBuyGoldBonus.Make<PanBuyGoldBonus>(&GetObject());
  button->SetEnabled(false);
  const auto finish = [button, panel] {
    // The button may be destroyed while the banner still plays.
    if (button) button->SetEnabled(true);
    panel->GetObject().DestroyNow();
  };
  panel->Play(critRate, {this, finish});
}

}  // namespace ui
