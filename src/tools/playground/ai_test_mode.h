// One thing to try in the playground. Every mode is a component on the manager's object
// (Prefab/Scenes/playground.json), and one of them is current. Only that one gets these hooks:
//
//   OnInit ( OnDrawGizmo OnUpdate | DrawGUI | the pointer ) [OnDeinit] OnRestart OnInit ...
//
// After a change of mode the new one gets OnRestart() before its first OnInit(). Update() comes from the engine, to
// every mode and also before there is a map: ask IsCurrent() first. An exception ends only the hook that throws it.
#pragma once
#include "engine/scene/type.h"

namespace tools {

class AiTestMode : public engine::Component {
 public:
  virtual void OnInit() {}       // the map is loaded and the field is empty
  virtual void OnUpdate() {}     // each fixed step, before the simulation; also while paused
  virtual void OnRestart() {}    // the old units are still there
  virtual void OnDeinit() {}     // another mode is chosen; a restart follows
  virtual void DrawGUI() {}      // Dear ImGui, inside the playground's window
  virtual void OnDrawGizmo() {}  // each fixed step

  // `touch` is engine::Touch::MouseLeft, MouseRight or the number of a finger. A drag ends without a click.
  virtual void OnClick(int /*touch*/) {}
  virtual void OnPressDown(int /*touch*/) {}
  virtual void OnPressUp(int /*touch*/) {}
  virtual void OnDrag(engine::Vec2 /*delta*/) {}

  // What mouse and keys do, for the foot of the window: "gesture: effect", one a line.
  virtual const char* Help() const { return ""; }

  bool IsCurrent() const;  // this is the current mode, and the map is loaded
};

// Does nothing. Copy it to begin a new mode.
class AiTestModeTemplate : public AiTestMode {};

}  // namespace tools
