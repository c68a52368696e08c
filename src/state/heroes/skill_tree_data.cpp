/*
 * Keeps the progress of an army type's skill tree and turns it into troop bonuses. Progress is a
 * stage from 1 to 4 plus 0 to 4 steps on each of four lines; GetAttrbuteLevelNumByPoint() flattens
 * both into one count, which indexes costs and sums bonuses. The order of the lines is fixed by
 * the getters at the end: hit points, damage, armour, magic defence.
 */
#include "state/heroes/skill_tree_data.h"

#include <algorithm>

#include "data/tables/ArmyTypeSkillTree.h"
#include "data/tables/CharacterSkillTree.h"
#include "data/tables/Item.h"
#include "proto/shared.sproto.h"
#include "state/each.h"
#include "state/game_data.h"
#include "state/heroes/attribute.h"

namespace state {

void SkillTreeData::SetStage(std::int64_t stage, const std::vector<std::int64_t>& attributeLevels) {
  const int checkedStage = CheckRange("stage", stage, 1, MaxStage);
  // Equal bounds make the range check a test for exactly four lines.
  CheckRange("tree whose number of lines is", std::ssize(attributeLevels), Lines, Lines);
  for (std::int64_t level : attributeLevels) CheckRange("step", level, 0, StepsPerStage);
  // Assignment starts after the last check, so a bad value leaves the tree as it was.
  Stage = checkedStage;
  AttributeLevels.assign(attributeLevels.begin(), attributeLevels.end());
}

void SkillTreeData::SetAttributeLevel(int line, std::int64_t level) {
  AttributeLevels.at(line) = CheckRange("step", level, 0, StepsPerStage);
}

std::shared_ptr<SkillTreeData> SkillTreeData::CreateSkillTreeData(const wire::SkillTree& tree) {
  auto data = std::make_shared<SkillTreeData>();
  data->ArmyType = CheckRange("army type", tree.armyType, 1, ArmyTypes);
  data->SetStage(tree.stage, tree.attributeLevels);
  return data;
}

// Checks nothing, so callers must pass numbers within the limits.
std::shared_ptr<SkillTreeData> SkillTreeData::CreateSkillTreeData(int armyType, int stage, int level) {
  auto data = std::make_shared<SkillTreeData>();
  data->ArmyType = armyType;
  data->Stage = stage;
  data->AttributeLevels.assign(Lines, level);
  return data;
}

// A tree with so many steps in all. A full stage does not begin the next one.
std::shared_ptr<SkillTreeData> SkillTreeData::CreateSkillTreeDataFromJson(int armyType, int steps) {
  // Subtracting 1 keeps a full stage in place: 4 steps give stage 1 with 4, 5 give stage 2 with 1,
  // and 16 give stage 4 with 4. Zero steps are stage 1 as well.
  int stage = steps == 0 ? 1 : (steps - 1) / StepsPerStage + 1;
  return CreateSkillTreeData(armyType, stage, steps - (stage - 1) * StepsPerStage);
}

bool SkillTreeData::CheckHint() const {
  const data::ArmyTypeSkillTreeRecord& row = data::ArmyTypeSkillTreeCsvData::At(ArmyType);
  int runes = GameData::ItemCount(data::ERId::ITEM_RUNE);
  int normalRunes = GameData::ItemCount(data::ERId::ITEM_NORMAL_RUNE);
  // With all lines full, the next move is a new stage, priced at index Stage - 1. The last stage
  // has none, and testing that first keeps at() in range.
  if (std::ranges::count(AttributeLevels, StepsPerStage) == Lines) {
    return Stage < MaxStage && GameData::Player.Level >= row.EvolveKnightLvRequirement.at(Stage - 1) &&
           runes >= row.EvolveRuneNum.at(Stage - 1) && normalRunes >= row.EvolveNormalRuneNum.at(Stage - 1);
  }
  for (int line = 0; line < std::ssize(AttributeLevels); ++line) {
    if (AttributeLevels[line] >= StepsPerStage) continue;
    // The count of steps taken is also the index of the next step's price: stage 2 with 1 step
    // reads entry 5.
    if (normalRunes >= row.UpgradeNormalRuneNum.at(GetAttrbuteLevelNumByPoint(line))) return true;
  }
  return false;
}

int SkillTreeData::GetAttrbuteLevelNumByPoint(int line) const {
  // Earlier stages count as full: stage 3 with 2 steps is 2 + 2 * 4 = 10.
  return AttributeLevels.at(line) + (Stage - 1) * StepsPerStage;
}

int SkillTreeData::Bonus(const std::vector<int>& perStage, const std::vector<int>& perStep, int line) const {
  // Stage 1 with 4 steps and stage 2 with 0 have the same step sum, but the latter adds the second
  // stage's bonus. With stage bonuses 10 and 20 and 1 per step, they give 14 and 34.
  return SumOfFirst(perStage, Stage) + SumOfFirst(perStep, GetAttrbuteLevelNumByPoint(line));
}

int SkillTreeData::GetAddHPAttrbuteValue(int characterSkillTree) const {
  const auto& row = data::CharacterSkillTreeCsvData::At(characterSkillTree);
  return Bonus(row.HP, row.HPPerlLevel, 0);
}
int SkillTreeData::GetAddDamageAttrbuteValue(int characterSkillTree) const {
  const auto& row = data::CharacterSkillTreeCsvData::At(characterSkillTree);
  return Bonus(row.Damage, row.DamagePerLevel, 1);
}
int SkillTreeData::GetAddArmorAttrbuteValue(int characterSkillTree) const {
  const auto& row = data::CharacterSkillTreeCsvData::At(characterSkillTree);
  return Bonus(row.Armor, row.ArmorPerLevel, 2);
}
int SkillTreeData::GetAddMagicAttrbuteValue(int characterSkillTree) const {
  const auto& row = data::CharacterSkillTreeCsvData::At(characterSkillTree);
  return Bonus(row.MagicDef, row.MagicDefPerLevel, 3);
}

}  // namespace state
