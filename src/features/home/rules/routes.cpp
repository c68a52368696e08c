#include "features/home/rules/routes.h"

#include "data/localisation.h"
#include "data/tables/Feature.h"
#include "data/tables/FeatureTips.h"
#include "data/tables/Localization.h"
#include "data/tables/MainQuest.h"
#include "data/tables/MapLevel.h"
#include "data/tables/PlayModeAttackOn.h"
#include "state/game_data.h"
#include "state/levels/level_data.h"
#include "state/levels/map_level_quest.h"
#include "state/quests/quest_data.h"

namespace features {

using data::Loc;
using state::GameData;
using namespace data::ERId;

namespace {

using state::HeroData;

Route Refuse(std::string text) { return {.to = Route::To::Refusal, .refusal = std::move(text)}; }

bool IsAmong(std::string_view type, std::initializer_list<std::string_view> types) {
  return std::ranges::count(types, type) > 0;
}

Route ToNewestLevel(bool elite) {
  if (elite && !GameData::IsEliteLevelUnlocked()) return Refuse(Loc::Str(LOC_ELITE_LOCK));
  if (const auto level = GameData::GetNewestLevel(elite)) return Route::ToLevels({level->Id});
  return Route::ToChapter(elite ? GameData::GetMaxEliteMapId() : GameData::GetMaxMapId(), elite);
}

// Leads to the weakest hero who can do it, or else to the weakest of all.
Route ToHeroWho(bool (HeroData::*can)() const, screen::HeroInfo::Page page = screen::HeroInfo::Page::Ability) {
  const auto heroes = GameData::GetHeroes(HeroData::HeroType::None);
  if (heroes.empty()) return {};
  const auto able = std::ranges::find_if(heroes, can);
  return {.to = Route::To::Hero, .hero = {able != heroes.end() ? *able : heroes.front(), page}};
}

Route ToEquipment(bool (HeroData::*can)() const, int refusal) {
  return GameData::IsEquipmentUnlocked() ? ToHeroWho(can, screen::HeroInfo::Page::Equipment)
                                         : Refuse(Loc::Str(refusal));
}

Route ToTroopsMode(int mode, int tip) {
  if (GameData::IsTroopsChallengeAttackUnlocked(mode)) return {.to = Route::To::TroopsMode, .number = mode};
  return Refuse(Loc::Str(LOC_FEATURETIPS_UNLOCKDESCN_FEATURE_TIPS_1, data::FeatureTipsCsvData::UnlockDesc_Param(tip)));
}

// Where quests lead whose type both the board and the day have.
Route CommonRoute(std::string_view type) {
  if (type == "CompleteNormalLevel") return ToNewestLevel(false);
  if (IsAmong(type, {"CompleteEliteLevel", "CompleteElitelLevel"})) return ToNewestLevel(true);
  if (type == "UpgradeHero") return ToHeroWho(&HeroData::CanUpgrade);
  if (type == "BreakHero") return ToHeroWho(&HeroData::CanBreak);
  if (type == "UpgradeEquipment") return ToEquipment(&HeroData::HasUpgradableEquipments, LOC_EQUIPMENT_LEVEL_UP_LOCK);
  if (type == "EvolveEquipment") return ToEquipment(&HeroData::HasEvolvableEquipments, LOC_EQUIPMENT_EVOLVE_LOCK);
  if (IsAmong(type, {"ArenaBattle", "ArenaWin"})) return {Route::To::Arena};
  if (type == "CrusadeBattle") return {Route::To::Crusade};
  if (type == "CorpsBattle") return {Route::To::Corps};
  return {};
}

}  // namespace

Route Route::ToChapter(int chapter, bool elite) {
  const int eliteReach = GameData::IsEliteLevelUnlocked() ? GameData::GetMaxEliteMapId() : 0;
  if (chapter > (elite ? eliteReach : GameData::GetMaxMapId())) return Refuse(Loc::Str(LOC_CHAPTER_LOCK));
  return {.to = To::Chapter, .number = chapter, .elite = elite};
}

Route Route::ToLevels(std::vector<int> levels) {
  std::erase_if(levels, [](int level) { return !data::MapLevelCsvData::Data.contains(level); });
  if (levels.empty()) return {};
  const Route chapter = ToChapter(GameData::GetMapId(levels[0]), data::MapLevelCsvData::EliteLevel(levels[0]));
  return chapter.to == To::Refusal ? chapter : Route{.to = To::Levels, .levels = std::move(levels)};
}

Route Route::OfQuest(const state::QuestData& quest, std::string_view type, const std::vector<int>& targetLevels) {
  if (IsAmong(type, {"Level", "LevelOccupy", "Item", "AllItem"})) return ToLevels(targetLevels);
  if (IsAmong(type, {"KillCharacter", "KillHero"})) {
    const int level = state::MapLevelQuest::FindMap(quest.IsMainQuest(), quest.ConditionParamId());
    return level > 0 ? ToLevels({level}) : ToChapter(quest.Chapter(), data::MainQuestCsvData::Elite(quest.Id));
  }
  if (IsAmong(type, {"UpgradeHeroGrade", "UpgradeHeroTo"})) return CommonRoute("UpgradeHero");
  if (type == "BreakHeroColour") return CommonRoute("BreakHero");
  if (type == "EvolveHeroStarTo") return ToHeroWho(&HeroData::CanEvolve);
  if (IsAmong(type, {"UpgradeHeroWerPower", "EvolveEquipmentTo", "UpgradeEquipmentTo"}))
    return CommonRoute("UpgradeEquipment");
  if (IsAmong(type, {"TroopsBattleGold", "TroopsBattleSoul", "TroopsBattleStone"})) return {To::Troops};
  return CommonRoute(type);
}

Route Route::OfDailyQuest(std::string_view type) {
  if (type == "TroopsBattle") return {To::Troops};
  if (type == "TroopsBattleGold") return ToTroopsMode(ATTACKON_GOLD, FEATURE_TIPS_14);
  if (type == "TroopsBattleSoul") return ToTroopsMode(ATTACKON_BATTLESOUL, FEATURE_TIPS_12);
  if (type == "TroopsBattleStone") return ToTroopsMode(data::ERId::ATTACKON_STONE, FEATURE_TIPS_5);
  return CommonRoute(type);
}

Route Route::OfMission(std::string_view type) {
  using data::FeatureCsvData;
  const auto unless = [](bool isOpen, int refusal, To to) { return isOpen ? Route{to} : Refuse(Loc::Str(refusal)); };
  if (type == "RandomQuestNum")
    return unless(GameData::IsPassLevel(FeatureCsvData::IdParam(FEATURE_UNLOCK_RANDOM_QUEST)),
                  FeatureCsvData::DescKey(FEATURE_UNLOCK_RANDOM_QUEST), To::QuestBoard);
  if (type == "SparInlay") return unless(GameData::IsSparSlotUpUnlock(), LOC_SPAR_NOT_UNLOCK, To::Spar);
  if (type == "UpgradeHeroBadge")
    return unless(GameData::IsEmblemUnlock(), FeatureCsvData::DescKey(FEATURE_UNLOCK_BADGE), To::Spar);
  if (type == "CharacterSkillTreeNum")
    return unless(GameData::IsSkillTreeUnlocked(), FeatureCsvData::DescKey(FEATURE_UNLOCK_ARMYTYPESKILLTREE),
                  To::SkillTree);

  static constexpr std::pair<std::string_view, To> Ways[] = {{"UpgradeHeroTo", To::Ability},
                                                             {"BreakHeroColour", To::Ability},
                                                             {"UpgradeHeroStar", To::Ability},
                                                             {"StrongestFightPower", To::Ability},
                                                             {"EvolveEquipmentTo", To::Equipment},
                                                             {"DailyQuestNum", To::DailyQuest},
                                                             {"ArenaRank", To::Arena},
                                                             {"ArenaWin", To::Arena},
                                                             {"ArenaBattle", To::Arena},
                                                             {"TreasureNum", To::Treasure},
                                                             {"BuyTreasureNum", To::Treasure},
                                                             {"SparTreasureNum", To::Treasure},
                                                             {"BuyGoldNum", To::BuyGold},
                                                             {"CorpsBattleChapter", To::Corps},
                                                             {"AttackOnSubLevel", To::Troops},
                                                             {"CrusadeChallengeWinNum", To::Crusade}};
  const auto way = std::ranges::find(Ways, type, &std::pair<std::string_view, To>::first);
  return way != std::end(Ways) ? Route{way->second} : Route{};
}

}  // namespace features
