/*
 * Stages the first appearance of a building on the home base. Unveil() runs the whole scene in
 * order: it brings the camera there, has the thicket sunk, fades the name in, lets the guide speak
 * and waits for the tap. Introduce(), PlayEffect() and FadeNameIn() also serve scripts that
 * arrange their own entrance.
 */
#include "tutorial/unlock/unlock_building.h"

#include "data/tables/Sfx.h"
#include "engine/scene/templates.h"
#include "ui/sound/sfx_manager.h"

namespace tutorial {

using engine::Routine;
using engine::Seconds;

Routine<> TutorialUnlockBuilding::Unveil(Building::Type type, int introDialogId) {
  HoldBase();
  co_await LeaveMap();
  const Spot centre = co_await FlyTo(type);
  co_await SinkThicket(&BuildingOf(type));
  FadeNameIn(BuildingOf(type));
  co_await Seconds(2);
  co_await Introduce(introDialogId, 0.2f);
  co_await TapBuilding(centre);
}

Routine<> TutorialUnlockBuilding::Introduce(int dialogId, float lockSeconds) {
  overlay->ShowDialog(dialogId);
  co_await LockInputFor(lockSeconds);
  co_await overlay->DialogCloses();
}

// The trees tremble for a second and a half, and sink in the next second.
Routine<> TutorialUnlockBuilding::SinkThicket(engine::Ref<Building> building) {
  // The moments count from the start, so each wait below is a difference: 0.5 seconds to the
  // smoke, 1.3 more to the sparks and 0.7 to the end, 2.5 in all. A building without a thicket
  // takes just as long.
  constexpr float Depth = -5, SinksAt = 1.5f, SinkSeconds = 1, SmokeAt = 0.5f, SparksAt = 1.8f;
  const engine::Ref<engine::Object> thicket = building->Tree();
  if (thicket) {
    engine::Shake(*thicket, SinksAt + SinkSeconds, {0.25f, 0.05f, 0.25f}, {.vibrato = 18, .fades = false});
    engine::MoveYTo(*thicket, Depth, SinkSeconds).Delay(SinksAt).Eased(engine::Ease::InQuad);
  }
  ui::SFXManager::Instance().Play(data::ERId::SFX_BUILDINGS_UNLOCK);
  co_await Seconds(SmokeAt);
  PlayEffect(*building, "FX_upgrade_smoke", 2);
  co_await Seconds(SparksAt - SmokeAt);
  PlayEffect(*building, "FX_upgrade", 4);
  co_await Seconds(SinksAt + SinkSeconds - SparksAt);
  if (thicket) thicket->Destroy();
}

void TutorialUnlockBuilding::PlayEffect(const Building& building, const std::string& effect, float seconds) {
  engine::Object& made = engine::Templates::Make("Effects/Home/" + effect);
  made.SetPosition(building.GetObject().WorldPosition());
  made.Destroy(seconds);
}

void TutorialUnlockBuilding::FadeNameIn(const Building& building) {
  // A building may have no tag, and then there is no name to show.
  if (!building.Tag()) return;
  engine::Object& plate = *building.Tag()->namePlate;
  plate.SetActive(true);
  engine::TweenTo(plate.Get<engine::Widget>(), &engine::Widget::alpha, 1.0f, 0.5f).From(0.0);
}

}  // namespace tutorial
