/*
 * Fills one skill table by calling each family's registration function in turn, first the families
 * that hurt, then the supporting ones.
 */
#include "battle/hero_skills/hero_skills.h"

namespace battle {

void AddHeroSkills(SkillTable& table) {
  AddAimedStrikes(table);
  AddAreaStrikes(table);
  AddFallingStrikes(table);
  AddOceanRush(table);
  AddRepeatedStrikes(table);
  AddSectorStrikes(table);
  AddTutorialStrikes(table);
  AddWindAxe(table);

  AddBuffs(table);
  AddDebuffs(table);
  AddGroupBuffs(table);
  AddHeals(table);
  AddShields(table);
  AddSummons(table);
}

}  // namespace battle
