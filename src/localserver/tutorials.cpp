/*
 * Rewards a finished tutorial and moves the player's progress on. Complete first carries out the
 * upgrades that the request brings along, then the gifts and changes tied to particular tutorials,
 * and last calls FinishTutorial, whose result tells the client where to go on. Progress lies in
 * recordInfo: a single number for the tutorials before TUTORIAL_END_POINT, a list of ids for the
 * rest. SkipTutorials needs no request and goes straight to FirstTreasure and FinishTutorial.
 */
#include "localserver/tutorials.h"

#include "data/tables/Heroes.h"
#include "data/tables/Item.h"
#include "data/tables/Tutorial.h"
#include "localserver/calls.h"
#include "localserver/heroes.h"
#include "proto/tutorial.sproto.h"

namespace localserver {

using namespace data::ERId;
using namespace QuillornSprotoType;

std::int64_t FinishTutorial(Player& player, std::int64_t tutorial) {
  RecordInfo& record = *player.recordInfo;
  if (tutorial < TUTORIAL_END_POINT) {
    // The number only rises, so an old tutorial reported again doesn't set the player back: at 5,
    // finishing 3 leaves 5 and finishing 5 gives 6.
    record.tutorial = std::max<std::int64_t>(record.tutorial, tutorial + 1);
    return record.tutorial;
  }
  if (!Has(record.showedTutorial, tutorial)) record.showedTutorial.push_back(tutorial);
  return 0;
}

namespace {

constexpr std::int64_t FreeTicketInterval = 7200;  // seconds

// What the player has seen lie in his first treasure. The first hero of it only stood in for an empty list until now.
proto::Records<Reward> FirstTreasure(Player& player) {
  // This takes away every hero the player has, so call it only before he has gained others.
  player.heroes.clear();
  proto::Records<Reward> rewards = {GainHero(player, HERO_BAREN), GainHero(player, HERO_THEO)};
  for (const auto& reward : Gain(player, {{ITEM_EMBLEM_DRAGON, 3},
                                          {ITEM_EMBLEM_WOLER, 4},
                                          {ITEM_EMBLEM_GEERS, 3},
                                          {ITEM_EMBLEM_BLACE, 5},
                                          {ITEM_CORPS_BREAK_KNIGHT_PURPLE_1, 30},
                                          {ITEM_CORPS_BREAK_INFANTRY_PURPLE_2, 30},
                                          {ITEM_GOLD_PACKAGE_2, 2},
                                          {ITEM_BATTLE_SOUL_PACKAGE_1, 3},
                                          {ITEM_CORPS_BREAK_ARCHER_WHITE_1, 200}}))
    rewards.push_back(reward);
  return rewards;
}

// Does what the tutorial let the player do without asking.
template <class Call, class Request>
void Perform(Account& account, const std::shared_ptr<Request>& request,
             void (*perform)(Account&, const Request&, typename Call::response&)) {
  if (!request) return;
  // The handler's response is thrown away, as the client is answered for the tutorial alone.
  typename Call::response done;
  perform(account, *request, done);
}

void Complete(Account& account, const CompleteTutorial::request& request, CompleteTutorial::response& response) {
  Player& player = *account.player;
  if (request.heroUpgrade) HeroOf(account, request.heroUpgrade->heroId)->exp = 0;  // whole levels were paid for
  Perform<HeroUpgrade>(account, request.heroUpgrade, UpgradeHero);
  Perform<HeroEquip>(account, request.heroEquip, EquipHero);
  Perform<HeroBreak>(account, request.heroBreak, BreakHero);
  Perform<EquipmentUpgrade>(account, request.equipmentUpgrade, UpgradeEquipment);
  Perform<EquipmentEvolve>(account, request.equipmentEvolve, EvolveEquipment);

  // Must stand before FinishTutorial moves the number on. A repeated request then finds the number
  // past this tutorial and neither clears the heroes nor gives the treasure again.
  if (request.tutorialId == TUTORIAL_EXPLORE_TREASURE && player.recordInfo->tutorial <= TUTORIAL_EXPLORE_TREASURE) {
    response.rewards = FirstTreasure(player);
    response.freeTreasureTicketTime = player.exploreTreasure->freeTicketTime = Now() + FreeTicketInterval;
  }
  if (request.tutorialId == TUTORIAL_UNLOCK_ARENA) {
    player.arenaInfo->fightHeroes = request.arenaFightHeroes;
    player.arenaInfo->defendHeroes = request.arenaDefendHeroes;
  }
  if (request.tutorialId == TUTORIAL_UNLOCK_RANDOM_QUEST) response.updatedMainQuests = DealRandomQuests(account);
  response.nextTutorialId = FinishTutorial(player, request.tutorialId);
}

}  // namespace

void SkipTutorials(Player& player) {
  FirstTreasure(player);
  // The rows may come in any order, as FinishTutorial keeps the highest number.
  for (const auto& [id, row] : data::TutorialCsvData::Data) FinishTutorial(player, id);
  player.recordInfo->showedChapter = 1;
}

CallList TutorialCalls() { return {On<CompleteTutorial>(Complete)}; }

}  // namespace localserver
