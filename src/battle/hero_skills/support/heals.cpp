// Skills that give hit points back to the caster's side. None revives the dead or repairs a tower.
#include "battle/hero_skills/group_choice.h"
#include "battle/hero_skills/hero_skills.h"
#include "battle/hero_skills/lasting_skill.h"
#include "battle/skills/skill_helper.h"
#include "battle/units/hero.h"
#include "data/tables/Effects.h"
#include "data/tables/Skill.h"

namespace battle {
namespace {

using namespace data::ERId;

// Heals the two troops that are weakest when the skill is made.
class WeakestTroopsHeal : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;

 private:
  virtual int HealPointFor(const Unit& unit) const = 0;

  void OnCreate() final { mTroops = FirstTroops(TroopsWeakestFirst(Caller.Side), 2); }

  void OnAction() final {
    for (const UnitGroup* const troop : mTroops) {
      for (Unit* const unit : troop->UnitList()) unit->Cure(*this, HealPointFor(*unit));
      PlayEffect({.rid = EFFECT_ACUPUNCTURE, .mapPos = troop->CalculateCharacterCenter()});
    }
  }

  std::vector<UnitGroup*> mTroops;
};

// Heals by a fixed amount, whatever the caster's level and magic.
class PrayHeal final : public WeakestTroopsHeal {
 public:
  using WeakestTroopsHeal::WeakestTroopsHeal;

 private:
  int HealPointFor(const Unit&) const override { return mHealPoint; }

  const int mHealPoint = Config.Int("HealPoint");
};

class Acupuncture final : public WeakestTroopsHeal {
 public:
  using WeakestTroopsHeal::WeakestTroopsHeal;

 private:
  int HealPointFor(const Unit& unit) const override {
    return unit.IsHero() ? (CalculateSkillHealPoint() * mHeroFactor).ToInt() : CalculateSkillHealPoint();
  }

  const FInt mHeroFactor = Config.Percent("HeroCureFactor");
};

// The troop of the weakest hero gets armour, and the skill's heal spread over the duration.
class TouchOfHolySpirte final : public LastingSkill {
 public:
  using LastingSkill::LastingSkill;

  // Returns the hit points of one tick. The state that the skill leaves on its units asks for them.
  int CalculateSkillHealPoint() const override {
    return ((CallerMagic * MagicalFactor + BasePoint + AdjustBasePoint) / mDuration * mInterval).ToInt();
  }

 private:
  void OnCreate() override { mTroop = TroopOfWeakestHero(Caller.Side); }

  void OnAction() override {
    if (!mTroop) return;
    for (Unit* const unit : mTroop->UnitList()) {
      AddPercentage(*unit, EAttributeType::Armor, Share(mArmorPercent));
      AddState(*unit, EUnitStateModiferType::Cure, mInterval);
    }
    PlayEffect({.rid = EFFECT_TOUCH_OF_HOLY_SPRITE, .mapPos = mTroop->Center});
    ShowChange(Change::Buff, {.first = Percent(EAttributeType::Armor, mArmorPercent), .mapPos = mTroop->Center});
  }

  const FInt mInterval = Config.Count("Interval");  // seconds
  const int mArmorPercent = Parameter1();
  const UnitGroup* mTroop = nullptr;
};

// Heals the friendly units whose body reaches into a circle.
class RingHeal : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;

 protected:
  void HealAround(FVector2 center, auto&& pointsFor) {
    BattleObjectManager::FindAllBattleObjectUsingCollider(center, 0, mRadius, Caller.Side, [&](BattleObject& ally) {
      if (ally.IsUnit()) ally.Cure(*this, pointsFor(ally));
    });
  }

 private:
  const FInt mRadius = Config.Number("HealRadius");
};

// Heals around the caster, who gets a share of his own.
class HealthRing final : public RingHeal {
 public:
  using RingHeal::RingHeal;

 private:
  void OnAction() override {
    const int points = CalculateSkillHealPoint();
    HealAround(Caller.MapPos(),
               [&](const BattleObject& ally) { return &ally == &Caller ? (points * mCallerFactor).ToInt() : points; });
    PlayEffect({.rid = EFFECT_HEALTH_RING, .mapPos = Caller.MapPos()});
  }

  const FInt mCallerFactor = Config.Percent("CallerCureFactor");
};

// Heals around the weakest hero. Heroes get a multiple.
class LightOfHill final : public RingHeal {
 public:
  using RingHeal::RingHeal;

 private:
  void OnAction() override {
    const UnitGroup* const troop = TroopOfWeakestHero(Caller.Side);
    if (!troop) return;
    const int points = CalculateSkillHealPoint();
    HealAround(troop->Hero->MapPos(),
               [&](const BattleObject& ally) { return ally.IsHero() ? mHeroMultiple * points : points; });
    PlayEffect({.rid = EFFECT_LIGHT_OF_HILL, .mapPos = troop->Center, .awayFromCamera = true});
  }

  const int mHeroMultiple = Config.Percent("HeroCureFactor").ToInt();  // only whole hundreds count
};

}  // namespace

void AddHeals(SkillTable& table) {
  table.Add<PrayHeal>(SKILL_PRAY_HEAL);
  table.Add<Acupuncture>(SKILL_ACUPUNCTURE);
  table.Add<TouchOfHolySpirte>(SKILL_TOUCH_OF_HOLY_SPIRTE);
  table.Add<HealthRing>(SKILL_HEALTH_RING);
  table.Add<LightOfHill>(SKILL_LIGHT_OF_HILL);
}

}  // namespace battle
