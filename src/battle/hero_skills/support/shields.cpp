// Skills that protect the caster or his side.
#include "battle/hero_skills/group_choice.h"
#include "battle/hero_skills/hero_skills.h"
#include "battle/hero_skills/lasting_skill.h"
#include "battle/skills/skill_helper.h"
#include "battle/state_walk.h"
#include "battle/units/unit_helper.h"
#include "core/time_clock.h"
#include "data/tables/Effects.h"
#include "data/tables/Sfx.h"
#include "data/tables/Skill.h"

namespace battle {
namespace {

using namespace data::ERId;

// The weakest troop is immune until the hits on it have used up a budget, or the time is over. The shield goes up when
// the skill is made, without waiting for the delay.
class HolyShield final : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;
  bool IsFinished() const override { return !mTroop || mTroop->IsDead() || mTimeLeft <= 0 || mBudget < 1; }

  // An interrupted skill no longer counts hits, and leaves the immunity to run out by itself.
  void Deinit() override {
    for (Unit* const unit : mShielded) unit->OnHitEvent.Remove(this);
  }

  void Walk(StateWalk& walk) const override {
    BaseSkill::Walk(walk);
    walk("timeLeft", mTimeLeft);
    walk("budget", mBudget);
  }

 private:
  static constexpr FInt Reach = 200;
  static constexpr FInt LongestImmunity = 15;  // seconds, whatever the settings say

  void OnCreate() override {
    FInt lowest = 1;
    SkillHelper::FindUnitGroupTargets(*this, Caller.MapPos(), Reach, [&](const UnitGroup& troop) {
      const FInt share = troop.CalcCurHPPercentage(true);
      if (share > lowest) return;  // so the last of equals wins
      lowest = share;
      mTroop = &troop;
    });
    if (!mTroop) return;
    mShielded = mTroop->UnitList();
    for (Unit* const unit : mShielded) {
      unit->OnHitEvent.Add(this, [this](IDamageSource&, int points) { mBudget -= points; });
      unit->StateBuff.AddModifier(EUnitStateModiferType::AttackImmune, LongestImmunity, this);
    }
  }

  void OnUpdate() override {
    mTimeLeft -= core::TimeClock::DeltaTime;
    if (!IsFinished()) return;
    // This also ends an immunity that a unit had before.
    for (Unit* const unit : mShielded) unit->StateBuff.RemoveModifier(EUnitStateModiferType::AttackImmune);
  }

  void OnAction() override {}

  std::int64_t mBudget = Config.Int("MaxDamageAbsorb");  // damage points before any defence
  FInt mTimeLeft = Config.Number("MaxDurationSeconds");
  const UnitGroup* mTroop = nullptr;
  std::vector<Unit*> mShielded;
};

// Raises the magic defence of every friendly unit.
class ManaShield final : public LastingSkill {
 public:
  using LastingSkill::LastingSkill;

 private:
  void OnAction() override {
    for (const UnitGroup* const troop : LivingTroops(Caller.Side)) {
      for (Unit* const unit : troop->UnitList()) AddConstant(*unit, EAttributeType::MagicDef, mMagicDef);
      ShowChange(Change::Buff,
                 {.first = Points(EAttributeType::MagicDef, mMagicDef), .mapPos = troop->Center, .delay = 0.4f});
      PlayEffect({.rid = EFFECT_MANA_SHIELD, .mapPos = troop->Center});
    }
  }

  const int mMagicDef = Parameter1();
};

// The caster gets armour, and flames that burn the enemies around him.
class FlameShield final : public LastingSkill {
 public:
  FlameShield(int rid, Unit& caller) : LastingSkill(rid, caller) {
    // The state reads these two when it is added. Asking now makes a wrong file fail the cast.
    Config.Count("FlameDamageInterval");
    Config.Int("FlameDamageRadius");
  }

 private:
  void OnAction() override {
    AddState(Caller, EUnitStateModiferType::FlameShield);
    AddConstant(Caller, EAttributeType::Armor, mArmor);
    ShowChange(Change::Buff, {.first = Points(EAttributeType::Armor, mArmor), .mapPos = Caller.MapPos()});
  }

  const int mArmor = Parameter1();
};

// Every troop of heavy warriors raises its shields.
class CommandToShield final : public LastingSkill {
 public:
  CommandToShield(int rid, Unit& caller) : LastingSkill(rid, caller, "Duration") {}

 private:
  void OnAction() override {
    for (const UnitGroup* const troop : BattleGroupManager::FindUnitGroup(TargetSide)) {
      if (troop->CharacterType() != chara::HeavyWarrior) continue;
      for (Unit* const unit : troop->UnitList()) {
        PlayEffect({.rid = EFFECT_COMMAND_TO_SHIELD, .mapPos = unit->MapPos(), .follow = unit});
        AddPercentage(*unit, EAttributeType::Armor, mArmorShare);
      }
      ShowChange(Change::Buff, {.first = Points(EAttributeType::Armor, mArmorShare), .mapPos = troop->Center});
      Show(cue::Sound{SFX_SKILL_COMMAND_TO_SHIELD});
    }
  }

  const int mArmorShare = Parameter1();  // not in percent: 1 doubles the armour
};

// The caster is immune for a while, and heals.
class Tortoise final : public LastingSkill {
 public:
  Tortoise(int rid, Unit& caller) : LastingSkill(rid, caller, "ImmuneDuration") {}

 private:
  void OnAction() override {
    AddState(Caller, EUnitStateModiferType::AttackImmune);
    Caller.Cure(*this, CalculateSkillHealPoint());
    PlayEffect({.rid = EFFECT_TORTOISE, .mapPos = Caller.MapPos(), .follow = &Caller});
  }
};

}  // namespace

void AddShields(SkillTable& table) {
  table.Add<HolyShield>(SKILL_HOLY_SHIELD);
  table.Add<ManaShield>(SKILL_MANA_SHIELD);
  table.Add<FlameShield>(SKILL_FLAME_SHIELD);
  table.Add<CommandToShield>(SKILL_COMMAND_TO_SHIELD);
  table.Add<Tortoise>(SKILL_TORTOISE);
}

}  // namespace battle
