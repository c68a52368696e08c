// Work that is spread over the processor's cores.
#pragma once
#include <algorithm>
#include <atomic>
#include <future>
#include <thread>
#include <vector>

namespace engine {

// Calls f(0) to f(count - 1), in any order and several at once, and waits for all. They must share nothing that one of
// them changes. Passes on what one of them throws; others may be left out then. Worth it from a millisecond on.
template <class F>
void InParallel(int count, const F& f) {
  constexpr int Most = 4;  // as many fast cores as a phone has
  std::atomic<int> next = 0;
  const auto work = [&] {
    for (int i; (i = next++) < count;) f(i);
  };
  std::vector<std::future<void>> others;
  for (int i = 1; i < std::min({count, Most, int(std::thread::hardware_concurrency())}); ++i)
    others.push_back(std::async(work));  // when no thread can be started, get() calls it
  work();
  for (std::future<void>& other : others) other.get();
}

}  // namespace engine
