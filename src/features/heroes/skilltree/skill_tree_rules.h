// What the steps of an army skill tree cost and bring. Army types are 1 infantry, 2 riders, 3 shooters; a tree's lines
// are 0 hit points, 1 damage, 2 armour, 3 magic defence.
#pragma once
#include <array>
#include <map>
#include <string>

#include "state/heroes/skill_tree_data.h"

namespace features::skill_tree {

using Tree = state::SkillTreeData;

// The two troop kinds that a tree strengthens, as rows of Characters. Throws for other army types.
std::array<int, 2> TroopsOf(int armyType);

// The price of the next step on a line that is not full. Each step has its own price.
struct StepPrice {
  int normalRunes = 0, gold = 0;
};
StepPrice PriceOfStep(const Tree& tree, int line);
int GainOfLastStep(const Tree& tree, int line, int troop);

// What the next stage of a tree needs.
struct Evolution {
  int runes = 0, normalRunes = 0, playerLevel = 0;
  bool isFinal = false;
  bool isReady = false;  // all lines are full, and the player has the level

  static Evolution Of(const Tree& tree, int playerLevel);
  bool IsAffordable() const;
};

// By how much `after` strengthens a troop kind more than `before`. The keys are "hp", "damage", "armor" and "magicdef".
std::map<std::string, int> Gains(const Tree& before, const Tree& after, int troop);

}  // namespace features::skill_tree
