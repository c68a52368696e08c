// The figure of another player's best hero, as it stands on the podium or walks through the base.
#pragma once
#include "engine/draw/model.h"
#include "state/wire.h"

namespace features {

// Null, with a warning in the log, when the server has named no hero or one that this client has no figure for.
engine::Model* MakeGuestFigure(const state::wire::HeroBase* hero, engine::Object& parent);

}  // namespace features
