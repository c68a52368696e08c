/*
 * Checks the HUD shown before a fight: which controls, rules, weaknesses and hints it displays,
 * when it lets the player start, and how a defence is saved on leaving. The last three tests go
 * through the test server, because they check what it stores or refuses; the others build the
 * player with Own and open a battle directly. The start data, GameData and the GUI are global, so
 * a test sets its data before opening the level, or calls Prepare().Init() afterwards to have it
 * read again. The layout tests project world points through the camera and compare them with
 * rectangles in interface coordinates.
 */
#include "battle/groups/battle_group_manager.h"
#include "battle/groups/unit_group.h"
#include "battle/run/battle_preparation.h"
#include "battle/run/prepare_group.h"
#include "battlefield/bars/boss_widgets.h"
#include "battlefield/figures/vis_object.h"
#include "battlefield/hud/prepare/battle_hint.h"
#include "battlefield/hud/prepare/round_info.h"
#include "battlefield/preparation/battle_prepare_manager.h"
#include "data/tables/TeamBuff.h"
#include "net/errors.h"
#include "state/arena/arena_data.h"
#include "state/levels/jamming_rule.h"
#include "tests/battlefield/hud/hud_test.h"
#include "tests/battlefield/screen.h"

namespace battlefield {
namespace {

using PreparationHud = HudTest;

TEST_F(PreparationHud, EachKindOfBattleHasItsControls) {
  Own(6);
  OpenLevel({.LevelId = 104});
  // One letter for each of the six names, in this order, x for active and - for hidden. So x----x
  // for the guild arena means the start button and the round info and nothing between.
  const auto controls = [] {
    std::string shown;
    for (const char* name :
         {"btnStartBattle", "btnChangeHero", "btnAutoArrange", "btnReturnHome", "lineup_1", "guildArenaRoundInfo"})
      shown += Prepare().GetObject().Find(name)->Active() ? 'x' : '-';
    return shown;
  };
  const std::tuple<int, const char*, int> cases[] = {
      {LEVEL_PVP_01, "xx----", LOC_PAN_PREPARATION_HUD_QUIT},
      {LEVEL_PVP_DEFENDER, "-x-x--", LOC_PAN_PREPARATION_HUD_SAVE_QUIT},
      {LEVEL_GUILD_ARENA, "x----x", LOC_PAN_PREPARATION_HUD_QUIT},
      {LEVEL_GUILD_ARENA_DEFENDER, "---xx-", LOC_PAN_PREPARATION_HUD_SAVE_QUIT},
      {104, "xxxx--", LOC_PAN_PREPARATION_HUD_QUIT}};
  for (const auto& [level, expected, wayOut] : cases) {
    // The battle stays open and Init alone chooses the controls anew. Level 104 comes last, after
    // cases that hid its buttons, so it also shows that Init brings them back.
    battle::startByHomeData.LevelId = level;
    Prepare().Init();
    EXPECT_EQ(controls(), expected) << level;
    EXPECT_EQ(Prepare().labelReturn->text, Str(wayOut)) << level;
  }
}

TEST_F(PreparationHud, ANewPlayerHasNoHeroMenuAndNoAutomaticArrangement) {
  Own(5);
  OpenLevel({.LevelId = 104});
  EXPECT_FALSE(IsShown(*Prepare().btnChangeHero));
  EXPECT_TRUE(Prepare().lockedAutoArrange->Active());
  Tap("btnAutoArrange");
  EXPECT_TRUE(Reads(Str(LOC_QUICK_LINE_UP_UNLOCK)));

  // Clears the first message from the screen; otherwise the check after the second tap would still
  // find it.
  ui::ViewManager::CloseAll();
  Tap("btnAutoArrange");
  EXPECT_FALSE(Reads(Str(LOC_QUICK_LINE_UP_UNLOCK))) << "a second tap within 0.8 s is ignored";

  battle::startByHomeData.LevelId = LEVEL_PVP_DEFENDER;
  Prepare().Init();
  EXPECT_TRUE(IsShown(*Prepare().btnChangeHero)) << "nobody leaves an empty defence";
}

TEST_F(PreparationHud, StartNeedsAHeroAndTheRulesKept) {
  Own(6);
  // The rule asks for two groups. The test climbs through the answers: no hero gives LOC_NO_HERO,
  // one gives the message with the 2 filled in, and two start the fight.
  OpenLevel({.LevelId = 104}, R"([{"rule": "GroupNumberRule", "side": "Player", "factor": 2}])");
  OpenMenu();
  EmptyTheDock();
  Tap("btnStartBattle");
  EXPECT_TRUE(Reads(Str(LOC_NO_HERO)));
  EXPECT_EQ(Prepare().labelHeroNum->text, "0/4");

  Choose(Entry(heroes[0]));
  Tap("btnStartBattle");
  EXPECT_TRUE(Reads(data::Loc::Str(LOC_NO_ENOUGH_HERO_NUM, 2)));

  Choose(Entry(heroes[1]));
  Tap("btnStartBattle");
  EXPECT_TRUE(Until([] { return State() == EBattleState::PreBattle; }));
  EXPECT_FALSE(IsShown(Prepare()) || IsShown(Menu()));
  EXPECT_TRUE(IsShown(Fight()));
}

TEST_F(PreparationHud, AutomaticArrangementNeedsAHeroToo) {
  Own(6);
  OpenLevel({.LevelId = 104});
  OpenMenu();
  EmptyTheDock();
  GameData::Player.AccountId.clear();  // without a login nothing is locked
  Tap("btnAutoArrange");
  EXPECT_TRUE(Reads(Str(LOC_NO_HERO)));
}

TEST_F(PreparationHud, TheGuildTowerListsBuffsBeforeDebuffsWhileLinesRemain) {
  Own(6);
  OpenGuildTower();
  std::vector<std::string> arrows;
  for (const auto& line : Prepare().labelRules)
    arrows.push_back(line->GetObject().Find("IMG_Arrow")->Get<engine::Sprite>()->name);
  const std::string up = "ui_UpgradeArrow_s", down = "ui_DownArrow_s";
  // Seven rules meet six lines: the buffs 11 to 14 take the first four, the debuffs 15 and 16 the
  // rest, and 17 is dropped. Index 4 is therefore the first debuff.
  EXPECT_THAT(arrows, testing::ElementsAre(up, up, up, up, down, down));
  EXPECT_THAT(Prepare().labelRules[4]->text, testing::HasSubstr("15"));

  Prepare().HideJammingRule();
  EXPECT_FALSE(IsShown(*Prepare().labelRules[0]));
}

TEST_F(PreparationHud, TheBearAndHisCubShareOnePlateOfWeaknesses) {
  Own(6);
  OpenLevel({.LevelId = 720});
  EXPECT_EQ(Gui().GetObject().AllBelow<WidgetBossWeakness>().size(), 1u);
}

TEST_F(PreparationHud, WeaknessesCanBeReadAndHideNoFlagOnAnyScreen) {
  using engine::Interface;
  Own(6);
  for (const auto& [width, height] : {std::pair(1136, 640), {1024, 768}, {2340, 1080}}) {
    const Screen screen(width, height);
    for (const int level : {110, 420, 720, 920, 1120}) {
      SCOPED_TRACE(fmt::format("level {} at {}x{}", level, width, height));
      OpenLevel({.LevelId = level});
      Pass(3);
      auto& weakness = *Gui().GetObject().GetBelow<WidgetBossWeakness>();
      const engine::Label& line = *weakness.LabelWeakness.front();
      // The size checked is the label's size times the scales of its parent and of the plate: 25
      // at scales 0.8 and 1 gives 20 and just passes.
      EXPECT_GE(line.size * line.GetObject().Parent()->Scale().y * weakness.GetObject().Scale().y, 20);

      const engine::Rect plate = engine::BoundsBelow(weakness.GetObject(), &Interface::Root()->GetObject());
      EXPECT_LE(plate.top, Interface::Root()->SafeArea().top);
      EXPECT_LE(plate.right, engine::BoundsBelow(*Prepare().fightPower, &Interface::Root()->GetObject()).left);
      for (const battle::BattleGroup* enemy : battle::BattleGroupManager::Find(battle::Side::Ai)) {
        const BattleGroupIndicator& flag = *BattlePrepareManager::Instance().GetSelectedBox(*enemy);
        const engine::Mat4 shield = flag.armyTypeSprite->GetObject().World();
        for (const float side : {-2, 2}) {  // its upper corners, in world units from the middle
          const engine::Vec3 corner =
              engine::Camera::Main()->WorldToScreen(engine::Vec3(shield * engine::Vec4(side, 2.2f, 0, 1)));
          // A corner inside the plate fails the test only for groups that are not bosses; the flag
          // of a boss may be covered.
          EXPECT_FALSE(!enemy->Data().IsBoss && plate.Contains(Interface::FromScreen(corner)));
        }
      }
    }
  }
}

TEST_F(PreparationHud, FourRulesHideNoFlagOnAnyScreen) {
  using engine::Interface;
  Own(6);
  // OpenGuildTower puts nobody on the field, so troop 420 is placed here to give the player the
  // unit group that at(0) asks for below. Once is enough for all screens, because the helper does
  // not touch FightHeroes.
  GameData::GetGuildCurrentTeamData().FightHeroes = {{.Id = 420, .Pos = 34}};
  for (const auto& [width, height] : {std::pair(1136, 640), {1024, 768}, {2340, 1080}}) {
    const Screen screen(width, height);
    OpenGuildTower();
    // Leaves the four buffs as the four rules; Init then has to fill the lines again.
    GameData::GetGuildCurrentTeamData().Battle.BattleDebuffs.clear();
    Prepare().Init();
    Pass(3);
    const engine::Rect plate = engine::BoundsBelow(*Prepare().rules, &Interface::Root()->GetObject());
    battle::UnitGroup& group = *battle::BattleGroupManager::FindUnitGroup(battle::Side::Player).at(0);
    const BattleGroupIndicator& flag = *BattlePrepareManager::Instance().GetSelectedBox(group);
    // The one group visits each cell that is not disabled, so the plate is tested against every
    // place where its flag can stand.
    for (const auto& cell : BattleRun::Data().battlePrepareGrid.Cells) {
      if (cell.disabled) continue;
      battle::PrepareGroup(group).SetMapPos(cell.GroupPosition());
      Steps(2);
      for (const float x : {-4, 4})  // the corners of the shield and of the level below it, in world units
        for (const float y : {-5, 2}) {
          const engine::Vec4 corner = flag.armyTypeSprite->GetObject().World() * engine::Vec4(x, y, 0, 1);
          const engine::Vec2 seen(engine::Camera::Main()->WorldToScreen(engine::Vec3(corner)));
          EXPECT_FALSE(plate.Contains(Interface::FromScreen(seen)))
              << fmt::format("cell {} at {}x{}", cell.id, width, height);
        }
    }
  }
}

TEST_F(PreparationHud, EachRuleOfTheGuildTowerFitsOneLine) {
  Own(6);
  OpenGuildTower();
  engine::Label& line = *Prepare().labelRules[0];
  for (const auto& [id, row] : data::TeamBuffCsvData::Data)
    for (size_t i = 0; i < row.Rule.size(); ++i) {
      // Measures in a real label of the HUD, so that the text wraps at the width and font the
      // player gets.
      line.text = state::JammingRules::GetDescription(state::JammingRules::ToJsonObject(row, int(i)));
      EXPECT_EQ(line.Lines(), 1) << line.text;
    }
}

TEST_F(PreparationHud, ARestartDoublesNothing) {
  Own(6);
  OpenLevel({.LevelId = 110});
  // The menu is opened before both the first count and the last one after the restart, so a
  // difference means that something was created twice or lost.
  OpenMenu();
  const auto objects = [] { return Gui().GetObject().AllBelow<engine::Component>(true).size(); };
  const size_t before = objects();
  ASSERT_EQ(Gui().GetObject().AllBelow<WidgetBossWeakness>().size(), 1u);

  Prepare().Init();
  Prepare().DisplayWeakness();
  Prepare().DisplayWeakness();
  EXPECT_EQ(objects(), before);

  Manager().Restart();
  EXPECT_FALSE(IsShown(Menu()));
  AwaitField();
  Pass(2);
  OpenMenu();
  EXPECT_EQ(objects(), before);
}

TEST_F(PreparationHud, TwoTapsOnStartDuringTheDiveBeginOneFight) {
  Own(6);
  OpenLevel({.LevelId = 104});
  // Taken before the restart as the number to expect in the fight; a start that ran twice could
  // add the troops again.
  const size_t troops = BattleRun::Map().GetFightingHeroes().size();
  Manager().Restart();
  ASSERT_TRUE(Until([] { return IsShown(Prepare()); }));
  for (int tap = 0; tap < 2; ++tap) {
    // Raises the click on the button itself, so the second one arrives even if the first has
    // already hidden the button.
    Prepare().btnStartBattle->click.Raise();
    Step();
  }
  ASSERT_TRUE(Until([] { return State() == EBattleState::Battle; }));
  Pass(2);
  EXPECT_EQ(State(), EBattleState::Battle);
  EXPECT_EQ(battle::BattleObjectManager::FindHero(battle::Side::Player).size(), troops);
  EXPECT_TRUE(ui::PlayerInputHandler::Instance().isActive);
}

TEST_F(PreparationHud, TheHintLeavesWithItsSpeakerAndWithThePreparation) {
  Own(6);
  OpenLevel({.LevelId = 103});
  ASSERT_TRUE(Gui().battleHint && Gui().battleHint->Speaker());
  const int speaker = Gui().battleHint->Speaker()->Hero->RID;
  battle::BattlePreparation::RemoveStartBattleGroup(speaker);
  Pass(1.5f);
  EXPECT_FALSE(Gui().battleHint->background->Active());

  Manager().StartBattle();
  // Losing the speaker hides the bubble but keeps the hint object; starting the battle removes the
  // object itself.
  EXPECT_FALSE(Gui().battleHint);
  Gui().OnBattlePreparationStartEndCamera();
  EXPECT_FALSE(Gui().battleHint) << "a camera that arrives late brings none";
}

TEST_F(PreparationHud, TheHintStandsClearOfTheArmyAndTheControlsOnEveryScreen) {
  using engine::Interface;
  Own(5);
  const auto seen = [](engine::Vec3 place) {
    return Interface::FromScreen(engine::Vec2(engine::Camera::Main()->WorldToScreen(place)));
  };
  // Counts the levels with a hint, so the test cannot pass by looping over nothing.
  int levels = 0;
  for (const auto& [level, row] : data::MapLevelCsvData::Data) {
    if (row.Hint == 0) continue;
    ++levels;
    OpenLevel({.LevelId = level});
    Pass(3);  // the groups have arrived
    WidgetBattleHint& hint = *Gui().battleHint;
    for (const auto& [width, height] : {std::pair(1136, 640), {1024, 768}, {2340, 1080}}) {
      SCOPED_TRACE(fmt::format("level {} at {}x{}", level, width, height));
      // The level is opened once and the screen changes around it, so the hint has to find its
      // place again within the three steps below.
      const Screen screen(width, height);
      Steps(3);
      const engine::Object& root = Interface::Root()->GetObject();
      const engine::Rect bubble = engine::BoundsBelow(hint.paper->GetObject(), &root);
      // The overlap equals the bubble only if the bubble lies wholly inside the safe area.
      EXPECT_EQ(engine::Overlap(bubble, Interface::Root()->SafeArea()), bubble);
      for (const battle::UnitGroup* group : battle::BattleGroupManager::FindUnitGroup(battle::Side::Player)) {
        for (const battle::Unit* unit : group->UnitList()) {
          const engine::Vec3 feet = VisObject::Of(unit)->WorldPosition();
          EXPECT_FALSE(bubble.Contains(seen(feet))) << unit->Name;
          EXPECT_FALSE(bubble.Contains(seen(feet + engine::Vec3(0, VisObject::Of(unit)->Height(), 0)))) << unit->Name;
        }
        const auto& flag = *BattlePrepareManager::Instance().GetSelectedBox(*group);
        for (const float x : {-2, 2})
          for (const float y : {-2.2f, 2.2f})
            EXPECT_FALSE(bubble.Contains(
                seen(engine::Vec3(flag.armyTypeSprite->GetObject().World() * engine::Vec4(x, y, 0, 1)))));
      }
      for (const auto& control : Prepare().controls->GetObject().Children()) {
        const engine::Rect shared = engine::Overlap(bubble, engine::BoundsBelow(*control, &root));
        // A hidden control passes, and so does one that merely touches the bubble's edge, since
        // the shared width or height is then 0.
        EXPECT_TRUE(!control->Active() || shared.Width() <= 0 || shared.Height() <= 0) << control->name;
      }
    }
  }
  EXPECT_GT(levels, 40);
}

TEST_F(PreparationHud, TheGuildArenaShowsScoreAndNextRound) {
  Own(6);
  OpenGuildArena();
  WidgetBattleGuildArenaRoundInfo& info = *Prepare().guildArenaRoundInfo;
  const std::string first = Str(LOC_PAN_GUILD_BATTLE_RESULT_FIRST_BATTLE),
                    second = Str(LOC_PAN_GUILD_BATTLE_RESULT_SECOND_BATTLE),
                    third = Str(LOC_PAN_GUILD_BATTLE_RESULT_THIRD_BATTLE);
  const auto shown = [&] { return info.playerScore->text + ":" + info.opponentScore->text + " " + info.title->text; };
  EXPECT_EQ(shown(), "0:0 " + first);

  using Round = state::GuildArenaData::BattlePreviewResultInfo;
  const Round won{.IsWin = true}, lost{.IsWin = false}, open{.WaitingToBattle = true};
  const Round skipped{.IsSkipBattle = true, .WaitingToBattle = true};
  // A skipped round counts as won although it is still marked as waiting, which gives 1:0 and the
  // second battle. In the third case no round is left, so the score is 1:2 and the title stays at
  // the third battle. A list may hold fewer than three rounds.
  const std::pair<std::vector<Round>, std::string> cases[] = {{{skipped, open, open}, "1:0 " + second},
                                                              {{won, lost, open}, "1:1 " + third},
                                                              {{won, lost, lost}, "1:2 " + third},
                                                              {{open}, "0:0 " + first}};
  for (const auto& [rounds, expected] : cases) {
    info.SetInfo(rounds);
    EXPECT_EQ(shown(), expected);
  }
}

TEST_F(PreparationHud, TabsChangeTheDefendingLineup) {
  Own(6);
  // Two of the three line-ups are filled, so the third tab finds an empty one and shows 0/5. Tabs
  // count from 0, so tab 1 holds heroes[1].
  GameData::GetGuildArenaData().UpdatePlayerLineup(Lineups(2));
  OpenLevel({.LevelId = LEVEL_GUILD_ARENA_DEFENDER});
  Prepare().guildArenaLineups[1]->SetOn(true);
  EXPECT_EQ(BattleRun::Map().GetFightingHeroes().at(0).Id, heroes[1]);
  Prepare().guildArenaLineups[2]->SetOn(true);
  Pass(0.2f);
  EXPECT_EQ(Prepare().labelHeroNum->text, "0/5");
}

TEST_F(PreparationHud, AnArenaDefenceIsSavedOnTheWayHome) {
  LogIn();
  Enter({.LevelId = LEVEL_PVP_DEFENDER});
  OpenMenu();
  EmptyTheDock();
  Tap("btnReturnHome");
  EXPECT_TRUE(Reads(Str(LOC_CANT_NO_DEF_CORPS)));

  const int hero = Menu().libHeroes.at(0)->data.Id;
  Choose(Entry(hero));
  // The server is to answer with this error. The test does not take it back, yet the second tap
  // must succeed, so the fault has to be spent on one answer.
  server->game.faults.error = net::NOT_IN_GUILD;
  Tap("btnReturnHome");
  CloseBox();
  Pass(1);
  EXPECT_EQ(features::endBattleData.BattleErrorCode, net::NOT_IN_GUILD);
  ASSERT_EQ(State(), EBattleState::Preparation) << "after a refusal he stays";

  Tap("btnReturnHome");
  ASSERT_TRUE(ComesHome());
  EXPECT_THAT(GameData::GetArenaData().DefenderHeroes,
              testing::ElementsAre(testing::Field(&state::FightHeroData::Id, hero)));
}

TEST_F(PreparationHud, AGuildDefenceIsSavedOnTheWayHome) {
  GoToForm();
  Type("inputAccountId", server->AddPlayer("tests/scripts/players/veteran.json"));
  Tap("ViewLogin/card/buttonLogin");
  ASSERT_TRUE(ComesHome());
  // Lineups reads heroes, which Own fills in other tests; here they come from the account, which
  // needs at least three.
  for (const auto& hero : GameData::GetHeroes()) heroes.push_back(hero->Id);
  state::GuildArenaData& arena = GameData::GetGuildArenaData();
  arena.UpdatePlayerLineup(Lineups());
  Enter({.LevelId = LEVEL_GUILD_ARENA_DEFENDER});
  // Empties the local copy once the level is open, so the line-ups checked at the end were put
  // there by the saving on the way home.
  arena.Clear();
  Tap("btnReturnHome");
  ASSERT_TRUE(ComesHome()) << Seen();
  // Line-ups are asked for by number from 1: the third one has position 5 * 2 = 10.
  EXPECT_EQ(arena.GetPlayerLineup(2).at(0).Id, heroes[1]);
  EXPECT_EQ(arena.GetPlayerLineup(3).at(0).Pos, 10);
}

TEST_F(PreparationHud, ARefusedGuildDefenceLeadsHomeAfterAWord) {
  LogIn();
  Enter({.LevelId = LEVEL_GUILD_ARENA_DEFENDER});
  // Unlike the arena defence, where a refusal keeps him in the preparation, this one shows a
  // message and leads home once it is confirmed.
  server->game.faults.error = net::NOT_IN_GUILD;
  Tap("btnReturnHome");
  ASSERT_TRUE(Until([] { return Reads(Str(LOC_GUILD_OPERATION_ERROR)); }));
  Tap("buttonOk");
  EXPECT_TRUE(ComesHome());
}

}  // namespace
}  // namespace battlefield
