/*
 * Builds the timed effects that a unit can carry and says what each does while it lasts. Create
 * picks the class for a type, and the constructor applies what lasts: cleared masks, a tint, a
 * larger size, an effect or an event handler. OnDestroy takes the same thing back, so a change to
 * one needs a change to the other. In between, the store calls GameUpdate, which TickingState
 * turns into OnTick, and the hooks for hits, casts and damage. A state that wants to end sets its
 * Duration to 0 and leaves the removal to the store.
 */
#include "battle/states/unit_state.h"

#include "battle/core/battle_object_manager.h"
#include "battle/groups/battle_group_manager.h"
#include "battle/groups/unit_group.h"
#include "battle/skills/base_skill.h"
#include "battle/skills/damage_total.h"
#include "battle/states/abnormal_state.h"
#include "core/time_clock.h"
#include "data/tables/Effects.h"
#include "data/tables/Skill.h"

namespace battle {
namespace {

using StateType = EUnitStateModiferType;

EffectId PlayFollowingEffect(int rid, const Unit& unit) {
  return PlayEffect({.rid = rid, .mapPos = unit.MapPos(), .follow = &unit});
}

// States whose numbers must come from a skill are made through this check, so a missing skill
// throws before the state is built or has changed the unit.
BaseSkill& RequireSkill(BaseSkill* skill) {
  if (!skill) throw std::runtime_error("Skill source is null");
  return *skill;
}

// The unit takes no damage, and refuses every new modifier and state, this one included.
class UnitStateAttackImmnue final : public UnitStateModifier {
 public:
  // MaskAllows finds no bit of a real kind in None, so clearing the three masks is what refuses
  // newcomers. A second AttackImmune is refused too, and so cannot save the cleared masks as the
  // old ones.
  UnitStateAttackImmnue(Unit& unit, FInt duration, BaseSkill* skill)
      : UnitStateModifier(unit, StateType::AttackImmune, duration, skill),
        mOldStates(std::exchange(unit.ActiveModifierType, StateType::None)),
        mOldAttributes(std::exchange(unit.ActiveAttributeBuffType, EAttributeType::None)),
        mOldAbnormalStates(std::exchange(unit.ActiveAbnormalStateType, EUnitAbnormalStateKind::None)) {}

 private:
  void OnDestroy() override {
    TargetUnit.ActiveModifierType = mOldStates;
    TargetUnit.ActiveAttributeBuffType = mOldAttributes;
    TargetUnit.ActiveAbnormalStateType = mOldAbnormalStates;
  }

  StateType mOldStates;
  EAttributeType mOldAttributes;
  EUnitAbnormalStateKind mOldAbnormalStates;
};

// A state that acts whenever its timer has reached the interval, at most once a step. What is left over counts for the
// next time.
class TickingState : public UnitStateModifier {
 protected:
  struct Beat {
    FInt interval;   // seconds
    FInt headStart;  // what the timer shows at first
  };
  TickingState(Unit& unit, StateType type, FInt duration, BaseSkill* skill, Beat beat)
      : UnitStateModifier(unit, type, duration, skill), mInterval(beat.interval), mTimer(beat.headStart) {}
  virtual void OnTick() = 0;

 private:
  void GameUpdate() final {
    // Taking off the interval instead of zeroing the timer keeps the average beat right when the
    // steps do not divide it evenly. The timer is settled before OnTick, since a deadly tick can
    // end this very state.
    mTimer += core::TimeClock::DeltaTime;
    if (mTimer < mInterval) return;
    mTimer -= mInterval;
    OnTick();
  }

  FInt mInterval;
  FInt mTimer;
};

class UnitStatePoisionModifier final : public TickingState {
 public:
  // With an interval of 1.99 seconds, the fourth tick of an 8 second poison falls due at 7.96,
  // just before the end. The damage is worked out once here, so each tick asks for the same
  // points.
  UnitStatePoisionModifier(Unit& unit, FInt duration, BaseSkill& skill)
      : TickingState(unit, StateType::Poision, duration, &skill, {.interval = 1.99_fi}),
        mDamage(skill.CalculateSkillDamagePoint()) {
    Dye({0.361f, 0.211f, 1, 1});
  }

