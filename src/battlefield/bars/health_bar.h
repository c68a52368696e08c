// The bars that float over units and towers. A view makes its own bar, which is hidden at first and destroyed with the
// view. The player's bars have round ends and a light rim, the enemy's pointed ends and a dark one.
#pragma once
#include "battle/core/battle_object.h"
#include "battlefield/bars/double_color_health_bar.h"
#include "engine/draw/camera.h"
#include "engine/draw/sprite2d.h"
#include "engine/draw/text_mesh.h"

namespace battle {
class Hero;
}

namespace battlefield {

// The base of the bars. It follows the hit points, faces the camera, and hides for good at the death.
class HealthBar : public engine::Component {
 public:
  PART(DoubleColorHealthBar, healthBar);
  bool anyDamageDisplay = false;  // shows for every damage, not only when the source asks for it
  float height = 0;               // world units above the feet of its owner
  float aside = 0;                // how far HeroMarks moves it to the right on the screen, in world units

  virtual void Init(battle::BattleObject& object);
  void LateUpdate() override;
  engine::Vec3 Place() const;  // where the bar belongs
  float ScaleAt(const engine::Camera& camera) const;

 protected:
  battle::BattleObject& Data() const { return *mObject; }
  // Called after a heal, and after damage that shall be seen.
  virtual void OnNotableChange() {}

 private:
  float Share() const;
  void OnDamage(const battle::IDamageSource& source);

  battle::BattleObject* mObject = nullptr;
};

// The bar of soldiers, monsters and towers: it shows for three seconds after each notable change.
class BattleObjectHealBar : public HealthBar {
 public:
  void Update() override;

 private:
  void OnNotableChange() override;

  float mDisplayTimer = -1;  // seconds; below 0: no countdown
};

// The bar of a boss. It stays once it is shown, and tells which skill the boss is winding up. It slides down over him
// rather than hide behind the interface.
class BossHealBar : public HealthBar {
 public:
  PART(DoubleColorHealthBar, skillProgress);
  PART(engine::TextMesh, skillName);

  // What it covers with its caption and a gap at the sides, in its own space. The caption's room is kept free before it
  // comes.
  static constexpr engine::Rect Extent{-7.8f, -1, 7.8f, 4.4f};

  void Init(battle::BattleObject& object) override;
  void ShowSkillProgress(int caption, float share);  // the values of cue::CastStrip
  void HideSkillProgress();
  void LateUpdate() override;

 private:
  void OnNotableChange() override { Show(true); }
};

// A dark sector over a hero's badge that shrinks as his skill cools down.
class SkillColdDownIndicator : public engine::Visible {
 public:
  float FIELD(size, 1.f);  // world units

  void SetValue(float left);  // 1: just cast; 0: ready, which hides it
  float Value() const { return mLeft; }
  void Draw(engine::SceneView& view) override;

 private:
  float mLeft = 0;
  engine::Drawing mDrawing;
};

// The bar of a hero, with a badge that shows the army type of his troop. While his skill is ready, the badge turns gold
// and pulses in front of rays: bars can be seen through any melee. The stage shows this bar.
class HeroHealthBar : public HealthBar {
 public:
  // In the bar's own space: what it covers, and its badge.
  static constexpr engine::Rect Extent{-4.4f, -0.5f, 3.7f, 2.7f};
  static constexpr float BadgeRadius = 1.6f;

  PART(engine::Object, medal, ready);
  PART(engine::Sprite2D, badge, armyType);
  PART(SkillColdDownIndicator, skillIndicator);

  void Init(battle::BattleObject& object) override;
  battle::Hero& Owner() const;
  void Update() override;

 private:
  void ShowReady(bool isReady);
};

}  // namespace battlefield
