#include "battlefield/bars/hero_marks.h"

#include <algorithm>

#include "battle/run/battle_run.h"
#include "battle/units/hero.h"
#include "battlefield/bars/health_bar.h"
#include "engine/base/clock.h"

namespace battlefield {

COMPONENT(battlefield::HeroMarks, engine::Component)

using engine::Camera;
using engine::Vec2;
using engine::Vec3;

// Returns a place as it is seen, z being the distance along the view.
static Vec3 Seen(const Camera& camera, Vec3 place) {
  const Vec3 seen = glm::inverse(camera.GetObject().WorldRotation()) * (place - camera.GetObject().WorldPosition());
  return {Vec2(seen) / std::max(seen.z, 1.0f), std::max(seen.z, 1.0f)};
}

void HeroMarks::Add(HealthBar& bar, engine::Rect extent) { mMarks.push_back({.bar = &bar, .extent = extent}); }

void HeroMarks::LateUpdate() {
  constexpr float Speed = 7;  // of the remaining way, in 1 / s
  const Camera* camera = Camera::Main();
  std::erase_if(mMarks, [](const Mark& mark) { return !mark.bar; });
  if (!camera) return;
  for (Mark& mark : mMarks) {
    const Vec3 seen = Seen(*camera, mark.bar->Place());
    const float unit = mark.bar->ScaleAt(*camera) / seen.z;
    mark.middle = Vec2(seen) + mark.extent.Centre() * unit;
    mark.size = Vec2(mark.extent.Width(), mark.extent.Height()) * unit;
    mark.x = mark.middle.x;
  }
  KeepOrder();
  MakeRoom();
  const float share = 1 - std::exp(-Speed * engine::Time::delta);
  for (Mark& mark : mMarks) {
    mark.aside += (mark.x - mark.middle.x - mark.aside) * share;
    mark.bar->aside = mark.aside * Seen(*camera, mark.bar->Place()).z;
  }
}

// Two bars change places only when their heroes stand clearly the other way round.
void HeroMarks::KeepOrder() {
  const auto isMisplaced = [](const Mark& left, const Mark& right) {
    return right.middle.x + right.size.x / 2 < left.middle.x;
  };
  for (size_t end = 1; end < mMarks.size(); ++end)
    for (size_t i = end; i > 0 && isMisplaced(mMarks[i - 1], mMarks[i]); --i) std::swap(mMarks[i - 1], mMarks[i]);
}

// Neighbours push each other apart as far as they overlap. The push grows with the overlap in height, so that no bar
// hops when one hero walks past another.
void HeroMarks::MakeRoom() {
  constexpr int Passes = 12;
  constexpr float Onset = 0.3f;  // of the height; from this overlap on they stand side by side
  for (int pass = 0; pass < Passes; ++pass)
    for (size_t i = 0; i < mMarks.size(); ++i)
      for (size_t j = i + 1; j < mMarks.size(); ++j) {
        Mark &left = mMarks[i], &right = mMarks[j];
        if (left.extent != right.extent) continue;
        if (!left.bar->GetObject().Active() || !right.bar->GetObject().Active()) continue;
        const Vec2 size = (left.size + right.size) / 2.0f;
        const float overlap = 1 - std::abs(left.middle.y - right.middle.y) / size.y;
        const float lack = size.x - (right.x - left.x);
        if (overlap <= 0 || lack <= 0) continue;
        const float push = lack / 2 * std::min(overlap / Onset, 1.0f);
        left.x -= push;
        right.x += push;
      }
}

battle::Hero* HeroMarks::HeroAt(Vec2 screenPos) const {
  constexpr float Finger = 0.1f;  // of half the height of the screen
  const Camera* camera = Camera::Main();
  if (!camera) return nullptr;
  const Vec2 point = (screenPos / camera->PictureSize() * 2.0f - 1.0f) * camera->HalfView();
  battle::Hero* nearest = nullptr;
  float least = INFINITY;
  for (const Mark& mark : mMarks) {
    const auto* bar = dynamic_cast<const HeroHealthBar*>(mark.bar.Get());
    if (!bar || !bar->GetObject().Active()) continue;
    battle::Hero& hero = bar->Owner();
    if (hero.Side != battle::Side::Player || hero.IsDead()) continue;
    const Vec3 medal = Seen(*camera, bar->medal->WorldPosition());
    const float badge = HeroHealthBar::BadgeRadius * bar->ScaleAt(*camera) / medal.z;
    const bool isReady = battle::BattleRun::CanCastSkill(hero);
    const float away = glm::distance(point, Vec2(medal));
    if (away > (isReady ? std::max(badge, Finger * camera->HalfView().y) : badge) || away >= least) continue;
    nearest = &hero;
    least = away;
  }
  return nearest;
}

}  // namespace battlefield