 private:
  void OnTick() override { TargetUnit.MadeDamage(*this, mDamage, false, true); }
  void OnDestroy() override { Dye({}); }
  void Dye(Tint tint) {
    TargetUnit.AbnormalColor = tint;
    TargetUnit.ChangeColor(tint);
  }

  int mDamage;
};

class UnitStateCureModifier final : public TickingState {
 public:
  // The timer starts at 2 seconds, so an interval of 2 heals in the first step, while one of 3
  // first heals after about a second.
  UnitStateCureModifier(Unit& unit, FInt duration, BaseSkill& skill, FInt interval)
      : TickingState(unit, StateType::Cure, duration, &skill, {.interval = interval, .headStart = 2}),
        mCurePoint(skill.CalculateSkillHealPoint()) {}

 private:
  void OnTick() override {
    TargetUnit.Cure(*this, mCurePoint);
    PlayEffect({.rid = data::ERId::EFFECT_CURE_CROSS, .mapPos = TargetUnit.MapPos(), .height = TargetUnit.Height});
  }

  int mCurePoint;
};

// Burns the enemies around the unit. Reach and beat are settings of the skill, so any other skill throws.
class UnitStateFlameShield final : public TickingState {
 public:
  // The setting counts tenths of a second: 20 gives a beat of 2 seconds. The head start brings the
  // first burn half a second forward, here to 1.5 seconds.
  UnitStateFlameShield(Unit& unit, FInt duration, BaseSkill& skill)
      : TickingState(unit, StateType::FlameShield, duration, &skill,
                     {.interval = skill.Config.Number("FlameDamageInterval") / 10, .headStart = 0.5_fi}),
        mRadius(skill.Config.Number("FlameDamageRadius")),
        mDamage(skill.CalculateSkillDamagePoint()),
        mEffect(PlayFollowingEffect(data::ERId::EFFECT_FLAME_SHILED, unit)) {}

 private:
  void OnTick() override {
    const auto burn = [this](BattleObject& victim) {
      victim.MadeDamage(*this, mDamage, false, true);
      PlayEffect({.rid = data::ERId::EFFECT_FLAME_SHILED_DAMAGED, .mapPos = victim.MapPos()});
    };
    BattleObjectManager::FindAllBattleObjectUsingCollider(TargetUnit.MapPos(), 0, mRadius, TargetUnit.EnemySide, burn);
  }
  void OnDestroy() override { Show(cue::StopEffect{mEffect}); }

  FInt mRadius;
  int mDamage;
  EffectId mEffect;
};

// The unit burns. The damage ignores its defences, and a cast ends the state.
class UnitStateIgnite final : public TickingState {
 public:
  UnitStateIgnite(Unit& unit, FInt duration, BaseSkill* skill, int damageWithoutSkill)
      : TickingState(unit, StateType::Ignite, duration, skill, {.interval = 0.99_fi}),
        mDamage(skill ? skill->CalculateSkillDamagePoint() : damageWithoutSkill),
        mEffect(PlayFollowingEffect(data::ERId::EFFECT_IGNITE, unit)) {}

 private:
  void OnTick() override { TargetUnit.MadeDamage(*this, mDamage, true, true); }
  // The next countdown takes the state below 0, and the store then skips its GameUpdate, so no
  // further tick follows the cast.
  void OnStartCastSkill() override { Duration = 0; }
  void OnDestroy() override { Show(cue::StopEffect{mEffect}); }

  int mDamage;
  EffectId mEffect;
};

// Below a fifth of its hit points the unit lights its fuse, once.
class UnitStateSuicide final : public UnitStateModifier {
 public:
  UnitStateSuicide(Unit& unit, FInt duration, BaseSkill* skill)
      : UnitStateModifier(unit, StateType::Suicide, duration, skill) {}

