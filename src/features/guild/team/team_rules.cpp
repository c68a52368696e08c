#include "features/guild/team/team_rules.h"

#include "data/localisation.h"
#include "data/tables/Heroes.h"
#include "data/tables/Localization.h"
#include "engine/draw/text.h"
#include "proto/guild_team.sproto.h"
#include "proto/heroes.sproto.h"
#include "state/game_data.h"
#include "state/heroes/fight_power.h"

namespace features::team {

using state::GameData;
using state::PlayerHeroData;

namespace {

constexpr std::string_view TimeBegins = "[647277][", TimeEnds = "][-]", NameBegins = "[31b1e6]", NameEnds = " : [-]";

// Leaves out the heroes whom players cannot have.
Catalogue InListOrder(Catalogue heroes, std::span<const int> chosen) {
  std::erase_if(heroes, [](const PlayerHeroData& hero) {
    return !data::HeroesCsvData::Data.contains(hero.Id) || !data::HeroesCsvData::At(hero.Id).IsForPlayer;
  });
  for (PlayerHeroData& hero : heroes) {
    const data::HeroesRecord& row = data::HeroesCsvData::At(hero.Id);
    hero.Name = data::Loc::Str(row.NameKey);
    hero.Rank = row.Rank;
    hero.Has = true;
    hero.CanSelectLevelLimit = true;
    hero.OnBattle = std::ranges::count(chosen, hero.Id) > 0;
  }
  std::ranges::sort(heroes, [](const PlayerHeroData& a, const PlayerHeroData& b) {
    return state::PlayerHeroListData{a} < state::PlayerHeroListData{b};
  });
  return heroes;
}

void DescribeHero(const state::HeroData& hero, wire::GuildTeamPlayerHero& record) {
  record.lv = hero.Level;
  record.evl = hero.Star;
  record.brk = hero.Break;
  record.exp = hero.Exp;
  record.badgeLevel = hero.BadgeLevel;
  record.battlePower = state::FightPowerHelper::CalculateHeroFightPower(hero);
  for (const auto& piece : hero.GetAllEquipments())
    record.equips.push_back(proto::Make<wire::Equipment>({.id = piece->Id, .lv = piece->Level, .evl = piece->Evolve}));
  for (const int item : hero.GetCorpsItems()) record.items.push_back(item);
  for (const auto& [slot, spar] : hero.SparsData())
    if (spar) record.spars.push_back(proto::Make<wire::SparSlot>({.id = spar->Id, .slot = slot}));
}

}  // namespace

state::GuildTeamData& Data() { return GameData::GetGuildCurrentTeamData(); }

std::array<Member, Seats> SeatsOf(const wire::GuildTeam& team) {
  return {team.playerInfo1, team.playerInfo2, team.playerInfo3};
}

std::vector<Member> MembersOf(const wire::GuildTeam& team) {
  std::vector<Member> members;
  for (const Member& member : SeatsOf(team))
    if (member) members.push_back(member);
  return members;
}

std::vector<Member> LeaderFirst(const wire::GuildTeam& team) {
  std::vector<Member> members = MembersOf(team);
  const int64_t index = team.leaderIndex;
  const Member leader = index >= 1 && index <= Seats ? SeatsOf(team)[size_t(index - 1)] : nullptr;
  std::ranges::stable_partition(members, [&](const Member& member) { return member == leader; });
  return members;
}

int FirstFreeSeat(const wire::GuildTeam& team) {
  const auto seats = SeatsOf(team);
  const auto free = std::ranges::find(seats, nullptr);
  return free == seats.end() ? 0 : int(free - seats.begin()) + 1;
}

bool IsOwn(const wire::GuildTeam& team) { return Data().HasMyTeam() && team.id == Data().TeamID(); }

int64_t PowerOf(const wire::GuildTeam& team) {
  int64_t sum = 0;
  for (const Member& member : MembersOf(team)) sum += member->battlePower;
  return sum;
}

int CalcBestTeamHeroId(const TeamHeroes& heroes) {
  if (heroes.empty()) return StandInHero;
  return int((*std::ranges::max_element(heroes, {}, [](const auto& hero) { return +hero->battlePower; }))->id);
}

std::vector<int> HeroIdsOf(const wire::GuildTeamPlayer& member) {
  std::vector<int> ids;
  for (const auto& hero : member.heroes) ids.push_back(int(hero->id));
  return ids;
}

HeroBounds BoundsFor(int playerLimit) {
  constexpr HeroBounds MemberNum[] = {{5, 11}, {5, 8}, {5, 5}};
  return MemberNum[std::clamp(playerLimit, 1, Seats) - 1];
}

std::vector<Team> ListCells(std::vector<Team> teams, bool hasTeam) {
  constexpr size_t LeastCells = 8;
  if (!hasTeam) teams.insert(teams.begin(), proto::Make<wire::GuildTeam>({.id = CreateCell}));
  while (teams.size() < LeastCells || teams.size() % 2 != 0)
    teams.push_back(proto::Make<wire::GuildTeam>({.id = EmptyCell}));
  return teams;
}

Catalogue OwnHeroes(std::span<const int> chosen) {
  Catalogue heroes;
  for (const auto& hero : GameData::GetHeroes())
    heroes.push_back({.Id = hero->Id,
                      .Level = hero->Level,
                      .Break = hero->Break,
                      .Star = hero->Star,
                      .BattlePower = state::FightPowerHelper::CalculateHeroFightPower(*hero)});
  return InListOrder(std::move(heroes), chosen);
}

Catalogue HeroesOf(const wire::PlayerAllHeroesInfo::response& player, std::span<const int> chosen) {
  Catalogue heroes;
  for (const auto& hero : player.heroes)
    heroes.push_back({.Id = int(hero->id),
                      .Level = int(hero->lv),
                      .Break = int(hero->brk),
                      .Star = int(hero->evl),
                      .BattlePower = int(hero->battlePower)});
  return InListOrder(std::move(heroes), chosen);
}

int CountOfPlayerHeroes() {
  int count = 0;
  for (const auto& [id, row] : data::HeroesCsvData::Data) count += row.IsForPlayer ? 1 : 0;
  return count;
}

std::vector<int> Strongest(Catalogue heroes, int count) {
  std::ranges::stable_sort(heroes, std::greater(), &PlayerHeroData::BattlePower);
  std::vector<int> ids;
  for (const PlayerHeroData& hero : heroes)
    if (std::ssize(ids) < count) ids.push_back(hero.Id);
  return ids;
}

TeamHeroes AsTeamHeroes(std::span<const int> ids) {
  TeamHeroes records;
  int fightId = 0;
  for (const int id : ids) {
    const auto record = proto::Make<wire::GuildTeamPlayerHero>({.id = id});
    if (const auto hero = GameData::Hero(id)) {
      record->fightId = ++fightId;
      DescribeHero(*hero, *record);
    }
    records.push_back(record);
  }
  return records;
}

std::string BoardLine(const std::string& name, const std::string& message) {
  return fmt::format("{}{}{}{}{}{}{}", TimeBegins, data::Loc::Str(data::ERId::LOC_TIME_JUST_NOW), TimeEnds, NameBegins,
                     name, NameEnds, message);
}

// A name has neither spaces nor colons, so the first end mark is the true one.
std::string SafeBoardLine(std::string_view line) {
  std::string safe;
  const auto keepMarks = [&](std::string_view begins, std::string_view ends) {
    const size_t end = line.starts_with(begins) ? line.find(ends, begins.size()) : line.npos;
    if (end == line.npos) return;
    safe += fmt::format("{}{}{}", begins, engine::Text::Escape(line.substr(begins.size(), end - begins.size())), ends);
    line.remove_prefix(end + ends.size());
  };
  keepMarks(TimeBegins, TimeEnds);
  keepMarks(NameBegins, NameEnds);
  return safe + engine::Text::Escape(line);
}

}  // namespace features::team
