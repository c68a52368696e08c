// When a fight starts, the interface hides nobody whom the player must see or tap.
#include <set>

#include "battle/bosses/boss.h"
#include "battle/groups/battle_group_manager.h"
#include "battle/groups/unit_group.h"
#include "battlefield/bars/health_bar.h"
#include "battlefield/bars/troop_health_bar.h"
#include "battlefield/camera/battle_camera_handler.h"
#include "battlefield/figures/vis_unit.h"
#include "battlefield/flow/replay_file.h"
#include "battlefield/preparation/battle_prepare_manager.h"
#include "data/tables/PlayModeAttackOn.h"
#include "data/tables/texts_battle.h"
#include "engine/widgets/interface.h"
#include "tests/battle/survey/lineups.h"
#include "tests/battle/survey/trial.h"
#include "tests/battlefield/hud/hud_test.h"
#include "tests/battlefield/screen.h"

namespace battlefield {
namespace {

using engine::Interface;
using engine::Vec3;

// A fixture that turns world positions into interface coordinates and asks which part of the
// fight's interface lies over them. HiddenBy answers for a single point, HiddenBadge asks it for
// the heroes' medals, and ExpectArmyInSight for the feet and heads of the units. The helpers read
// the camera and the bars as they are at that moment, so a test has to step the game before it
// asks again.
class ClearField : public HudTest {
 protected:
  // Goes from the world through the main camera to the screen and from there to the interface's
  // coordinates, the space in which the safe area and the bounds of the parts are compared.
  static engine::Vec2 Seen(Vec3 place) {
    return Interface::FromScreen(engine::Vec2(engine::Camera::Main()->WorldToScreen(place)));
  }
  // Names the parts of the interface that cover a place of the world, or the screen's edge if it lies beyond that.
  static std::string HiddenBy(Vec3 place) {
    const engine::Vec2 at = Seen(place);
    // The edge comes before the parts, so a point outside the safe area is reported as "the edge"
    // even if a button reaches over it.
    if (!Interface::Root()->SafeArea().Contains(at)) return "the edge";
    const BattleStartHud& hud = Fight();
    // The bounds are taken relative to the root, to match the point. The first part in this order
    // that contains it is named, and an empty string means that the point is in sight.
    for (engine::Object* part :
         {&hud.troopHealthBar->GetObject(), &hud.skillPointList->GetObject(), &hud.ButtonPause->GetObject(),
          &hud.ChangeSpeed->GetObject(), &hud.ButtonAutoBattle->GetObject()})
      if (engine::BoundsBelow(*part, &Interface::Root()->GetObject()).Contains(at)) return part->name;
    return "";
  }
  // The last usable cells are the lowest on the screen.
  static void SendToTheRear(size_t groups = 5) {
    // Goes backwards from the end of the list, so the first group gets the last enabled cell, the
    // second the one before it, and so on. There must be at least as many enabled cells as groups
    // to move.
    auto& cells = BattleRun::Data().battlePrepareGrid.Cells;
    const std::vector<battle::UnitGroup*> army = battle::BattleGroupManager::FindUnitGroup(battle::Side::Player);
    size_t goal = cells.size();
    for (const battle::UnitGroup* group : army | std::views::take(groups)) {
      do --goal;
      while (cells[goal].disabled);
      // Looked up afresh for each group, because an earlier swap may have moved this one out of
      // the cell where it stood.
      const int from = std::ranges::find(cells, group, &BattlePrepareManager::Cell::group)->id;
      // A group that already stands in its goal stays there. Otherwise the two cells trade places,
      // so whoever held the goal is not lost.
      if (from != cells[goal].id) BattlePrepareManager::Instance().SwapSlot(from, cells[goal].id);
    }
  }
  // Starts the fight, and waits until the camera has come to rest over the army.
  void StartAndSettle() {
    StartFight();
    Steps(16);
  }
  // From the first moment at which the fight's bars are seen until the camera rests.
  void ExpectArmyInSightFromTheCountdownOn() {
    constexpr int CountdownAndFlight = 66;  // steps
    // The manager's existence is asked first, since Fight() is only of use once the interface is
    // there.
    ASSERT_TRUE(Until([] { return BattleGUIManager::IsExist() && IsShown(Fight()); }));
    for (int step = 1; step <= CountdownAndFlight; ++step) {
      SCOPED_TRACE(fmt::format("step {}", step));
      Steps(1);
      // A fatal assertion leaves only the function it stands in. This wrapper ends the loop at the
      // first bad step, which would otherwise be reported again for each of the steps that follow.
      ASSERT_NO_FATAL_FAILURE(ExpectArmyInSight());
    }
  }
  // Takes the first enemy that is a boss. The result of the search is dereferenced unchecked, so
  // it may be called only in levels that have one.
  static battle::Unit& FindBoss() {
    const auto& units = battle::BattleObjectManager::FindUnit(battle::Side::Ai);
    return **std::ranges::find_if(units, [](auto* unit) { return dynamic_cast<battle::Boss*>(unit); });
  }
  // Returns a description of the first living hero whose medal is covered, or an empty string. It
  // gives text and does not fail by itself, so that WholeFight can put up with a medal that is
  // covered for a moment.
  static std::string HiddenBadge() {
    for (const battle::Hero* hero : battle::BattleObjectManager::FindHero(battle::Side::Player)) {
      if (hero->IsDead()) continue;
      // A cast to a reference throws if the bar is of another type, so a hero with a different bar
      // ends the test with an exception and is not passed over.
      const auto& bar = dynamic_cast<const HeroHealthBar&>(*VisObject::Of(hero)->GetHealthBar());
      const std::string hider = HiddenBy(bar.medal->WorldPosition());
      if (!hider.empty()) return fmt::format("hero {} is behind {}", hero->RID, hider);
    }
    return "";
  }
  static void ExpectBadgesInSight() { ASSERT_EQ(HiddenBadge(), ""); }
  static void ExpectArmyInSight() {
    for (const battle::Unit* unit : battle::BattleObjectManager::FindUnit(battle::Side::Player)) {
      const VisObject& view = *VisObject::Of(unit);
      const Vec3 feet = view.WorldPosition(), head = feet + Vec3(0, view.Height(), 0);
      // The two answers are joined, so the result is empty only if both the feet and the head are
      // in sight. A failure shows what covers either of them.
      ASSERT_EQ(HiddenBy(feet) + HiddenBy(head), "") << "hero " << unit->Group->Data().HeroType;
    }
  }
};

// The ratios of width to height are about 1.78, 1.33 and 2.17, so both a nearly square and a very
// wide picture are covered.
constexpr std::pair<int, int> Screens[] = {{1136, 640}, {1024, 768}, {2340, 1080}};

TEST_F(ClearField, ArmiesInTheRearAreInSightOnEveryScreenFromTheCountdownOn) {
  Own(5);
  for (const auto& [width, height] : Screens) {
    const Screen screen(width, height);
    // In 802 one group is far behind the others.
    for (const auto& [level, groupsInTheRear] : {std::pair(104, 5), {802, 1}, {915, 5}, {1015, 5}, {1115, 5}}) {
      SCOPED_TRACE(fmt::format("level {} at {}x{}", level, width, height));
      OpenLevel({.LevelId = level});
      SendToTheRear(size_t(groupsInTheRear));
      // StartAndSettle would pass over the first sixteen steps, and these have to be checked here
      // too.
      Manager().StartBattle();
      // A fatal failure in there returns only from the helper, so the remaining levels and screens
      // are still tried.
      ExpectArmyInSightFromTheCountdownOn();
    }
  }
}

TEST_F(ClearField, AReplayOpensOverTheArmyToo) {
  Own(5);
  OpenLevel({.LevelId = 915});
  SendToTheRear();
  StartFight();
  SaveReplay(folder / "replay.json");
  // The replay has to be in place before the battle scene is loaded. The wait for IsReplay then
  // makes sure that the bars being checked are not those of the fight just recorded.
  BattleSceneInitializer::Replay = LoadReplay(folder / "replay.json");
  engine::Engine::Run(engine::Scenes::Load("battle_Field"));
  ASSERT_TRUE(Until(BattleRun::IsReplay));
  ExpectArmyInSightFromTheCountdownOn();
}

TEST_F(ClearField, TheCameraFollowsUntilThePlayerMovesIt) {
  Own(5);
  enum class Hand { None, Drag, Pinch };
  for (const Hand hand : {Hand::None, Hand::Drag, Hand::Pinch}) {
    SCOPED_TRACE(int(hand));
    OpenLevel({.LevelId = 915});
    SendToTheRear();
    StartAndSettle();
    BattleCameraHandler& camera = *BattleCameraHandler::Find();
    if (hand == Hand::Drag) camera.MoveToOffset(12, 0);
    if (hand == Hand::Pinch) camera.ZoomInAndOut(120, engine::Camera::Main()->PictureSize() / 2.0f);
    // Taken after the drag or pinch, so that the movement of the hand itself does not count.
    const Vec3 target = camera.TargetPosition;
    Steps(140);
    // Both sides are truth values: without a hand the target must have moved on with the army, and
    // after a drag or a pinch it must be exactly where the player left it.
    EXPECT_EQ(camera.TargetPosition == target, hand != Hand::None);
  }
}

TEST_F(ClearField, ADeadSoldierWhoFliesAtTheViewerDoesNotTakeTheCameraAlong) {
  Own(5);
  OpenLevel({.LevelId = 915});
  StartAndSettle();
  BattleCameraHandler& camera = *BattleCameraHandler::Find();
  for (int second = 0; second < 4; ++second) {
    for (battle::Unit* unit : std::vector(battle::BattleObjectManager::FindUnit(battle::Side::Player))) {
      if (unit->IsHero() || unit->IsDead()) continue;
      // Far more damage than a soldier can bear, so that in each round one living soldier who is
      // no hero dies and is thrown at the viewer.
      unit->MadeDamage(battle::DebugDamageSource(), 1'000'000, true, false);
      VisUnit::Of(unit)->FlyToCamera();
      break;
    }
    for (int step = 0; step < 25; ++step) {
      const Vec3 before = camera.TargetPosition;
      Steps(1);
      // The limit of one world unit holds for a single step. The camera may still drift with the
      // living army, but a jump towards the flying body would exceed it.
      ASSERT_LT(glm::distance(before, camera.TargetPosition), 1) << "second " << second;
      ASSERT_NO_FATAL_FAILURE(ExpectBadgesInSight());
    }
  }
}

TEST_F(ClearField, ABossWhoLeapsDoesNotTakeTheCameraAlong) {
  Own(5);
  OpenLevel({.LevelId = 420});
  StartAndSettle();
  BattleCameraHandler& camera = *BattleCameraHandler::Find();
  // The height is set directly, so the test need not wait for the boss to leap by himself. A
  // camera that took up those 60 units would break the limit below.
  FindBoss().AirHeight = 60;
  for (int step = 0; step < 25; ++step) {
    const Vec3 before = camera.TargetPosition;
    Steps(1);
    ASSERT_LT(glm::distance(before, camera.TargetPosition), 1) << "step " << step;
  }
}

TEST_F(ClearField, ABossShowsWhatHeIsWindingUp) {
  Own(5);
  for (const auto& [width, height] : Screens) {
    const Screen screen(width, height);
    for (const int level : {420, 720, 920, 1120}) {
      SCOPED_TRACE(fmt::format("level {} at {}x{}", level, width, height));
      OpenLevel({.LevelId = level});
      StartAndSettle();
      battle::Unit& boss = FindBoss();
      battle::Show(battle::cue::CastStrip{&boss, LOC_BOSS_CAST_ROAR, 0.5f});
      // The boss fights at the upper edge of the view.
      for (const float farther : {0, 12}) {
        // The first pass checks the view as it settled, the second after a shift by 12 on both
        // axes. The step after it lets the bar follow the camera before its place is read.
        BattleCameraHandler::Find()->MoveToOffset(-farther, -farther);
        Step();
        const auto& bar = dynamic_cast<BossHealBar&>(*VisObject::Of(&boss)->GetHealthBar());
        EXPECT_EQ(HiddenBy(bar.skillName->GetObject().WorldPosition()), "");
        EXPECT_EQ(HiddenBy(bar.skillProgress->GetObject().WorldPosition()), "");
      }
    }
  }
}

// Whole fights, as the player sees them who only looks on.
class WholeFight : public ClearField, public testing::WithParamInterface<std::pair<int, int>> {
 protected:
  // The player's army has the recommended power.
  void Watch(int level) {
    constexpr float FrameSeconds = 0.08f, LongestHidden = 0.5f, LongestFight = 240;
    // With frames of 0.08 seconds the target may move less than 4 units and the distance change by
    // less than 8 in each frame.
    constexpr float FastestTurn = 50, FastestZoom = 100;  // world units a second
    // Seeded with the level, so a level is fought by the same heroes in every run and a failure
    // can be repeated.
    core::LCG random(level);
    state::GameData::Init();
    GameData::Player.AccountId = "player";
    // The map is read before the level opens, because its hero limit and recommended power decide
    // the army that must be enlisted by then.
    battle::BattleMapJsonData map = battle::BattleMapJsonData::Read(battle::MapFileOf(level));
    const std::vector<int> heroes = battle::PickHeroes(map.MaxFightingHeroNum, battle::EArmyType::None, random);
    battle::Lineup::OfPower(heroes, map.FightPower, battle::Raised::AsPlayer).Enlist();
    OpenLevel({.LevelId = level});
    StartFight();
    Manager().SetAutomaticBattle(true);

    BattleCameraHandler& camera = *BattleCameraHandler::Find();
    float hidden = 0;
    // A fight that lasts longer than the limit is simply left; that is no failure.
    for (float passed = 0; passed < LongestFight && State() == EBattleState::Battle; passed += FrameSeconds) {
      const Vec3 target = camera.TargetPosition;
      const float distance = camera.Distance();
      Step(FrameSeconds);
      const std::string badge = HiddenBadge();
      // Counts frames in a row and starts again at 0 once all medals are seen. Six covered frames
      // make 0.48 seconds and pass, the seventh makes 0.56 and fails. Different heroes who are
      // covered one after another add to the same count.
      hidden = badge.empty() ? 0 : hidden + FrameSeconds;
      ASSERT_LE(hidden, LongestHidden) << "level " << level << ", second " << passed << ": " << badge;
      ASSERT_LT(glm::distance(target, camera.TargetPosition), FastestTurn * FrameSeconds)
          << "level " << level << ", second " << passed;
      ASSERT_LT(std::abs(distance - camera.Distance()), FastestZoom * FrameSeconds)
          << "level " << level << ", second " << passed;
    }
  }
};
INSTANTIATE_TEST_SUITE_P(Screens, WholeFight, testing::ValuesIn(Screens));

TEST_P(WholeFight, KeepsTheHeroesInSight) {
  const Screen screen(GetParam().first, GetParam().second);
  for (const int level : {104, 720, 803, 920, 1118, 11201}) Watch(level);
}

// For whoever changes the camera: takes some minutes for each screen, and names every fight that fails.
TEST_P(WholeFight, DISABLED_KeepsTheHeroesInSightOnEveryMap) {
  const Screen screen(GetParam().first, GetParam().second);
  // A set, because several rows may name the same level.
  std::set<int> drills;  // which take only one kind of troops
  for (const auto& [id, row] : data::PlayModeAttackOnCsvData::Data)
    drills.insert(row.MapLevel1.begin(), row.MapLevel1.end());
  for (const int level : battle::LevelsWithEnemies())
    if (!drills.contains(level)) Watch(level);
}

}  // namespace
}  // namespace battlefield
