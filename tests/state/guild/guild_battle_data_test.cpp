#include "state/guild/guild_battle_data.h"

#include "data/tables/Boss.h"
#include "data/tables/BossType.h"
#include "data/tables/CorpsBreakHeroAttribute.h"
#include "data/tables/Equipment.h"
#include "data/tables/EquipmentEvolve.h"
#include "data/tables/TeamBuff.h"
#include "data/tables/TeamTournamen.h"
#include "data/tables/TeamTournamenParam.h"
#include "data/tables/Towers.h"
#include "proto/guild_team.sproto.h"
#include "tests/state/opponents.h"

namespace state {
namespace {

using testing::ElementsAre;
using Troop = wire::GuildBattleEnemyTroopInfo;
using Loss = wire::GuildBattleTroopLossInfo;

// Tour 1 has a buff row of two rules and no debuffs.
class TowerBattle : public Opponents {
 protected:
  static constexpr int Bear = 1001, Turret = 10001;

  TowerBattle() {
    Rows<data::TeamTournamenParamCsvData>()[4] = {.ConditionParam1 = {100}};
    Rows<data::TeamTournamenCsvData>()[1] = {.Buff = 1, .Debuff = 99};
    data::TeamBuffRecord& buffs = Rows<data::TeamBuffCsvData>()[1] = {};
    buffs.Rule = {"NoCharacterRule", "IncreaseArmyAttackDamageRule"};
    buffs.Side = {"Player", "AI"};
    buffs.Factor = {0, 15};
    buffs.ArmyParam = {0, 2};
    buffs.CharacterParam = {"", ""};
    data::BossRecord& bear = Rows<data::BossCsvData>()[Bear] = {.BossType = 1, .Hitpoints = 5000};
    bear.HpPotentialFactor = bear.DamagePotentialFactor = bear.ArmorPotentialFactor =
        bear.MagicDefPotentialFactor = {1};
    Rows<data::BossTypeCsvData>()[1] = {};
    Rows<data::TowersCsvData>()[Turret] = {};
    Rows<data::CorpsBreakCsvData>()[1].HeroLevel1 = {10, 20, 30};
  }

  static wire::GuildBattleInfo WithEnemies(proto::Records<Troop> troops, proto::Records<Loss> lost = {}) {
    wire::GuildBattleInfo info{.tour = 1, .myMana = 3, .enemyMana = -1};
    info.enemy = Make<wire::GuildBattleEnemyInfo>();
    info.enemy->enemy = std::move(troops);
    info.enemy->lost = std::move(lost);
    return info;
  }

