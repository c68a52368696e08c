// A tutorial lets the player act without the server and reports it all at its end. This is the server's half.
#include "localserver/player/tutorials.h"

#include "data/tables/Heroes.h"
#include "data/tables/Tutorial.h"
#include "localserver/battles/battles.h"
#include "localserver/goods/goods.h"
#include "localserver/guild/guild.h"
#include "localserver/heroes/heroes.h"
#include "state/heroes/spar_data.h"
#include "state/shops/first_treasure.h"

namespace localserver {

namespace {

bool IsTutorialDone(const Player& player, int64_t tutorial) {
  return tutorial < TUTORIAL_END_POINT ? tutorial < player.recordInfo->tutorial
                                       : Has(player.recordInfo->showedTutorial, tutorial);
}

// The player's first hero only stood in for an empty list until now.
void GiveFirstTreasure(Caller& me) {
  Remove(me.player.heroes, HERO_BAREN);
  for (const int hero : state::FirstTreasureHeroes) me.GiveHero(hero);
  Amounts goods;
  for (const auto& [item, count] : state::FirstTreasureItems) goods.push_back({item, count});
  me.Give(goods);
  me.player.exploreTreasure->freeTicketTime = Now() + FreeDigInterval;
}

template <class Request, class Response>
std::shared_ptr<Response> Perform(Caller& me, const std::shared_ptr<Request>& request,
                                  void (*perform)(Caller&, const Request&, Response&)) {
  if (!request) return nullptr;
  const auto response = Make<Response>();
  perform(me, *request, *response);
  return response;
}

// The client has taken the price of these steps out of its own bag already, so the response doesn't list it.
void PerformHeroSteps(Caller& me, In<CompleteTutorial> request) {
  Perform(me, request.heroUpgrade, UpgradeHero);
  Perform(me, request.heroEquip, EquipHero);
  Perform(me, request.heroBreak, BreakHero);
  Perform(me, request.equipmentUpgrade, UpgradeEquipment);
  Perform(me, request.equipmentEvolve, EvolveEquipment);
  me.paid.clear();
}

// The player may not have what a first level costs: for a spar he pays what he has, for an emblem nothing.
void PerformSparSteps(Caller& me, In<CompleteTutorial> request, Out<CompleteTutorial> response) {
  response.sparEmbedRes = Perform(me, request.sparEmbedReq, EmbedSpar);
  if (!request.sparUpgradeReq) return;
  Spar& spar = SparOf(me.player, request.sparUpgradeReq->sparId);
  if (spar.level == 1 && !IsFullyGrown(spar)) {
    const int64_t price = state::SparData(spar).UpGradePrice();
    me.Pay({{ITEM_GRANILE, std::min(price, Held(me.player, ITEM_GRANILE))}});
    spar.level = 2;
  }
  response.sparUpgradeRes = Make<SparUpgrade::response>({.spar = Make(spar)});
}

void PerformBadgeStep(Caller& me, In<CompleteTutorial> request, Out<CompleteTutorial> response) {
  if (!request.badgeUpgradeReq) return;
  Hero& hero = HeroOf(me.player, request.badgeUpgradeReq->heroId);
  hero.badgeLevel = std::max<int64_t>(hero.badgeLevel, 1);
  response.badgeUpgradeRes = Make<BadgeUpgrade::response>({.badgeLevel = hero.badgeLevel});
}

void PerformTutorial(Caller& me, In<CompleteTutorial> request, Out<CompleteTutorial> response) {
  PerformHeroSteps(me, request);
  switch (request.tutorialId) {
    case TUTORIAL_EXPLORE_TREASURE:
      GiveFirstTreasure(me);
      Count(me.player, "TreasureNum");
      Count(me.player, "BuyTreasureNum");
      response.freeTreasureTicketTime = me.player.exploreTreasure->freeTicketTime;
      return;
    case TUTORIAL_UNLOCK_ARENA:
      return FightFirstArenaBattle(me, request, response);
    case TUTORIAL_UNLOCK_RANDOM_QUEST:
      return FillQuestBoard(me.world, me.player);
    case TUTORIAL_UNLOCK_HERO_SPAR:
      return PerformSparSteps(me, request, response);
    case TUTORIAL_UNLOCK_HERO_EMBLEM:
      return PerformBadgeStep(me, request, response);
    case TUTORIAL_UNLOCK_GUILD_TEAM:
      return FoundFirstTeam(me, request.guildTeamHeroes, request.guildTeamRobotIds);
    case TUTORIAL_GUILD_TEAM_CRUSADE_TOWER:
      return SetFirstDice(me, request.guildTeamPoint, request.guildTeamBuff);
  }
}

void Complete(Caller& me, In<CompleteTutorial> request, Out<CompleteTutorial> response) {
  if (!IsTutorialDone(me.player, request.tutorialId))
    PerformTutorial(me, request, response);
  else if (request.tutorialId == TUTORIAL_UNLOCK_HERO_EMBLEM)
    // A first refining without the lesson completes it as well. A client that has lost that answer gives it
    // nevertheless.
    PerformBadgeStep(me, request, response);
  response.nextTutorialId = FinishTutorial(me.player, request.tutorialId);
}

const Answers TutorialAnswers = {On<CompleteTutorial>(Complete)};

}  // namespace

int64_t FinishTutorial(Player& player, int64_t tutorial) {
  Row<TutorialCsvData>(tutorial);
  RecordInfo& record = *player.recordInfo;
  if (tutorial < TUTORIAL_END_POINT) return record.tutorial = std::max<int64_t>(record.tutorial, tutorial + 1);
  if (!Has(record.showedTutorial, tutorial)) record.showedTutorial.push_back(tutorial);
  return 0;
}

void SkipTutorial(Caller& me, int64_t tutorial) {
  if (tutorial == TUTORIAL_EXPLORE_TREASURE) GiveFirstTreasure(me);
  FinishTutorial(me.player, tutorial);
}

void SkipTutorials(Caller& me) {
  for (const auto& [id, row] : TutorialCsvData::Data) SkipTutorial(me, id);
  me.player.recordInfo->showedChapter = 1;
}

}  // namespace localserver
