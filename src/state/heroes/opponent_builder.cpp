/*
 * Turns a player's wire records into complete HeroData objects. Skill trees and spars are read
 * first into maps, because BuildHero() resolves a hero's army type and spar ids against them.
 * Invalid equipment, spars or badges cost the hero just that part, while a bad level, star or
 * break level makes BuildHero() throw. The list form of Build() catches this per hero through
 * Each(), so that the others still arrive.
 */
#include "state/heroes/opponent_builder.h"

#include "data/tables/Equipment.h"
#include "data/tables/FightPower.h"
#include "data/tables/HeroBadge.h"
#include "data/tables/Heroes.h"
#include "proto/guild_team.sproto.h"
#include "state/data_helper.h"
#include "state/each.h"

namespace state {

SkillTrees ReadSkillTrees(const proto::Records<wire::SkillTree>& trees) {
  SkillTrees result;
  Each("skill trees", trees, [&](const wire::SkillTree& tree) {
    // A later tree for the same army type replaces the earlier one.
    result.insert_or_assign(tree.armyType, SkillTreeData::CreateSkillTreeData(tree));
  });
  return result;
}

OwnedSpars ReadSpars(const proto::Records<wire::Spar>& spars) {
  OwnedSpars result;
  Each("spars", spars,
       [&](const wire::Spar& spar) { result.insert_or_assign(spar.id, std::make_shared<SparData>(spar)); });
  return result;
}

// A hero without an emblem of his own can still have an emblem level, which then counts only for his fight power.
static std::int64_t MaxBadgeLevel(int heroId) {
  const int badges = data::HeroesCsvData::HeroBadge(heroId);
  // The number of entries is the highest level: 10 entries allow levels 1 to 10.
  return std::ssize(badges >= 1 ? data::HeroBadgeCsvData::At(badges).AddBadgeAttribute
                                : data::FightPowerCsvData::At(data::ERId::FIGHT_POWER).BadgePower);
}

template <class WireHero>
std::shared_ptr<HeroData> BuildHero(const WireHero& hero, const SkillTrees& trees, const OwnedSpars& spars) {
  // Equipment, spars and the emblem are checked one by one, so that a bad one is dropped and the hero is kept.
  HeroData::Equipments equipments;
  Each("equipment", hero.equips, [&](const wire::Equipment& piece) {
    const int evolve = CheckLevel(piece.evl);
    // Called for its check alone: if the table has no value for this evolve level, the lookup
    // throws and the piece is skipped before it is added.
    data::EquipmentCsvData::Evolve_ArmorFromArray(piece.id, evolve);
    equipments.push_back(std::make_shared<EquipmentData>(piece.id, CheckLevel(piece.lv), evolve));
  });
  HeroData::Spars fitted;
  Each("fitted spars", hero.spars, [&](const wire::SparSlot& slot) {
    CheckRange("spar slot", slot.slot, 1, HeroData::SparSlots);
    // at() throws for a spar that is not in the map, which leaves this slot empty.
    fitted.insert_or_assign(slot.slot, spars.at(slot.id));
  });
  int badgeLevel = 0;
  SkipIfInvalid("badges", [&] {
    // Level 0 means no emblem level and must bypass the check, whose range starts at 1. badgeLevel
    // is assigned after the check, so it stays 0 when the check fails.
    if (hero.badgeLevel != 0) CheckRange("badge level", hero.badgeLevel, 1, MaxBadgeLevel(hero.id));
    badgeLevel = hero.badgeLevel;
  });
  auto tree = trees.find(DataHelper::GetSkillTreeIdByCharacterId(data::HeroesCsvData::CharacterType(hero.id)));
  // characterId is not set, so the constructor takes the troop kind from the Heroes table, the
  // same one that chose the tree above.
  return std::make_shared<HeroData>(HeroData::Init{.id = int(hero.id),
                                                   .level = HeroData::CheckHeroLevel(hero.lv),
                                                   .exp = HeroData::CheckExp(hero.exp),
                                                   .star = CheckLevel(hero.evl),
                                                   .breakLevel = CheckLevel(hero.brk),
                                                   .equipments = std::move(equipments),
                                                   .corpsItems = {hero.items.begin(), hero.items.end()},
                                                   .skillTree = tree == trees.end() ? nullptr : tree->second,
                                                   .spars = std::move(fitted),
                                                   .badgeLevel = badgeLevel});
}

// The template's body is in this source file, so a further wire type needs its own instantiation
// here, or its callers will not link.
template std::shared_ptr<HeroData> BuildHero(const wire::Hero&, const SkillTrees&, const OwnedSpars&);
template std::shared_ptr<HeroData> BuildHero(const wire::GuildTeamPlayerHero&, const SkillTrees&, const OwnedSpars&);

std::vector<std::shared_ptr<HeroData>> OpponentBuilder::Build(const proto::Records<wire::Hero>& heroes) const {
  std::vector<std::shared_ptr<HeroData>> result;
  Each("opponent's heroes", heroes, [&](const wire::Hero& hero) { result.push_back(Build(hero)); });
  return result;
}

}  // namespace state
