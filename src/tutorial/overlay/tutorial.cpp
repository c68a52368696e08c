// The overlay's life, its pointers and its box. The lines are in tutorial_lines.cpp.
#include "tutorial/overlay/tutorial.h"

#include "data/tables/Sfx.h"
#include "engine/base/clock.h"
#include "engine/scene/templates.h"
#include "engine/widgets/interface.h"
#include "ui/roots.h"
#include "ui/sound/sfx_manager.h"

namespace tutorial {

// Keeps pointers on what they point at and turns taps in the box into callbacks. Showing a pointer
// stores its Spot in mSpots, and LateUpdate() asks the stored spots again for their places, then
// lets the pad choose its own. ArmCatcher() puts the box up for a tap, a press or a drag. For a
// tap, WaitClick() queues a callback in mOnClick, and OnTapCatcher() empties that queue, takes the
// box away, advances the dialogue and runs the callbacks at the end of the frame. Click() and
// Tap() wrap this path as routines.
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
  // Noted here so that the first LateUpdate() does not take the initial size for a change.
  mScreen = ui::Roots::Scene().Size();
}

void Tutorial::LateUpdate() {
  // A spot without a place leaves its pointer where it was last.
  for (const auto& [pointer, spot] : mSpots)
    if (const auto place = spot.Now()) PlaceFlat(*pointer, *place);
  // The pointers have moved by now, so PoseHand() reads the new position. Clearing mPadStands
  // makes PlacePad() below choose again in this same frame.
  if (const Vec2 screen = ui::Roots::Scene().Size(); std::exchange(mScreen, screen) != screen) {
    PoseHand();
    if (mPadPlace) mPadPlace->Get<engine::Widget>()->FollowAnchor();
    mPadStands = false;
  }
  PlacePad(engine::Time::realDelta);
}

void Tutorial::Place(Object& pointer, Spot spot) {
  if (const auto place = spot.Now()) PlaceFlat(pointer, *place);
  mSpots.insert_or_assign(&pointer, std::move(spot));
}

void Tutorial::ShowHand(Spot spot, ArrowDir dir) {
  Place(LendHand().GetObject(), std::move(spot));
  mPadStands = false;
  hand->Get<engine::PlayTween>()->Play();
  // Returns before mHandDir changes, so a later change of the screen also repeats the old pose.
  if (dir == ArrowDir::LeftDown) return;
  mHandDir = dir;
  PoseHand();
}

TutorialHand& Tutorial::LendHand() {
  // Without its spot, LateUpdate() no longer moves the hand and the borrower can.
  mSpots.erase(&hand->GetObject());
  hand->Show(true);
  return *hand;
}

// The hand is drawn below and to the right of the fingertip; a scale of -1 mirrors it, a turn of
// 70 degrees lifts it above. On a screen of 1280 x 720, room is (556, 276). With Top at (600, 0)
// the hand is mirrored to the left and not turned; with Down at (0, 0) it is mirrored and turned
// by -70.
void Tutorial::PoseHand() {
  Object& object = hand->GetObject();
  const ArrowDir dir = mHandDir;
  const Vec2 at = object.Position();
  const Vec2 room = ui::Roots::Scene().Size() / 2.0f - HandReach;
  const bool above = dir == ArrowDir::Down ? at.y < room.y : at.y < -room.y;
  const bool left = dir == ArrowDir::Down || dir == ArrowDir::RightDown ? at.x > -room.x : at.x > room.x;
  const float side = left ? -1 : 1;
  TurnFlat(object, above ? 70 * side : 0);
  object.SetScale({side, 1, 1});
}

void Tutorial::HideHand() { hand->Show(false); }

void Tutorial::ShowHandDrag(Spot from, Spot to, float seconds) {
  // An old loop would otherwise move the same hand along with the new one.
  HideHandDrag();
  dragHand->Pause();
  mDragLoop = Run(DragHandLoop(std::move(from), std::move(to), seconds));
}

