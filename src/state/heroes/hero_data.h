#pragma once
#include <array>
#include <compare>
#include <memory>
#include <string>
#include <vector>

#include "core/ordered_map.h"
#include "state/amount.h"
#include "state/heroes/attribute.h"
#include "state/heroes/character_data.h"
#include "state/heroes/equipment_data.h"
#include "state/heroes/spar_data.h"

namespace state {

// A place in a line-up.
struct FightHeroData {
  int Id = 0;   // of the hero
  int Pos = 0;  // below 0: none yet
};

// A hero with all he wears, and the numbers that a battle takes from him. Setters bring those numbers up to date; who
// assigns a field calls UpdateAttributes() himself. A setter throws for a value that the tables cannot serve, and the
// hero then stays as he was.
class HeroData : public engine::Referable, public FighterValues {
 public:
  enum class HeroType { None, Command, Strength, Intelligence };
  using Equipments = std::vector<std::shared_ptr<EquipmentData>>;
  using Spars = core::OrderedMap<int, std::shared_ptr<SparData>>;  // by slot, 1 to 4
  static constexpr int SparSlots = 4;
  // By star, for heroes without a row of HeroEvolve.
  static constexpr std::array STAR_FACTORS{1.0f, 1.25f, 1.5f, 1.78f, 2.06f, 2.36f, 2.66f, 3.0f};
  static constexpr std::array CHARACTER_COUNT{20, 22, 24, 28, 32, 36, 42, 50};

  // What a hero is made from.
  struct Init {
    int id;
    int characterId = 0;  // kind of his troop; 0: the one that the table Heroes gives him
    int level = 1;
    int exp = 0;
    int star = 1;
    int breakLevel = 0;
    Equipments equipments;
    std::vector<int> corpsItems;
    std::shared_ptr<SkillTreeData> skillTree;  // null: none
    Spars spars;
    int badgeLevel = 0;
  };
  explicit HeroData(Init init);

  int Id;
  int Level;  // from 1
  int Exp;
  int Star;        // from 1
  int Break;       // from 0
  int Master = 1;  // equipment master level
  int SkillId = 0;
  HeroType Type = HeroType::None;
  std::shared_ptr<CharacterData> Character;  // null: he leads no troop
  int CharacterCount = 0;                    // soldiers
  int BadgeLevel;

  int Command = 0, Strength = 0, Intelligence = 0;
  float CommandPotential = 0, StrengthPotential = 0, IntelligencePotential = 0;  // growth per level
  int Magic = 0, CriticalHit = 0, ArmorPenetration = 0, MagicPenetration = 0, CriticalDamage = 0;
  core::Decimal Critical;  // chance, 0 to 1
  int SparSuiteId = 0;     // 0: none
  core::Decimal InitMana;
  int SparFactor = 100;  // per cent of what spars and emblems give

  // Check numbers that the server sent. A level without a row in the table Exp throws std::out_of_range; experience
  // below 0 becomes 0.
  static int CheckHeroLevel(std::int64_t level);
  static int CheckExp(std::int64_t exp) { return std::max<int>(Amount(exp), 0); }

  std::string Name() const;  // in the player's language
  int SkillLevel() const { return Break + 1; }
  void SetLevelAndExp(std::int64_t level, std::int64_t exp);
  void SetStar(std::int64_t star);
  void SetBreak(std::int64_t breakLevel);
  void SetCorpsItems(std::vector<int> items);
  void SetEquipment(EquipmentData& piece, std::int64_t level, std::int64_t evolve);  // `piece` is one of his
  void SetSparFactor(int percent);
  std::shared_ptr<HeroData> Clone() const;  // for battles that change it; it shares equipment and spars

  std::strong_ordering CompareTo(const HeroData& other) const;  // by fight power, then by id; the lower first

  static int NextLevelExp(int level);
  int NextLevelExp() const { return NextLevelExp(Level); }
  // Whether the player can do it now: raise the level, the stars, or the break level (or fit something towards it).
  bool CanUpgrade() const;
  bool CanEvolve() const;
  bool CanBreak() const;
  int MaxBreak() const;
  int GetCharacterCount() const;
  const std::vector<int>& GetCorpsItems() const { return mCorpsItems; }
  bool HasCorpsItem(int itemId) const;
  std::vector<int> GetPassiveSkills() const;

  std::shared_ptr<EquipmentData> GetEquipment(int itemId) const;
  std::shared_ptr<EquipmentData> GetEquipment(EquipmentData::Type type) const;
  const Equipments& GetAllEquipments() const { return mEquipments; }
  bool HasUpgradableEquipments() const;
  bool HasEvolvableEquipments() const;

  void UpdateSpar(int slot, std::shared_ptr<SparData> spar);
  void RemoveSparId(int slot);
  void UpdateBadgeLevel(int level, bool recompute);
  const Spars& SparsData() const { return mSparsData; }
  std::vector<std::shared_ptr<SparData>> GetSpar() const;
  std::vector<std::int64_t> GetSparId() const;
  std::int64_t GetSparIdBySlot(int slot) const;  // 0: the slot is empty
  std::array<int, 4> GetSlotInfo() const;        // 1 where a slot is filled

  void UpdateAttributes();
  float StarFactor() const;
  int MainDamage() const;  // the main stat that feeds damage
  int GetCriticalDamage() const { return CriticalDamage; }
  void PrintUpdateAttributesLog() const;  // the computation step by step, for the debug log

 private:
  template <class Fields, class Values>
  void Change(Fields fields, const Values& values);

  Equipments mEquipments;
  std::vector<int> mCorpsItems;
  Spars mSparsData;
};

}  // namespace state
