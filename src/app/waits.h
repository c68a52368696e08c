// What the phases of the title screen wait for.
#pragma once
#include <string>

#include "proto/shared.sproto.h"
#include "ui/view.h"

namespace app {

engine::Routine Click(engine::Button& button);  // the only thing that the button does meanwhile
engine::Routine Closing(ui::View& view);

// Show a system box as soon as no other is open, and end when it is closed.
engine::Routine Tell(std::string text, int button);
engine::Routine TellServerError(std::shared_ptr<QuillornSprotoType::Error> error);

}  // namespace app
