// A full frame: 500 figures of 8 parts, 1,000 sprites, 300 labels. Goals: the engine's own work under 3 ms, the whole
// at most 1.3 times its draw calls alone, no allocation while nothing changes.
#include <benchmark/benchmark.h>

#include "bare_frame.h"
#include "engine/base/random.h"
#include "engine/device/window.h"
#include "engine/draw/model.h"
#include "engine/draw/renderer.h"
#include "engine/draw/text.h"
#include "engine/scene/engine.h"
#include "tests/allocations.h"

namespace engine {
namespace {

// Each track of the clip ends on the values it began with, so the loop closes without a jump.
constexpr const char* Figure = R"({ "height": 2, "shadow": 0.6, "parts": [
  { "solid": "round", "size": [1, 0.1, 1], "colour": "plate" },
  { "name": "body", "at": [0, 0.1, 0], "solid": "round", "size": [0.6, 0.9, 0.5], "shift": [0, 0.5, 0], "parts": [
    { "name": "head", "at": [0, 1, 0], "solid": "round", "size": [0.6, 0.6, 0.6], "round": 0.3, "shift": [0, 0.2, 0] },
    { "solid": "round", "size": [0.7, 0.3, 0.7], "at": [0, 1.5, 0] },
    { "name": "left", "at": [-0.4, 0.8, 0], "size": [0.2, 0.5, 0.2], "shift": [0, -0.2, 0] },
    { "name": "right", "at": [0.4, 0.8, 0], "size": [0.2, 0.5, 0.2], "shift": [0, -0.2, 0], "parts": [
      { "name": "spear", "at": [0, -0.4, 0], "solid": "round", "size": [0.1, 2, 0.1] },
      { "size": [0.5, 0.5, 0.1], "at": [0, -0.4, 0.2] } ] } ] } ],
  "clips": { "Run": { "length": 0.5, "loop": true, "body.at": [[0, 0, 0, 0], [0.25, 0, 0.3, 0], [0.5, 0, 0, 0]],
    "left.turn": [[0, 40, 0, 0], [0.25, -40, 0, 0], [0.5, 40, 0, 0]], "right.turn": [[0, -40, 0, 0], [0.25, 40, 0, 0], [0.5, -40, 0, 0]],
    "head.turn": [[0, 0, 10, 0], [0.25, 0, -10, 0], [0.5, 0, 10, 0]], "spear.turn": [[0, 9, 0, 0], [0.5, 9, 0, 0]] } } })";

// Owns the window, the renderer and the scene for one benchmark. These are global, so only one
// Frame may exist at a time, and whatever holds OpenGL objects must be gone before it is.
class Frame {
 public:
  Frame() {
    Window::Open({.title = "bench", .headless = true});
    Renderer::Start();
    Object& world = Object::Make("world camera");
    world.tag = "MainCamera";
    Camera& camera = world.Add<Camera>();
    camera.clear = Colour{0.6f, 0.7f, 0.5f, 1};
    camera.Orbit({0, 0, 0}, 100, 65, 0);
    for (int i = 0; i < 500; ++i) {
      Object& object = Object::Make("figure");
      // A grid of 25 columns and 20 rows around the origin: figure 0 stands at (-36, 0, -26),
      // figure 499 at (36, 0, 23.4).
      object.SetPosition({float(i % 25 - 12) * 3, 0, float(i / 25 - 10) * 2.6f});
      Model& model = object.Add<Model>();
      // Parsed once and shared by all the figures.
      static const auto data = ModelData::Parse("figure", Figure);
      model.SetData(data);
      model.Play("Run");
      // Spreads the figures over the clip's half second, so they don't all hold the same pose.
      model.SetClipTime(Random::Share() * 0.5f);
    }
    Object& interface = Object::Make("interface camera");
    Camera& flat = interface.Add<Camera>();
    flat.perspective = false;
    flat.drawsInterface = true;
    flat.order = 1;
    flat.halfHeight = 320;
    flat.nearPlane = -1;
    flat.layers = 0;
    Sprites::Add("bench", R"(<svg xmlns="http://www.w3.org/2000/svg" width="32" height="32" data-border="8 8 8 8">
      <rect x="1" y="1" width="30" height="30" rx="8" fill="#1E2A38" stroke="#C9A45C"/></svg>)");
    for (int i = 0; i < 1000; ++i) {
      Drawing& drawing = mSprites.emplace_back();
      drawing.Clear();
      // Every fourth sprite is sliced, which makes 250 of them; the other 750 are plain.
      drawing.Put(Sprites::Find("bench"), {-12, -9, 12, 9}, {.mode = i % 4 ? Look::Mode::Plain : Look::Mode::Sliced});
    }
    mTexts.resize(300);
    // The handler captures `this`, so a Frame must stay where it is, and the destructor removes
    // the handler before the members go.
    Renderer::drawInterface.Add(Unowned([this](Canvas& canvas) { DrawInterface(canvas); }));
    // Work that only the first frames need is done here, before a benchmark starts its clock or
    // its count of allocations.
    for (int i = 0; i < 3; ++i) Step();
  }
  ~Frame() {
    Renderer::drawInterface.Clear();
    Engine::Reset();
    // The renderer stops while the window is still open, in the reverse order of the constructor.
    Renderer::Stop();
    Window::Close();
  }
  void Step() { Engine::Step(1 / 30.0f); }

