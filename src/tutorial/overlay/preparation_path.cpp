#include "tutorial/overlay/preparation_path.h"

#include "battlefield/paths/arrow_strip.h"
#include "tutorial/overlay/battle_guide.h"

namespace tutorial {

COMPONENT(tutorial::BattleTutorialPreparationPath, engine::Component)

// The arrow on the ground, in map units from the troop. The template's route follows the same curve in fewer points.
constexpr engine::Vec2 PathWayPoints[] = {{0.0f, 0.0f},
                                          {-0.7835578f, 0.8666345f},
                                          {-1.603034f, 1.748384f},
                                          {-2.421471f, 2.609081f},
                                          {-3.269917f, 3.48149f},
                                          {-4.096014f, 4.311574f},
                                          {-4.349911f, 4.562796f},
                                          {-5.199269f, 5.389455f},
                                          {-6.067701f, 6.211836f},
                                          {-6.941661f, 7.014478f},
                                          {-7.217751f, 7.262497f},
                                          {-8.1255f, 8.05779f},
                                          {-9.024035f, 8.811913f},
                                          {-9.264536f, 9.007662f},
                                          {-10.19357f, 9.737071f},
                                          {-11.16228f, 10.44678f},
                                          {-12.17204f, 11.12054f},
                                          {-13.16134f, 11.6998f},
                                          {-13.42117f, 11.836f},
                                          {-14.48818f, 12.33035f},
                                          {-15.60279f, 12.78971f},
                                          {-16.69565f, 13.19471f},
                                          {-17.84251f, 13.57604f},
                                          {-18.25606f, 13.70329f},
                                          {-19.39829f, 14.02802f},
                                          {-20.55079f, 14.31768f},
                                          {-21.71108f, 14.57245f},
                                          {-22.87733f, 14.79241f},
                                          {-24.07243f, 14.98094f},
                                          {-25.25057f, 15.13045f},
                                          {-26.40968f, 15.24209f},
                                          {-27.61769f, 15.32028f},
                                          {-28.78304f, 15.35762f},
                                          {-29.24313f, 15.36171f},
                                          {-30.43149f, 15.34319f},
                                          {-31.63377f, 15.27949f},
                                          {-31.97286f, 15.25287f},
                                          {-33.14397f, 15.12769f},
                                          {-34.32836f, 14.93548f},
                                          {-34.63542f, 14.87534f},
                                          {-35.79676f, 14.61295f},
                                          {-36.94223f, 14.30459f},
                                          {-38.07624f, 13.95589f},
                                          {-39.20132f, 13.57142f},
                                          {-39.65404f, 13.40671f},
                                          {-40.76964f, 12.97809f},
                                          {-41.19638f, 12.80603f},
                                          {-42.31841f, 12.33374f},
                                          {-42.58732f, 12.21646f},
                                          {-43.68995f, 11.72016f},
                                          {-44.7632f, 11.21475f},
                                          {-45.81312f, 10.70086f},
                                          {-46.24397f, 10.48482f},
                                          {-47.30472f, 9.941144f},
                                          {-47.65724f, 9.756995f},
                                          {-48.71621f, 9.194435f},
                                          {-49.76347f, 8.625963f},
                                          {-50.79718f, 8.055529f},
                                          {-51.06298f, 7.906394f},
                                          {-52.09275f, 7.289229f},
                                          {-53.06882f, 6.641938f},
                                          {-54.03902f, 5.933955f},
                                          {-54.28922f, 5.740622f},
                                          {-55.20918f, 4.992009f},
                                          {-56.10244f, 4.211457f},
                                          {-56.97505f, 3.406146f},
                                          {-57.35954f, 3.041229f},
                                          {-58.23164f, 2.200747f},
                                          {-59.06721f, 1.393688f},
                                          {-59.30115f, 1.169873f},
                                          {-60.17786f, 0.3481836f},
                                          {-61.06231f, -0.4420156f},
                                          {-61.31235f, -0.6567764f},
                                          {-61.62269f, -0.9175653f}};
constexpr float SecondsBeforeAnotherTry = 1;

BattleTutorialPreparationPath& BattleTutorialPreparationPath::Make() {
  return engine::Templates::Make<BattleTutorialPreparationPath>("Tutorial/TutorialBattlePreparationPath");
}

static engine::Vec3 PlaceOnMap(engine::Vec2 mapPos) {
  return TutorialBattleGuide::PointOf(core::FVector2::FromVector2(mapPos));
}

std::vector<engine::Vec3> BattleTutorialPreparationPath::WayFrom(engine::Vec2 groupPos) {
  std::vector<engine::Vec3> way;
  for (const engine::Vec2 point : PathWayPoints) way.push_back(PlaceOnMap(groupPos + point));
  return way;
}

void BattleTutorialPreparationPath::InitDragPath(TutorialHand& hand, engine::Vec2 groupPos) {
  mHand = &hand;
  mGroupPos = groupPos;
  hand.Pause();
  mArrow = &dragPath.Make();
  auto& strip = *mArrow->GetBelow<battlefield::DraggableArrowStrip>();
  for (const engine::Vec2 point : PathWayPoints) strip.FeedPoint(groupPos + point);
  strip.ChangeStyle(battlefield::EArrowStripStyle::Tutorial);
  Run(Demonstrate(0));
}

engine::Routine<> BattleTutorialPreparationPath::Demonstrate(float delay) {
  if (delay > 0) co_await engine::Seconds(delay);
  mHand->Show(true);
  while (true) {
    mHand->SetPressed(false);
    co_await engine::Seconds(0.5f);
    mHand->wave->PlayOnce();
    mHand->SetPressed(true);
    co_await engine::Seconds(1);
    co_await route->Restart();
    co_await engine::Seconds(0.5f);
    mHand->wave->PlayOnce();
    mHand->SetPressed(false);
    co_await engine::Seconds(1);
    GetObject().SetPosition({0, 0, 0});
  }
}

void BattleTutorialPreparationPath::Rewind() {
  StopRoutines();
  route->Pause();
  GetObject().SetPosition({0, 0, 0});
}

void BattleTutorialPreparationPath::Hide() {
  Rewind();
  if (!mHand) return;
  mHand->wave->ShowRings(false);
  mHand->Show(false);
}

// NOLINTNEXTLINE(bugprone-virtual-near-miss): not the hook Shown()
void BattleTutorialPreparationPath::Show() {
  Rewind();
  if (mHand) Run(Demonstrate(SecondsBeforeAnotherTry));
}

void BattleTutorialPreparationPath::Deinit() {
  Rewind();
  if (const auto hand = std::exchange(mHand, {})) hand->Resume();
  if (const auto arrow = std::exchange(mArrow, {})) arrow->Destroy();
}

void BattleTutorialPreparationPath::LateUpdate() {
  if (!mHand || !engine::Camera::Main()) return;
  const engine::Vec3 along = GetObject().Position();
  mHand->GetObject().SetWorldPosition(PlaceOnMap(mGroupPos + engine::Vec2(along.x, along.z)));
}

void BattleTutorialPreparationPath::Destroyed() { Deinit(); }

}  // namespace tutorial
