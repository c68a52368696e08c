/*
 * Tries how a map takes in the player's troops: one by one through adding and removing, by a
 * line-up worked out against the enemies, and by the choice of who fights at all. Open feeds the
 * map made-up map and player data, and Placed turns the outcome into a short text to compare. The
 * jamming rules and the database are shared state that outlives a test, so the fixture empties
 * both afterwards.
 */
#include "battle/setup/map_data.h"

#include "battle/rules/jamming_rule.h"
#include "battle/setup/battle_database.h"
#include "state/heroes/hero_data.h"
#include "tests/battle/field.h"
#include "tests/battle/setup/errors.h"

namespace battle {
namespace {

// The player has troops 1 to 4, spearmen, and 5 and 6, archers. Each has its id for a level. The map places none of
// them.
class Deployment : public testing::Test {
 protected:
  ~Deployment() override {
    JammingRuleManager::Clear();
    BattleDatabase::Clear();
  }

  // The enemies are towers in a single wave, with ids from 1, at x 30 and 16 apart in height: row
  // 2 stands at y 16 + 16 * 2 = 48. Rows outside 0 to 4 are allowed and put an enemy beyond the
  // cells.
  void Open(std::vector<int> cells, std::initializer_list<int> enemyRows = {}) {
    LoadTables();
    BattleMapJsonData file = {.AvaliableGrid = std::move(cells), .Width = 160, .Height = 96, .MaxFightingHeroNum = 0};
    file.WavesData.emplace_back();
    for (const int row : enemyRows) {
      const int id = static_cast<int>(file.EnemyTroopsData.size()) + 1;
      file.EnemyTroopsData.push_back({.Id = id, .TowerType = 10001});
      file.WavesData[0].Enemies.push_back({id, {{30, 16 + 16 * row}, {1, 0}}});
    }
    BattleMapPlayerJsonData player;
    for (int id = 1; id <= 6; ++id) {
      const int soldiers = id <= 4 ? chara::Swordman : chara::Archer;
      player.heroes.push_back({.Id = id, .HeroType = 100, .CharacterType = soldiers, .CharacterNum = 4, .Level = id});
    }
    map.Init(file, player);
  }

  // The placed troops with their cells, such as "1@20 5@32", in the order in which their groups will be made.
  std::string Placed() const {
    std::string text;
    for (const BattleTroopData& troop : map.GetTroopDataOnSlot(Side::Player))
      text += fmt::format("{}{}@{}", text.empty() ? "" : " ", troop.Id, map.GetBattleSlotId(troop.Id, Side::Player));
    return text;
  }

