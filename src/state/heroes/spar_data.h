#pragma once
#include <compare>
#include <cstdint>
#include <string>
#include <tuple>

#include "state/wire.h"

namespace state {

enum class HeroSparType { Unknown, RED, YELLOW, BLUE, GREEN, PURPLE, ORANGE, COLOR, ALL, Count };

// A spar stone. The player's bag and the hero who wears it share one object.
class SparData {
 public:
  SparData(std::int64_t id, int type, int exp, int level);  // throws for an item that is no spar
  explicit SparData(const wire::Spar& spar);                // also throws for a level that this kind does not have

  std::int64_t Id;  // its own
  int ItemId;       // what kind of stone
  int Exp;          // granules fed to it since it reached its level
  int Level;        // from 1

  bool SelectBreakDown = false;  // picked for decomposing

  void UpdateSpar(const wire::Spar& spar);  // throws like the constructor, and then changes nothing

  int SparId() const;  // row of the Spar table
  HeroSparType SparType() const;
  int SparRarity() const;  // 1 green, 2 blue, 3 purple, 4 orange, 0 anything else
  const std::string& StrSparRarity() const;
  bool IsFullLevel() const;

  // Prices: of the next level in granules and in a special item, of taking the stone out of its slot; and the granules
  // that decomposing it brings.
  int UpGradePrice() const;
  int UpgradeSpecialItemPrice() const;
  bool HasUpgradeSpecialItem() const { return UpgradeSpecialItemPrice() != 0; }
  int SparRemovePrice() const;
  int BreakDownGranuleNum() const;

  // The attributes that the spar gives its hero, now and a level higher (0 at the full level).
  bool HasAttribute01() const;
  bool HasAttribute02() const;
  int AttributeValue01() const;
  int AttributeValue02() const;
  int AttributeNextLevelValue01() const;
  int AttributeNextLevelValue02() const;
  std::string AttributeDes01() const;
  std::string AttributeDes02() const;

  // Sorts the best spar first.
  friend auto operator<=>(const SparData& a, const SparData& b) { return b.Rank() <=> a.Rank(); }

 private:
  std::tuple<int, int, HeroSparType, std::int64_t> Rank() const { return {SparRarity(), Level, SparType(), Id}; }
};

}  // namespace state
