/*
 * Keeps the soldiers of the base moving in endless routines. SendOut picks a patrol and waits for
 * its Go to bring it out, along its path and back in before it picks again, except that the second
 * guards walk in a routine of their own. The archer's clip drives his arrows: Practise only starts
 * the clip, and its mark calls FireArrow.
 */
#include "features/home/actors/garrison.h"

#include "engine/base/random.h"
#include "features/home/actors/townsfolk.h"

namespace features {

using engine::Random;

COMPONENT(features::PatrolGroup, engine::Component)
COMPONENT(features::PatrolGuards, engine::Component)
COMPONENT(features::HomeArcher, engine::Component)

engine::Routine<> PatrolGroup::Go(float delay) {
  co_await engine::Seconds(delay);
  figures->Show(true);
  // Each begins somewhere within the clip, so that they are out of step.
  for (engine::Model* soldier : figures->GetObject().AllBelow<engine::Model>()) soldier->SetClip("Walk");
  ComeOut(figures->GetObject());
  co_await figures->Follow(*path);
  co_await GoIn(figures->GetObject());
  figures->Show(false);
}

engine::Routine<> PatrolGuards::SendOut() {
  float idle = 0;
  engine::RoutineRef rearGuard;
  while (true) {
    if (Merchant::walking || Random::Int(0, 2) == 0) {
      // The rear guard may still be out when the front one is back, so it is not sent twice. With
      // idle 3 and a draw of 6 it leaves after 9 seconds, the front after 3.
      if (!rearGuard.Running()) rearGuard = Run(guards2->Go(idle + Random::Float(5, 10)));
      co_await guards1->Go(idle);
      idle = Random::Float(2, 5);
    } else {
      co_await (Random::Int(0, 2) == 0 ? knights1 : knights2)->Go(0);
    }
  }
}

void HomeArcher::Started() {
  body->marked.Add(this, [this](const std::string& mark) {
    if (mark == "Hit") FireArrow();
  });
  Run(Practise());
}

engine::Routine<> HomeArcher::Practise() {
  while (true) {
    co_await engine::Seconds(Random::Float(2, 4));
    body->CrossFade("Attack1");
    body->Queue("Idle");
  }
}

void HomeArcher::FireArrow() {
  constexpr float FlightSeconds = 0.3f, StuckSeconds = 0.5f;
  engine::Object& shot = arrow.Make(&GetObject());
  shot.SetWorldPosition(launch->WorldPosition());
  MoveWorldTo(shot, target->WorldPosition(), FlightSeconds);
  shot.Destroy(FlightSeconds + StuckSeconds);
}

}  // namespace features
