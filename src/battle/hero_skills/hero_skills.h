// The named skills of heroes. Each family has a file: those that hurt in strikes/, the others in support/. The classes
// are private to their files, and are reached by the id of their record (skills/skill_factory.h).
//
// A skill reads its settings and its level's parameters when it is made, so that wrong data fails the cast and never a
// later step. Families search for their targets in ways that look alike and are not: by body or by middle, with towers
// or without, on the skill's target side or on the caster's enemy side. Replays count on each difference.
#pragma once
#include "battle/skills/skill_factory.h"

namespace battle {

void AddHeroSkills(SkillTable& table);  // all of the following

void AddAimedStrikes(SkillTable& table);
void AddAreaStrikes(SkillTable& table);
void AddFallingStrikes(SkillTable& table);
void AddOceanRush(SkillTable& table);
void AddRepeatedStrikes(SkillTable& table);
void AddSectorStrikes(SkillTable& table);
void AddTutorialStrikes(SkillTable& table);
void AddWindAxe(SkillTable& table);

void AddBuffs(SkillTable& table);
void AddDebuffs(SkillTable& table);
void AddGroupBuffs(SkillTable& table);
void AddHeals(SkillTable& table);
void AddShields(SkillTable& table);
void AddSummons(SkillTable& table);

}  // namespace battle
