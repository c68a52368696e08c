/*
 * Plays the placing of troops before a battle as a player does, by sending finger events at points
 * of the map, and checks what comes of it. The tests open a field, wait until the troops have
 * arrived, then tap and drag between numbered cells. They read the outcome from the preparation
 * manager, the slots in the battle's map data, the drawn paths and the objects in the scene. The
 * last three tests call the drag operator, the zone and the grid mesh directly.
 */
#include "battle/groups/battle_group_manager.h"
#include "battle/groups/unit_group.h"
#include "battle/map/map_helper.h"
#include "battle/run/battle_preparation.h"
#include "battle/setup/map_data.h"
#include "battlefield/preparation/battle_prepare_manager.h"
#include "battlefield/preparation/markers/widget_group_flag.h"
#include "battlefield/preparation/preparation_input.h"
#include "battlefield/preparation/zones/drag_group_operator.h"
#include "battlefield/preparation/zones/formation_grid_mesh.h"
#include "battlefield/preparation/zones/vis_battle_prepare_zone.h"
#include "data/tables/MapLevel.h"
#include "tests/battlefield/battle_test.h"
#include "ui/sound/sfx_manager.h"

namespace battlefield {
namespace {

using battle::BattleGroupManager;
using battle::Side;
using battle::UnitGroup;
using core::FVector2;
using engine::Scenes;
using FingerEvent = engine::InputEvent::Kind;

// Riders, spears and riders stand opposite the player's five troops.
class PreparationTest : public BattleTest {
 protected:
  // This is the hero type. It also appears in the name of the group's object, "group_100".
  static constexpr int Spears = 100;

  void Prepare() {
    OpenOffline();
    AwaitTroops();
  }
  // Has to come before the first tap, because a group that is still arriving cannot be selected.
  void AwaitTroops() {
    const auto hasArrived = [](const UnitGroup* group) { return BattlePrepareManager::HasArrived(*group); };
    ASSERT_TRUE(Until([&] { return std::ranges::all_of(OwnGroups(), hasArrived); }));
  }

  static BattlePrepareManager& Preparation() { return BattlePrepareManager::Instance(); }
  static const std::vector<UnitGroup*>& OwnGroups() { return BattleGroupManager::FindUnitGroup(Side::Player); }
  // The hero must be among the player's groups, since the result of the search is dereferenced as
  // it is.
  static UnitGroup& GroupOf(int hero) {
    return **std::ranges::find(OwnGroups(), hero, [](const UnitGroup* group) { return group->Data().HeroType; });
  }
  static UnitGroup& Shooters() { return **std::ranges::find_if(OwnGroups(), &UnitGroup::IsLongRange); }
  static battle::BattleGroup& Enemy(int index) { return *BattleGroupManager::Find(Side::Ai).at(index); }
  // Null when the group has no path, which the tests use as a yes or no.
  static GroupBattleStartMovingPath* PathOf(const UnitGroup& group) {
    return GroupBattleStartMovingPathManager::Instance().FindPathStrip(group.Id);
  }
  static FVector2 Middle(int cell) { return BattlePrepareManager::CellOf(cell).range.CenterPosition(); }
  // Asks the map data and not the group itself, so that ExpectOn can compare the two. The result
  // is -1 if no troop of the player has this hero type.
  static int SlotOf(const UnitGroup& group) {
    const battle::MapData& map = battle::BattleRun::Data();
    for (const battle::BattleTroopData& troop : map.GetTroopDataOnSlot(Side::Player))
      if (troop.Param.HeroType == group.Data().HeroType) return map.GetBattleSlotId(troop.Id, Side::Player);
    return -1;
  }
  // A move has to reach three places: the slot in the map data, the group noted at the cell, and
  // the group's own position, which may be off by less than one unit.
  static void ExpectOn(const UnitGroup& group, int cell) {
    EXPECT_EQ(SlotOf(group), cell);
    EXPECT_EQ(BattlePrepareManager::CellOf(cell).group, &group);
    EXPECT_LT((group.MapPos() - BattlePrepareManager::CellOf(cell).GroupPosition()).Magnitude().ToFloat(), 1);
  }
  static int Count(const std::string& name) {
    int count = 0;
    Preparation().GetObject().Visit([&](const engine::Object& object) { count += object.name == name; });
    return count;
  }

