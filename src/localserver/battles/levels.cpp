// The levels of the world map, and the story that goes with them.
#include "data/tables/Buy.h"
#include "data/tables/Dialog.h"
#include "data/tables/MapLevel.h"
#include "data/tables/MapLevelChest.h"
#include "data/tables/VIP.h"
#include "localserver/battles/battles.h"
#include "localserver/goods/goods.h"
#include "localserver/player/tutorials.h"
#include "state/levels/level_data.h"

namespace localserver {

namespace {

constexpr int64_t MostKindsKilled = 100;

Level& LevelOf(Caller& me, int64_t id) { return Need(me.player.levels, id, "This level isn't open yet."); }

int64_t EnergyOf(const MapLevelRecord& row) { return state::LevelData{row._VALUE}.EnergyCost(); }

Amounts Drops(World& world, const MapLevelRecord& row) { return DropsOf<MapLevelCsvData>(world, row._VALUE, 5); }

template <class Report>
void CountWins(Caller& me, Level& level, int64_t times, const Report& report) {
  const MapLevelRecord& row = Row<MapLevelCsvData>(level.id);
  level.ent += Within(times, 1, row.NumOfTime - level.ent, LOC_REFUSED_FOUGHT_ENOUGH);
  SpendEnergy(me, times * EnergyOf(row), times * EnergyOf(row));
  Count(me.player, row.EliteLevel ? "CompleteEliteLevel" : "CompleteNormalLevel", times);
  CheckIds(IdsOf(report.killedHeroes), 0, MostKindsKilled);
  CheckIds(IdsOf(report.killedCharacters), 0, MostKindsKilled);
  for (const auto& kill : report.killedHeroes) Count(me.player, "KillHero", kill->count, +kill->id);
  for (const auto& kill : report.killedCharacters) Count(me.player, "KillCharacter", kill->count, +kill->id);
}

void StartLevel(Caller& me, In<LevelStartBattle> request, Out<LevelStartBattle> response) {
  const Level& level = LevelOf(me, request.levelId);
  const MapLevelRecord& row = Row<MapLevelCsvData>(level.id);
  Allow(level.ent < row.NumOfTime, LOC_REFUSED_FOUGHT_ENOUGH);
  response.isEnergyEnough = me.player.energy >= EnergyOf(row);
}

void WinLevel(Caller& me, Level& level, In<LevelEndBattle> request, Out<LevelEndBattle> response) {
  const MapLevelRecord& row = Row<MapLevelCsvData>(level.id);
  CountWins(me, level, 1, request);
  level.str = std::max<int64_t>(level.str, request.star);
  me.Give({{ITEM_GOLD, row.OutputHeroGold}, {ITEM_BATTLE_SOUL, row.OutputBattleSoul}});
  me.Give(Drops(me.world, row));
  response.earnExp = EnergyOf(row);
  response.earnHeroExp = row.OutputHeroExp;
  response.heroes = TrainHeroes(me.player, me.player.fightHeroes, row.OutputHeroExp);
  response.showedShop = MeetTraveller(me);
  const int64_t next = LevelAfter(level.id);
  if (next == 0 || me.player.levels.Find(next)) return;
  response.newLevel = NewLevel(next);
  me.player.levels.push_back(response.newLevel);
}

// A lost battle costs nothing and brings nothing. "Battle again" reports without a start, so none is asked for.
void EndLevel(Caller& me, In<LevelEndBattle> request, Out<LevelEndBattle> response) {
  Level& level = LevelOf(me, request.levelId);
  me.player.fightHeroes = CheckedLineup(request.fightHeroes, IdsOf(me.player.heroes));
  if (Within(request.star, 0, 3) > 0) WinLevel(me, level, request, response);
  response.levelEntry = level.ent;
  response.returnHomeDialog = UntoldStory(me.player);
  if (request.tutorial == 0) return;
  if (const int64_t next = FinishTutorial(me.player, request.tutorial)) response.nextTutorialId = next;
}

void SweepLevel(Caller& me, In<RushLevel> request, Out<RushLevel> response) {
  Level& level = LevelOf(me, request.levelId);
  const MapLevelRecord& row = Row<MapLevelCsvData>(level.id);
  Allow(level.str >= (row.IsSignificantBattle ? 3 : 1), "Win this level properly first.");
  CountWins(me, level, request.count, request);
  me.Pay({{ITEM_RUSH_TICKET, request.count}});
  me.tells.spars = false;
  for (int64_t i = 0; i < request.count; ++i) {
    me.Give(Drops(me.world, row));
    const auto sweep = Make<LevelReward>({.playerExp = EnergyOf(row), .earnGold = row.OutputHeroGold});
    for (const auto& drop : std::exchange(me.given, {}))
      sweep->items.push_back(Make<Item>({.id = drop->id, .count = drop->count}));
    response.rewards.push_back(sweep);
  }
  response.extraGold = 0;
  response.extraBattleSoul = request.count * row.OutputBattleSoul;
  me.Give({{ITEM_GOLD, request.count * row.OutputHeroGold}, {ITEM_BATTLE_SOUL, response.extraBattleSoul}});
  response.levelEntry = level.ent;
  response.showedShop = MeetTraveller(me);
}

void BuyEntries(Caller& me, In<BuyEliteLevel> request, Out<BuyEliteLevel> response) {
  Level& level = LevelOf(me, request.levelId);
  me.BuyAgain(BUY_ELITE_LEVEL, level.buy, VIPCsvData::EliteLevel(int(me.player.vip)));
  level.ent = 0;
  response.updatedLevel = Make(level);
}

void OpenMapChest(Caller& me, In<ReceiveMapChest> request, Out<ReceiveMapChest>) {
  const MapLevelChestRecord& row = Row<MapLevelChestCsvData>(request.chestId);
  int64_t stars = 0;
  for (const auto& level : me.player.levels) {
    const MapLevelRecord& place = Row<MapLevelCsvData>(level->id);
    const int64_t chapter = level->id / LevelsOfChapter % 100;
    if (place.IsSignificantBattle && place.EliteLevel == row.IsElite && chapter == row.Map) stars += level->str;
  }
  Allow(stars >= row.Stars, "More stars, please.");
  TakeOnce(me.player.recordInfo->rewardedMapChests, request.chestId);
  me.Give({{row.Item1, row.Item1Num}, {row.Item2, row.Item2Num}, {row.Item3, row.Item3Num}});
}

// Some dialogues bring a hero along.
void ShowDialog(Caller& me, In<ShowedDialog> request, Out<ShowedDialog>) {
  const DialogRecord& row = Row<DialogCsvData>(request.dialogId);
  Ids& shown = me.player.recordInfo->showedDialog;
  if (Has(shown, request.dialogId)) return;
  shown.push_back(request.dialogId);
  if (row.UnlockHero != None) me.GiveHero(row.UnlockHero);
}

void ShowChapter(Caller& me, In<ShowedChapter> request, Out<ShowedChapter>) {
  me.player.recordInfo->showedChapter = Within(request.chapterId, 1, 99);
}

const Answers LevelAnswers = {On<LevelStartBattle>(StartLevel),  On<LevelEndBattle>(EndLevel),
                              On<RushLevel>(SweepLevel),         On<BuyEliteLevel>(BuyEntries),
                              On<ReceiveMapChest>(OpenMapChest), On<ShowedDialog>(ShowDialog),
                              On<ShowedChapter>(ShowChapter)};

}  // namespace

int64_t UntoldStory(const Player& player) {
  for (const auto& [id, row] : DialogCsvData::Data) {
    if (row.TriggerType != "winafterresult" || Has(player.recordInfo->showedDialog, id)) continue;
    const auto level = player.levels.Find(row.TriggerParam);
    if (level && level->str > 0) return id;
  }
  return 0;
}

std::shared_ptr<Level> NewLevel(int64_t id) { return Make<Level>({.id = id, .str = 0, .ent = 0, .buy = 0}); }

int64_t LevelAfter(int64_t id) {
  for (const int64_t next : {id + 1, (id / LevelsOfChapter + 1) * LevelsOfChapter + 1})
    if (MapLevelCsvData::Data.contains(int(next)) && MapLevelCsvData::LevelType(int(next)) == "Story") return next;
  return 0;
}

}  // namespace localserver
