/*
 * Runs the form for a new team, with its number of members and its two limits, and the view of an
 * existing team's settings built on the same form. Open sets up the shared controls; OnTapCreat
 * checks the name and passes the values to the hero popup, which sends the request. The form stays
 * open beneath that popup until the success callback closes it and refetches the lobby's data. In
 * the tutorial the team is written into the local data instead, and the lobby is told directly.
 */
#include "features/guild/team/team_creation.h"

#include "data/localisation.h"
#include "data/tables/Feature.h"
#include "data/tables/Localization.h"
#include "features/guild/team/hero_choice.h"
#include "features/guild/team/view_guild_team.h"
#include "features/profile/set_name.h"
#include "proto/guild_team.sproto.h"
#include "state/game_data.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using Finger = engine::Listener::Finger;
using state::GameData;
using namespace data::ERId;

COMPONENT(features::WidgetTeamLimit, engine::Component)
COMPONENT(features::WidgetGuildCreatTeamSuccess, ui::WidgetPlayTween)
COMPONENT(features::WidgetGuildCreatTeam, ui::WidgetPlayTween)
COMPONENT(features::WidgetGuildTeamSetting, features::WidgetGuildCreatTeam)

namespace {

// Fills the player's record as a team of one. The same player object serves as his own entry and
// as the first seat, and leaderIndex 1 points to that seat, so these must be changed together.
void MakeTeamOnClient(const std::string& name, const std::vector<int>& heroes) {
  const auto player = proto::Make<team::wire::GuildTeamPlayer>({.id = GameData::Player.Id,
                                                                .name = GameData::Player.Name,
                                                                .level = GameData::Player.Level,
                                                                .battlePower = 0,
                                                                .head = GameData::GetPlayerHead(),
                                                                .frame = GameData::GetPlayerFrame()});
  player->heroes = team::AsTeamHeroes(heroes);
  auto& myself = *team::Data().MyselfInfo;
  myself.hasTeam = true;
  myself.isEstablish = false;
  myself.playerInfo1 = player;
  myself.team = proto::Make<team::wire::GuildTeam>(
      {.id = 0, .name = name, .playerLimit = team::Seats, .leaderIndex = 1, .playerInfo1 = player, .playerCount = 1});
}

}  // namespace

void WidgetTeamLimit::SetInfo(Range range, bool isOn) {
  mRange = range;
  mValue = range.lowest;
  mIsOn = isOn;
  // Stops a repeat left over from an earlier use, which would go on changing the fresh value.
  mHold.Stop();
  toggleOnOff->click.Set(this, [this] {
    mIsOn = !mIsOn;
    UpdateInfo();
  });
  buttonLeft->press.Set(this, [this](Finger finger) { OnPress(-1, finger); });
  buttonRight->press.Set(this, [this](Finger finger) { OnPress(1, finger); });
  UpdateInfo();
}

// The release is a step too, so a short tap makes exactly one.
void WidgetTeamLimit::OnPress(int direction, Finger finger) {
  // Every finger event ends the running repeat first, so at most one is active. An event other
  // than Down or Up therefore stops the change without a further step.
  mHold.Stop();
  if (finger == Finger::Down) mHold = Run(Repeat(direction));
  if (finger == Finger::Up) Step(direction);
}

engine::Routine<> WidgetTeamLimit::Repeat(int direction) {
  constexpr int SlowSteps = 5;
  constexpr float Slow = 0.12f, Fast = 0.05f;  // seconds
  // Has no end of its own and runs until OnPress or SetInfo stops it. The first five steps take
  // 0.12 s each, the later ones 0.05 s: holding for about a second gives five steps by 0.6 s and
  // some eight more, and the release adds one.
  for (int steps = 0;; ++steps) {
    co_await engine::Seconds(steps < SlowSteps ? Slow : Fast);
    Step(direction);
  }
}

void WidgetTeamLimit::Step(int direction) {
  // At the lowest power of 1000, a step down gives 0 and is clamped back to 1000. Both ends of
  // that range are multiples of the step, so the value stays on round thousands.
  mValue = std::clamp(mValue + direction * mRange.step, mRange.lowest, mRange.highest);
  UpdateInfo();
}

