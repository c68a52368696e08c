// The bar at the top of the screen that compares what is left of the two sides, with the time left in a timed battle
// and the hit points of a boss. Template: InGameHud/TroopHealthBar.
#pragma once
#include "battle/core/kinds.h"
#include "battlefield/bars/boss_widgets.h"
#include "engine/draw/particles.h"
#include "engine/scene/tween.h"
#include "engine/widgets/bars.h"
#include "engine/widgets/interface_tween.h"
#include "engine/widgets/label.h"

namespace battlefield {

// One side's half of the bar.
struct TroopHealthSide {
  engine::Ref<engine::ProgressBar> bar;
  engine::Ref<engine::Object> thumb, light;
  engine::Ref<engine::Particles> sparkles;
};
RECORD(TroopHealthSide, (bar, thumb, light, sparkles))

class WidgetBattleTroopHealthBar : public engine::Component {
 public:
  TroopHealthSide FIELD(blue), FIELD(red);
  PART(engine::Object, clock);
  PART(engine::Label, labelTime);
  PART(WidgetBossHealthBar, bossBar);
  float FIELD(updateHealbarRate, 0.5f);  // seconds

  void InitStartBattle();  // call it at each start of a battle
  void PlayFadeIn();
  void PlayShakeLight(battle::ETeamSide side);
  static std::int64_t GetUnitsHP(battle::ETeamSide side);

  void Created() override;
  void Update() override;

 private:
  struct Motion {
    engine::Tween slide, shake;
    bool isDead = false;
  };

  const TroopHealthSide& Parts(battle::ETeamSide side) const { return side == battle::Side::Blue ? blue : red; }
  Motion& MotionOf(battle::ETeamSide side) { return mMotions[side == battle::Side::Blue ? 0 : 1]; }
  void UpdateHealth(battle::ETeamSide side);
  engine::Tween& Slide(battle::ETeamSide side, float share, float seconds);
  void UpdateTime();

  Motion mMotions[2];
  engine::Colour mTimeColour;
  std::optional<int> mBattleTime;  // seconds
  float mUpdateTimer = 0;
  bool mIsBattle = false;
};

}  // namespace battlefield
