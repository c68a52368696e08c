/*
 * Checks the numbers a battle keeps for each team: damage factors, skill points and their clock,
 * total hit points, and the count of the dead. A fixture sets up a field and refers to the static
 * data of both teams, so a test sees each change at once. What a battle opens with depends on
 * global state, so tests first set the level, the account or the carried mana and then have the
 * opening worked out again. After that, steps and deaths move the numbers.
 */
#include "battle/core/battle_data.h"

#include <gmock/gmock.h>

#include "battle/core/hero_soul.h"
#include "battle/rules/battle_config.h"
#include "battle/rules/jamming_rule.h"
#include "battle/run/battle_start.h"
#include "battle/setup/battle_database.h"
#include "battle/setup/map_data.h"
#include "battle/setup/start_by_home_data.h"
#include "data/tables/MapLevel.h"
#include "state/game_data.h"
#include "state/guild/guild_team_data.h"
#include "state/levels/crusade.h"
#include "state/player_data.h"
#include "tests/battle/field.h"

namespace battle {
namespace {

struct BattleDataTest : testing::Test {
  // These globals do not belong to the field and would outlast the test. An account left logged
  // in, for one, changes the points a crusade opens with.
  ~BattleDataTest() override {
    state::GameData::Player.AccountId.clear();
    state::GameData::CursadeChallengeData = {};
    state::GameData::GetGuildCurrentTeamData().Battle = {};
  }
  static void Choose(ELevelType type) {
    for (const auto& [id, level] : data::MapLevelCsvData::Data) {
      // The type is worked out from the chosen id, so each id has to be written before it can be
      // tested. The first match stays chosen, and Init then runs for it.
      startByHomeData.LevelId = id;
      if (startByHomeData.LevelType() == type) return BattleData::Init();
    }
    FAIL() << "no such level";
  }
  static void Kill(BattleObject& object) { object.MadeDamage(DebugDamageSource(), object.CurHitPoint, true, false); }
  void AddHeroWithMana(ETeamSide side, FInt mana) {
    BattleTroopParam troop = BattleDatabase::GetTroopParamByCsvHeroInfo(Field::AnyHero);
    troop.HeroParam->InitMana = mana;
    field.Add(side, troop, {80, 48});
  }
  // Can be called repeatedly on one field: each call opens the battle anew from the present
  // globals. The player's points come first.
  std::pair<int, int> OpeningPoints() {
    const MapData& map = BattleRun::Data();
    BattleData::InitStartBattle(BattleTerms::OfChosenBattle(RecordOfField(1, {}, map), map));
    return {player.SkillPoint, ai.SkillPoint};
  }

