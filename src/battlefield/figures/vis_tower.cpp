/*
 * Keeps a tower's view at its map position and plays its end. The death event starts the effect,
 * the clip, the fade and the delayed removal together, all timed by the length of the "Dead" clip.
 * The cannon's view also turns the gun part towards the tower's gun angle.
 */
#include "battlefield/figures/vis_tower.h"

#include "battle/map/map_helper.h"
#include "battle/setup/battle_param.h"
#include "battlefield/bars/health_bar.h"
#include "battlefield/stage.h"
#include "engine/base/clock.h"

namespace battlefield {

COMPONENT(battlefield::VisTower, battlefield::VisObject)
COMPONENT(battlefield::VisTowerCannon, battlefield::VisTower)

void VisTower::Init(battle::BattleObject& object) {
  VisObject::Init(object);
  object.OnDeadEvent.Listen(this, [this](battle::BattleObject&, battle::IDamageSource&) { OnDead(); });
  SetFigureScale(Data().DataParam().ScaleFactor.ToFloat());
  // The body is turned once, here. Update() follows only the position.
  TurnFigure(std::atan2(object.Direction.Y.ToFloat(), object.Direction.X.ToFloat()));
  Place();
}

void VisTower::Update() {
  VisObject::Update();
  Place();
}

void VisTower::Place() { GetObject().SetPosition(battle::MapHelper::MapToWorld(Data().MapPos())); }

void VisTower::OnHealthBarMade(HealthBar& bar) { bar.anyDamageDisplay = true; }

void VisTower::OnDead() {
  constexpr float FadeSeconds = 0.4f;
  PlayEffect(Data().DeadEffect);
  PlayAnimation("Dead");
  const float falling = figure->Length("Dead");
  // With a clip of 1.5 seconds the fade runs from 1.3 to 1.7, and the view goes at 1.7. FadeTo()
  // converts to game seconds itself, while Vanish() needs the converted time.
  FadeTo(0, FadeSeconds, falling - FadeSeconds / 2);
  GetStage().Vanish(&Data(), GameSeconds(falling + FadeSeconds / 2));
}

void VisTowerCannon::Init(battle::BattleObject& object) {
  VisTower::Init(object);
  mGunAngle = Data().GunAngle.ToFloat();
}

void VisTowerCannon::Update() {
  VisTower::Update();
  // The angle changes only in battle steps. The gun follows within one.
  const float behind = std::remainder(Data().GunAngle.ToFloat() - mGunAngle, 360.0f);
  // From 350 to 10 degrees the remainder is 20, not -340, so the gun takes the short way. The cap
  // at 1 stops a long frame from overshooting.
  mGunAngle += behind * std::min(engine::Time::delta / engine::Time::FixedStep, 1.0f);
  // A gun angle of 90 points along z, as an unturned part does.
  const engine::Quat inWorld = engine::FromEuler({0, mGunAngle - 90, 0});
  figure->Aim("gun", glm::inverse(figure->GetObject().Rotation()) * inWorld);
}

}  // namespace battlefield