  GuildTeamBattleData battle;
  engine::LogCapture log;
};

TEST_F(TowerBattle, MeetsTroopsOfFourKinds) {
  battle.Update(WithEnemies({
      Make<Troop>({.id = 1, .type = Knights, .lv = 5, .attrLv = 1, .star = 1, .pos = 1, .characterCount = 12}),
      Make<Troop>({.id = 2, .type = Bear, .lv = 5, .attrLv = 1, .star = 1, .pos = 2}),
      Make<Troop>({.id = 3, .type = Turret, .lv = 5, .attrLv = 7, .star = 3, .pos = 15}),
      Make<Troop>({.id = 4, .type = Knights, .attrLv = 1, .star = 1, .pos = 16}),
      Make<Troop>({.id = 8, .type = Knights, .attrLv = 1, .star = 1, .pos = 1}),
      Make<Troop>({.id = 5, .type = Nobody, .attrLv = 1, .star = 1, .pos = 3}),
      Make<Troop>({.id = 6, .type = Bear + 1, .attrLv = 1, .star = 1, .pos = 3}),
      Make<Troop>({.id = 7, .type = Turret + 1, .attrLv = 1, .pos = 3}),
  }));
  EXPECT_EQ(log.entries.size(), 5u);
  const auto& troops = battle.EnemyTroopData;
  ASSERT_EQ(troops.size(), 3u);
  EXPECT_EQ(std::get<std::shared_ptr<CharacterData>>(troops[0].Troop)->Id, Knights);
  EXPECT_EQ(troops[0].position, 0);
  EXPECT_EQ(troops[0].CharacterCount, 12);
  EXPECT_EQ(std::get<std::shared_ptr<BossData>>(troops[1].Troop)->HP, 5000);
  EXPECT_EQ(std::get<std::shared_ptr<TowerData>>(troops[2].Troop)->Star, 1);
  EXPECT_EQ(troops[2].DifferentLevel, 5);
  EXPECT_EQ(battle.PlayerMana, 3);
}

// An enemy hero has the promotions and the equipment that are usual at his level.
TEST_F(TowerBattle, EquipsEnemyHeroes) {
  constexpr int Sword = 822;
  data::EquipmentRecord& sword = Rows<data::EquipmentCsvData>()[Sword];
  for (auto bonus : {&data::EquipmentRecord::Evolve_CriticalHit, &data::EquipmentRecord::Evolve_ArmorPenetration,
                     &data::EquipmentRecord::Evolve_MagicPenetration, &data::EquipmentRecord::Evolve_Hitpoints,
                     &data::EquipmentRecord::Evolve_Armor, &data::EquipmentRecord::Evolve_Magic,
                     &data::EquipmentRecord::Evolve_MagicDef}) {
    sword.*bonus = std::vector<int>(10);
  }
  data::CorpsBreakHeroAttributeRecord& breaks = Rows<data::CorpsBreakHeroAttributeCsvData>()[1];
  breaks.HitpointsPerBreak = breaks.DamagePerBreak = breaks.ArmorPerBreak = breaks.MagicPerBreak =
      breaks.MagicDefPerBreak = {0, 0};
  data::HeroesRecord& row = Rows<data::HeroesCsvData>()[Carla];
  row.EqpArmor = row.EqpWeapon = row.EqpHelmet = row.EqpBoots = Sword;
  Rows<data::EquipmentEvolveCsvData>() = {{.LevelRequire = 1}, {.LevelRequire = 10}, {.LevelRequire = 30}};
  for (auto [level, breakLevel, evolve] : {std::array{9, 0, 0}, {10, 1, 1}, {29, 2, 1}, {30, 0, 2}}) {
    battle.Update(WithEnemies({Make<Troop>(
        {.id = 1, .type = Carla, .attrLv = level, .attrRate = 150, .star = 1, .pos = 1, .skillTreeStage = 1})}));
    ASSERT_EQ(battle.EnemyTroopData.size(), 1u) << log.entries.back().text;
    auto hero = battle.EnemyTroopData[0].HeroData();
    EXPECT_EQ(hero->Break, breakLevel);
    ASSERT_EQ(hero->GetAllEquipments().size(), 4u);
    EXPECT_EQ(hero->GetAllEquipments()[0]->Evolve, evolve);
    EXPECT_EQ(battle.EnemyTroopData[0].AttrRate, 150);
  }
}

TEST_F(TowerBattle, CarriesLosses) {
  auto bear = Make<Troop>({.id = 2, .type = Bear, .attrLv = 1, .star = 1, .pos = 1});
  battle.Update(
      WithEnemies({bear}, {Make<Loss>({.id = 2, .deadNum = 1, .hpLost = {500, 20, 30}}), Make<Loss>({.id = 9})}));
  const BattleLossTroopDataExtra& lost = battle.EnemyTroopData[0].LossData;
  EXPECT_EQ(lost.HitPointLose, 500);
  EXPECT_THAT(lost.CharactersHitPointLose, ElementsAre(20, 30));

  battle.UpdateBattleLoss({Make<Loss>({.id = 2, .allDead = true})});
  EXPECT_TRUE(lost.AllDead);
  EXPECT_EQ(lost.DeadNum, 0);
  EXPECT_EQ(lost.HitPointLose, 500) << "not named, so as before";
  EXPECT_THAT(lost.CharactersHitPointLose, ElementsAre());

  battle.Update({.tour = 2});
  EXPECT_EQ(battle.EnemyTroopData.size(), 1u) << "the answer names no enemies";
  EXPECT_EQ(battle.TourId, 2);
}

TEST_F(TowerBattle, SkipsBuffsThatDoNotExist) {
  using Buff = wire::GuildBattleBuffInfo;
  battle.UpdateBuffs(1, {Make<Buff>({.index = 0}), Make<Buff>({.index = 2}), Make<Buff>({.index = 3})},
                     {Make<Buff>({.index = 1})});
  ASSERT_EQ(battle.BattleBuffs.size(), 1u);
  EXPECT_EQ(battle.BattleBuffs[0].ToString(),
            R"({"rule":"IncreaseArmyAttackDamageRule","side":"AI","factor":15,"army":2,"character":""})");
  EXPECT_TRUE(battle.BattleDebuffs.empty());
  EXPECT_TRUE(log.Contains("tour1, buffindex3"));
  EXPECT_TRUE(log.Contains("tour1, debuffindex1"));
}

}  // namespace
}  // namespace state