  // The screen point is worked out with the camera as it stands now, so the same map position
  // still hits its cell after the camera has moved. The step lets the event be handled before the
  // next one is sent.
  void Finger(FingerEvent kind, FVector2 mapPos, int finger = 0) {
    const engine::Vec2 at = engine::Camera::Main()->WorldToScreen(battle::MapHelper::MapToWorld(mapPos));
    engine::Input::Send({.kind = kind, .touch = finger, .position = at});
    Step();
  }
  // The half second gives groups that change places time to get there before ExpectOn measures
  // them.
  void TapCell(int cell) {
    Finger(FingerEvent::Press, Middle(cell));
    Finger(FingerEvent::Release, Middle(cell));
    Pass(0.5f);
  }
  // Drags a finger along these places and leaves it down.
  void Pull(const std::vector<FVector2>& way) {
    // Every leg is split into eight moves, so a leg of 16 units advances 2 units at a time. The
    // vector is multiplied by i before it is divided by 8; i / 8 in brackets would be a whole
    // number and stay 0 up to the last move.
    Finger(FingerEvent::Press, way[0]);
    for (size_t leg = 1; leg < way.size(); ++leg)
      for (int i = 1; i <= 8; ++i) Finger(FingerEvent::Move, way[leg - 1] + (way[leg] - way[leg - 1]) * i / 8);
  }
  void Drag(const std::vector<FVector2>& way) {
    Pull(way);
    Finger(FingerEvent::Release, way.back());
    Pass(0.5f);
  }
};

TEST_F(PreparationTest, TapsSelectMoveAndSwap) {
  Prepare();
  std::vector<int> sounds;
  ui::SFXManager::Instance().played.Add(&Preparation(), [&](int sound) { sounds.push_back(sound); });
  UnitGroup& spears = GroupOf(Spears);
  UnitGroup& shooters = Shooters();
  const int first = SlotOf(spears), second = SlotOf(shooters);
  Picture("preparation_rest");

  // The first tap selects and a second one on the same cell takes the selection back, with one
  // sound for each of the two.
  TapCell(first);
  EXPECT_EQ(Preparation().SelectedCell(), first);
  EXPECT_EQ(Count("hintCounters"), 2);
  EXPECT_EQ(Count("hintCountered"), 0);
  TapCell(first);
  EXPECT_EQ(Count("hintCounters"), 0);
  EXPECT_THAT(sounds, testing::ElementsAre(73, 74));

  // A tap on an enemy's cell drops the selection and moves nothing.
  TapCell(first);
  TapCell(12);  // the enemy's
  EXPECT_FALSE(Preparation().SelectedCell());
  ExpectOn(spears, first);

  // With a group selected, a tap on an empty cell moves it there and leaves its old cell without a
  // group.
  TapCell(first);
  TapCell(20);
  ExpectOn(spears, 20);
  EXPECT_EQ(BattlePrepareManager::CellOf(first).group, nullptr);

  // The spears get a path here so that the swap below can show that changing cells deletes it.
  Drag({Middle(20), Middle(15)});
  ASSERT_TRUE(PathOf(spears));
  // The hints follow the selected group: the spears had 2 and 0, the shooters have 1 and 2.
  TapCell(second);
  EXPECT_EQ(Count("hintCounters"), 1);
  EXPECT_EQ(Count("hintCountered"), 2);
  Picture("preparation_selected");
  TapCell(20);
  ExpectOn(spears, second);
  ExpectOn(shooters, 20);
  EXPECT_FALSE(PathOf(spears));
  EXPECT_FALSE(Preparation().SelectedCell());
}

TEST_F(PreparationTest, ADragDrawsAPathOverThePlayersOwnCellsAndDropsTheSelection) {
  Prepare();
  UnitGroup& spears = GroupOf(Spears);
  const int cell = SlotOf(spears), other = SlotOf(Shooters());
  // Something has to be selected first, or the check after the drag would prove nothing.
  TapCell(other);
  Pull({Middle(cell), Middle(28), Middle(other)});
  Pass(0.4f);
  Picture("preparation_drag");
  // The finger is lifted on a cell that the shooters hold. Two taps would swap the groups, but a
  // drag leaves both where they are and only draws.
  Finger(FingerEvent::Release, Middle(other));
  EXPECT_FALSE(Preparation().SelectedCell());
  ExpectOn(spears, cell);
  ExpectOn(Shooters(), other);
  ASSERT_TRUE(PathOf(spears));
  EXPECT_LT((PathOf(spears)->ConvertToPointList().back() - Middle(other)).Magnitude().ToFloat(), 3);
}

TEST_F(PreparationTest, AGroupMarchesAlongItsPathToTheEnemyAtItsEnd) {
  Prepare();
  const int target = Enemy(0).Id;
  const FVector2 detour = Middle(32);
  Preparation().SwapSlot(SlotOf(GroupOf(Spears)), 30);  // a target that is in sight would be attacked at once
  // The finger stays down after this, so that the picture shows an unfinished path and the next
  // moves continue it.
  Pull({Middle(30), detour, Middle(20), Middle(10)});
  Picture("preparation_drawing");
  Finger(FingerEvent::Move, Enemy(2).GroupCenter());  // the finger passes over the nearer enemy
  Finger(FingerEvent::Release, Enemy(2).GroupCenter());
  // The path keeps the first enemy that it met as its target, although the finger is lifted over
  // another.
  ASSERT_TRUE(PathOf(GroupOf(Spears))->TargetGroup());
  EXPECT_EQ(PathOf(GroupOf(Spears))->TargetGroup()->Id, target);
  EXPECT_TRUE(Scenes::FindTag("AttackMarks")->Children().size());

  StartFight();
  Picture("preparation_flags");
  // The cells and the drawn paths belong to the preparation and are gone once the fight runs,
  // while the flags stay until it is decided.
  EXPECT_FALSE(Scenes::Find("cell_22"));
  EXPECT_FALSE(Scenes::Find("GroupMovePath"));
  EXPECT_EQ(Scenes::FindAll<WidgetGroupFlag>().size(), 3u);
  // Coming within 4 units of the detour shows that the group follows the line and doesn't walk
  // straight to its target.
  EXPECT_TRUE(Until([&] { return (GroupOf(Spears).MapPos() - detour).Magnitude() < 4; }));
  EXPECT_EQ(GroupOf(Spears).PerferredTarget, BattleGroupManager::Find(target));
  FightToDecision();
  EXPECT_TRUE(Scenes::FindAll<WidgetGroupFlag>().empty());
}

TEST_F(PreparationTest, APathEndsAtTheBorderAndShootersGetAnArc) {
  Prepare();
  const FVector2 start = Middle(SlotOf(GroupOf(Spears)));
  // Three units are too short for a path, so the list holds just the place where the group stands.
  Drag({start, start + FVector2(3, 0)});
  EXPECT_EQ(PathOf(GroupOf(Spears))->ConvertToPointList(), std::vector{GroupOf(Spears).MapPos()});
  // The finger goes down to the border and then on to an enemy. The path has ended at the border
  // by then, so it gets no target.
  Drag({start, {start.X, 1}, Enemy(0).GroupCenter()});
  EXPECT_TRUE(PathOf(GroupOf(Spears))->HasEnded());
  EXPECT_FALSE(PathOf(GroupOf(Spears))->TargetGroup());
  EXPECT_NEAR(PathOf(GroupOf(Spears))->ConvertToWorldPointList().back().y, 7.5, 0.6);

  // The way over cell 17 leaves no trace: a shooter's path consists of its own place and the
  // target's centre.
  Drag({Middle(SlotOf(Shooters())), Middle(17), Enemy(1).GroupCenter()});
  EXPECT_EQ(PathOf(Shooters())->ConvertToPointList(), (std::vector{Shooters().MapPos(), Enemy(1).GroupCenter()}));
  EXPECT_GT(PathOf(Shooters())->arcStrip->Line().TotalLength(), 20);
  Picture("preparation_arc");
  EXPECT_THROW(PathOf(Shooters())->ChangeStyle(EArrowStripStyle::None), std::runtime_error);
}

TEST_F(PreparationTest, TheArrangementPlacesEverybodyAndOnlyTheShootersPathsCount) {
  Prepare();
  // A selection is made first to show that the arrangement drops it together with its hints.
  TapCell(SlotOf(Shooters()));
  Preparation().AutoArrangeHeroes();
  Pass(0.5f);
  Picture("preparation_arranged");
  EXPECT_FALSE(Preparation().SelectedCell());
  EXPECT_EQ(Count("hintCountered"), 0);
  battle::StartPaths paths;
  GroupBattleStartMovingPathManager::Instance().AddStartPaths(paths);
  for (const UnitGroup* group : OwnGroups()) {
    // The cell comes from SlotOf itself, so what is tested here is that the cell's group and the
    // position agree with the map data.
    ExpectOn(*group, SlotOf(*group));
    EXPECT_EQ(paths.contains(group->Id), group->IsLongRange);
    if (group->IsLongRange) EXPECT_NE(paths[group->Id].TargetGroupId, -1);
  }
  // Five cells make a row, so the division gives 4 for the cells 20 to 24.
  EXPECT_EQ(SlotOf(GroupOf(Spears)) / 5, 4) << "in front";
}

TEST_F(PreparationTest, AGroupThatLeavesTakesItsMarksAlongAndOneThatArrivesCannotBeMovedYet) {
  Prepare();
  const int cell = SlotOf(GroupOf(Spears));
  // The finger is still down when the group is removed. The move and the release that follow must
  // neither fail nor bring the path back.
  Pull({Middle(cell), Middle(15)});
  battle::BattlePreparation::RemoveStartBattleGroup(Spears);
  Finger(FingerEvent::Move, Middle(20));
  Finger(FingerEvent::Release, Middle(20));
  Pass(1.5f);
  EXPECT_FALSE(Scenes::Find("group_100"));
  EXPECT_FALSE(Scenes::Find("GroupMovePath"));
  EXPECT_EQ(Count("hintCounters"), 0);

  // The group's object exists at once, but the tap is ignored until the group has arrived.
  battle::BattlePreparation::AddStartBattleGroup(battle::BattleRun::Data().GetTroopData(Spears, Side::Player), cell);
  EXPECT_TRUE(Scenes::Find("group_100"));
  TapCell(cell);
  EXPECT_FALSE(Preparation().SelectedCell());
  AwaitTroops();
  TapCell(cell);
  EXPECT_EQ(Preparation().SelectedCell(), cell);

  Manager().Restart();
  AwaitField();
  EXPECT_FALSE(Preparation().SelectedCell());
  // Exactly one of each, so a restart doesn't leave the old cells and enemies beside the new ones.
  EXPECT_EQ(Count("cell_22"), 1);
  EXPECT_EQ(Count("enemy_1"), 1);
}

TEST_F(PreparationTest, NoButtonCoversTheMiddleOfAUsableCell) {
  Prepare();
  for (const auto& cell : battle::BattleRun::Data().battlePrepareGrid.Cells) {
    if (cell.disabled) continue;
    // The spears stand wherever the last round has put them, so their slot is read anew. On their
    // own cell the second tap merely deselects them, and the check still holds.
    TapCell(SlotOf(GroupOf(Spears)));
    TapCell(cell.id);
    EXPECT_EQ(SlotOf(GroupOf(Spears)), cell.id);
  }
}

TEST_F(PreparationTest, ASecondFingerPinchesAndEndsThePath) {
  Prepare();
  const int cell = SlotOf(GroupOf(Spears));
  // The first finger rests on its path while the second one comes down and moves. Later the first
  // is lifted, and the second stays down.
  Pull({Middle(cell), Middle(20)});
  const engine::Vec3 before = engine::Camera::Main()->GetObject().WorldPosition();
  Finger(FingerEvent::Press, Middle(23), 1);
  for (const int to : {24, 29}) Finger(FingerEvent::Move, Middle(to), 1);
  Finger(FingerEvent::Release, Middle(20));
  EXPECT_NE(engine::Camera::Main()->GetObject().WorldPosition(), before);
  EXPECT_FALSE(Preparation().SelectedCell());
  ExpectOn(GroupOf(Spears), cell);
}

TEST_F(PreparationTest, BeforePathsAreUnlockedADragFromAGroupMovesTheCamera) {
  LogIn();
  Enter({.LevelId = 101});
  AwaitTroops();
  // Takes whichever group comes first, as this level is entered with other troops than the offline
  // field.
  UnitGroup& group = *OwnGroups().at(0);
  const int cell = SlotOf(group);
  const engine::Vec3 before = engine::Camera::Main()->GetObject().WorldPosition();
  // The same gesture would draw a path if paths were unlocked. Here it has to shift the camera by
  // more than 5 units and leave the group alone.
  Drag({Middle(cell), Middle(cell) + FVector2(-20, 0)});
  EXPECT_GT(glm::distance(engine::Camera::Main()->GetObject().WorldPosition(), before), 5);
  ExpectOn(group, cell);
  EXPECT_FALSE(PathOf(group));
}

TEST_F(PreparationTest, TheRingRefusesPathsAtOnceAndItsDefendersRememberEveryMove) {
  Prepare();
  // Set after the field is open, so the troops and cells stay those of the usual field and the
  // level decides just what is allowed.
  battle::startByHomeData.LevelId = data::ERId::LEVEL_GUILD_ARENA_DEFENDER;
  UnitGroup& spears = GroupOf(Spears);
  const int cell = SlotOf(spears);
  const engine::Vec3 before = engine::Camera::Main()->GetObject().WorldPosition();
  Pull({Middle(cell), Middle(16)});
  // The message has to be there while the finger is still down.
  EXPECT_THAT(Seen(), testing::HasSubstr(Str(data::ERId::LOC_PAN_MSG_RED_FEEDBACK_GUILD_BATTLE)));
  Finger(FingerEvent::Release, Middle(16));
  // A refused path doesn't turn into a camera drag either, unlike one that is not unlocked yet.
  EXPECT_EQ(engine::Camera::Main()->GetObject().WorldPosition(), before);
  EXPECT_FALSE(PathOf(spears));
  ExpectOn(spears, cell);

  // Looks the spears up in the stored lineup at each call, and gives -1 if they are not in it.
  // Moves by tap and by arrangement both have to show up there.
  const auto storedCell = [] {
    const auto& lineup = battle::BattlePreparation::GuildArenaDefenderLineup(1);
    const auto hero = std::ranges::find(lineup, Spears, &state::FightHeroData::Id);
    return hero != lineup.end() ? hero->Pos : -1;
  };
  TapCell(cell);
  TapCell(25);
  EXPECT_EQ(storedCell(), 25);
  Preparation().AutoArrangeHeroes();
  EXPECT_EQ(storedCell(), SlotOf(spears));
}

TEST_F(PreparationTest, TheLessonAnswersOnItsOwnCellOnly) {
  Prepare();
  Preparation().SwapSlot(SlotOf(GroupOf(Spears)), BattlePreparationTutorialHandler::LessonCell);
  auto& input = ui::PlayerInputHandler::Instance();
  input.ChangeHandler(ui::EInputOperatorHandlerKind::TutorialBattlePreparation);
  // The cast throws if the handler that was just chosen is of another type.
  auto& lesson = dynamic_cast<BattlePreparationTutorialHandler&>(*input.handler);
  std::string heard;
  // The words record order and state: "begin" is written if the path doesn't exist yet when the
  // event comes, "late" if it does. "begin end" therefore means one event of each kind, in this
  // order, and the second with the spears' own path.
  lesson.OnDrawPathBegin.Add(&input, [&] { heard += PathOf(GroupOf(Spears)) ? "late " : "begin "; });
  lesson.OnDrawPathComplete.Add(&input, [&](auto& path) { heard += &path == PathOf(GroupOf(Spears)) ? "end" : "?"; });
  // This drag starts on the shooters' cell, outside the lesson, and must add nothing to what is
  // heard.
  Drag({Middle(SlotOf(Shooters())), Middle(17)});
  Drag({Middle(28), Middle(18)});
  EXPECT_EQ(heard, "begin end");
  EXPECT_FALSE(PathOf(Shooters()));
  EXPECT_THROW(Preparation().battlePrepareGrid->Dehighlight(3), std::runtime_error);
}

TEST_F(PreparationTest, BossesAndTowersHaveIndicatorsToo) {
  for (const std::string map : {"110", "1004"}) {
    OpenOffline("Map/BattleMap/" + map);
    AwaitTroops();
    TapCell(SlotOf(*OwnGroups().at(0)));
    Picture("preparation_" + map);
    // Compares both ways, so an ordinary enemy with a boss mark fails as well as a boss without
    // one.
    for (const battle::BattleGroup* enemy : BattleGroupManager::Find(Side::Ai))
      EXPECT_EQ(Preparation().GetSelectedBox(*enemy)->bossMarkSprite->Running(), enemy->Data().IsBoss);
  }
}

// Three engines stand in a ring that has room for seven.
TEST_F(PreparationTest, AnEnemysFlagStandsByItsMembersAndOnTheScreen) {
  OpenOffline("Map/BattleMap/1220");
  AwaitTroops();
  Pass(3);
  const engine::Camera& camera = *engine::Camera::Main();
  for (const battle::BattleGroup* enemy : BattleGroupManager::Find(Side::Ai)) {
    const engine::Vec3 icon = Preparation().GetSelectedBox(*enemy)->armyTypeSprite->GetObject().WorldPosition();
    // Leaves a margin of 3 percent: in a picture 1000 pixels high the icon has to lie below 970.
    EXPECT_LT(camera.WorldToScreen(icon).y, camera.PictureSize().y * 0.97f);
  }
}

TEST_F(PreparationTest, AGroupCanBeCarriedFreelyUpToTheEdgeOfTheMap) {
  Prepare();
  UnitGroup& spears = GroupOf(Spears);
  const FVector2 start = spears.MapPos();
  const auto onScreen = [](FVector2 pos) {
    return engine::Vec2(engine::Camera::Main()->WorldToScreen(battle::MapHelper::MapToWorld(pos)));
  };
  // The operator is built by hand for finger 0, with the point on the screen where the finger goes
  // down.
  DragGroupOperator carry(0, onScreen(start), spears);
  const auto carryTo = [&](FVector2 place) {
    Finger(FingerEvent::Move, place);
    // The second argument is empty, so the new place has to come from the move that was sent just
    // before.
    carry.OnDrag(0, {});
  };
  // Without this the usual handler would react to the same finger events.
  ui::PlayerInputHandler::Instance().ChangeHandler(ui::EInputOperatorHandlerKind::None);
  Finger(FingerEvent::Press, start);
  carryTo(start + FVector2(-12, 5));
  EXPECT_LT((spears.MapPos() - start - FVector2(-12, 5)).Magnitude().ToFloat(), 0.1f);
  // The finger goes far beyond the map, but the lower edge of the group's bounds stops at 0.
  carryTo({start.X, -50});
  EXPECT_NEAR(battle::PrepareGroup(spears).BoundingBottomLeft().Y.ToFloat(), 0, 0.1f);
}

TEST_F(PreparationTest, AZoneCountsTheFootprintsOnIt) {
  Prepare();
  UnitGroup& spears = GroupOf(Spears);
  const battle::CellRange footprint = battle::PrepareGroup(spears).BoundingCellRange();
  const battle::CellCoord corner = footprint.BottomLeft;
  auto& view = engine::Templates::Make<VisBattlePrepareZone>("BattleMap/PrepareZone");
  // The zone begins 2 units to the right of the footprint's left edge, and its top is at height -
  // 61 + 60, which is 1 below the footprint's top. The offset that brings the group inside is
  // therefore 2 to the right and 1 down.
  view.Init(corner.GetPosition() + FVector2(2, footprint.Height - 61), 60, 60);
  EXPECT_EQ(view.Zone().GetOutRangeOffset(spears), FVector2(2, -1));

  BattlePrepareZone zone({{0, 0}, 200, 96});
  EXPECT_TRUE(zone.IsInArea(spears));
  zone.Add(spears);
  zone.Add(Shooters());
  EXPECT_FALSE(zone.IsOverlap());
  // Picking up takes the group's own footprint out of the count, so it doesn't collide with itself
  // on its old place.
  zone.PickUp(spears);
  EXPECT_FALSE(zone.TestOverlap(spears, corner));
  zone.PutDown(spears, corner);
  zone.PickUp(Shooters());
  EXPECT_TRUE(zone.TestOverlap(Shooters(), corner));
  // Putting down is allowed on occupied cells. The zone then reports the overlap, and after the
  // spears are removed one footprint is left on the corner.
  zone.PutDown(Shooters(), corner);
  EXPECT_TRUE(zone.IsOverlap());
  zone.Remove(spears);
  EXPECT_EQ(zone.OccupationCount(corner), 1);
  EXPECT_THROW(zone.PickUp(spears), std::runtime_error);
}

TEST_F(PreparationTest, NeighboursInAFormationGridShareOneLine) {
  constexpr engine::Colour Red = {1, 0, 0, 1}, Blue = {0, 0, 1, 1};
  auto& grid = engine::Templates::Make<FormationGridMesh>("BattleMap/FormationGrid");
  const engine::Mesh& mesh = *grid.Get<engine::Mesh>();
  // Three by two cells with four corners each make 24 vertices, so number 23 is the far corner of
  // the last cell.
  grid.Show(3, 2, Red);
  // Vertices 4 to 7 belong to the middle cell of the first row. Its sides towards neighbours are
  // cut by 0.06, and the outer side keeps the full 0.
  EXPECT_EQ(mesh.uvs[4], engine::Vec2(0.06f, 0));
  EXPECT_EQ(mesh.uvs[7], engine::Vec2(0.94f, 0.94f));
  EXPECT_EQ(mesh.vertices[23], engine::Vec3(3, 0, 2));
  const battle::CellCoord cells[] = {{0, 0}, {1, 1}};
  // The second list wins over the first: cell (1, 1) is in both and becomes blue. It is cell 1 * 3
  // + 1 = 4, whose vertices begin at 16. Cell 1 is in neither list and turns transparent.
  grid.ChangeColor(cells, Red, std::span(cells).last(1), Blue);
  EXPECT_EQ(mesh.colours[3], Red);
  EXPECT_EQ(mesh.colours[4].Alpha(), 0);
  EXPECT_EQ(mesh.colours[16], Blue);
}

}  // namespace
}  // namespace battlefield
