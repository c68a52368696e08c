/*
 * Keeps the player's heroes and applies answers that level, equip, promote, evolve or summon them.
 * The Update overloads for an existing hero change the object the caller passes in, which others
 * may hold through a shared pointer. Costs and quests are booked outside SkipIfInvalid, so they
 * don't depend on whether the hero accepts its new values.
 */
#include <algorithm>

#include "data/tables/Item.h"
#include "proto/heroes.sproto.h"
#include "state/each.h"
#include "state/game_data.h"
#include "state/heroes/opponent_builder.h"
#include "state/screen_port.h"

namespace state {

void GameData::AddHero(const wire::Hero& hero) {
  // Builds the hero from the skill trees and spars known at this moment, so both must be filled
  // before. A hero with the same id is replaced by a new object; whoever still holds the old
  // pointer keeps the old hero.
  mHeroes.insert_or_assign(hero.id, BuildHero(hero, mSkillTrees, mAllSpars));
}

void GameData::UpdateFoughtHeroes(const proto::Records<wire::Hero>& heroes) {
  Each("heroes", heroes, [](const wire::Hero& fought) {
    // A fighter that the player doesn't own is passed over.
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
  auto heroes = GetHeroes();
  // None stands for no filter. Filtering and sorting work on a copied list, so mHeroes keeps its
  // order.
  if (type != HeroData::HeroType::None) std::erase_if(heroes, [=](const auto& hero) { return hero->Type != type; });
  std::ranges::sort(heroes, [](const auto& a, const auto& b) { return a->CompareTo(*b) < 0; });
  return heroes;
}

void GameData::Update(const wire::HeroUpgrade::response& res, HeroData& hero) {
  // The old balance is copied before the answer overwrites it, because the cost is the difference:
  // 500 before and 380 after report 120. If the answer has no balance, nothing changes and 0 is
  // reported.
  Amount used = Player.BattleSoul;
  Player.BattleSoul = res.battleSoulBalance;
  Ports::analytics->ItemUse("Consume_BattleSoul_HeroUpdate", used -= Player.BattleSoul);
  UpdateQuests(res);
  SkipIfInvalid("heroes", [&] { hero.SetLevelAndExp(res.heroLevel, res.heroExp); });
}

void GameData::Update(const wire::HeroEquip::response& res, HeroData& hero) {
  UpdateRemoveItems(res.consumeItems);
  UpdateQuests(res);
  // The list sent replaces the whole kit. Without one, the hero keeps what it wears.
  if (res.corpsItems.Has())
    SkipIfInvalid("heroes", [&] { hero.SetCorpsItems({res.corpsItems.begin(), res.corpsItems.end()}); });
}

// A promotion costs nothing more: its kit left the bag when the hero put it on.
void GameData::Update(const wire::HeroBreak::response& res, HeroData& hero) {
  UpdateQuests(res);
  SkipIfInvalid("heroes", [&] {
    // The kit is emptied below even if no new break level was sent.
    if (res.breaklv.Has()) hero.SetBreak(res.breaklv);
    hero.SetCorpsItems({});
  });
}

void GameData::Update(const wire::HeroEvolve::response& res, HeroData& hero) {
  UpdateRemoveItems(res.consumeItems, {{data::ERId::ITEM_GOLD, "Consume_Gold_HeroEvolve"}});
  UpdateQuests(res);
  // The cost and the quests above count even when the answer brings no new star level.
  if (res.starlv.Has()) SkipIfInvalid("heroes", [&] { hero.SetStar(res.starlv); });
}

void GameData::Update(const wire::HeroSummon::response& res) {
  UpdateRemoveItems(res.consumeItems);
  IfPresent("summoned heroes", res.newHero, AddHero);
  UpdateQuests(res);
}

namespace {

// An answer has one new value for each piece that the call named, in the same order.
void ForEachPiece(const HeroData::Equipments& equips, const std::vector<std::int64_t>& values, auto set) {
  // Stops at the shorter list: with three pieces and two values, the third piece stays as it is.
  // Each piece has its own SkipIfInvalid, so they are handled one by one.
  for (std::size_t i = 0; i < std::min(equips.size(), values.size()); ++i) {
    SkipIfInvalid("equipment", [&] { set(*equips[i], values[i]); });
  }
}

}  // namespace

void GameData::Update(const wire::EquipmentUpgrade::response& res, const HeroData::Equipments& equips, HeroData& hero) {
  UpdateRemoveItems(res.consumeItems, {{data::ERId::ITEM_GOLD, "Consume_Gold_EquipmentUpdate"}});
  UpdateQuests(res);
  // SetEquipment takes level and evolution together, so the one that this answer doesn't change is
  // passed on from the piece. The evolve answer below does the reverse.
  ForEachPiece(equips, res.equipmentLevels,
               [&](EquipmentData& piece, std::int64_t level) { hero.SetEquipment(piece, level, piece.Evolve); });
}

void GameData::Update(const wire::EquipmentEvolve::response& res, const HeroData::Equipments& equips, HeroData& hero) {
  UpdateRemoveItems(res.consumeItems, {{data::ERId::ITEM_GOLD, "Consume_Gold_EquipmentEvolve"}});
  UpdateQuests(res);
  ForEachPiece(equips, res.evolveLevels,
               [&](EquipmentData& piece, std::int64_t evolve) { hero.SetEquipment(piece, piece.Level, evolve); });
}

}  // namespace state
