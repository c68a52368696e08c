// What the challenges decide, and each of their views with something to show.
#include "core/json.h"
#include "data/localisation.h"
#include "data/tables/CorpsStar.h"
#include "data/tables/Heroes.h"
#include "features/challenges/corps/view_corps.h"
#include "features/challenges/corps/view_corps_detail.h"
#include "features/challenges/crusade/crusade_details.h"
#include "features/challenges/crusade/view_crusade_challenge.h"
#include "features/challenges/crusade/view_crusade_shop.h"
#include "features/challenges/troops/view_attack_on.h"
#include "features/challenges/troops/view_attack_on_detail.h"
#include "proto/battles.sproto.h"
#include "state/levels/troops_challenge.h"
#include "tests/ui/every_view.h"

namespace features {
namespace {

using namespace data::ERId;
using state::GameData;

state::CorpsBattleData& CorpsWith(int playerLevel, int levelsWon) {
  GameData::Player.Level = playerLevel;
  state::wire::CorpsChallenge corps{.entry = 5};
  for (int id = 1; id <= levelsWon; ++id) corps.conqueredLevels.push_back(id);
  GameData::UpdateCorpsChallenge(corps);
  return GameData::GetCorpsBattleData();
}

state::CursadeChallengeData& CrusadeAt(int level, bool won) {
  GameData::UpdateCrusadeChallenge({.level = level, .completed = won});
  return GameData::CursadeChallengeData;
}

CrusadeTeam BatteredTeam() {
  CrusadeTeam team{.EnemyPlayerName = "Wilhelmina [Longshanks]", .EnemyPlayerLevel = 100, .BattlePower = 1234567};
  for (const int id : {HERO_BAREN, HERO_HEART, HERO_BLACE, HERO_NICK, HERO_THEO}) {
    const auto hero =
        std::make_shared<state::HeroData>(state::HeroData::Init{.id = id, .level = 100, .star = 8, .breakLevel = 9});
    team.GroupData.push_back({.Id = id, .Troop = hero});
  }
  team.GroupData[1].LossData = {.AllDead = true, .HeroDead = true};
  team.GroupData[2].LossData = {.DeadNum = 5, .HitPointLose = team.GroupData[2].HeroData()->HP / 2};
  return team;
}

SAMPLE(ViewAttackOn, OneLocked) {
  GameData::Player.Level = 20;
  GameData::GetTroopsAttack(2).BonusTimes = 2;
}
SAMPLE(ViewAttackOnDetail, UsedUp) {
  GameData::Player.Level = 40;
  view.SetInfo(1);
}
SAMPLE(ViewCorps, FirstChapterWon) {
  CorpsWith(20, 4);
  view.SetInfo();
}
SAMPLE(ViewCorps, LastChapter) {
  CorpsWith(100, 46);
  view.SetInfo();
}
SAMPLE(ViewCorpsDetail, TwoRules) { view.SetInfo(CorpsWith(30, 6).LevelsData.at(7)); }
SAMPLE(ViewCrusadeChallenge, Eighth) {
  CrusadeAt(8, true);
  view.SetInfo(false);
}
SAMPLE(ViewCrusadeChallenge, Last) {
  CrusadeAt(12, false);
  view.SetInfo(false);
}
SAMPLE(ViewCrusadeLevelSingleDetail, Beaten) { view.SetInfoHistory(12, BatteredTeam()); }
SAMPLE(ViewCrusadeLevelDoubleDetail, SecondChosen) { view.SetInfo(6, 2, {BatteredTeam(), BatteredTeam()}, {}); }
SAMPLE(ViewCrusadeShop, BeforeItsGoods) {}

struct ChallengeRules : ui::PictureTest {
  ChallengeRules() { GameData::Init(); }
};

TEST_F(ChallengeRules, ADrillBeginsAtTheRememberedDifficultyOrTheHighest) {
  const struct {
    int level, remembered, expected;
  } cases[] = {{11, 0, 0}, {12, 0, 1}, {40, 0, 3}, {40, 2, 2}, {30, 3, 2}};
  for (const auto& c : cases)
    EXPECT_EQ(FirstDifficulty({12, 28, 38, 50}, c.level, c.remembered), c.expected) << c.level;
}

TEST_F(ChallengeRules, OnlyWhollyWonChaptersPayMedalsAndFillTheBar) {
  const struct {
    int level, won, paid;
    float firstBar;
    int chapter;
  } cases[] = {{1, 0, 0, 0, 1}, {20, 2, 0, 0.4f, 1}, {20, 4, 1, 1, 1}, {26, 7, 1, 1, 2}, {26, 8, 2, 1, 2}};
  for (const auto& c : cases) {
    const auto& corps = CorpsWith(c.level, c.won);
    int medals = 0;
    for (int chapter = 0; chapter < c.paid; ++chapter) medals += data::CorpsStarCsvData::DailyBonusNum(chapter);
    EXPECT_EQ(CalculateDailyBonusNum(corps), medals) << c.won;
    EXPECT_FLOAT_EQ(CorpsProgress(corps, 1), c.firstBar) << c.won;
    EXPECT_EQ(CurrentCorpsChapter(corps, 0), c.chapter) << c.won;
    EXPECT_EQ(CurrentCorpsChapter(corps, 3), 1);
  }
}

TEST_F(ChallengeRules, ACaptainIsNamedInThePlayersLanguage) {
  ui::ChangeLanguage(data::Language::CN);
  const std::string name = CorpsCaptainName(*CorpsWith(20, 0).LevelsData.at(1));
  EXPECT_EQ(name, data::Loc::Str(data::HeroesCsvData::NameKey(HERO_LOMEW)));
  EXPECT_NE(name, "Lobb");
}

TEST_F(ChallengeRules, OnlyRepeatsCountAgainstTheDaysTrials) {
  const auto& levels = CorpsWith(20, 1).LevelsData;
  EXPECT_EQ(CorpsRefusal(*levels.at(1), 5, 0), LOC_NO_ENOUGH_ENERGY);
  EXPECT_EQ(CorpsRefusal(*levels.at(1), 6, 0), LOC_CHALLENGE_TIMES_MAX_2);
  EXPECT_EQ(CorpsRefusal(*levels.at(1), 6, 1), 0);
  EXPECT_EQ(CorpsRefusal(*levels.at(2), 6, 0), 0);
}

TEST_F(ChallengeRules, EveryHeroThatARuleNamesIsRequired) {
  const auto rules = core::JSONObject::Parse(R"([{"rule": "OneHeroMustOnBattleRule", "factor": "HERO_BAREN"},
      {"rule": "GroupNumberRule", "factor": 3}, {"rule": "oneheromustonbattlerule", "factor": "HERO_NICK"}])");
  EXPECT_THAT(RequiredHeroes(rules), testing::ElementsAre(HERO_BAREN, HERO_NICK));
}

TEST_F(ChallengeRules, TheCrusadeShowsOneLevelAhead) {
  using enum CrusadeStage;
  const struct {
    int current;
    bool won;
    int level;
    CrusadeStage expected;
  } cases[] = {{3, false, 2, Done},  {3, false, 3, ToFight}, {3, true, 3, Won},  {3, true, 4, Next},
               {3, true, 5, Hidden}, {13, false, 12, Done},  {0, false, 1, Next}};
  for (const auto& c : cases) EXPECT_EQ(StageOf(CrusadeAt(c.current, c.won), c.level), c.expected) << c.level;
}

TEST_F(ChallengeRules, AnEnemyShowsWhatHeHasLost) {
  auto& view = ui::ViewManager::Show<ViewCrusadeLevelSingleDetail>();
  const CrusadeTeam team = BatteredTeam();
  view.SetInfo(1, team, {});
  const auto& members = view.team->memberInfo;
  const int all = team.GroupData[2].HeroData()->CharacterCount;
  EXPECT_EQ(members[0]->spriteBloodBar->share, 1);
  EXPECT_EQ(members[1]->spriteBloodBar->share, 0);
  EXPECT_THAT(members[1]->labelTroopsNum->text, testing::StartsWith("0/"));
  EXPECT_NEAR(members[2]->spriteBloodBar->share, 0.5, 0.01);
  EXPECT_EQ(members[2]->labelTroopsNum->text, fmt::format("{}/{}", all - 5, all));
}

}  // namespace
}  // namespace features
