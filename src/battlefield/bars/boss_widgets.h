// The interface's widgets for a boss.
#pragma once
#include <span>

#include "core/fvector.h"
#include "engine/widgets/bars.h"
#include "engine/widgets/label.h"

namespace battlefield {

// A boss's hit points are cut into five segments. The bar shows the uppermost one that is left.
struct BossSegment {
  static constexpr int Count = 5;
  static BossSegment Of(int hitPoints, int maxHitPoints);

  int number;  // how many full segments lie below, 0 to 4
  float fill;  // 0 to 1
};

// Template: InGameHud/BossHealthBar.
class WidgetBossHealthBar : public engine::Component {
 public:
  std::vector<engine::Colour> FIELD(colors);  // of the empty bar, then of the segments from the lowest on
  PART(engine::ProgressBar, slider);
  PART(engine::Sprite, front, back);
  PART(engine::Label, numberLabel);

  void Init();  // shows the first boss on the field, or hides when there is none
  void Update() override;

 private:
  int mBossId = -1;
};

// Floats over a boss's place during the preparation and names his weaknesses. Template: InGameHud/BossWeakness.
class WidgetBossWeakness : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Label>> FIELD(LabelWeakness);

  // `weaknessDes` are text ids. The plate keeps to the left of `fightPower`, a panel in the upper right corner.
  void Init(core::FVector2 mapPos, std::span<const int> weaknessDes, engine::Object& fightPower);
  void LateUpdate() override;

 private:
  core::FVector2 mMapPos;
  engine::Ref<engine::Object> mFightPower;
};

}  // namespace battlefield
