#pragma once
#include <optional>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/ref.h"
#include "state/heroes/attribute.h"
#include "state/shops/item_data.h"

namespace state {

class HeroData;

// A piece that a hero wears. The hero owns it.
class EquipmentData {
 public:
  enum class Type { Armor, Boots, Helmet, Weapon };

  EquipmentData(int id, int level, int evolve) : Id(id), Level(level), Evolve(evolve) {}

  int Id;  // row of the Equipment table
  int Level;
  int Evolve;  // from 0
  engine::Ref<HeroData> Hero;

  static int GetMaxEvolveLevel();
  static int GetEvolveRequireLevel(int evolve);  // the level that a piece needs for this evolve
  static int GetUsualEvolve(int level);          // the highest that a piece of this level can have
  int GetNextEvolveRequireLevel() const { return GetEvolveRequireLevel(Evolve + 1); }
  int GetMaxUpgradeLevel() const;  // for now: up to the next evolve, and never above the hero

  // What a piece gives, in the order in which it is added; each attribute once.
  using Attributes = std::vector<std::pair<AttributeType, int>>;
  static Attributes GetAttributes(int id, int level, int evolve);
  Attributes GetAttributes() const { return GetAttributes(Id, Level, Evolve); }
};

// What the player can do with a piece, and what it costs him.
struct EquipmentHelper {
  struct UpgradeInfo {
    int levels = 0;
    int gold = 0;
  };
  struct EvolveInfo {
    int gold;
    ItemData material;
  };

  // All levels up to the cap for now; with `checkGold` only as many as the player can pay.
  static UpgradeInfo GetUpgradeInfo(const EquipmentData& piece, bool checkGold);
  static bool CanUpgrade(const EquipmentData& piece) { return GetUpgradeInfo(piece, true).levels > 0; }
  static std::optional<EvolveInfo> GetEvolveInfo(const EquipmentData& piece);  // none at the top
  static bool IsAtEvolveLevel(const EquipmentData& piece);
  static bool CanEvolve(const EquipmentData& piece);
};

}  // namespace state
