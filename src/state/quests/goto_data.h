#pragma once
#include <compare>
#include <string>
#include <tuple>

#include "engine/base/event.h"

namespace state {

// One place where an item can be obtained, for the lists that lead there.
struct GotoData {
  enum class GotoType { Unknown, LEVEL, CORPS, CORPSSHOP, TRAVELSHOP, GUILDARENASHOP, Count };

  int Id = 0;
  int Index = 0;  // place among the entries of its type
  GotoType Type = GotoType::Unknown;
  bool Unlock = false;  // open to the player now
  bool IsLevelElite = false;
  int LevelId = 0;  // only of a level
  std::string Name;
  std::string Des;
  std::string Limit;
  engine::Callback<> EventGoto;  // leads there

  friend auto operator<=>(const GotoData& a, const GotoData& b) { return a.Index <=> b.Index; }
};

// A place in a list of all kinds: levels come last, what is open comes first.
struct GotoDataList {
  GotoData data;

  friend auto operator<=>(const GotoDataList& a, const GotoDataList& b) { return a.Rank() <=> b.Rank(); }

 private:
  std::tuple<bool, bool, bool, int> Rank() const {
    if (data.Type != GotoData::GotoType::LEVEL) return {false, !data.Unlock, false, 0};
    return {true, !data.Unlock, data.IsLevelElite, data.LevelId};
  }
};

}  // namespace state
