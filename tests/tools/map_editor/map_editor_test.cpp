/*
 * Works the map editor in its running scene, with strokes of the mouse and text in its fields, and
 * judges the files it saves. Each test starts on a new map made by the fixture, whose helpers
 * create, drag and save groups. Saved maps are read back through BattleMapJsonData or fought with
 * a fixed seed, where the hash of each step shows whether two battles are the same. A battle uses
 * shared state, so the tests reset the engine before fighting, and after that the editor pointer
 * must not be used.
 */
#include "battle/groups/battle_group_manager.h"
#include "battle/groups/unit_group.h"
#include "battle/run/battle_preparation.h"
#include "battle/run/battle_recording.h"
#include "battle/run/battle_run.h"
#include "battle/setup/battle_init_data.h"
#include "battle/setup/troop_builders.h"
#include "core/random.h"
#include "engine/base/log.h"
#include "engine/device/input.h"
#include "state/heroes/fight_power.h"
#include "state/heroes/hero_data.h"
#include "tests/app/app_test.h"
#include "tools/map_editor/ai_test_map_editor_mode.h"
#include "tools/playground/ai_test_manager.h"

namespace tools {
namespace {

using battle::BattleFile;
using battle::BattleMapJsonData;
using battle::BattleRun;
using core::FVector2;

class MapEditor : public app::AppTest {
 protected:
  MapEditor() {
    engine::Engine::Run(engine::Scenes::Load("map_editor"));
    // The editor is looked up after this wait, when the manager exists and has finished its setup.
    // IsExist comes first, so Instance is not called too early.
    Until([] { return AiTestManager::IsExist() && AiTestManager::Instance().IsInit; });
    editor = engine::Scenes::FindFirst<AiTestMapEditorMode>();
    editor->NewMap();
    Pass(0.2f);
  }

  void Open(const std::string& name) {
    editor->Open(name);
    Pass(0.2f);
  }
  // Returns the last troop of the list, so it relies on a new group being added at the end.
  battle::BattleGroup* Create(CreateWnd window) {
    editor->CreateWndMode = window;
    editor->Create();
    return editor->Troops().back().group;
  }
  // Drags the left mouse button over these points of the map; a single point makes a click.
  void Stroke(std::initializer_list<FVector2> way) {
    using Kind = engine::InputEvent::Kind;
    // Runs a step after each event, so that the editor sees press, moves and release one after the
    // other and not in a single frame.
    const auto send = [&](Kind kind, FVector2 point) {
      engine::Input::Send({.kind = kind, .position = MapToScreen(point)});
      Step();
    };
    // The first point is known by its address, not its value, so a way that returns to its start
    // still presses once. This needs the loop variable to be a reference.
    for (const FVector2& point : way) send(&point == way.begin() ? Kind::Press : Kind::Move, point);
    send(Kind::Release, *std::rbegin(way));
  }
  void Move(battle::BattleGroup* group, FVector2 by) {
    // Read before the drag, because the range moves along with the group.
    const FVector2 grip = group->SelectedColliderRange.Center;
    // A drag moves the selected group alone, so selecting comes first. The group also stays
    // selected, and a following ModifyGroup applies to it.
    editor->Select(group);
    // The half unit beyond the goal is dropped when the position becomes whole, and keeps small
    // errors of the screen conversion from tipping it to a neighbour. A new group at (100, 48)
    // moved by (-20, 17) ends at (80, 65).
    Stroke({grip, grip + by / 2, grip + by + FVector2{1, 1} / 2});
  }
  BattleFile Saved() {
    EXPECT_TRUE(editor->Save());
    return {editor->mapName, engine::Files::Read(editor->SaveFolder() / (editor->mapName + ".json")).value()};
  }

  // The hashes of the first steps of a battle on this map, which is set up as the battle screen does it.
  static std::vector<std::uint64_t> HashesOfBattle(const BattleFile& map, int steps) {
    // Seeded before Init and not just at StartBattle, so that whatever the setup draws is the same
    // in each run too.
    core::SyncRandom::Sync.Reset(7);
    BattleRun::Init({.BattleMapFile = map, .PlayerDataFile = BattleFile::Load("Map/PlayerData/tutorialPlayerData")});
    battle::BattlePreparation::LoadBattleWaveTroops();
    BattleRun::StartBattle(7);
    BattleRun::SetAutomaticBattle(true);
    outcome = BattleRun::FightToEnd(steps);
    // Copied, because Deinit follows before the hashes are returned.
    const std::vector<std::uint64_t> hashes = BattleRun::Recording().StepHashes;
    BattleRun::Deinit();
    return hashes;
  }

