// What most files here include of the rooms below. It only saves time: each file still includes what it uses.
#pragma once
#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "engine/scene/engine.h"
#include "engine/scene/templates.h"
#include "engine/scene/type.h"
#include "engine/widgets/buttons.h"
#include "engine/widgets/label.h"
#include "engine/widgets/play_tween.h"
#include "state/game_data.h"
