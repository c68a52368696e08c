#include "tests/survey/lives.h"

#include <sys/wait.h>
#include <unistd.h>

#include "tests/localserver/realm/daily_player.h"

namespace battle {
namespace {

using state::GameData;

// Wins every battle, and so goes on as soon as he dares to. Notes the player before each new level.
class Life : public localserver::DailyPlayer {
 public:
  Life(int seed, std::FILE* notes) {
    engine::Random::Seed(seed);
    habits.isLazy = seed % 3 == 0;
    habits.paysGems = seed % 3 == 2;
    if (habits.paysGems) habits.daring = 1;  // his might grows by what is missing within two or three days
    beforeNewLevel = [this, notes](int level) {
      const std::string player = proto::Encode(Look());
      const size_t head[] = {size_t(level), player.size()};
      std::fwrite(head, sizeof(head), 1, notes);
      std::fwrite(player.data(), player.size(), 1, notes);
    };
  }

  void TestBody() override {
    constexpr int Year = 365;
    Prepare(R"({"account": "anna", "tutorialsDone": "all"})");
    const auto hasWonAll = [] {
      return GameData::IsPassLevel(GameData::GetCurrentLevel()) && GameData::GetNewestLevel(true)->Star > 0;
    };
    for (int day = 0; day < Year && !(day > 0 && hasWonAll()); ++day) Live(1);
  }
};

}  // namespace

std::vector<Trial> TrialsOfDailyPlayers() {
  constexpr int FirstLevel = 201;
  constexpr int Lives = 24;  // free, paying and lazy in turn
  std::vector<std::FILE*> lives;
  for (int seed = 1; seed <= Lives; ++seed) {
    lives.push_back(std::tmpfile());
    if (fork() != 0) continue;
    const auto folder = std::filesystem::temp_directory_path() / fmt::format("survey_life_{}", getpid());
    engine::Files::SetDataDir(folder);
    Life(seed, lives.back()).TestBody();
    std::filesystem::remove_all(folder);
    std::fflush(lives.back());
    _exit(testing::UnitTest::GetInstance()->Failed());
  }
  for (int status; wait(&status) > 0;)
    if (status != 0) throw std::runtime_error("a player's life broke off");

  std::vector<Trial> trials;
  for (std::FILE* const notes : lives) {
    std::rewind(notes);
    for (size_t head[2]; std::fread(head, sizeof(head), 1, notes) == 1;) {
      std::string bytes(head[1], 0);
      std::fread(bytes.data(), bytes.size(), 1, notes);
      const auto player = std::make_shared<QuillornSprotoType::Player>();
      proto::Decode(bytes, *player);
      if (int(head[0]) >= FirstLevel) trials.push_back({.level = int(head[0]), .replays = false, .player = player});
    }
    std::fclose(notes);
  }
  return trials;
}

}  // namespace battle