  AiTestMapEditorMode* editor = nullptr;
  // Static, as HashesOfBattle is; it holds the result of the latest battle.
  static inline battle::EBattleOutcome outcome;
};

TEST_F(MapEditor, AMapMadeFromNothingIsFought) {
  Move(Create(CreateWnd::Troop), {-20, 17});
  editor->modify.modCastSkillWeightStr = "4";
  editor->modify.modHeroAuraEffectStr = "2";
  editor->modify.modHeroHPFactorStr = "1.5";
  editor->ModifyGroup();
  Move(Create(CreateWnd::Tower), {-30, -20});
  Create(CreateWnd::Character);
  // Switched on after the groups are in place, because a stroke now changes cells of the grid.
  editor->modifyGrid = true;
  Stroke({{148, 16}});  // cell 30
  editor->knightSkillTreeStr = "5";
  const BattleFile file = Saved();

  const BattleMapJsonData map = BattleMapJsonData::Read(file);
  ASSERT_EQ(map.EnemyTroopsData.size(), 3u);
  const TroopRecord& hero = map.EnemyTroopsData[0];
  // The typed 1.5 is saved in percent.
  EXPECT_EQ(hero.HeroHpFactor, 150);
  EXPECT_EQ(hero.HeroAuraEffect, 2);
  EXPECT_EQ(map.EnemyHeroesCastSkillWeight.size(), 1u);
  EXPECT_EQ(map.EnemyHeroesCastSkillWeight.at(hero.Id), 4);
  EXPECT_EQ(map.WavesData.at(0).Enemies.at(0).Slot.StartPosition, FVector2(80, 65));
  EXPECT_EQ(map.WavesData.at(0).Enemies.at(1).Slot.StartPosition, FVector2(70, 28));
  EXPECT_THAT(map.AvaliableGrid, testing::AllOf(testing::SizeIs(14), testing::Not(testing::Contains(30))));
  EXPECT_EQ(map.SkillTreeKnight, 5);

  engine::Engine::Reset();
  // The battle may take up to 8000 steps. It has to last more than 200 and, as the next line asks,
  // be decided rather than cut short.
  EXPECT_GT(HashesOfBattle(file, 8000).size(), 200u);
  EXPECT_THAT(outcome, testing::AnyOf(battle::EBattleOutcome::Won, battle::EBattleOutcome::Lost));
}

TEST_F(MapEditor, AShippedMapLoadedAndSavedGivesTheSameBattle) {
  std::vector<BattleFile> copies;
  for (const char* name : {"101", "420", "1401", "corps_7", "event_attackon_gold_lv2_1"}) {
    Open(name);
    copies.push_back(Saved());
  }
  // The copies were saved before this, while the editor still existed.
  engine::Engine::Reset();
  for (const BattleFile& copy : copies) {
    const BattleFile shipped = BattleFile::Load("Map/BattleMap/" + copy.Name);
    EXPECT_EQ(HashesOfBattle(copy, 500), HashesOfBattle(shipped, 500)) << copy.Name;
    EXPECT_EQ(BattleMapJsonData::Read(copy).FightPower, BattleMapJsonData::Read(shipped).FightPower);
  }
}

TEST_F(MapEditor, ModifyTakesTheGamesBossesAndHeroesWithMonstersAsTheyAre) {
  for (const char* name : {"818", "420"}) {
    Open(name);
    EXPECT_GT(editor->CalculateFightPower(), 0);
    // A copy of the list, since ModifyGroup replaces groups while the loop runs.
    const auto before = editor->Troops();
    for (const auto& [record, group] : before) {
      editor->Select(group);
      editor->ModifyGroup();
      // Modifying makes a new group and selects it. The old one is still read below for
      // comparison, so it has to outlive the call.
      EXPECT_NE(editor->SelectedGroup(), group);
      EXPECT_EQ(editor->SelectedGroup()->MapPos(), group->MapPos());
      EXPECT_EQ(editor->SelectedGroup()->MaxHitPoint, group->MaxHitPoint);
    }
  }
}

TEST_F(MapEditor, OnlyTheSelectedGroupIsDraggedAndNeverOffTheMap) {
  battle::BattleGroup* const group = Create(CreateWnd::Character);
  const FVector2 grip = group->SelectedColliderRange.Center;
  // Nothing is selected yet, so this drag leaves the group at (100, 48).
  Stroke({grip, grip + FVector2{9, 9}});
  EXPECT_EQ(group->MapPos(), FVector2(100, 48));
  Stroke({grip});
  ASSERT_EQ(editor->SelectedGroup(), group);
  // Pulls the group up by 52, from 48 to 100, but it is held at 95 by the edge of the map.
  Stroke({grip, grip + FVector2{0, 20}, grip + FVector2{0, 52} + FVector2{1, 0} / 2});
  EXPECT_EQ(group->MapPos(), FVector2(100, 95));
  Stroke({{120, 30}});
  EXPECT_EQ(editor->SelectedGroup(), nullptr);
}

TEST_F(MapEditor, ARemovedGroupIsNotSavedEvenDuringAPause) {
  AiTestManager::Instance().SetPaused(true);
  editor->Select(Create(CreateWnd::Troop));
  editor->modify.modHeroHPFactorStr = "100";
  editor->ModifyGroup();
  // Copied before the removal. The pastes further down depend on the copy outliving both the
  // removed group and the restart.
  editor->Copy();
  const battle::BattleGroup* const giant = editor->SelectedGroup();
  editor->RemoveSelectedGroup();
  EXPECT_TRUE(giant->IsDead());
  EXPECT_THAT(BattleMapJsonData::Read(Saved()).EnemyTroopsData, testing::IsEmpty());
  EXPECT_EQ(editor->CalculateFightPower(), 0);

  AiTestManager::Instance().Restart();
  editor->Paste();
  editor->Paste();
  const BattleMapJsonData map = BattleMapJsonData::Read(Saved());
  // The weights are keyed by the troop's id, so two entries show that each paste got an id of its
  // own.
  EXPECT_EQ(map.EnemyHeroesCastSkillWeight.size(), 2u);
  EXPECT_EQ(editor->CalculateFightPower(),
            2 * state::FightPowerHelper::CalculateHeroFightPower(CreateHeroData(map.EnemyTroopsData.at(0), map)));
}

TEST_F(MapEditor, WhatIsRefusedIsOneErrorAndChangesNothing) {
  using E = AiTestMapEditorMode;
  battle::BattleGroup* const group = Create(CreateWnd::Character);
  // Runs an action and expects one logged error, the same single group on the map and an empty
  // save folder. It therefore cannot be used after a successful Save.
  const auto refuses = [&](const std::function<void()>& act, const std::string& complaint) {
    const engine::LogCapture log(engine::LogLevel::Error);
    act();
    Pass(0.2f);
    // This assertion leaves just the lambda, before the index below, and the other cases still
    // run.
    ASSERT_EQ(log.entries.size(), 1u) << complaint;
    EXPECT_THAT(log.entries[0].text, testing::HasSubstr(complaint));
    EXPECT_THAT(battle::BattleGroupManager::Find(battle::Side::Ai), testing::ElementsAre(group));
    EXPECT_THAT(engine::Files::List(editor->SaveFolder()), testing::IsEmpty());
  };
  refuses([&] { editor->Copy(); }, "No Selected Group to Copy");
  refuses([&] { editor->Paste(); }, "No group data to Paste, please copy a group first");
  refuses([&] { editor->Open("nowhere"); }, "there is no such file");

  // The rows with ModifyGroup need a selected group, or they would meet a different complaint.
  editor->Select(group);
  const std::function<void(E&)> save = &E::Save;
  const struct {
    // A reference to the editor's own field, so the loop can type into it and put the old text
    // back.
    std::string& field;
    const char* text;
    std::function<void(E&)> act;
    const char* complaint;
  } cases[] = {
      {editor->archerSkillTreeStr, "17", save, "Skill Tree must be in 0 - 16"},
      {editor->infantrySkillTreeStr, "x", &E::CalculateFightPower, "Skill Tree is Not a number"},
      {editor->mapName, "../up", save, "is no name for a map"},
      {editor->heroNumStr, "0", save, "max_fighting_hero_num"},
      {editor->heroNumStr, "20", save, "20 heroes may fight, but only"},
      {editor->InputMapX, "201", &E::Resize, "Map Width and Height should be divided by 2"},
      {editor->InputMapY, "40", &E::NewMap, "height"},
      {editor->modify.modUnitScaleStr, "0", &E::ModifyGroup, "chara_scale_factor"},
      {editor->modify.modUnitBreakStr, "-1", &E::ModifyGroup, "chara_break"},
  };
  for (const auto& [field, text, act, complaint] : cases) {
    // Keeps the old text and restores it after the refusal. Otherwise the fault of one row would
    // be named again in the next.
    const std::string before = std::exchange(field, text);
    refuses([&] { act(*editor); }, complaint);
    field = before;
  }
}

}  // namespace
}  // namespace tools
