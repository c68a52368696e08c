// Heroes in lists to pick from, of the player or of somebody else.
#pragma once
#include <compare>
#include <string>
#include <tuple>

namespace state {

struct PlayerHeroData {
  int Id = 0;
  int Level = 0;
  int Break = 0;
  int Star = 0;
  int BattlePower = 0;
  bool OnBattle = false;  // in the line-up that is being changed
  int BadgeLevel = 0;
  bool CanSelectLevelLimit = false;  // meets what the screen asks of a hero
  bool Has = false;                  // is owned
  std::string Name;
  std::string Rank;  // of the Heroes table

  int RankLevel() const { return Rank == "SS" ? 2 : Rank == "S" ? 1 : 0; }

  // Sorts the most advanced hero first.
  friend auto operator<=>(const PlayerHeroData& a, const PlayerHeroData& b) {
    return std::tie(b.Break, b.Level, b.Star, b.BattlePower, a.Id) <=>
           std::tie(a.Break, a.Level, a.Star, a.BattlePower, b.Id);
  }
};

// An entry of a list to pick from, in the order of the list: heroes that can be picked, those that can't, and those
// that the player doesn't have, by id.
struct PlayerHeroListData {
  PlayerHeroData heroData;

  friend auto operator<=>(const PlayerHeroListData& x, const PlayerHeroListData& y) {
    const PlayerHeroData &a = x.heroData, &b = y.heroData;
    if (a.Has != b.Has) return b.Has <=> a.Has;
    if (!a.Has) return a.Id <=> b.Id;
    if (a.CanSelectLevelLimit != b.CanSelectLevelLimit) return b.CanSelectLevelLimit <=> a.CanSelectLevelLimit;
    if (a.CanSelectLevelLimit && a.OnBattle != b.OnBattle) return b.OnBattle <=> a.OnBattle;
    return a <=> b;
  }
};

// Sorts the strongest hero first; heroes of equal power compare equal.
struct BattlePowerHeroId {
  int Id = 0;
  int BattlePower = 0;

  friend std::weak_ordering operator<=>(const BattlePowerHeroId& a, const BattlePowerHeroId& b) {
    return b.BattlePower <=> a.BattlePower;
  }
};

}  // namespace state
