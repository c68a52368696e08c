// The player as others see him, and the others.
#include "core/forbid_words.h"
#include "core/utf16.h"
#include "data/tables/Item.h"
#include "data/tables/NameBase_CN.h"
#include "engine/base/random.h"
#include "localserver/calls.h"
#include "localserver/persons.h"
#include "proto/guild.sproto.h"
#include "proto/guild_team.sproto.h"
#include "proto/leaderboards.sproto.h"

namespace localserver {

using namespace data;
using namespace data::ERId;
using namespace QuillornSprotoType;

namespace {

constexpr std::int64_t VisitorRewards = 20;  // a day
// Also the limit for the player's own rank: ShowBoard counts better scores among this many
// invented players and no further.
constexpr std::int64_t BoardLength = 50;

// A proposal alone: nothing is stored until the client sends a name through ChangeName.
void MakeName(Account&, const PlayerRandomName::request&, PlayerRandomName::response& response) {
  response.name = NameForPlayer();
}

// The rules of the name screen, since nobody else guards the file.
bool IsName(const std::string& name) {
  // Counted in UTF-16 units, not bytes, so a Chinese character counts as one and a sign outside
  // the basic plane as two.
  const std::size_t length = core::Utf16Length(name);
  // A space is barred too, which is why NameForPlayer joins its English names with a dot. The
  // cheap tests come first and the word list last.
  return name.find_first_of(" |?/:*\"\\<>$@%&^!#") == name.npos &&
         length >= std::size_t(NameBase_CNCsvData::LOWEST_LENGTH(SURNAME_NAME_CN)) &&
         length <= std::size_t(NameBase_CNCsvData::MAX_LENGTH(SURNAME_NAME_CN)) &&
         !core::ForbidWordsManager::CheckWord(name);
}

// A bad name is answered with ok set to false, not with a refusal. The old name and needSetName
// then stay as they were, so the player still counts as unnamed if he was before.
void ChangeName(Account& account, const PlayerChangeName::request& request, PlayerChangeName::response& response) {
  response.ok = IsName(request.name);
  if (!response.ok) return;
  account.player->name = request.name;
  account.player->recordInfo->needSetName = false;
}

void ShowHeads(Account& account, const GetHeadFrame::request&, GetHeadFrame::response& response) {
  response.headFrame = account.player->recordInfo->headFrame;
}

// Type 1 means a portrait and any other value a frame. The id must be in the matching list of
// owned ones, and the test stands before the assignment so that a refused request leaves the old
// choice. The reference reaches into the account, so the new choice is stored at once.
void SetHead(Account& account, const SetHeadFrame::request& request, SetHeadFrame::response&) {
  PlayerHeadFrame& chosen = *account.player->recordInfo->headFrame;
  if (request.type == 1) {
    Allow(FindById(chosen.headList, request.data) != nullptr, "You haven't got this portrait.");
    chosen.headId = request.data;
  } else {
    Allow(FindById(chosen.frameList, request.data) != nullptr, "You haven't got this frame.");
    chosen.frameId = request.data;
  }
}

// Draws twenty ranks independently, so the same guest may turn up twice. Taking front() relies on
// OfRank having raised at least one hero, which needs a hero for players in the table.
void Welcome(Account&, const HomePromotePlayers::request&, HomePromotePlayers::response& response) {
  for (int i = 0; i < 20; ++i) {
    const Person guest = Person::OfRank(engine::Random::IntBetween(1, Person::Invented));
    const auto hero = Summary(*guest.heroes.front(), guest.skillTree);
    response.players.push_back(proto::Make<HomePromotePlayerInfo>(
        {.id = guest.id, .name = guest.name, .level = guest.level, .bestHero = hero}));
  }
}

// The three are made afresh from their ranks at each call, and nothing about them is stored in the
// account.
void ShowPodium(Account&, const HomeTopArenaPlayers::request&, HomeTopArenaPlayers::response& response) {
  for (const std::int64_t rank : {1, 2, 3}) {
    const auto player = Person::OfRank(rank).InArena();
    response.players.push_back(proto::Make<HomeTopArenaPlayerInfo>({.id = player->id,
                                                                    .name = player->name,
                                                                    .level = player->level,
                                                                    .heroes = player->heroes,
                                                                    .battlePower = player->battlePower,
                                                                    .bestHero = player->heroes.front()}));
  }
}

void GreetVisitor(Account& account, const HomeClaimPromotePlayerReward::request&,
                  HomeClaimPromotePlayerReward::response& response) {
  // A reference to the stored counter, so raising it below changes the account as well as the
  // answer. StartDay sets it back to zero.
  proto::Integer& claimed = account.player->dailyInfo->claimPromotePlayerRewardCount;
  Allow(claimed < VisitorRewards, "Your visitors have nothing left to give today.");
  // The gold grows with the level: at level 12 a visitor leaves 600.
  response.rewards = Gain(*account.player, {{ITEM_GOLD, 50 * account.player->level}});
  response.claimPromotePlayerRewardCount = claimed += 1;
}

void ShowPlayer(Account& account, const PlayerAllHeroesInfo::request& request,
                PlayerAllHeroesInfo::response& response) {
  // Find doesn't refuse a strange id but takes the nearest invented rank, so an answer comes back
  // for any number: 5 lies far below the invented ids and gives rank 1.
  const Person person = Person::Find(account, request.playerId);
  response.playerName = person.name;
  response.playerLevel = person.level;
  response.playerVipLevel = person.vip;
  response.playerHead = person.head;
  response.playerFrame = person.frame;
  response.playerBattlePower = person.FightPower();
  for (const auto& hero : person.heroes) response.heroes.push_back(Summary(*hero, person.skillTree));
}

void ShowHero(Account& account, const PlayerHeroDetailInfo::request& request,
              PlayerHeroDetailInfo::response& response) {
  const Person person = Person::Find(account, request.playerId);
  // The result is stored before it is tested; the test has to stay ahead of FightPower, which
  // dereferences it.
  response.hero = FindById(person.heroes, request.heroId);
  Allow(response.hero != nullptr, "This player doesn't have that hero.");
  response.heroBattlePower = FightPower(*response.hero, person.skillTree);
}

// The short form for a leaderboard. Fight power is summed over the heroes at each call, so it
// follows their present state.
std::shared_ptr<PlayerBaseInfo> OnBoard(const Person& person) {
  return proto::Make<PlayerBaseInfo>({.id = person.id,
                                      .head = person.head,
                                      .frame = person.frame,
                                      .name = person.name,
                                      .level = person.level,
                                      .battlepower = person.FightPower(),
                                      .vipLevel = person.vip});
}

// By fight power (1), stars on levels (2) or in the corps trials (3), which nobody here has begun.
void ShowBoard(Account& account, const LeaderboardPlayer::request& request, LeaderboardPlayer::response& response) {
  // Both values are passed in and the requested type picks one. Type 3, like any number other than
  // 1 and 2, scores 0.
  const auto score = [&](std::int64_t power, std::int64_t stars) {
    return request.type == 1 ? power : request.type == 2 ? stars : 0;
  };
  for (std::int64_t rank = 1; rank <= BoardLength; ++rank) {
    response.players.push_back(OnBoard(Person::OfRank(rank)));
    // Invented players own no levels, so their stars are reckoned as eight for each player level:
    // level 75 gives 600. The entry just pushed is read back, which keeps players and scores in
    // step.
    response.scores.push_back(score(response.players.back()->battlepower, 8 * response.players.back()->level));
  }
  std::int64_t stars = 0;
  for (const auto& level : account.player->levels) stars += level->str;
  response.myself = OnBoard(Person::Of(account));
  response.myselfScore = score(response.myself->battlepower, stars);
  // Strictly better scores are counted, so a tie goes in the player's favour; on a board where
  // everybody has 0 he comes first.
  const std::int64_t better =
      std::ranges::count_if(response.scores, [&](std::int64_t other) { return other > response.myselfScore; });
  // With 12 better scores he is 13th. If all fifty are better his true place isn't known, and he
  // is given the last invented rank, 3000.
  response.myselfRank = better < BoardLength ? better + 1 : Person::Invented;
}

void ShowArenaBoard(Account& account, const LeaderboardArena::request&, LeaderboardArena::response& response) {
  for (std::int64_t rank = 1; rank <= BoardLength; ++rank) response.players.push_back(Person::OfRank(rank).InArena());
  // An arenaRank of 0 means no place in the arena yet, and then myself stays unset.
  if (account.arenaRank > 0) response.myself = Person::Of(account).InArena();
}

void ShowGuild(Account&, const GuildView::request&, GuildView::response&) {
  throw Refused("You are in no guild.", net::NOT_IN_GUILD);
}

void Redeem(Account&, const RedeemCode::request&, RedeemCode::response&) {
  throw Refused("There is no such code.", net::REDEEM_CODE_ERROR);
}

}  // namespace

// The handlers above are hidden in the unnamed namespace, so this list is their one way out: a new
// one has no effect until it is paired here with its request.
CallList PeopleCalls() {
  return {On<PlayerRandomName>(MakeName),
          On<PlayerChangeName>(ChangeName),
          On<GetHeadFrame>(ShowHeads),
          On<SetHeadFrame>(SetHead),
          On<HomePromotePlayers>(Welcome),
          On<HomeTopArenaPlayers>(ShowPodium),
          On<HomeClaimPromotePlayerReward>(GreetVisitor),
          On<PlayerAllHeroesInfo>(ShowPlayer),
          On<PlayerHeroDetailInfo>(ShowHero),
          On<LeaderboardPlayer>(ShowBoard),
          On<LeaderboardArena>(ShowArenaBoard),
          On<GuildView>(ShowGuild),
          On<HasNewGuildTeamsInfo>(Nothing),
          On<GetGuildTeamsInfo>(Nothing),
          On<RedeemCode>(Redeem)};
}

}  // namespace localserver
