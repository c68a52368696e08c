#pragma once
#include "ui/view.h"

namespace ui {

// The scene's music is silent from now until the view closes. Views that lie on each other share one silence: the music
// comes back when the last of them has gone.
void HushMusicFor(View& view);

}  // namespace ui
