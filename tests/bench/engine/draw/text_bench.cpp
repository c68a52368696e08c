// Laying out texts that have changed: a paragraph, as messages and bubbles have it, and a number.
#include <benchmark/benchmark.h>

#include "engine/draw/text.h"

namespace engine {
namespace {

constexpr const char* Chinese =
    "队长，矿山已经到手了！把你的骑兵带到桥的另一边，再让弓箭手守住山口，别让同盟的人过河。";
constexpr const char* English =
    "Captain, the mine is ours! Take your riders to the far side of the bridge, and let the bows hold the pass.";

// A `height` that is too low shrinks the letters.
void LayOut(benchmark::State& state, const char* words, Align align, float height = 0) {
  const TextStyle style{
      .size = 24, .box = {0, 0, 400, height}, .align = align, .shrink = height > 0, .pixelsPerUnit = 2};
  Text text;
  bool other = false;
  for (auto _ : state) {
    text.Set(std::string(words) + ((other = !other) ? "1" : "2"), style);
    benchmark::DoNotOptimize(text.Size());
  }
}
BENCHMARK_CAPTURE(LayOut, ChineseLeft, Chinese, Align::Left);
BENCHMARK_CAPTURE(LayOut, ChineseCentred, Chinese, Align::Centre);
BENCHMARK_CAPTURE(LayOut, EnglishLeft, English, Align::Left);
BENCHMARK_CAPTURE(LayOut, EnglishCentred, English, Align::Centre);
BENCHMARK_CAPTURE(LayOut, EnglishShrunk, English, Align::Left, 60);
BENCHMARK_CAPTURE(LayOut, NumberCentred, "12345", Align::Centre);

}  // namespace
}  // namespace engine
