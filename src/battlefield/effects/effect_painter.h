// Draws an effect or a projectile: its layers, as they look at its age. It has no clock of its own; its owner calls
// Advance().
#pragma once
#include <deque>
#include <vector>

#include "battlefield/effects/effect_layer.h"
#include "engine/draw/visible.h"

namespace battlefield {

class EffectPainter : public engine::Visible {
 public:
  std::vector<EffectLayer> FIELD(layers);
  engine::Colour tint;
  bool isOnHero = false;
  std::vector<engine::Vec3> figurePoints;  // in the effect's space, for layers with EffectPlace::Figure

  void Play();  // from the start, with other random places
  void Advance(float seconds);
  void Stop(float fadeSeconds);  // nothing new appears, and the rest fades
  void Clear();                  // nothing is seen until it is played again
  bool IsPlaying() const { return EnabledSelf(); }
  float Age() const { return mTime.age; }

  void Created() override;
  void Draw(engine::SceneView& view) override;

 private:
  struct Footprint {
    float age;
    engine::Vec3 place;
  };
  engine::Vec3 PlaceAt(float age) const;

  EffectTime mTime;
  float mFadeSeconds = 0;
  float mTrailSeconds = 0;  // the longest life of a thing that stays behind
  std::deque<Footprint> mPath;
};

}  // namespace battlefield
