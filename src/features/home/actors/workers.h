// The workers who carry gold and wood to the keep, and now and then go home for a rest.
#pragma once
#include "engine/draw/model.h"
#include "features/home/actors/route_follower.h"

namespace features {

// The workers of one trade are the children of one object. At least one of them is always at work.
class HomeWorker : public engine::Component {
 public:
  PART(RouteFollower, figure);
  PART(engine::Model, body);
  PART(engine::Object, load);  // what he carries to the keep
  PART(engine::Route, castleToSitePath, siteToCastlePath, castleToHomePath, homeToSitePath);
  float FIELD(startWorkDelay, 0);                // seconds
  int FIELD(minTrips, 40), FIELD(maxTrips, 49);  // between two rests

  bool IsResting() const { return mResting; }

  void Started() override;

 private:
  virtual engine::Routine<> Work() = 0;  // at the site, until he has a load
  engine::Routine<> Live();
  engine::Routine<> Rest();
  engine::Tween Go(engine::Route& path, std::string_view clip);
  bool IsLastAtWork() const;

  bool mResting = false;
};

class MineWorker : public HomeWorker {
  engine::Routine<> Work() override;
};

class WoodWorker : public HomeWorker {
 public:
  PART(engine::Model, treeAnim);

  void OnCutTree();  // a mark of his clip

 private:
  engine::Routine<> Work() override;
};

// A tree that sways in gusts.
class SwayingTree : public engine::Component {
 public:
  void Started() override { Run(PlayTreeAnim(Get<engine::Model>())); }

 private:
  static engine::Routine<> PlayTreeAnim(engine::Ref<engine::Model> tree);
};

}  // namespace features
