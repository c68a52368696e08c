// The scenes under resources/Prefab/World. They carry components of all rooms, so their test stands in the topmost.
#include <filesystem>

#include "engine/land/landscape.h"
#include "engine/land/motion.h"
#include "tests/ui/fixture.h"

namespace battlefield {
namespace {

using EveryWorld = ui::UiTest;

TEST_F(EveryWorld, LoadsAndStandsOnItsGround) {
  int count = 0;
  // The path is relative, so the test must run from the folder that holds resources.
  for (const auto& file : std::filesystem::directory_iterator("resources/Prefab/World")) {
    if (file.is_directory()) continue;
    const std::string name = "World/" + file.path().stem().string();
    // Faults of the template are listed before anything is made from it; an empty list means none.
    ASSERT_EQ(engine::Templates::Check(name), std::vector<std::string>()) << name;
    engine::Object& world = engine::Templates::Make(name);
    // Three seconds in steps of 0.1 s, so the strollers are checked after walking and not where
    // the file put them.
    for (int i = 0; i < 30; ++i) engine::Engine::Step(0.1f);
    auto* landscape = world.GetBelow<engine::Landscape>();
    ASSERT_TRUE(landscape) << name;
    landscape->Build();
    for (const engine::Stroller* stroller : world.AllBelow<engine::Stroller>()) {
      const engine::Vec3 at = stroller->GetObject().Position();
      EXPECT_EQ(at.y, landscape->HeightAt(at)) << name << ' ' << stroller->GetObject().name;
      EXPECT_LT(landscape->GetLand().FromRoad({at.x, at.z}), 0.5f) << name << ' ' << stroller->GetObject().name;
    }
    // Gone at once, so that the next world is loaded without this one beside it.
    world.DestroyNow();
    ++count;
  }
  // An empty folder would otherwise pass without a single check.
  EXPECT_GE(count, 3);
}

}  // namespace
}  // namespace battlefield
