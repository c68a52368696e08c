// Computes fight power as the game does, for balance.py. Each line read is a line-up of heroes, with eleven numbers for
// each hero: id, level, stars, promotions, level and refinements of his equipment, steps of the skill trees, how many
// spars he wears, their item and their level, and the level of his emblem. The answer to each line is the sum.
#include <iostream>
#include <sstream>

#include "data/csv_manager.h"
#include "data/tables/ArmyType.h"
#include "data/tables/Characters.h"
#include "data/tables/Heroes.h"
#include "engine/base/resources.h"
#include "state/heroes/fight_power.h"
#include "state/heroes/hero_data.h"
#include "state/heroes/skill_tree_data.h"

static std::shared_ptr<state::HeroData> ReadHero(std::istream& in, int id) {
  int level, star, promotions, gear, stage, lessons, stones, glass, glassLevel, crest;
  in >> level >> star >> promotions >> gear >> stage >> lessons >> stones >> glass >> glassLevel >> crest;
  const data::HeroesRecord& row = data::HeroesCsvData::At(id);
  state::HeroData::Equipments pieces;
  for (int piece : {row.EqpArmor, row.EqpBoots, row.EqpHelmet, row.EqpWeapon})
    pieces.push_back(std::make_shared<state::EquipmentData>(piece, gear, stage));
  state::HeroData::Spars spars;
  for (int slot = 1; slot <= stones; ++slot)
    spars[slot] = std::make_shared<state::SparData>(slot, glass, 0, glassLevel);
  const int army = data::CharactersCsvData::ArmyType(row.CharacterType);
  return std::make_shared<state::HeroData>(
      state::HeroData::Init{.id = id,
                            .level = level,
                            .star = star,
                            .breakLevel = promotions,
                            .equipments = pieces,
                            .skillTree = state::SkillTreeData::CreateSkillTreeDataFromJson(army, lessons),
                            .spars = spars,
                            .badgeLevel = crest});
}

int main(int count, char** arguments) {
  if (count != 2) {
    std::fputs("usage: fight_power <resources>\n", stderr);
    return 2;
  }
  engine::Resources::Roots() = {arguments[1]};
  data::CsvManager::Init();
  for (std::string line; std::getline(std::cin, line);) {
    std::istringstream in(line);
    state::FightPowerHelper::Heroes heroes;
    for (int id; in >> id;) heroes.push_back(ReadHero(in, id));
    std::cout << state::FightPowerHelper::CalculateFightPower(heroes) << std::endl;
  }
}
