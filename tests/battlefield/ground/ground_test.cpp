#include "battle/core/battle_place.h"
#include "battle/map/map_helper.h"
#include "battle/rules/battle_gizmo_config.h"
#include "battlefield/ground/battle_ground.h"
#include "battlefield/ground/vis_battle_map.h"
#include "engine/draw/light.h"
#include "engine/draw/mesh.h"
#include "engine/land/land.h"
#include "tests/battlefield/figures/stage_test.h"

namespace battlefield {
namespace {

using Ground = StageTest;

TEST_F(Ground, EachLevelHasItsPlace) {
  const std::pair<battle::StartByHomeData, int> cases[] = {{{}, BattleGround::Evening},
                                                           {{.LevelId = 101}, 1},
                                                           {{.LevelId = 701}, 7},
                                                           {{.LevelId = 10701}, 7},
                                                           {{.LevelId = 11401}, 13},
                                                           {{.LevelId = 50001}, 10},
                                                           {{.LevelId = 40001, .CrusadeChallengeId = 14}, 2}};
  for (const auto& [start, number] : cases) EXPECT_EQ(BattleGround::NumberFor(start), number) << start.ToString();
}

TEST_F(Ground, ANightLevelIsDarkerThanItsDay) {
  const auto brightness = [](int level) {
    battle::startByHomeData = {.LevelId = level};
    engine::Object& ground = engine::Object::Make("ground");
    ground.Add<BattleGround>();
    return std::pair(ground.GetBelow<engine::Mesh>()->material.GetColour().g, engine::Light::Current().sun.g);
  };
  const auto [land, figures] = brightness(701);
  const auto [landByNight, figuresByNight] = brightness(10701);
  battle::startByHomeData = {};
  EXPECT_LT(landByNight, land);
  EXPECT_LT(figuresByNight, figures);
}

// The simulation knows no heights: a hill or a river within the map would swallow figures or leave them in the air.
TEST_F(Ground, EveryChaptersFieldIsLevel) {
  for (int number = 1; number <= BattleGround::Count; ++number) {
    const std::string path = BattleGround::TemplateOf(number);
    const auto land = engine::Land::Load(path.substr(path.find('/') + 1));
    int uneven = 0;
    for (int x = 0; x <= 200; x += 2)
      for (int y = 0; y <= 96; y += 2) uneven += land->HeightAt(engine::Vec2(x, y)) != 0;
    EXPECT_EQ(uneven, 0) << path;
  }
}

// Here each drawing has a colour of its own, by which the test finds its lines.
TEST_F(Ground, EveryDrawingOfTheSettingsIsSeenInAFight) {
  using battle::Settings;
  using Config = battle::BattleGizmoConfig;
  using battle::Side;
  Step();  // the settings have been read
  std::map<float, std::string> unseen;
  for (const Settings::Setting& setting : Config::All.List()) {
    if (const auto* isOn = std::get_if<Settings::Value<bool>>(&setting.value)) *isOn->now = true;
    if (const auto* colour = std::get_if<Settings::Value<engine::Colour>>(&setting.value)) {
      const float red = float(unseen.size()) / 100;
      *colour->now = {red, 0, 0};
      unseen[red] = setting.name;
    }
  }
  const battle::UnitGroup& own = field->AddTroop(Side::Player, 1, 6, {100, 48});
  const battle::UnitGroup& enemies = field->AddTroop(Side::Ai, 1, 6, {70, 48});
  field->AddTower(Side::Ai, 10001, {60, 30});
  field->Fight();
  Play(4);
  for (const auto& line : field->Cues<battle::cue::DebugLine>()) unseen.erase(line.tint.r);
  for (const auto& [red, name] : unseen) ADD_FAILURE() << name;

  battle::BattlePlaceManager::RequestBattlePlace(*own.GetUnitByIndex(0), *enemies.GetUnitByIndex(0));
  Config::DrawUnitsGizmo = Config::DrawUnitGroupsGizmo = false;
  field->ClearCues();
  Step();
  EXPECT_FALSE(field->Cues<battle::cue::DebugLine>().empty()) << "battle places";
  Config::DrawBattlePlaceGizmo = false;
  field->ClearCues();
  Step();
  EXPECT_TRUE(field->Cues<battle::cue::DebugLine>().empty());
}

TEST_F(Ground, TheBorderFlashesOnceAndIsNotLengthened) {
  field.emplace(1, 8, 40);
  stage->OnInitMap();
  VisBattleMap& map = stage->Map();
  EXPECT_EQ(std::pair(map.BroadWidth, map.BroadHeight), std::pair(0, 26));
  for (int flash = 0; flash < 2; ++flash) {
    map.DisplayMapBroad(1);
    EXPECT_EQ(map.MapBroad->colour.a, 0);
    Wait(0.5f);
    map.DisplayMapBroad(1);
    EXPECT_GT(map.MapBroad->colour.a, 0.9f);
    Wait(0.6f);
    EXPECT_FALSE(map.MapBroad->GetObject().Active());
  }
}

TEST_F(Ground, SceneryThatIsTintedTwiceGetsItsOwnColourBack) {
  engine::Object& scenery = engine::Object::Make("scenery");
  scenery.tag = "MapScene";
  engine::Material& material = scenery.Add<engine::Mesh>().material;
  material.SetColour({1, 0.5f, 0, 1});
  stage->Map().ChangeTineColor({0.3f, 0.3f, 0.3f, 1});
  stage->Map().ChangeTineColor({0.5f, 0.5f, 0.5f, 1});
  EXPECT_EQ(material.GetColour(), (engine::Colour{0.5f, 0.25f, 0, 1}));
  stage->Map().RestoreTineColor();
  EXPECT_EQ(material.GetColour(), (engine::Colour{1, 0.5f, 0, 1}));
}

}  // namespace
}  // namespace battlefield
