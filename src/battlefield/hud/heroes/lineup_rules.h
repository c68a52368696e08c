// Who may join the line-up in the battle that battle::startByHomeData names.
#pragma once
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "battle/setup/battle_troop.h"

namespace battlefield {

// Returns the troops that have a hero, the strongest first.
std::vector<battle::BattleTroopData> InMenuOrder(std::vector<battle::BattleTroopData> troops);

// Returns why the troop cannot join the line-up, or none when it can. The text is empty where the troop's row shows the
// reason.
std::optional<std::string> JoinRefusal(const battle::BattleTroopData& troop,
                                       std::span<const battle::BattleTroopData> fighting, int maxHeroNum);

bool CarriesLosses();  // true where troops keep their losses from battle to battle: in the crusade and the guild tower
bool IsBelowCrusadeLevel(const battle::BattleTroopParam& troop);
float HeroHpShare(const battle::BattleTroopParam& troop);  // the share of hit points with which he starts, 0 to 1
int AliveUnits(const battle::BattleTroopParam& troop);

}  // namespace battlefield
