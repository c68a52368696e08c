// The soldiers of the home base: guards and riders who patrol by turns, and archers at their practice.
#pragma once
#include "engine/draw/model.h"
#include "engine/scene/templates.h"
#include "features/home/actors/route_follower.h"

namespace features {

// A few figures that walk a route together. They are only seen while they do.
class PatrolGroup : public engine::Component {
 public:
  PART(RouteFollower, figures);
  PART(engine::Route, path);

  engine::Routine<> Go(float delay);  // seconds
};

// Sends out one patrol after the other: two groups of guards some seconds apart, or one of two groups of riders.
class PatrolGuards : public engine::Component {
 public:
  PART(PatrolGroup, guards1, guards2, knights1, knights2);

  void Started() override { Run(SendOut()); }

 private:
  engine::Routine<> SendOut();
};

// One archer. Each shot of his clip sends an arrow to his target.
class HomeArcher : public engine::Component {
 public:
  PART(engine::Model, body);
  PART(engine::Object, launch, target);
  engine::Template FIELD(arrow);

  void Started() override;

 private:
  engine::Routine<> Practise();
  void FireArrow();
};

}  // namespace features
