// Base of all tooltips: stands beside what was tapped, points back at it, and closes at the next press anywhere; that
// press still reaches what it hits. Opened with ViewManager::ShowTooltip<T>(widget), then filled.
#pragma once
#include <optional>

#include "engine/widgets/play_tween.h"
#include "engine/widgets/touchable.h"

namespace ui {

class Tooltip : public engine::Touchable {
 public:
  PART(engine::PlayTween, tween);  // groups 100 and 200
  // Arrows: direct children. The one that points at the widget is shown, and is moved to the edge of the tooltip.
  OPTIONAL_PART(engine::Object, spriteUp, spriteDown);

  // Places it above or below the widget, where there is more room; or at an offset from the widget's middle, in
  // interface units.
  void SetPlace(engine::Object& widget, std::optional<engine::Vec2> offset);

  void Close();

  // Never counts as new, so that the next tap closes it however soon. For that, templates list it before its HitBox.
  void Shown() override {}
  void Started() override;
  bool PassesOn(const engine::Press& press) override;

 private:
  void KeepOnScreen();  // moves it sideways, away from the left or right edge

  engine::Ref<engine::Object> mWidget;
  std::optional<engine::Vec2> mOffset;
};

}  // namespace ui
