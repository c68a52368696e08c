// The tutorials of the three challenges: the drills of the troops, the trials of the corps, and the crusade.
#include "app/services/analytics.h"
#include "engine/scene/route.h"
#include "engine/scene/templates.h"
#include "features/challenges/corps/view_corps.h"
#include "features/challenges/corps/view_corps_detail.h"
#include "features/challenges/crusade/view_crusade_challenge.h"
#include "features/challenges/troops/view_attack_on.h"
#include "features/home/home_manager.h"
#include "tutorial/unlock/unlock_building.h"
#include "ui/camera/camera_handler.h"

namespace tutorial {

using namespace data::ERId;
using features::ViewAttackOn;

constexpr float WideView = 120;  // a camera distance that shows most of the base

// Unlike the later drills below, this one is entered before the report is sent.
class TutorialUnlockTroopsChallenge : public TutorialUnlockBuilding {
  Routine<> Walk() override {
    app::AnalyticsMgr::MissionBegin(app::AnalyticsMissionType::TroopsGoldUnlockTutorial);
    co_await Unveil(Building::Type::TroopsChallenge, TUTORIAL_DIALOG_ATTACK_ON_CORPS_1);
    Hud().OnTapTroopsChallenge();
    co_await Say(TUTORIAL_DIALOG_ATTACK_ON_CORPS_2);
    const auto drills = co_await Opened<ViewAttackOn>();
    co_await Tap(*drills->warriorBattle->btnEnter, {100, 100}, ArrowDir::Left);
    drills->warriorBattle->btnEnter->Click();
    // The yard is the building's place in the world, so the camera ends above it however the
    // player had moved the view.
    const Vec3 yard = BuildingOf(Building::Type::TroopsChallenge).GetObject().WorldPosition();
    // The glide takes a second and is not awaited, so the report goes out while the camera is
    // still moving.
    ui::CameraHandler::Current->Glide({.target = yard, .distance = WideView}, 1, engine::Ease::OutCubic);
    co_await Report();
    app::AnalyticsMgr::MissionCompleted(app::AnalyticsMissionType::TroopsGoldUnlockTutorial);
  }
};
TUTORIAL(TutorialUnlockTroopsChallenge, TUTORIAL_UNLOCK_TROOPS_CHALLENGE)

// A further drill at the building that the player knows. It is entered only when the server has the report.
class TutorialUnlockTroopsChallengeTab : public TutorialScript {
 protected:
  using Card = engine::Ref<features::WidgetAttackOnLevel> ViewAttackOn::*;

