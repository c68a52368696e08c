/*
 * Answers the calls about levels: battles, sweeps, extra entries, and the dialogues and chapters
 * shown on the way. A level is open when the player has a record of it, and that record carries
 * the best stars, the entries used and the entries bought. The battle calls find the record with
 * LevelOf, read the table row of the same id, and let Spend and Gain move the goods. A win then
 * opens a further level, which later calls can find in turn. LevelCalls ties each request type to
 * its function.
 */
#include "data/tables/Buy.h"
#include "data/tables/Dialog.h"
#include "data/tables/Feature.h"
#include "data/tables/Item.h"
#include "data/tables/MapLevel.h"
#include "data/tables/VIP.h"
#include "engine/base/random.h"
#include "localserver/calls.h"
#include "localserver/heroes.h"
#include "localserver/tutorials.h"
#include "proto/battles.sproto.h"
#include "proto/shops.sproto.h"

namespace localserver {

using namespace data;
using namespace data::ERId;
using namespace QuillornSprotoType;

namespace {

constexpr std::int64_t FirstEliteLevel = 10101;

std::shared_ptr<Level> LevelOf(const Account& account, std::int64_t id) {
  const auto level = account.player->levels.Find(id);
  Allow(level != nullptr, "This level isn't open yet.");
  return level;
}

// The same number is also the experience a win brings the player.
std::int64_t EnergyOf(const MapLevelRecord& row) { return row.EliteLevel ? 12 : 6; }

std::vector<Amount> Drops(const MapLevelRecord& row) {
  const std::tuple<int, int, core::Decimal> chances[] = {
      {row.OutputItem1, row.OutputItem1Num, row.OutputItem1Percentage},
      {row.OutputItem2, row.OutputItem2Num, row.OutputItem2Percentage},
      {row.OutputItem3, row.OutputItem3Num, row.OutputItem3Percentage},
      {row.OutputItem4, row.OutputItem4Num, row.OutputItem4Percentage},
      {row.OutputItem5, row.OutputItem5Num, row.OutputItem5Percentage}};
  std::vector<Amount> drops;
  // Each column is drawn for by itself, so one battle may bring anything from nothing to all five.
  // Blank columns are passed over.
  for (const auto& [item, count, chance] : chances)
    if (item != 0 && engine::Random::Share() < chance.ToFloat()) drops.push_back({item, count});
  return drops;
}

// Levels are numbered by chapter and place: 101, 102, ... 201.
std::int64_t LevelAfter(std::int64_t id) {
  // Tries the next place, then the start of the next chapter: after 105 come 106 and (1 + 1) * 100
  // + 1 = 201. Ids that are missing from the table or aren't story levels don't count, and 0 means
  // there is none.
  for (const std::int64_t next : {id + 1, (id / 100 + 1) * 100 + 1})
    if (MapLevelCsvData::Data.contains(int(next)) && MapLevelCsvData::LevelType(int(next)) == "Story") return next;
  return 0;
}

// One a battle: the next level, or else the first one by night.
std::shared_ptr<Level> OpenLevel(Player& player, std::int64_t won) {
  const bool hasElite = player.level >= FeatureCsvData::Param(FEATURE_UNLOCK_ELITELEVEL);
  // The loop stops at the first level it adds, so the elite one waits for a win whose next level
  // is already open or doesn't exist. From there LevelAfter works for elite levels too: 10101
  // leads to 10102.
  for (const std::int64_t next : {LevelAfter(won), hasElite ? FirstEliteLevel : 0}) {
    if (next == 0 || player.levels.Find(next)) continue;
    player.levels.push_back(proto::Make<Level>({.id = next, .str = 0, .ent = 0, .buy = 0}));
    return player.levels.back();
  }
  return nullptr;
}

void CountWin(Account& account, const MapLevelRecord& row, std::int64_t times, const proto::Records<KillInfo>& heroes,
              const proto::Records<KillInfo>& characters) {
  Count(account, row.EliteLevel ? "CompleteEliteLevel" : "CompleteNormalLevel", times);
  // Kills are counted as the request gives them and aren't multiplied by times, so a sweep has to
  // send its totals.
  for (const auto& kill : heroes) Count(account, "KillHero", kill->count, kill->id);
  for (const auto& kill : characters) Count(account, "KillCharacter", kill->count, kill->id);
}

void StartBattle(Account& account, const LevelStartBattle::request& request, LevelStartBattle::response& response) {
  const auto level = LevelOf(account, request.levelId);
  const MapLevelRecord& row = MapLevelCsvData::Data.at(int(level->id));
  Allow(level->ent < row.NumOfTime, "No more battles here today.");
  // Too little energy is only reported here, not refused. Nothing is taken until the battle is
  // won.
  response.isEnergyEnough = account.player->energy >= EnergyOf(row);
}

// A lost battle costs nothing and brings nothing.
void WinBattle(Account& account, const LevelEndBattle::request& request, LevelEndBattle::response& response) {
  Player& player = *account.player;
  const auto level = LevelOf(account, request.levelId);
  const MapLevelRecord& row = MapLevelCsvData::Data.at(int(level->id));
  const std::int64_t energy = EnergyOf(row);
  // Comes first because it refuses when energy is short, before the entry and the stars are
  // written.
  Spend(player, {{ITEM_ENERGY, energy}});
  level->ent += 1;
  // Keeps the best result and caps it at 3: a 1 after a 2 leaves 2, and a 5 counts as 3.
  level->str = std::max<std::int64_t>(level->str, std::min<std::int64_t>(request.star, 3));

  response.rewards = Gain(player, {{ITEM_GOLD, row.OutputHeroGold}, {ITEM_BATTLE_SOUL, row.OutputBattleSoul}});
  for (const auto& drop : Gain(player, Drops(row))) response.rewards.push_back(drop);
  // Not added to the rewards; the client learns of it through earnExp. It has to precede the
  // heroes and OpenLevel, because a new player level may raise the heroes' cap and unlock the
  // elite levels.
  Gain(player, {{ITEM_KNIGHTS_EXP, energy}});
  response.earnExp = energy;
  response.earnHeroExp = row.OutputHeroExp;
  for (const auto& fighter : request.fightHeroes) {
    const auto hero = player.heroes.Find(fighter->id);
    if (!hero) continue;  // lent by a tutorial
    GainHeroExperience(player, *hero, row.OutputHeroExp);
    response.heroes.push_back(hero);
  }
  response.newLevel = OpenLevel(player, level->id);
  CountWin(account, row, 1, request.killedHeroes, request.killedCharacters);
}

void EndBattle(Account& account, const LevelEndBattle::request& request, LevelEndBattle::response& response) {
  // No stars means the battle was lost. A win has to be booked before levelEntry is read below, so
  // that the answer includes this entry.
  if (request.star > 0) WinBattle(account, request, response);
  // The line-up is remembered after a defeat as well.
  account.player->fightHeroes = request.fightHeroes;
  response.levelEntry = LevelOf(account, request.levelId)->ent;
  if (!request.HasTutorial()) return;
  if (const std::int64_t next = FinishTutorial(*account.player, request.tutorial)) response.nextTutorialId = next;
}

void Sweep(Account& account, const RushLevel::request& request, RushLevel::response& response) {
  Player& player = *account.player;
  const auto level = LevelOf(account, request.levelId);
  const MapLevelRecord& row = MapLevelCsvData::Data.at(int(level->id));
  const std::int64_t count = request.count, energy = EnergyOf(row);
  // Significant battles need all three stars before they can be swept, others just a win.
  Allow(level->str >= (row.IsSignificantBattle ? 3 : 1), "Win this level properly first.");
  // The whole batch has to fit: with 3 entries a day and 1 used, 2 is the most. Without the lower
  // bound, a negative count would give entries back.
  Allow(count > 0 && level->ent + count <= row.NumOfTime, "No more battles here today.");
  // Paid in one go, so a sweep is never cut short halfway: five rounds at 6 energy take 5 tickets
  // and 30 energy together.
  response.consumeItems = Spend(player, {{ITEM_RUSH_TICKET, count}, {ITEM_ENERGY, count * energy}});
  level->ent += count;
  // Every round draws its own drops and gets its own reward. Unlike a battle, a sweep gives heroes
  // no experience and opens no level.
  for (std::int64_t i = 0; i < count; ++i) {
    Gain(player,
         {{ITEM_GOLD, row.OutputHeroGold}, {ITEM_BATTLE_SOUL, row.OutputBattleSoul}, {ITEM_KNIGHTS_EXP, energy}});
    const auto reward = proto::Make<LevelReward>({.playerExp = energy, .earnGold = row.OutputHeroGold});
    for (const auto& drop : Gain(player, Drops(row)))
      reward->items.push_back(proto::Make<Item>({.id = drop->id, .count = drop->count}));
    response.rewards.push_back(reward);
  }
  response.extraGold = 0;
  // Valour is reported as one sum for all rounds, whereas gold stands in each round's reward.
  response.extraBattleSoul = count * row.OutputBattleSoul;
  response.levelEntry = level->ent;
  CountWin(account, row, count, request.killedHeroes, request.killedCharacters);
}

void BuyEntries(Account& account, const BuyEliteLevel::request& request, BuyEliteLevel::response& response) {
  const auto level = LevelOf(account, request.levelId);
  Allow(level->buy < VIPCsvData::EliteLevel(int(account.player->vip)), "No more battles here today.");
  // The price follows the number of this purchase, so it is looked up before the counter goes up:
  // with 2 bought, it is that of the third.
  response.consumeItems = Spend(*account.player, {FindPurchase(BUY_ELITE_LEVEL, level->buy + 1).price});
  level->buy += 1;
  // Extra entries come from clearing the count, not from raising the limit, so the full number is
  // there again.
  level->ent = 0;
  response.updatedLevel = level;
}

// Some dialogues bring a hero along.
void ShowDialog(Account& account, const ShowedDialog::request& request, ShowedDialog::response& response) {
  RecordInfo& record = *account.player->recordInfo;
  const DialogRecord& row = DialogCsvData::Data.at(int(request.dialogId));
  // A dialogue reported again ends here, so its hero is given only once.
  if (Has(record.showedDialog, request.dialogId)) return;
  record.showedDialog.push_back(request.dialogId);
  // A player who already has the hero gets emblems through GainHero.
  if (row.UnlockHero != 0) response.rewards.push_back(GainHero(*account.player, row.UnlockHero));
}

void ShowChapter(Account& account, const ShowedChapter::request& request, ShowedChapter::response&) {
  account.player->recordInfo->showedChapter = request.chapterId;
}

}  // namespace

// The functions above are local to this file, so a new call can only be reached once it is listed
// here.
CallList LevelCalls() {
  return {On<LevelStartBattle>(StartBattle), On<LevelEndBattle>(EndBattle), On<RushLevel>(Sweep),
          On<BuyEliteLevel>(BuyEntries),     On<ShowedDialog>(ShowDialog),  On<ShowedChapter>(ShowChapter)};
}

}  // namespace localserver
