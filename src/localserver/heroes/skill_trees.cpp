// The skill trees: four stages of four steps for each attribute of an army type.
#include "data/tables/ArmyTypeSkillTree.h"
#include "localserver/heroes/heroes.h"
#include "state/heroes/skill_tree_data.h"

namespace localserver {

namespace {

constexpr int64_t StepsOfStage = state::SkillTreeData::StepsPerStage;

SkillTree& TreeOf(Caller& me, int64_t armyType) {
  return *Nth(me.player.skillTree, armyType, "There is no such army.");
}

void UpgradeSkillTree(Caller& me, In<SkillTreeUpgrade> request, Out<SkillTreeUpgrade> response) {
  SkillTree& tree = TreeOf(me, request.armyType);
  int64_t& level = tree.attributeLevels[size_t(Within(request.attributeType, 0, std::ssize(tree.attributeLevels) - 1))];
  Allow(level < StepsOfStage, "This stage is finished.");
  // The price lists run on through the stages, so the step is counted from the very first one:
  // going from level 1 to 2 in stage 2 gives 2 + (2 - 1) * 4 = 6.
  const int64_t step = ++level + (tree.stage - 1) * StepsOfStage;
  const ArmyTypeSkillTreeRecord& prices = Row<ArmyTypeSkillTreeCsvData>(tree.armyType);
  me.Pay({{ITEM_NORMAL_RUNE, Nth(prices.UpgradeNormalRuneNum, step)}, {ITEM_GOLD, Nth(prices.UpgradeGold, step)}});
  response.attributeLevel = level;
  Count(me.player, "CharacterSkillTreeNum");
}

void EvolveSkillTree(Caller& me, In<SkillTreeEvolve> request, Out<SkillTreeEvolve> response) {
  SkillTree& tree = TreeOf(me, request.armyType);
  const ArmyTypeSkillTreeRecord& prices = Row<ArmyTypeSkillTreeCsvData>(tree.armyType);
  // The lowest attribute decides: a single one at 3 holds the stage back though the others stand
  // at 4.
  Allow(std::ranges::min(tree.attributeLevels) == StepsOfStage, "Finish this stage first.");
  Allow(tree.stage < state::SkillTreeData::MaxStage, "This army has learnt all there is.");
  Allow(me.player.level >= Nth(prices.EvolveKnightLvRequirement, tree.stage), LOC_REFUSED_LOW_LEVEL);
  // Requirement and prices are looked up under the stage being left, so all of this has to come
  // before the stage goes up.
  me.Pay({{ITEM_RUNE, Nth(prices.EvolveRuneNum, tree.stage)},
          {ITEM_NORMAL_RUNE, Nth(prices.EvolveNormalRuneNum, tree.stage)}});
  response.stage = tree.stage += 1;
  // Levels count within a stage and begin again at 0, which makes the first step of stage 2 number
  // 1 + 4 = 5. The response is filled after the reset, so that it carries the zeros.
  std::ranges::fill(tree.attributeLevels, 0);
  response.attributeLevels = tree.attributeLevels;
}

const Answers SkillTreeAnswers = {On<SkillTreeUpgrade>(UpgradeSkillTree), On<SkillTreeEvolve>(EvolveSkillTree)};

}  // namespace

}  // namespace localserver