void WidgetTeamLimit::UpdateInfo() {
  spriteCheck->SetActive(mIsOn);
  spriteMask->SetActive(!mIsOn);
  labelLimit->text = mIsOn ? Loc::Str(mRange.text, mValue) : Loc::Str(LOC_GUILD_TEAM_NONE);
}

void WidgetGuildCreatTeamSuccess::Play() {
  // The banner hides at the end of its tween if isDisable is set, and otherwise stays visible.
  Play({this, [this] { Show(!isDisable); }});
}

void WidgetGuildCreatTeam::SetInfo(ViewGuildTeam& guildTeam) {
  mGuildTeam = &guildTeam;
  buttonCreat->click.Set(this, &WidgetGuildCreatTeam::OnTapCreat);
  Open(team::Seats, false);
}

void WidgetGuildCreatTeam::Open(int memberNum, bool limitsOn) {
  // The level at which the feature unlocks is the lower end of the level limit. It is also what
  // Value returns, and the request carries, while that switch is off.
  const int unlockLevel = data::FeatureCsvData::At(FEATURE_UNLOCK_TEAMTOURNAMEN).Param;
  SetMemberNum(memberNum);
  buttonLeftMemberNum->click.Set(this, &WidgetGuildCreatTeam::OnTapLeftMemberNum);
  buttonRightMemberNum->click.Set(this, &WidgetGuildCreatTeam::OnTapRightMemberNum);
  levelLimit->SetInfo({.lowest = unlockLevel, .highest = 80, .step = 1, .text = LOC_GUILD_TEAM_LEVEL}, limitsOn);
  battlePowerLimit->SetInfo({.lowest = 1000, .highest = 999'000, .step = 1000, .text = LOC_GUILD_TEAM_POWER}, limitsOn);
  SetInfo(Callback());
}

void WidgetGuildCreatTeam::SetMemberNum(int memberNum) {
  // The arrows rely on this clamp: a tap at 1 or at the full number of seats changes nothing.
  mMemberNum = std::clamp(memberNum, 1, team::Seats);
  labelTeamMemberNum->text = std::to_string(mMemberNum);
}

void WidgetGuildCreatTeam::OnTapLeftMemberNum() { SetMemberNum(mMemberNum - 1); }

void WidgetGuildCreatTeam::OnTapRightMemberNum() { SetMemberNum(mMemberNum + 1); }

void WidgetGuildCreatTeam::OnTapCreat() {
  const std::string name = inputTeamName->GetText();
  // Fault returns the id of a text, or 0 for a name that may be used. A bad name leaves the form
  // open.
  if (const int fault = ViewSetName::Fault(name)) return ui::ViewManager::RedMessage(Loc::Str(fault));
  guildTeamChooseHero->Create(*mGuildTeam,
                              {.playerLimit = mMemberNum,
                               .levelLimit = levelLimit->Value(),
                               .battleLimit = battlePowerLimit->Value(),
                               .name = name},
                              {this, &WidgetGuildCreatTeam::CreatTeamSuccessCallback});
}

void WidgetGuildCreatTeam::CreatTeamSuccessCallback() {
  Close();
  mGuildTeam->RefreshTeamDataByForce({mGuildTeam.Get(), &ViewGuildTeam::CreatTeamSuccess});
}

void WidgetGuildCreatTeam::CreatTeamByTutorial(engine::Callback<const std::vector<int>&> callback) {
  // The name is read now, but the rest runs when the tutorial confirms the heroes.
  // CreatTeamSuccess has to follow MakeTeamOnClient, which puts the new team into the data. There
  // is no refetch here, since no request was sent for this team. mGuildTeam must have been set by
  // an earlier SetInfo.
  const auto chosen = [this, callback, name = inputTeamName->GetText()](const std::vector<int>& heroes) {
    callback(heroes);
    MakeTeamOnClient(name, heroes);
    Close();
    mGuildTeam->CreatTeamSuccess();
  };
  guildTeamChooseHero->CreateByTutorial(mMemberNum, {this, chosen});
}

void WidgetGuildTeamSetting::SetInfo(const std::string& guildName, int guildPlayerCount) {
  // Goes straight to Open, so it sets neither the lobby nor a handler for the create button.
  inputTeamName->SetText(guildName);
  spriteUnlock->SetActive(true);
  Open(guildPlayerCount, true);
}

}  // namespace features