  Field field;
  TeamData& player = BattleData::Team1Data;
  TeamData& ai = BattleData::Team2Data;
};

TEST_F(BattleDataTest, TheKindOfLevelChoosesTheDamageFactors) {
  const auto loss = [](ETeamSide side, int levelsAhead) {
    // Turns a factor into the percentage lost, rounded to the nearest whole number: 0.92 gives 8.
    return (100 - 100 * BattleData::GetLevelDifferentialPercentage(30, side, 30 + levelsAhead) + 0.5_fi).ToInt();
  };
  const auto bonus = [](EArmyType a, EArmyType b) { return BattleData::GetTroopRestrictionFactor(Side::Ai, a, b) - 1; };
  for (const auto [ahead, percent] : {std::pair(-5, 0), {1, 0}, {2, 8}, {6, 60}, {20, 72}}) {
    EXPECT_EQ(loss(Side::Player, ahead), percent);
    EXPECT_EQ(loss(Side::Ai, ahead), 0);
  }
  EXPECT_EQ(bonus(EArmyType::Melee, EArmyType::Rider), 0.15_fi);
  EXPECT_EQ(bonus(EArmyType::Rider, EArmyType::Melee), 0);
  EXPECT_EQ(bonus(EArmyType::None, EArmyType::All), -1);

  // Until now the Ai side lost nothing to higher levels. In the arena it does, from 3 levels on.
  Choose(ELevelType::Arena);
  for (const auto [ahead, percent] : {std::pair(2, 0), {3, 4}, {20, 30}}) EXPECT_EQ(loss(Side::Ai, ahead), percent);
  EXPECT_EQ(bonus(EArmyType::Ranged, EArmyType::Melee), 0.05_fi);

  EXPECT_GT(BattleData::GetPhysicalReducePercentage(4799), 0.25_fi);
  // The value falls with its argument but not below a quarter.
  EXPECT_EQ(BattleData::GetPhysicalReducePercentage(99999), 0.25_fi);
}

TEST_F(BattleDataTest, TheSkillClockStandsWhileTheBarIsFullAndKeepsItsPhase) {
  BattleData::Team1SkillPointAddRate = 2;
  BattleData::Team2SkillPointAddRate = 0.02_fi;  // seconds for a point; a step takes 0.04, so each step gives one
  // A point takes the player 2 seconds, or 50 steps, so at 49 his clock is one step short. Had it
  // run on during the 10 steps with a full bar, or started afresh, the single step at the end
  // would bring no point.
  field.Step(49);
  EXPECT_EQ(player.SkillPoint, 0);
  EXPECT_EQ(ai.SkillPoint, BattleConfig::MaxSkillPointCount);

  player.SkillPoint = BattleConfig::MaxSkillPointCount;
  field.Step(10);
  player.SkillPoint = 99;  // above the maximum the clock runs, and its next point sets the value to the maximum
  field.Step();
  EXPECT_EQ(player.SkillPoint, BattleConfig::MaxSkillPointCount);
}

TEST_F(BattleDataTest, TeamsOpenWithTheManaOfTheirHeroesAndOfTheRules) {
  AddHeroWithMana(Side::Player, 0.75_fi);
  AddHeroWithMana(Side::Player, 0.75_fi);
  const Tower& tower = field.AddTower(Side::Ai, 10001, {40, 48});
  JammingRuleManager::Add(BattleBeginManaCountJammingRule{{Side::Ai}, 20});
  JammingRuleManager::Add(BattleManaRecoverSpeedJammingRule{{Side::Ai}, 50});

  // The player has the usual 2 points and 1.5 from his heroes, added up before the fraction is
  // cut: 3. Cutting each 0.75 by itself would leave 2. The rules name only the Ai side, which gets
  // 2 + 20 points and half the period.
  EXPECT_EQ(OpeningPoints(), std::pair(3, 22));
  EXPECT_EQ(BattleData::SkillPointPeriod(Side::Player), 50);
  EXPECT_EQ(BattleData::SkillPointPeriod(Side::Ai), 25);
  EXPECT_EQ(ai.TotalBattleObjectHP, tower.MaxHitPoint);

  const Unit& latecomer = field.AddUnit(Side::Ai, chara::Swordman, {60, 48});
  BattleData::StartBattle();
  field.AddUnit(Side::Ai, chara::Swordman, {60, 40});
  // Whoever joins between the opening and StartBattle still counts towards the total; the swordman
  // added after it does not.
  EXPECT_EQ(ai.TotalBattleObjectHP, tower.MaxHitPoint + latecomer.MaxHitPoint);
}

TEST_F(BattleDataTest, TheCrusadeAndTheTowerCarryManaOver) {
  AddHeroWithMana(Side::Player, 3);
  AddHeroWithMana(Side::Ai, 4);
  Choose(ELevelType::Crusade);
  EXPECT_EQ(OpeningPoints(), std::pair(2, 2));  // nobody is logged in, so both have the usual 2 points

  state::GameData::Player.AccountId = "somebody";
  auto& crusade = state::GameData::CursadeChallengeData;
  auto& enemy = crusade.LevelsData.emplace_back().Battles.emplace_back();
  startByHomeData.CrusadeChallengeId = startByHomeData.CrusadeChallengeSelected = 1;
  enemy.StartManaPoint = crusade.StartManaPoint = 0;
  crusade.OneManaPointPercentage = 40;
  // For the enemy 0 means that nothing was carried over, so his hero's 4 count. For the player 0
  // is a real value, and only -1, used below, falls back to his hero's 3.
  EXPECT_EQ(OpeningPoints(), std::pair(0, 4));
  // The carried share of a point sets the clock forward. With a period of 50, 40 percent would be
  // 20 steps, but the fixed-point fraction falls just short and is cut to 19.
  EXPECT_EQ(player.SkillTimeFrameCount, BattleData::SkillPointPeriod(Side::Player) * 2 / 5 - 1);  // 40/100 < 0.4
  enemy.StartManaPoint = 7;
  crusade.StartManaPoint = -1;
  EXPECT_EQ(OpeningPoints(), std::pair(3, 7));

  auto& tower = state::GameData::GetGuildCurrentTeamData().Battle;
  tower.TourId = 1;
  Choose(ELevelType::GuildTower);
  tower.PlayerMana = tower.EnemyMana = 0;
  EXPECT_EQ(OpeningPoints(), std::pair(0, 2));
  // In the tower -1 differs from 0 for both sides.
  tower.PlayerMana = tower.EnemyMana = -1;
  EXPECT_EQ(OpeningPoints(), std::pair(5, 4));
}

TEST_F(BattleDataTest, CountsTheDeadByTypeAndRewardsTheFirstHeroTwice) {
  Kill(field.AddHero(Side::Ai, Field::AnyHero, {80, 48}));
  Kill(field.AddTower(Side::Ai, 10001, {40, 48}));
  Kill(field.AddHero(Side::Ai, Field::AnyHero, {80, 48}));
  Kill(field.AddHero(Side::Player, Field::AnyHero, {80, 48}));

  using Kills = TeamData::KillInfo;
  // Deaths are listed with the team that suffered them, merged by id in order of first death.
  EXPECT_THAT(ai.KillInfoList, testing::ElementsAre(Kills{Field::AnyHero, 2}, Kills{10001, 1}));
  EXPECT_EQ(std::tuple(ai.UnitDeadNumber, ai.HeroDeadNumber, ai.TowerDeadNumber), std::tuple(2, 2, 1));
  // Kills go to the side opposite the victim, although the damage came from a debug source.
  EXPECT_EQ(std::pair(player.HeroKillsNumber, ai.HeroKillsNumber), std::pair(2, 1));
  field.Step(25);
  EXPECT_EQ(player.SkillPoint, 0);
  field.Step();
  // Two heroes bring 2 + 1 points, and they arrive only in step 26.
  EXPECT_EQ(player.SkillPoint, 3);

  player.SkillPoint = BattleConfig::MaxSkillPointCount;
  HeroSoulManager::Create({});
  // Three souls are expected in all, as many as heroes died, although Create was called once more
  // with the bar full.
  EXPECT_EQ(field.Cues<cue::HeroSoul>().size(), 3u);
}

}  // namespace
}  // namespace battle
