/*
 * Lists the places where an item or currency can be got, each with its text, its lock and what is
 * needed to open it. The helpers at the top build one Source each; the public functions choose and
 * order them for one kind of item. Equipment and pennants are looked up in the level, corps and
 * feature tables, while battle souls, hill stones, gold and runes have fixed lists. Locked places
 * are listed too, with Unlock false, so the player can see what is still to come.
 */
#include "features/guides/sources.h"

#include <algorithm>

#include "data/localisation.h"
#include "data/tables/CorpsBattle.h"
#include "data/tables/Feature.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "data/tables/MapLevel.h"
#include "data/tables/PlayModeAttackOn.h"
#include "data/tables/Tutorial.h"
#include "data/tables/VIP.h"
#include "state/data_helper.h"
#include "state/game_data.h"
#include "state/levels/corps_battle.h"
#include "state/shops/shop_data.h"

namespace features {

using data::Loc;
using state::GameData;
using namespace data::ERId;

namespace {

using enum Source::Place;

constexpr int RunePage = 2, SuppliesPage = 3;  // of the gem shop

// Fills only the lock, the name and the description. Limit stays unset, and callers that have an
// unlocking condition add it afterwards.
Source At(Source::Place place, bool open, int name, int des, int id = 0) {
  return {place, id, {.Unlock = open, .Name = Loc::Str(name), .Des = Loc::Str(des)}};
}

// The mode serves twice: it decides whether the drill is unlocked, and as the id it tells the
// destination which drill to open.
Source AtDrill(int mode, int name, int des) {
  return At(Drill, GameData::IsTroopsChallengeAttackUnlocked(mode), name, des, mode);
}
Source AtShop() { return At(Shop, GameData::IsShopUnlocked(), LOC_GOTO_SHOP_NAME, LOC_GOTO_SHOP_ORDINARY_DES); }
Source AtTravelShop(bool open) { return At(TravelShop, open, LOC_GOTO_SHOP_NAME, LOC_GOTO_SHOP_TRAVEL_DES); }
Source AtCorpsShop() {
  return At(CorpsShop, GameData::IsCorpsChallengeUnlocked(), LOC_GOTO_CORPS_CHALLENGE, LOC_GOTO_CORPS_CHALLENGE_SHOP);
}

// An elite level counts as open only if the player's data has the level and elite levels are
// unlocked as a whole; a normal level needs just the first.
Source AtLevel(int id) {
  const data::MapLevelRecord& row = data::MapLevelCsvData::At(id);
  return {Level,
          id,
          {.Type = state::GotoData::GotoType::LEVEL,
           .Unlock = GameData::Level(id) && (!row.EliteLevel || GameData::IsEliteLevelUnlocked()),
           .IsLevelElite = row.EliteLevel,
           .LevelId = id,
           .Name = LevelTitle(row._VALUE),
           .Des = "-" + Loc::Str(row.NameKey) + "-"}};
}

// The sheet also has the first level of the chapter after the last, to which no road leads.
std::vector<int> LevelsThatDrop(int item) {
  std::vector<int> levels = GameData::GetItemDropFrom(item);
  std::erase_if(levels, [](int level) { return GameData::GetMapId(level) == GameData::MAX_CHAPTER + 1; });
  return levels;
}

bool KeepsTravelShop() { return data::VIPCsvData::TravelOpen(GameData::Player.VIP); }

// The text of the condition that unlocks a feature. `position` is the place in the feature's lists.
std::string LimitOf(int feature, int position) {
  static constexpr std::pair<std::string_view, int> Texts[] = {{"VIP", LOC_GOTO_VIP_UNLOCK},
                                                               {"PlayerLevel", LOC_GOTO_PLAYERLEVEL_UNLOCK},
                                                               {"BattleLevel", LOC_GOTO_BATTLELEVEL_UNLOCK}};
  const data::FeatureRecord& row = data::FeatureCsvData::At(feature);
  // The type and the value are read at the same position of two lists that may differ in length,
  // so both are checked. A position past either end, or a type not in the table, gives an empty
  // text.
  if (position >= std::ssize(row.LimitType) || position >= std::ssize(row.LimitValue)) return "";
  for (const auto& [type, text] : Texts)
    if (row.LimitType[position] == type) return " " + Loc::Str(text, row.LimitValue[position]);
  return "";
}

// The lowest open corps level that drops the item, or else the highest; null when none drops it.
const state::CorpsBattleData::Level* CorpsLevelOf(int item) {
  std::vector<int> ids;
  for (const auto& [id, row] : data::CorpsBattleCsvData::Data)
    if (row.OutputItem1 == item || row.OutputItem2 == item || row.OutputItem3 == item) ids.push_back(id);
  // The loop below stops at the first open level, so the ids must rise for that to be the lowest.
  std::ranges::sort(ids);
  const auto& levels = GameData::GetCorpsBattleData().LevelsData;
  const state::CorpsBattleData::Level* chosen = nullptr;
  // If levels 3, 5 and 8 drop the item and only 3 is locked, 5 is chosen; if all are locked, the
  // last one, 8, remains. Ids missing from the player's data are passed over. The result points
  // into that data and is not owned by the caller.
  for (const int id : ids) {
    if (const auto level = levels.find(id); level != levels.end()) chosen = level->second.get();
    if (chosen && chosen->Unlocked) break;
  }
  return chosen;
}

bool IsSoldForMedals(int item) { return data::ItemCsvData::SubCategory(item) == "CorpsBreakHallows"; }

}  // namespace

// The id packs the chapter and the level into decimal digits, with 10000 and above for elite.
// 10203 is elite: 10203 / 100 % 100 = 2 is the chapter and 10203 % 100 = 3 is shown as "03".
std::string LevelTitle(int levelId) {
  const int text = levelId >= 10000 ? LOC_CHAPTER_ELITE : LOC_CHAPTER_NORMAL;
  return Loc::Str(text, levelId / 100 % 100, fmt::format("{:02}", levelId % 100));
}

// Stricter than EquipmentSources about corps levels: a locked one is no source here, though the
// list would still show it.
bool HasEquipmentSources(int item) {
  const auto* corps = CorpsLevelOf(item);
  return (corps && corps->Unlocked) || state::DataHelper::FindDropItemLevel(item) != 0 || IsSoldForMedals(item);
}

std::vector<Source> EquipmentSources(int item) {
  const data::ItemRecord& row = data::ItemCsvData::At(item);
  std::vector<Source> sources;
  // An item sold for medals leads to the corps shop and never to a corps level, even if one drops
  // it.
  if (IsSoldForMedals(item)) {
    sources.push_back(AtCorpsShop());
  } else if (const auto* level = CorpsLevelOf(item); level && row.SubCategory == "CorpsBreak") {
    sources.push_back(
        At(CorpsLevel, GameData::IsCorpsChallengeUnlocked(), LOC_GOTO_CORPS_CHALLENGE, 0, level->CorpBattleId));
    // The order within a chapter counts from 0, so order 0 is shown as 1.
    sources.back().line.Des = Loc::Str(LOC_PAN_CORPS_LEVEL_NUM, level->Chapter, level->ChapterOrder + 1);
  }
  // At this point the list holds at most the one corps source, so back() can only be that. The
  // limit has to be set before the shops and levels are added.
  if (!sources.empty()) sources.back().line.Limit = LimitOf(FEATURE_UNLOCK_CORPS, 0);

  if (row.GotoType == "TravelShop")
    sources.push_back(AtTravelShop(KeepsTravelShop() || GameData::ShopData.HasTravelShopBeforeVipSix()));
  else if (row.GotoType == "GuildArenaShop")
    sources.push_back(At(GuildArenaShop, GameData::IsUnlockGuildArena(), LOC_GOTO_NORMAL_RUNE_GUILD_ARENASHOP_NAME,
                         LOC_GOTO_NORMAL_RUNE_GUILD_ARENASHOP_DES));

  for (const int level : LevelsThatDrop(item))
    if (data::MapLevelCsvData::IsSignificantBattle(level)) sources.push_back(AtLevel(level));
  // The order comes from GotoDataList's comparison. The sort is stable, so sources that compare
  // equal stay as they were added, corps and shops before levels.
  std::ranges::stable_sort(sources, [](const Source& a, const Source& b) {
    return state::GotoDataList{a.line} < state::GotoDataList{b.line};
  });
  return sources;
}

std::vector<Source> PennantSources(int item) {
  std::vector<Source> sources;
  for (const int level : LevelsThatDrop(item)) {
    // The reference is good only until the list grows again, so the line is finished within this
    // turn of the loop.
    state::GotoData& line = sources.emplace_back(AtLevel(level)).line;
    if (!line.IsLevelElite) line.Type = state::GotoData::GotoType::Unknown;  // its row then tells no drop chance
  }

  const auto taught = GameData::IsTutorialShowed;
  const std::pair<int, Source> offers[] = {
      {FEATURE_UNLOCK_TREASURE, At(Inn, true, LOC_GOTO_PUB_NAME, LOC_EXPLORE_TREASURE_TREASURE_NAME)},
      {FEATURE_UNLOCK_FEAST, At(Inn, taught(TUTORIAL_MEAL), LOC_GOTO_PUB_NAME, LOC_GOTO_FEAST_DES)},
      {FEATURE_UNLOCK_SHOP, AtShop()},
      {FEATURE_TRAVEL_SHOP, AtTravelShop(KeepsTravelShop())},
      {FEATURE_UNLOCK_ARENA,
       At(ArenaShop, taught(TUTORIAL_UNLOCK_ARENA), LOC_GOTO_ARENA_NAME, LOC_GOTO_ARENA_SHOP_DES)},
      {FEATURE_UNLOCK_CORPS, AtCorpsShop()},
      {FEATURE_UNLOCK_CRUSADE,
       At(CrusadeShop, taught(TUTORIAL_UNLOCK_CRUSADE_CHALLENGE), LOC_GOTO_LOSE_NAME, LOC_GOTO_LOSE_SHOP_DES)},
      {FEATURE_FIRST_CHARGE, At(FirstPurchase, true, LOC_GOTO_ACTIVITY, LOC_GOTO_FIRSTCHARGE)},
      {FEATURE_UNLOCK_MAILS_CHEST, At(Map, true, LOC_GOTO_MAILS_CASE, LOC_GOTO_STAR_COPY_DES)}};
  // Taken by value, as `offers` is constant and the limit is written into the copy.
  for (auto [feature, source] : offers) {
    const std::vector<int>& pennants = data::FeatureCsvData::HeroesArray(feature);
    // Searches from the end for the item's last place. In the list 7, 4, 7, 9 the item 7 is found
    // with rend - last = 3, so the position is 3 - 1 = 2, and the condition at index 2 is the one
    // shown.
    const auto last = std::find(pennants.rbegin(), pennants.rend(), item);
    if (last == pennants.rend()) continue;
    source.line.Limit = LimitOf(feature, int(pennants.rend() - last) - 1);
    // The source is added once for each time the item is in the list, so the list above gives two
    // equal rows for item 7.
    sources.insert(sources.end(), std::ranges::count(pennants, item), source);
  }
  return sources;
}

std::vector<Source> BattleSoulSources() {
  // The quest board counts as open once the player has passed the level that the feature table
  // names for random quests.
  const bool hasErrands = GameData::IsPassLevel(data::FeatureCsvData::IdParam(FEATURE_UNLOCK_RANDOM_QUEST));
  return {At(Chapter, true, LOC_GOTO_BATTLESOUL_BATTLE_NAME, LOC_GOTO_BATTLESOUL_BATTLE_DES),
          AtDrill(ATTACKON_BATTLESOUL, LOC_GOTO_BATTLESOUL_ATTACKON_NAME, LOC_GOTO_BATTLESOUL_ATTACKON_DES), AtShop(),
          At(QuestBoard, hasErrands, LOC_GOTO_HILLSTONE_TASK_NAME, LOC_GOTO_HILLSTONE_RANDOMMISSION_NAME)};
}

std::vector<Source> HillStoneSources() {
  return {AtDrill(ATTACKON_STONE, LOC_GOTO_HILLSTONE_ATTACKON_NAME, LOC_GOTO_HILLSTONE_ATTACKON_DES),
          At(Guild, GameData::IsUnlockGuildTeam(), LOC_GOTO_TEAMTOURNAMEN, 0)};
}

std::vector<Source> GoldSources() {
  // A value of 0 for the player's VIP level means that gold cannot be bought yet.
  return {At(BuyGold, data::VIPCsvData::Gold(GameData::Player.VIP) != 0, LOC_GOTO_GOLD_CREAT_NAME, 0),
          AtDrill(ATTACKON_GOLD, LOC_GOTO_GOLD_ATTACKON_NAME, LOC_GOTO_GOLD_ATTACKON_DES),
          At(Crusade, GameData::IsCrusadeChallengeUnlocked(), LOC_GOTO_GOLD_CRUSADE_NAME, 0)};
}

// Normal runes also come from daily quests and the guild, and these go first. Corps and the gem
// shop serve both kinds, but the shop opens on a different page for each.
std::vector<Source> RuneSources(bool isNormal) {
  std::vector<Source> sources;
  if (isNormal)
    sources = {At(DailyQuest, GameData::IsDailyQuestUnlocked(), LOC_GOTO_NORMAL_RUNE_DAILY_QUEST_NAME,
                  LOC_GOTO_NORMAL_RUNE_DAILY_QUEST_DES),
               At(Guild, GameData::IsGuildUnlocked(), LOC_GOTO_NORMAL_RUNE_GUILD_SIGN_NAME,
                  LOC_GOTO_NORMAL_RUNE_GUILD_SIGN_DES)};
  sources.push_back(At(Corps, GameData::IsCorpsChallengeUnlocked(), LOC_GOTO_RUNE_CORPS_NAME, LOC_GOTO_RUNE_CORPS_DES));
  sources.push_back(
      At(GemShop, true, LOC_GOTO_RECHARGE_NAME, LOC_GOTO_RECHARGE_DES, isNormal ? SuppliesPage : RunePage));
  return sources;
}

}  // namespace features