  // The card comes as a pointer to member, because the subclasses choose it before any view
  // exists. It is applied to the view once that has opened.
  Routine<> LeadTo(Card card, int introDialogId, int secondDialogId) {
    HoldBase();
    co_await LeaveMap();
    const Spot centre = co_await FlyTo(features::Building::Type::TroopsChallenge);
    overlay->ShowDialog(introDialogId);
    overlay->ShowHand(centre, ArrowDir::Left);
    // Awaited, so the building takes its tap no sooner than a second after the dialog and the hand
    // appear.
    co_await LockInputFor(1);
    co_await overlay->Tap(centre, {320, 220}, ArrowDir::Left);  // the guide's words begin below
    Hud().OnTapTroopsChallenge();
    // Not awaited this time: the lock runs beside the opening screen, while this routine already
    // watches for the dialog to close.
    Run(LockInputFor(1));
    co_await overlay->DialogCloses();

    const auto drills = co_await Opened<ViewAttackOn>();
    // The star in front binds first and yields the view, then the member pointer picks the card.
    // The brackets are needed because the arrow would otherwise bind before the member pointer.
    // The button is kept in a reference, since it is used again after several waits.
    const engine::Ref<engine::Button> enter = (*drills.*card)->btnEnter;
    overlay->ShowDialog(secondDialogId);
    co_await Tap(*enter, {100, 100}, ArrowDir::Left);
    co_await Report();
    enter->click.Raise();
  }
};

class TutorialUnlockTroopsChallengeBattleSoul : public TutorialUnlockTroopsChallengeTab {
  // Hands on the routine of LeadTo() instead of awaiting it, so this function needs no coroutine
  // of its own.
  Routine<> Walk() override {
    return LeadTo(&ViewAttackOn::knightBattle, TUTORIAL_DIALOG_ATTACK_ON_BATTLESOUL_1,
                  TUTORIAL_DIALOG_ATTACK_ON_BATTLESOUL_2);
  }
};
TUTORIAL(TutorialUnlockTroopsChallengeBattleSoul, TUTORIAL_UNLOCK_TROOPS_CHALLENGE_BATTLE_SOUL)

class TutorialUnlockTroopsChallengeGold : public TutorialUnlockTroopsChallengeTab {
  Routine<> Walk() override {
    return LeadTo(&ViewAttackOn::archerBattle, TUTORIAL_DIALOG_ATTACK_ON_STONE_1, TUTORIAL_DIALOG_ATTACK_ON_STONE_2);
  }
};
TUTORIAL(TutorialUnlockTroopsChallengeGold, TUTORIAL_UNLOCK_TROOPS_CHALLENGE_GOLD)

class TutorialUnlockCorpsChallenge : public TutorialUnlockBuilding {
  Routine<> Walk() override {
    co_await Unveil(Building::Type::CorpsChallenge, TUTORIAL_DIALOG_CORPS_CHALLENGE_2);
    Hud().OnTapCorpsChallenge();
    const auto corps = co_await Opened<features::ViewCorps>();
    co_await Say(TUTORIAL_DIALOG_CORPS_CHALLENGE_3);
    const auto first = corps->WidgetCrops.at(0);
    co_await Tap(*first->Collider, {196, 434});
    // The overlay's tap only tells that the player has touched the card. The view's handler is
    // then called directly, with the data of that same card.
    corps->WidgetCropsLevelOnClickEvent(first->Data);
    const auto detail = co_await Opened<features::ViewCorpsDetail>();
    co_await Tap(*detail->BtnStartBattle, {180, 40});
    co_await Report();
    // The detail view runs this routine and nothing awaits it, so the walk ends here while the
    // start of the battle goes on with the view.
    detail->Run(detail->OnTapStartBattle());
  }
};
TUTORIAL(TutorialUnlockCorpsChallenge, TUTORIAL_UNLOCK_CORPS_CHALLENGE)

// No thicket hides this building: it is a ship, and arrives through the air.
class TutorialUnlockCrusadeChallenge : public TutorialUnlockBuilding {
  Routine<> Walk() override {
    HoldBase();
    co_await Say(TUTORIAL_DIALOG_CRUSADE_CHALLENGE_1);
    co_await LeaveMap();
    co_await FlyTo(Building::Type::CrusadeChallenge, WideView);
    const engine::Ref<Building> ship = &BuildingOf(Building::Type::CrusadeChallenge);
    // Runs beside the flight. The handle is kept because Trace() loops without end and has to be
    // stopped from here.
    engine::RoutineRef tracing = Run(Trace(&ship->GetObject()));
    co_await FlyIn(&ship->GetObject());
    FadeNameIn(*ship);
    // The name fades in within half a second, and the sparks follow when 1.8 seconds have passed.
    // With the 0.2 below, the ship gets two seconds before the guide speaks, and the sparks go on
    // into his words.
    co_await engine::Seconds(1.8f);
    PlayEffect(*ship, "FX_upgrade", 4);
    co_await engine::Seconds(0.2f);

    tracing.Stop();  // or the ship would drift from under the pointers
    // Measured now and not taken from FlyTo() above, since the camera has followed the ship in the
    // meantime.
    const Spot centre = SpotOf(*ship);
    overlay->ShowArrow(centre, ArrowDir::Left);
    co_await Introduce(TUTORIAL_DIALOG_CRUSADE_CHALLENGE_2, 1);
    overlay->HideArrow();
    co_await TapBuilding(centre);
    Hud().OnTapCrusadeChallenge();
    const auto crusade = co_await Opened<features::ViewCrusadeChallenge>();
    // An open view may still be loading its stages, and the guide is to speak about them only when
    // they are there. The condition holds its own reference to the view, as it is asked again
    // after this line.
    co_await WaitFor([crusade] { return crusade->LoadOver(); }, "the stages of the crusade");
    co_await Say(TUTORIAL_DIALOG_CRUSADE_CHALLENGE_3);
    co_await Report();
  }

  // The ship borrows place and heading from an object that runs along a route, and gets its own
  // back at the end.
  Routine<> FlyIn(engine::Ref<engine::Object> ship) {
    const engine::Ref<engine::Object> path = features::HomeManager::Instance().walkingPath->Find("Flyship");
    // Both must be read before the first call of follow(), which overwrites them. The berth comes
    // from Position() and goes back through SetPosition(), while the flight sets world positions.
    const Vec3 berth = ship->Position();
    const engine::Quat heading = ship->Rotation();
    // Captures references by value, because the tween calls it in later frames.
    const auto follow = [ship, path] {
      ship->SetWorldPosition(path->WorldPosition());
      ship->SetRotation(path->Rotation());
    };
    const engine::Tween flight = path->Get<engine::Route>()->Restart().OnStep({this, follow});
    // Puts the ship at the start of the route before it becomes visible, or it could show for a
    // moment at its berth.
    follow();
    ship->SetActive(true);
    // The wake hangs on the ship and so flies with it. It stays two seconds longer than the
    // flight, to fade out at the berth.
    engine::Templates::Make("Effects/Home/FX_Flyship_Wake", ship.Get()).Destroy(flight.Seconds() + 2);
    co_await flight;
    ship->SetPosition(berth);
    ship->SetRotation(heading);
  }

  // After a second the camera goes a hundredth of the way to the ship in each frame.
  Routine<> Trace(engine::Ref<engine::Object> ship) {
    co_await engine::Seconds(1);
    while (true) {
      Vec3& target = ui::CameraHandler::Current->TargetPosition;
      // With the ship 100 units away and at rest, the first frame covers 1 unit and the next 0.99.
      // After 100 frames about 37 units remain, so the camera trails softly and never jumps.
      target = engine::Lerp(target, ship->WorldPosition(), 0.01f);
      co_await engine::Frames();
    }
  }
};
TUTORIAL(TutorialUnlockCrusadeChallenge, TUTORIAL_UNLOCK_CRUSADE_CHALLENGE)

}  // namespace tutorial
