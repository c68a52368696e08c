// The time that objects and components cost, beside the same work without them.
#include <benchmark/benchmark.h>

#include "engine/scene/engine.h"
#include "engine/scene/templates.h"
#include "engine/scene/type.h"

namespace engine {

struct Counter : Component {
  int count = 0;
  void Update() override { ++count; }
};
struct Marker : Component {
  PART(Object, child0, child9);
  int FIELD(number, 0);
};
COMPONENT(Marker, Component)

// The reference: virtual calls over an array of plain objects of the same size.
struct Thing {
  virtual ~Thing() = default;
  virtual void Update() = 0;
};
struct BareCounter : Thing {
  char rest[sizeof(Counter) - sizeof(Thing) - sizeof(int)];
  int count = 0;
  void Update() override { ++count; }
};

constexpr int Objects = 10'000;

void PlainLoop(benchmark::State& state) {
  std::vector<std::unique_ptr<Thing>> things;
  for (int i = 0; i < Objects; ++i) things.push_back(std::make_unique<BareCounter>());
  for (auto _ : state)
    for (const auto& thing : things) thing->Update();
}
BENCHMARK(PlainLoop)->Unit(benchmark::kMicrosecond);

// Goal: at most 3 times as long as PlainLoop.
void FrameOfUpdates(benchmark::State& state) {
  Engine::Reset();
  for (int i = 0; i < Objects; ++i) Object::Make("object").Add<Counter>();
  Engine::Step(0.01f);
  for (auto _ : state) Engine::Step(0.01f);
  Engine::Reset();
}
BENCHMARK(FrameOfUpdates)->Unit(benchmark::kMicrosecond);

void PlainAllocations(benchmark::State& state) {
  std::vector<std::unique_ptr<char[]>> blocks(11'000 + 1'000);
  for (auto _ : state) {
    for (auto& block : blocks) block.reset(new char[sizeof(Object)]);
    for (auto& block : blocks) block.reset();
  }
}
BENCHMARK(PlainAllocations)->Unit(benchmark::kMillisecond);

// Makes and destroys 1,000 copies of a template with 10 children. Goal: under 20 ms.
void TemplateCopies(benchmark::State& state) {
  Engine::Reset();
  Templates::Forget();
  Templates::read = [](std::string_view) {
    std::string children;
    for (int i = 0; i < 10; ++i) children += fmt::format(R"({}{{ "name": "child{}", "at": [1, 2] }})", i ? "," : "", i);
    return R"({ "components": [{ "type": "Marker", "number": 3 }], "children": [)" + children + "] }";
  };
  Object& list = Object::Make("list");
  for (auto _ : state) {
    for (int i = 0; i < 1'000; ++i) Templates::Make("Row", &list);
    if (list.Children().size() != 1'000 || list.Children()[999]->Children().size() != 10)
      state.SkipWithError("not made");
    for (const auto& row : list.Children()) row->Destroy();
    Engine::Step(0.01f);
  }
  Engine::Reset();
}
BENCHMARK(TemplateCopies)->Unit(benchmark::kMillisecond);

}  // namespace engine
