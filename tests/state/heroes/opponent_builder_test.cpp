#include "state/heroes/opponent_builder.h"

#include "data/tables/Equipment.h"
#include "proto/shared.sproto.h"
#include "tests/state/opponents.h"

namespace state {
namespace {

TEST_F(Opponents, AreBuiltWithWhatTheTablesKnow) {
  constexpr int Sword = 821, Unknown = 899;
  Rows<data::EquipmentCsvData>()[Sword] = {};
  for (auto bonus : {&data::EquipmentRecord::Evolve_CriticalHit, &data::EquipmentRecord::Evolve_ArmorPenetration,
                     &data::EquipmentRecord::Evolve_MagicPenetration, &data::EquipmentRecord::Evolve_Hitpoints,
                     &data::EquipmentRecord::Evolve_Armor, &data::EquipmentRecord::Evolve_Magic,
                     &data::EquipmentRecord::Evolve_MagicDef}) {
    Rows<data::EquipmentCsvData>()[Sword].*bonus = {0};
  }
  auto dora = HeroOf(Dora);
  dora->equips = {Make<wire::Equipment>({.id = Unknown, .lv = 1}), Make<wire::Equipment>({.id = Sword, .lv = 1})};
  dora->items = {61, 62};
  dora->spars = {Make<wire::SparSlot>({.id = 1, .slot = 2}), Make<wire::SparSlot>({.id = 99, .slot = 3})};
  proto::Records<wire::SkillTree> trees = {
      Make<wire::SkillTree>({.armyType = 2, .stage = 1, .attributeLevels = {0, 0, 0, 0}})};
  proto::Records<wire::Spar> spars = {Make<wire::Spar>({.id = 1, .type = Gem, .level = 1})};

  engine::LogCapture log;
  auto heroes = OpponentBuilder(trees, spars, 50).Build({HeroOf(Nobody), dora, HeroOf(Carla)});
  ASSERT_EQ(heroes.size(), 2u);
  const HeroData& hero = *heroes[0];
  EXPECT_EQ(hero.Id, Dora);
  EXPECT_EQ(hero.GetAllEquipments().size(), 1u);
  EXPECT_EQ(hero.GetSparId(), std::vector<std::int64_t>{1});
  EXPECT_TRUE(hero.HasCorpsItem(62));
  EXPECT_EQ(hero.Character->SkillTree->ArmyType, 2);
  EXPECT_EQ(log.entries.size(), 3u) << "an unknown hero, piece and spar";
  EXPECT_EQ(hero.HP + 50, OpponentBuilder(trees, spars).Build(*dora)->HP) << "the spar gives half of its 100";
}

}  // namespace
}  // namespace state
