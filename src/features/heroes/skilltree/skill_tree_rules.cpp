/*
 * Works out prices, gains and stage requirements of a skill tree from the tables, without changing
 * the tree. Costs come from the row of the army type and gains from the row of a troop kind. The
 * screen asks these functions both for what it displays and for its checks before a request.
 */
#include "features/heroes/skilltree/skill_tree_rules.h"

#include <algorithm>

#include "data/tables/ArmyTypeSkillTree.h"
#include "data/tables/CharacterSkillTree.h"
#include "data/tables/Characters.h"
#include "data/tables/Item.h"
#include "state/game_data.h"

namespace features::skill_tree {

using namespace data::ERId;

std::array<int, 2> TroopsOf(int armyType) {
  static constexpr std::array<std::array<int, 2>, Tree::ArmyTypes> Troops = {{{CHARA_SWORDMAN, CHARA_HEAVY_WARRIOR},
                                                                              {CHARA_MACE_KNIGHT, CHARA_HOLY_KNIGHT},
                                                                              {CHARA_ARCHER, CHARA_CROSSBOWMAN}}};
  // Army types count from 1. For type 0 the index wraps to a huge value, and at() throws for it as
  // for 4.
  return Troops.at(armyType - 1);
}

StepPrice PriceOfStep(const Tree& tree, int line) {
  const data::ArmyTypeSkillTreeRecord& row = data::ArmyTypeSkillTreeCsvData::At(tree.ArmyType);
  // The number of steps taken is also the index of the next one: after 4 steps the price is entry
  // 4, while GainOfLastStep reads entry 3.
  const int step = tree.GetAttrbuteLevelNumByPoint(line);
  return {row.UpgradeNormalRuneNum.at(step), row.UpgradeGold.at(step)};
}

int GainOfLastStep(const Tree& tree, int line, int troop) {
  const auto& row = data::CharacterSkillTreeCsvData::At(data::CharactersCsvData::CharacterSkillTree(troop));
  // The order must match the line numbers of the tree.
  const std::array lines = {&row.HPPerlLevel, &row.DamagePerLevel, &row.ArmorPerLevel, &row.MagicDefPerLevel};
  const int steps = tree.GetAttrbuteLevelNumByPoint(line);
  return steps > 0 ? lines.at(line)->at(steps - 1) : 0;
}

Evolution Evolution::Of(const Tree& tree, int playerLevel) {
  const data::ArmyTypeSkillTreeRecord& row = data::ArmyTypeSkillTreeCsvData::At(tree.ArmyType);
  // Stages count from 1, so stage 2 reads entry 1. The final stage is looked up too and needs
  // entries of its own.
  Evolution next{.runes = row.EvolveRuneNum.at(tree.Stage - 1),
                 .normalRunes = row.EvolveNormalRuneNum.at(tree.Stage - 1),
                 .playerLevel = row.EvolveKnightLvRequirement.at(tree.Stage - 1),
                 .isFinal = tree.Stage == row.Stage.back()};
  next.isReady =
      std::ranges::count(tree.AttributeLevels, Tree::StepsPerStage) == Tree::Lines && playerLevel >= next.playerLevel;
  return next;
}

bool Evolution::IsAffordable() const {
  // Looks at the runes alone; level and full lines are the matter of isReady.
  return state::GameData::ItemCount(ITEM_RUNE) >= runes && state::GameData::ItemCount(ITEM_NORMAL_RUNE) >= normalRunes;
}

std::map<std::string, int> Gains(const Tree& before, const Tree& after, int troop) {
  const int row = data::CharactersCsvData::CharacterSkillTree(troop);
  // The bonus is a pointer to a member function, called on both trees with the same row.
  const auto gain = [&](auto bonus) { return (after.*bonus)(row) - (before.*bonus)(row); };
  return {{"hp", gain(&Tree::GetAddHPAttrbuteValue)},
          {"damage", gain(&Tree::GetAddDamageAttrbuteValue)},
          {"armor", gain(&Tree::GetAddArmorAttrbuteValue)},
          {"magicdef", gain(&Tree::GetAddMagicAttrbuteValue)}};
}

}  // namespace features::skill_tree
