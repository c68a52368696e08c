// How the screen of a source is opened, and the sign that stands for it.
#pragma once
#include <string_view>

#include "features/guides/sources.h"
#include "ui/view.h"

namespace features {

// As from the home base, whose HUD then hides. Nothing in other scenes.
void OpenFromHome(const Source& source);
// Over whatever is open, without the HUD: drills, corps trials, gold for gems and the gem shop. Null when no view has
// opened.
ui::View* OpenOnTop(const Source& source);

std::string_view SignOf(const Source& source);  // a sprite

}  // namespace features