 private:
  static Mat4 PlaceOf(int i, int across) {
    // Both divisions are whole-number ones. For i = 45 and 40 across, column 5 and row 1 give x =
    // (5 - 20) * 28 = -420 and y = (1 - 12) * 24 = -264.
    return Placed({float(i % across - across / 2) * 28, float(i / across - 12) * 24, 0}, Quat(1, 0, 0, 0), Vec3(1));
  }
  void DrawInterface(Canvas& canvas) {
    // Orders run from 0 to 49 and differ between neighbours, so the sprites don't arrive sorted.
    // The labels' order of 60 lies beyond them all.
    for (int i = 0; i < 1000; ++i) canvas.Add(mSprites[size_t(i)], PlaceOf(i, 40), {.order = i % 50});
    for (int i = 0; i < 300; ++i) {
      Text& text = mTexts[size_t(i)];
      // Set is called in each frame with the same words and style, so the cost of finding a text
      // unchanged is part of the measurement.
      text.Set("Captain 队长 12", {.size = 12, .outlineWidth = 1});
      canvas.Add(text.Letters(), PlaceOf(i * 3, 40), {.order = 60});
    }
  }
  std::vector<Drawing> mSprites;
  std::vector<Text> mTexts;
};

// The engine's own work in a frame: everything but the calls that draw triangles.
void Own(benchmark::State& state) {
  Frame frame;
  // Set after the Frame is built, so its first steps still draw. It is static and must be reset at
  // the end, or a later benchmark would record and draw nothing.
  BareFrame::leaveOut = true;
  const int64_t before = allocations;
  for (auto _ : state) frame.Step();
  state.counters["allocations"] = benchmark::Counter(double(allocations - before) / double(state.iterations()));
  BareFrame::leaveOut = false;
}
BENCHMARK(Own)->Unit(benchmark::kMillisecond);

// Measures both by turns and takes the fastest of each, because other programs slow both down.
void WholeBesideBare(benchmark::State& state) {
  Frame frame;
  // Declared after `frame` and so destroyed before it, while the OpenGL context its buffers belong
  // to still exists.
  const BareFrame bare([&] { frame.Step(); });
  const auto measure = [](double& best, auto&& draw) {
    const auto start = std::chrono::steady_clock::now();
    draw();
    // OpenGL may only queue the commands; without this wait the clock would stop before the
    // drawing is done.
    glFinish();
    best = std::min(best, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
  };
  double whole = INFINITY, alone = INFINITY;
  for (auto _ : state) {
    measure(whole, [&] { frame.Step(); });
    measure(alone, [&] { bare.Draw(); });
  }
  state.counters["whole_ms"] = whole;
  state.counters["bare_ms"] = alone;
  // A whole frame of 6.5 ms beside 5 ms for its draw calls gives 1.3, the limit of the goal.
  state.counters["ratio"] = whole / alone;
  state.counters["triangles"] = Renderer::triangles;
  state.counters["calls"] = Renderer::drawCalls;
}
// The library's own time covers both measurements together, so the counters are the figures to
// read.
BENCHMARK(WholeBesideBare)->Unit(benchmark::kMillisecond)->Iterations(40);

}  // namespace
}  // namespace engine
