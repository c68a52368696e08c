// The effects that keep to a unit. The template of a record picks its kind; none of them turns with the unit.
#pragma once
#include "battlefield/effects/base_effect.h"

namespace battlefield {

// Stays at the unit's feet until it is stopped.
class RageOfTitanEffect : public BaseEffect {
 protected:
  void OnUpdate(const VisObject& followed) override;
};

// The same, and ends half a second after the unit's death, even when its record is endless.
class FollowEffect : public RageOfTitanEffect {
 protected:
  void OnUnitDead() override;
};
class HeroAuraEffect : public FollowEffect {};

// The same, but the unit's death leaves it one second at most.
class CommandShieldEffect : public RageOfTitanEffect {
 protected:
  void OnUnitDead() override;
};

// Stays 2.5 units above the unit's feet.
class FlameShieldEffect : public BaseEffect {
 protected:
  void OnUpdate(const VisObject& followed) override;
};

// Stays at half the unit's height.
class HeroSkillReadyEffect : public BaseEffect {
 protected:
  void OnFollowTarget(const VisObject& view) override;
  void OnUpdate(const VisObject& followed) override;

 private:
  float mHalfHeight = 0;
};

// Stays where it is, and rises from the surface of the figure.
class HeroDeathEffect : public BaseEffect {
 protected:
  void OnFollowTarget(const VisObject& view) override;
};

}  // namespace battlefield
