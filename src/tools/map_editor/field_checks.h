// What the map editor's forms share: the checks of what a designer has typed, and the values that go with a level.
// A check returns the number that it has read, or throws a std::runtime_error with the complaint.
#pragma once
#include <string>
#include <string_view>

#include "battle/setup/files/map_file.h"

namespace tools {

using TroopRecord = battle::BattleMapJsonTroopData;

namespace checks {

inline constexpr int MaxStar = 8, MaxCount = 50;
int MaxLevel();  // the highest of the game's tables

void Require(bool holds, const std::string& complaint);
int Integer(std::string_view text, const std::string& complaint);
int Percent(std::string_view factor, const std::string& complaint);  // "1.5" gives 150; a half is rounded to even

int Level(std::string_view text, std::string_view whose);  // `whose` is "Hero", "Tower" or "Character"
int HeroStar(std::string_view text, std::string_view remark = "");
int HeroBreak(std::string_view text, int level, std::string_view tooHigh);  // `tooHigh` precedes the maximum
void CharacterExists(int kind);
void HeroCanLead(int kind);
// Sets the level and the evolve level of the hero's four pieces. The troop must have the hero's level before.
void Equipment(TroopRecord& troop, std::string_view levelText, std::string_view evolveText);
void CheckEquipmentLevelValidation(int equipmentLevel, int equipmentEvolve, int heroLevel);

}  // namespace checks

// The index of the first break that needs a higher level; 0 when there is none.
int GetMaxBreakCount(int level);
int CountFor(int housingSpace, int kind);  // how many soldiers fit; 0 for a kind that needs no room
void Equip(TroopRecord& troop, int level, int evolve);
// Fills three fields with the best that a hero of this level can have.
void PrefillForLevel(int level, std::string& equipmentLevel, std::string& equipmentEvolve, std::string& breakCount);
// True if the text is an integer other than `last`; stores it in `last`.
bool TakeChange(std::string_view text, int& last);

}  // namespace tools
