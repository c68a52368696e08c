#include "battle/map/map_helper.h"
#include "battlefield/ground/battle_ground.h"
#include "battlefield/ground/vis_battle_map.h"
#include "engine/draw/mesh.h"
#include "engine/land/land.h"
#include "tests/battlefield/figures/stage_test.h"

namespace battlefield {
namespace {

using Ground = StageTest;

TEST_F(Ground, EachLevelHasItsPlace) {
  const std::pair<battle::StartByHomeData, int> cases[] = {{{}, 1},
                                                           {{.LevelId = 101}, 1},
                                                           {{.LevelId = 701}, 7},
                                                           {{.LevelId = 10701}, 7},
                                                           {{.LevelId = 11401}, 13},
                                                           {{.LevelId = 50001}, 10},
                                                           {{.LevelId = 40001, .CrusadeChallengeId = 14}, 2}};
  for (const auto& [start, number] : cases) EXPECT_EQ(BattleGround::NumberFor(start), number) << start.ToString();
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
