/*
 * Puts a tinted ring under the larger figures, animates their growth, and layers their deaths by
 * class. Each OnDead() here calls its base first, so the ring is already hidden when a character's
 * fade, a boss's animation or the dragon's dust begins.
 */
#include "battlefield/figures/vis_unit_3d.h"

#include "battle/units/dead_actions.h"
#include "battle/units/unit_helper.h"
#include "battlefield/bars/health_bar.h"
#include "data/tables/Effects.h"

namespace battlefield {

COMPONENT(battlefield::VisUnit3d, battlefield::VisUnit)
COMPONENT(battlefield::VisCharacter3d, battlefield::VisUnit3d)
COMPONENT(battlefield::VisBoss, battlefield::VisUnit3d)
COMPONENT(battlefield::VisBossDragon, battlefield::VisBoss)
COMPONENT(battlefield::VisBossAstaroth, battlefield::VisUnit3d)

void VisUnit3d::Init(battle::BattleObject& object) {
  VisUnit::Init(object);
  ring->name = object.Side == battle::Side::Player ? "RingFriend" : "RingFoe";
  const float footRadius = figure->Data()->shadow * figure->GetObject().Scale().x;
  // A shadow of 1 on a figure scaled by 1.5 gives a ring 2 * 1.5 + 3.5 = 6.5 wide.
  ring->size = engine::Vec2(2 * footRadius + 3.5f);
  Data().StartCastSkillEvent.Listen(
      this, [this] { PlayEffect(data::ERId::EFFECT_CAST_SKILL_RING, Data().Height.ToFloat() / 2); });
}

// The ring keeps to the ground, and fades and darkens with him.
void VisUnit3d::Update() {
  constexpr float AboveGround = 0.12f;
  VisUnit::Update();
  const engine::Colour tint = figure->material.GetColour();
  // The brightest channel counts, so a coloured tint darkens the ring to grey; the cap keeps an
  // overbright figure from brightening it.
  const float light = std::min(std::max({tint.r, tint.g, tint.b}) / engine::Model::Neutral, 1.0f);
  ring->colour = {light, light, light, tint.a};
  ring->GetObject().SetPosition({0, AboveGround - figure->lift, 0});
}

void VisUnit3d::Scale(float factor) {
  const auto grow = [](VisUnit3d* view, float growth) {
    view->mGrowth = growth;
    view->SetFigureScale(view->BaseScale() * growth);
    if (HealthBar* bar = view->GetHealthBar()) bar->height = view->Height() + 1;
  };
  // The old tween must go first, or two would write mGrowth. As each step stores its value there,
  // a new growth can continue from the size reached.
  mGrowing.Kill();
  mGrowing = engine::TweenTo(this, &VisUnit3d::mGrowth, grow, factor, GameSeconds(0.5f));
}

void VisUnit3d::OnDead() {
  VisUnit::OnDead();
  ring->Show(false);
}

void VisCharacter3d::OnHealthBarMade(HealthBar& bar) {
  const int rid = Data().RID;
  bar.anyDamageDisplay = rid == battle::chara::SteamTank || rid == battle::chara::Ballista;
}

void VisCharacter3d::OnDead() {
  constexpr float FadeSeconds = 0.4f;
  VisUnit3d::OnDead();
  // The delay makes the fade end with the action: a duration of 2 seconds would start it at 1.6.
  FadeTo(0, FadeSeconds, battle::UnitDead3dAction::DefaultDuration.ToFloat() - FadeSeconds);
}

void VisBoss::ShowCast(int caption, float share) {
  if (auto* bar = dynamic_cast<BossHealBar*>(GetHealthBar())) bar->ShowSkillProgress(caption, share);
}

void VisBoss::HideCast() {
  if (auto* bar = dynamic_cast<BossHealBar*>(GetHealthBar())) bar->HideSkillProgress();
}

void VisBoss::OnDead() {
  VisUnit3d::OnDead();
  Play({.object = &Data(), .name = "Dead", .crossFade = 0.3f});
}

std::string VisBossDragon::PartAt(std::string_view point) const {
  return point == "mouse" ? "mouth" : VisBoss::PartAt(point);
}

void VisBossDragon::OnDead() {
  VisBoss::OnDead();
  const battle::FVector2 ahead = Data().MapPos() + Data().Direction * battle::FInt(10);
  battle::Show(battle::cue::Effect{.rid = data::ERId::EFFECT_DRAGON_DEAD_DUST, .mapPos = ahead, .delay = 2});
}

void VisBossAstaroth::PauseAnimation(bool isPaused) {
  // Two pauses and one resume leave 1, still paused. The floor of 0 keeps a surplus resume from
  // swallowing the next pause.
  mPauseCount = std::max(mPauseCount + (isPaused ? 1 : -1), 0);
  VisUnit3d::PauseAnimation(mPauseCount > 0);
}

}  // namespace battlefield
