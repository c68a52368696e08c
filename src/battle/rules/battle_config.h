// The values that tune every battle. Each Init() reads them from the resource that `All` names (files/settings.h).
#pragma once
#include <string>

#include "battle/core/kinds.h"
#include "battle/setup/files/settings.h"
#include "engine/base/maths.h"

namespace battle {

// Lengths are map units.
struct BattleConfig {
  static inline Settings All{"-BattleConfig"};
  static void Init() { All.Read(); }

  // How far behind its place a group starts to walk: into the preparation, and into the fight, where the march must end
  // within the countdown.
  static inline FInt SETTING(BattlePreparationGroupBackDistance, 5, {0, 50});
  static inline FInt SETTING(BattleStartGroupBackDistance, 3.6_fi, {0, 3.9f});
  static inline int SETTING(UpdateGroupUnitsCenterInterval, 10, {1, 250});  // steps

  static inline int SETTING(MaxSkillPointCount, 15, {1, 15});  // the screen has room for 15
  // Seconds for one skill point, unless the level sets its own.
  static inline FInt SETTING(PlayerSkillPointAddRate, 2, {0, 1000});
  static inline FInt SETTING(AiSkillPointAddRate, 2, {0, 1000});
  static inline FInt SETTING(SkillPointCollectionTime, 1, {0, 60});  // seconds that a hero's soul flies
  static inline bool SETTING(DisableSkillAI, false);
  static inline bool SETTING(PrintSkillLog, false);

  // The desert wolf.
  static inline int SETTING(BossAttack1Radius, 0, {0, 200});
  static inline int SETTING(BossAttack2Length, 0, {0, 200});
  static inline int SETTING(BossAttack2Width, 0, {0, 200});
  static inline int SETTING(BossDashTick, 0, {0, 250});  // steps
  static inline int SETTING(BossDashDistance, 0, {0, 200});
  static inline int SETTING(BossDashDamageRadius, 0, {0, 200});
  static inline FInt SETTING(BossSandStormDamagePercentage, 0, {0, 1});  // 1 is all
  // The minotaur.
  static inline int SETTING(MinotaurAttack2Radius, 0, {0, 200});
  static inline FInt SETTING(MinotaurAttack2Theta, 0, {0, 6.28f});  // the whole angle, in radians
  static inline int SETTING(MinotaurJumpDamageRadius, 0, {0, 200});
  static inline int SETTING(MinotaurPrairieFireRadius, 0, {0, 200});

  // The rest is for the screen.
  static constexpr engine::Colour Blue{0.176f, 0.584f, 0.933f}, Red{0.78f, 0.298f, 0.156f};
  static inline engine::Colour SETTING(Team1GroupFlagColor, Blue);
  static inline engine::Colour SETTING(Team2GroupFlagColor, Red);
  static inline engine::Colour SETTING(Team1HeroHpBarColor, Blue);
  static inline engine::Colour SETTING(Team1HeroHpBarSecondColor, Blue);
  static inline engine::Colour SETTING(Team2HeroHpBarColor, Red);
  static inline engine::Colour SETTING(Team2HeroHpBarSecondColor, Red);
  static inline std::string SETTING(Team1ArmyTypeIconSuffixName, "blue");
  static inline std::string SETTING(Team2ArmyTypeIconSuffixName, "red");

  static inline float SETTING(SkillTimeZoomInPercentage, 0.05f, {0, 0.9f});  // 1 is all
  static inline float SETTING(MinBattleCameraDistance, 20, {1, 1000});
  static inline float SETTING(DefaultCameraDistance, 100, {1, 1000});
  static inline float SETTING(MaxBattleCameraDistance, 200, {1, 1000});
  static inline float SETTING(BattlePreparationStartCameraDistance, 200, {1, 1000});
  static inline float SETTING(BattleCameraSpringDistance, 0.1f, {0, 0.5f});  // share of each limit
  static inline engine::Vec2 SETTING(BattleCameraStartPositionOffset, {0, 0});

  static inline float SETTING(HeroScale, 1, {0.1f, 10});
  // The outline of a hero whose skill is ready.
  static inline float SETTING(ShaderHeroSkillOutlineWidth, 0.2f, {0, 10});
  static inline float SETTING(ShaderHeroSkillFadeInTime, 2.3f, {0, 60});  // seconds
  static inline float SETTING(ShaderHeroSKillOutlinePluseSpeed, 2, {0, 100});
  static inline engine::Colour SETTING(ShaderHeroSkillEmissionColor, {1, 1, 1});
  static inline engine::Colour SETTING(ShaderHeroSkillOutlineColor, {1, 1, 1});
  static inline engine::Colour SETTING(ShaderHeroSkillNormalColor, {1, 1, 1});
};

// How units steer and keep apart. Forces are map units a second.
struct BoidConfig {
  static inline Settings All{"-BoidConfig"};
  static void Init() { All.Read(); }

  static inline FInt SETTING(MaxForce, 0, {0, 100});  // towards a goal
  // Between the members of a group.
  static inline FInt SETTING(ColliderRadius, 0, {0, 20});
  static inline FInt SETTING(MinRadiusIgnoreInnerForce, 0, {0, 20});
  static inline FInt SETTING(MinInnerForce, 0, {0, 100});
  static inline FInt SETTING(MaxInnerForce, 0, {0, 100});
  static inline FInt SETTING(SeparationForceByMoveSpeedFactor, 2, {0, 20});
  // Battle places, where fights gather.
  static inline FInt SETTING(MinBattlePlaceInnerForce, 0, {0, 100});
  static inline FInt SETTING(MaxBattlePlaceInnerForce, 0, {0, 100});
  static inline FInt SETTING(BattlePlaceInnerRadius, 0, {0, 20});
  static inline FInt SETTING(BattlePlaceOutRadius, 0, {0, 20});
  static inline FInt SETTING(RandomBattlePlaceDirectionPossibility, 0, {0, 1});
};

}  // namespace battle
