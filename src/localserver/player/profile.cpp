// The player's name and portrait, and what he sees of others at home.
#include "data/tables/PlayerInfo.h"
#include "localserver/battles/battles.h"
#include "localserver/goods/goods.h"
#include "localserver/guild/guild.h"
#include "localserver/player/calls.h"
#include "localserver/player/mail.h"
#include "localserver/world/persons.h"
#include "localserver/world/texts.h"

namespace localserver {

namespace {

// The first is how many guests one invitation lists, the second how many claims GreetVisitor
// allows.
constexpr int64_t VisitorCount = 20, VisitorRewardsOfDay = 20;

void Synchronise(Caller& me, In<Synchronize> request, Out<Synchronize> response) {
  response.serverTime = Now();
  response.timezoneOffset = ZoneOffset();
  const Records<Mail>& mails = CurrentMails(me);
  // Looks at the last mail alone, which relies on the list being in ascending order of id. If the
  // client knows mails up to 7, a last id of 9 sets the flag.
  response.hasNewMail = !mails.empty() && mails.back()->id > request.maxMailId;
  response.hasCompleteActivity = HasEventReward(me.account);
  response.guildArenaCount = GuildAttacksLeft(me.account);
  const auto team = FindTeam(me.world, me.player.id);
  response.guildTeamIsEstablished = team && team->isEstablished;
  response.guildTeamIsOpen = AreTeamsOpen();
}

void MakeName(Caller& me, In<PlayerRandomName>, Out<PlayerRandomName> response) {
  response.name = ProposeName(me.world);
}

// A refusal is an ordinary answer with ok false. The player's own record is left out of the
// comparison, so he may confirm the name he has.
void ChangeName(Caller& me, In<PlayerChangeName> request, Out<PlayerChangeName> response) {
  const auto hasIt = [&](const auto& other) {
    return other->id != me.player.id && other->player->name == request.name;
  };
  response.ok = IsName(request.name) && std::ranges::none_of(me.world.accounts, hasIt) && !IsInventedName(request.name);
  if (!response.ok) return;
  me.player.name = request.name;
  me.player.recordInfo->needSetName = false;
}

// What the factors mean depends on the condition. One that no branch knows counts as not earned.
bool HasEarned(const Caller& me, const PlayerInfoRecord& portrait) {
  const std::string& condition = portrait.UnlockConditionType;
  const int64_t number = portrait.UnlockConditionFactor1, bestRank = me.player.arenaInfo->historyHighRank;
  if (condition == "VIP") return me.player.vip >= number;
  // A lower rank is better, and 0 doesn't count as one: for number 100, a best rank of 37 passes,
  // 250 and 0 don't.
  if (condition == "ArenaRank") return bestRank > 0 && bestRank <= number;
  if (condition == "GuildTower") return me.account.climb->bestTour >= number;
  // Number 2 looks for level 3 * LevelsOfChapter + 1. Its being in the list is enough; whether it
  // was won isn't asked.
  if (condition == "Chapter") return me.player.levels.Find((number + 1) * LevelsOfChapter + 1) != nullptr;
  if (condition == "BreakHeroColour") {
    const auto hero = me.player.heroes.Find(number);
    return hero && hero->brk >= portrait.UnlockConditionFactor2;
  }
  return condition == "Default";
}

// Works the lists out from the table at every request, so nothing has to be stored when a
// condition is met.
void ShowPortraits(Caller& me, In<GetHeadFrame>, Out<GetHeadFrame> response) {
  response.headFrame = Make(*me.player.recordInfo->headFrame);
  for (const auto& [id, row] : PlayerInfoCsvData::Data) {
    if (!HasEarned(me, row)) continue;
    if (row.PlayerInfoType == "HeadPortrait")
      response.headFrame->headList.push_back(Make<PlayerHead>({.id = id}));
    else
      response.headFrame->frameList.push_back(Make<PlayerFrame>({.id = id}));
  }
}

void SetPortrait(Caller& me, In<SetHeadFrame> request, Out<SetHeadFrame>) {
  const PlayerInfoRecord& row = Row<PlayerInfoCsvData>(request.data);
  const bool isHead = request.type == 1;
  // Type 1 with a frame's row gives true == false and is refused, so a frame can't be stored as a
  // head. Earning is tested again, since the request may name an id that ShowPortraits left out.
  Allow(isHead == (row.PlayerInfoType == "HeadPortrait") && HasEarned(me, row), LOC_REFUSED_NOT_EARNED,
        net::LOCK_HEAD_FRAME);
  PlayerHeadFrame& chosen = *me.player.recordInfo->headFrame;
  (isHead ? chosen.headId : chosen.frameId) = request.data;
}

void InviteVisitors(Caller& me, In<HomePromotePlayers>, Out<HomePromotePlayers> response) {
  // Cuts the invented players into 20 stretches, one for each guest. There must be at least 20 of
  // them, or the remainder below would divide by 0.
  const int64_t step = InventedCount / VisitorCount;
  const int64_t first = Roll(me.world, 1, step);
  for (int64_t place = 0; place < VisitorCount; ++place) {
    // The remainder runs from 0 to step - 1, so each guest comes from his own stretch and nobody
    // appears twice. With a step of 50 and first 49, the numbers begin 50, 51, 102.
    const int64_t number = place * step + 1 + (first + place) % step;  // even steps would give them all one name
    const Person guest = PersonOf(me.world, InventedId(number));
    response.players.push_back(Make<HomePromotePlayerInfo>({.id = guest.id,
                                                            .name = guest.name,
                                                            .level = guest.level,
                                                            .bestHero = guest.Summaries(guest.Strongest(1))[0]}));
  }
}

void GreetVisitor(Caller& me, In<HomeClaimPromotePlayerReward>, Out<HomeClaimPromotePlayerReward> response) {
  proto::Integer& claimed = me.player.dailyInfo->claimPromotePlayerRewardCount;
  // With 19 claimed, one more passes and makes it 20; the next is refused before any gold is
  // given.
  Allow(claimed < VisitorRewardsOfDay, LOC_REFUSED_VISITORS);
  me.Give({{ITEM_GOLD, 50 * me.player.level}});
  // claimed refers to the player's own record, so this both saves the new count and reports it.
  response.claimPromotePlayerRewardCount = claimed += 1;
}

// PersonOf also takes the invented ids that InviteVisitors hands out, so a guest can be looked at
// too.
void ShowPlayer(Caller& me, In<PlayerAllHeroesInfo> request, Out<PlayerAllHeroesInfo> response) {
  const Person person = PersonOf(me.world, request.playerId);
  response.playerName = person.name;
  response.playerLevel = person.level;
  response.playerVipLevel = person.vip;
  response.playerHead = person.head;
  response.playerFrame = person.frame;
  response.playerBattlePower = person.Power();
  AppendAll(response.heroes, person.Summaries(IdsOf(person.heroes)));
}

void ShowHero(Caller& me, In<PlayerHeroDetailInfo> request, Out<PlayerHeroDetailInfo> response) {
  const Person person = PersonOf(me.world, request.playerId);
  response.hero = Make(Need(person.heroes, request.heroId, "This player doesn't have that hero."));
  response.heroBattlePower = person.Power({request.heroId});
  response.spars = person.SparsOf({request.heroId});
}

const Answers ProfileAnswers = {On<Synchronize>(Synchronise),
                                On<PlayerRandomName>(MakeName),
                                On<PlayerChangeName>(ChangeName),
                                On<GetHeadFrame>(ShowPortraits),
                                On<SetHeadFrame>(SetPortrait),
                                On<HomePromotePlayers>(InviteVisitors),
                                On<HomeClaimPromotePlayerReward>(GreetVisitor),
                                On<PlayerAllHeroesInfo>(ShowPlayer),
                                On<PlayerHeroDetailInfo>(ShowHero)};

}  // namespace

}  // namespace localserver
