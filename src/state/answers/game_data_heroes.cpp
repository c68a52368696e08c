#include <algorithm>
#include <array>

#include "data/tables/Item.h"
#include "state/each.h"
#include "state/game_data.h"
#include "state/heroes/fight_power.h"
#include "state/heroes/opponent_builder.h"
#include "state/screen_port.h"

namespace state {

void GameData::AddHero(const wire::Hero& hero) {
  mHeroes.insert_or_assign(hero.id, BuildHero(hero, mSkillTrees, mAllSpars));
}

void GameData::UpdateFoughtHeroes(const proto::Records<wire::Hero>& heroes) {
  Each("heroes", heroes, [](const wire::Hero& fought) {
    if (auto hero = Hero(fought.id)) hero->SetLevelAndExp(fought.lv, fought.exp);
  });
}

std::shared_ptr<HeroData> GameData::Hero(int id) {
  auto hero = mHeroes.find(id);
  return hero == mHeroes.end() ? nullptr : hero->second;
}

std::vector<std::shared_ptr<HeroData>> GameData::GetHeroes() {
  std::vector<std::shared_ptr<HeroData>> heroes;
  for (const auto& [id, hero] : mHeroes) heroes.push_back(hero);
  return heroes;
}

std::vector<std::shared_ptr<HeroData>> GameData::GetHeroes(HeroData::HeroType type) {
  struct Ranked {
    int power;
    std::shared_ptr<HeroData> hero;
  };
  std::vector<Ranked> ranked;
  for (const auto& [id, hero] : mHeroes) {
    if (type != HeroData::HeroType::None && hero->Type != type) continue;
    ranked.push_back({FightPowerHelper::CalculateHeroFightPower(*hero), hero});
  }
  std::ranges::sort(ranked, {}, [](const Ranked& entry) { return std::pair(entry.power, entry.hero->Id); });

  std::vector<std::shared_ptr<HeroData>> heroes;
  for (Ranked& entry : ranked) heroes.push_back(std::move(entry.hero));
  return heroes;
}

// In each of these the hero comes last: should his new values make no sense, everything else is done.

void GameData::Update(const wire::HeroUpgrade::response& res, HeroData& hero) {
  int used = Player.BattleSoul - static_cast<int>(res.battleSoulBalance);
  Ports::analytics->ItemUse("Consume_BattleSoul_HeroUpdate", used);
  Player.BattleSoul = res.battleSoulBalance;
  UpdateQuests(res);
  hero.SetLevelAndExp(res.heroLevel, res.heroExp);
}

void GameData::Update(const wire::HeroEquip::response& res, HeroData& hero) {
  UpdateRemoveItems(res.consumeItems);
  UpdateQuests(res);
  hero.SetCorpsItems({res.corpsItems.begin(), res.corpsItems.end()});
}

// What was fitted left the bag then.
void GameData::Update(const wire::HeroBreak::response& res, HeroData& hero) {
  UpdateQuests(res);
  hero.SetCorpsItems({});
  hero.SetBreak(res.breaklv);
}

void GameData::Update(const wire::HeroEvolve::response& res, HeroData& hero) {
  UpdateRemoveItems(res.consumeItems, {{data::ERId::ITEM_GOLD, "Consume_Gold_HeroEvolve"}});
  UpdateQuests(res);
  hero.SetStar(res.starlv);
}

void GameData::Update(const wire::HeroSummon::response& res) {
  UpdateRemoveItems(res.consumeItems);
  Each("summoned heroes", std::array{res.newHero}, AddHero);
  UpdateQuests(res);
}

namespace {

// One new value for each piece that the call named, in its order.
void SetPieces(const HeroData::Equipments& equips, int EquipmentData::* field,
               const std::vector<std::int64_t>& values) {
  for (std::size_t i = 0; i < std::min(equips.size(), values.size()); ++i) (*equips[i]).*field = values[i];
}

}  // namespace

void GameData::Update(const wire::EquipmentUpgrade::response& res, const HeroData::Equipments& equips, HeroData& hero) {
  UpdateRemoveItems(res.consumeItems, {{data::ERId::ITEM_GOLD, "Consume_Gold_EquipmentUpdate"}});
  UpdateQuests(res);
  SetPieces(equips, &EquipmentData::Level, res.equipmentLevels);
  hero.UpdateAttributes();
}

void GameData::Update(const wire::EquipmentEvolve::response& res, const HeroData::Equipments& equips, HeroData& hero) {
  UpdateRemoveItems(res.consumeItems, {{data::ERId::ITEM_GOLD, "Consume_Gold_EquipmentEvolve"}});
  UpdateQuests(res);
  SetPieces(equips, &EquipmentData::Evolve, res.evolveLevels);
  hero.UpdateAttributes();
}

}  // namespace state
