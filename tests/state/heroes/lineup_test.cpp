#include "state/heroes/lineup.h"

#include "tests/state/opponents.h"

namespace state {
namespace {

TEST(Lineup, GivesEverybodyACellOfHisOwn) {
  struct {
    std::vector<int> cells;
    std::string_view placed;
  } cases[] = {
      {{3, -1, -1, 0}, "0@3 1@1 2@2 3@0"},
      {{0, -1, 2, -2}, "0@0 1@1 2@2 3@3"},
      {{14, 15, 14, -1}, "0@14 3@0"},
      {std::vector<int>(16, -1), "0@0 1@1 2@2 3@3 4@4 5@5 6@6 7@7 8@8 9@9 10@10 11@11 12@12 13@13 14@14"},
      {{}, ""},
  };
  engine::LogCapture log;
  for (const auto& c : cases) {
    std::vector<FightHeroData> lineup;
    for (int cell : c.cells) lineup.push_back({.Id = static_cast<int>(lineup.size()), .Pos = cell});
    EXPECT_EQ(Text(PlaceDefenders(lineup)), c.placed);
  }
  EXPECT_EQ(log.entries.size(), 3u);
}

}  // namespace
}  // namespace state
