// A screen or popup: everything that opens over a scene and closes again. ViewManager makes it from its template; its
// creator fills it at once, through whatever SetInfo() the class has:
//
//   ViewManager::Show<ViewMail>().SetInfo(mail);     // SetInfo() runs before OnStart(); docs/screens.md has the rest
//
// Life of a view with a PlayTween on its object (hooks left, events right):
//
//   inside Show()      OnCreate()
//   first frame        OnStart(),  then afterStart,  then the tweens of group `showAnim`, input locked
//   they have ended    OnStartTweenFinished(),  then afterStartTween
//   Close()            OnClose(),  then afterClose,  then the tweens of group `hideAnim`, input locked
//   they have ended    afterCloseTween,  then OnCloseTweenFinished(),  then it is destroyed
//
// Without a PlayTween nothing is locked, both "have ended" lines never happen, and it is destroyed in Close()'s frame.
// Chain the next popup on afterClose: it opens while this one still fades.
//
// When the view right above it has gone, however it went, OnUncovered() runs, then afterUncovered. So a view opens
// another one without a thought of what that may change.
#pragma once
#include "engine/widgets/buttons.h"
#include "engine/widgets/play_tween.h"
#include "ui/view_templates.h"

namespace ui {

class View : public engine::Component {
 public:
  int FIELD(showAnim, 100);  // 0: it is there at once, without the first "have ended" line
  int FIELD(hideAnim, 200);
  // By default the PlayTween on the view's own object. A view that plays its own groups, without the lock, takes it
  // over in OnStart(): std::exchange(playTween, {}).
  engine::PartRef<engine::PlayTween> FIELD(playTween);
  OPTIONAL_PART(engine::Button, buttonClose);  // closes the view; binds to the child of that name
  bool FIELD(covers, true);  // false: a note that passes by, while the player goes on with the view below

  engine::Event<> afterStart, afterStartTween, afterClose, afterCloseTween, afterUncovered;

  // Only the first call does anything; whoever closes it, hooks and events come once.
  void Close();
  bool IsClosing() const { return mClosing; }

  virtual void OnCreate() {}
  virtual void OnStart() {}
  virtual void OnStartTweenFinished() {}
  virtual void OnClose() {}
  virtual void OnCloseTweenFinished() {}
  virtual void OnUncovered() { UpdateInfo(); }
  // Shows the player's state as it is now, at any time after SetInfo(). The view calls it after its own calls to the
  // server.
  virtual void UpdateInfo() {}

  void Created() final;
  void Started() final;

 private:
  friend class ViewManager;
  bool LosesCover(View* above);  // takes note of the view that lies right above it now
  void StartTweenFinished();
  void CloseTweenFinished();
  void Play(int group, void (View::*finished)());

  bool mClosing = false, mCovered = false;
  engine::Ref<View> mAbove;
};

}  // namespace ui
