#include "features/guild/team/team_stage.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/Sfx.h"
#include "engine/base/clock.h"
#include "features/guild/team/hero_choice.h"
#include "features/guild/team/line_ups.h"
#include "features/guild/team/team_creation.h"
#include "features/guild/team/view_guild_team.h"
#include "features/heroes/models/hero_presenter.h"
#include "proto/heroes.sproto.h"
#include "state/ask.h"
#include "ui/sound/sfx_manager.h"

namespace features {

using data::Loc;
using namespace data::ERId;

COMPONENT(features::WidgetHeroPositionInfo, features::WidgetMemberCardActions)
COMPONENT(features::WidgetGuildHeroShow, engine::Component)
COMPONENT(features::WidgetGuildHeroSetPos, engine::Component)

void WidgetHeroPositionInfo::SetInfo(team::Team guildTeamInfo, ViewGuildTeam& guildTeam, team::Member playerInfo,
                                     bool isLeader) {
  const bool isEstablish = guildTeamInfo->isEstablish;
  SetMember(std::move(guildTeamInfo), playerInfo, isLeader);
  ViewGuildTeam* lobby = &guildTeam;
  changeSetting.Set(lobby,
                    [lobby](const std::string& name, int size) { lobby->guildTeamSetting->SetInfo(name, size); });
  changeHero.Set(lobby, [lobby](Team changed, Member member, bool leads) {
    lobby->guildTeamChooseHero->Change(*lobby, *changed, std::move(member), leads);
  });
  quitTeam.Set(lobby, [lobby] { lobby->QuitTeamSuccess(false); });

  waitJoin->SetActive(!playerInfo);
  plate->SetActive(playerInfo != nullptr);
  ready->SetActive(playerInfo && isEstablish);
  role->SetActive(playerInfo && (isLeader || playerInfo->isRobot != 0));
  tableButton->SetActive(playerInfo && playerInfo->id == state::GameData::Player.Id && !isEstablish);
  if (playerInfo) {
    labelName->text = playerInfo->name;
    labelLevel->text = Loc::Str(LOC_GUILD_TEAM_PLAYER_LEVEL, +playerInfo->level);
    labelProfession->text = Loc::Str(isLeader ? LOC_PAN_GUILD_TEAM_TEAM_LEADER : LOC_PAN_GUILD_TEAM_MIRROR);
  }
  // A push redraws the card at any time; its tween would take the player's input away each time.
  if (!GetObject().Active()) SetInfo(Callback());
}

void WidgetGuildHeroShow::SetInfo(ViewGuildTeam& lobby, team::Member player) {
  mLobby = &lobby;
  if (player) {
    Present(team::CalcBestTeamHeroId(player->heroes));
  } else {
    presenter->Unload();
    presenter->SetEmpty();
    light->SetActive(false);
  }
  mPlayer = std::move(player);
  pressDown->press.Set(this, [this](engine::Listener::Finger finger) {
    if (finger == engine::Listener::Finger::Down) mPressedAt = engine::Time::now;
  });
  pressDown->click.Set(this, &WidgetGuildHeroShow::OnTap);
}

void WidgetGuildHeroShow::Present(int heroId) {
  mPlayer = nullptr;
  if (presenter->heroIdLast != heroId) presenter->Present(heroId);
  light->SetActive(true);
}

void WidgetGuildHeroShow::Clear() {
  mPlayer = nullptr;
  presenter->Unload();
  card->Show(false);
  Show(false);
}

void WidgetGuildHeroShow::OnTap() {
  constexpr double LongestTap = 1;  // seconds
  if (!mPlayer || engine::Time::now - mPressedAt > LongestTap || !mLobby->CanClickHero()) return;
  ui::SFXManager::Instance().Play(SFX_CLICK_NORMAL_BUTTON);
  Run(ShowHeroDetail());
}

engine::Routine<> WidgetGuildHeroShow::ShowHeroDetail() {
  const team::Member player = mPlayer;  // a push may seat somebody else meanwhile
  const auto answer = co_await state::Ask<team::wire::PlayerAllHeroesInfo>({.playerId = player->id});
  if (answer) mLobby->guildPlayerLineUp->SetInfo(*answer, *player);
}

void WidgetGuildHeroSetPos::SetInfo(ViewGuildTeam& guildTeam, const team::Team& guildTeamInfo) {
  const auto seats = team::SeatsOf(*guildTeamInfo);
  const int size = int(std::clamp<int64_t>(guildTeamInfo->playerLimit, 1, team::Seats));
  Show(true);
  for (int seat = 0; seat < team::Seats; ++seat) {
    WidgetGuildHeroShow& place = *places.at(size_t(seat));
    if (seat >= size) {
      place.Clear();
      continue;
    }
    const team::Member& member = seats[size_t(seat)];
    place.Show(true);
    place.SetInfo(guildTeam, member);
    place.card->SetInfo(guildTeamInfo, guildTeam, member, size == 1 || guildTeamInfo->leaderIndex == seat + 1);
  }
}

void WidgetGuildHeroSetPos::SetInfo(std::span<const int> heroIds) {
  ClearAllHeroesModel();
  Show(true);
  for (size_t i = 0; i < std::min(heroIds.size(), places.size()); ++i) {
    places[i]->Show(true);
    places[i]->Present(heroIds[i]);
  }
}

void WidgetGuildHeroSetPos::ClearAllHeroesModel() {
  for (const auto& place : places) place->Clear();
  Show(false);
}

}  // namespace features
