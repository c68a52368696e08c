// What both battles of the prologue do with the four heroes of old whom the player leads there.
#pragma once
#include "data/tables/Heroes.h"

namespace battle {
class IBuffSource;
}

namespace tutorial::prologue {

inline constexpr int HeroA = data::ERId::HERO_SEVEN_SERPENT, HeroB = data::ERId::HERO_SEVEN_GOAT,
                     HeroC = data::ERId::HERO_SEVEN_FOX, HeroD = data::ERId::HERO_SEVEN_DRAGON;

void PlaceHeroes();  // call it before the fight, which forms their groups anew at these places
void StrengthenHeroes(const battle::IBuffSource* source);  // call it in the countdown
void HideBattleControls();                                 // pause and automatic battle

}  // namespace tutorial::prologue
