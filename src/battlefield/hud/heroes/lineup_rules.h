// Who may join the line-up in the battle that battle::startByHomeData names.
#pragma once
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "battle/setup/battle_troop.h"

namespace battlefield {

// The troops that have a hero, the strongest first.
std::vector<battle::BattleTroopData> InMenuOrder(std::vector<battle::BattleTroopData> troops);

// Why the troop cannot join those who are fighting; none when it can. The text is empty where its row shows the reason.
std::optional<std::string> JoinRefusal(const battle::BattleTroopData& troop,
                                       std::span<const battle::BattleTroopData> fighting, int maxHeroNum);

bool CarriesLosses();  // from battle to battle: in a crusade and in the guild tower
bool IsBelowCrusadeLevel(const battle::BattleTroopParam& troop);
float HeroHpShare(const battle::BattleTroopParam& troop);  // what he begins with, from 0 to 1
int AliveUnits(const battle::BattleTroopParam& troop);

}  // namespace battlefield
