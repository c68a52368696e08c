#include "state/levels/crusade.h"

#include "data/tables/CrusadeChallenge.h"
#include "data/tables/CrusadeChallengeBattleSoul.h"
#include "data/tables/CrusadeChallengeGold.h"
#include "data/tables/VIP.h"
#include "proto/battles.sproto.h"
#include "state/levels/crusade_chest.h"
#include "state/screen_port.h"
#include "tests/state/opponents.h"

namespace state {
namespace {

using wire::CrusadeHero;

// Two levels with two battles each; the player owns Carla and Dora.
class Crusade : public Opponents {
 protected:
  Crusade() {
    Rows<data::CrusadeChallengeCsvData>() = {{.MapLevel = {901, 902}, .TreasureType = "normal"},
                                             {.MapLevel = {903, 904}, .TreasureType = "Advanced"}};
    GameData::AddHero(*HeroOf(Carla));
    GameData::AddHero(*HeroOf(Dora));
  }

  static std::shared_ptr<wire::CrusadeTeam> Team(std::string name) {
    auto team = Make<wire::CrusadeTeam>({.name = name, .level = 30, .mana = 2, .manaCooldown = 50});
    team->heroes = {HeroOf(Nobody), HeroOf(Dora)};
    team->heroesInfo = {Make<CrusadeHero>({.id = Nobody, .hp = 1}), Make<CrusadeHero>({.id = Dora, .hp = 40})};
    team->fightHeroes = {Make<wire::FightHero>({.id = Nobody}), Make<wire::FightHero>({.id = Dora, .pos = -1})};
    return team;
  }
  static wire::CrusadeChallenge OnLevelTwo() {
    wire::CrusadeChallenge challenge{.level = 2, .selectLevel = 2, .mana = -1};
    challenge.heroes = {Make<CrusadeHero>({.id = Carla, .hp = 30, .character = 2})};
    challenge.teams = {Team("Ugo"), Team("Vera"), Team("one too many")};
    challenge.historyTeams = {Make<wire::CrusadeHistoryTeam>({.name = "Tom"})};
    challenge.historyTeams[0]->heroes = {Make<wire::HeroBase>({.id = Carla, .lv = 1, .evl = 1})};
    return challenge;
  }

