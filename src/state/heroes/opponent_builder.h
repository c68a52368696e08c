// Heroes in full, out of what the server sends of a player: with equipment, fitted spars, troop kind and skill tree.
#pragma once
#include <memory>
#include <vector>

#include "core/ordered_map.h"
#include "state/heroes/hero_data.h"
#include "state/heroes/skill_tree_data.h"
#include "state/wire.h"

namespace state {

using SkillTrees = core::OrderedMap<int, std::shared_ptr<SkillTreeData>>;      // by army type
using OwnedSpars = core::OrderedMap<std::int64_t, std::shared_ptr<SparData>>;  // by the spar's own id

SkillTrees ReadSkillTrees(const proto::Records<wire::SkillTree>& trees);
OwnedSpars ReadSpars(const proto::Records<wire::Spar>& spars);

// Builds a hero from a wire::Hero or wire::GuildTeamPlayerHero. Spars that the player doesn't own are left out. Throws
// for a hero that the tables don't know.
template <class WireHero>
std::shared_ptr<HeroData> BuildHero(const WireHero& hero, const SkillTrees& trees, const OwnedSpars& spars);

// Builds another player's heroes, who share his trees and spars.
class OpponentBuilder {
 public:
  // `sparFactor`: per cent of what spars and emblems give in this kind of battle.
  OpponentBuilder(const proto::Records<wire::SkillTree>& trees, const proto::Records<wire::Spar>& spars,
                  int sparFactor = 100)
      : mTrees(ReadSkillTrees(trees)), mSpars(ReadSpars(spars)), mSparFactor(sparFactor) {}

  template <class WireHero>
  std::shared_ptr<HeroData> Build(const WireHero& wireHero) const {
    auto hero = BuildHero(wireHero, mTrees, mSpars);
    if (mSparFactor != hero->SparFactor) hero->SetSparFactor(mSparFactor);
    return hero;
  }
  // Leaves out heroes that the tables don't know.
  std::vector<std::shared_ptr<HeroData>> Build(const proto::Records<wire::Hero>& heroes) const;

 private:
  SkillTrees mTrees;
  OwnedSpars mSpars;
  int mSparFactor;
};

}  // namespace state
