// Edits the steering values of BoidConfig while units move. What was edited holds until the scene goes, also over
// restarts of the playground, which read the file again.
#pragma once
#include <map>

#include "core/fint.h"
#include "engine/scene/type.h"

namespace tools {

class BoidConfigModifier : public engine::Component {
 public:
  void Draw();  // rows for the playground's window
  void Update() override;

 private:
  std::map<core::FInt*, core::FInt> mEdited;
};

}  // namespace tools
