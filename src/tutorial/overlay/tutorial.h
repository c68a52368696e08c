// The overlay through which a tutorial talks to the player: the guide and her lines, a hand, an arrow, a spotlight, and
// one box of the screen that takes a tap. It swallows all other taps, and they advance the lines. It knows no tutorial:
// a script on the same object drives it, by callbacks or as one routine.
//
//   co_await overlay->Say(TUTORIAL_DIALOG_SHOP);            until the player has tapped through all lines
//   overlay->ShowDialog(TUTORIAL_DIALOG_SWEEP);             stays open; a caught tap advances it
//   co_await overlay->Tap(button->GetObject(), {100, 100}); hand and box; the tap does not reach the button itself
//   button->Click();
//   overlay->End();
//
// What it points at is a Spot, mostly a widget; sizes are interface units. A pad that would cover what is pointed at
// stands at the other edge of the screen. It chooses its place when a line starts and when something new is pointed at;
// a pointer that moves does not drive it about.
#pragma once
#include <optional>

#include "engine/scene/singleton.h"
#include "engine/widgets/buttons.h"
#include "engine/widgets/drag_item.h"
#include "engine/widgets/images.h"
#include "engine/widgets/play_tween.h"
#include "tutorial/overlay/hand.h"
#include "tutorial/overlay/spot.h"

namespace tutorial {

// Where a pointer comes from or how it is turned; see ShowHand() and ShowArrow().
enum class ArrowDir { Top, Left, Down, RightDown, LeftDown };

// The guide with her speech bubble. Its tween group 100 opens it, 200 closes it.
class TutorialPad : public engine::Component {
 public:
  PART(engine::PlayTween, playTween);
  PART(engine::Sprite, spriteGuilder, spriteGuilderShadow, spritePadArrow, spriteMore);
  PART(engine::Label, labelDialog);
  PART(engine::Object, body);  // moved so that she and her bubble together stand in the middle
};

class Tutorial : public engine::SceneSingleton<Tutorial> {
 public:
  using Vec2 = engine::Vec2;
  using Vec3 = engine::Vec3;

  PART(engine::Button, fullscreenButton);   // hidden at first in battles; hide it to let taps reach the screens
  PART(engine::Listener, tutorialCatcher);  // the box that takes a tap, press or drag
  PART(engine::Object, catcherRoot, targetDragDrop, arrow, focus, focusCenter);
  PART(TutorialHand, hand, dragHand);
  PART(TutorialPad, dialog, dialog2);  // the floating and the fixed pad
  PART(engine::PlayTween, dialogFixPad);
  PART(engine::Label, labelDialogFixPad);
  std::vector<engine::Ref<engine::Object>> FIELD(boardPos);  // places of the floating pad
  PART(engine::Object, fixedPos);                            // and that of the fixed one

  // A new overlay above all views of the home scene, also above those that open later. Find() gives the one that
  // stands.
  static Tutorial& Make();

  // --- Steps to wait for ---

  // Shows a row of TutorialText until its pad has closed.
  engine::Routine<> Say(int dialogId);
  // Waits until that line of the open dialogue has started, counted from 0, or the dialogue is over.
  engine::Routine<> LineStarts(int index);
  engine::Routine<> DialogCloses();
  // Points the hand at a spot and waits for a tap in a box around it; then the hand is hidden. The step throws when
  // what is pointed at goes before the tap.
  engine::Routine<> Tap(Spot spot, Vec2 size, ArrowDir dir = ArrowDir::Top);
  engine::Routine<> Click(Spot spot, Vec2 size);  // the box alone, as WaitClick()

  // --- Lines ---

  // `onStart` and `onEnd` hear the index of each line as it starts and when it is fully shown; the first line stands at
  // once, the others are typed. `onFinished` runs when the pad has closed, and never when another dialogue replaces it.
  void ShowDialog(int dialogId, engine::Callback<int> onStart = {}, engine::Callback<int> onEnd = {},
                  engine::Callback<> onFinished = {});
  void ShowDialog(int dialogId, bool isFlip, engine::Callback<int> onStart, engine::Callback<int> onEnd,
                  engine::Callback<> onFinished);
  // Completes the line that is being typed, or shows the next, or closes the pad. Nothing without a dialogue.
  void NextDialog();
  // Like NextDialog(), but also skips the rest of a line that is being typed: for when the player has done what the
  // line asks.
  void GoOn();
  bool PauseDialog = false;  // taps do not advance the lines; NextDialog() clears it
  bool HasDialog() const { return mDialogId != NoDialog; }
  // The pad of the line that has just started also leaves these places free: the way of a hand that will move, or what
  // the line speaks about.
  void KeepClearOf(const std::vector<Vec3>& places);
  void ShowFixPad(const std::string& text);  // a plain note at the upper edge
  void HideFixPad();

