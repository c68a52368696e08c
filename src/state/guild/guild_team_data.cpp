/*
 * Keeps the player's guild team, its heroes and its battle in step with the server. The static
 * routines fetch and hand the answer to GameData; Update() takes such an answer apart, building
 * the heroes before the battle because losses are matched to them by fight id. After a fight,
 * UpdateAfterBattle() applies the reported losses without a fetch. Questions about the player's
 * own team go through MyTeam(), which is null when he has none.
 */
#include "state/guild/guild_team_data.h"

#include <algorithm>
#include <array>

#include "core/save_store.h"
#include "core/time_clock.h"
#include "data/tables/BuffNumber.h"
#include "data/tables/Heroes.h"
#include "data/tables/TeamTournamen.h"
#include "data/tables/TeamTournamenParam.h"
#include "net/errors.h"
#include "proto/guild_team.sproto.h"
#include "state/ask.h"
#include "state/each.h"
#include "state/game_data.h"
#include "state/guild/guild_data.h"
#include "state/heroes/lineup.h"
#include "state/heroes/opponent_builder.h"
#include "state/screen_port.h"

namespace state {

using namespace data::ERId;

namespace {

constexpr std::string_view StartBattleDay = "GuildCrusadeTowerStartBattle";

// The seats of a wire::GuildTeam or wire::GuildTeamInfo that are taken.
template <class Team>
std::vector<std::shared_ptr<wire::GuildTeamPlayer>> Members(const Team& team) {
  // Copies the pointers, not the players, so the result shares them with the message. The order of
  // the seats is kept.
  std::vector members{team.playerInfo1, team.playerInfo2, team.playerInfo3};
  std::erase(members, nullptr);
  return members;
}

bool IsMyself(const std::shared_ptr<wire::GuildTeamPlayer>& member) { return member->id == GameData::Player.Id; }

}  // namespace

GuildTeamData::GuildTeamData()
    : Board(std::make_shared<wire::Board>()), MyselfInfo(std::make_shared<wire::GuildTeamInfo>()) {}

// The flag decides, not the pointer: LeaveGuildTeam() clears only `hasTeam` and leaves the old
// team object in place. Code that reads `team` directly would still see it.
wire::GuildTeam* GuildTeamData::MyTeam() const { return MyselfInfo->hasTeam ? MyselfInfo->team.get() : nullptr; }
std::int64_t GuildTeamData::TeamID() const { return HasMyTeam() ? +MyTeam()->id : 0; }
bool GuildTeamData::Established() const { return HasMyTeam() && MyTeam()->isEstablish; }
bool GuildTeamData::TutorialNextDayStatus() const { return MyselfInfo->guildTeamTutorialStatus == 1; }
// mTeamIdLast stays on purpose of GuildTeamList(), which uses it to hide the team just left.
void GuildTeamData::LeaveGuildTeam() { MyselfInfo->hasTeam = false; }
void GuildTeamData::UpdateBoardList(std::string boardText) { Board->list.Set().push_back(std::move(boardText)); }

// The number of rows is the last tour only while tours are numbered from 1 without gaps.
int GuildTeamData::MaxTour() { return static_cast<int>(data::TeamTournamenCsvData::Data.size()); }

int GuildTeamData::RealPlayerNum() const {
  if (!HasMyTeam()) return 0;
  return static_cast<int>(std::ranges::count_if(
      Members(*MyTeam()), [](const auto& member) { return !IsMyself(member) && member->isRobot == 0; }));
}

// Robots here and real players in RealPlayerNum() divide the other members between them; the
// player himself counts in neither.
bool GuildTeamData::HasMirrorPlayer() const {
  return HasMyTeam() && std::ranges::any_of(Members(*MyTeam()), [](const auto& member) {
           return !IsMyself(member) && member->isRobot != 0;
         });
}

proto::Records<wire::GuildTeamPlayerHero> GuildTeamData::MyTeamHeroes() const {
  // These are the seats of MyselfInfo itself, from which Update() also builds PlayerTroopData, not
  // those of its team.
  auto members = Members(*MyselfInfo);
  auto myself = std::ranges::find_if(members, IsMyself);
  if (myself == members.end()) return {};
  return (*myself)->heroes;
}

int GuildTeamData::MyBestTeamHeroId() const {
  const auto heroes = MyTeamHeroes();
  // Without this exit, max_element would return the end of an empty list, which must not be
  // dereferenced. Among heroes of equal power the first one wins.
  if (heroes.empty()) return HERO_BAREN;
  return (*std::ranges::max_element(heroes, {}, [](const auto& hero) { return +hero->battlePower; }))->id;
}

std::vector<std::shared_ptr<wire::GuildTeam>> GuildTeamData::GuildTeamList() const {
  std::vector<std::shared_ptr<wire::GuildTeam>> teams;
  if (HasMyTeam()) teams.push_back(MyselfInfo->team);
  // Say the server lists 5, 7 and 9, and the player's team is 7. While he is in it, the result is
  // 7, 5, 9. Once he has left, mTeamIdLast is still 7, and the result is 5, 9.
  std::int64_t ownId = HasMyTeam() ? TeamID() : mTeamIdLast;
  std::ranges::copy_if(mGuildTeamList, std::back_inserter(teams), [=](const auto& team) { return team->id != ownId; });
  return teams;
}

int GuildTeamData::CalcDiceType(int dicNum) {
  constexpr int Unusual = 3;
  // Totals below the first row or above the eleventh get the top grade without a search.
  if (dicNum < data::BuffNumberCsvData::DiceCount(BUFF_NUMBER_1)) return Unusual;
  if (dicNum > data::BuffNumberCsvData::DiceCount(BUFF_NUMBER_11)) return Unusual;
  for (const auto& [id, row] : data::BuffNumberCsvData::Data) {
    // LuckyType counts from 1 and the grade from 0, so a LuckyType of 2 gives 1.
    if (row.DiceCount == dicNum) return row.LuckyType - 1;
  }
  return -1;
}

void GuildTeamData::Update(const wire::GetGuildTeamsInfo::response& res) {
  // Set even if the answer holds no team, so that CheckLoadData() doesn't fetch again.
  mIsLoadData = true;
  // An answer without a board keeps the old one, as Board must not become null.
  if (res.board) Board = res.board;
  TakeIfSent(IsValid, res.isValid);
  mGuildTeamList = res.list;
  // Up to here the list of teams is new already; the player's own team, heroes and battle stay as
  // they were.
  if (!res.myself) return;

  MyselfInfo = res.myself;
  // TeamID() reads MyselfInfo, so this has to come after the assignment.
  mTeamIdLast = TeamID();
  // The heroes must be complete before UpdateBattleInfo() below, which drops losses whose fight id
  // it can't find.
  PlayerTroopData.clear();
  for (const auto& member : Members(*MyselfInfo)) AddHeroData(*member);
  FightHeroes = ReadLineup(MyselfInfo->fightHeroes);
  if (MyselfInfo->lastBattleInfo)
    UpdateBattleInfo(MyselfInfo->lastBattleInfo);
  else
    Battle.Clear();
}

void GuildTeamData::AddHeroData(const wire::GuildTeamPlayer& player) {
  int sparFactor = data::TeamTournamenParamCsvData::ConditionParam1FromArray(TEAM_TOURNAMEN_PARAM_SPAR_BADGE_PLUS, 0);
  // One builder serves all heroes of a player, since skill tree and spars belong to the player.
  OpponentBuilder builder(player.skillTree, player.spars, sparFactor);
  Each("team's heroes", player.heroes, [&](const wire::GuildTeamPlayerHero& hero) {
    // The key is the fight id, not the hero's id: losses and the line-up refer to it.
    PlayerTroopData.push_back({.Id = static_cast<int>(hero.fightId), .Troop = builder.Build(hero)});
  });
}

void GuildTeamData::UpdateBattleInfo(std::shared_ptr<wire::GuildBattleInfo> battle) {
  // `battle` is a copy of the pointer, so Update() may pass in the very field that is assigned
  // here.
  MyselfInfo->lastBattleInfo = battle;
  Battle.Update(*battle);
  UpdatePlayerLostInfo(battle->lost);
}

void GuildTeamData::UpdatePlayerLostInfo(const proto::Records<wire::GuildBattleTroopLossInfo>& losses) {
  for (const auto& lost : losses) {
    auto troop = std::ranges::find(PlayerTroopData, +lost->id, &BattleLossTroopData::Id);
    if (troop == PlayerTroopData.end()) continue;
    // Emptied first, so that a report replaces the earlier losses of this troop and isn't laid
    // over them.
    troop->LossData = {};
    troop->LossData.Update(*lost);
  }
}

// The client goes on with the losses that it has reported, until it fetches the server's.
void GuildTeamData::UpdateAfterBattle(const wire::GuildTeamEndBattle::request& req) {
  UpdatePlayerLostInfo(req.myLost);
  Battle.UpdateBattleLoss(req.enemyLost);
}

void GuildTeamData::AddRobots() {
  // With fewer than two robots the team stays untouched. Otherwise seats 2 and 3 are overwritten,
  // whoever sits there.
  if (!HasMyTeam() || mRobotsByTutorial.size() < 2) return;
  wire::GuildTeam& team = *MyTeam();
  team.playerInfo2 = mRobotsByTutorial[0];
  team.playerInfo3 = mRobotsByTutorial[1];
  team.playerCount = 3;
  RobotsIdByTutorial = {team.playerInfo2->id, team.playerInfo3->id};
}

// Compares the saved date with today's, so the answer turns false by itself the next day and
// nothing has to reset it.
bool GuildTeamData::IsStartBattleCurrent() {
  return core::VellSave::GetSaveObj(core::VellSave::GAME_SAVE).GetString(StartBattleDay) ==
         core::TimeClock::CurrentDateString();
}

void GuildTeamData::SaveBattleCurretnRecord() {
  core::VellSave::GetSaveObj(core::VellSave::GAME_SAVE).SetString(StartBattleDay, core::TimeClock::CurrentDateString());
}

engine::Routine<bool> GuildTeamData::GetGuildTeamInfoFromSever(bool isAsync) {
  // IsLoading goes down before the model is updated, so whatever the update sets off already sees
  // the loading as finished.
  const auto take = [](const wire::GetGuildTeamsInfo::response& response) {
    GameData::GetGuildCurrentTeamData().IsLoading = false;
    GameData::Update(response);
  };
  const auto giveUp = [](int64_t code) {
    GameData::GetGuildCurrentTeamData().IsLoading = false;
    // Only this code closes the screens. After other refusals the routine just returns false.
    if (code == net::GUILD_TEAM_NOT_OPEN) ForceQuitGuildTeam();
  };
  GameData::GetGuildCurrentTeamData().IsLoading = true;
  auto asking = Ask<wire::GetGuildTeamsInfo>({.force = !isAsync}, take).Quietly().OnRefused(giveUp);
  if (isAsync) asking = std::move(asking).InBackground();
  const auto answer = co_await std::move(asking);
  co_return bool(answer);
}

engine::Routine<bool> GuildTeamData::CheckLoadData(bool isAsync) {
  if (GameData::GetGuildCurrentTeamData().mIsLoadData) co_return true;
  co_return co_await GetGuildTeamInfoFromSever(isAsync);
}

engine::Routine<bool> GuildTeamData::CheckData() {
  const auto news = co_await Ask<wire::HasNewGuildTeamsInfo>({}).Quietly().InBackground();
  // Asks the small question first and fetches the teams only on a yes. An unanswered question also
  // ends as false.
  if (!news || !news->status) co_return false;
  co_return co_await GetGuildTeamInfoFromSever(true);
}

void GuildTeamData::ForceQuitGuildTeam(engine::Callback<> callback) {
  // The flag goes first, so the screens that close and the callback already find the season off.
  GameData::GuildData.OpenGuildTeam = false;
  Ports::screen->CloseGuildTeam();
  callback();
}

}  // namespace state
