#include "state/levels/troops_challenge.h"

#include "data/tables/PlayModeAttackOn.h"
#include "proto/battles.sproto.h"
#include "tests/state/opponents.h"

namespace state {
namespace {

TEST_F(Opponents, AllowTroopsChallengesByWeekday) {
  constexpr int Mode = 1;
  Rows<data::PlayModeAttackOnCsvData>()[Mode] = {.MondayChallengeCount = 1,
                                                 .TuesdayChallengeCount = 2,
                                                 .SundayChallengeCount = 7,
                                                 .MondayBonusTimes = 10,
                                                 .TuesdayBonusTimes = 20,
                                                 .SundayBonusTimes = 70};
  wire::TroopsChallenge challenge;
  challenge.attacks = {Make<wire::TroopsAttack>({.id = Mode, .entry = 1, .conqueredLevels = {1, 2, 1}}),
                       Make<wire::TroopsAttack>({.id = 99})};
  challenge.fightHeroes = {Make<wire::FightHero>({.id = Carla, .pos = 20})};
  engine::LogCapture log;
  for (auto [day, count, bonus] : {std::array{0, 2, 20}, {5, 7, 70}, {6, 1, 10}}) {
    elapsed = day * 86400;
    GameData::UpdateTroopsChallenge(challenge);
    EXPECT_EQ(GameData::GetTroopsAttack(Mode).MaxChallengeCount, count);
    EXPECT_EQ(GameData::GetTroopsAttack(Mode).BonusTimes, bonus);
  }
  EXPECT_EQ(GameData::GetTroopsAttack(Mode).Win, (std::vector{1, 2}));
  EXPECT_EQ(Text(GameData::GetTroopsChallengeFightingHeroes()), "721@20");
  EXPECT_TRUE(log.Contains("99"));

  GameData::AddHero(*HeroOf(Carla));
  wire::TroopsChallengeEndBattle::response end{.entry = 3, .energy = 5, .playerLevel = 12, .playerExp = 8};
  end.heroes = {Make<wire::Hero>({.id = Carla, .lv = 4, .exp = 9}), Make<wire::Hero>({.id = Nobody, .lv = 4})};
  end.rewards = Reward(500, 6);
  GameData::Update(end, {.id = Mode, .level = 3, .win = true});
  EXPECT_TRUE(GameData::GetTroopsAttack(Mode).IsWin(3));
  EXPECT_EQ(GameData::GetTroopsAttack(Mode).CurrentChallengeCount, 3);
  EXPECT_EQ(GameData::Player.Level, 12);
  EXPECT_EQ(GameData::Hero(Carla)->Level, 4);
  EXPECT_EQ(GameData::ItemCount(500), 6);
}

}  // namespace
}  // namespace state
