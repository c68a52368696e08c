#pragma once
#include "battle/towers/tower.h"
#include "battlefield/figures/vis_object.h"

namespace battlefield {

// The view of a tower. When the tower dies, its view leaves the stage's list, topples and is then destroyed.
class VisTower : public VisObject {
 public:
  void Init(battle::BattleObject& object) override;
  battle::Tower& Data() const { return static_cast<battle::Tower&>(VisObject::Data()); }

  void Update() override;

 private:
  void OnHealthBarMade(HealthBar& bar) override;
  void Place();
  void OnDead();
};

// The view of a tower whose gun turns to the tower's gun angle.
class VisTowerCannon : public VisTower {
 public:
  void Init(battle::BattleObject& object) override;
  void Update() override;

 private:
  float mGunAngle = 0;  // degrees, as drawn
};

}  // namespace battlefield
