// The views of all who are larger than a soldier. They turn freely, and grow when a skill says so. Many do not wear the
// colours of their side, so each stands in a ring: a round one for the player, a spiked one for the enemy.
#pragma once
#include "battlefield/figures/vis_unit.h"
#include "engine/draw/sprite2d.h"

namespace battlefield {

class VisUnit3d : public VisUnit {
 public:
  PART(engine::Sprite2D, ring);

  void Init(battle::BattleObject& object) override;
  void Scale(float factor) override;

  void Update() override;

 protected:
  void OnDead() override;

 private:
  float mGrowth = 1;
  engine::Tween mGrowing;
};

// A monster or a war machine.
class VisCharacter3d : public VisUnit3d {
 private:
  void OnHealthBarMade(HealthBar& bar) override;
  void OnDead() override;
};

// A boss, whose body stays on the field.
class VisBoss : public VisUnit3d {
 public:
  // Shows the progress strip below his bar while he winds up a skill.
  void ShowCast(int caption, float share);
  void HideCast();

 protected:
  void OnDead() override;
};

// The dragon, whose boiler bursts after its death.
class VisBossDragon : public VisBoss {
 private:
  std::string PartAt(std::string_view point) const override;
  void OnDead() override;
};

// The boss of the tutorial. Both his script and the skill time pause him, so pauses are counted: he moves again after
// as many resumes as pauses.
class VisBossAstaroth : public VisUnit3d {
 public:
  void PauseAnimation(bool isPaused) override;

 private:
  int mPauseCount = 0;
};

}  // namespace battlefield
