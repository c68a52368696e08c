// Opens the screen where a source (sources.h) gives its item, and names the source's icon.
#pragma once
#include <string_view>

#include "features/guides/sources.h"
#include "ui/view.h"

namespace features {

// Opens the screen as the home base does, with its HUD hidden. Does nothing in other scenes.
void OpenFromHome(const Source& source);
// Opens the screen over the ones that are open, without the HUD. Works for drills, corps trials, gold for gems and the
// gem shop. Null when no view has opened.
ui::View* OpenOnTop(const Source& source);

std::string_view SignOf(const Source& source);  // a sprite

}  // namespace features
