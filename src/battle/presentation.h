// The one way from the simulation to what is seen and heard. The simulation gives cues, and nothing comes back:
//
//   Show(cue::Sound{.rid = 111});
//   const EffectId dust = PlayEffect({.rid = 10000, .mapPos = unit.MapPos(), .attachTo = &unit});
//   Show(cue::StopEffect{dust});
//
// So a battle is the same with a screen and without one. Without a Presentation a cue costs one test of a pointer.
// An error inside a cue is logged and ends that cue alone, never the step.
//
// There are no cues for what a view can read when it draws: positions, heights, directions, hit points, gun angles.
// Nor for what the simulation raises as events. A cue for a view or an effect that is gone does nothing.
#pragma once
#include <string_view>

#include "core/fvector.h"
#include "engine/base/guard.h"

namespace battle {

class BaseProjectile;
class BattleGroup;
class BattleObject;
class Unit;

// Names a playing effect or battle text in later cues. The simulation counts these out itself.
enum class EffectId { None };
enum class TextId { None };

struct Tint {
  float r = 1, g = 1, b = 1, a = 1;
};

// Pointers in cues stay valid until the battle's memory is released (battle_memory.h). Times are seconds.
namespace cue {

// A unit or tower gets its view, and loses it before its time (its destruction is an event).
struct Appear {
  BattleObject* object;
};
struct Vanish {
  BattleObject* object;
};
// Plays a clip by name: "Idle", "Run", "Attack1", "Skill", "Dead" and so on.
struct Clip {
  const BattleObject* object;
  std::string_view name;
  float seconds = 0;  // how long it shall take; 0 plays it at its own speed
  float crossFade = 0;
  bool queued = false;   // after the clip that is playing
  bool restart = false;  // also when it is playing already
};
struct PauseClip {
  const BattleObject* object;
  bool paused;
};
struct Colour {
  const BattleObject* object;
  Tint tint;
};
struct Scale {
  const BattleObject* object;
  float factor;
};
struct Shadow {
  const BattleObject* object;
  bool shown;
};

struct Effect {
  int rid;  // of the Effects table
  core::FVector2 mapPos;
  core::FInt height;
  core::FVector2 direction;  // zero leaves it unturned
  float delay = 0;
  const BattleObject* attachTo = nullptr;  // becomes part of that view
  const BattleObject* follow = nullptr;    // keeps to that view's place
  float liveTime = 0;                      // 0 takes the table's
  EffectId id = EffectId::None;            // filled by PlayEffect
};
struct MoveEffect {
  EffectId id;
  core::FVector2 mapPos;
  core::FInt height;
  core::FVector2 direction;  // zero keeps the one it has
};
// The effect leaves its view and fades where it is, or ends at once.
struct StopEffect {
  EffectId id;
  bool immediately = false;
};

// A number of a battle text, and the attribute whose name stands beside it.
struct TextValue {
  int number = 0;
  int attribute = 0;  // an EAttributeType; 0 names none
  bool percentage = false;
};
struct Text {
  int rid;  // of the BattleText table
  TextValue first;
  TextValue second;
  core::FVector2 mapPos;
  core::FInt height;
  float delay = 0;
  TextId id = TextId::None;  // filled by ShowText
};
// A running total counts on, and fades.
struct AddToText {
  TextId id;
  int damage;
};
struct EndText {
  TextId id;
  float delay = 0;
};

enum class CameraJolt { ShakeWeak, ShakeStrong, Punch, PunchAnew, PunchRotation };
struct Camera {
  CameraJolt jolt;
};

struct Sound {
  int rid;  // of the Sfx table
  float delay = 0;
};

}  // namespace cue

// Hears the cues. The battle screen implements it, and so do tests that want to know what was shown.
class Presentation {
 public:
  static inline Presentation* current = nullptr;
  virtual ~Presentation() = default;

  virtual void On(const cue::Appear&) {}
  virtual void On(const cue::Vanish&) {}
  virtual void On(const cue::Clip&) {}
  virtual void On(const cue::PauseClip&) {}
  virtual void On(const cue::Colour&) {}
  virtual void On(const cue::Scale&) {}
  virtual void On(const cue::Shadow&) {}
  virtual void On(const cue::Effect&) {}
  virtual void On(const cue::MoveEffect&) {}
  virtual void On(const cue::StopEffect&) {}
  virtual void On(const cue::Text&) {}
  virtual void On(const cue::AddToText&) {}
  virtual void On(const cue::EndText&) {}
  virtual void On(const cue::Camera&) {}
  virtual void On(const cue::Sound&) {}
};

template <class Cue>
void Show(const Cue& cue) {
  if (Presentation* const presentation = Presentation::current)
    engine::Guard("battle presentation", [&] { presentation->On(cue); });
}

// Shows the effect and names it. A record id below 1 shows nothing and gives None.
EffectId PlayEffect(cue::Effect effect);
TextId ShowText(cue::Text text);

}  // namespace battle
