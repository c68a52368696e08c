#include "data/tables/EquipmentEvolve.h"
#include "data/tables/EquipmentUpgrade.h"
#include "localserver/heroes/heroes.h"
#include "state/heroes/equipment_data.h"

namespace localserver {

static Equipment& PieceOf(const Hero& hero, int64_t id) {
  return Need(hero.equips, id, "This hero doesn't carry that.");
}

void UpgradeEquipment(Caller& me, In<EquipmentUpgrade> request, Out<EquipmentUpgrade> response) {
  const Hero& hero = HeroOf(me.player, request.heroId);
  CheckIds(request.equipmentIds, 0, std::ssize(hero.equips));
  Allow(request.equipmentIds.size() == request.upgradeLevels.size(), "Each piece needs its levels.");
  int64_t price = 0;
  for (size_t i = 0; i < request.equipmentIds.size(); ++i) {
    Equipment& piece = PieceOf(hero, request.equipmentIds[i]);
    const int64_t cap = std::min<int64_t>(hero.lv, state::EquipmentData::GetEvolveRequireLevel(int(piece.evl) + 1));
    const int64_t levels =
        Within(request.upgradeLevels[i], 1, cap - piece.lv, "A piece can't rise above its hero or its next refining.");
    for (int64_t step = 0; step < levels; ++step)
      price += EquipmentUpgradeCsvData::EquipmentUpgradeCost(int(piece.lv + step));
    response.equipmentLevels.push_back(piece.lv += levels);
    Count(me.player, "UpgradeEquipment", levels);
  }
  me.Pay({{ITEM_GOLD, price}});
}

void EvolveEquipment(Caller& me, In<EquipmentEvolve> request, Out<EquipmentEvolve> response) {
  const Hero& hero = HeroOf(me.player, request.heroId);
  CheckIds(request.equipmentIds, 0, std::ssize(hero.equips));
  Amounts price;
  for (const int64_t id : request.equipmentIds) {
    Equipment& piece = PieceOf(hero, id);
    const auto& next = Nth(EquipmentEvolveCsvData::Data, piece.evl + 2, "This piece is as fine as can be.");
    Allow(piece.lv >= next.LevelRequire, "Raise this piece first.");
    AppendAll(price, {{next.Consume, next.ConsumeNum}, {ITEM_GOLD, next.Gold}});
    response.evolveLevels.push_back(piece.evl += 1);
  }
  me.Pay(price);
}

static const Answers EquipmentAnswers = {On<EquipmentUpgrade>(UpgradeEquipment), On<EquipmentEvolve>(EvolveEquipment)};

}  // namespace localserver
