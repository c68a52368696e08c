/*
 * Applies upgrades of the skill trees, which are kept by army type, and carries their effect over
 * to the heroes. An answer first changes the tree, then has the troops computed again from it, and
 * last books the runes and gold spent.
 */
#include "data/tables/Item.h"
#include "proto/heroes.sproto.h"
#include "state/data_helper.h"
#include "state/each.h"
#include "state/game_data.h"
#include "state/heroes/skill_tree_data.h"

namespace state {

// Returns null when there is no tree for the army type, so callers must be ready for that.
std::shared_ptr<SkillTreeData> GameData::FindSkillTree(int armyType) {
  auto tree = mSkillTrees.find(armyType);
  return tree == mSkillTrees.end() ? nullptr : tree->second;
}

std::shared_ptr<SkillTreeData> GameData::FindSkillTreeByCharacter(int characterId) {
  return FindSkillTree(DataHelper::GetSkillTreeIdByCharacterId(characterId));
}

// Computes every troop anew, whatever its army type.
void GameData::UpdateHeroCharacterSkillData() {
  Each("troops", GetHeroes(), [](HeroData& hero) {
    // Heroes without a character are passed over.
    if (hero.Character) hero.Character->UpdateSkillTreeData(FindSkillTreeByCharacter(hero.Character->Id));
  });
}

void GameData::Update(const wire::SkillTreeEvolve::response& res, int armyType) {
  IfPresent("skill trees", FindSkillTree(armyType),
            [&](SkillTreeData& tree) { tree.SetStage(res.stage, res.attributeLevels); });
  // Must follow the change to the tree, or the troops would be computed from its old levels.
  UpdateHeroCharacterSkillData();
  UpdateRemoveItems(res.consumeItems, {{data::ERId::ITEM_RUNE, "Consume_Rune_SkillTreeEvolve"},
                                       {data::ERId::ITEM_GOLD, "Consume_Gold_SkillTreeEvolve"}});
}

void GameData::Update(const wire::SkillTreeUpgrade::response& res, int armyType, int attributeType) {
  // Without a level in the answer the tree stays as it is, but the troops, costs and daily quests
  // below are still updated.
  if (res.attributeLevel.Has())
    IfPresent("skill trees", FindSkillTree(armyType),
              [&](SkillTreeData& tree) { tree.SetAttributeLevel(attributeType, res.attributeLevel); });
  UpdateHeroCharacterSkillData();
  UpdateRemoveItems(res.consumeItems, {{data::ERId::ITEM_RUNE, "Consume_Rune_SkillTreeUpdate"},
                                       {data::ERId::ITEM_GOLD, "Consume_Gold_SkillTreeUpdate"}});
  UpdateDailyQuests(res.updatedDailyQuests);
}

}  // namespace state
