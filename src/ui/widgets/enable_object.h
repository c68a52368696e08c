// Makes a button toggle the visibility of `target`.
#pragma once
#include "engine/widgets/buttons.h"

namespace ui {

class EnableObject : public engine::Component {
 public:
  engine::PartRef<engine::Button> FIELD(button);  // the one on the same object when there is none
  PART(engine::Object, target);

  void Started() override;
  void OnClick() { target->SetActive(!target->ActiveSelf()); }
};

}  // namespace ui
