// The map of tables and state beside the standard library's, with as many entries as the largest table.
#include <benchmark/benchmark.h>

#include <unordered_map>

#include "core/ordered_map.h"

namespace core {
namespace {

constexpr int Count = 7416;

template <class Map>
Map Filled() {
  Map map;
  // Keys run 1, 8, 15 and so on up to 51906, with gaps between them.
  for (int i = 0; i < Count; ++i) map[i * 7 + 1] = i;
  return map;
}

template <class Map>
void Find(benchmark::State& state) {
  Map map = Filled<Map>();
  for (auto _ : state) {
    int sum = 0;
    // 7919 shares no factor with Count, so the lookups visit each key once, in scattered order: i
    // = 1 gives index 503 and key 3522. Each key exists, so the result of find needs no check.
    for (int i = 0; i < Count; ++i) sum += map.find(i * 7919 % Count * 7 + 1)->second;
    benchmark::DoNotOptimize(sum);
  }
}
template <class Map>
void Loop(benchmark::State& state) {
  Map map = Filled<Map>();
  for (auto _ : state) {
    int sum = 0;
    for (auto& [key, value] : map) sum += value;
    benchmark::DoNotOptimize(sum);
  }
}
template <class Map>
void Fill(benchmark::State& state) {
  // The map is also destroyed in each iteration, so the time covers growth, filling and release.
  for (auto _ : state) benchmark::DoNotOptimize(Filled<Map>());
}

using Standard = std::unordered_map<int, int>;
using Ordered = OrderedMap<int, int>;
BENCHMARK(Find<Standard>);
BENCHMARK(Find<Ordered>);
BENCHMARK(Loop<Standard>);
BENCHMARK(Loop<Ordered>);
BENCHMARK(Fill<Standard>);
BENCHMARK(Fill<Ordered>);

}  // namespace
}  // namespace core
