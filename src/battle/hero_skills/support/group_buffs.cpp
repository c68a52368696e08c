// Skills that strengthen the caster's troop and the troops nearest to it, by the percentage of the skill's level.
#include "battle/hero_skills/group_choice.h"
#include "battle/hero_skills/hero_skills.h"
#include "battle/hero_skills/lasting_skill.h"
#include "data/tables/Effects.h"
#include "data/tables/Skill.h"

namespace battle {
namespace {

using namespace data::ERId;

// The troops are chosen when the skill is made. One that has died by the action still gets its text and its effect.
class GroupBuff : public LastingSkill {
 protected:
  // What sets one skill of this family apart, besides the attributes it changes. otherTroops does
  // not count the caster's own troop, so 1 strengthens at most two troops and 2 at most three.
  struct Kind {
    std::size_t otherTroops;
    int unitEffect;  // follows each unit while the buff lasts
    int troopEffect;
  };
  GroupBuff(int rid, Unit& caller, Kind kind) : LastingSkill(rid, caller), mKind(kind) {}

  // Runs once for each unit on a chosen troop's list at the action, so a subclass only adds its
  // modifiers here and leaves the choice of troops to the base.
  virtual void Strengthen(Unit& unit) = 0;
  virtual void ShowBuffText(FVector2 /*mapPos*/) const {}

  // Goes through Share for the modifiers, but unconverted into the texts.
  const int mPercent = Parameter1();

 private:
  void OnCreate() final {
    UnitGroup& own = TroopOf(Caller);
    std::vector<UnitGroup*> others = LivingTroops(Caller.Side);
    // The own troop would otherwise compete for a place among the others, and be strengthened
    // twice, since it is put back below.
    std::erase(others, &own);
    // Squared distances give the same order as real ones without a root. The stable sort leaves
    // troops at equal distance in the order in which LivingTroops lists them.
    std::ranges::stable_sort(others, {},
                             [&](const UnitGroup* troop) { return (troop->MapPos() - own.Center).SqrMagnitude(); });
    mTroops = FirstTroops(std::move(others), mKind.otherTroops);
    // The own troop goes in whatever the search found, so a caster with no other troop on his side
    // still strengthens his own.
    mTroops.insert(mTroops.begin(), &own);
  }

  void OnAction() final {
    for (const UnitGroup* const troop : mTroops) {
      for (Unit* const unit : troop->UnitList()) {
        Strengthen(*unit);
        // The effect gets the skill's duration as its life time, so that it ends along with the
        // buff.
        PlayEffect(
            {.rid = mKind.unitEffect, .mapPos = unit->MapPos(), .follow = unit, .liveTime = mDuration.ToFloat()});
      }
      ShowBuffText(troop->Center);
      PlayEffect({.rid = mKind.troopEffect, .mapPos = troop->Center});
    }
  }

  const Kind mKind;
  std::vector<UnitGroup*> mTroops;
};

class Bloodthirsty final : public GroupBuff {
 public:
  Bloodthirsty(int rid, Unit& caller) : GroupBuff(rid, caller, {1, EFFECT_BLOODTHIRSTY_HALL, EFFECT_BLOODTHIRSTY}) {}

 private:
  void Strengthen(Unit& unit) override {
    AddPercentage(unit, EAttributeType::MoveSpeed, Share(mPercent));
    // A lower AttackSpeed value means faster attacks, hence the minus. With mPercent at 20 the
    // modifier is -Share(20), while the text below announces a plus of 20.
    AddPercentage(unit, EAttributeType::AttackSpeed, -Share(mPercent));
  }
  void ShowBuffText(FVector2 mapPos) const override {
    ShowChange(Change::Buff, {.first = Percent(EAttributeType::MoveSpeed, mPercent),
                              .second = Percent(EAttributeType::AttackSpeed, mPercent),
                              .mapPos = mapPos});
  }
};

class RageOfDragon final : public GroupBuff {
 public:
  RageOfDragon(int rid, Unit& caller)
      : GroupBuff(rid, caller, {1, EFFECT_RAGE_OF_DRAGON_BUFF, EFFECT_RAGE_OF_DRAGON}) {}

 private:
  // Both defences grow in proportion to the unit's own values, unlike ManaShield, which adds fixed
  // points.
  void Strengthen(Unit& unit) override {
    AddPercentage(unit, EAttributeType::MagicDef, Share(mPercent));
    AddPercentage(unit, EAttributeType::Armor, Share(mPercent));
  }
  void ShowBuffText(FVector2 mapPos) const override {
    ShowChange(Change::Buff, {.first = Percent(EAttributeType::MagicDef, mPercent),
                              .second = Percent(EAttributeType::Armor, mPercent),
                              .mapPos = mapPos,
                              .delay = 0.4f});
  }
};

// Leaves ShowBuffText as the empty default, so only the effects tell the player about this buff.
class WolfBloodthirsty final : public GroupBuff {
 public:
  WolfBloodthirsty(int rid, Unit& caller)
      : GroupBuff(rid, caller, {1, EFFECT_WOLF_BLOODTHIRSTY_BUFF, EFFECT_WOLF_BLOODTHIRSTY}) {}

 private:
  void Strengthen(Unit& unit) override { AddState(unit, EUnitStateModiferType::HealthSteal, Share(mPercent)); }
};

class PowerOfBarbarian final : public GroupBuff {
 public:
  PowerOfBarbarian(int rid, Unit& caller)
      : GroupBuff(rid, caller, {2, EFFECT_POWER_OF_BARBARIAN_BUFF, EFFECT_POWER_OF_BARBARIAN}) {}

 private:
  void Strengthen(Unit& unit) override { AddPercentage(unit, EAttributeType::Damage, Share(mPercent)); }
  void ShowBuffText(FVector2 mapPos) const override {
    ShowChange(Change::Buff, {.first = Percent(EAttributeType::Damage, mPercent), .mapPos = mapPos, .delay = 0.4f});
  }
};

}  // namespace

void AddGroupBuffs(SkillTable& table) {
  table.Add<Bloodthirsty>(SKILL_BLOODTHIRSTY);
  table.Add<RageOfDragon>(SKILL_RAGE_OF_DRAGON);
  table.Add<WolfBloodthirsty>(SKILL_WOLF_BLOODTHIRSTY);
  table.Add<PowerOfBarbarian>(SKILL_POWER_OF_BARBARIAN);
}

}  // namespace battle
