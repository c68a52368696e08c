// A pulsing frame on the ground around a BattlePrepareZone, which it owns: the template "BattleMap/PrepareZone".
#pragma once
#include <optional>

#include "battlefield/preparation/zones/battle_prepare_zone.h"
#include "engine/draw/sprite2d.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"

namespace battlefield {

class VisBattlePrepareZone : public engine::Component {
 public:
  PART(engine::Sprite2D, sprite);

  void Init(battle::FVector2 bottomLeft, int width, int height);  // map units
  void Deinit();
  BattlePrepareZone& Zone() { return mZone.value(); }  // valid between Init() and Deinit()

 private:
  std::optional<BattlePrepareZone> mZone;
  engine::Tween mPulse;
};

}  // namespace battlefield