 private:
  void GameUpdate() override {
    if (mIsLit || TargetUnit.PercentargetHP() >= 0.2_fi) return;
    // Set first and left set, so a unit that is healed and sinks below a fifth again gets no
    // second SBUnitStateSuicide from here.
    mIsLit = true;
    TargetUnit.AddAbnormalState(Make<SBUnitStateSuicide>(TargetUnit, 3));
  }

  bool mIsLit = false;
};

// Each melee hit heals the unit by a share of its damage.
class UnitStateHealthSteal final : public UnitStateModifier {
 public:
  UnitStateHealthSteal(Unit& unit, FInt duration, BaseSkill* skill, FInt factor)
      : UnitStateModifier(unit, StateType::HealthSteal, duration, skill) {
    // The handler is stored under `this`, and OnDestroy removes it by the same key; left behind,
    // it would act for a state that has ended. It heals from the real damage: a factor of 0.5 and
    // a hit of 10 give 5.
    unit.OnAttackEvent.Add(this, [this, factor](BattleObject&, int, int realDamage) {
      TargetUnit.Cure(*this, (realDamage * factor).ToInt());
    });
  }

 private:
  void OnDestroy() override { TargetUnit.OnAttackEvent.Remove(this); }
};

// The unit grows, and each of its melee hits also strikes the other enemies before it.
class UnitStateSprayAttack final : public UnitStateModifier {
 public:
  UnitStateSprayAttack(Unit& unit, FInt duration, BaseSkill* skill)
      : UnitStateModifier(unit, StateType::SprayAttack, duration, skill),
        mEffect(PlayFollowingEffect(data::ERId::EFFECT_RAGE_OF_TITAN, unit)) {
    Show(cue::Scale{&unit, 1.4f});
  }

 private:
  void OnDoAttack(const BattleObject& target, int damagePoint, int realDamage) override;
  void OnDestroy() override {
    Show(cue::Scale{&TargetUnit, 1});
    Show(cue::StopEffect{mEffect});
  }

  EffectId mEffect;
};

void UnitStateSprayAttack::OnDoAttack(const BattleObject& target, int damagePoint, int realDamage) {
  Unit& unit = TargetUnit;
  // The cone reaches 4 beyond the unit's own collider and has an angle of 120 degrees. The query
  // below only gathers candidates, and the cone then decides which of them are struck, each with
  // 70 points for a hit of 100.
  const core::Sector cone(unit.MapPos(), unit.ColliderRadius() + 4, FInt::PI * 2 / 3, unit.Direction);
  const int points = (damagePoint * 0.7_fi).ToInt();
  // Starts from the damage already done to `target`, which the query skips, so that the text shows
  // the sum of the whole swing.
  int total = realDamage;
  BattleObjectManager::FindAllBattleObjectUsingCollider(unit.MapPos(), 0, 8, unit.EnemySide, [&](BattleObject& other) {
    if (&other != &target && cone.IsInSector(core::Circle{other.MapPos(), other.ColliderRadius()}))
      total += other.MadeDamage(unit, points, false, true);
  });
  const bool isRageOfTitan =
      Skill && (Skill->RID == data::ERId::SKILL_RAGE_OF_TITAN || Skill->RID == data::ERId::SKILL_HUGE_STONE);
  if (!isRageOfTitan) ShowDamageTotal(unit, TotalText::Skill, total, unit.MapPos(), 0.8f, unit.Height + 4);
}

// The members of a linked group take half of each hit on the unit, shared among them.
class UnitStateSoulLink final : public UnitStateModifier {
 public:
  UnitStateSoulLink(Unit& unit, FInt duration, BaseSkill* skill, int groupId)  // 0 links to none
      : UnitStateModifier(unit, StateType::SoulLink, duration, skill),
        mEffect(PlayFollowingEffect(data::ERId::EFFECT_RAGE_OF_TITAN, unit)) {
    if (BattleGroup* const group = BattleGroupManager::Find(groupId)) mLinkGroup = group->AsUnitGroup();
  }
  // Two links that point at each other would pass a hit back and forth.
  bool IsShared() const override { return false; }

