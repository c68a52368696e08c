/*
 * Takes screenshots of the battle's interface for a person to look at and checks nothing itself.
 * Each test opens a scene with 45 heroes, drives it to the moments of interest and saves pictures
 * through P. The leading digits and letters of the names keep the files in the order of the
 * scenes.
 */
#include "tests/battlefield/hud/hud_test.h"
#include "ui/widgets/local.h"
namespace battlefield { namespace {
struct Look : HudTest {
  // TAG, W and H have to be set in the environment, as the results of getenv are used without a
  // check. TAG begins the file names, and a first letter c selects the language CN.
  std::string tag = getenv("TAG");
  Look() {
    engine::Window::Open({.width = atoi(getenv("W")), .height = atoi(getenv("H")), .headless = true});
    engine::Renderer::Start(); engine::Renderer::everyFrame = false;
    ui::ChangeLanguage(tag[0]=='c' ? data::Language::CN : data::Language::EN);
  }
  ~Look() override { engine::Engine::Reset(); engine::Renderer::Stop(); engine::Window::Close(); }
  void P(std::string n) { Step(); engine::Renderer::Screenshot("/tmp/hud/" + tag + "_" + n + ".png"); }
};
TEST_F(Look, Story) {
  Own(45); OpenLevel({.LevelId = 103}); Pass(1.5f); P("1prep");
  OpenMenu(); P("2menu");
  Menu().libHeroes[2]->Get<engine::Listener>()->tooltip.Raise(true); Pass(0.3f); P("3tip");
  Menu().libHeroes[2]->Get<engine::Listener>()->tooltip.Raise(false);
  EmptyTheDock(); Pass(1.2f); P("4empty");
  // Takes every third entry, 0 to 12, so the list needs at least 13.
  for (int i = 0; i < 5; ++i) Choose(*Menu().libHeroes[i*3]);
  Menu().Close(); Pass(1);
  Manager().StartBattle(); Until([]{return State()==EBattleState::PreBattle;}); Pass(1); P("5start");
  Pass(3); SkillPoints() = 6; Gui().ShowFirstBlood(); Gui().ShowHeroKill(); Pass(0.6f); P("6fight");
  Pass(2); SkillPoints() = 12; BattleRun::OrderCast(OwnHero(0)); Pass(0.6f); P("7cutin");
}
TEST_F(Look, Boss) {
  Own(45); OpenLevel({.LevelId = 215}); Pass(1.5f); P("8bossprep"); StartFight(); Pass(6); P("9boss");
}
TEST_F(Look, Rules) {
  Own(45); OpenLevel({.LevelId = 30007, .CorpsBattleId = 7}); Pass(1.5f); P("arules");
}
TEST_F(Look, Tower) { Own(45); OpenGuildTower(); Pass(1); Choose(Entry(250)); Pass(1); P("btower"); Menu().Close(); Pass(1); P("ctower"); }
TEST_F(Look, Crusade) { Own(45); OpenCrusade(); OpenMenu(); P("dcrusade"); Menu().widgetHeroList->view->SetPosition(1); Pass(0.5f); P("ecrusade"); }
TEST_F(Look, Guild) { Own(45); OpenGuildArena(); Pass(1); P("fguild"); }
TEST_F(Look, Def) { Own(45); GameData::GetGuildArenaData().UpdatePlayerLineup(Lineups()); OpenLevel({.LevelId = LEVEL_GUILD_ARENA_DEFENDER}); Pass(1); P("gdef"); }
}}
