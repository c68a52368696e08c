/*
 * Draws a unit where the simulation has it and plays the ways in which its view can end. In each
 * frame Update() smooths the position through the glide and turns the figure towards its goal over
 * a fixed time. FlyToCamera() takes over place and rotation for good, after which Update() no
 * longer follows the unit. Death by itself brings only a sound here; the view is given up at the
 * later destroy event.
 */
#include "battlefield/figures/vis_unit.h"

#include "battle/map/map_helper.h"
#include "battle/rules/battle_config.h"
#include "battle/setup/battle_param.h"
#include "battle/units/unit_helper.h"
#include "battlefield/stage.h"
#include "engine/base/random.h"
#include "engine/draw/camera.h"

namespace battlefield {

COMPONENT(battlefield::VisUnit, battlefield::VisObject)

using engine::Vec3;

void VisUnit::Init(battle::BattleObject& object) {
  VisObject::Init(object);
  battle::Unit& unit = Data();
  // The lambda calls the virtual OnDead(), so the override of a derived view runs too.
  unit.OnDeadEvent.Listen(this, [this](battle::BattleObject&, battle::IDamageSource&) { OnDead(); });
  unit.OnDestroyEvent.Listen(this, [this](battle::Unit&, battle::UnitDeadAction*) { OnDestroyEvent(); });
  SetFigureScale(BaseScale());
  // The jump must come before Place(), or the first frames would glide in from the origin.
  mGlide.Jump(battle::MapHelper::MapToWorld(unit.MapPos(), unit.AirHeight));
  Place();
  ReadAngle();
  mShownAngle = mTurnGoal = Facing();
  TurnFigure(mShownAngle);
}

float VisUnit::BaseScale() const {
  return stature * Data().DataParam().ScaleFactor.ToFloat() * battle::BattleConfig::HeroScale;
}

void VisUnit::Update() {
  VisObject::Update();
  if (mHasLeftUnit) return;
  Place();
  ReadAngle();
  Turn();
}

void VisUnit::Place() {
  const battle::Unit& unit = Data();
  // A negative AirHeight is drawn at ground level.
  const Vec3 place = mGlide.Follow(battle::MapHelper::MapToWorld(unit.MapPos(), std::max(unit.AirHeight, {})));
  // The slide is added after the smoothing, so the glide sees only positions of the simulation.
  if (place + mSlide != GetObject().Position()) GetObject().SetPosition(place + mSlide);
  figure->lift = place.y;
}

void VisUnit::ReadAngle() {
  const battle::FVector2 direction = Data().Direction;
  // A zero direction has no angle, so the last one stays.
  if (direction == mDirection || direction == battle::FVector2{}) return;
  mDirection = direction;
  mAngle = std::atan2(direction.Y.ToFloat(), direction.X.ToFloat());
}

// Every turn takes the same time, from wherever the last one has come to.
void VisUnit::Turn() {
  constexpr float TurnSeconds = 0.2f;
  const float goal = mFacesCamera ? GetStage().CameraRadian() + glm::pi<float>() : Facing();
  if (goal != mTurnGoal) {
    mTurnFrom = mShownAngle;
    mTurnGoal = goal;
    mTurned = 0;
  }
  if (mTurned >= 1) return;
  mTurned = std::min(mTurned + engine::Time::delta / GameSeconds(TurnSeconds), 1.0f);
  // From 3 to -3 radians the difference is -6, and the remainder makes it about 0.28, the short
  // way round. The angle then ends near 3.28, which is the same direction as -3.
  mShownAngle = mTurnFrom + std::remainder(mTurnGoal - mTurnFrom, glm::two_pi<float>()) * mTurned;
  TurnFigure(mShownAngle);
}

void VisUnit::OnDead() { battle::Show(battle::cue::Sound{battle::UnitHelper::GetDeadSfxRecordId(Data().RID)}); }

void VisUnit::Fall(std::optional<battle::FVector2> direction) {
  if (!direction) return FadeTo(0, 0.8f, 1.5f);
  constexpr float SlideLength = 4, SlideSeconds = 1.2f;
  const Vec3 way = battle::MapHelper::MapToWorld(*direction);
  // A zero vector cannot be normalised, so such a unit fades without sliding.
  if (way != Vec3(0))
    engine::TweenTo(this, &VisUnit::mSlide, glm::normalize(way) * SlideLength, GameSeconds(SlideSeconds))
        .Eased(engine::Ease::OutQuint);
  // The fade starts 1.2 to 2 seconds after the fall begins, so units that fall together do not
  // vanish together.
  FadeTo(0, 0.35f, SlideSeconds + engine::Random::Float(0, 0.8f));
}

// He comes face first, a little askew: the plate under his feet would hide the fight behind black discs.
void VisUnit::FlyToCamera() {
  constexpr float Depth = 20, Gravity = 10, Lean = 35, MostRoll = 30;
  // The fade is set before the camera is looked for, so the figure disappears even without one.
  FadeTo(0, 0.15f, 0.95f);
  const engine::Camera* camera = engine::Camera::Main();
  if (!camera) return;
  mHasLeftUnit = true;
  const engine::Vec2 point = camera->PictureSize() * engine::Vec2(engine::Random::Share(), engine::Random::Share());
  const Vec3 from = WorldPosition(), to = camera->ScreenToWorld({point, Depth});
  // The half turn about y makes the figure face the camera instead of looking the same way.
  figure->GetObject().SetRotation(camera->GetObject().WorldRotation() * engine::FromEuler({0, 180, 0}) *
                                  engine::FromEuler({Lean, 0, engine::Random::Float(-MostRoll, MostRoll)}));
  constexpr float Seconds = 1.1f;  // it is at the point after one, and has faded by then
  engine::CountTo(this, 0.0f, Seconds, GameSeconds(Seconds), [this, from, to](float time) {
    // The arc adds nothing at times 0 and 1, and 5 * 0.5 * 0.5 = 1.25 at half time. The time is in
    // seconds of battle, so a higher pace runs the same path faster.
    const Vec3 place = engine::Lerp(from, to, time) + Vec3(0, Gravity / 2 * time * (1 - time), 0);
    GetObject().SetPosition(place);
    figure->lift = place.y;
  }).Eased(engine::Ease::Linear);
}

void VisUnit::Dissolve(int effectRid, float height) {
  PlayEffect(effectRid, height, true);
  FadeTo(0, 0.45f);
}

void VisUnit::OnDestroyEvent() {
  PlayEffect(Data().DeadEffect);
  GetStage().Vanish(&Data());
}

}  // namespace battlefield
