#include "data/tables/Exp.h"
#include "localserver/battles/battles.h"
#include "state/heroes/lineup.h"

namespace localserver {

Records<FightHero> CheckedLineup(const Records<FightHero>& lineup, const Ids& owned) {
  constexpr int64_t LastCell = 99;
  Within(std::ssize(lineup), 0, state::DefenderCells, "That is too many troops.");
  Records<FightHero> checked;
  for (const auto& troop : lineup)
    if (Has(owned, troop->id))
      checked.push_back(Make<FightHero>({.id = troop->id, .pos = Within(troop->pos, -1, LastCell)}));
  CheckIds(IdsOf(checked), 0, state::DefenderCells);
  return checked;
}

Records<FightHero> CheckedDefence(const Records<FightHero>& lineup, const Ids& owned) {
  Records<FightHero> defence = CheckedLineup(lineup, owned);
  Ids taken;
  for (const auto& troop : defence) {
    if (troop->pos >= state::DefenderCells || Has(taken, troop->pos)) troop->pos = -1;
    taken.push_back(troop->pos);
  }
  return defence;
}

int64_t CheckedMana(int64_t reported) { return Within(reported, NoMana, 100); }
int64_t CheckedLoss(int64_t reported) { return std::clamp<int64_t>(reported, 0, INT32_MAX); }

void SpendEnergy(Caller& me, int64_t energy, int64_t experience) {
  Take(me.player, {ITEM_ENERGY, energy});
  Add(me.player, {ITEM_KNIGHTS_EXP, experience});
}

Records<Hero> TrainHeroes(Player& player, const Records<FightHero>& lineup, int64_t experience) {
  Records<Hero> heroes;
  for (const auto& troop : lineup) {
    const auto hero = player.heroes.Find(troop->id);
    const auto next = [&] { return Nth(ExpCsvData::Data, hero->lv).HeroEXP; };
    hero->exp += experience;
    for (; hero->exp >= next() && hero->lv < HeroLevelCap(player); hero->lv += 1) hero->exp -= next();
    hero->exp = std::min<int64_t>(hero->exp, next());
    heroes.push_back(hero);
  }
  return heroes;
}

}  // namespace localserver
