/*
 * Keeps effects at the unit they follow and adjusts their remaining time when it dies. Several
 * kinds inherit the placement from RageOfTitanEffect, while others measure the unit once when they
 * begin to follow it.
 */
#include "battlefield/effects/effect_kinds.h"

#include <algorithm>

#include "battlefield/figures/vis_object.h"

COMPONENT(battlefield::RageOfTitanEffect, battlefield::BaseEffect)
COMPONENT(battlefield::FollowEffect, battlefield::RageOfTitanEffect)
COMPONENT(battlefield::HeroAuraEffect, battlefield::FollowEffect)
COMPONENT(battlefield::CommandShieldEffect, battlefield::RageOfTitanEffect)
COMPONENT(battlefield::FlameShieldEffect, battlefield::BaseEffect)
COMPONENT(battlefield::HeroSkillReadyEffect, battlefield::BaseEffect)
COMPONENT(battlefield::HeroDeathEffect, battlefield::BaseEffect)

namespace battlefield {

void RageOfTitanEffect::OnUpdate(const VisObject& followed) { GetObject().SetWorldPosition(followed.WorldPosition()); }

// Overwrites the time that is left, so 0.2 seconds grow to 0.5 just as 5 seconds shrink to it.
void FollowEffect::OnUnitDead() { mLiveTime = 0.5f; }

// Can only shorten: 5 seconds become 1, but 0.3 stay 0.3.
void CommandShieldEffect::OnUnitDead() { mLiveTime = std::min(mLiveTime, 1.f); }

void FlameShieldEffect::OnUpdate(const VisObject& followed) {
  GetObject().SetWorldPosition(followed.WorldPosition() + engine::Vec3(0, 2.5f, 0));
}

// The height is read once here, so OnUpdate() does not notice a later change.
void HeroSkillReadyEffect::OnFollowTarget(const VisObject& view) { mHalfHeight = view.Data().Height.ToFloat() / 2; }

void HeroSkillReadyEffect::OnUpdate(const VisObject& followed) {
  GetObject().SetWorldPosition(followed.WorldPosition() + engine::Vec3(0, mHalfHeight, 0));
}

// The points are offsets from where the effect stands now, so it must have its position before it
// follows the unit.
void HeroDeathEffect::OnFollowTarget(const VisObject& view) {
  constexpr int Points = 48;
  for (int i = 0; i < Points; ++i)
    Painter().figurePoints.push_back(view.figure->RandomPoint() - GetObject().WorldPosition());
}

}  // namespace battlefield
