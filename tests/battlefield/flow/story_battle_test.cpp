// From home into a level of the map and back, against the local server.
#include "battle/core/battle_object_manager.h"
#include "battle/run/skill_time.h"
#include "battle/units/hero.h"
#include "battlefield/results/view_battle_lose.h"
#include "battlefield/results/view_battle_victory.h"
#include "battlefield/tutorial/battle_tutorial_helper.h"
#include "data/tables/BGM.h"
#include "data/tables/CorpsBattle.h"
#include "data/tables/MapLevel.h"
#include "data/tables/texts_battle.h"
#include "engine/audio/audio.h"
#include "net/errors.h"
#include "proto/battles.sproto.h"
#include "state/ask.h"
#include "state/levels/level_data.h"
#include "tests/battlefield/battle_test.h"
#include "ui/boxes/message_box.h"

namespace battlefield {
namespace {

using state::GameData;
using namespace data::ERId;

class StoryBattle : public BattleTest {
 protected:
  StoryBattle() { LogIn(); }

  static engine::Routine<> AskToStart() {
    if (co_await state::Ask<state::wire::LevelStartBattle>({.levelId = 101})) features::EnterBattle({.LevelId = 101});
  }
  void StartFirstLevel() {
    engine::Engine::Run(AskToStart());
    ASSERT_TRUE(Until([] { return BattleManager::IsExist() && !app::GameLoadingManager::IsLoading(); }));
  }
  void FightFirstLevel() {
    StartFirstLevel();
    AwaitField();
    StartFight();
  }
  std::string Question() {
    const auto* box = Shown<ui::MessageBox>();
    return box ? box->labelMsg->text : "no box";
  }
};

TEST_F(StoryBattle, AVictoryIsReportedShownAndTakenHome) {
  const int gold = GameData::Player.Gold;
  FightFirstLevel();
  Manager().SetAutomaticBattle(true);
  ASSERT_TRUE(FightToDecision());
  ASSERT_TRUE(Shown<ViewBattleVictory>());
  EXPECT_GT(GameData::Level(101)->Star, 0);
  EXPECT_TRUE(GameData::Level(102));
  EXPECT_GT(GameData::Player.Gold, gold);
  EXPECT_FALSE(GameData::FightHeroes.empty());
  Tap("PAN_Knights_LevelUp/card/buttonClose");
  Tap("buttonOK");
  EXPECT_TRUE(ComesHome());
  EXPECT_FALSE(battle::BattleRun::IsInit());
}

TEST_F(StoryBattle, AfterADefeatTheLevelCanBeFoughtAgain) {
  FightFirstLevel();
  const engine::Ref<BattleManager> first = &Manager();
  Manager().DebugEndBattle(false, true);
  Tap("buttonBattleAgain");
  ASSERT_TRUE(Until([&] { return !first && State() == EBattleState::Preparation; }));
  Manager().DebugEndBattle(false, true);
  Tap("buttonReturn");
  EXPECT_TRUE(ComesHome());
  EXPECT_EQ(GameData::Level(101)->Star, 0);
}

TEST_F(StoryBattle, ARefusedReportLeadsHomeWithTheServersWord) {
  FightFirstLevel();
  server->game.faults.error = net::NOT_IN_GUILD;
  Manager().DebugEndBattle(true, false);
  EXPECT_THAT(CloseBox(), testing::HasSubstr("As asked for."));
  EXPECT_EQ(features::endBattleData.BattleErrorCode, net::NOT_IN_GUILD);
  EXPECT_TRUE(ComesHome());
  EXPECT_EQ(GameData::Level(101)->Star, 0);
}

TEST_F(StoryBattle, AReportWithoutAnswerIsNotDroppedWithoutAWord) {
  FightFirstLevel();
  server->game.faults.lostAnswers = 1;
  server->game.faults.refuseResume = true;
  Manager().DebugEndBattle(true, false);
  CloseBox();
  EXPECT_EQ(Question(), Str(data::ERId::LOC_BATTLE_REPORT_LOST));
  Tap("buttonNo");
  EXPECT_TRUE(ComesHome());
}

TEST_F(StoryBattle, AReportWhoseAnswerWasLostIsNotCountedAgain) {
  FightFirstLevel();
  server->game.faults.lostAnswers = 1;
  server->game.faults.refuseResume = true;
  Manager().DebugEndBattle(true, false);
  CloseBox();
  Tap("buttonYes");
  EXPECT_EQ(CloseBox(), Str(LOC_OUT_OF_SYNC));  // the game restarts, and finds the victory on the server
  ASSERT_TRUE(See("goContinue"));
  Tap("buttonContinue");
  Tap("ViewAnnouncement/card/buttonClose");
  Tap("buttonLogin");
  Type("inputPassowrd", "secret");
  Tap("ViewLogin/card/buttonLogin");
  ASSERT_TRUE(ComesHome());
  EXPECT_EQ(GameData::Level(101)->Star, 3);
  EXPECT_EQ(GameData::Level(101)->Entry, 1);
}

TEST_F(StoryBattle, AVictoryIsReportedThoughTheSimulationStopsInASkillTime) {
  FightFirstLevel();
  battle::SkillTime::Add(*battle::BattleObjectManager::FindHero(battle::Side::Player).front());
  Manager().DebugEndBattle(true, false);
  battle::BattleRun::Finish();  // called again, as by a step whose error comes back
  ASSERT_TRUE(Shown<ViewBattleVictory>());
  EXPECT_EQ(GameData::Level(101)->Star, 3);
}

TEST_F(StoryBattle, ABrokenMapLeadsHomeWithAMessage) {
  std::string& file = const_cast<data::MapLevelRecord&>(data::MapLevelCsvData::At(101)).MapFileName;
  const std::string sound = file;
  for (const char* broken : {"missing", "../PlayerData/tutorialPlayerData"}) {
    file = broken;
    StartFirstLevel();
    file = sound;
    EXPECT_EQ(CloseBox(), Str(LOC_DATA_ABNORMAL));
    EXPECT_TRUE(ComesHome());
  }
  ExpectError("Map/BattleMap/");
}

TEST_F(StoryBattle, MissingRulesLeadHomeWithAMessage) {
  std::string& file = const_cast<data::CorpsBattleRecord&>(data::CorpsBattleCsvData::At(1)).JammingRule;
  const std::string sound = std::exchange(file, "missing");
  features::EnterBattle({.LevelId = data::CorpsBattleCsvData::MapLevel(1), .CorpsBattleId = 1});
  EXPECT_EQ(CloseBox(), Str(LOC_DATA_ABNORMAL));
  file = sound;
  EXPECT_TRUE(ComesHome());
  ExpectError("Can not find jamming rule file");
}

struct ScriptThatFails : BattleTutorial {
  void OnAfterLoadWave() override { throw std::runtime_error("two heroes on one cell"); }
};

TEST_F(StoryBattle, ABattleThatCannotGoOnLeadsHomeToo) {
  FightFirstLevel();
  battle::BattleRun::EndBattle(battle::EBattleOutcome::Undecided);
  EXPECT_EQ(CloseBox(), Str(LOC_DATA_ABNORMAL));
  ASSERT_TRUE(ComesHome());

  constexpr int UnusedId = 9999;
  ExpectError("two heroes on one cell");
  StartFirstLevel();
  BattleTutorialHelper::Provide<ScriptThatFails>({UnusedId});
  Manager().initData.TutorialId = UnusedId;
  Manager().Restart();
  BattleTutorialHelper::Makers().erase(UnusedId);
  EXPECT_EQ(CloseBox(), Str(LOC_DATA_ABNORMAL));
  EXPECT_TRUE(ComesHome());
}

// The prologue is a tutorial's business, whichever scenes there are.
TEST_F(BattleTest, WithoutItsScriptATutorialLendsNoBattle) {
  GoHome();
  ASSERT_EQ(GameData::GetCurrentTutorial(), 1);
  battle::startByHomeData = {.LevelId = 104};
  const battle::BattleInitData input = InputOfChosenBattle();
  EXPECT_EQ(input.TutorialId, 0);
  EXPECT_TRUE(input.UseServerPlayerData && input.UploadBattleResult);
}

TEST_F(StoryBattle, PlaysTheMusicOfItsChapter) {
  Enter({.LevelId = 818});
  StartFight();
  const auto playsIt = [](const engine::AudioSource* source) {
    return source->Playing() && source->clip == engine::Clip::Load("BGM/" + data::BGMCsvData::ClipName(BGM_CHAPTER_8));
  };
  EXPECT_TRUE(std::ranges::any_of(engine::Scenes::FindAll<engine::AudioSource>(), playsIt));
}

}  // namespace
}  // namespace battlefield
