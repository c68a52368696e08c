/*
 * Prepares the four heroes and the screen for a prologue battle: one table gives the ids and
 * places, and both loops over it skip a hero who is missing or dead.
 */
#include "tutorial/battle/prologue/seven_lamps.h"

#include "battle/groups/battle_group.h"
#include "battle/units/hero.h"
#include "battlefield/hud/battle_gui_manager.h"
#include "battlefield/hud/fight/battle_start_hud.h"
#include "tutorial/battle/guided_battle.h"

namespace tutorial::prologue {

constexpr struct {
  int rid, x, y;
} HeroPlaces[] = {{HeroA, 73, 37}, {HeroB, 90, 65}, {HeroC, 90, 37}, {HeroD, 73, 65}};

void PlaceHeroes() {
  for (const auto& place : HeroPlaces)
    if (battle::Hero* hero = LivingPlayerHero(place.rid)) hero->Group->SetMapPos({place.x, place.y});
}

// Takes only the ids from the table. The bonus of 5000 runs out after 100 seconds, so a longer
// fight would go on without it.
void StrengthenHeroes(const battle::IBuffSource* source) {
  constexpr int Damage = 5000, Seconds = 100;
  for (const auto& place : HeroPlaces)
    if (battle::Hero* hero = LivingPlayerHero(place.rid))
      hero->AddAttributeModifier(battle::EAttributeType::Damage, Damage, Seconds, source,
                                 battle::EAttriubteModifierType::Constant);
}

void HideBattleControls() {
  battlefield::BattleStartHud& hud = *battlefield::BattleGUIManager::Instance().battleHud;
  hud.ButtonPause->Show(false);
  hud.ButtonAutoBattle->Show(false);
  hud.ButtonAutoBattleDisable->Show(false);
  hud.AutoBattleHint->SetActive(false);
}

}  // namespace tutorial::prologue
