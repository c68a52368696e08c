/*
 * Gives the wolf its damage rules, its two area attacks and its three skills. An attack draws one
 * damage value and deals it to everyone in the area. The charge spreads over many steps: it fixes
 * its course at the start, shoves while it runs and strikes after a pause, whereas the other two
 * skills do their work in a single blow on enemy heroes.
 */
#include "battle/bosses/kinds/desert_wolf.h"

#include <algorithm>

#include "battle/core/battle_object_manager.h"
#include "battle/groups/battle_group.h"
#include "battle/rules/battle_config.h"
#include "battle/states/abnormal_state.h"
#include "battle/units/hero.h"
#include "core/time_clock.h"
#include "data/tables/BossSkill.h"
#include "data/tables/Effects.h"
#include "data/tables/Sfx.h"
#include "data/tables/texts_battle.h"

namespace battle {

using namespace data::ERId;

namespace {

constexpr FInt WolfShoveSpeed = 40;

// At least 1, since OnStart() divides by the dash time that it gives.
int DashSteps() { return std::max(BattleConfig::BossDashTick, 1); }

}  // namespace

void DesertWolf::OnInit(ETeamSide side, int id, FVector2 mapPos, FVector2 direction) {
  Boss::OnInit(side, id, mapPos, direction);
  // Must come after Boss::OnInit(), which sets this to None.
  ActiveAbnormalStateType = EUnitAbnormalStateKind::All;
}

FInt DesertWolf::GetDamageBuffer(const IDamageSource& source) const {
  const FInt buffer = Boss::GetDamageBuffer(source);
  const Unit* const striker = StrikerOf(source);
  // Skills, states and towers have no striker and keep the plain buffer.
  if (!striker) return buffer;
  return striker->IsHero() ? buffer + 0.4_fi : buffer - 0.4_fi;
}

void DesertWolf::DoAttack(int attackIndex, BattleObject& target, FVector2 attackPosition) {
  // Drawn once, so every victim of this attack is dealt the same value.
  const int damagePoint = DrawDamagePoint();
  OnDoAttack(attackIndex, target, attackPosition, damagePoint, damagePoint);
  if (attackIndex == 0)
    StrikeAround(damagePoint);
  else
    StrikeAhead(damagePoint);
}

void DesertWolf::StrikeAround(int damagePoint) {
  BattleObjectManager::FindAllBattleObjectUsingCollider(
      MapPos(), 0, BattleConfig::BossAttack1Radius, EnemySide,
      [&](BattleObject& victim) { victim.MadeDamage(*this, damagePoint, false, true); });
  PlayEffect({.rid = EFFECT_DESERT_WOLF_ATTACK_1, .mapPos = MapPos()});
}

void DesertWolf::StrikeAhead(int damagePoint) {
  const core::Box2D lane(MapPos(), Direction, BattleConfig::BossAttack2Length, BattleConfig::BossAttack2Width);
  // The search circle reaches from the middle to a corner, so it covers the whole lane; a lane of
  // 30 by 10 needs about 15.8. The exact test below then drops what lies beside the lane.
  const FInt reach = (lane.D1() - lane.Center).Magnitude();
  BattleObjectManager::FindAllBattleObjectUsingCollider(lane.Center, 0, reach, EnemySide, [&](BattleObject& victim) {
    if (lane.IsIntersect(core::Circle{victim.MapPos(), victim.ColliderRadius()}))
      victim.MadeDamage(*this, damagePoint, false, true);
  });
  PlayEffect({.rid = EFFECT_DESERT_WOLF_ATTACK_2, .mapPos = MapPos() + Direction * 10, .direction = Direction});
  Show(cue::Sound{.rid = SFX_DRAGON_ATTACK2_A, .variants = 2});
}

DesertWolfSkillChargeAction::DesertWolfSkillChargeAction(Boss& wolf, const BattleGroup& target, UnitAction* parent)
    : BossSkillAction(wolf, parent,
                      {.blow = DashSteps() + 30, .end = DashSteps() + 50, .afterStun = AfterStun::GoesOn}),
      mTarget(target) {}

void DesertWolfSkillChargeAction::OnStart() {
  // Units per second: with 40 units in 20 steps at 25 steps a second, the dash would take 0.8
  // seconds at speed 50.
  const FInt speed = BattleConfig::BossDashDistance / (FInt(DashSteps()) / core::TimeClock::Framerate);
  // The group's centre is read only here, so the wolf runs straight even if the group moves on.
  mChargeVelocity = (mTarget.Center - mBoss.MapPos()).Normalize(speed);
  mBoss.CrossFadePlay("Dash");
  mEffect = PlayEffect({.rid = EFFECT_DESERT_WOLF_SPRINT,
                        .mapPos = mBoss.MapPos() + mBoss.Direction * 10,
                        .direction = mBoss.Direction});
}

void DesertWolfSkillChargeAction::OnStep(int step) {
  if (step < DashSteps()) Dash();
  // The constructor puts the blow 30 steps after the start of this clip, so the two must be
  // changed together.
  if (step == DashSteps()) mBoss.CrossFadePlay("AttackFollowDash");
  if (step == 15) Show(cue::StopEffect{.id = mEffect, .immediately = true});
}

void DesertWolfSkillChargeAction::Dash() {
  const auto shove = [this](BattleObject& victim) {
    if (std::ranges::find(mShoved, &victim) != mShoved.end()) return;
    mShoved.push_back(&victim);
    PushAway(victim, WolfShoveSpeed);
  };
  BattleObjectManager::FindAllBattleObjectUsingCollider(mBoss.MapPos(), 0, BattleConfig::BossDashDamageRadius,
                                                        mBoss.EnemySide, shove);
  // Moves last, so the shove covers the place where the wolf stood at the start of the step.
  mBoss.SetMapPos(mBoss.MapPos() + mChargeVelocity * core::TimeClock::DeltaTime);
}

void DesertWolfSkillChargeAction::DoDamage() {
  BlastAt(mBoss.MapPos(), BattleConfig::BossDashDamageRadius, mBoss.SkillDamage(BOSS_SKILL_DESERT_WOLF_CHARGE),
          WolfShoveSpeed);
}

void DesertWolfSkillSandStormAction::DoDamage() {
  for (Hero* hero : RandomEnemyHeroes(3)) {
    PlayEffect({.rid = EFFECT_DESERT_WOLF_SAND_STORM, .mapPos = hero->MapPos()});
    const int damage = (hero->CurHitPoint * BattleConfig::BossSandStormDamagePercentage).ToInt();
    hero->MadeDamage(BossPlainDamageSource(mBoss), damage, true, true);
  }
}

DesertWolfSkillSandShadowStrikeAction::DesertWolfSkillSandShadowStrikeAction(Boss& wolf, UnitAction* parent)
    : BossCastAction(wolf, parent, {.blow = 36, .end = 105},
                     {.caption = LOC_BOSS_CAST_SAND,
                      .effect = EFFECT_DESERT_WOLF_SAND_SHADOW_STRIKE_NEXUS,
                      .clipStep = 10,
                      .clip = "SkillSandAttack"}) {}

void DesertWolfSkillSandShadowStrikeAction::DoDamage() {
  constexpr int Skill = BOSS_SKILL_DESERT_WOLF_SHADOW_STRIKE;
  const FInt stunSeconds = data::BossSkillCsvData::ExtraParam1FromArray(Skill, mBoss.SkillLevel);
  for (Hero* hero : BattleObjectManager::FindHero(mBoss.EnemySide)) {
    // FindHero() also returns fallen heroes. The second check below is needed because the hit
    // itself may kill.
    if (hero->IsDead()) continue;
    PlayEffect({.rid = EFFECT_DESERT_WOLF_SAND_SHADOW_STRIKE, .mapPos = hero->MapPos()});
    hero->MadeDamage(BossPlainDamageSource(mBoss), mBoss.SkillDamage(Skill), false, true);
    if (!hero->IsDead()) hero->AddAbnormalState(Make<SBUnitStateStun>(*hero, stunSeconds));
  }
}

}  // namespace battle
