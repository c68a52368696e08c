// Asks the player for a name, and offers random ones.
#pragma once
#include "engine/widgets/text_input.h"
#include "ui/view.h"

namespace features {

class ViewSetName : public ui::View {
 public:
  PART(engine::TextInput, inputName);
  PART(engine::Label, labelFeelback);  // what is wrong with a name
  PART(engine::PlayTween, feedbackPlayer);
  PART(engine::Button, buttonRandom, buttonConfirm);

  void OnStart() override;
  void OnStartTweenFinished() override { inputName->Focus(); }

  // The text that says why a name is refused; 0: it may be used.
  static int Fault(const std::string& name);

 private:
  void RandomCreatName();
  engine::Routine<> OnTapConfirm();
  void ShowLabelFeelBack(int text);
  bool isCH = false;  // the next proposal is a Chinese name
};

}  // namespace features
