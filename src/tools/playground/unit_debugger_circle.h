// The ring under a selected unit. The playground has one, on the object "SelectedCircle". A restart hides it.
#pragma once
#include "engine/draw/sprite2d.h"
#include "engine/scene/singleton.h"
#include "engine/scene/type.h"
#include "tools/playground/picking.h"

namespace tools {

class UnitDebuggerCircle : public engine::SceneSingleton<UnitDebuggerCircle> {
 public:
  PART(engine::Sprite2D, ring);  // drawn for a unit whose perception circle is one unit wide

  void Init(battle::Unit* unit) { mUnit = unit; }  // null hides it
  void Deinit() { Init(nullptr); }
  void ChangeColor(engine::Colour colour) { ring->colour = colour; }

  void LateUpdate() override;

 private:
  Held<battle::Unit> mUnit;
};

}  // namespace tools
