// The overlay's life, its pointers and its box. The lines are in tutorial_lines.cpp.
#include "tutorial/overlay/tutorial.h"

#include "engine/base/clock.h"
#include "engine/scene/templates.h"
#include "engine/widgets/interface.h"
#include "ui/roots.h"

namespace tutorial {

COMPONENT(tutorial::Tutorial, engine::Component)

using engine::Callback;
using engine::Object;
using engine::Routine;
using engine::Seconds;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr float HandReach = 84;  // interface units from the fingertip to the cuff
constexpr float FocusStartScale = 5, FocusSeconds = 0.3f;

// Depth is left out: a place that a camera has computed may lie anywhere along its view.
void PlaceFlat(Object& object, Vec3 world) {
  object.SetWorldPosition(world);
  object.SetPosition(Vec3(Vec2(object.Position()), 0));
}

void TurnFlat(Object& object, float degrees) { object.SetRotation(engine::FromEuler({0, 0, degrees})); }

}  // namespace

Tutorial& Tutorial::Make() { return engine::Templates::Make<Tutorial>("Tutorial/PAN_Tutorial", &ui::Roots::Popups()); }

void Tutorial::Created() {
  fullscreenButton->click.Set(this, &Tutorial::OnTapScreen);
  tutorialCatcher->click.Set(this, &Tutorial::OnTapCatcher);
}

void Tutorial::LateUpdate() {
  if (mFollowed) {
    PlaceFlat(*catcherRoot, mFollowed->WorldPosition());
    PlaceFlat(hand->GetObject(), mFollowed->WorldPosition());
  }
  PlacePad(engine::Time::realDelta);
}

void Tutorial::ShowHand(Vec3 pos, ArrowDir dir) {
  Object& object = hand->GetObject();
  PlaceFlat(object, pos);
  hand->Show(true);
  mPadStands = false;
  object.Get<engine::PlayTween>()->Play();
  if (dir == ArrowDir::LeftDown) return;

  const Vec2 at = object.Position();
  const Vec2 room = ui::Roots::Scene().Size() / 2.0f - HandReach;
  const bool above = dir == ArrowDir::Down ? at.y < room.y : at.y < -room.y;
  const bool left = dir == ArrowDir::Down || dir == ArrowDir::RightDown ? at.x > -room.x : at.x > room.x;
  const float side = left ? -1 : 1;
  TurnFlat(object, above ? 70 * side : 0);
  object.SetScale({side, 1, 1});
}

void Tutorial::HideHand() { hand->Show(false); }

void Tutorial::ShowHandDrag(Vec3 initPos, Vec3 targetPos, float seconds) {
  HideHandDrag();
  Object& object = dragHand->GetObject();
  PlaceFlat(object, targetPos);
  const Vec3 to = object.Position();
  PlaceFlat(object, initPos);
  dragHand->Pause();
  mDragLoop = Run(DragHandLoop(object.Position(), to, seconds));
}

Routine<> Tutorial::DragHandLoop(Vec3 from, Vec3 to, float seconds) {
  while (true) {
    dragHand->GetObject().SetPosition(from);
    dragHand->SetPressed(false);
    dragHand->Show(true);
    co_await Seconds(0.5f);
    dragHand->SetPressed(true);
    dragHand->wave->PlayOnce();
    co_await Seconds(0.5f);
    mPosTween = engine::MoveTo(dragHand->GetObject(), to, seconds);
    co_await Seconds(seconds + 0.5f);
    dragHand->SetPressed(false);
    dragHand->wave->PlayOnce();
    co_await Seconds(1);
    dragHand->Show(false);
    co_await Seconds(0.3f);
  }
}

void Tutorial::HideHandDrag() {
  mDragLoop.Stop();
  mPosTween.Kill();
  dragHand->Show(false);
}

void Tutorial::ShowArrow(Vec3 pos, ArrowDir dir) {
  static constexpr float Degrees[] = {0, 90, 180, -145, 145};
  TurnArrow(pos, Degrees[int(dir)]);
}

void Tutorial::TurnArrow(Vec3 pos, float degrees) {
  arrow->SetActive(true);
  mPadStands = false;
  PlaceFlat(*arrow, pos);
  TurnFlat(*arrow, degrees);
}

void Tutorial::HideArrow() { arrow->SetActive(false); }

void Tutorial::Focus(Vec3 pos, bool forceTop) {
  if (forceTop) focus->Get<engine::Widget>()->onTop = true;
  PlaceFlat(*focusCenter, pos);
  mFocusTween.Kill();
  mFocusTween = engine::ScaleTo(*focusCenter, 1, FocusSeconds);
  mFocusTween.From(Vec3(FocusStartScale)).Eased(engine::Ease::OutSine).RealTime();
  focus->SetActive(true);
  mPadStands = false;
}

void Tutorial::Unfocus() { focus->SetActive(false); }

