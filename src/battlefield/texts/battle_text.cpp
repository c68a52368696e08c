/*
 * Starts a text, at once or after a delay, and turns its animated values into a place before the
 * camera. Init() sets the look and the number, then StartTween() has the kind build the tween that
 * changes position, scale, alpha and roll. Those values reach the object in Place(), which also
 * follows the lift that the manager works out from Bounds().
 */
#include "battlefield/texts/battle_text.h"

#include "battlefield/hud/over_head.h"
#include "battlefield/texts/battle_text_manager.h"
#include "engine/base/clock.h"
#include "engine/draw/sprite2d.h"
#include "engine/widgets/interface.h"

COMPONENT(battlefield::BattleText, engine::Component)

namespace battlefield {

using engine::Vec2;
using engine::Vec3;

void BattleText::Created() {
  for (engine::TextMesh* const words : GetObject().AllBelow<engine::TextMesh>())
    mColours.insert(mColours.end(), {&words->colour, &words->secondColour});
  for (engine::Sprite2D* const sprite : GetObject().AllBelow<engine::Sprite2D>()) mColours.push_back(&sprite->colour);
}

void BattleText::Init(const BattleTextData& data, float startDelay) {
  // This comes first because the tween takes the look set here as its start.
  OnStart();
  ShowNumber(data.first.number);
  if (startDelay <= 0) return StartTween();
  Show(false);
  After(startDelay, {this, &BattleText::StartTween});
}

void BattleText::StartTween() {
  Show(true);
  mTween = StartTweenInner();
}

void BattleText::ShowNumber(int number) {
  if (text) text->text = prefix + std::to_string(number);
  Measure();
}

void BattleText::Measure() {
  constexpr float InkShare = 0.45f;  // of the size of a letter, above and below its middle
  mExtent = {};
  for (engine::TextMesh* const words : GetObject().AllBelow<engine::TextMesh>(true)) {
    const Vec2 middle(words->GetObject().Position());
    // Words 40 wide at size 20 reach 20 + 10 = 30 to each side of the middle, and 9 up and down.
    const Vec2 half(words->Size().x / 2 + words->size / 2, words->size * InkShare);
    mExtent = mExtent.Joined({middle.x - half.x, middle.y - half.y, middle.x + half.x, middle.y + half.y});
  }
}

void BattleText::Remove() { BattleTextManager::Instance().Remove(*this); }

engine::Rect BattleText::Bounds(const engine::Camera& camera) const {
  const Vec2 at = engine::Interface::FromScreen(Vec2(camera.WorldToScreen(position)));
  return {at.x + mExtent.left, at.y + mExtent.bottom, at.x + mExtent.right, at.y + mExtent.top};
}

void BattleText::Place(const engine::Camera& camera) {
  constexpr float LiftRate = 25;  // a second: it has made room within a tenth
  // The share of the gap that remains depends on time, not on the number of frames: exp(-2.5),
  // about 8%, after 0.1 s.
  mShownLift = engine::Lerp(lift, mShownLift, std::exp(-LiftRate * engine::Time::delta));
  const engine::Quat facing = camera.GetObject().WorldRotation();
  const float unit = InterfaceUnitAt(camera, position);
  // The lift follows the camera's own up, so the text rises straight on the screen however the
  // camera is tilted.
  GetObject().SetPosition(position + facing * Vec3(0, mShownLift * unit, 0));
  GetObject().SetRotation(facing * engine::FromEuler({0, 0, roll}));
  GetObject().SetScale(scale * unit);
  for (engine::Colour* const colour : mColours) colour->a = alpha;
}

}  // namespace battlefield