Routine<> Tutorial::DragHandLoop(Spot from, Spot to, float seconds) {
  Object& object = dragHand->GetObject();
  while (true) {
    // The hidden hand is put on the target for a moment to learn the end in local coordinates,
    // which the tween needs. Both spots are asked again in each round, so a moved target counts
    // from the next round on.
    if (const auto place = to.Now()) PlaceFlat(object, *place);
    const Vec3 end = object.Position();
    if (const auto place = from.Now()) PlaceFlat(object, *place);
    dragHand->SetPressed(false);
    dragHand->Show(true);
    co_await Seconds(0.5f);
    dragHand->SetPressed(true);
    dragHand->wave->PlayOnce();
    co_await Seconds(0.5f);
    mPosTween = engine::MoveTo(object, end, seconds);
    // Covers the move and half a second of rest before letting go. With a move of 1 second, a
    // whole round takes 3.8 seconds.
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
  // The tween runs apart from the loop and would carry the hand on.
  mPosTween.Kill();
  dragHand->Show(false);
}

void Tutorial::ShowArrow(Spot spot, ArrowDir dir) {
  // Indexed by ArrowDir, so the order must match the enum: RightDown is 3 and gives -145.
  static constexpr float Degrees[] = {0, 90, 180, -145, 145};
  TurnArrow(std::move(spot), Degrees[int(dir)]);
}

void Tutorial::TurnArrow(Spot spot, float degrees) {
  arrow->SetActive(true);
  Place(*arrow, std::move(spot));
  mPadStands = false;
  TurnFlat(*arrow, degrees);
}

void Tutorial::HideArrow() { arrow->SetActive(false); }

void Tutorial::Focus(Spot spot, bool forceTop) {
  if (forceTop) focus->Get<engine::Widget>()->onTop = true;
  Place(*focusCenter, std::move(spot));
  mPadStands = false;
  // A second call may come while the circle still shrinks.
  mFocusTween.Kill();
  mFocusTween = engine::ScaleTo(*focusCenter, 1, FocusSeconds);
  mFocusTween.From(Vec3(FocusStartScale)).Eased(engine::Ease::OutSine).RealTime();
  focus->SetActive(true);
}

void Tutorial::Unfocus() { focus->SetActive(false); }

void Tutorial::ArmCatcher(Spot spot, Vec2 size) {
  // Read before the spot is moved away below. A size of 100 x 100 on a widget of 240 x 60 gives a
  // box of 240 x 100.
  const Vec2 box = glm::max(size, spot.Size());
  catcherRoot->SetActive(true);
  Place(*catcherRoot, std::move(spot));
  mPadStands = false;
  tutorialCatcher->GetObject().SetSize(box);
}

void Tutorial::DisarmCatcher() {
  catcherRoot->SetActive(false);
  Unfocus();
}

// A button that code clicks in the same frame is not heard twice. The places of a field have sounds of their own.
static void SoundTapOn(const Spot& spot) {
  const Object* thing = spot.Thing();
  if (!thing) return;
  if (auto* button = thing->Get<engine::Button>())
    engine::Button::clicked.Raise(*button);
  else
    ui::SFXManager::Instance().Play(data::ERId::SFX_CLICK_NORMAL_BUTTON);
}

void Tutorial::WaitClick(Spot spot, Vec2 size, Callback<> onClick) {
  ArmCatcher(std::move(spot), size);
  mOnClick.push_back(std::move(onClick));
}

void Tutorial::OnTapCatcher() {
  // An empty queue means that the box is armed for a press or a drag, which a tap must not end.
  if (mOnClick.empty()) return;
  // Emptied and disarmed before GoOn(), because a line's callback may arm the box for the next
  // step, and that must survive.
  auto waiting = std::exchange(mOnClick, {});
  SoundTapOn(mSpots.at(&*catcherRoot));
  DisarmCatcher();
  if (!PauseDialog) GoOn();
  Run(CallInNextFrame(std::move(waiting)));
}

Routine<> Tutorial::CallInNextFrame(std::vector<Callback<>> calls) {
  co_await engine::EndOfFrame();
  for (const Callback<>& call : calls) call();
}

Routine<> Tutorial::Click(Spot spot, Vec2 size) {
  const auto tapped = std::make_shared<bool>(false);
  WaitClick(spot, size, engine::Unowned([tapped] { *tapped = true; }));
  // The flag is shared by this routine and the queued callback. A count of 1 means that the
  // callback was dropped untapped, as by Clear(), so the wait ends then too.
  co_await engine::Until([&] { return *tapped || !spot.Now() || tapped.use_count() == 1; });
  if (*tapped) co_return;
  mOnClick.clear();
  DisarmCatcher();
  HideHand();
  throw std::runtime_error(spot.Name() + " went while the tutorial pointed at it");
}

Routine<> Tutorial::Tap(Spot spot, Vec2 size, ArrowDir dir) {
  ShowHand(spot, dir);
  // When this throws, Click() has already hidden the hand.
  co_await Click(std::move(spot), size);
  HideHand();
}

void Tutorial::RegisterPressDown(Spot spot, Vec2 size, Callback<engine::Listener::Finger> onPressDown) {
  ArmCatcher(std::move(spot), size);
  tutorialCatcher->press.Set(std::move(onPressDown));
}

void Tutorial::UnRegisterPressDown() {
  tutorialCatcher->press.Clear();
  DisarmCatcher();
}

void Tutorial::RegisterDragDropItem(Spot spot, Vec2 size, Spot target, Vec2 targetSize, Callback<> onClone,
                                    Callback<> onDragDropStart, Callback<> onDragEnd, Callback<Object*> onRelease) {
  targetDragDrop->SetActive(true);
  Place(*targetDragDrop, std::move(target));
  targetDragDrop->SetSize(targetSize);
  ArmCatcher(std::move(spot), size);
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
  DisarmCatcher();
  targetDragDrop->SetActive(false);
}

Vec3 Tutorial::DragPosition() const {
  const Vec2 carried = tutorialCatcher->Get<engine::Widget>()->shift;
  // The root stays on its spot while the box is carried, so the shift is measured from there.
  return Vec3(catcherRoot->World() * engine::Vec4(carried, 0, 1));
}

void Tutorial::Clear() {
  DropDialog();
  dialogFixPad->Show(false);
  HideHand();
  HideHandDrag();
  HideArrow();
  Unfocus();
  // A Click() still waiting then throws, since its callback is gone.
  mOnClick.clear();
  UnRegisterPressDown();
  UnRegisterDragDropItem();
}

void Tutorial::End() { GetObject().DestroyNow(); }

std::optional<Tutorial::Wish> Tutorial::Wanted() const {
  if (!Running()) return {};
  if (catcherRoot->ActiveSelf()) {
    const Vec2 at = catcherRoot->Position();
    // The queue tells a tap from the other uses of the box, and an active target tells a drag from
    // a press.
    if (!mOnClick.empty()) return Wish{Wish::Tap, at};
    if (targetDragDrop->ActiveSelf()) return Wish{Wish::Drag, at, targetDragDrop->Position()};
    return Wish{Wish::Hold, at};
  }
  if (TapAdvances() && fullscreenButton->Running()) return Wish{Wish::Read};
  return {};
}

}  // namespace tutorial
