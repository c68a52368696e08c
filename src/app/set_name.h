// The player chooses what the herald shouts.
#pragma once
#include "engine/widgets/text_input.h"
#include "ui/view.h"

namespace app {

class ViewSetName : public ui::View {
 public:
  engine::Ref<engine::TextInput> inputName;
  engine::Ref<engine::Label> labelFeelback;  // what is wrong with a name
  engine::Ref<engine::PlayTween> feedbackPlayer;
  engine::Ref<engine::Button> buttonRandom, buttonConfirm;

  void OnStart() override;

  // The text that says why a name is refused; 0: it may be used.
  static int Fault(const std::string& name);

 private:
  void RandomCreatName();
  void OnTapConfirm();
  void ShowLabelFeelBack(int text);
  bool isCH = false;  // the next proposal is a Chinese name
};

}  // namespace app
