// A hero's levels, promotions, stars and emblem.
#include "localserver/heroes/heroes.h"

#include "data/tables/ArmyType.h"
#include "data/tables/BadgeUpgrade.h"
#include "data/tables/Characters.h"
#include "data/tables/CorpsBreak.h"
#include "data/tables/Exp.h"
#include "data/tables/HeroEvolve.h"
#include "data/tables/Heroes.h"
#include "state/terms.h"

namespace localserver {

namespace {

constexpr int KitSlots = 5;

// One of the items that a hero puts on before his next promotion.
struct KitPiece {
  Amount price;
  int heroLevel;
};

// The kit for the hero's next promotion; empty after the last one.
std::vector<KitPiece> KitOf(const Hero& hero) {
  const int troop = Row<HeroesCsvData>(hero.id).CharacterType;
  const int kit = ArmyTypeCsvData::corpsBreak(CharactersCsvData::ArmyType(troop));
  const auto column = [&](const char* name, int slot) {
    const auto& byPromotion = CorpsBreakCsvData::ValueOf<std::vector<int>>(kit, fmt::format("{}{}", name, slot));
    return hero.brk < std::ssize(byPromotion) ? Nth(byPromotion, hero.brk + 1) : 0;
  };
  std::vector<KitPiece> pieces;
  for (int slot = 1; slot <= KitSlots; ++slot)
    if (const int item = column("CorpsBreakResource", slot))
      pieces.push_back({{item, column("ResourceNum", slot)}, column("HeroLevel", slot)});
  return pieces;
}

void EvolveHero(Caller& me, In<HeroEvolve> request, Out<HeroEvolve> response) {
  Hero& hero = HeroOf(me.player, request.heroId);
  const HeroEvolveRecord& steps = HeroEvolveCsvData::At(Row<HeroesCsvData>(hero.id).EvolveId);
  const int64_t star = Within(hero.evl + 1, 1, std::ssize(steps.HeroStar), "This hero has all his stars.");
  me.Pay({{steps.ItemCost1, Nth(steps.ItemNum1, star)}, {Nth(steps.ItemCost2, star), Nth(steps.ItemNum2, star)}});
  response.starlv = hero.evl = star;
}

void SummonHero(Caller& me, In<HeroSummon> request, Out<HeroSummon> response) {
  Allow(Row<HeroesCsvData>(request.heroId).IsForPlayer && !me.player.heroes.Find(request.heroId),
        "This hero can't be called.");
  me.Pay({SummonPrice(request.heroId)});
  me.GiveHero(request.heroId);
  response.newHero = me.player.heroes.Find(request.heroId);
}

// The level of an emblem rises, stays or falls by chance. A protecting stone keeps it from falling.
void RefineBadge(Caller& me, In<BadgeUpgrade> request, Out<BadgeUpgrade> response) {
  Hero& hero = HeroOf(me.player, request.heroId);
  Allow(request.currentBadgeLevel == hero.badgeLevel, "This crest has changed in the meantime.");
  const BadgeUpgradeRecord& step =
      Nth(BadgeUpgradeCsvData::Data, hero.badgeLevel + 1, "This crest is as fine as can be.");
  const bool isProtected =
      step.ProtectItem == ITEM_STONE_BLESSING ? request.isUsingBlessing : request.isUsingApocalypse;
  me.Pay({{ITEM_NORMAL_REFINED_STONE, step.NormalStoneNum},
          {ITEM_HIGH_REFINED_STONE, step.HighStoneNum},
          {step.ProtectItem, isProtected ? step.ProtectItemNum : 0}});
  const int64_t change = RiseStayOrFall(me.world, step.UpgradeProb.ToDouble(), step.InvariantProb.ToDouble());
  if (change > 0) hero.badgeLevel += 1;
  if (change < 0 && !isProtected) hero.badgeLevel = std::max<int64_t>(0, hero.badgeLevel - step.ReduceNum);
  response.badgeLevel = +hero.badgeLevel;
}

void TransferBadge(Caller& me, In<BadgeTransfer> request, Out<BadgeTransfer>) {
  Hero &giver = HeroOf(me.player, request.transferHeroId), &heir = HeroOf(me.player, request.beTransferedHeroId);
  Allow(giver.badgeLevel > heir.badgeLevel, "Only a finer crest can be handed on.");
  me.Pay({{ITEM_CRYSTAL, state::terms::GemsOfCrestTransfer}});
  heir.badgeLevel = std::exchange(giver.badgeLevel, 0);
}

const Answers HeroAnswers = {On<HeroUpgrade>(UpgradeHero),    On<HeroEquip>(EquipHero),   On<HeroBreak>(BreakHero),
                             On<HeroEvolve>(EvolveHero),      On<HeroSummon>(SummonHero), On<BadgeUpgrade>(RefineBadge),
                             On<BadgeTransfer>(TransferBadge)};

}  // namespace

// Levels are paid for with valour. The hero's experience counts towards the price.
void UpgradeHero(Caller& me, In<HeroUpgrade> request, Out<HeroUpgrade> response) {
  Hero& hero = HeroOf(me.player, request.heroId);
  const int64_t levels =
      Within(request.upgradeLevel, 1, HeroLevelCap(me.player) - hero.lv, "A hero can't rise so far above his Captain.");
  int64_t price = -hero.exp;
  for (int64_t i = 0; i < levels; ++i) price += Nth(ExpCsvData::Data, hero.lv + i).HeroEXP;
  me.Pay({{ITEM_BATTLE_SOUL, price}});
  response.heroLevel = hero.lv += levels;
  response.heroExp = hero.exp = 0;
  Count(me.player, "UpgradeHero", levels);
}

void EquipHero(Caller& me, In<HeroEquip> request, Out<HeroEquip> response) {
  Hero& hero = HeroOf(me.player, request.heroId);
  const std::vector<KitPiece> kit = KitOf(hero);
  CheckIds(request.itemIds, 0, KitSlots);
  for (const int64_t item : request.itemIds) {
    const auto piece = std::ranges::find(kit, item, [](const KitPiece& one) { return one.price.item; });
    Allow(piece != kit.end() && !Has(hero.items, item) && hero.lv >= piece->heroLevel, "This hero can't put that on.");
    me.Pay({piece->price});
    hero.items.push_back(item);
  }
  response.corpsItems = hero.items;
}

void BreakHero(Caller& me, In<HeroBreak> request, Out<HeroBreak> response) {
  Hero& hero = HeroOf(me.player, request.heroId);
  const std::vector<KitPiece> kit = KitOf(hero);
  Allow(!kit.empty() && hero.items.size() == kit.size(), "This hero's kit isn't complete.");
  hero.items.clear();
  response.breaklv = hero.brk += 1;
}

}  // namespace localserver
