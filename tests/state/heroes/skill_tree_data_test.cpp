#include "state/heroes/skill_tree_data.h"

#include <gmock/gmock.h>

#include "data/tables/ArmyTypeSkillTree.h"
#include "data/tables/CharacterSkillTree.h"
#include "data/tables/Characters.h"
#include "data/tables/CorpsBreak.h"
#include "data/tables/EquipmentMaster.h"
#include "data/tables/Heroes.h"
#include "data/tables/Item.h"
#include "proto/player.sproto.h"
#include "state/data_helper.h"
#include "state/game_data.h"
#include "tests/state/analytics.h"
#include "tests/state/snapshot.h"
#include "tests/state/tables.h"

namespace state {
namespace {

using data::ERId::ITEM_NORMAL_RUNE, data::ERId::ITEM_RUNE;
using proto::Make;
using testing::ElementsAre;

TEST(SkillTreeData, ComesFromAStepCount) {
  struct {
    int steps, stage, level;
  } cases[] = {{0, 1, 0}, {1, 1, 1}, {4, 1, 4}, {5, 2, 1}, {8, 2, 4}, {16, 4, 4}};
  for (const auto& c : cases) {
    auto tree = SkillTreeData::CreateSkillTreeDataFromJson(1, c.steps);
    EXPECT_EQ(tree->Stage, c.stage) << c.steps;
    EXPECT_THAT(tree->AttributeLevels, ElementsAre(c.level, c.level, c.level, c.level));
  }
}

TEST(SkillTreeData, HintsAtWhatThePlayerCanPay) {
  GameData::Init();
  data::ArmyTypeSkillTreeRecord& row = Rows<data::ArmyTypeSkillTreeCsvData>()[2] = {};
  row.EvolveRuneNum = {1, 2, 3};
  row.EvolveNormalRuneNum = {5, 6, 7};
  row.EvolveKnightLvRequirement = {10, 20, 30};
  for (int step = 1; step <= 16; ++step) row.UpgradeNormalRuneNum.push_back(step);
  struct {
    int stage;
    std::vector<int> levels;
    int playerLevel, runes, normalRunes;
    bool hint;
  } cases[] = {
      {2, {4, 4, 4, 3}, 1, 0, 7, false},  {2, {4, 4, 4, 3}, 1, 0, 8, true},   {2, {4, 4, 4, 4}, 20, 2, 6, true},
      {2, {4, 4, 4, 4}, 19, 9, 9, false}, {2, {4, 4, 4, 4}, 20, 1, 9, false}, {4, {4, 4, 4, 4}, 99, 99, 99, false},
  };
  for (const auto& c : cases) {
    GameData::Player.Level = c.playerLevel;
    GameData::UpdateItem(ITEM_RUNE, c.runes);
    GameData::UpdateItem(ITEM_NORMAL_RUNE, c.normalRunes);
    SkillTreeData tree;
    tree.ArmyType = 2;
    tree.Stage = c.stage;
    tree.AttributeLevels = c.levels;
    EXPECT_EQ(tree.CheckHint(), c.hint) << c.stage << " " << c.normalRunes;
  }
}

// Boris's troop has a tree. Anna leads no troop, and Carla's learns from a tree that the player doesn't have: neither
// keeps an answer from being applied.
TEST(SkillTreeData, IsRaisedByAnswers) {
  constexpr int Anna = 701, Boris = 702, Carla = 703, Riders = 71, Archers = 72;
  Rows<data::EquipmentMasterCsvData>()[1] = {
      .Hitpoints = {0, 100}, .Damage = {0, 0}, .Armor = {0, 0}, .Magic = {0, 0}, .MagicDef = {0, 0}};
  Rows<data::CorpsBreakCsvData>()[7] = {};
  for (const CorpsBreakSlot& slot : CorpsBreakSlots) Rows<data::CorpsBreakCsvData>()[7].*slot.item = {0};
  for (auto [hero, troop] : {std::pair(Anna, 0), std::pair(Boris, Riders), std::pair(Carla, Archers)}) {
    Rows<data::HeroesCsvData>()[hero] = {.CharacterType = troop, .HeroType = "Command"};
  }
  for (int troop : {Riders, Archers}) {
    data::CharactersRecord& row = Rows<data::CharactersCsvData>()[troop] = {.ArmyType = 7, .HousingSpace = 1};
    row.CharacterSkillTree = troop;
    row.HpPotentialFactor = row.DamagePotentialFactor = row.ArmorPotentialFactor = row.MagicDefPotentialFactor = {1};
    data::CharacterSkillTreeRecord& tree = Rows<data::CharacterSkillTreeCsvData>()[troop] = {};
    tree.HP = tree.Damage = tree.Armor = tree.MagicDef = {100, 200};
    tree.HPPerlLevel = tree.DamagePerLevel = tree.ArmorPerLevel = tree.MagicDefPerLevel = {1, 2, 3, 4, 5, 6, 7, 8};
    tree.ArmyTypeSkillTree = troop == Riders ? 2 : 3;
  }
  wire::Player player = Snapshot();
  player.skillTree = {Make<wire::SkillTree>({.armyType = 2, .stage = 1, .attributeLevels = {4, 4, 3, 4}})};
  player.items = {Make<wire::Item>({.id = ITEM_RUNE, .count = 10})};
  for (int hero : {Anna, Carla, Boris}) player.heroes.push_back(Make<wire::Hero>({.id = hero, .lv = 1, .evl = 1}));
  GameData::Update(player, 0, 0, {}, true);

  const CharacterData& riders = *GameData::Hero(Boris)->Character;
  EXPECT_EQ(riders.Armor, 100 + 1 + 2 + 3);
  AnalyticsCapture analytics;
  GameData::Update(wire::SkillTreeUpgrade::response{.attributeLevel = 4}, 2, 2);
  EXPECT_EQ(riders.Armor, 100 + 1 + 2 + 3 + 4);

  wire::SkillTreeEvolve::response evolved{.stage = 2, .attributeLevels = {0, 0, 0, 0}};
  evolved.consumeItems = {Make<wire::Item>({.id = ITEM_RUNE, .count = 3})};
  GameData::Update(evolved, 2);
  EXPECT_EQ(riders.HP, 300 + 1 + 2 + 3 + 4);
  GameData::Update(evolved, 3);
  EXPECT_EQ(GameData::Hero(Carla)->Character->SkillTree, nullptr);
  EXPECT_EQ(GameData::ItemCount(ITEM_RUNE), 4);
  EXPECT_THAT(analytics.reports,
              ElementsAre("use Consume_Rune_SkillTreeEvolve 3", "use Consume_Rune_SkillTreeEvolve 3"));
}

}  // namespace
}  // namespace state
