/*
 * Answers questions about a kind of unit by finding which table holds its record id and reading a
 * column of that row. TableOfRecord picks the table, ReadRecord hands the row to one of three
 * readers, and the public getters mostly just choose those readers. Bosses split their data: some
 * values stand in the boss's own row, others in the BossType row it points to. Heroes likewise
 * take their animation timings from a linked Animation row. The tower and housing getters skip
 * this dispatch and ask their one table directly.
 */
#include "battle/units/unit_helper.h"

#include <fmt/format.h>

#include <boost/describe/enum.hpp>
#include <stdexcept>

#include "battle/core/battle_helper.h"
#include "core/utils.h"
#include "data/tables/Animation.h"
#include "data/tables/Boss.h"
#include "data/tables/BossType.h"
#include "data/tables/Characters.h"
#include "data/tables/Heroes.h"
#include "data/tables/Towers.h"

// A function that reads the column `name` from a row of any table.
#define UNIT_COLUMN(name) [](const auto& row) -> const auto& { return row.name; }

namespace battle {

// Has to stand in the enum's own namespace, where Boost.Describe looks for it. An enumerator
// missing from the list would be unknown to code that goes through the description.
BOOST_DESCRIBE_ENUM(EDamageType, None, Physical, Magical)

namespace {

using data::BossCsvData;
using data::CharactersCsvData;
using data::HeroesCsvData;

// None for an id that no table holds.
EUnitTargetType TableOfRecord(int rid) {
  // The order counts only if an id stands in more than one table: the first that holds it wins.
  if (CharactersCsvData::RecordIdValue.contains(rid)) return EUnitTargetType::Troop;
  if (HeroesCsvData::RecordIdValue.contains(rid)) return EUnitTargetType::Hero;
  return BossCsvData::RecordIdValue.contains(rid) ? EUnitTargetType::Boss : EUnitTargetType::None;
}

// Hands the record's row to the reader for its table.
template <class T>
T ReadRecord(int rid, auto character, auto hero, auto boss) {
  // Only the reader for the matching table is called, but all three are compiled, so a column
  // named for a table must exist there. T may be a reference; then the reader must return a
  // reference into the row and not a temporary.
  switch (TableOfRecord(rid)) {
    case EUnitTargetType::Troop:
      return T(character(CharactersCsvData::At(rid)));
    case EUnitTargetType::Hero:
      return T(hero(HeroesCsvData::At(rid)));
    case EUnitTargetType::Boss:
      return T(boss(BossCsvData::At(rid)));
    default:
      throw std::runtime_error(fmt::format("Can not handle rid {}", rid));
  }
}

// These make readers for ReadRecord: of a boss's row in BossType, of a hero's row in Animation, and of a fixed value.
auto OfBossType(auto column) {
  // The explicit return type keeps the result a reference into the BossType row, which
  // GetNormalAttackEffectId relies on.
  return [=](const data::BossRecord& boss) -> const auto& { return column(data::BossTypeCsvData::At(boss.BossType)); };
}
auto OfAnimation(auto column) {
  // Without such a return type this one returns a copy, so it does not suit a T that is a
  // reference.
  return [=](const data::HeroesRecord& hero) { return column(data::AnimationCsvData::At(hero.Animation)); };
}
// The value is held in the reader and returned as a copy; a T that is a reference would be left
// dangling.
auto Always(auto value) {
  return [=](const auto&) { return value; };
}

// A column that Characters, Heroes and BossType all have.
template <class T>
T ReadColumn(int rid, auto column) {
  // For a boss the column is read from BossType, so all bosses of one type share these values.
  return ReadRecord<T>(rid, column, column, OfBossType(column));
}

}  // namespace

EUnitTargetType UnitHelper::GetUnitTargetType(int rid) {
  const EUnitTargetType type = TableOfRecord(rid);
  if (type == EUnitTargetType::None) throw std::runtime_error("Unknow type");
  return type;
}

EUnitFlag UnitHelper::GetUnitFlag(int rid) {
  // Checked first so that an unknown id gets this message instead of the one from ReadRecord.
  if (TableOfRecord(rid) == EUnitTargetType::None)
    throw std::runtime_error(fmt::format("Can not handle rid value {}", rid));
  return IsRangedAttack(rid) ? EUnitFlag::Ranged : EUnitFlag::Melee;
}

EUnitFlag UnitHelper::GetChooseEnemyUnitFlag(int rid) {
  // The answer is the same for each table, yet going through ReadRecord still makes an unknown id
  // throw.
  const auto all = Always(EUnitFlag::All);
  return ReadRecord<EUnitFlag>(rid, all, all, all);
}

EArmyType UnitHelper::GetUnitArmyType(int rid) {
  return BattleHelper::ArmyTypeId2ArmyType(ReadRecord<int>(rid, UNIT_COLUMN(ArmyType), Always(0), Always(0)));
}

EDamageType UnitHelper::GetDamageType(int rid) {
  // The view points into the table's row or at a literal, so no text is copied. Heroes and bosses
  // have no such column read here; their fixed word takes the same path through the parser.
  const auto text = ReadRecord<std::string_view>(rid, UNIT_COLUMN(DamageType), Always("Physical"), Always("Physical"));
  return core::Utils::ParseEnum(text, EDamageType::Physical);
}

const std::string& UnitHelper::GetName(int rid) {
  // A boss's name comes from its own row, so two bosses of one type can be named differently.
  return ReadRecord<const std::string&>(rid, UNIT_COLUMN(Name), UNIT_COLUMN(Name), UNIT_COLUMN(Name));
}

bool UnitHelper::GetIsBoss(int rid) { return ReadRecord<bool>(rid, Always(false), Always(false), Always(true)); }
bool UnitHelper::IsRangedAttack(int rid) { return ReadColumn<bool>(rid, UNIT_COLUMN(IsRanged)); }
int UnitHelper::GetSkillType(int rid) {
  return ReadRecord<int>(rid, UNIT_COLUMN(Skill), UNIT_COLUMN(Skill), Always(0));
}
int UnitHelper::GetProjectile(int rid) { return ReadColumn<int>(rid, UNIT_COLUMN(Projectile)); }

int UnitHelper::GetMaxHitPoint(int rid) {
  // Read from the boss's own row, as are damage, armour and magic defence, so bosses of one type
  // can differ in strength while ReadColumn gives them the same speed and size.
  return ReadRecord<int>(rid, UNIT_COLUMN(Hitpoints), Always(300), UNIT_COLUMN(Hitpoints));
}
int UnitHelper::GetDamage(int rid) {
  return ReadRecord<int>(rid, UNIT_COLUMN(Damage), Always(10), UNIT_COLUMN(Damage));
}
int UnitHelper::GetArmor(int rid) { return ReadRecord<int>(rid, UNIT_COLUMN(Armor), Always(10), UNIT_COLUMN(Armor)); }
int UnitHelper::GetMagicDef(int rid) {
  return ReadRecord<int>(rid, UNIT_COLUMN(MagicDef), Always(10), UNIT_COLUMN(MagicDef));
}

FInt UnitHelper::GetMoveSpeed(int rid) { return ReadColumn<FInt>(rid, UNIT_COLUMN(Speed)); }
core::Decimal UnitHelper::GetAttackRadius(int rid) { return ReadColumn<core::Decimal>(rid, UNIT_COLUMN(AttackRadius)); }
FInt UnitHelper::GetAttackSpeed(int rid) { return ReadColumn<FInt>(rid, UNIT_COLUMN(AttackSpeed)); }
FInt UnitHelper::GetDamageRadius(int rid) { return ReadColumn<FInt>(rid, UNIT_COLUMN(DamageRadius)); }
FInt UnitHelper::GetColliderRadius(int rid) { return ReadColumn<FInt>(rid, UNIT_COLUMN(ColliderRadius)); }
FInt UnitHelper::GetPerceptionRadius(int rid) { return ReadColumn<FInt>(rid, UNIT_COLUMN(PerceptionRadius)); }
FInt UnitHelper::GetHeight(int rid) { return ReadColumn<FInt>(rid, UNIT_COLUMN(Height)); }
FInt UnitHelper::GetSteeringForce(int rid) { return ReadColumn<FInt>(rid, UNIT_COLUMN(SteeringForce)); }
FInt UnitHelper::GetMaxSteeringForce(int rid) { return ReadColumn<FInt>(rid, UNIT_COLUMN(MaxSteeringForce)); }

FInt UnitHelper::GetMoveSpeedAccele(int rid) {
  return ReadRecord<FInt>(rid, UNIT_COLUMN(AccSpeed), Always(0), OfBossType(UNIT_COLUMN(AccSpeed)));
}

FInt UnitHelper::GetFormationSpaceX(int rid) {
  // Heroes have a single FormationSpace, which serves for both X and Y.
  return ReadRecord<FInt>(rid, UNIT_COLUMN(FormationSpaceX), UNIT_COLUMN(FormationSpace),
                          OfBossType(UNIT_COLUMN(FormationSpaceX)));
}

FInt UnitHelper::GetFormationSpaceY(int rid) {
  return ReadRecord<FInt>(rid, UNIT_COLUMN(FormationSpaceY), UNIT_COLUMN(FormationSpace),
                          OfBossType(UNIT_COLUMN(FormationSpaceY)));
}

std::vector<int> UnitHelper::GetTotalAttackAnimationFrame(int rid) {
  const auto frames = UNIT_COLUMN(TotalAttackFrame);
  // Heroes that share an Animation row share these timings. The result is a copy, so a caller may
  // change it freely.
  return ReadRecord<std::vector<int>>(rid, frames, OfAnimation(frames), OfBossType(frames));
}

std::vector<int> UnitHelper::GetAttackAnimationDamageFrame(int rid) {
  const auto frames = UNIT_COLUMN(AttackFrame);
  return ReadRecord<std::vector<int>>(rid, frames, OfAnimation(frames), OfBossType(frames));
}

int UnitHelper::GetTotalSkillAnimationFrame(int rid) {
  return ReadRecord<int>(rid, UNIT_COLUMN(CastSkillTotalTick), OfAnimation(UNIT_COLUMN(CastSkillTotalTick)), Always(0));
}

int UnitHelper::GetSkillAnimationDamageFrame(int rid) {
  return ReadRecord<int>(rid, UNIT_COLUMN(CastSkillTick), OfAnimation(UNIT_COLUMN(CastSkillTick)), Always(0));
}

int UnitHelper::GetBeginSlowSkillAnimationFrame(int rid) {
  // Only heroes have a slow stretch; for characters and bosses both its begin and its end are 0.
  return ReadRecord<int>(rid, Always(0), OfAnimation(UNIT_COLUMN(CastSkillBeginSlowTick)), Always(0));
}

int UnitHelper::GetEndSlowSkillAnimationFrame(int rid) {
  return ReadRecord<int>(rid, Always(0), OfAnimation(UNIT_COLUMN(CastSkillEndSlowTick)), Always(0));
}

int UnitHelper::GetUnitDeadEffect(int rid) { return ReadColumn<int>(rid, UNIT_COLUMN(EffectDead)); }
int UnitHelper::GetAttackEffectId(int rid) { return ReadColumn<int>(rid, UNIT_COLUMN(EffectAttack)); }
int UnitHelper::GetSfxAttackStart(int rid) { return ReadColumn<int>(rid, UNIT_COLUMN(SFX_Attack_Start)); }
int UnitHelper::GetSfxAttackEnd(int rid) { return ReadColumn<int>(rid, UNIT_COLUMN(SFX_Attack_End)); }
int UnitHelper::GetDeadSfxRecordId(int rid) { return ReadColumn<int>(rid, UNIT_COLUMN(SFX_Dead)); }

const std::vector<int>& UnitHelper::GetNormalAttackEffectId(int rid) {
  // Returned by reference to spare a copy at each attack; it stays valid only as long as the table
  // keeps its row.
  return ReadColumn<const std::vector<int>&>(rid, UNIT_COLUMN(EffectNormalAttack));
}

int UnitHelper::GetHousingSpace(int rid) { return CharactersCsvData::HousingSpace(rid); }

std::vector<int> UnitHelper::GetTowerTotalAttackAnimationFrame(int rid) {
  return data::TowersCsvData::TotalAttackFrameArray(rid);
}

std::vector<int> UnitHelper::GetTowerAttackAnimationDamageFrame(int rid) {
  return data::TowersCsvData::AttackFrameArray(rid);
}

}  // namespace battle

#undef UNIT_COLUMN
