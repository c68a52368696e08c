// Whole fights of group against group. They catch what no test of one action can: two sound behaviours that wait
// for each other, or miss each other, for ever.
#include <gtest/gtest.h>

#include "battle/groups/battle_group_manager.h"
#include "battle/setup/replay_data.h"
#include "battle/tactics/army_actions.h"
#include "data/tables/Characters.h"
#include "data/tables/Heroes.h"
#include "tests/battle/field.h"
#include "tests/battle/idle_watch.h"

namespace battle {
namespace {

constexpr int StepsPerMinute = 60 * 25;

struct Party {
  int characterRid = 0;  // of soldiers or of a tower; 0 for a hero without soldiers
  int count = 0;
  int heroRid = 0;
  FVector2 position;
};

BattleGroup& AddParty(Field& field, ETeamSide side, const Party& party) {
  if (party.characterRid >= Tower::ArrowRid) return *field.AddTower(side, party.characterRid, party.position).Group;
  if (party.characterRid == 0) return *field.AddHero(side, party.heroRid, party.position).Group;
  return field.AddTroop(side, party.characterRid, party.count, party.position, party.heroRid);
}

std::string Describe(const Party& party) {
  return fmt::format("{} of {} with hero {} at {}", party.count, party.characterRid, party.heroRid,
                     party.position.ToString());
}

// Steps until one side has no group left. Returns what went wrong, or an empty text.
std::string FightOut(Field& field) {
  Presentation::transcript = nullptr;
  IdleWatch watch;
  while (!BattleGroupManager::Find(Side::Player).empty() && !BattleGroupManager::Find(Side::Ai).empty()) {
    if (std::string idler = watch.FindIdler(field.Steps()); !idler.empty()) return idler;
    if (field.Steps() > 20 * StepsPerMinute) return "no end";
    field.Step(25);
  }
  return "";
}

// `wayPoints` is the path drawn for the player's group.
std::string WhatGoesWrong(int seed, const Party& ours, const Party& theirs, std::vector<FVector2> wayPoints = {}) {
  Field field(seed);
  UnitGroup& player = *AddParty(field, Side::Player, ours).AsUnitGroup();
  const BattleGroup& enemy = AddParty(field, Side::Ai, theirs);
  field.Fight();
  if (!wayPoints.empty())
    player.ChangeAction(CreateDefaultBattleGroupAction(player, BattleGroupData::Of(player, &enemy, wayPoints)));

  return FightOut(field);
}

std::vector<int> RidsOf(const auto& table) {
  std::vector<int> rids;
  for (const auto& [rid, record] : table) rids.push_back(rid);
  return rids;
}

// Sizes and places come from a random generator of the test's own. The environment variable TACTICS_ROUNDS sets the
// number of rounds; above 1 the troops are larger too.
class GroupPairs : public testing::Test {
 protected:
  GroupPairs() { LoadTables(); }

  static int Rounds() {
    const char* const asked = std::getenv("TACTICS_ROUNDS");
    return asked ? std::atoi(asked) : 1;
  }
  int Pick(const std::vector<int>& rids) { return rids[mRandom.Range(0, static_cast<int>(rids.size()))]; }
  FVector2 Anywhere(int fromX, int toX) {
    const int x = mRandom.Range(fromX, toX);
    return {x, mRandom.Range(16, Field::Height - 15)};
  }
  Party Troop(ETeamSide side, int characterRid) {
    Party party{characterRid};
    party.count = characterRid >= chara::FirstMonster ? 1 : mRandom.Range(1, Rounds() > 1 ? 21 : 7);
    if (characterRid == 0 || mRandom.Range(0, 3) == 0) party.heroRid = Pick(RidsOf(data::HeroesCsvData::Data));
    party.position = side == Side::Player ? Anywhere(90, 135) : Anywhere(25, 70);
    return party;
  }
  void Fight(const Party& ours, const Party& theirs, std::vector<FVector2> wayPoints = {}) {
    EXPECT_EQ(WhatGoesWrong(++mSeed, ours, theirs, wayPoints), "")
        << "seed " << mSeed << ": " << Describe(ours) << " against " << Describe(theirs);
  }

  core::LCG mRandom{7};
  int mSeed = 0;
};

TEST_F(GroupPairs, EveryKindOfTroopFightsToAnEnd) {
  std::vector<int> kinds = RidsOf(data::CharactersCsvData::Data);
  kinds.push_back(0);
  for (int round = 0; round < Rounds(); ++round) {
    for (std::size_t i = 0; i < kinds.size(); ++i) {
      // In each round every kind of troop meets three others, and after ten rounds all of them.
      for (std::size_t j = 0; j < 3; ++j) {
        const Party ours = Troop(Side::Player, kinds[i]);
        const Party theirs = Troop(Side::Ai, kinds[(i + 3 * round + j) % kinds.size()]);
        // Two Blue Illusions cannot hurt each other, and players never have any.
        if (ours.characterRid == data::ERId::CHARA_ILLUSION_BLUE && theirs.characterRid == ours.characterRid) continue;
        Fight(ours, theirs);
      }
    }
  }
}

TEST_F(GroupPairs, TheLargestTroopsOfArchersSeeEachOther) {
  constexpr int Most = BattleTroopParam::MaxCharacterNum;
  Fight({.characterRid = chara::Archer, .count = Most, .position = {110, 48}},
        {.characterRid = chara::Archer, .count = Most, .position = {50, 48}});
}

TEST_F(GroupPairs, EveryKindOfTroopFightsATowerToAnEnd) {
  for (int round = 0; round < Rounds(); ++round) {
    for (const int kind : RidsOf(data::CharactersCsvData::Data)) {
      // The blasts of these two do no harm to towers. In the game they fight only on the towers' side.
      if (kind == chara::SteamTank || kind == data::ERId::CHARA_3D_CRAZY_SCIENTIST) continue;
      const Party ours = Troop(Side::Player, kind);
      Fight(ours, {.characterRid = Tower::ArrowRid + (kind + round) % 3, .position = Anywhere(25, 70)});
    }
  }
}

TEST_F(GroupPairs, TroopsFindEachOtherAfterAnyDrawnPath) {
  const std::vector<int> kinds = {0, chara::Swordman, chara::Archer, chara::MaceKnight, chara::Crossbowman, 22, 23};
  for (int round = 0; round < 20 * Rounds(); ++round) {
    const Party ours = Troop(Side::Player, Pick(kinds));
    const Party theirs = Troop(Side::Ai, Pick(kinds));
    Fight(ours, theirs, {Anywhere(10, 150), Anywhere(10, 150)});
  }
}

TEST_F(GroupPairs, MixedArmiesFightToAnEnd) {
  const std::vector<int> kinds = {0, 1, 2, 4, 7, 8, 9, 21, 22, 23, 28, 29, 30};
  for (int round = 0; round < 3 * Rounds(); ++round) {
    Field field(round);
    for (const ETeamSide side : BothTeams)
      for (int i = 0; i < 5; ++i) AddParty(field, side, Troop(side, Pick(kinds)));
    field.AddTower(Side::Ai, Tower::ArrowRid + round % 3, Anywhere(10, 20));
    field.Fight();
    EXPECT_EQ(FightOut(field), "") << "round " << round;
  }
}

}  // namespace
}  // namespace battle