 private:
  int ShareDamage(int damage) override;
  void PassOn(int damage);
  void OnDestroy() override { Show(cue::StopEffect{mEffect}); }

  UnitGroup* mLinkGroup = nullptr;
  EffectId mEffect;
};

// An odd point stays with the unit: of 15 damage, 7 are passed on and 8 remain. When the group is
// dead, the whole hit comes back and the state ends in the next step.
int UnitStateSoulLink::ShareDamage(int damage) {
  if (!mLinkGroup) return damage;
  if (mLinkGroup->IsDead()) {
    Duration = 0;
    return damage;
  }
  const int passedOn = damage / 2;
  PassOn(passedOn);
  return damage - passedOn;
}

// The remainder goes out one point at a time from the front of the list: 7 among 3 members gives
// 3, 2 and 2. With a single point the first member gets it and the others are skipped.
void UnitStateSoulLink::PassOn(int damage) {
  const int share = damage / mLinkGroup->MemberNum();
  int extra = damage % mLinkGroup->MemberNum();
  // The loop runs over a copy, as a member that dies from its share may leave the list meanwhile.
  for (Unit* const member : std::vector(mLinkGroup->UnitList())) {
    const int points = extra > 0 ? share + 1 : share;
    --extra;
    if (points > 0) member->MadeDamage(*this, points, true, true);
  }
}

}  // namespace

UnitStateModifier* UnitStateModifier::Create(Unit& target, StateType type, FInt duration, BaseSkill* skill,
                                             FInt param) {
  // The switch has no default, so a compiler can warn when a new type lacks a case. A value that
  // is no single type, such as 6 for Poision and Cure together, reaches the throw at the end.
  switch (type) {
    case StateType::AttackImmune:
      return Make<UnitStateAttackImmnue>(target, duration, skill);
    case StateType::Poision:
      return Make<UnitStatePoisionModifier>(target, duration, RequireSkill(skill));
    case StateType::Cure:
      return Make<UnitStateCureModifier>(target, duration, RequireSkill(skill), param);
    case StateType::FlameShield:
      return Make<UnitStateFlameShield>(target, duration, RequireSkill(skill));
    case StateType::SprayAttack:
      return Make<UnitStateSprayAttack>(target, duration, skill);
    case StateType::HealthSteal:
      return Make<UnitStateHealthSteal>(target, duration, skill, param);
    case StateType::SoulLink:
      return Make<UnitStateSoulLink>(target, duration, skill, param.ToInt());
    case StateType::Suicide:
      return Make<UnitStateSuicide>(target, duration, skill);
    case StateType::Ignite:
      return Make<UnitStateIgnite>(target, duration, skill, param.ToInt());
    case StateType::ManaShield:
    case StateType::BossWeak:
      return Make<UnitStateModifier>(target, type, duration, skill);
    case StateType::None:
      throw std::runtime_error("can not handle type None");
    case StateType::All:
      throw std::runtime_error("can not handle type All");
  }
  throw std::runtime_error("can not handle type " + std::to_string(static_cast<int>(type)));
}

int UnitStateModifier::CalculateDamagePoint(BattleObject& target, int attackPoint, bool& isCritical) {
  return RequireSkill(Skill).CalculateDamagePoint(target, attackPoint, isCritical);
}
FVector2 UnitStateModifier::SpecPos() const { return TargetUnit.MapPos(); }
EDamageType UnitStateModifier::GetDamageType() const { return Skill ? Skill->DamageType : EDamageType::Physical; }
const BattleGroup* UnitStateModifier::GetGroup() const { return Skill ? Skill->GetGroup() : nullptr; }

}  // namespace battle
