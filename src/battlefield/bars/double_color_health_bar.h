// A bar of two layers, drawn in the world about its object's place. After a loss the front layer drops at once and
// the back layer trails it; after a gain the back layer leads and the front fills in.
#pragma once
#include "engine/draw/visible.h"
#include "engine/scene/type.h"

namespace battlefield {

class DoubleColorHealthBar : public engine::Visible {
 public:
  float FIELD(SliderLength, 10.f), FIELD(SliderWidth, 1.f);  // world units
  float FIELD(animationThreshold, 0.01f);                    // a smaller change is shown at once
  int FIELD(notches);                                        // the number of parts into which lines divide the bar
  engine::Colour FIELD(firstColour), FIELD(secondColour);    // front and back
  std::string FIELD(frame, "BarFrameFriend");                // the sprite behind both

  // Values are shares, 0 to 1.
  void SetValue(float value);
  void SetValueImmediately(float value);
  float FirstSliderValue() const { return mFirst.Value(); }
  float SecondSliderValue() const { return mSecond.Value(); }

  void Draw(engine::SceneView& view) override;

 private:
  // The value is computed from the game time when it is needed, so hundreds of hidden bars cost nothing.
  struct Layer {
    float Value() const;
    void Set(float value) { *this = {value, value, -1}; }
    void SlideTo(float value, float threshold);

    float from = 1, to = 1;
    double start = -1;  // game time
  };

  Layer mFirst, mSecond;
  engine::Drawing mDrawing;
};

}  // namespace battlefield
