// The chain that leads a guild member up the tower: his first team, its first tour, and a word on the next day.
#include "features/guild/team/hero_choice.h"
#include "features/guild/team/team_creation.h"
#include "features/guild/team/team_list.h"
#include "features/guild/team/team_panel.h"
#include "features/guild/team/view_guild_team.h"
#include "features/guild/tower/view_guild_crusade_tower.h"
#include "proto/guild_team.sproto.h"
#include "state/guild/guild_data.h"
#include "state/guild/guild_team_data.h"
#include "tutorial/guild/guild_walk.h"

namespace tutorial {

using namespace data::ERId;
using features::ViewGuildTeam;
namespace wire = state::wire;

static state::GuildTeamData& Teams() { return state::GameData::GetGuildCurrentTeamData(); }

// The team exists on the client alone until the report, which names its heroes and its robots.
class TutorialUnlockGuildTeam : public TutorialGuildWalk {
 public:
  void Destroyed() override {
    TutorialGuildWalk::Destroyed();
    ViewGuildTeam::IsTutorial = false;  // if no lobby has taken it, the next one must hear the pushes
    // The teams' break has thrown the player out, and no restart takes the made-up team away.
    if (!state::GameData::GuildData.OpenGuildTeam) Teams().MyselfInfo = std::make_shared<wire::GuildTeamInfo>();
  }

 private:
  Routine<> Walk() override {
    constexpr int ForTutorial = 1;
    HoldBase();
    // Without an answer the player stays alone on the stage, and the server chooses his mates.
    Run(state::Ask<wire::GetGuildTeamRobot>({.type = ForTutorial}).InBackground().Quietly().Start());
    co_await OpenLobby(co_await ReachHall(TUTORIAL_DIALOG_GUILD_TEAM_1));
    if (Teams().HasMyTeam()) {  // the tutorial was started before the teams were fetched for the first time
      co_await Report();
      co_return;
    }
    co_await Say(TUTORIAL_DIALOG_GUILD_TEAM_2);
    co_await FoundTeam();
    co_await FillTeam();

    co_await Tap(*mLobby->guildTeamIn->buttonEnterGame, {210, 64}, ArrowDir::Left);
    Completion::request report;
    report.guildTeamRobotIds = Teams().RobotsIdByTutorial;
    report.guildTeamHeroes = mChooseHeroesId;
    co_await Report(report);
    co_await FetchTeam();
    End();
    Hud().EnterGuildTowerByTutorial();
  }

  Routine<> OpenLobby(engine::Ref<features::ViewGuild> hall) {
    co_await Tap(*hall->buttonBattleBoss->button, {160, 60}, ArrowDir::Left);
    ViewGuildTeam::IsTutorial = true;
    const bool opened = co_await engine::Await<>([&](engine::Callback<> done) { hall->TapBattleBossByTutorial(done); });
    Need(opened, "the lobby of the teams");
    mLobby = co_await Opened<ViewGuildTeam>();
  }

  Routine<> FoundTeam() {
    const auto form = mLobby->guildTeamCreat;
    co_await Tap(*mLobby->guildTeamListPanel->WidgetCreatTeam, {376, 164}, ArrowDir::Left);
    form->SetInfo(*mLobby);
    form->inputTeamName->SetText(data::Loc::Str(LOC_TUTORIALTEXT_NAME_TUTORIAL_DIALOG_SPORTS_PROMPT));
    co_await Tap(*form->buttonCreat, {240, 64}, ArrowDir::Left);
    form->CreatTeamByTutorial(
        {this, [this](const std::vector<int>& heroes) { mChooseHeroesId.assign(heroes.begin(), heroes.end()); }});
    co_await Say(TUTORIAL_DIALOG_GUILD_TEAM_3);
    co_await Tap(*form->guildTeamChooseHero->buttonCreat, {240, 64}, ArrowDir::Left);
    NoteLocalChange();
    form->guildTeamChooseHero->TapCreatTeamByTutorial();
  }

