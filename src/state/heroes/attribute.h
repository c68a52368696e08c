// The numbers that a battle takes from a hero, a troop or a boss, while they are being added up.
#pragma once
#include <array>
#include <string_view>
#include <utility>
#include <vector>

#include "core/decimal.h"

namespace state {

// Tables name these by text.
enum class AttributeType {
  None,
  Command,
  Strength,
  Intelligence,
  HP,
  Armor,
  Damage,
  Magic,
  MagicDef,
  ArmorPenetration,
  MagicPenetration,
  CriticalHit,
  MoveSpeed,
  CriticalDamage,
  InitMana,
  Count
};

// Letter case does not count; None for a text that names no attribute.
AttributeType ParseAttributeType(std::string_view name);

std::string_view NameOf(AttributeType type);

// Rounds a computed attribute down. It comes in single precision, so 11.9999999 has already become 12.
int FloorToInt(float value);

// Throws std::out_of_range for what the server can't mean: levels, stars and stages count from 0 or 1 up to a few
// hundred.
int CheckLevel(std::int64_t level);

// Whether it is one of the four attributes that a troop keeps as whole numbers.
constexpr bool CheckAttributeType(AttributeType type) {
  using enum AttributeType;
  return type == HP || type == Armor || type == Damage || type == MagicDef;
}

// The sum of the first `count` gains. Throws std::out_of_range when the list is shorter.
int SumOfFirst(const std::vector<int>& gains, int count);

// Bonuses to attributes, in the order in which they are added.
using AttributeGains = std::vector<std::pair<AttributeType, int>>;

// Running totals of those attributes that their owner has. A bonus to any other is lost: troops have no magic, say.
class AttributeTotals {
 public:
  void Set(AttributeType type, const core::Decimal& value);  // the owner has it from now on
  void Add(AttributeType type, const core::Decimal& value);
  void Add(const AttributeGains& gains) {
    for (auto [type, amount] : gains) Add(type, amount);
  }
  bool Has(AttributeType type) const { return mHas[static_cast<int>(type)]; }
  const core::Decimal& operator[](AttributeType type) const { return mValues[static_cast<int>(type)]; }
  int Floor(AttributeType type) const { return FloorToInt((*this)[type].ToFloat()); }

 private:
  static constexpr int Count = static_cast<int>(AttributeType::Count);
  std::array<core::Decimal, Count> mValues;
  std::array<bool, Count> mHas{};
};

// What heroes, troops and bosses alike bring into a battle. Their UpdateAttributes() computes it.
struct FighterValues {
  int HP = 0, Damage = 0, Armor = 0, MagicDef = 0;
  core::Decimal Speed, AttackSpeed, AttackRadius;

  // `table` is the row that gives the pace and reach of blows.
  template <class Row>
  void SetValues(const AttributeTotals& totals, const core::Decimal& speed, const Row& table) {
    HP = totals.Floor(AttributeType::HP);
    Damage = totals.Floor(AttributeType::Damage);
    Armor = totals.Floor(AttributeType::Armor);
    MagicDef = totals.Floor(AttributeType::MagicDef);
    Speed = speed;
    AttackSpeed = table.AttackSpeed;
    AttackRadius = table.AttackRadius;
  }
};

}  // namespace state
