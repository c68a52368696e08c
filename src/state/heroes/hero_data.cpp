/*
 * Builds a hero from its Init and table row, changes it, and tells what the player can do with it
 * next. The constructor attaches troop and equipment before it calls UpdateAttributes(), so that
 * the numbers are computed for a complete hero. The level, star, break and equipment setters check
 * their arguments first, then go through Change(), which assigns, recomputes and rolls back on
 * failure. CanUpgrade(), CanEvolve() and CanBreak() compare table costs with what the player owns
 * and change nothing. Star and Break serve directly as indexes into cost columns, while a hero
 * level is reduced by one first.
 */
#include "state/heroes/hero_data.h"

#include <algorithm>
#include <stdexcept>
#include <string_view>

#include "data/localisation.h"
#include "data/tables/Equipment.h"
#include "data/tables/Exp.h"
#include "data/tables/HeroEvolve.h"
#include "data/tables/Heroes.h"
#include "state/data_helper.h"
#include "state/each.h"
#include "state/game_data.h"
#include "state/heroes/fight_power.h"

namespace state {
namespace {

HeroData::HeroType TypeOf(const data::HeroesRecord& row) {
  // The order must match HeroType, because the index becomes the enum value: "Strength" is found
  // at 2 and gives HeroType::Strength.
  static constexpr std::string_view Names[] = {"None", "Command", "Strength", "Intelligence"};
  auto name = std::ranges::find(Names, row.HeroType);
  if (name == std::end(Names)) throw std::runtime_error("Heroes: no hero type is called " + row.HeroType);
  return HeroData::HeroType(name - Names);
}

}  // namespace

HeroData::HeroData(Init init)
    : Id(init.id),
      Level(init.level),
      Exp(init.exp),
      Star(init.star),
      Break(init.breakLevel),
      BadgeLevel(init.badgeLevel),
      mEquipments(std::move(init.equipments)),
      mCorpsItems(std::move(init.corpsItems)),
      mSparsData(std::move(init.spars)) {
  const data::HeroesRecord& row = data::HeroesCsvData::At(Id);
  SkillId = row.Skill;
  Type = TypeOf(row);
  const int characterId = init.characterId > 0 ? init.characterId : row.CharacterType;
  if (characterId > 0) Character = std::make_shared<CharacterData>(characterId, this, std::move(init.skillTree));
  // A plain back pointer, so the pieces do not keep the hero alive.
  for (const auto& equipment : mEquipments) equipment->Hero = this;
  UpdateAttributes();
}

int HeroData::CheckHeroLevel(std::int64_t level) {
  // The length of the table is the level cap; with 80 rows, 80 passes and 81 throws.
  return CheckRange("hero level", level, 1, std::ssize(data::ExpCsvData::Data));
}

std::string HeroData::Name() const { return data::Loc::Str(data::HeroesCsvData::NameKey(Id)); }

// Assigns `values` to the tied `fields` and computes the attributes. If that fails, the old values come back.
template <class Fields, class Values>
void HeroData::Change(Fields fields, const Values& values) {
  // `fields` is a tuple of references, but Values holds plain values, so this makes a real copy.
  // Assigning to `fields` then writes through to the members.
  const Values before = fields;
  fields = values;
  try {
    UpdateAttributes();
  } catch (...) {
    fields = before;
    // The failed computation may have replaced some numbers already, so they are computed again
    // from the restored fields before the error goes on to the caller.
    UpdateAttributes();
    throw;
  }
}

void HeroData::SetLevelAndExp(std::int64_t level, std::int64_t exp) {
  Change(std::tie(Level, Exp), std::tuple(CheckHeroLevel(level), CheckExp(exp)));
}

void HeroData::SetStar(std::int64_t star) { Change(std::tie(Star), std::tuple(CheckLevel(star))); }

void HeroData::SetBreak(std::int64_t breakLevel) { Change(std::tie(Break), std::tuple(CheckLevel(breakLevel))); }

void HeroData::SetCorpsItems(std::vector<int> items) { Change(std::tie(mCorpsItems), std::tuple(std::move(items))); }

void HeroData::SetEquipment(EquipmentData& piece, std::int64_t level, std::int64_t evolve) {
  // Both numbers are checked before the piece is touched. This hero alone recomputes; a clone that
  // shares the piece keeps its numbers until its own update.
  Change(std::tie(piece.Level, piece.Evolve), std::tuple(CheckLevel(level), CheckLevel(evolve)));
}

std::strong_ordering HeroData::CompareTo(const HeroData& other) const {
  // The id breaks ties, so that two different heroes of equal power still have a fixed order.
  const auto rank = [](const HeroData& hero) {
    return std::pair(FightPowerHelper::CalculateHeroFightPower(hero), hero.Id);
  };
  return rank(*this) <=> rank(other);
}

std::shared_ptr<HeroData> HeroData::Clone() const {
  auto clone = std::make_shared<HeroData>(*this);
  if (Character) {
    // Copying the hero copies just the pointer to the troop, which would still belong to the
    // original. The clone gets a troop of its own, tied to itself.
    clone->Character = std::make_shared<CharacterData>(*Character);
    clone->Character->SetHero(clone.get());
  }
  return clone;
}

// Level 1 reads entry 0.
int HeroData::NextLevelExp(int level) { return data::ExpCsvData::HeroEXP(level - 1); }

bool HeroData::CanUpgrade() const {
  // Experience already gained counts towards the price: if the level takes 100 and Exp is 30, 70
  // battle souls are enough.
  return Level < GameData::Player.GetMaxHeroLevel() && GameData::Player.BattleSoul >= NextLevelExp() - Exp;
}

bool HeroData::CanEvolve() const {
  int evolveId = data::HeroesCsvData::EvolveId(Id);
  if (evolveId == 0) throw std::runtime_error(fmt::format("Can not find hero id {} in hero evolve csv", Id));
  const data::HeroEvolveRecord& row = data::HeroEvolveCsvData::At(evolveId);
  // Star is the index of the next step's cost: a hero with 2 stars reads the third entry. The size
  // test has to come first, since at() would throw for a hero with all his stars.
  return Star < std::ssize(row.HeroStar) && GameData::ItemCount(row.ItemCost1) >= row.ItemNum1.at(Star) &&
         GameData::ItemCount(row.ItemCost2.at(Star)) >= row.ItemNum2.at(Star);
}

// True if a piece of kit can be put on, or the hero wears all of them.
bool HeroData::CanBreak() const {
  // MaxBreak() is 0 without a troop, so such a hero leaves here before his break record is looked
  // up.
  if (Break >= MaxBreak()) return false;
  const data::CorpsBreakRecord& row = DataHelper::GetCorpsBreakRecord(Id);
  bool isComplete = true;
  for (const CorpsBreakSlot& slot : CorpsBreakSlots) {
    int item = (row.*slot.item).at(Break);
    // An id of 0 or less means that nothing is needed in this slot at this break level. Empty and
    // worn slots both leave isComplete true.
    if (item <= 0 || HasCorpsItem(item)) continue;
    if (GameData::ItemCount(item) >= (row.*slot.itemNum).at(Break)) return true;
    isComplete = false;
  }
  return isComplete;
}

int HeroData::MaxBreak() const {
  return Character ? static_cast<int>(DataHelper::GetCorpsBreakRecord(Id).CorpsBreak.size()) : 0;
}

int HeroData::GetCharacterCount() const {
  return Character ? DataHelper::GetCharacterCount(Id, Character->Id, Star) : 0;
}

std::shared_ptr<EquipmentData> HeroData::GetEquipment(int itemId) const {
  // The projection works on shared pointers because std::invoke dereferences them; a null entry is
  // therefore not allowed in mEquipments.
  auto piece = std::ranges::find(mEquipments, itemId, &EquipmentData::Id);
  return piece == mEquipments.end() ? nullptr : *piece;
}

std::shared_ptr<EquipmentData> HeroData::GetEquipment(EquipmentData::Type type) const {
  // Indexed by the value of EquipmentData::Type, so the order here must follow that enum.
  static constexpr std::string_view Names[] = {"Armor", "Boots", "Helmet", "Weapon"};
  auto piece = std::ranges::find(mEquipments, Names[static_cast<int>(type)],
                                 [](const auto& equipment) { return data::EquipmentCsvData::Type(equipment->Id); });
  return piece == mEquipments.end() ? nullptr : *piece;
}

bool HeroData::HasUpgradableEquipments() const {
  return std::ranges::any_of(mEquipments, [](const auto& piece) { return EquipmentHelper::CanUpgrade(*piece); });
}

bool HeroData::HasEvolvableEquipments() const {
  return std::ranges::any_of(mEquipments, [](const auto& piece) { return EquipmentHelper::CanEvolve(*piece); });
}

// Replaces whatever the slot held. `spar` must not be null, because GetSparId() and
// GetSparIdBySlot() dereference what they find.
void HeroData::UpdateSpar(int slot, std::shared_ptr<SparData> spar) {
  mSparsData.insert_or_assign(slot, std::move(spar));
  UpdateAttributes();
}

void HeroData::RemoveSparId(int slot) {
  mSparsData.erase(slot);
  UpdateAttributes();
}

// Without `recompute` the attributes still reflect the old level until the next
// UpdateAttributes().
void HeroData::UpdateBadgeLevel(int level, bool recompute) {
  if (recompute) {
    Change(std::tie(BadgeLevel), std::tuple(level));
  } else {
    BadgeLevel = level;
  }
}

std::vector<std::shared_ptr<SparData>> HeroData::GetSpar() const {
  std::vector<std::shared_ptr<SparData>> spars;
  for (const auto& [slot, spar] : mSparsData) spars.push_back(spar);
  return spars;
}

std::int64_t HeroData::GetSparIdBySlot(int slot) const {
  auto spar = mSparsData.find(slot);
  return spar == mSparsData.end() ? 0 : spar->second->Id;
}

std::array<int, 4> HeroData::GetSlotInfo() const {
  std::array<int, 4> filled{};
  // Slots count from 1 and the array from 0: spars in slots 1 and 3 give {1, 0, 1, 0}.
  for (int slot = 1; slot <= SparSlots; ++slot) filled[slot - 1] = mSparsData.contains(slot);
  return filled;
}

std::vector<std::int64_t> HeroData::GetSparId() const {
  std::vector<std::int64_t> ids;
  for (const auto& [slot, spar] : mSparsData) ids.push_back(spar->Id);
  return ids;
}

bool HeroData::HasCorpsItem(int itemId) const {
  return itemId > 0 && std::ranges::find(mCorpsItems, itemId) != mCorpsItems.end();
}

std::vector<int> HeroData::GetPassiveSkills() const {
  const data::HeroesRecord& row = data::HeroesCsvData::At(Id);
  std::vector<int> skills;
  for (std::size_t i = 0; i < row.BreakLevelUnlockPassiveSkill.size(); ++i) {
    // The two columns run in parallel. With unlock levels 0, 2 and 4, a hero at break level 2 has
    // the first two skills.
    if (row.BreakLevelUnlockPassiveSkill[i] <= Break) skills.push_back(row.PassiveSkill.at(i));
  }
  return skills;
}

}  // namespace state
