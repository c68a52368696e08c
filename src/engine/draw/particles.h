// Sparks, dust, smoke: many small sprites that live for a moment. All of it is set in the template of an effect.
#pragma once
#include "engine/draw/visible.h"

namespace engine {

class Model;

class Particles : public Visible {
 public:
  // All measures are in the object's own units: an effect below a widget counts in interface units.
  //
  // How a particle looks. Where a field has two numbers, each particle gets a random one between them.
  std::string sprite = "spark";
  std::vector<Colour> colours{{1, 1, 1, 1}, {1, 1, 1, 0}};  // a particle passes through all during its life
  Vec2 size{0.3f, 0.5f};
  float grow = 1;          // its size at the end, as a share of that at the start
  Vec2 spin{0, 0};         // degrees a second
  bool stretched = false;  // drawn along its way
  bool additive = false;

  // How many. They start by themselves when shown, if `playsAtOnce`.
  float rate = 20;     // a second
  int burst = 0;       // at once at the start
  float seconds = 1;   // how long it emits new ones; 0: until it is stopped
  float delay = 0;     // before the first ones
  Vec2 life{0.5f, 1};  // seconds
  int limit = 500;     // alive at once
  bool playsAtOnce = true;

  // Where from, and where to, in the object's space.
  enum class From { Point, Disc, Ball, Box, Model };  // Model: the surface of the nearest figure above
  From from = From::Point;
  Vec3 area{0.5f};  // half sizes
  Vec3 direction{0, 1, 0};
  float spread = 20;     // degrees around the direction; 180: every way
  Vec2 speed{1, 2};      // a second
  Vec3 drift{0};         // added to the speed, along the axes of the world: wind
  float weight = 0;      // falls faster by so much each second; rises when negative
  float drag = 0;        // share of the speed lost a second
  bool carried = false;  // moves along with its object

  // These apply to all Particles on this object and below it.
  void Play();
  void Stop();             // no new ones; the living fade by themselves
  void Clear();            // removes the living ones
  bool IsPlaying() const;  // emits new ones, or some still live
  Ref<Model> source;       // for From::Model: another figure than the nearest

  void Started() override;
  void Update() override;
  void Draw(SceneView& view) override;

 private:
  struct Particle {
    Vec3 at, speed;
    float age = 0, life, size, turn, spin;
  };
  template <class F>
  void Each(F&& f);
  void StartAlone();
  float Unit() const;  // a unit of the object, in the space of mParticles
  void Emit(int count);

  std::vector<Particle> mParticles;
  float mTime = -1;  // since it was played; below 0: stopped
  float mDue = 0;    // part of a particle
  bool mBurst = false;
  Drawing mDrawing;
};

}  // namespace engine
