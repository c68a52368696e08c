// What makes a scene live without anybody's doing: boats that rock, birds that circle, cameras that drift, people who
// walk about.
#pragma once
#include "engine/scene/component.h"

namespace engine {

class Landscape;
class Model;

// Swings the object about its place.
class Sway : public Component {
 public:
  Vec3 by{0}, turn{0};       // how far to each side: units, and degrees
  Vec3 seconds{10, 10, 10};  // there and back, along each axis
  Vec3 phase{0};             // shares of a swing; 0.25 apart makes a circle of two axes
  bool ahead = false;        // looks where it goes

  void Started() override;
  void Update() override;

 private:
  Vec3 mPlace{0};
  Quat mRotation{1, 0, 0, 0};
};

// Walks a road of the landscape that its object is in, up and down, with a rest at each end and now and then between.
class Stroller : public Component {
 public:
  std::string road;
  float speed = 1.5f;        // units a second
  float from = 0, upTo = 1;  // the part of the road that it walks
  float at = 0;              // where it begins, in the same shares
  float aside = 0;           // to the right of the middle
  float rest = 3;            // seconds, about
  std::string clip = "Run", restClip = "Idle";

  void Started() override;
  void Update() override;

 private:
  Vec2 PointAt(float share) const;
  Ref<Landscape> mLandscape;
  std::vector<Vec2> mLine;
  float mLength = 1, mShare = 0, mRests = 0;
  int mWay = 1;
  Ref<Model> mModel;
};

}  // namespace engine
