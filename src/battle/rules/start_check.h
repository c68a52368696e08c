// Whether the battle rules let the player start with the line-up that he has set out, and what he is told otherwise.
#pragma once
#include <span>
#include <string>
#include <vector>

#include "battle/setup/battle_troop.h"

namespace battle {

// The most groups that a rule allows is not checked here: the preparation lets nobody place more.
bool CanStartBattleByJammingRule(std::span<const BattleTroopData> fightingHeroes);
// A message for each rule on the line-up, whether it is the one that was broken or not.
std::vector<std::string> StartRefusalMessages();

EGender GenderOf(int heroRId);
// Whom a limit allows, in the player's words. Empty when it allows everybody or nobody.
std::string AllowedText(EArmyType allowed);
std::string AllowedText(EGender allowed);
std::string AllowedText(EUnitFlag allowed);

}  // namespace battle
