// The effects that follow a unit. The template of a record picks the class; none of them turns with the unit.
#pragma once
#include "battlefield/effects/base_effect.h"

namespace battlefield {

// Stays at the unit's feet until it is stopped.
class RageOfTitanEffect : public BaseEffect {
 protected:
  void OnUpdate(const VisObject& followed) override;
};

// Stays at the unit's feet, and ends half a second after the unit's death, even when its record is endless.
class FollowEffect : public RageOfTitanEffect {
 protected:
  void OnUnitDead() override;
};
class HeroAuraEffect : public FollowEffect {};

// Stays at the unit's feet, and ends at most one second after the unit's death.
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
