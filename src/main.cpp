// Opens the window, starts a scene and runs frames until the player leaves.
#include <cstdio>

#include "app/start.h"
#include "engine/audio/audio.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/device/app.h"
#include "engine/device/window.h"
#include "engine/draw/renderer.h"
#include "engine/run/options.h"
#include "engine/run/script.h"
#include "engine/scene/engine.h"
#include "engine/scene/scenes.h"
#include "localserver/server.h"

using namespace engine;

namespace {

// Scripts and screenshots are for checks: with either, a logged error fails the run.
struct Errors : Referable {
  Errors() {
    Log::written.Add({this, [this](const LogEntry& entry) { count += entry.level >= LogLevel::Error; }});
  }
  int count = 0;
};

// Null when the options ask for none.
const Script* StartScript(const Options& options) {
  if (!options.script.empty()) return &Script::Play(options.script);
  if (options.screenshot.empty()) return nullptr;
  return &Script::PlayText(fmt::format("wait 3\nscreenshot \"{}\"\nquit", options.screenshot), "--screenshot");
}

}  // namespace

int main(int count, char** arguments) {
  std::string wrong;
  const std::optional<Options> options = Options::Read({arguments + 1, arguments + count}, wrong);
  if (!options || options->help) {
    std::fprintf(options ? stdout : stderr, "%s%s", options ? "" : (wrong + "\n").c_str(), Options::Help().c_str());
    return options ? 0 : 2;
  }
  if (!options->dataDir.empty()) Files::SetDataDir(options->dataDir);
  const FolderLock lock(Files::DataDir());
  if (lock.IsRefused()) {
    std::fprintf(stderr, "The game is already running with the data folder %s.\n", Files::DataDir().c_str());
    return 1;
  }

  const Errors errors;
  if (!Window::Open(
          {.title = "Brakenhold", .width = options->width, .height = options->height, .headless = options->headless}))
    return 1;
  Audio::Open(options->headless);
  Renderer::Start();
  // Without another gateway the game brings its own world along.
  app::Start(options->language,
             options->gateway.empty() ? localserver::Start(Files::DataDir()).Address() : options->gateway);

  Engine::Run(Scenes::Load(options->scene.empty() ? "landing" : options->scene));
  const Script* script = nullptr;
  const bool scripted = !options->script.empty() || !options->screenshot.empty();
  try {
    script = StartScript(*options);
  } catch (const std::runtime_error& error) {
    Log::Error("{}", error.what());
    App::Quit();
  }
  App::realTime = !script;
  Renderer::everyFrame = !script || !options->headless;
  App::Run();

  const bool failed = scripted && (errors.count > 0 || !script->Succeeded());
  Engine::Reset();
  Audio::Close();
  Renderer::Stop();
  Window::Close();
  return failed;
}
