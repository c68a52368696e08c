/*
 * Checks that InParallel calls each index once and passes an exception on only after the other
 * calls have ended.
 */
#include "engine/base/parallel.h"

#include <gtest/gtest.h>

#include <stdexcept>

namespace engine {
namespace {

TEST(InParallel, CallsEachNumberOnceAndPassesAnExceptionOnWhenNobodyWorksAnyMore) {
  for (const int count : {0, 1, 100}) {
    std::vector<std::atomic<int>> calls(static_cast<size_t>(count));
    InParallel(count, [&](int i) { ++calls[size_t(i)]; });
    for (const auto& number : calls) EXPECT_EQ(number, 1);
  }
  for (int failing = 0; failing < 100; ++failing) {
    std::atomic<int> working = 0;
    const auto work = [&](int i) {
      if (i == failing) throw std::runtime_error("a broken piece");
      ++working;
      std::this_thread::yield();
      --working;
    };
    EXPECT_THROW(InParallel(100, work), std::runtime_error);
    // Work still running here would use variables that end with this round of the loop.
    EXPECT_EQ(working, 0);
  }
}

}  // namespace
}  // namespace engine
