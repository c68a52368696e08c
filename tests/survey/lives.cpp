#include "tests/survey/lives.h"

#include <sys/wait.h>
#include <unistd.h>

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "localserver/world/persons.h"
#include "state/game_data.h"
#include "tests/localserver/realm/daily_player.h"

namespace battle {
namespace {

using state::GameData;

// What a player brings to a level that is new to him.
struct Attempt {
  int level;
  std::array<int, localserver::HeroesOfLineup> heroes;  // 0: none
  size_t bytes;                                         // of the encoded player, who follows
};

// Lives until the map holds nothing new, at most a year. He wins every battle, and so goes on as soon as he dares to.
void Live(int seed, std::FILE* notes) {
  constexpr int Year = 365;
  engine::Random::Seed(seed);
  localserver::StandingClock clock;
  localserver::DailyPlayer player(clock);
  player.habits = {.isLazy = seed % 3 == 0, .paysGems = seed % 3 == 2};
  if (player.habits.paysGems) player.habits.daring = 1;  // his might grows by what is missing within two or three days
  if (seed % 6 == 4) player.habits.daring = 0.92;        // every other free player attacks a little early
  player.beforeNewLevel = [&](int level, const auto& lineup) {
    const std::string encoded = proto::Encode(player.Look());
    Attempt attempt{.level = level, .heroes = {}, .bytes = encoded.size()};
    std::ranges::transform(lineup, attempt.heroes.begin(), [](const auto& hero) { return int(hero->id); });
    std::fwrite(&attempt, sizeof(attempt), 1, notes);
    std::fwrite(encoded.data(), encoded.size(), 1, notes);
  };
  player.Prepare(R"({"account": "anna", "tutorialsDone": "all"})");
  const auto hasWonAll = [&] { return player.NextLevel() == 0 && GameData::GetNewestLevel(true)->Star > 0; };
  for (int day = 0; day < Year && !(day > 0 && hasWonAll()); ++day) player.Live(1);
}

// The life of a process of its own. Returns its exit code.
int LiveApart(int seed, std::FILE* notes) {
  const auto folder = std::filesystem::temp_directory_path() / fmt::format("survey_life_{}", getpid());
  engine::Files::SetDataDir(folder);
  const engine::LogCapture log(engine::LogLevel::Warning);
  std::string fault;
  try {
    Live(seed, notes);
    if (!log.entries.empty()) fault = log.entries.front().text;
  } catch (const std::exception& error) {
    fault = error.what();
  }
  if (!fault.empty()) fmt::print(stderr, "life {}: {}\n", seed, fault);
  std::filesystem::remove_all(folder);
  std::fflush(notes);
  return !fault.empty();
}

}  // namespace

std::vector<Trial> TrialsOfDailyPlayers() {
  constexpr int FirstLevel = 201;
  constexpr int Lives = 24;  // free, paying and lazy in turn
  std::vector<std::FILE*> lives;
  for (int seed = 1; seed <= Lives; ++seed) {
    lives.push_back(std::tmpfile());
    if (fork() == 0) _exit(LiveApart(seed, lives.back()));
  }
  for (int status; wait(&status) > 0;)
    if (status != 0) throw std::runtime_error("a player's life broke off");

  std::vector<Trial> trials;
  for (std::FILE* const notes : lives) {
    std::rewind(notes);
    for (Attempt attempt; std::fread(&attempt, sizeof(attempt), 1, notes) == 1;) {
      std::string bytes(attempt.bytes, 0);
      std::fread(bytes.data(), bytes.size(), 1, notes);
      if (attempt.level < FirstLevel) continue;
      Trial trial{.level = attempt.level, .isAutomatic = true, .replays = false};
      std::ranges::copy_if(attempt.heroes, std::back_inserter(trial.heroes), [](int hero) { return hero > 0; });
      trial.player = std::make_shared<QuillornSprotoType::Player>();
      proto::Decode(bytes, *trial.player);
      trials.push_back(trial);
    }
    std::fclose(notes);
  }
  return trials;
}

}  // namespace battle
