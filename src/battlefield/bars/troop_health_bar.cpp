/*
 * Compares the two sides by the share of their total hit points that is left, and counts down a
 * timed battle. InitStartBattle empties the bars and schedules PlayFadeIn, which fills them. After
 * that, Update polls the hit points at an interval, slides a bar to a changed share and renews the
 * time. Each side has its own Motion, whose isDead ends the health updates until the next
 * InitStartBattle.
 */
#include "battlefield/bars/troop_health_bar.h"

#include "battle/core/battle_data.h"
#include "battle/core/battle_object_manager.h"
#include "battle/rules/jamming_rule.h"
#include "core/time_clock.h"
#include "engine/base/clock.h"
#include "ui/widgets/clock_text.h"

namespace battlefield {

COMPONENT(battlefield::WidgetBattleTroopHealthBar, engine::Component)

using battle::ETeamSide;

namespace {

float ShareLeft(ETeamSide side) {
  const int total = battle::BattleData::GetTeamData(side).TotalBattleObjectHP;
  const auto left = static_cast<float>(WidgetBattleTroopHealthBar::GetUnitsHP(side));
  // The cap holds the share at 1 should the hit points on the field exceed the total; a total of 0
  // counts as empty.
  return total > 0 ? std::min(left / static_cast<float>(total), 1.0f) : 0;
}

}  // namespace

void WidgetBattleTroopHealthBar::Created() { mTimeColour = labelTime->colour; }

void WidgetBattleTroopHealthBar::InitStartBattle() {
  constexpr float FadeInDelay = 1.3f;
  mIsBattle = true;
  // The filling ends 1.3 + 0.5 + 0.45 = 2.25 seconds after the start, just before these 2.3 run
  // out; an earlier check could break into it.
  mUpdateTimer = FadeInDelay + 1;  // the bars have filled by then
  for (const ETeamSide side : battle::BothTeams) {
    MotionOf(side).slide.Kill();
    MotionOf(side).isDead = false;
    Parts(side).bar->SetValue(0);
    Parts(side).thumb->SetActive(true);
  }
  for (engine::InterfaceTween* entry : GetObject().AllBelow<engine::InterfaceTween>(true)) entry->Reset();
  // A fade-in still pending from an earlier start would otherwise play as well.
  CancelCalls();
  After(FadeInDelay, {this, &WidgetBattleTroopHealthBar::PlayFadeIn});

  using battle::JammingRuleManager;
  mBattleTime.reset();
  if (const auto* rule = JammingRuleManager::Find<battle::WinBattleSurviveJammingRule>())
    mBattleTime = rule->FactorSeconds;
  // If both rules are found, this one's time counts, as it is read last.
  if (const auto* rule = JammingRuleManager::Find<battle::WinBattleTimeJammingRule>())
    mBattleTime = rule->FactorSeconds;
  clock->SetActive(mBattleTime.has_value());
  bossBar->Init();
  // The boss's bar takes the clock's place, or stands below it.
  constexpr float ClockHeight = 40;
  bossBar->GetObject().SetPosition(clock->Position() - engine::Vec3(0, mBattleTime ? ClockHeight : 0, 0));
}

void WidgetBattleTroopHealthBar::PlayFadeIn() {
  for (engine::InterfaceTween* entry : GetObject().AllBelow<engine::InterfaceTween>(true)) entry->Play();
  for (const ETeamSide side : battle::BothTeams)
    Slide(side, 1, 0.45f).Delay(0.5f).OnStart({this, [this, side] { PlayShakeLight(side); }});
}

void WidgetBattleTroopHealthBar::Update() {
  // Between two rounds the field is empty, which is nobody's defeat.
  if (!mIsBattle || battle::BattleData::BattleState < battle::EBattleState::PreBattle) return;
  mUpdateTimer -= engine::Time::delta;
  if (mUpdateTimer < 0) {
    mUpdateTimer = updateHealbarRate;
    for (const ETeamSide side : battle::BothTeams) UpdateHealth(side);
  }
  if (mBattleTime) UpdateTime();
}

std::int64_t WidgetBattleTroopHealthBar::GetUnitsHP(ETeamSide side) {
  std::int64_t sum = 0;
  for (const battle::BattleObject* object : battle::BattleObjectManager::Find(side))
    sum += std::max(object->CurHitPoint, 0);
  return sum;
}

void WidgetBattleTroopHealthBar::UpdateHealth(ETeamSide side) {
  constexpr float SlideTime = 0.3f, LeastChange = 0.02f;
  if (MotionOf(side).isDead) return;
  const float share = ShareLeft(side);
  // Zero is tested apart from the least change, so that a bar standing at 0.01 still empties.
  if (share == 0) {
    MotionOf(side).isDead = true;
    Parts(side).thumb->SetActive(false);
    Slide(side, 0, SlideTime);
  } else if (std::abs(Parts(side).bar->Value() - share) > LeastChange) {
    // The comparison was with what the bar shows, so small losses add up: from 0.50, a share of
    // 0.49 waits and one of 0.47 starts a slide.
    Slide(side, share, SlideTime);
    PlayShakeLight(side);
  }
}

engine::Tween& WidgetBattleTroopHealthBar::Slide(ETeamSide side, float share, float seconds) {
  using engine::ProgressBar;
  engine::Tween& slide = MotionOf(side).slide;
  // Two slides at once would pull the same bar to different values.
  slide.Kill();
  slide = engine::TweenTo(Parts(side).bar.Get(), &ProgressBar::Value, &ProgressBar::SetValue, share, seconds);
  return slide;
}

void WidgetBattleTroopHealthBar::PlayShakeLight(ETeamSide side) {
  engine::Tween& shake = MotionOf(side).shake;
  if (!shake.Playing()) shake = engine::Shake(*Parts(side).light, 0.5f, {0, 8, 0}, {.vibrato = 12});
  Parts(side).sparkles->Play();
}

void WidgetBattleTroopHealthBar::UpdateTime() {
  constexpr int WarningSeconds = 30;
  // With 120 seconds to play and 90 gone, 30 are left and the warning colour sets in.
  const int left = std::max(*mBattleTime - battle::BattleData::BattleFrameCount / core::TimeClock::Framerate, 0);
  labelTime->text = ui::MinutesText(left);
  labelTime->colour = left <= WarningSeconds ? *engine::Colour::Parse("#ff5837") : mTimeColour;
}

}  // namespace battlefield
