// The base of the views of soldiers, heroes and bosses: they glide from step to step, turn, play the sound of their
// death, and fall as the cues say.
#pragma once
#include <optional>

#include "battle/units/unit.h"
#include "battlefield/figures/glide.h"
#include "battlefield/figures/vis_object.h"

namespace battlefield {

class VisUnit : public VisObject {
 public:
  float FIELD(stature, 1.f);  // scale of the figure: a hero must stand out among his soldiers

  static VisUnit* Of(const battle::Unit* unit) { return static_cast<VisUnit*>(VisObject::Of(unit)); }

  void Init(battle::BattleObject& object) override;
  battle::Unit& Data() const { return static_cast<battle::Unit&>(VisObject::Data()); }

  void FaceCamera() { mFacesCamera = true; }  // for good, whatever the unit's direction is
  virtual void Scale(float /*factor*/) {}
  virtual void FadeSprite(float /*alpha*/, float /*seconds*/) {}

  // The kinds of death; battle/presentation.h describes each.
  void Fall(std::optional<battle::FVector2> direction);
  void FlyToCamera();
  void Dissolve(int effectRid, float height);

  void Update() override;

 protected:
  // The direction that the figure shall face now, on the map: radians from X towards Y.
  virtual float Facing() { return Angle(); }
  float Angle() const { return mAngle; }  // the direction of the unit itself
  float BaseScale() const;
  virtual void OnDead();

 private:
  void OnDestroyEvent();
  void ReadAngle();
  void Turn();
  void Place();

  Glide mGlide;
  engine::Vec3 mSlide{0};  // how far a dead body has slid from where it died
  battle::FVector2 mDirection;
  float mAngle = 0;
  float mShownAngle = 0, mTurnFrom = 0, mTurnGoal = 0;
  float mTurned = 1;  // share of the turn under way
  bool mFacesCamera = false;
  bool mHasLeftUnit = false;
};

}  // namespace battlefield