  const std::vector<int> attackerCells = {20, 21, 22, 23, 24, 25, 26, 27, 28, 29, 30, 31, 32, 33, 34};
  MapData map;
};

// Troops 1, 2 and 3 take the first three places. Removing 2 frees the second, so 4 goes between 1
// and 3 although it came last.
TEST_F(Deployment, ANewcomerTakesThePlaceInTheOrderThatWasFreedLast) {
  Open({20, 21, 22, 30});
  EXPECT_EQ(map.GetSlot(21, Side::Player), (BattleMapSlot{{96, 32}, {-1, 0}}));
  map.AddTroopInSlot(1, 20, Side::Player);
  map.AddTroopInSlot(2, 22, Side::Player);
  EXPECT_EQ(map.GetEmptySlotIndex(Side::Player), 21);
  map.AddTroopInSlot(3, 21, Side::Player);
  map.RemoveTroopInSlot(2, Side::Player);
  map.AddTroopInSlot(4, 30, Side::Player);
  EXPECT_EQ(Placed(), "1@20 4@30 3@21");
  EXPECT_EQ(map.GetTroopDataIdBySlotId(22, Side::Player), 0);
  EXPECT_EQ(map.GetBattleSlot(map.GetTroopData(2, Side::Player), Side::Player), nullptr);

  EXPECT_THROW(map.AddTroopInSlot(5, 20, Side::Player), std::runtime_error);
  EXPECT_EQ(ErrorOf([&] { map.RemoveTroopInSlot(7, Side::Player); }), "can not find team id 7");
  EXPECT_EQ(ErrorOf([&] { map.GetSlots(ETeamSide::All); }), "can not handle side");
  map.AddTroopInSlot(2, 22, Side::Player);
  // Four troops now hold the four open cells, and -1 says that none is left.
  EXPECT_EQ(map.GetEmptySlotIndex(Side::Player), -1);
}

TEST_F(Deployment, MeleeFacesTheEnemyAndRangedStandsBehind) {
  // Opens the map anew for each case, so that no line-up sees the troops of the one before.
  const auto place = [&](std::initializer_list<int> enemyRows, std::vector<int> ids, MapData::Lineup remembered = {}) {
    Open(attackerCells, enemyRows);
    map.AutoAssiginSlot(ids, remembered);
    return Placed();
  };
  EXPECT_EQ(place({}, {1}), "1@20");
  EXPECT_EQ(place({2}, {5, 1}), "1@22 5@32");
  // Both enemies are in row 3, but one cell of the front column faces it: troop 1 gets 23 and
  // troop 2 goes to the first cell, 20.
  EXPECT_EQ(place({3, 3}, {1, 2}), "1@23 2@20");
  EXPECT_EQ(place({-1, 5, 5}, {1}), "1@24") << "beyond the grid counts as its outer rows";
  // Two troops remember cell 33. The first in the list keeps it and the other is placed afresh,
  // while the archer may go back to a front cell.
  EXPECT_EQ(place({}, {1, 2, 5}, {{1, 33}, {2, 33}, {5, 24}}), "1@33 2@20 5@24");
  // A remembered -1 means no cell, which costs troop 2 nothing: it keeps 27. Cell 3 in the next
  // case isn't open, and there troop 2 loses 27 too.
  EXPECT_EQ(place({}, {1, 2}, {{1, -1}, {2, 27}}), "1@20 2@27");
  EXPECT_EQ(place({}, {1, 2}, {{1, 3}, {2, 27}}), "1@20 2@21") << "one closed cell spoils the whole line-up";
  EXPECT_EQ(place({}, {1, 2}, {{1, 99}, {2, 27}}), "1@20 2@21");
}

TEST_F(Deployment, WhoFindsNoCellStaysAtHome) {
  engine::LogCapture log;
  Open({26, 27});
  // The archer comes first in the list, yet the spearmen get the two cells.
  map.AutoAssiginSlot(std::array{5, 1, 2}, {});
  EXPECT_EQ(Placed(), "1@26 2@27");
  EXPECT_TRUE(log.Contains("troop 5"));
}

TEST_F(Deployment, KeepsTheLastFightersAndFillsUpWithTheHighest) {
  using testing::ElementsAre;
  Open(attackerCells);
  const auto choose = [&](std::vector<int> last, int most, bool fill, int minLevel = 0) {
    return map.AutoChooseFightingHero(last, most, fill, minLevel, false);
  };
  // The unknown id 77 and the second 2 drop out. Levels equal ids here, so the two free places go
  // to 6 and 5.
  EXPECT_THAT(choose({2, 77, 1, 2}, 4, true), ElementsAre(2, 1, 6, 5));
  EXPECT_THAT(choose({2, 1}, 4, false), ElementsAre(2, 1));
  EXPECT_THAT(choose({1, 2, 3}, 3, true), ElementsAre(1, 2, 3));
  // With more last fighters than places the highest levels stay, not the first in the list.
  EXPECT_THAT(choose({1, 2, 3}, 2, true), ElementsAre(3, 2));
  EXPECT_THAT(choose({1, 4}, 9, true, 4), ElementsAre(4, 6, 5));
  JammingRuleManager::Add(BattleLimitArmyTypeJammingRule{{Side::Player}, EArmyType::Melee});
  EXPECT_THAT(choose({5, 1}, 2, true), ElementsAre(1, 4));
}

TEST_F(Deployment, RulesLimitGroupsAndSendSoldiersHome) {
  // The rules come before Open because Init already places troops under them, with no call to the
  // line-up here.
  JammingRuleManager::Add(BattleLimitGroupNumberJammingRule{{Side::Ai}, 2});
  JammingRuleManager::Add(NoCharacterJammingRule{{Side::Player}});
  Open(attackerCells);
  EXPECT_EQ(Placed(), "6@30 5@31");
  EXPECT_EQ(map.GetTroopData(6, Side::Player).Param.CharacterNum, 0);
}

}  // namespace
}  // namespace battle
