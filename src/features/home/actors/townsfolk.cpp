/*
 * Animates the pedlar and the strolling villagers. The pedlar walks in once, which a stored
 * setting remembers, and then calls out at intervals. WalkDirector spawns villagers on points, and
 * each one then alternates between a walk to a neighbouring point and a rest. The points hold the
 * bookings by which villagers avoid each other, so a villager must be entered at exactly one point
 * at a time.
 */
#include "features/home/actors/townsfolk.h"

#include "data/localisation.h"
#include "data/tables/texts_home.h"
#include "engine/base/random.h"
#include "engine/base/settings.h"
#include "features/home/actors/player_chat.h"
#include "features/home/hud/home_hud.h"

namespace features {

using engine::Random;

COMPONENT(features::Merchant, engine::Component)
COMPONENT(features::WalkPoint, engine::Component)
COMPONENT(features::WalkActor, engine::Component)
COMPONENT(features::WalkDirector, engine::Component)

namespace {

constexpr std::string_view MerchantArrivedKey = "MERCHANT";
constexpr float HelloPeriod = 15;  // seconds

template <class T>
T TakeAnyOut(std::vector<T>& list) {
  const auto drawn = list.begin() + Random::Int(0, int(list.size()));
  T taken = *drawn;
  list.erase(drawn);
  return taken;
}

}  // namespace

void Merchant::Created() { walking = engine::Settings::Number(MerchantArrivedKey) == 0; }

void Merchant::Started() {
  if (walking) {
    Run(EnterTown());
    // Stored when the walk begins, not when it ends: if the game is left halfway, he stands at his
    // stall next time.
    engine::Settings::Set(MerchantArrivedKey, 1);
    engine::Settings::Flush();
    return;
  }
  figure->GetObject().SetPosition(enterPath->points.back());
  figure->GetObject().SetRotation(engine::FromEuler(lookAt));
  Every(5, HelloPeriod, {this, &Merchant::SayHello});
}

engine::Routine<> Merchant::EnterTown() {
  body->Play("Walk");
  co_await figure->Follow(*enterPath);
  body->CrossFade("Idle");
  TurnTo(figure->GetObject(), lookAt, 0.5f);
  walking = false;
  Every(0, HelloPeriod, {this, &Merchant::SayHello});
}

void Merchant::SayHello() {
  if (!HomeHUD::Find()) return;
  // The bubble is made at the first call that finds a HUD, and kept for later ones.
  if (!mHello) mHello = &WidgetHomePlayerChat::Over(figure->GetObject(), body->Height() / 2);
  // If a remark is near, this call is dropped and the next chance comes a period later.
  if (!mHello->IsRemarkNearby()) mHello->ShowChat(data::Loc::Str(data::ERId::LOC_HOME_MERCHANT_HELLO), 2.5f);
}

bool WalkPoint::HasActorFromExcept(const WalkPoint& from, const WalkActor& except) const {
  // An entry keeps its origin after the arrival, until the villager leaves. The exception lets him
  // go back to where he came from himself.
  return std::ranges::any_of(mActors, [&](const auto& one) { return one.first != &except && one.second == &from; });
}

void WalkActor::Spawn(WalkPoint& point) {
  mWalkPoint = &point;
  // He comes from no point, so he bars no link. Spawn must run before Started, which begins no
  // stroll without a point.
  point.AddActor(*this, nullptr);
  GetObject().SetWorldPosition(point.GetObject().WorldPosition());
}

void WalkActor::Started() {
  if (mWalkPoint) Run(Stroll());
}

WalkPoint* WalkActor::ChooseTarget() const {
  // Works on a copy, since drawing removes entries and the links themselves must stay.
  for (auto candidates = mWalkPoint->Links; !candidates.empty();) {
    WalkPoint* point = TakeAnyOut(candidates).Get();
    if (point->GetActorCount() == 0 && !mWalkPoint->HasActorFromExcept(*point, *this)) return point;
  }
  return nullptr;
}

engine::Routine<> WalkActor::Stroll() {
  engine::Model* const body = Get<engine::Model>();
  while (true) {
    if (WalkPoint* target = ChooseTarget()) {
      mWalkPoint->RemoveActor(*this);
      // Booked before he sets out, so that nobody else picks the same goal while he is on his way.
      target->AddActor(*this, mWalkPoint.Get());
      mWalkPoint = target;
      const engine::Vec3 goal = target->GetObject().WorldPosition(), way = goal - GetObject().WorldPosition();
      TurnTo(GetObject(), engine::ToEuler(engine::LookAlong(way)), 0.25f);
      body->CrossFade("Walk");
      // The time follows from the distance: 6 units at a speed of 1.2 take 5 seconds.
      co_await MoveWorldTo(GetObject(), goal, glm::length(way) / WalkSpeed).Eased(engine::Ease::Linear);
    }
    body->CrossFade(restClips.empty() ? "Idle" : restClips[size_t(Random::Int(0, int(restClips.size())))]);
    // A villager who found no goal rests as well, and then tries again.
    co_await engine::Seconds(Random::Float(IdleDurationMin, IdleDurationMax));
  }
}

void WalkDirector::Started() {
  std::vector<WalkPoint*> free;
  for (const engine::Template& villager : SpawnActors) {
    // Refilled once all points are used: with three points and five villagers, the first three
    // stand apart and the other two share. Without points nobody is made.
    if (free.empty()) free = GetObject().AllBelow<WalkPoint>();
    if (!free.empty()) villager.Make<WalkActor>(&GetObject()).Spawn(*TakeAnyOut(free));
  }
}

}  // namespace features
