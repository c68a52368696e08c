// The view of a hero. He can be tapped, and has a pulsing outline while his skill is ready.
#pragma once
#include "battle/units/hero.h"
#include "battlefield/figures/vis_unit_3d.h"

namespace battlefield {

class VisHero3d : public VisUnit3d {
 public:
  static VisHero3d* Of(const battle::Hero* hero) { return dynamic_cast<VisHero3d*>(VisObject::Of(hero)); }

  void Init(battle::BattleObject& object) override;
  battle::Hero& Data() const { return static_cast<battle::Hero&>(VisUnit::Data()); }

  bool ShowsOutline() const { return !figure->material.shader.empty(); }
  void ShowOutline(bool shining);  // `shining`: begins with a flash of the whole figure
  void HideOutline();
  void HandleSkillPointFull();  // the skill has just become ready

 private:
  void AddColliders();
  void OnDead() override;

  engine::Tween mShine;
};

}  // namespace battlefield
