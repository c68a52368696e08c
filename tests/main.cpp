#include <gmock/gmock.h>
#include <unistd.h>

#include <algorithm>
#include <vector>

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "tests/expect_error.h"

namespace {

std::vector<std::string> sLogged, sExpected;  // of the running test

class ErrorWatch : public testing::EmptyTestEventListener {
  void OnTestEnd(const testing::TestInfo&) override {
    for (const std::string& expected : sExpected)
      if (std::ranges::none_of(sLogged, [&](const std::string& error) { return Holds(error, expected); }))
        ADD_FAILURE() << "This error was expected, but not logged: " << expected;
    for (const std::string& error : sLogged)
      if (std::ranges::none_of(sExpected, [&](const std::string& expected) { return Holds(error, expected); }))
        ADD_FAILURE() << "This error was logged, but not expected: " << error;
    sLogged.clear();
    sExpected.clear();
  }
  static bool Holds(const std::string& error, const std::string& text) { return error.find(text) != error.npos; }
};

}  // namespace

void ExpectError(std::string text) { sExpected.push_back(std::move(text)); }

int main(int count, char** arguments) {
  testing::InitGoogleMock(&count, arguments);
  engine::Log::written.Add([](const engine::LogEntry& entry) {
    if (entry.level >= engine::LogLevel::Error && !engine::LogCapture::Active())
      sLogged.push_back(entry.stack.empty() ? entry.text : entry.stack + ": " + entry.text);
  });
  testing::UnitTest::GetInstance()->listeners().Append(new ErrorWatch);

  // Test programs run in parallel, so each has a data folder of its own, and never a player's.
  const auto data = std::filesystem::temp_directory_path() / ("brakenhold_test_" + std::to_string(getpid()));
  engine::Files::SetDataDir(data);
  engine::Files::survivePowerCuts = false;
  const int result = RUN_ALL_TESTS();
  std::filesystem::remove_all(data);
  return result;
}
