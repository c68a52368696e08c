// Skills that strengthen the caster's side for a while, each with its own choice of whom.
#include "battle/core/battle_object_manager.h"
#include "battle/hero_skills/group_choice.h"
#include "battle/hero_skills/hero_skills.h"
#include "battle/hero_skills/lasting_skill.h"
#include "battle/units/hero.h"
#include "data/tables/Effects.h"
#include "data/tables/Heroes.h"
#include "data/tables/Skill.h"

namespace battle {
namespace {

using namespace data::ERId;

// The troop of the hero with the most command deals more damage and takes less.
class DivinePower final : public LastingSkill {
 public:
  using LastingSkill::LastingSkill;

 private:
  void OnAction() override {
    using enum EAttributeType;
    const UnitGroup& troop = FindTarget();
    for (Unit* const unit : troop.UnitList()) {
      AddPercentage(*unit, MadeDamage, -Share(mProtectionPercent));
      AddPercentage(*unit, Damage, mDamageShare);
    }
    ShowChange(Change::Buff, {.first = Percent(Damage, mShownDamagePercent),
                              .second = Percent(MadeDamage, -mProtectionPercent),
                              .mapPos = troop.Center});
    PlayEffect({.rid = EFFECT_DIVINE_POWER, .mapPos = troop.CalculateCharacterCenter()});
  }

  const UnitGroup& FindTarget() const {
    std::vector<UnitGroup*> troops = LivingTroops(Caller.Side);
    std::erase_if(troops, [](const UnitGroup* troop) { return !troop->Hero; });
    const auto command = [](const UnitGroup* troop) { return data::HeroesCsvData::Cmd_Base(troop->Hero->RID); };
    return troops.empty() ? TroopOf(Caller) : **std::ranges::max_element(troops, {}, command);
  }

  const FInt mDamageShare = Config.Percent("AttackDamageFactor");
  const int mShownDamagePercent = Config.Int("IncreaseAttackDamagePercentage");
  const int mProtectionPercent = Config.Int("DecreaseDamageMadePercentage");
};

// The caster grows: he hits harder, faster, and everybody before him.
class RageOfTitan final : public LastingSkill {
 public:
  using LastingSkill::LastingSkill;

 private:
  void OnAction() override {
    using enum EAttributeType;
    AddConstant(Caller, Damage, mExtraDamage);
    AddPercentage(Caller, AttackSpeed, -Share(mHastePercent));
    AddState(Caller, EUnitStateModiferType::SprayAttack);
    ShowChange(Change::Buff, {.first = Percent(AttackSpeed, mHastePercent),
                              .second = Points(Damage, mExtraDamage),
                              .mapPos = Caller.MapPos()});
    Show(cue::Camera{cue::CameraJolt::ShakeWeak});
  }

  const int mHastePercent = Parameter1();
  const int mExtraDamage = Parameter2();
};

// Hastens each troop that has a large enough share of its members around the caster. For his own, one is enough.
class SprintMarch final : public LastingSkill {
 public:
  using LastingSkill::LastingSkill;

 private:
  void OnAction() override {
    std::vector<const UnitGroup*> troopOfEachUnit;
    BattleObjectManager::FindAllUnit(Caller.MapPos(), 0, mRadius, TargetSide, EUnitFlag::All,
                                     [&](Unit& unit) { troopOfEachUnit.push_back(unit.UnitGroup()); });
    for (const UnitGroup* const troop : LivingTroops(TargetSide)) {
      const FInt inside = std::ranges::count(troopOfEachUnit, troop);
      if (inside == 0 || (troop != Caller.Group && inside / troop->MemberNum() < mLeastShare)) continue;
      for (Unit* const unit : troop->UnitList()) AddPercentage(*unit, EAttributeType::MoveSpeed, mSpeedShare);
    }
    PlayEffect({.rid = EFFECT_KNIGHT_RAGE, .mapPos = Caller.MapPos()});
  }

  const FInt mSpeedShare = Config.Percent("IncreaseMoveSpeedPercentage");
  const FInt mRadius = Config.Number("AffectRadius");
  const FInt mLeastShare = Config.Percent("RationToAffect");
};

// Hastens the steps and the attacks of the riders that have gathered about the caster's troop.
class KnightRage final : public LastingSkill {
 public:
  using LastingSkill::LastingSkill;

 private:
  void OnAction() override {
    using enum EAttributeType;
    const FVector2 center = TroopOf(Caller).CalculateCharactersAndHeroCenter();
    for (const UnitGroup* const troop : LivingTroops(Caller.Side)) {
      if (troop->ArmyType != EArmyType::Rider || !HasGathered(*troop, center)) continue;
      for (Unit* const unit : troop->UnitList()) {
        AddPercentage(*unit, MoveSpeed, Share(mSpeedPercent));
        AddPercentage(*unit, AttackSpeed, -Share(mHastePercent));
      }
      ShowChange(Change::Buff, {.first = Percent(MoveSpeed, mSpeedPercent),
                                .second = Percent(AttackSpeed, mHastePercent),
                                .mapPos = troop->Center});
    }
    PlayEffect({.rid = EFFECT_KNIGHT_RAGE, .mapPos = Caller.MapPos()});
  }

  bool HasGathered(const UnitGroup& troop, FVector2 center) const {
    const auto isNear = [&](const Unit* unit) { return (unit->MapPos() - center).Magnitude() <= mRadius; };
    return FInt(std::ranges::count_if(troop.UnitList(), isNear)) / troop.MemberNum() > 0.3_fi;
  }

  const int mSpeedPercent = Config.Int("IncreaseMoveSpeedPercentage");
  const int mHastePercent = Config.Int("IncreaseAttackSpeedPercentage");
  const FInt mRadius = Config.Number("AffectedRadius");
};

// Links the weakest troop and the strongest to each other. A troop that is alone gets a link to nobody.
class SoulLink final : public LastingSkill {
 public:
  SoulLink(int rid, Unit& caller) : LastingSkill(rid, caller, "Duration") {}

 private:
  void OnAction() override {
    const std::vector<UnitGroup*> troops = TroopsWeakestFirst(Caller.Side);
    if (troops.size() == 1) Link(*troops.front(), 0);
    if (troops.size() < 2) return;
    Link(*troops.front(), troops.back()->Id);
    Link(*troops.back(), troops.front()->Id);
  }

  // The state gets no skill, so the damage that it passes on counts as no skill's and no group's.
  void Link(const UnitGroup& troop, int partnerId) const {
    for (Unit* const unit : troop.UnitList())
      unit->StateBuff.AddModifier(EUnitStateModiferType::SoulLink, mDuration, partnerId, nullptr);
    PlayEffect({.rid = EFFECT_TOUCH_OF_HOLY_SPRITE, .mapPos = troop.MapPos()});
  }
};

}  // namespace

void AddBuffs(SkillTable& table) {
  table.Add<DivinePower>(SKILL_DIVINE_POWER);
  table.Add<RageOfTitan>(SKILL_RAGE_OF_TITAN, SKILL_HUGE_STONE);
  table.Add<SprintMarch>(SKILL_SPRINT_MARCH);
  table.Add<KnightRage>(SKILL_KNIGHT_RAGE);
  table.Add<SoulLink>(SKILL_SOUL_LINK);
}

}  // namespace battle
