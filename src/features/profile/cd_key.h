// The player types a gift code and receives its rewards.
#pragma once
#include "engine/widgets/text_input.h"
#include "ui/view.h"

namespace features {

class ViewCDKey : public ui::View {
 public:
  PART(engine::TextInput, inputCDKey);
  PART(engine::Button, buttonConfirm);
  PART(engine::Object, tipNormal, tipWarnning);  // one of the two is shown
  OPTIONAL_PART(engine::PlayTween, playerTweenWarnning);

  void OnStart() override;
  void OnStartTweenFinished() override { inputCDKey->Focus(); }

 private:
  engine::Routine<> OnTapConfirm();
  void UpdateTip(bool isNormal);
};

}  // namespace features
