// An empty scene for each test, and a log in which everything writes what happens to it.
#pragma once
#include <gmock/gmock.h>

#include "engine/base/log.h"
#include "engine/scene/engine.h"
#include "engine/scene/scenes.h"
#include "engine/scene/templates.h"

namespace engine {

struct Stage : testing::Test {
  Stage() { told.clear(); }
  ~Stage() override {
    Engine::Reset();
    EXPECT_THAT(faults, testing::IsEmpty());
  }

  // What was written since the last call, in one line.
  static std::string Told() { return std::exchange(told, {}); }
  static void Tell(std::string_view what) { told += told.empty() ? what : " " + std::string(what); }
  static inline std::string told;

  static void Play(int count, float seconds = 0.1f) {
    while (count-- > 0) Engine::Step(seconds);
  }
  // Errors in the log as "place: text", which a test takes when it expects them.
  std::string Faults() {
    std::string texts;
    for (const LogEntry& entry : faults) texts += entry.stack + (entry.stack.empty() ? "" : ": ") + entry.text + "\n";
    faults.clear();
    return texts;
  }

 private:
  LogCapture mCapture;
  std::vector<LogEntry>& faults = mCapture.entries;
};

// Tells every hook by the name of its object.
struct Teller : Component {
  void Tell(const char* hook) const { Stage::Tell(GetObject().name + "." + hook); }
  void Created() override { Tell("created"); }
  void Started() override { Tell("started"); }
  void Shown() override { Tell("shown"); }
  void Hidden() override { Tell("hidden"); }
  void Update() override { Tell("update"); }
  void LateUpdate() override { Tell("late"); }
  void Destroyed() override { Tell("destroyed"); }
  ~Teller() override { Stage::Tell("freed"); }
};

}  // namespace engine
