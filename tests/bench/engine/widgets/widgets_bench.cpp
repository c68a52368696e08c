// What the interface costs in a frame, without the rasteriser: 300 labels, 400 sprites, 200 interface tweens.
// "allocations" counts those of one frame; a frame in which nothing changes makes none.
#include <benchmark/benchmark.h>

#include "engine/scene/engine.h"
#include "engine/widgets/images.h"
#include "engine/widgets/interface.h"
#include "engine/widgets/interface_tween.h"
#include "engine/widgets/label.h"
#include "tests/allocations.h"

namespace engine {
namespace {

struct Screen {
  explicit Screen(int tweens) {
    Engine::Reset();
    root = &Object::Make("interface");
    root->Add<InterfaceRoot>();
    for (int i = 0; i < 300; ++i) {
      Object& row = Object::Make("row", root);
      row.SetSize({200, 40});
      row.SetPosition({float(i % 5) * 210 - 420, float(i / 5) * 10 - 300, 0});
      row.Add<Sprite>().name = "PartRow";
      Object& label = Object::Make("label", &row);
      label.Add<Label>().text = "Old Bridge, " + std::to_string(i) + " towers";
      if (i % 3 == 0) Object::Make("dot", &row).Add<Sprite>().name = "PartDot";
      if (i >= tweens) continue;
      TweenAlpha& tween = row.Add<TweenAlpha>();
      tween.loop = InterfaceTween::Loop::BackAndForth;
      tween.Play();
    }
    for (int i = 0; i < 10; ++i) Frame();
  }
  ~Screen() { Engine::Reset(); }

  void Frame() {
    Engine::Step(1 / 30.0f);
    canvas.Clear();
    Interface::Draw(canvas);
  }

  Object* root;
  Canvas canvas;
};

void Frames(benchmark::State& state, int tweens) {
  Screen screen(tweens);
  int64_t before = allocations;
  for (auto _ : state) screen.Frame();
  state.counters["allocations"] = double(allocations - before) / double(state.iterations());
}
void Unchanged(benchmark::State& state) { Frames(state, 0); }
void TwoHundredTweens(benchmark::State& state) { Frames(state, 200); }

// The reference: moves as many corners as such a screen has, and does nothing else.
void CornersAlone(benchmark::State& state) {
  Screen screen(0);
  Drawing drawing;
  for (int i = 0; i < 300 * 27 + 100; ++i) drawing.Put(Rect{float(i), 0, float(i) + 1, 1}, {});
  for (auto _ : state) {
    screen.canvas.Clear();
    screen.canvas.Add(drawing, Mat4(1));
  }
}

void RebuildAfterAChangeOfTheTree(benchmark::State& state) {
  Screen screen(0);
  Object& row = *screen.root->Children()[0];
  for (auto _ : state) {
    row.SetActive(!row.ActiveSelf());
    screen.Frame();
  }
}

BENCHMARK(CornersAlone);
BENCHMARK(Unchanged);
BENCHMARK(TwoHundredTweens);
BENCHMARK(RebuildAfterAChangeOfTheTree);

}  // namespace
}  // namespace engine
