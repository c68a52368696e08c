/*
 * Lets the player pick heroes and sends them with the request that the popup was opened for.
 * Create, Join and Change differ in the handler they put on the one button and in the limits they
 * pass to Open, which prepares the selection and fills the grid. Taps on cells then edit the
 * selection, and the button's handler copies it into a request, waits for the answer, and closes
 * the popup before the lobby is brought up to date. A refusal listed in the tables becomes a
 * toast, and the popup stays open unless the entry says otherwise. The tutorial takes the same way
 * up to the button, but hands the selection to a callback.
 */
#include "features/guild/team/hero_choice.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "features/guild/arena/guild_hero_cell.h"
#include "features/guild/main/guild_errors.h"
#include "features/guild/team/view_guild_team.h"
#include "proto/guild_team.sproto.h"
#include "ui/items/icons.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using state::PlayerHeroData;
using ui::ViewManager;
using namespace data::ERId;

COMPONENT(features::WidgetGuildTeamChooseHero, ui::WidgetPlayTween)

namespace {

// An error that is told in a toast.
struct TeamRefusal {
  int64_t code;
  int text;
  bool closes = false;     // other heroes would not help
  bool refetches = false;  // the lobby is out of date
};
constexpr TeamRefusal CreateRefusals[] = {{net::GUILD_TEAM_EXIST_NAME, LOC_PAN_GUILD_TEAM_NAME_REPEAT},
                                          {net::GUILD_TEAM_SOMETHING_ERROR, LOC_GUILD_OPERATION_ERROR}};
constexpr TeamRefusal JoinRefusals[] = {{net::GUILD_TEAM_LEVEL_LOW, LOC_PAN_GUILD_TEAM_INCONFORMITY_JOIN_THE_TEAM},
                                        {net::GUILD_TEAM_BATTLE_LOW, LOC_PAN_GUILD_TEAM_INCONFORMITY_JOIN_THE_TEAM},
                                        {net::GUILD_TEAM_SOMETHING_ERROR, LOC_GUILD_OPERATION_ERROR},
                                        {net::GUILD_TEAM_FULL, LOC_GUILD_OPERATION_ERROR_TEAM_6, true},
                                        {net::GUILD_TEAM_EXIST_PLAYER, LOC_PAN_GUILD_TEAM_JOIN_TEAM_FAIL, true, true},
                                        {net::GUILD_TEAM_NO_TEAM, LOC_GUILD_OPERATION_ERROR_TEAM_5, true, true}};

// Registers each code of the table as expected, so that the caller gets it back through ErrorCode
// and can pass it to TakeRefusal with the same table. The two calls must use one table, or a code
// would be expected here and then not be found there.
template <class Call>
state::Asking<Call> AskExpecting(typename Call::request request, std::span<const TeamRefusal> refusals) {
  auto asking = guild::Ask<Call>(std::move(request));
  for (const TeamRefusal& refusal : refusals) asking = std::move(asking).Expect(refusal.code);
  return asking;
}

// Tells a known refusal in a toast, and brings the lobby up to date if needed.
void TakeRefusal(int64_t code, std::span<const TeamRefusal> refusals, WidgetGuildTeamChooseHero& popup,
                 ViewGuildTeam& lobby) {
  const auto known = std::ranges::find(refusals, code, &TeamRefusal::code);
  // A code outside the table gets no toast from here and leaves the popup as it is.
  if (known == refusals.end()) return;
  ViewManager::RedMessage(Loc::Str(known->text));
  if (known->closes) popup.Close();
  if (known->refetches) lobby.RefreshTeamDataByForce({&lobby, &ViewGuildTeam::UpdateInfo});
}

}  // namespace

void WidgetGuildTeamChooseHero::Create(ViewGuildTeam& view, team::wire::CreateGuildTeam::request form,
                                       Callback created) {
  mViewGuildTeam = &view;
  // The form is captured by copy and handed on by value. The heroes are therefore added to a fresh
  // copy at each tap, and a second try after a refusal does not send the first selection as well.
  buttonCreat->click.Set(this, [this, form, created] { return OnTapCreatTeam(form, created); });
  Open(int(form.playerLimit), nullptr);
}

void WidgetGuildTeamChooseHero::CreateByTutorial(int memberNum, engine::Callback<const std::vector<int>&> chosen) {
  mChosenByTutorial = std::move(chosen);
  buttonCreat->click.Clear();  // the tutorial takes the tap
  Open(memberNum, nullptr);
}

void WidgetGuildTeamChooseHero::Join(ViewGuildTeam& view, team::Team guildTeam) {
  // Without a team the popup stays closed and the button keeps its former handler.
  if (!guildTeam) return;
  mViewGuildTeam = &view;
  buttonCreat->click.Set(this, [this, guildTeam] { return OnTapJoinTeam(guildTeam); });
  Open(team::Seats, nullptr);
}

void WidgetGuildTeamChooseHero::Change(ViewGuildTeam& view, const team::wire::GuildTeam& guildTeam, team::Member player,
                                       bool isLeader) {
  mViewGuildTeam = &view;
  buttonCreat->click.Set(this, [this, player] { return OnTapChangeHero(player); });
  // The leader is held to the limit of his team, as in Create, and the other members to the one
  // that Join uses.
  Open(isLeader ? int(guildTeam.playerLimit) : team::Seats, player);
}