void Tutorial::ArmCatcher(Vec3 pos, Vec2 size) {
  mFollowed = {};
  catcherRoot->SetActive(true);
  PlaceFlat(*catcherRoot, pos);
  tutorialCatcher->GetObject().SetSize(size);
  mPadStands = false;
}

void Tutorial::WaitClick(Vec3 pos, Vec2 size, Callback<> onClick) {
  ArmCatcher(pos, size);
  mOnClick.push_back(std::move(onClick));
}

void Tutorial::OnTapCatcher() {
  if (mOnClick.empty()) return;
  auto waiting = std::exchange(mOnClick, {});
  mFollowed = {};
  catcherRoot->SetActive(false);
  if (!PauseDialog) GoOn();
  Run(CallInNextFrame(std::move(waiting)));
}

Routine<> Tutorial::CallInNextFrame(std::vector<Callback<>> calls) {
  co_await engine::EndOfFrame();
  for (const Callback<>& call : calls) call();
}

Routine<> Tutorial::Click(Vec3 pos, Vec2 size) {
  const bool tapped = co_await engine::Await<>([&](Callback<> heard) { WaitClick(pos, size, std::move(heard)); });
  if (!tapped) throw std::runtime_error("the tutorial's box was taken away before the tap");
}

Routine<> Tutorial::Tap(Vec3 pos, Vec2 size, ArrowDir dir) {
  ShowHand(pos, dir);
  co_await Click(pos, size);
  HideHand();
}

Routine<> Tutorial::Tap(Object& target, Vec2 size, ArrowDir dir) { return TapFollowing(&target, size, dir); }

Routine<> Tutorial::TapFollowing(engine::Ref<Object> followed, Vec2 size, ArrowDir dir) {
  const std::string path = followed->Path();
  const auto tapped = std::make_shared<bool>(false);
  ShowHand(followed->WorldPosition(), dir);
  WaitClick(followed->WorldPosition(), size, engine::Unowned([tapped] { *tapped = true; }));
  mFollowed = followed;
  co_await engine::Until([&] { return *tapped || !followed || tapped.use_count() == 1; });
  HideHand();
  if (*tapped) co_return;
  mOnClick.clear();
  catcherRoot->SetActive(false);
  throw std::runtime_error(path + " went while the tutorial pointed at it");
}

void Tutorial::RegisterPressDown(Vec3 pos, Vec2 size, Callback<bool> onPressDown) {
  ArmCatcher(pos, size);
  tutorialCatcher->press.Set(std::move(onPressDown));
}

void Tutorial::UnRegisterPressDown() {
  tutorialCatcher->press.Clear();
  catcherRoot->SetActive(false);
}

void Tutorial::RegisterDragDropItem(Vec3 pos, Vec2 size, Vec3 targetPos, Vec2 targetSize, Callback<> onClone,
                                    Callback<> onDragDropStart, Callback<> onDragEnd, Callback<Object*> onRelease) {
  targetDragDrop->SetActive(true);
  PlaceFlat(*targetDragDrop, targetPos);
  targetDragDrop->SetSize(targetSize);
  ArmCatcher(pos, size);
  engine::DragItem& item = *tutorialCatcher->Get<engine::DragItem>();
  item.interactable = true;
  item.cloned.Set(std::move(onClone));
  item.started.Set(std::move(onDragDropStart));
  item.ended.Set(std::move(onDragEnd));
  item.released.Set(std::move(onRelease));
}

void Tutorial::UnRegisterDragDropItem() {
  engine::DragItem& item = *tutorialCatcher->Get<engine::DragItem>();
  item.interactable = false;
  item.ended.Clear();  // hiding the box while it is carried would raise these two
  item.released.Clear();
  catcherRoot->SetActive(false);
  targetDragDrop->SetActive(false);
}

Vec3 Tutorial::DragPosition() const {
  const Vec2 carried = tutorialCatcher->Get<engine::Widget>()->shift;
  return Vec3(catcherRoot->World() * engine::Vec4(carried, 0, 1));
}

void Tutorial::Clear() {
  DropDialog();
  dialogFixPad->Show(false);
  HideHand();
  HideHandDrag();
  HideArrow();
  Unfocus();
  mOnClick.clear();
  mFollowed = {};
  UnRegisterPressDown();
  UnRegisterDragDropItem();
}

void Tutorial::End() { GetObject().DestroyNow(); }

std::optional<Tutorial::Wish> Tutorial::Wanted() const {
  if (!Running()) return {};
  if (catcherRoot->ActiveSelf()) {
    const Vec2 at = catcherRoot->Position();
    if (!mOnClick.empty()) return Wish{Wish::Tap, at};
    if (targetDragDrop->ActiveSelf()) return Wish{Wish::Drag, at, targetDragDrop->Position()};
    return Wish{Wish::Hold, at};
  }
  if (TapAdvances() && fullscreenButton->Running()) return Wish{Wish::Read};
  return {};
}

}  // namespace tutorial
