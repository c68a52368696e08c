// The pages of the gallery load, and its little war goes on for ever.
#include "tools/gallery.h"

#include <gmock/gmock.h>

#include <filesystem>

#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/scene/engine.h"
#include "tools/skirmish.h"

namespace tools {
namespace {

using namespace engine;

TEST(Gallery, AllItsTemplatesAreSound) {
  std::vector<std::string> names{"Scenes/gallery"};
  for (const auto& file : std::filesystem::directory_iterator("resources/Prefab/Gallery"))
    names.push_back("Gallery/" + file.path().stem().string());
  EXPECT_GT(names.size(), 10u);
  for (const std::string& name : names) EXPECT_EQ(Templates::Check(name), std::vector<std::string>()) << name;
}

TEST(Skirmish, BeginsAnewWhenOneSideHasFallen) {
  LogCapture log;
  Random::Seed(3);
  Object& object = Object::Make("field");
  Skirmish& skirmish = object.Add<Skirmish>();
  skirmish.player = {{.model = "Swordman", .count = 3}};
  skirmish.enemy = {{.model = "Archer", .count = 2, .life = 1}};
  const auto figures = [&] {
    return std::ranges::count_if(object.Children(),
                                 [](const auto& child) { return !child->Dying() && child->template Get<Model>(); });
  };
  Engine::Step(0.05f);
  EXPECT_EQ(figures(), 5);
  const auto until = [&](auto test) {
    for (int i = 0; i < 4000; ++i) {
      Engine::Step(0.05f);
      if (test()) return true;
    }
    return false;
  };
  EXPECT_TRUE(until([&] { return figures() <= 3; })) << "somebody falls";
  EXPECT_TRUE(until([&] { return figures() == 5; })) << "and all stand again";
  for (const LogEntry& entry : log.entries) ADD_FAILURE() << entry.text;
  Engine::Reset();
}

}  // namespace
}  // namespace tools
