#include "localserver/heroes.h"

#include "data/tables/ArmyType.h"
#include "data/tables/ArmyTypeSkillTree.h"
#include "data/tables/Characters.h"
#include "data/tables/CorpsBreak.h"
#include "data/tables/EquipmentEvolve.h"
#include "data/tables/EquipmentUpgrade.h"
#include "data/tables/Exp.h"
#include "data/tables/HeroEvolve.h"
#include "data/tables/Heroes.h"
#include "data/tables/Item.h"
#include "localserver/calls.h"

namespace localserver {

using namespace data;
using namespace data::ERId;
using namespace QuillornSprotoType;

std::shared_ptr<Hero> HeroOf(const Account& account, std::int64_t id) {
  const auto hero = account.player->heroes.Find(id);
  Allow(hero != nullptr, "You don't have this hero.");
  return hero;
}

// His levels are paid for with valour; what experience he has counts.
void UpgradeHero(Account& account, const HeroUpgrade::request& request, HeroUpgrade::response& response) {
  const auto hero = HeroOf(account, request.heroId);
  const std::int64_t level = hero->lv + request.upgradeLevel;
  Allow(request.upgradeLevel > 0 && level <= HeroLevelCap(*account.player),
        "A hero can't rise so far above his Captain.");
  std::int64_t price = -hero->exp;
  for (std::int64_t from = hero->lv; from < level; ++from) price += ExpCsvData::HeroEXP(int(from) - 1);
  Spend(*account.player, {{ITEM_BATTLE_SOUL, price}});
  response.heroLevel = hero->lv = level;
  response.heroExp = hero->exp = 0;
  Count(account, "UpgradeHero", request.upgradeLevel);
}

namespace {

// One of the items that a hero puts on before his next promotion.
struct KitPiece {
  Amount price;
  int heroLevel;
};

std::vector<KitPiece> KitOf(const Hero& hero) {
  const int troop = HeroesCsvData::CharacterType(int(hero.id));
  const int kit = ArmyTypeCsvData::corpsBreak(CharactersCsvData::ArmyType(troop));
  const auto column = [&](const char* name, int slot) {
    return CorpsBreakCsvData::ValueOf<std::vector<int>>(kit, fmt::format("{}{}", name, slot))
        .at(std::size_t(+hero.brk));
  };
  std::vector<KitPiece> pieces;
  for (int slot = 1; slot <= 5; ++slot)
    if (const int item = column("CorpsBreakResource", slot))
      pieces.push_back({{item, column("ResourceNum", slot)}, column("HeroLevel", slot)});
  return pieces;
}

std::shared_ptr<Equipment> PieceOf(const Hero& hero, std::int64_t id) {
  const auto piece = FindById(hero.equips, id);
  Allow(piece != nullptr, "This hero doesn't carry that.");
  return piece;
}

}  // namespace

void EquipHero(Account& account, const HeroEquip::request& request, HeroEquip::response& response) {
  const auto hero = HeroOf(account, request.heroId);
  const std::vector<KitPiece> kit = KitOf(*hero);
  std::vector<Amount> price;
  for (const std::int64_t item : request.itemIds) {
    const auto piece = std::ranges::find(kit, item, [](const KitPiece& piece) { return piece.price.item; });
    Allow(piece != kit.end() && !Has(hero->items, item) && hero->lv >= piece->heroLevel,
          "This hero can't put that on.");
    price.push_back(piece->price);
  }
  response.consumeItems = Spend(*account.player, price);
  for (const std::int64_t item : request.itemIds) hero->items.push_back(item);
  response.corpsItems = hero->items;
}

void BreakHero(Account& account, const HeroBreak::request& request, HeroBreak::response& response) {
  const auto hero = HeroOf(account, request.heroId);
  const auto worn = [&](const KitPiece& piece) { return Has(hero->items, piece.price.item); };
  const std::vector<KitPiece> kit = KitOf(*hero);
  Allow(!kit.empty() && std::ranges::all_of(kit, worn), "This hero's kit isn't complete.");
  hero->items.clear();
  response.breaklv = hero->brk += 1;
}

static void EvolveHero(Account& account, const HeroEvolve::request& request, HeroEvolve::response& response) {
  const auto hero = HeroOf(account, request.heroId);
  const HeroEvolveRecord& steps = HeroEvolveCsvData::Data.at(HeroesCsvData::EvolveId(int(hero->id)));
  Allow(hero->evl < std::ssize(steps.HeroStar), "This hero has all his stars.");
  const std::size_t star = std::size_t(+hero->evl);
  response.consumeItems = Spend(*account.player, {{steps.ItemCost1, steps.ItemNum1.at(star)},
                                                  {steps.ItemCost2.at(star), steps.ItemNum2.at(star)}});
  response.starlv = hero->evl += 1;
}

static void SummonHero(Account& account, const HeroSummon::request& request, HeroSummon::response& response) {
  Player& player = *account.player;
  const bool isOffered =
      HeroesCsvData::Data.contains(int(request.heroId)) && HeroesCsvData::IsForPlayer(int(request.heroId));
  Allow(isOffered && !player.heroes.Find(request.heroId), "This hero can't be called.");
  response.consumeItems = Spend(player, {SummonPrice(request.heroId)});
  response.newHero = GainHero(player, request.heroId)->hero;
}

void UpgradeEquipment(Account& account, const EquipmentUpgrade::request& request,
                      EquipmentUpgrade::response& response) {
  const auto hero = HeroOf(account, request.heroId);
  Allow(request.equipmentIds.size() == request.upgradeLevels.size(), "Each piece needs its levels.");
  std::int64_t price = 0, levels = 0;
  for (std::size_t i = 0; i < request.equipmentIds.size(); ++i) {
    const std::int64_t level = PieceOf(*hero, request.equipmentIds[i])->lv, to = level + request.upgradeLevels[i];
    Allow(level < to && to <= hero->lv, "A piece can't rise above its hero.");
    for (std::int64_t from = level; from < to; ++from)
      price += EquipmentUpgradeCsvData::EquipmentUpgradeCost(int(from));
    levels += to - level;
  }
  response.consumeItems = Spend(*account.player, {{ITEM_GOLD, price}});
  for (std::size_t i = 0; i < request.equipmentIds.size(); ++i)
    response.equipmentLevels.push_back(PieceOf(*hero, request.equipmentIds[i])->lv += request.upgradeLevels[i]);
  Count(account, "UpgradeEquipment", levels);
}

void EvolveEquipment(Account& account, const EquipmentEvolve::request& request, EquipmentEvolve::response& response) {
  const auto hero = HeroOf(account, request.heroId);
  std::vector<Amount> price;
  for (const std::int64_t id : request.equipmentIds) {
    const auto piece = PieceOf(*hero, id);
    Allow(piece->evl + 1 < std::ssize(EquipmentEvolveCsvData::Data), "This piece is as fine as can be.");
    const EquipmentEvolveRecord& next = EquipmentEvolveCsvData::Data[std::size_t(piece->evl + 1)];
    Allow(piece->lv >= next.LevelRequire, "Raise this piece first.");
    price.insert(price.end(), {{next.Consume, next.ConsumeNum}, {ITEM_GOLD, next.Gold}});
  }
  response.consumeItems = Spend(*account.player, price);
  for (const std::int64_t id : request.equipmentIds) response.evolveLevels.push_back(PieceOf(*hero, id)->evl += 1);
}

// The drill yard: four stages of four steps for each attribute of an army.
namespace {

constexpr std::int64_t StepsOfStage = 4;

std::shared_ptr<SkillTree> TreeOf(const Account& account, std::int64_t armyType) {
  const auto tree =
      std::ranges::find(account.player->skillTree, armyType, [](const auto& tree) { return +tree->armyType; });
  Allow(tree != account.player->skillTree.end(), "There is no such drill.");
  return *tree;
}

void UpgradeSkillTree(Account& account, const SkillTreeUpgrade::request& request,
                      SkillTreeUpgrade::response& response) {
  const auto tree = TreeOf(account, request.armyType);
  Allow(request.attributeType >= 0 && request.attributeType < std::ssize(tree->attributeLevels),
        "There is no such drill.");
  std::int64_t& level = tree->attributeLevels[std::size_t(+request.attributeType)];
  Allow(level < StepsOfStage, "This stage is finished.");
  const std::size_t step = std::size_t(level + (tree->stage - 1) * StepsOfStage);
  const ArmyTypeSkillTreeRecord& prices = ArmyTypeSkillTreeCsvData::Data.at(int(tree->armyType));
  response.consumeItems = Spend(*account.player, {{ITEM_NORMAL_RUNE, prices.UpgradeNormalRuneNum.at(step)},
                                                  {ITEM_GOLD, prices.UpgradeGold.at(step)}});
  response.attributeLevel = ++level;
  Count(account, "CharacterSkillTreeNum");
}

void EvolveSkillTree(Account& account, const SkillTreeEvolve::request& request, SkillTreeEvolve::response& response) {
  const auto tree = TreeOf(account, request.armyType);
  const ArmyTypeSkillTreeRecord& prices = ArmyTypeSkillTreeCsvData::Data.at(int(tree->armyType));
  const std::size_t stage = std::size_t(tree->stage - 1);
  const bool finished =
      std::ranges::all_of(tree->attributeLevels, [](std::int64_t level) { return level == StepsOfStage; });
  Allow(finished && tree->stage < std::ssize(prices.Stage), "Finish this stage first.");
  Allow(account.player->level >= prices.EvolveKnightLvRequirement.at(stage), "Your level is too low.");
  response.consumeItems = Spend(*account.player, {{ITEM_RUNE, prices.EvolveRuneNum.at(stage)},
                                                  {ITEM_NORMAL_RUNE, prices.EvolveNormalRuneNum.at(stage)}});
  response.stage = tree->stage += 1;
  std::ranges::fill(tree->attributeLevels, 0);
  response.attributeLevels = tree->attributeLevels;
}

}  // namespace

CallList HeroCalls() {
  return {On<HeroUpgrade>(UpgradeHero),
          On<HeroEquip>(EquipHero),
          On<HeroBreak>(BreakHero),
          On<HeroEvolve>(EvolveHero),
          On<HeroSummon>(SummonHero),
          On<EquipmentUpgrade>(UpgradeEquipment),
          On<EquipmentEvolve>(EvolveEquipment),
          On<SkillTreeUpgrade>(UpgradeSkillTree),
          On<SkillTreeEvolve>(EvolveSkillTree)};
}

}  // namespace localserver
