// What both battles of the prologue do with the four heroes of old whom the player leads there.
#pragma once
#include "engine/scene/routine.h"

namespace battle {
class IBuffSource;
}

namespace tutorial::prologue {

inline constexpr int HeroA = 400, HeroB = 402, HeroC = 401, HeroD = 403;  // rows of Heroes

// A battle is set up while the loading overlay still covers it. This keeps the screen black until that has gone.
engine::Routine<> AwaitCurtain();
void PlaceHeroes();  // call it before the fight, which forms their groups anew at these places
void StrengthenHeroes(const battle::IBuffSource* source);  // call it in the countdown
void HideBattleControls();                                 // pause and automatic battle

}  // namespace tutorial::prologue
