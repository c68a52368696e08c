/*
 * Tests the services around the game: the device's id, saving on a pause, opening addresses and
 * the login. They meet in static state, so the tests point Files at their own directory, reload
 * Settings and take their handlers out again. The login answers through an event that a later
 * Engine::Step sends.
 */
#include "engine/device/services.h"

#include <gtest/gtest.h>

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/settings.h"
#include "engine/device/app.h"
#include "engine/scene/engine.h"

namespace engine {
namespace {

TEST(Device, KeepsItsIdAcrossRuns) {
  const auto dir = std::filesystem::path(testing::TempDir()) / "services_test";
  Files::SetDataDir(dir);
  Settings::Reload();
  const std::string id = Device::Id();
  EXPECT_EQ(id.size(), 32u);
  // No Flush comes first, so the id must have reached the file already.
  Settings::Reload();
  EXPECT_EQ(Device::Id(), id);
  std::filesystem::remove_all(dir);
  Settings::Reload();
  EXPECT_NE(Device::Id(), id);
  std::filesystem::remove_all(dir);
}

TEST(Device, SettingsAreWrittenWhenTheProgramPauses) {
  const auto dir = std::filesystem::path(testing::TempDir()) / "pause_test";
  Files::SetDataDir(dir);
  Settings::Reload();
  // The value is set while the pause is being announced, so the settings have to be written after
  // these handlers have run.
  App::paused.Add([] { Settings::Set("SEEN", "just before"); });
  App::Pause();
  App::Resume();
  App::paused.Clear();
  Settings::Reload();
  EXPECT_EQ(Settings::Text("SEEN"), "just before");
  std::filesystem::remove_all(dir);
}

TEST(Device, OpensOnlyWebAddresses) {
  std::string opened;
  // Stands in for the system's opener and records what reaches it. A refused address must not get
  // this far, and a good one must arrive unchanged.
  Device::openAddress = [&](const std::string& address) {
    opened += address;
    return true;
  };
  LogCapture log;
  for (const char* bad : {"file:///etc/passwd", "--help", "javascript:alert(1)", "", "/bin/sh"})
    EXPECT_FALSE(Device::OpenAddress(bad));
  EXPECT_TRUE(Device::OpenAddress("https://example.com/?a=$(b)"));
  EXPECT_EQ(opened, "https://example.com/?a=$(b)");
  // The function refers to a local text and must not outlive it.
  Device::openAddress = nullptr;
}

TEST(Services, TheLoginAnswersInTheNextFrame) {
  std::string heard;
  struct : Referable {
  } owner;
  Services::login->answered.Add(&owner,
                                [&](const std::string& message, const std::string& data) { heard += message + data; });
  Services::login->Show();
  // Show must return before the answer comes, so that a caller isn't called back in the middle of
  // its own work.
  EXPECT_EQ(heard, "");
  Engine::Step(0.03f);
  Engine::Step(0.03f);
  EXPECT_EQ(heard, R"(OnLoginSuc{"PUID":"local","srcUID":"local"})");
}

}  // namespace
}  // namespace engine
