// The whole game as a player meets it: its start, and a tour (tour.txt) through its screens and three battles.
// Goals: the title can be tapped after 1.5 s; a standing screen costs under 1 ms a frame outside the rasteriser; the
// process stays under 400 MB; without the rasteriser no frame takes longer than 33 ms, loading pictures aside, or the
// program fails. Frames count the processor time of the game's thread, so other programs hardly change them.
#include <unistd.h>

#include <chrono>
#include <fstream>
#include <numeric>

#include "app/landing/login.h"
#include "app/loading/scene_loading.h"
#include "app/start.h"
#include "engine/audio/audio.h"
#include "engine/base/files.h"
#include "engine/device/app.h"
#include "engine/device/window.h"
#include "engine/draw/renderer.h"
#include "engine/run/script.h"
#include "engine/scene/engine.h"
#include "engine/scene/scenes.h"
#include "localserver/server.h"
#include "tests/bench/engine/draw/bare_frame.h"
#include "tests/thread_time.h"

using namespace engine;

namespace {

// "VmRSS:" is what the process holds now, "VmHWM:" the most it has held.
int Megabytes(std::string_view which) {
  std::ifstream status("/proc/self/status");
  std::string word;
  while (status >> word && word != which) {
  }
  int kilobytes = 0;
  status >> kilobytes;
  return kilobytes / 1024;
}

std::vector<double> frames;      // milliseconds of each since the last line of the table
std::vector<double> slowFrames;  // those of them that a player would notice
bool anySlow = false;
const bool hasRasteriser = !std::getenv("GALLIUM_NOOP");  // whose work no limit counts
double frameBegun = 0;

void CountFrame() {
  constexpr double Longest = 33;
  const double now = ThreadMilliseconds();
  frames.push_back(now - std::exchange(frameBegun, now));
  // The first scene is built at the end of one frame and drawn in the next: until then there is nothing to see.
  static int sceneFrames = 0;
  if (!Scenes::Current().empty()) ++sceneFrames;
  static bool wasCovered = true;
  const bool isCovered = sceneFrames < 2 || app::GameLoadingManager::IsLoading();
  if (!std::exchange(wasCovered, isCovered) && !isCovered && !hasRasteriser && frames.back() > Longest)
    slowFrames.push_back(frames.back());
}

// Prints a line of the table: the longest frame on the way here, then the mean of three seconds without a touch.
Routine<> Measure(Script::Values name) {
  co_await Seconds(1);
  const double longest = std::ranges::max(frames);
  const std::vector<double> slow = std::exchange(slowFrames, {});
  frames.clear();
  co_await Seconds(3);
  const double standing = std::reduce(frames.begin(), frames.end()) / double(frames.size());
  BareFrame::leaveOut = false;  // one whole picture, so that the rasteriser takes its memory too
  Renderer::DrawFrame();
  glFinish();
  BareFrame::leaveOut = true;
  fmt::print("{:<28}{:>12.1f}{:>12.2f}{:>8}{:>8}\n", fmt::format("{}", fmt::join(name, " ")), longest, standing,
             Megabytes("VmRSS:"), Megabytes("VmHWM:"));
  if (!slow.empty()) fmt::print("  TOO LONG, without a loading picture: {:.1f} ms\n", fmt::join(slow, ", "));
  anySlow |= !slow.empty();
  co_await Frames(1);
  frames.clear();
  slowFrames.clear();
}

localserver::Server& StartGame(const std::filesystem::path& folder) {
  Files::SetDataDir(folder);
  if (!Window::Open({.title = "bench", .headless = true})) std::exit(1);
  Audio::Open(true);
  Renderer::Start();
  BareFrame::leaveOut = true;
  localserver::Server& server = localserver::Start(folder);
  app::Start("EN", server.Address());
  Engine::Run(Scenes::Load("landing"));
  return server;
}

// The process that TimeStart() starts. It ends without clean-up, because no player waits for that.
[[noreturn]] void GoToTitle(const std::filesystem::path& folder) {
  StartGame(folder);
  const Script& script = Script::PlayText("wait for goContinue\nquit", "--title");
  App::Run();
  fmt::print("{} frames, {:.2f} s of processor time, ", Time::frame, ThreadMilliseconds() / 1000);
  std::fflush(stdout);
  _exit(!script.Succeeded());
}

// Starts the game in a process of its own and measures wall-clock time, so that loading libraries and waiting for
// frames count too.
void TimeStart(const char* name, const std::string& program, const std::filesystem::path& folder) {
  fmt::print("{} start until the title can be tapped: ", name);
  std::fflush(stdout);
  const auto begun = std::chrono::steady_clock::now();
  if (std::system(fmt::format("'{}' --title '{}' 2>/dev/null", program, folder.string()).c_str()) != 0) std::exit(1);
  fmt::print("{:.2f} s\n", std::chrono::duration<double>(std::chrono::steady_clock::now() - begun).count());
}

}  // namespace

int main(int count, char** arguments) {
  if (count == 3 && arguments[1] == std::string_view("--title")) GoToTitle(arguments[2]);
  const auto folder = std::filesystem::temp_directory_path() / "game_bench";
  std::filesystem::remove_all(folder);
  TimeStart("First", arguments[0], folder);
  TimeStart("Later", arguments[0], folder);

  const int bare = Megabytes("VmRSS:");
  localserver::Server& server = StartGame(folder);
  fmt::print("The program holds {} MB at first, and {} MB with its window and the graphics driver.\n", bare,
             Megabytes("VmRSS:"));
  app::StoredAccount::Save(server.AddPlayer(CHECKOUT "/tests/scripts/players/veteran.json"));
  App::realTime = false;
  Script::Teach("measure NAME...", Measure);
  frameBegun = ThreadMilliseconds();
  Engine::input.Add(CountFrame);
  fmt::print("{:<28}{:>12}{:>12}{:>8}{:>8}\n", "", "longest ms", "standing ms", "MB", "peak");
  const Script& tour = Script::Play(CHECKOUT "/tests/bench/tools/tour.txt");
  App::Run();
  std::fflush(stdout);
  _exit(!tour.Succeeded() || anySlow);
}
