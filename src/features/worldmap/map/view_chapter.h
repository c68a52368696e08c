// The title card of a chapter. It stays for `duration`, plays the chapter's opening dialogue if there is one, tells the
// server that the chapter was shown, and closes. The prologue's card (chapter 0) only waits.
//
//   ViewChapter& card = ViewManager::Show<ViewChapter>();
//   card.SetInfo(chapter);
//   co_await Next(card.afterClose);
#pragma once
#include "engine/widgets/label.h"
#include "ui/view.h"

namespace features {

class ViewChapter : public ui::View {
 public:
  float FIELD(duration, 3);  // seconds
  PART(engine::Label, labelChapter, labelName);
  PART(engine::Object, scenery);  // the parent of the chapter's landscape

  void SetInfo(int chapter);
  void OnStart() override;

 private:
  engine::Routine<> Announce();
  engine::Routine<> ShowDialog(int dialog);
  engine::Routine<> EndChapter();

  int mChapter = 0;
};

}  // namespace features
