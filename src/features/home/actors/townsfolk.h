// The pedlar at his stall, and the villagers who stroll from point to point.
#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/draw/model.h"
#include "engine/scene/templates.h"
#include "features/home/actors/route_follower.h"

namespace features {

class WidgetHomePlayerChat;

// The pedlar. On the first visit with this device he walks into town. From then on he stands at the end of that route
// and calls out.
class Merchant : public engine::Component {
 public:
  PART(RouteFollower, figure);
  PART(engine::Model, body);
  PART(engine::Route, enterPath);
  engine::Vec3 FIELD(lookAt, 0, 0, 0);  // degrees: his heading at the stall

  static inline bool walking = false;  // he walks into town; the riders' patrols wait for him

  void Created() override;
  void Started() override;

 private:
  engine::Routine<> EnterTown();
  void SayHello();

  engine::Ref<WidgetHomePlayerChat> mHello;
};

class WalkActor;

// A place to stroll to. It knows who stands there or is on his way, and from where.
class WalkPoint : public engine::Component {
 public:
  std::vector<engine::Ref<WalkPoint>> FIELD(Links);  // points reachable from here; links lead one way

  void AddActor(const WalkActor& actor, const WalkPoint* from) { mActors[&actor] = from; }
  void RemoveActor(const WalkActor& actor) { mActors.erase(&actor); }
  int GetActorCount() const { return int(mActors.size()); }
  bool HasActorFromExcept(const WalkPoint& from, const WalkActor& except) const;

 private:
  std::map<const WalkActor*, const WalkPoint*> mActors;
};

class WalkActor : public engine::Component {
 public:
  float FIELD(WalkSpeed, 1.2f);                                // units a second
  float FIELD(IdleDurationMin, 2), FIELD(IdleDurationMax, 6);  // seconds
  std::vector<std::string> FIELD(restClips);                   // one is drawn for each rest

  void Spawn(WalkPoint& point);
  // A random neighbouring point that is free and from which nobody walks towards this villager. Null if there is none.
  WalkPoint* ChooseTarget() const;

  void Started() override;

 private:
  engine::Routine<> Stroll();

  engine::Ref<WalkPoint> mWalkPoint;  // where he stands or walks to
};

// Puts one villager of each template on a point below its object, on a free one as long as there is one.
class WalkDirector : public engine::Component {
 public:
  std::vector<engine::Template> FIELD(SpawnActors);

  void Started() override;
};

}  // namespace features
