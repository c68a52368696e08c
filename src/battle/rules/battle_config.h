// The values that tune every battle. Each Init() reads them from a resource with the same names as keys. What the
// resource does not name stays as it is, and so does everything when the resource is missing.
#pragma once
#include <string>

#include "battle/core/kinds.h"
#include "engine/base/maths.h"

namespace battle {

// Lengths are map units.
struct BattleConfig {
  static void Init();  // from "-BattleConfig"

  // How far behind its place a group begins to walk in.
  static inline FInt BattlePreparationGroupBackDistance;
  static inline FInt BattleStartGroupBackDistance;   // at most 3.9: the march must end within the countdown
  static inline int UpdateGroupUnitsCenterInterval;  // steps

  static inline int MaxSkillPointCount;
  static inline FInt PlayerSkillPointAddRate, AiSkillPointAddRate;  // seconds a point, unless the level has its own
  static inline FInt SkillPointCollectionTime;                      // seconds that a hero's soul flies
  static inline bool DisableSkillAI;
  static inline bool PrintSkillLog;

  // The desert wolf.
  static inline int BossAttack1Radius, BossAttack2Length, BossAttack2Width;
  static inline int BossDashTick, BossDashDistance, BossDashDamageRadius;
  static inline FInt BossSandStormDamagePercentage;  // 1 is all
  // The minotaur.
  static inline int MinotaurAttack2Radius, MinotaurJumpDamageRadius, MinotaurPrairieFireRadius;
  static inline FInt MinotaurAttack2Theta;  // the whole angle, in radians

  // The rest is for the screen.
  static inline engine::Colour Team1GroupFlagColor, Team2GroupFlagColor;
  static inline engine::Colour Team1HeroHpBarColor, Team1HeroHpBarSecondColor;
  static inline engine::Colour Team2HeroHpBarColor, Team2HeroHpBarSecondColor;
  static inline std::string Team1ArmyTypeIconSuffixName, Team2ArmyTypeIconSuffixName;
  static inline float SkillTimeZoomInPercentage;  // 1 is all
  static inline float MinBattleCameraDistance, DefaultCameraDistance, MaxBattleCameraDistance;
  static inline float BattlePreparationStartCameraDistance, BattleCameraSpringDistance;
  static inline engine::Vec2 BattleCameraStartPositionOffset;
  static inline float HeroScale;
  // The outline of a hero whose skill is ready.
  static inline float ShaderHeroSkillOutlineWidth, ShaderHeroSkillFadeInTime, ShaderHeroSKillOutlinePluseSpeed;
  static inline engine::Colour ShaderHeroSkillEmissionColor, ShaderHeroSkillOutlineColor, ShaderHeroSkillNormalColor;
};

// How units steer and keep apart. Forces are map units a second.
struct BoidConfig {
  static void Init();  // from "-BoidConfig"

  static inline FInt MaxForce;  // towards a goal
  // Between the members of a group.
  static inline FInt ColliderRadius, MinRadiusIgnoreInnerForce;
  static inline FInt MinInnerForce, MaxInnerForce;
  static inline FInt SeparationForceByMoveSpeedFactor = 2;
  // Battle places, where fights gather.
  static inline FInt MinBattlePlaceInnerForce, MaxBattlePlaceInnerForce;
  static inline FInt BattlePlaceInnerRadius, BattlePlaceOutRadius;
  static inline FInt RandomBattlePlaceDirectionPossibility;
};

// Which outlines the developers' scenes draw.
struct BattleGizmoConfig {
  static void Init();  // from "-BattleGizmoConfig"

  static inline bool DrawUnitsGizmo, DrawUnitGroupsGizmo, DrawBattlePlaceGizmo;
};

}  // namespace battle