  // --- Pointers ---

  // The fingertip is at the spot. The hand lies below and to the right of it for Top and Left, below and to the left
  // for RightDown, above it for Down; LeftDown keeps the last pose. At the screen's edge it turns so that it stays in
  // sight.
  void ShowHand(Spot spot, ArrowDir dir = ArrowDir::Top);
  void HideHand();
  void ShowHandDrag(Spot from, Spot to, float seconds);  // over and over
  TutorialHand& LendHand();                              // shown, and placed by the caller until it is hidden
  void HideHandDrag();
  // The tip is near the spot. The arrow points up for Top, left for Left, down for Down, and so on.
  void ShowArrow(Spot spot, ArrowDir dir);
  void HideArrow();
  void Focus(Spot spot, bool forceTop = false);  // darkens all but a circle; `forceTop` darkens the pads too
  void Unfocus();

  // --- The box ---
  //
  // It covers all of the widget that it belongs to, also where `size` is smaller, and a tap in it sounds like one on
  // that widget. A tap beside it darkens everything else, until the box has had its own.

  // A tap in the box first advances the dialogue; `onClick` runs at the end of that frame.
  void WaitClick(Spot spot, Vec2 size, engine::Callback<> onClick);
  // `onPressDown` hears how the finger presses the box. Taps beside it still advance the dialogue.
  void RegisterPressDown(Spot spot, Vec2 size, engine::Callback<engine::Listener::Finger> onPressDown);
  void UnRegisterPressDown();
  // The box can be carried. `onRelease` hears what it was dropped on: `targetDragDrop`, something else, or null.
  void RegisterDragDropItem(Spot spot, Vec2 size, Spot target, Vec2 targetSize, engine::Callback<> onClone,
                            engine::Callback<> onDragDropStart, engine::Callback<> onDragEnd,
                            engine::Callback<engine::Object*> onRelease);
  void UnRegisterDragDropItem();
  Vec3 DragPosition() const;  // of the box: under the finger while it is carried

  // Takes away all that is shown or armed, without any callback. The full-screen button stays as it is.
  void Clear();

  void End();  // removes the overlay and its script at once; completion.h has the report to the server

  // --- For robots ---

  // What would bring the tutorial on now, in interface units from the middle of the screen.
  struct Wish {
    enum Kind { Read, Tap, Hold, Drag } kind;  // Read: a tap anywhere advances the lines
    Vec2 at{0}, to{0};
  };
  // None while the overlay waits for nothing, or for a pad's tween. Scripts have the steps "obey guide", which does the
  // next wish, and "read guide", which taps through the lines until a box is armed or the pad has closed.
  std::optional<Wish> Wanted() const;

  void Created() override;
  void LateUpdate() override;

 protected:
  void TurnArrow(Spot spot, float degrees);
  void Place(engine::Object& pointer, Spot spot);  // there it stays

 private:
  static constexpr int NoDialog = -1;

  void OnTapScreen();
  void OnTapCatcher();
  bool TapAdvances() const;
  void PlayPad(int group, engine::Callback<> finished);
  void StartLine();
  engine::Routine<> ShowDialogWords();
  void CloseDialog();
  void DropDialog();
  void PoseHand();
  void ArmCatcher(Spot spot, Vec2 size);
  void DisarmCatcher();
  int PlacesUnderPadAt(Vec2 place) const;
  Vec2 OppositePlace() const;
  void PlacePad(float seconds);
  engine::Routine<> DragHandLoop(Spot from, Spot to, float seconds);
  engine::Routine<> CallInNextFrame(std::vector<engine::Callback<>> calls);

  int mDialogId = NoDialog;
  int mCurrentDialog = -1;  // the line that is shown
  engine::Callback<int> mOnDialogStart, mOnDialogEnd;
  engine::Callback<> mOnDialogFinished;
  engine::Ref<TutorialPad> mPad;
  engine::Ref<engine::Object> mPadPlace;  // where the pad stands when nothing is in its way
  bool mPadDodges = false;                // the pad stands at the opposite edge
  bool mPadStands = false;                // its place has been chosen for what is shown now
  std::vector<Vec2> mKeptClear;           // places that this line's pad must not cover, from the overlay's middle
  bool mDialogSaying = false, mPlayingTween = false;
  std::vector<engine::Callback<>> mOnClick;  // not empty while a tap is awaited
  std::map<engine::Object*, Spot> mSpots;    // of all pointers
  ArrowDir mHandDir = ArrowDir::Top;
  Vec2 mScreen{0};  // its size when the pointers were turned and the pad placed
  engine::RoutineRef mTyping, mDragLoop;
  engine::Tween mPosTween, mFocusTween;
};

}  // namespace tutorial
