// The effect editor's gesture: it plays effects along a drag, at even distances or at even times.
#pragma once
#include "core/fvector.h"
#include "ui/input/player_input_handler.h"

namespace ui {

enum class EDragPlayEffectKind { Distance = 0, Time = 1 };

class DragPlayEffect : public IInputOperator {
 public:
  // With a distance or rate of 0 or less nothing is played.
  struct Settings {
    EDragPlayEffectKind dragPlayKind = EDragPlayEffectKind::Distance;
    float dragPlayDistance = 10;            // map units between two effects
    float autoPlayRate = 5;                 // effects a second
    engine::Callback<core::FVector2> play;  // plays the editor's selected effect at a map point
  };
  DragPlayEffect(int fingerId, engine::Vec2 screenPos, Settings settings);

  void OnDrag(int fingerId, engine::Vec2 deltaPos) override;
  void Update() override;

 private:
  int mFingerId;
  engine::Vec2 mLastScreenPosition;
  Settings mSettings;
  core::FInt mTotalDistance;  // since the last effect; it starts full, so that the first drag plays one
  float mPlayTimer = 0;       // seconds to the next effect
};

}  // namespace ui
