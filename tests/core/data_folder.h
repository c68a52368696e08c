// An empty data folder for each test that stores something. Tests may change the roots of the resources, too.
#pragma once
#include <fmt/format.h>
#include <gmock/gmock.h>
#include <unistd.h>

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/resources.h"
#include "engine/base/settings.h"
#include "tests/expect_error.h"

namespace core {

class DataFolder : public testing::Test {
 protected:
  DataFolder() {
    engine::Files::SetDataDir(mFolder);
    engine::Settings::Reload();
  }
  ~DataFolder() override {
    engine::Resources::Roots() = mRootsBefore;
    std::filesystem::remove_all(mFolder);
  }

  const std::filesystem::path mFolder =
      std::filesystem::path(testing::TempDir()) / fmt::format("core_test_{}", getpid());

 private:
  const std::vector<std::filesystem::path> mRootsBefore = engine::Resources::Roots();
};

}  // namespace core
