/*
 * Turns ids, levels and rarity texts into sprite names, colours and short display texts. Fixed
 * cases sit in small constant tables searched by Find, while facts about heroes, items and players
 * come from the data tables. ColourOf reduces a rarity to its base colour for both item frames and
 * GetRarityColor, and break and evolve levels share the array BreakLooks. No state is kept between
 * calls. Unknown input meets one of two answers, a fallback such as white or an empty string, or
 * an exception, so a caller has to know which kind of function it uses.
 */
#include "ui/items/icons.h"

#include <fmt/format.h>

#include <array>
#include <map>
#include <stdexcept>

#include "data/localisation.h"
#include "data/tables/Characters.h"
#include "data/tables/Equipment.h"
#include "data/tables/EquipmentEvolve.h"
#include "data/tables/GuildHeadportrait.h"
#include "data/tables/Heroes.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "data/tables/PlayerInfo.h"
#include "state/heroes/equipment_data.h"

namespace ui {
namespace {

using data::Loc;
using namespace data;
using namespace data::ERId;
using HeroType = state::HeroData::HeroType;

// The value that belongs to a key in the table, or `otherwise`.
template <class V, class K, size_t N>
V Find(const std::pair<K, V> (&table)[N], const std::type_identity_t<K>& key, std::type_identity_t<V> otherwise = {}) {
  // A linear search in which the first match wins. Only the table decides K and V, because the
  // other parameters are wrapped in type_identity, so literals passed as key or fallback simply
  // convert.
  for (const auto& [known, value] : table)
    if (known == key) return value;
  // Without an explicit fallback this is a value-initialised V: an empty view, 0, or a pair of
  // both.
  return otherwise;
}

// Step text and base colour of one level. The two are joined into a sprite name, and the step text
// is also shown alone.
struct BreakLook {
  const char *steps, *colour;
};
// The position is the level, so the order matters: level 5 is {"+2", "Blue"}. A new level needs
// its entry at the matching position, and the range checks follow the size of the array.
constexpr std::array<BreakLook, 10> BreakLooks = {{{"", "White"},
                                                   {"", "Green"},
                                                   {"+1", "Green"},
                                                   {"", "Blue"},
                                                   {"+1", "Blue"},
                                                   {"+2", "Blue"},
                                                   {"", "Purple"},
                                                   {"+1", "Purple"},
                                                   {"+2", "Purple"},
                                                   {"+3", "Purple"}}};

// The colour's name of a rarity: "Blue2" is blue. Empty for an unknown one.
std::string_view ColourOf(std::string_view rarity) {
  // Steps are listed one by one rather than cut off, so a text that is not in the list, such as
  // "Orange1", counts as unknown.
  constexpr std::pair<std::string_view, std::string_view> Names[] = {
      {"White", "White"},    {"Green", "Green"},    {"Green1", "Green"},   {"Blue", "Blue"},
      {"Blue1", "Blue"},     {"Blue2", "Blue"},     {"Purple", "Purple"},  {"Purple1", "Purple"},
      {"Purple2", "Purple"}, {"Purple3", "Purple"}, {"Purple4", "Purple"}, {"Orange", "Orange"}};
  return Find(Names, rarity);
}

// Maps an attribute's name to its sprite and the key of its display name. For an unlisted name
// Find yields an empty sprite and key 0.
constexpr std::pair<std::string_view, std::pair<std::string_view, int>> Attributes[] = {
    {"HP", {"icon_Attribute_HP", LOC_HP}},
    {"Damage", {"icon_Attribute_Damage", LOC_ATK_2}},
    {"Armor", {"icon_Attribute_Armor", LOC_DEF_2}},
    {"Magic", {"icon_Attribute_Magic", LOC_INT}},
    {"MagicDef", {"icon_Attribute_MagicDamage", LOC_RES}},
    {"CriticalHit", {"icon_Attribute_Critical", LOC_CRIT_LEVEL}},
    {"ArmorPenetration", {"icon_Attribute_ArmorBroken", LOC_BREAK_ARMOR}},
    {"MagicPenetration", {"icon_Attribute_MagicBroken", LOC_BREAK_RES}}};

// Builds the sprite name from the hero's rank, so rank S with "_Small" gives "TXT_Rank_S_Small".
// Ranks other than the three checked here throw instead of naming a sprite.
std::string RankSprite(int hero, const char* suffix) {
  const std::string& rank = HeroesCsvData::Rank(hero);
  if (rank != "A" && rank != "S" && rank != "SS") throw std::runtime_error("there is no hero rank " + rank);
  return "TXT_Rank_" + rank + suffix;
}

// Star 3 with "_s" gives "ui_HeadIcon_Star3_s". A count of 0 throws too, so callers that allow "no
// stars" must test for it first.
std::string StarSprite(int star, const char* suffix) {
  if (star < 1 || star > 8) throw std::out_of_range(fmt::format("{} stars", star));
  return fmt::format("ui_HeadIcon_Star{}{}", star, suffix);
}

// The table holds the suffix without the plus sign: "2" turns "Blue" into "Blue+2", and an empty
// suffix leaves the name as it is.
std::string WithSuffix(std::string name, int evolve) {
  const std::string& suffix = EquipmentEvolveCsvData::NameSuffix(evolve);
  return suffix.empty() ? name : name + "+" + suffix;
}

// Checks the id before reading its row. The fallback id is not checked, so it has to be a row of
// the table.
std::string PlayerPicture(int id, int otherwise) {
  return PlayerInfoCsvData::Resource(PlayerInfoCsvData::RecordIdValue.contains(id) ? id : otherwise);
}

}  // namespace

namespace UIHelper {

// Text without a leading '#' is refused before parsing, and a failed parse gives the same
// transparent black.
Colour ColorFromHex(std::string_view text) {
  return text.starts_with('#') ? Colour::Parse(text).value_or(Colour{0, 0, 0, 0}) : Colour{0, 0, 0, 0};
}

// "Purple3" becomes "Purple" and then PURPLE_COLOR. White has no entry of its own, since the
// fallback covers it together with unknown rarities.
Colour GetRarityColor(std::string_view rarity) {
  const std::pair<std::string_view, Colour> colours[] = {
      {"Green", GREEN_COLOR}, {"Blue", BLUE_COLOR}, {"Purple", PURPLE_COLOR}, {"Orange", ORANGE_COLOR}};
  return Find(colours, ColourOf(rarity), WHITE_COLOR);
}
Colour GetRarityColor(const state::EquipmentData& equipment) {
  return GetRarityColor(EquipmentEvolveCsvData::Rarity(equipment.Evolve));
}
// The check comes before the cast to size_t, because the plain index below has no bounds check of
// its own.
Colour GetBreakColor(int breakLevel) {
  if (breakLevel < 0 || breakLevel >= int(BreakLooks.size()))
    throw std::runtime_error(fmt::format("Can not handle break level {}", breakLevel));
  return GetRarityColor(BreakLooks[size_t(breakLevel)].colour);
}
Colour GetSparColor(int rarity) {
  const std::pair<int, Colour> colours[] = {{1, GREEN_COLOR}, {2, BLUE_COLOR}, {3, PURPLE_COLOR}, {4, ORANGE_COLOR}};
  return Find(colours, rarity, WHITE_COLOR);
}
Colour GetMasterPowerColor() { return {0.368f, 0.615f, 0.235f, 1}; }

std::string GetHeroIcon(int hero) { return HeroesCsvData::UISpriteIconName(hero); }
std::string GetHeroBustIcon(int hero) { return GetHeroIcon(hero) + "_L"; }
std::string GetHeroRankIcon(int hero) { return RankSprite(hero, ""); }
std::string GetHeroRankSmallIcon(int hero) { return RankSprite(hero, "_Small"); }
std::string GetHeroRankSmallIconLeft(int hero) { return RankSprite(hero, "_Small2"); }
std::string GetHeroStars(int star) { return StarSprite(star, ""); }
std::string GetHeroSmallStars(int star) { return StarSprite(star, "_s"); }
// Level 5 gives "icon_HeroIconPad_Blue+2". A negative level becomes a huge size_t, so at() throws
// for it as well as for 10 and above.
std::string GetHeroBreakColorSprite(int breakLevel) {
  const BreakLook& look = BreakLooks.at(size_t(breakLevel));
  return fmt::format("icon_HeroIconPad_{}{}", look.colour, look.steps);
}
// The cast makes negative levels huge, so one comparison covers both ends of the range.
std::string GetDisplayBreak(int breakLevel) {
  return size_t(breakLevel) < BreakLooks.size() ? BreakLooks[size_t(breakLevel)].steps : "";
}

std::string GetHeroTypeSmallIcon(HeroType type) {
  constexpr std::pair<HeroType, const char*> Icons[] = {
      {HeroType::Command, "ui_Defense_s"}, {HeroType::Strength, "ui_Attack_s"}, {HeroType::Intelligence, "ui_Magic_s"}};
  return Find(Icons, type, "ui_missing");
}
// Only two types are listed, and every other text in the sheet counts as Command. The result
// therefore has an icon in the overload above, and "ui_missing" is not reached from here.
std::string GetHeroTypeSmallIcon(int hero) {
  constexpr std::pair<std::string_view, HeroType> Types[] = {{"Strength", HeroType::Strength},
                                                             {"Intelligence", HeroType::Intelligence}};
  return GetHeroTypeSmallIcon(Find(Types, HeroesCsvData::HeroType(hero), HeroType::Command));
}

std::string GetCharacterTypeSmallSpriteIcon(int hero) {
  constexpr std::pair<int, const char*> Icons[] = {
      {CHARA_SWORDMAN, "ui_UnitPose_Warrior"},       {CHARA_ARCHER, "ui_UnitPose_Archer"},
      {CHARA_MACE_KNIGHT, "ui_UnitPose_MaceKnight"}, {CHARA_HEAVY_WARRIOR, "ui_UnitPose_HeavyWarrior"},
      {CHARA_HOLY_KNIGHT, "ui_UnitPose_HolyKnight"}, {CHARA_CROSSBOWMAN, "ui_UnitPose_Crossbowman"}};
  return Find(Icons, HeroesCsvData::CharacterType(hero), "");
}
std::string GetCharacterTypeSpriteIcon(int hero) { return GetCharacterTypeSmallSpriteIcon(hero) + "_L"; }

EArmyType ArmyTypeId2ArmyType(int id) {
  constexpr std::pair<int, EArmyType> Types[] = {{1, EArmyType::Melee}, {2, EArmyType::Rider}, {3, EArmyType::Ranged}};
  return Find(Types, id, EArmyType::None);
}
// Returns only the beginning of a sprite name. The caller appends the side, as
// GetCharacterTypeIcon does with "blue".
std::string GetArmyTypeSpriteIcon(EArmyType type) {
  constexpr std::pair<EArmyType, const char*> Icons[] = {{EArmyType::Melee, "icon_type_cold_"},
                                                         {EArmyType::Rider, "icon_type_horse_"},
                                                         {EArmyType::Ranged, "icon_type_heat_"}};
  return Find(Icons, type, "");
}
// Emptiness is tested before the side is appended, or an unknown type would yield the bare name
// "blue". Rider gives "icon_type_horse_blue".
std::string GetCharacterTypeIcon(EArmyType type) {
  const std::string icon = GetArmyTypeSpriteIcon(type);
  return icon.empty() ? "ui_missing" : icon + "blue";
}
// Goes from the character's number in the sheet to the enum and then to the sprite. Numbers
// outside 1 to 3 become None and end as "ui_missing".
std::string GetCharacterTypeIcon(int character) {
  return GetCharacterTypeIcon(ArmyTypeId2ArmyType(CharactersCsvData::ArmyType(character)));
}

// Evolve levels use the frames of break levels, steps included, and throw outside the same range.
std::string GetItemColorSprite(int evolve) { return GetHeroBreakColorSprite(evolve); }
// Unlike the overload for levels, this one drops the step: "Blue2" gives "icon_HeroIconPad_Blue".
std::string GetItemColorSprite(std::string_view rarity) {
  const std::string_view colour = ColourOf(rarity);
  return fmt::format("icon_HeroIconPad_{}", colour.empty() ? "White" : colour);
}
// Compares the whole text without going through ColourOf, so "Blue1" gets the white outline.
std::string GetSparColorSprite(std::string_view rarity) {
  const bool known = rarity == "Green" || rarity == "Blue" || rarity == "Purple" || rarity == "Orange";
  return fmt::format("icon_SparSlot_Outline_{}", known ? rarity : "White");
}
// The numbers have to stay in line with those of GetSparColor, so that word and colour agree.
std::string GetSparQualityStr(int rarity) {
  constexpr std::pair<int, int> Texts[] = {
      {1, LOC_TXT_GREEN}, {2, LOC_TXT_BLUE}, {3, LOC_TXT_PURPLE}, {4, LOC_TXT_ORANGE}};
  return Loc::Str(Find(Texts, rarity, LOC_TXT_UNKNOW));
}
std::string GetEquipmentEvolveColorNameWithSuffixNum(int evolve) {
  return WithSuffix(Loc::Str(EquipmentEvolveCsvData::ColorKey(evolve)), evolve);
}
// The evolve level counts twice: it selects the name among those of the equipment and supplies the
// suffix.
std::string GetEquipmentNameWithSuffixNum(const state::EquipmentData& equipment) {
  return WithSuffix(Loc::Str(EquipmentCsvData::NameKeyFromArray(equipment.Id, equipment.Evolve)), equipment.Evolve);
}

std::string GetCurrencySprite(int item) {
  constexpr std::pair<int, const char*> Icons[] = {{ITEM_GOLD, "icon_Gold"},
                                                   {ITEM_ENERGY, "icon_Energy"},
                                                   {ITEM_CRUSADE_COIN, "Icon_Currency_Gold_Crusade_M2"},
                                                   {ITEM_CRYSTAL, "icon_Crystal"},
                                                   {ITEM_RUNE, "icon_Rune"},
                                                   {ITEM_ARENA_COIN, "Icon_Currency_Gold_Arena_M2"},
                                                   {ITEM_QUEST_TICKET, "ui_QuestEmblem"},
                                                   {ITEM_MEDAL, "Icon_Currency_GoldTrophy_M2"},
                                                   {ITEM_CLUB_ARENA_COIN, "Icon_Currency_G_Battle_M2"}};
  return Find(Icons, item, "");
}

std::string GetPlayerHead(int head) { return PlayerPicture(head, PALYERINFO_1004); }
std::string GetPlayerFrame(int frame) { return PlayerPicture(frame, PALYERINFO_2001); }
// Heads and frames are rows of the same table, so one lookup serves both.
std::string GetPlayerHeadOrFrame(int id) {
  return PlayerInfoCsvData::RecordIdValue.contains(id) ? PlayerInfoCsvData::Resource(id) : "";
}
std::string GetGuildIcon(int emblem) {
  return GuildHeadportraitCsvData::RecordIdValue.contains(emblem) ? GuildHeadportraitCsvData::UISpriteIcon(emblem)
                                                                  : "icon_Clan01";
}
// Ranks other than 2 and 3 get the champion's icon, not just rank 1.
std::string GetRankIcon(int rank) { return rank == 2 ? "icon_RunnerUp" : rank == 3 ? "icon_Third" : "icon_champion"; }
std::string GetRomanIndexIcon(int index) { return fmt::format("Roman_Num_{}", index); }
std::string GetMapTitle(int chapter, bool elite) {
  return fmt::format("ui_Chapter{}{}", chapter, elite ? "_Elite" : "");
}

std::string GetAttributeIcon(std::string_view attribute) { return std::string(Find(Attributes, attribute).first); }
std::string GetAttributeName(std::string_view attribute) { return Loc::Str(Find(Attributes, attribute).second); }
// Adds the number to the key of zero, so the thirteen keys from LOC_TXT_NUM_0 on must stay
// consecutive and in order. The check keeps the sum from reaching an unrelated key.
std::string GetNumberWord(int number) {
  if (number < 0 || number > 12) throw std::out_of_range(fmt::format("no word for {}", number));
  return Loc::Str(LOC_TXT_NUM_0 + number);
}

}  // namespace UIHelper
}  // namespace ui
