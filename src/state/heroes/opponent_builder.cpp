#include "state/heroes/opponent_builder.h"

#include "data/tables/Equipment.h"
#include "data/tables/Heroes.h"
#include "data/tables/Spar.h"
#include "proto/guild_team.sproto.h"
#include "state/data_helper.h"
#include "state/each.h"

namespace state {

SkillTrees ReadSkillTrees(const proto::Records<wire::SkillTree>& trees) {
  SkillTrees result;
  Each("skill trees", trees, [&](const wire::SkillTree& tree) {
    result.insert_or_assign(tree.armyType, SkillTreeData::CreateSkillTreeData(tree));
  });
  return result;
}

OwnedSpars ReadSpars(const proto::Records<wire::Spar>& spars) {
  OwnedSpars result;
  Each("spars", spars, [&](const wire::Spar& spar) {
    CheckLevel(spar.level);
    result.insert_or_assign(spar.id, std::make_shared<SparData>(spar.id, spar.type, spar.exp, spar.level));
  });
  return result;
}

template <class WireHero>
std::shared_ptr<HeroData> BuildHero(const WireHero& hero, const SkillTrees& trees, const OwnedSpars& spars) {
  // What the tables don't know would keep the hero's numbers from being computed, so it is looked up first.
  HeroData::Equipments equipments;
  Each("equipment", hero.equips, [&](const wire::Equipment& piece) {
    data::EquipmentCsvData::Evolve_ArmorFromArray(piece.id, piece.evl);
    CheckLevel(piece.lv);
    equipments.push_back(std::make_shared<EquipmentData>(piece.id, piece.lv, piece.evl));
  });
  HeroData::Spars fitted;
  Each("fitted spars", hero.spars, [&](const wire::SparSlot& slot) {
    const auto& spar = spars.at(slot.id);
    data::SparCsvData::At(spar->SparId());
    fitted.insert_or_assign(slot.slot, spar);
  });
  auto tree = trees.find(DataHelper::GetSkillTreeIdByCharacterId(data::HeroesCsvData::CharacterType(hero.id)));
  return std::make_shared<HeroData>(hero.id, hero.lv, hero.exp, hero.evl, hero.brk, std::move(equipments),
                                    std::vector<int>(hero.items.begin(), hero.items.end()),
                                    tree == trees.end() ? nullptr : tree->second, std::move(fitted), hero.badgeLevel);
}

template std::shared_ptr<HeroData> BuildHero(const wire::Hero&, const SkillTrees&, const OwnedSpars&);
template std::shared_ptr<HeroData> BuildHero(const wire::GuildTeamPlayerHero&, const SkillTrees&, const OwnedSpars&);

std::vector<std::shared_ptr<HeroData>> OpponentBuilder::Build(const proto::Records<wire::Hero>& heroes) const {
  std::vector<std::shared_ptr<HeroData>> result;
  Each("opponent's heroes", heroes, [&](const wire::Hero& hero) { result.push_back(Build(hero)); });
  return result;
}

}  // namespace state
