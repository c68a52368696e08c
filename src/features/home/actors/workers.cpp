/*
 * Drives the workers' endless round: from the keep to the site, work, back with a load, and after
 * a number of trips home for a rest. Live sets the order, and the trades differ in Work alone.
 * Workers under the same parent look at each other's mResting, so that the last one at work stays.
 * The swaying trees run a loop of their own.
 */
#include "features/home/actors/workers.h"

#include "engine/base/random.h"

namespace features {

using engine::Random;

COMPONENT(features::HomeWorker, engine::Component)
COMPONENT(features::MineWorker, features::HomeWorker)
COMPONENT(features::WoodWorker, features::HomeWorker, (), (OnCutTree))
COMPONENT(features::SwayingTree, engine::Component)

void HomeWorker::Started() { Run(Live()); }

engine::Routine<> HomeWorker::Live() {
  figure->Show(false);
  co_await engine::Seconds(startWorkDelay);
  figure->Show(true);
  ComeOut(figure->GetObject());
  co_await Go(*castleToSitePath, "Run");
  while (true) {
    for (int trips = Random::IntBetween(minTrips, maxTrips);; --trips) {
      co_await Work();
      co_await Go(*siteToCastlePath, "TakeItem");
      // With 2 trips he works and carries twice, then leaves. If he is the last one, the count
      // runs on below 1 and he goes after the first trip that finds another at work.
      if (trips <= 1 && !IsLastAtWork()) break;
      co_await Go(*castleToSitePath, "Run");
    }
    co_await Rest();
  }
}

engine::Routine<> HomeWorker::Rest() {
  // Set before he walks off, so that a colleague who asks meanwhile no longer counts on him. It is
  // cleared only on his return to the site.
  mResting = true;
  co_await Go(*castleToHomePath, "Walk");
  co_await GoIn(figure->GetObject());
  co_await engine::Seconds(Random::Float(3, 8));
  ComeOut(figure->GetObject());
  co_await Go(*homeToSitePath, "Walk");
  mResting = false;
}

engine::Tween HomeWorker::Go(engine::Route& path, std::string_view clip) {
  load->SetActive(&path == siteToCastlePath.Get());
  body->CrossFade(clip);
  return figure->Follow(path);
}

bool HomeWorker::IsLastAtWork() const {
  // The one who asks is not resting and counts himself, so a count of 1 means that he is alone.
  return std::ranges::count(GetObject().Parent()->AllBelow<HomeWorker>(), false, &HomeWorker::mResting) < 2;
}

engine::Routine<> MineWorker::Work() {
  // Not awaited: the shrinking takes 0.2 of the 2 seconds that he stays inside.
  GoIn(figure->GetObject());
  co_await engine::Seconds(2);
  ComeOut(figure->GetObject());
}

engine::Routine<> WoodWorker::Work() {
  body->CrossFade("Work");
  // A whole number of clip lengths, so that he does not stop in the middle of a stroke: 7 rounds
  // of a 1.5 second clip make 10.5 seconds.
  co_await engine::Seconds(float(Random::IntBetween(6, 10)) * body->Length("Work"));
}

void WoodWorker::OnCutTree() { treeAnim->Play("Cut"); }

engine::Routine<> SwayingTree::PlayTreeAnim(engine::Ref<engine::Model> tree) {
  // Trees that start together would otherwise sway in step.
  co_await engine::Seconds(Random::Float(0, 2));
  while (true) {
    tree->CrossFade("Idle");
    co_await engine::Seconds(tree->Length("Idle") * float(Random::IntBetween(5, 8)));
    tree->Stop();
    co_await engine::Seconds(Random::Float(3, 5));
  }
}

}  // namespace features
