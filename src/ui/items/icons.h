// Which sprite, frame and colour shows what. The sprites themselves come from generators/icons.
#pragma once
#include <string>
#include <string_view>

#include "engine/base/maths.h"
#include "state/heroes/army_type.h"
#include "state/heroes/hero_data.h"

namespace ui::UIHelper {

using engine::Colour;
using state::EArmyType;

// Colours.
inline const Colour BROWN_COLOR = *Colour::Parse("#685654"), WHITE_COLOR = *Colour::Parse("#ffffff"),
                    RED_COLOR = *Colour::Parse("#ef4a2f"), GREEN_COLOR = *Colour::Parse("#35e952"),
                    BLUE_COLOR = *Colour::Parse("#3ea3f9"), PURPLE_COLOR = *Colour::Parse("#bc51f3"),
                    ORANGE_COLOR = *Colour::Parse("#ff7200"), YELLOW_COLOE = *Colour::Parse("#efc42d"),
                    MAP_MAIN_MISSION_WHITE_COLOR = *Colour::Parse("#fefcef"),
                    MAP_MAIN_MISSION_GREEN_COLOR = *Colour::Parse("#71f647");

Colour ColorFromHex(std::string_view text);      // "#RRGGBB" or "#RRGGBBAA"; transparent black for anything else
Colour GetRarityColor(std::string_view rarity);  // "Blue", also "Blue1" and "Blue2"; white for unknown ones
Colour GetRarityColor(const state::EquipmentData& equipment);
Colour GetBreakColor(int breakLevel);  // throws outside 0 to 9
Colour GetSparColor(int rarity);       // 1 green, 2 blue, 3 purple, 4 orange; white for others
Colour GetMasterPowerColor();

// Heroes.
std::string GetHeroIcon(int hero);
std::string GetHeroBustIcon(int hero);  // the large portrait
std::string GetHeroRankIcon(int hero);
std::string GetHeroRankSmallIcon(int hero);
std::string GetHeroRankSmallIconLeft(int hero);
std::string GetHeroStars(int star);  // 1 to 8; throws for others, as the next ones do
std::string GetHeroSmallStars(int star);
std::string GetHeroBreakColorSprite(int breakLevel);  // the frame of a break level, 0 to 9
std::string GetDisplayBreak(int breakLevel);  // "+2": steps within a colour; empty for the first and for unknown ones
std::string GetHeroTypeSmallIcon(state::HeroData::HeroType type);
std::string GetHeroTypeSmallIcon(int hero);
std::string GetCharacterTypeSmallSpriteIcon(int hero);  // the troop kind that he leads
std::string GetCharacterTypeSpriteIcon(int hero);

// Troop types.
EArmyType ArmyTypeId2ArmyType(int id);  // the number in the sheet
std::string GetCharacterTypeIcon(EArmyType type);
std::string GetCharacterTypeIcon(int character);
std::string GetArmyTypeSpriteIcon(EArmyType type);  // needs the suffix of a side

// Items, equipment, spars.
std::string GetItemColorSprite(int evolve);  // the frame of an evolve level, 0 to 9
std::string GetItemColorSprite(std::string_view rarity);
std::string GetSparColorSprite(std::string_view rarity);
std::string GetSparQualityStr(int rarity);
std::string GetEquipmentEvolveColorNameWithSuffixNum(int evolve);  // "Blue+2"
std::string GetEquipmentNameWithSuffixNum(const state::EquipmentData& equipment);
std::string GetCurrencySprite(int item);  // empty for what is no currency

// Players, guilds, ranks, maps, attributes.
std::string GetPlayerHead(int head);  // a plain one for unknown ids, as the next one
std::string GetPlayerFrame(int frame);
std::string GetPlayerHeadOrFrame(int id);  // empty for unknown ids
std::string GetGuildIcon(int emblem);
std::string GetRankIcon(int rank);
std::string GetRomanIndexIcon(int index);
std::string GetMapTitle(int chapter, bool elite);
std::string GetAttributeIcon(std::string_view attribute);  // "HP", "Damage", ...; empty for others, as the next one
std::string GetAttributeName(std::string_view attribute);
std::string GetNumberWord(int number);  // 0 to 12 in words

}  // namespace ui::UIHelper
