/*
 * Works out what the blows of the bear and the cub do, and which skill each uses next. After the
 * opening leap, NextSkill looks at the skill that came before and makes the next one, which does
 * its work in DoDamage or OnLand once its blow is due. Both bosses run through the same unit class
 * and partly the same skills, so the shared code picks its effects by BossType at the moment it
 * plays them. Draws come from the Sync generator, so an added, dropped or reordered draw shifts
 * the results of later ones.
 */
#include "battle/bosses/kinds/ice_bear.h"

#include "battle/core/battle_object_manager.h"
#include "battle/groups/unit_group.h"
#include "battle/projectiles/projectile_emitter.h"
#include "battle/states/buff_sources.h"
#include "battle/units/unit_helper.h"
#include "core/ordered_map.h"
#include "data/tables/BattleText.h"
#include "data/tables/BossSkill.h"
#include "data/tables/BossType.h"
#include "data/tables/Effects.h"
#include "data/tables/Projectiles.h"
#include "data/tables/Sfx.h"
#include "data/tables/texts_battle.h"

namespace battle {

using namespace data::ERId;

namespace {

struct BearEffects {
  int attack1, attack2, jump, shake;
};

BearEffects EffectsOfBear(const Boss& bear) {
  if (bear.BossType == BOSS_TYPE_ICE_BEAR_SON)
    return {EFFECT_ICE_BEAR_SON_ATTACK1, EFFECT_ICE_BEAR_SON_ATTACK2, EFFECT_ICE_BEAR_SON_JUMP,
            EFFECT_ICE_BEAR_SON_EARTHQUARE};
  return {EFFECT_ICE_BEAR_ATTACK1, EFFECT_ICE_BEAR_ATTACK2, EFFECT_ICE_BEAR_JUMP, EFFECT_ICE_BEAR_EARTHQUARE};
}

}  // namespace

void IceBear::OnInit(ETeamSide side, int id, FVector2 mapPos, FVector2 direction) {
  Boss::OnInit(side, id, mapPos, direction);
  // Set after the base call, so that this value stands whatever the base has set.
  ActiveAbnormalStateType = EUnitAbnormalStateKind::All;
}

FInt IceBear::GetAttackDamageBuffer(const BattleObject& target) const {
  // A hero counts by the character type of the unit group he belongs to, not by his own RID.
  // Without such a group, and for plain units, the RID decides. With a base value of 0, a heavy
  // target gives -0.3.
  const battle::UnitGroup* const led = target.IsHero() && target.Group ? target.Group->AsUnitGroup() : nullptr;
  const bool isHeavy = (led ? led->CharacterType() : target.RID) == chara::HeavyWarrior;
  return Boss::GetAttackDamageBuffer(target) - (isHeavy ? 0.3_fi : FInt());
}

void IceBear::OnDoAttack(int attackIndex, BattleObject& target, FVector2 attackPosition, int damagePoint,
                         int realDamage) {
  Boss::OnDoAttack(attackIndex, target, attackPosition, damagePoint, realDamage);
  if (attackIndex == 0) {
    PlayEffect({.rid = EffectsOfBear(*this).attack1, .mapPos = attackPosition});
    Show(cue::Sound{.rid = SFX_DRAGON_ATTACK1_A, .variants = 2});
    return;
  }
  // The splash reaches 4 around the attack position and leaves out the target, which is not to be
  // hit by it on top of the attack itself. The others take the drawn damagePoint, not realDamage.
  BattleObjectManager::FindAllUnit(attackPosition, 0, 4, EnemySide, EUnitFlag::All, [&](Unit& victim) {
    if (&victim != &target) victim.MadeDamage(*this, damagePoint, false, true);
  });
  PlayEffect({.rid = EffectsOfBear(*this).attack2, .mapPos = attackPosition, .direction = Direction});
  Show(cue::Sound{.rid = SFX_DRAGON_ATTACK2_A, .variants = 2});
}

BossSkillAction* IceBearRoutine::OpeningSkill(BattleObject& target) {
  return New<IceBearSkillJumpAction>(target.MapPos());
}

BossSkillAction* IceBearRoutine::SnowBallOrShake() {
  // The upper bound is exclusive: of the draws 0 to 9, the three from 7 to 9 give a shake and the
  // other seven go on to a snowball.
  if (core::SyncRandom::Sync.Range(0, 10) > 6) return New<IceBearSkillShakeAction>();
  std::vector<Unit*> targets = EnemyHeroesNearby();
  if (targets.empty()) targets = EnemiesNearby();
  if (targets.empty()) return New<IceBearSkillShakeAction>();
  const int index = core::SyncRandom::Sync.Range(0, static_cast<int>(targets.size()));
  return New<IceBearSkillSnowBallAction>(*targets[index]);
}

BossSkillAction* IceBearAttackGroupAction::NextSkill() {
  // A flag is needed because a drawn shake and the shake after a roar look the same to
  // LastSkillWas. After the leap it turns true and a snowball or shake is drawn; next it turns
  // false and the roar comes; the shake after the roar leaves it false, so the round starts again.
  if (LastSkillWas<IceBearSkillRoarAction>()) return New<IceBearSkillShakeAction>();
  mRoarReady = !mRoarReady;
  return mRoarReady ? SnowBallOrShake() : New<IceBearSkillRoarAction>();
}

void IceBearSonAttackGroupAction::ActionUpdate() {
  IceBearRoutine::ActionUpdate();
  // Reaches 0 in the tenth update and then runs on below 0, so this call comes once.
  if (--mWaitToJumpTick == 0) ChooseAndAttackTarget();
}

BossSkillAction* IceBearSonAttackGroupAction::NextSkill() {
  // A drawn shake leads back here and draws again, for example leap, shake, shake, snowball, heal,
  // shake. With nobody near, each draw ends in a shake, so the heal has to wait until a snowball
  // finds a target.
  if (LastSkillWas<IceBearSkillShakeAction>()) return SnowBallOrShake();
  if (LastSkillWas<IceBearSkillSnowBallAction>()) return New<IceBearSkillCureAction>();
  return New<IceBearSkillShakeAction>();
}

void IceBearSkillJumpAction::OnStep(int step) {
  BossLeapAction::OnStep(step);
  // Three steps before the blow at 26. The base step runs first, so the effect appears where the
  // bear is after it.
  if (step == 23) PlayEffect({.rid = EffectsOfBear(mBoss).jump, .mapPos = mBoss.MapPos()});
}

void IceBearSkillJumpAction::OnLand() { BlastAround(20, 22, mBoss.SkillDamage(BOSS_SKILL_ICE_BEAR_JUMP)); }

void IceBearSkillShakeAction::DoDamage() {
  Show(cue::Camera{cue::CameraJolt::Punch});
  PlayEffect({.rid = EffectsOfBear(mBoss).shake, .mapPos = mBoss.MapPos()});
  BlastAround(22, 26, mBoss.SkillDamage(BOSS_SKILL_ICE_BEAR_SHAKE));
}

void IceBearSkillSnowBallAction::OnStart() {
  mBoss.CrossFadePlay("SkillIceBallAttack");
  // The bear turns once, at the start, and does not follow a target that moves before the blow.
  mBoss.ChangeDirection(mBoss.MapPos(), mTarget.MapPos());
}

// Deals no damage itself but sends off the projectile. The target is held by reference, so it must
// outlive the wait of 16 steps.
void IceBearSkillSnowBallAction::DoDamage() { ProjectileEmitter::Emit(PROJ_SNOW_BALL, mBoss, mTarget, nullptr); }

IceBearSkillRoarAction::IceBearSkillRoarAction(Boss& bear, UnitAction* parent)
    : BossCastAction(bear, parent, {.blow = 75, .end = 103},
                     {.caption = LOC_BOSS_CAST_ROAR,
                      .effect = EFFECT_ICE_BEAR_ROAR_SINGING,
                      .clipStep = 55,
                      .clip = "SkillRoar"}) {}

void IceBearSkillRoarAction::DoDamage() {
  using Skills = data::BossSkillCsvData;
  const FInt radius = Skills::RadiusFromArray(BOSS_SKILL_ICE_BEAR_ROAR, mBoss.SkillLevel);
  const FInt seconds = Skills::ExtraParam1FromArray(BOSS_SKILL_ICE_BEAR_ROAR, mBoss.SkillLevel);
  // Converted to FInt before the division to keep the fraction: a table value of -30 becomes -0.3,
  // and the text below gets -3, in tenths.
  const FInt change = FInt(Skills::ExtraParam2FromArray(BOSS_SKILL_ICE_BEAR_ROAR, mBoss.SkillLevel)) / 100;
  PlayEffect({.rid = EFFECT_ICE_BEAR_ROAR, .mapPos = mBoss.MapPos()});

  core::OrderedMap<const BattleGroup*, int> cowed;
  BattleObjectManager::FindAllUnit(mBoss.MapPos(), 0, radius, mBoss.EnemySide, EUnitFlag::All, [&](Unit& victim) {
    victim.AddAttributeModifier(EAttributeType::Damage, change, seconds, &IceBearSkillRoarBuffSource,
                                EAttriubteModifierType::Percentage);
    // Units without a group are weakened too, but count towards no text.
    if (victim.Group) ++cowed[victim.Group];
  });
  const cue::TextValue value{(change * 10).ToInt(), static_cast<int>(EAttributeType::Damage), true};
  // One text for each group, and only if more than 34 % of its members were hit: one of three is
  // too few, two are enough. The float decides about the text alone, not about the modifiers.
  for (const auto& [group, count] : cowed)
    if (static_cast<float>(count) / group->MemberNum() > 0.34f)
      ShowText({.rid = BATTLE_TXT_BUFF_DOWN, .first = value, .mapPos = group->Center, .height = 10, .delay = 0.2f});
}

IceBearSkillCureAction::IceBearSkillCureAction(Boss& cub, UnitAction* parent)
    : BossCastAction(cub, parent, {.blow = 75, .end = 105},
                     {.caption = LOC_BOSS_CAST_HEALING,
                      .effect = EFFECT_ICE_BEAR_SON_CAST_HEALLING,
                      .clipStep = 57,
                      .clip = "SkillHealing"}) {}

void IceBearSkillCureAction::DoDamage() {
  Unit* worst = nullptr;
  // Compares shares, not points: a unit with 100 of 1000 goes before one with 50 of 100. On a tie
  // the first one found stays. If nobody is wounded, a healthy unit is chosen.
  for (Unit* unit : BattleObjectManager::FindUnit(mBoss.Side))
    if (!unit->IsDead() && (!worst || unit->PercentargetHP() < worst->PercentargetHP())) worst = unit;
  if (!worst) return;
  worst->Cure(*this, worst->MaxHitPoint / 2);
  PlayEffect({.rid = EFFECT_ICE_BEAR_HEALLING, .mapPos = worst->MapPos()});
}

}  // namespace battle
