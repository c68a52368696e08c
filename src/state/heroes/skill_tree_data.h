#pragma once
#include <memory>
#include <vector>

#include "state/wire.h"

namespace state {

// The permanent upgrades that all troop kinds of one army type share. GameData owns the player's three; troops refer to
// them.
class SkillTreeData {
 public:
  static constexpr int MaxStage = 4, StepsPerStage = 4, Lines = 4, ArmyTypes = 3;

  int ArmyType = 0;  // 1 infantry, 2 riders, 3 shooters
  int Stage = 0;     // from 1
  // Steps within the stage on each line: hit points, damage, armour, magic defence.
  std::vector<int> AttributeLevels;

  // These throw std::out_of_range for an army type, stage, line or step that no tree has, and then change nothing.
  void SetStage(std::int64_t stage, const std::vector<std::int64_t>& attributeLevels);
  void SetAttributeLevel(int line, std::int64_t level);
  static std::shared_ptr<SkillTreeData> CreateSkillTreeData(const wire::SkillTree& tree);

  static std::shared_ptr<SkillTreeData> CreateSkillTreeData(int armyType, int stage, int level);  // of all lines
  // Battle maps give a tree as the steps taken on every line since the first stage, 0 to 16.
  static std::shared_ptr<SkillTreeData> CreateSkillTreeDataFromJson(int armyType, int steps);

  bool CheckHint() const;  // the player can raise a line or the stage now; his gold does not count

  // Steps taken on a line since the first stage.
  int GetAttrbuteLevelNumByPoint(int line) const;

  // The bonus for a troop kind with this row of CharacterSkillTree.
  int GetAddHPAttrbuteValue(int characterSkillTree) const;
  int GetAddDamageAttrbuteValue(int characterSkillTree) const;
  int GetAddArmorAttrbuteValue(int characterSkillTree) const;
  int GetAddMagicAttrbuteValue(int characterSkillTree) const;

 private:
  int Bonus(const std::vector<int>& perStage, const std::vector<int>& perStep, int line) const;
};

}  // namespace state
