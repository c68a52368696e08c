#pragma once
#include "ui/view.h"

namespace ui {

// Opens one view and keeps hold of it, for code that is no view itself.
class Controller {
 public:
  virtual ~Controller() = default;

  virtual void Present() = 0;                    // shows the view and stores it in mView
  View* GetView() const { return mView.Get(); }  // null before Present() and once the view is destroyed
  void CloseView() {
    if (mView) mView->Close();
  }

 protected:
  engine::Ref<View> mView;
};

}  // namespace ui