  CursadeChallengeData& crusade = GameData::CursadeChallengeData;
  engine::LogCapture log;
};

TEST_F(Crusade, HasOneMoreLevelThanTheTable) {
  GameData::UpdateCrusadeChallenge({});
  EXPECT_TRUE(crusade.FreeReset());
  ASSERT_EQ(crusade.LevelsData.size(), 3u);
  EXPECT_EQ(crusade.LevelsData[0].TreasureType, CursadeChallengeData::ETreasureType::Normal);
  EXPECT_EQ(crusade.LevelsData[2].TreasureType, CursadeChallengeData::ETreasureType::Advanced);
  EXPECT_EQ(crusade.FindBattleData(2, 1)->MapLevelId, 903);
  EXPECT_EQ(crusade.FindBattleData(3, 1)->MapLevelId, 0);
  EXPECT_EQ(crusade.FindBattleData(0, 1), nullptr);
  EXPECT_EQ(crusade.FindBattleData(2, 3), nullptr);
  EXPECT_TRUE(GameData::GetCursadeChallengeEnemyHeroes().empty());
}

TEST_F(Crusade, GoesOnWhereItWas) {
  GameData::UpdateCrusadeChallenge(OnLevelTwo());
  EXPECT_TRUE(log.Contains("Level 2 has no battle 3"));
  EXPECT_TRUE(crusade.LevelsData[0].HasWin && crusade.LevelsData[0].TreasureOpened);
  EXPECT_FALSE(crusade.LevelsData[1].HasWin || crusade.LevelsData[1].TreasureOpened);
  EXPECT_EQ(crusade.LevelsData[0].History->EnemyPlayerName, "Tom");
  EXPECT_FALSE(crusade.LevelsData[1].History);
  EXPECT_EQ(crusade.SelectedBattle()->EnemyPlayerName, "Vera");

  auto mine = GameData::GetCursadeChallengePlayerHeroes();
  ASSERT_EQ(mine.size(), 2u);
  EXPECT_EQ(mine[0].LossData.HitPointLose, 30);
  EXPECT_EQ(mine[0].LossData.DeadNum, 2);
  EXPECT_EQ(mine[1].LossData.HitPointLose, 0);
  auto enemies = GameData::GetCursadeChallengeEnemyHeroes();
  ASSERT_EQ(enemies.size(), 1u) << "nobody knows one of them";
  EXPECT_EQ(enemies[0].HeroData()->Id, Dora);
  EXPECT_EQ(enemies[0].LossData.HitPointLose, 40);
  EXPECT_EQ(Text(GameData::GetCursadeChallengeEnemyFightingHeroes()), "722@0");
}

TEST_F(Crusade, CarriesLossesToTheNextBattle) {
  GameData::UpdateCrusadeChallenge(OnLevelTwo());
  wire::CrusadeChallengeEndBattle::request req{
      .myMana = 3, .myManaCooldown = 20, .opponentMana = 0, .opponentManaCooldown = 90};
  req.myHeroes = {Make<CrusadeHero>({.id = Carla, .hp = 35}), Make<CrusadeHero>({.id = Dora, .heroDead = true})};
  req.opponentHeroes = {Make<CrusadeHero>({.id = Dora, .allDead = true})};
  req.fightHeroes = {Make<wire::FightHero>({.id = Carla, .pos = 22})};
  wire::CrusadeChallengeEndBattle::response res{.completed = true};
  res.newHistoryTeam = Make<wire::CrusadeHistoryTeam>({.name = "Vera"});
  res.rewards = Reward(500, 6);
  GameData::Update(res, req);

  auto mine = GameData::GetCursadeChallengePlayerHeroes();
  EXPECT_EQ(mine[0].LossData.HitPointLose, 35) << "totals, not additions";
  EXPECT_TRUE(mine[1].LossData.HeroDead);
  EXPECT_TRUE(GameData::GetCursadeChallengeEnemyHeroes()[0].LossData.AllDead);
  EXPECT_EQ(crusade.StartManaPoint, 3);
  EXPECT_EQ(crusade.SelectedBattle()->OneManaPointPercentage, 90);
  EXPECT_TRUE(crusade.LevelsData[1].HasWin);
  EXPECT_EQ(crusade.LevelsData[1].History->EnemyPlayerName, "Vera");
  EXPECT_EQ(Text(crusade.FightHeroes), "721@22");
  EXPECT_EQ(GameData::ItemCount(500), 6);

  res.error = Make<wire::Error>({.code = 1});
  GameData::Update(res, req);
  EXPECT_EQ(GameData::ItemCount(500), 6);
}

TEST_F(Crusade, MovesOnWithTheTreasure) {
  struct Screen : ScreenPort {
    void ShowServerError(const wire::Error&, std::function<void()>) override { ++errors; }
    void ShowRewards(const PlayerData& before, const proto::Records<wire::Reward>&,
                     std::function<void()> end) override {
      gemsBefore = before.Gem;
      ended = std::move(end);
    }
    int errors = 0, gemsBefore = -1;
    std::function<void()> ended;
  };
  auto* screen = new Screen;
  Ports::screen.reset(screen);
  GameData::UpdateCrusadeChallenge(OnLevelTwo());
  int told = 0;

  wire::CrusadeChallengeReward::response res{.level = 3, .selectLevel = 0};
  res.error = Make<wire::Error>({.code = 1});
  crusade.Update(res, [&] { ++told; });
  EXPECT_EQ(screen->errors, 1);
  EXPECT_EQ(crusade.CurrentLevel, 2);

  res.error = nullptr;
  res.rewards = Reward(data::ERId::ITEM_CRYSTAL, 30);
  crusade.Update(res, [&] { ++told; });
  EXPECT_EQ(crusade.CurrentLevel, 3);
  EXPECT_TRUE(crusade.LevelsData[1].TreasureOpened);
  EXPECT_EQ(GameData::Player.Gem, 30);
  EXPECT_EQ(screen->gemsBefore, 0);
  EXPECT_EQ(told, 0);
  screen->ended();
  EXPECT_EQ(told, 1);
  Ports::screen = std::make_unique<ScreenPort>();
}

TEST_F(Crusade, ChestsPayTheWholePercentageOfAVipPlayersGold) {
  Rows<data::CrusadeChallengeGoldCsvData>() = {{.Chest2 = 333}};
  Rows<data::CrusadeChallengeBattleSoulCsvData>() = {{.Chest2 = 40}};
  Rows<data::VIPCsvData>() = {{.CrusadeChallengeGold = 0}, {.CrusadeChallengeGold = 150}};
  EXPECT_EQ(CrusadeChest::Of(2, 1, 0).gold, 333);
  EXPECT_EQ(CrusadeChest::Of(2, 1, 1).gold, 499);
  EXPECT_EQ(CrusadeChest::Of(2, 1, 1).battleSoul, 40);
}

}  // namespace
}  // namespace state