void WidgetGuildTeamChooseHero::Open(int playerLimit, const team::Member& player) {
  // The bounds come first because the default selection is cut to `most`. The heroes are loaded
  // after the selection, as OwnHeroes takes the ids that are picked.
  mBounds = team::BoundsFor(playerLimit);
  mSelectHeroIds = player ? team::HeroIdsOf(*player) : team::Strongest(team::OwnHeroes({}), mBounds.most);
  mHeroes = team::OwnHeroes(mSelectHeroIds);
  // A hero without a cell could never be taken out again.
  std::erase_if(mSelectHeroIds, [this](int id) { return std::ranges::count(mHeroes, id, &PlayerHeroData::Id) == 0; });
  gridHero->Fill<WidgetGuildChooseHero>(mHeroes, [this](WidgetGuildChooseHero& cell, const PlayerHeroData& hero) {
    cell.SetInfo(state::GameData::Player.Id, hero, {this, &WidgetGuildTeamChooseHero::OnTapHeroIcon});
  });
  UpdateInfo();
  SetInfo({});
}

void WidgetGuildTeamChooseHero::OnTapHeroIcon(WidgetGuildChooseHero& cell, bool isAdd, int heroId) {
  // The cells were filled from mHeroes, so the search finds the hero. The reference matters: the
  // OnBattle flag is changed in the list itself, where UpdateInfo reads it for the battle power.
  PlayerHeroData& hero = *std::ranges::find(mHeroes, heroId, &PlayerHeroData::Id);
  // The id is removed before the count is checked, so a hero cannot be listed twice. With `most`
  // at 3 and two others picked, 2 < 3 lets the hero in; with three others picked, 3 < 3 fails, the
  // flag stays false and a toast tells why.
  std::erase(mSelectHeroIds, heroId);
  hero.OnBattle = isAdd && std::ssize(mSelectHeroIds) < mBounds.most;
  if (hero.OnBattle)
    mSelectHeroIds.push_back(heroId);
  else if (isAdd)
    ViewManager::RedMessage(Loc::Str(LOC_PAN_GUILD_TEAM_NUMBER_UPPER_LIMIT));
  // Runs after a refused pick too, which sets the cell back to the unselected state.
  cell.UpdateSelectState(hero);
  UpdateInfo();
}

void WidgetGuildTeamChooseHero::UpdateInfo() {
  const auto count = std::ssize(mSelectHeroIds);
  int64_t power = 0;
  for (const PlayerHeroData& hero : mHeroes) power += hero.OnBattle ? hero.BattlePower : 0;
  labelHeroOnNum->text = fmt::format("{}/{}", count, mBounds.most);
  labelHeroOnNum->colour = count >= 1 && count <= mBounds.most ? ui::UIHelper::GREEN_COLOR : ui::UIHelper::RED_COLOR;
  labelHeroesOnBattlePower->text = std::to_string(power);
}

template <class Request>
bool WidgetGuildTeamChooseHero::AddHeroesTo(Request& request) const {
  // The ids go in before the check, so the request is incomplete when this returns false; the
  // callers drop it then.
  for (const int id : mSelectHeroIds) request.heroes.push_back(id);
  if (std::ssize(mSelectHeroIds) >= mBounds.least) return true;
  ViewManager::RedMessage(Loc::Str(LOC_GUILD_TEAM_NUMBER_LIMIT));
  return false;
}

engine::Routine<> WidgetGuildTeamChooseHero::OnTapCreatTeam(team::wire::CreateGuildTeam::request request,
                                                            Callback created) {
  if (!AddHeroesTo(request)) co_return;
  const auto answer = co_await AskExpecting<team::wire::CreateGuildTeam>(request, CreateRefusals);
  if (!answer) co_return TakeRefusal(answer.ErrorCode(), CreateRefusals, *this, *mViewGuildTeam);
  // `created` comes last because it goes on to close the form beneath and to refetch the lobby's
  // data.
  Close();
  created();
}

engine::Routine<> WidgetGuildTeamChooseHero::OnTapJoinTeam(team::Team guildTeam) {
  // The seat is worked out at the tap from the team that was passed to Join, not from a new fetch.
  team::wire::JoinGuildTeam::request request{.index = team::FirstFreeSeat(*guildTeam), .id = guildTeam->id};
  if (!AddHeroesTo(request)) co_return;
  const auto answer = co_await AskExpecting<team::wire::JoinGuildTeam>(request, JoinRefusals);
  if (!answer) co_return TakeRefusal(answer.ErrorCode(), JoinRefusals, *this, *mViewGuildTeam);
  Close();
  mViewGuildTeam->RefreshTeamDataByForce({mViewGuildTeam.Get(), &ViewGuildTeam::JoinTeamSuccess});
}

engine::Routine<> WidgetGuildTeamChooseHero::OnTapChangeHero(team::Member player) {
  team::wire::GuildTeamChangeHeros::request request;
  if (!AddHeroesTo(request)) co_return;
  if (!co_await guild::Ask<team::wire::GuildTeamChangeHeros>(request)) co_return;
  player->heroes = team::AsTeamHeroes(mSelectHeroIds);  // holds until a fetch succeeds
  Close();
  mViewGuildTeam->RefreshTeamDataByForce({mViewGuildTeam.Get(), &ViewGuildTeam::UpdateInfo});
}

void WidgetGuildTeamChooseHero::TapCreatTeamByTutorial() {
  Close();
  // The callback is taken out of the member before it runs, so a new one that is registered during
  // the call is not wiped afterwards.
  std::exchange(mChosenByTutorial, {})(mSelectHeroIds);
}

}  // namespace features