  Routine<> FillTeam() {
    overlay->ShowDialog(TUTORIAL_DIALOG_GUILD_TEAM_4);
    co_await overlay->LineStarts(1);  // it speaks of the button, which the pad would hide
    overlay->ShowArrow(*mLobby->guildTeamIn->buttonAutoFindTeamMate, ArrowDir::Down);
    co_await overlay->DialogCloses();
    overlay->HideArrow();
    co_await Tap(*mLobby->guildTeamIn->buttonAutoFindTeamMate, {210, 64}, ArrowDir::Left);
    Teams().AddRobots();
    mLobby->UpdateInfo();
    co_await Say(TUTORIAL_DIALOG_GUILD_TEAM_5);
    co_await Tap(*mLobby->guildTeamIn->buttonEstablish, {210, 64}, ArrowDir::Left);
    Need(Teams().HasMyTeam(), "the player's team");
    Teams().MyselfInfo->isEstablish = true;
    Teams().MyselfInfo->team->isEstablish = true;
    mLobby->MakeTeamSuccess();
    co_await engine::Seconds(1);
    mLobby->guildTeamIn->buttonEnterGame->Show(true);  // the lobby hides it from a team whose robots have not come
  }

  // The tower cannot be climbed with the made-up team, which has no id and no troops.
  Routine<> FetchTeam() {
    const bool fetched = co_await state::GuildTeamData::GetGuildTeamInfoFromSever(false);
    if (!fetched && state::GameData::GuildData.OpenGuildTeam) NoteLocalChange();
    Need(fetched, "the team as the server has it");
    mLobby->UpdateInfo();
  }

  engine::Ref<ViewGuildTeam> mLobby;
  std::vector<std::int64_t> mChooseHeroesId;
};
TUTORIAL(TutorialUnlockGuildTeam, TUTORIAL_UNLOCK_GUILD_TEAM)

// For this tutorial, the tower shows a fixed roll of the dice. The report makes the server store that roll.
class TutorialUnlockGuildCrusadeTower : public TutorialScript {
  Routine<> Walk() override {
    const auto tower = co_await Opened<features::ViewGuildCrusadeTower>();
    co_await Say(TUTORIAL_DIALOG_GUILD_TEAM_TRIAL_1);
    const bool rolled =
        co_await engine::Await<>([&](engine::Callback<> shown) { tower->InitModelAniNormalByTutorial(shown); });
    Need(rolled, "the first tour");
    NoteLocalChange();
    const wire::GuildBattleInfo tour = Found(Teams().MyselfInfo->lastBattleInfo, "the rolled tour");

    overlay->ShowDialog(TUTORIAL_DIALOG_GUILD_TEAM_TRIAL_2);
    overlay->ShowArrow(*tower->labelBuffs.at(1), ArrowDir::Top);
    co_await overlay->LineStarts(1);
    overlay->HideArrow();
    co_await overlay->DialogCloses();
    co_await Tap(*tower->buttonBattleStart, {200, 200}, ArrowDir::Left);
    co_await Report({.guildTeamPoint = tour.point, .guildTeamBuff = tour.buff});
    tower->BattleStartByTutorial();
  }
};
TUTORIAL(TutorialUnlockGuildCrusadeTower, TUTORIAL_GUILD_TEAM_CRUSADE_TOWER)

class TutorialUnlockGuildTeamSecondDay : public TutorialScript {
  Routine<> Walk() override {
    const auto lobby = co_await Opened<ViewGuildTeam>();
    co_await engine::Until([] { return !engine::InputLock::Locked(); });  // the team's panel slides in
    overlay->ShowArrow(*lobby->guildTeamIn->buttonSeeGuildTeam, ArrowDir::Top);
    overlay->ShowDialog(TUTORIAL_DIALOG_GUILD_TEAM_TRIAL_3);
    co_await overlay->LineStarts(1);
    overlay->HideArrow();
    co_await overlay->DialogCloses();
    co_await Report();
  }
};
TUTORIAL(TutorialUnlockGuildTeamSecondDay, TUTORIAL_GUILD_TEAM_SECOND_DAY)

}  // namespace tutorial
