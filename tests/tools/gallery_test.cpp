// The pages of the gallery load.
#include "tools/gallery.h"

#include <gmock/gmock.h>

#include <filesystem>

#include "engine/scene/templates.h"

namespace tools {
namespace {

using namespace engine;

TEST(Gallery, AllItsTemplatesAreSound) {
  std::vector<std::string> names{"Scenes/gallery"};
  // The path is relative, so the test has to run from the folder that holds resources.
  for (const auto& file : std::filesystem::directory_iterator("resources/Prefab/Gallery"))
    names.push_back("Gallery/" + file.path().stem().string());
  // One name is the scene itself, so this asks for at least ten files.
  EXPECT_GT(names.size(), 10u);
  for (const std::string& name : names) EXPECT_EQ(Templates::Check(name), std::vector<std::string>()) << name;
}

}  // namespace
}  // namespace tools
