/*
 * Points standard error at /dev/full, where writes fail for lack of space, and expects logging not
 * to throw.
 */
#include "engine/base/log.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <unistd.h>

namespace engine {
namespace {

TEST(LogTest, AFullDiskLosesTheMessageAndNothingElse) {
  const int before = dup(STDERR_FILENO), full = open("/dev/full", O_WRONLY);
  dup2(full, STDERR_FILENO);
  EXPECT_NO_THROW(Log::Info("lost"));
  dup2(before, STDERR_FILENO);
  close(full);
  close(before);
}

}  // namespace
}  // namespace engine
