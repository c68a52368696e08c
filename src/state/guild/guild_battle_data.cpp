/*
 * Turns the server's battle messages into the model of a guild team's battle. Update() first
 * resolves the rules of the tour, then, if the message has enemies, rebuilds their list and
 * applies their losses, and last copies mana and tour. MakeTroop() decides by the size of the type
 * number what kind of troop an enemy is. Losses find their troop by id, so they have an effect
 * only once the list stands.
 */
#include "state/guild/guild_battle_data.h"

#include <algorithm>

#include "data/tables/CorpsBreak.h"
#include "data/tables/Heroes.h"
#include "data/tables/TeamBuff.h"
#include "data/tables/TeamTournamen.h"
#include "data/tables/TeamTournamenParam.h"
#include "data/tables/Towers.h"
#include "proto/guild_team.sproto.h"
#include "state/data_helper.h"
#include "state/each.h"
#include "state/heroes/lineup.h"
#include "state/heroes/skill_tree_data.h"
#include "state/levels/jamming_rule.h"

namespace state {
namespace {

using Info = wire::GuildBattleEnemyTroopInfo;

// What `Info::type` names, by its size.
constexpr int FirstHero = 100, FirstBoss = 1000, FirstTower = 10000;

// The promotions that a hero of this level usually has. From the last step of the table on it gives 0.
int UsualBreak(int level) {
  // Counts the steps up to the level, as long as the column ascends. With steps 10, 20 and 30,
  // level 20 finds 30 at place 2 and gives 2.
  const auto& steps = data::CorpsBreakCsvData::At(1).HeroLevel1;
  auto next = std::ranges::find_if(steps, [=](int step) { return step > level; });
  return next == steps.end() ? 0 : static_cast<int>(next - steps.begin());
}

std::shared_ptr<HeroData> MakeHero(const Info& info) {
  const data::HeroesRecord& row = data::HeroesCsvData::At(info.type);
  const int level = info.attrLv;
  HeroData::Equipments equipments;
  // The kit comes from the hero's table row: four pieces, all at the hero's own level.
  for (int id : {row.EqpArmor, row.EqpWeapon, row.EqpHelmet, row.EqpBoots}) {
    equipments.push_back(std::make_shared<EquipmentData>(id, level, EquipmentData::GetUsualEvolve(level)));
  }
  auto tree = SkillTreeData::CreateSkillTreeData(DataHelper::GetSkillTreeIdByCharacterId(row.CharacterType),
                                                 info.skillTreeStage, info.skillTreeLv);
  auto hero = std::make_shared<HeroData>(HeroData::Init{.id = int(info.type),
                                                        .level = level,
                                                        .star = int(info.star),
                                                        .breakLevel = UsualBreak(level),
                                                        .equipments = std::move(equipments),
                                                        .skillTree = std::move(tree)});
  // GuildTeamData::AddHeroData() hands the same parameter to its builder, so change both sides
  // together.
  hero->SetSparFactor(
      data::TeamTournamenParamCsvData::ConditionParam1FromArray(data::ERId::TEAM_TOURNAMEN_PARAM_SPAR_BADGE_PLUS, 0));
  return hero;
}

TroopData MakeTroop(const Info& info) {
  // The tests must run from the largest bound down, since 10001 would also pass as a boss or a
  // hero. As it is, 10001 is a tower, 1500 a boss, 250 a hero and 40 soldiers.
  if (info.type >= FirstTower) {
    data::TowersCsvData::At(info.type);  // throws for an unknown one
    return std::make_shared<TowerData>(TowerData{.Id = int(info.type), .Level = int(info.attrLv), .Star = 1});
  }
  if (info.type >= FirstBoss) {
    auto boss = std::make_shared<BossData>(info.type, info.attrLv, info.star, 0);
    boss->UpdateAttributes();
    return boss;
  }
  if (info.type >= FirstHero) return MakeHero(info);
  auto soldiers = std::make_shared<CharacterData>(info.type, info.attrLv, info.star, 0, nullptr);
  soldiers->UpdateAttributes();
  return soldiers;
}

}  // namespace

// The troop is built before the cell is looked at, so an unknown tower throws first.
BattleLossGuildEnemyData::BattleLossGuildEnemyData(const Info& info)
    : BattleLossTroopData{static_cast<int>(info.id), MakeTroop(info), {}},
      position(PlaceFromOne("cell", info.pos, DefenderCells)),
      DifferentLevel(info.lv),
      AttrRate(info.attrRate),
      CharacterCount(info.characterCount) {}

// Mana and TourId keep their values until the next Update(), which overwrites them.
void GuildTeamBattleData::Clear() {
  EnemyTroopData.clear();
  BattleBuffs.clear();
  BattleDebuffs.clear();
}

void GuildTeamBattleData::Update(const wire::GuildBattleInfo& info) {
  // The tour is taken from the message because TourId still holds the previous one here.
  UpdateBuffs(info.tour, info.buff, info.debuff);
  // Without an enemy part, the known troops stay as they are, with their losses.
  if (info.enemy) {
    EnemyTroopData.clear();
    Each("enemy troops", info.enemy->enemy, [&](const Info& troop) {
      BattleLossGuildEnemyData enemy(troop);
      // Compares with the enemies kept so far. Of two on one cell the first stays, and the second
      // is never added.
      bool isTaken = std::ranges::count(EnemyTroopData, enemy.position, &BattleLossGuildEnemyData::position) > 0;
      if (isTaken) throw std::runtime_error(fmt::format("the cell of enemy {} is taken", enemy.Id));
      EnemyTroopData.push_back(std::move(enemy));
    });
    // Has to follow the loop: the new troops start without losses, and their ids are looked up in
    // the new list.
    UpdateBattleLoss(info.enemy->lost);
  }
  PlayerMana = info.myMana;
  PlayerManaCooldown = info.myManaCooldown;
  EnemyMana = info.enemyMana;
  EnemyManaCooldown = info.enemyManaCooldown;
  TourId = info.tour;
}

void GuildTeamBattleData::UpdateBuffs(int tour, const proto::Records<wire::GuildBattleBuffInfo>& buffs,
                                      const proto::Records<wire::GuildBattleBuffInfo>& debuffs) {
  // `row` picks the column of the tour's row, Buff or Debuff, that leads to the row of TeamBuff
  // with the rules to choose from.
  auto read = [&](std::string_view kind, const auto& list, int data::TeamTournamenRecord::* row) {
    std::vector<core::JSONObject> rules;
    for (const auto& buff : list) {
      // The try block stands inside the loop, so a bad index or a lacking row costs only that one
      // rule. The rest still count.
      try {
        const auto& choices = data::TeamBuffCsvData::At(data::TeamTournamenCsvData::At(tour).*row);
        rules.push_back(
            JammingRules::ToJsonObject(choices, PlaceFromOne("rule", buff->index, std::ssize(choices.Rule))));
      } catch (const std::exception& error) {
        engine::Log::Error("{}", error.what());
        engine::Log::Error("tour{0}, {2}index{1}", tour, buff->index, kind);
      }
    }
    return rules;
  };
  BattleBuffs = read("buff", buffs, &data::TeamTournamenRecord::Buff);
  BattleDebuffs = read("debuff", debuffs, &data::TeamTournamenRecord::Debuff);
}

void GuildTeamBattleData::UpdateBattleLoss(const proto::Records<wire::GuildBattleTroopLossInfo>& losses) {
  for (const auto& lost : losses) {
    // An id that no enemy has is passed over. LossData isn't emptied first, unlike in
    // GuildTeamData::UpdatePlayerLostInfo().
    for (auto& troop : EnemyTroopData) {
      if (troop.Id == lost->id) troop.LossData.Update(*lost);
    }
  }
}

}  // namespace state
