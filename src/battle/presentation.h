// The one way from the simulation to the screen and the speakers. The simulation gives cues, and nothing comes back:
//
//   Show(cue::Sound{.rid = data::ERId::SFX_SKILL_FIRE_METEOR});
//   const EffectId dust = PlayEffect({.rid = data::ERId::EFFECT_WALK_DUST, .attachTo = &unit});
//   Show(cue::StopEffect{dust});
//
// So a battle is the same with a screen and without one. Without a Presentation a cue costs next to nothing.
// An error inside a cue is logged and ends that cue alone, never the step.
//
// There are no cues for what a view can read when it draws: positions, heights, directions, hit points, gun angles.
// Nor for what the simulation raises as events. A cue for a view or an effect that is gone does nothing.
#pragma once
#include <any>
#include <optional>
#include <string_view>
#include <vector>

#include "core/fvector.h"
#include "engine/base/guard.h"

namespace battle {

class BaseProjectile;
class BattleGroup;
class BattleObject;
class Unit;

// Names a playing effect, battle text or model in later cues. The simulation counts these out itself.
enum class EffectId { None };
enum class TextId { None };
enum class ModelId { None };

struct Tint {
  float r = 1, g = 1, b = 1, a = 1;
};

// Pointers in cues stay valid until the battle's memory is released (battle_memory.h). Times are seconds.
namespace cue {

// Appear makes the view of a unit or tower. Vanish removes it, unless the object's death has done so already.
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
  float seconds = 0;  // the time into which the clip is fitted; 0 plays it at its own speed
  float crossFade = 0;
  bool queued = false;   // after the clip that is playing
  bool restart = false;  // from the start, even if it is playing already
};
struct PauseClip {
  const BattleObject* object;
  bool paused;
};
struct Colour {
  const BattleObject* object;
  Tint tint;
};
// A unit that is drawn as a sprite fades to this opacity, with its shadow. Other views stay as they are.
struct FadeSprite {
  const BattleObject* object;
  float alpha;
  float seconds;  // 0: at once
};
// The view looks at the camera from now on, whatever the unit's direction is.
struct FaceCamera {
  const BattleObject* object;
};
struct Scale {
  const BattleObject* object;
  float factor;
};
struct Shadow {
  const BattleObject* object;
  bool shown;
};
// Gives the object its health bar.
struct HealthBar {
  const BattleObject* object;
};

// The strip on a boss's bar while he winds up a skill: given in each step, with a share from 0 to 1.
struct CastStrip {
  const BattleObject* object;
  int caption;  // text id
  float share;
};
struct EndCastStrip {
  const BattleObject* object;
};

// A projectile gets its view, bursts where it is, and loses its view. An arrow may lie for a while after its blast.
enum class Flight { Launch, Blast, End };
struct Projectile {
  const BaseProjectile* projectile;
  Flight moment;
};

// The speed of a clip, whether it is playing or not; 1 is its own.
struct ClipSpeed {
  const BattleObject* object;
  std::string_view name;
  float factor;
};

// How a dead body falls. With a direction it slides 4 map units that way in 1.2 s (quintic ease-out; zero stays) and
// then fades in 0.35 s after a random wait of up to 0.8 s. Without one it lies for 1.5 s and fades in 0.8 s.
struct BodyFalls {
  const BattleObject* object;
  std::optional<core::FVector2> direction;  // of any length
};
// The opacity of a flying body and its shadow, 0 to 1, in each step in which it changes.
struct BodyFades {
  const BattleObject* object;
  float alpha;
};
// The view leaves its unit and is thrown at a random point of the screen, 20 units from the camera, which it reaches in
// a second.
struct BodyFliesToCamera {
  const BattleObject* object;
};
// The effect plays at the body, emitted from the surface of each of its meshes.
struct BodyDissolves {
  const BattleObject* object;
  int effectRid;
  float height;
};

// A drawn path has reached this enemy group: a ring swells and shrinks at the point, and the attack mark appears.
struct GroupSelected {
  const BattleGroup* group;
  core::FVector2 mapPos;
};

struct Effect {
  int rid;  // of the Effects table
  core::FVector2 mapPos;
  core::FInt height;
  core::FVector2 direction;  // zero leaves it unturned
  float delay = 0;
  const BattleObject* attachTo = nullptr;  // becomes part of that view
  std::string_view attachPoint;            // a named point of that view; empty: the view itself
  const BattleObject* follow = nullptr;    // keeps to that view's place
  float liveTime = 0;                      // 0 takes the table's
  bool awayFromCamera = false;             // in place of a direction: from the camera's place on the ground to mapPos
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

// A figure that is no battle object, such as a summoned fish. It plays its clip and stays until it is removed.
struct Model {
  std::string_view path;  // of its template
  std::string_view clip;
  core::FVector2 mapPos;
  core::FInt height;
  core::FVector2 direction;
  ModelId id = ModelId::None;  // filled by ShowModel
};
struct MoveModel {
  ModelId id;
  core::FVector2 mapPos;
};
struct RemoveModel {
  ModelId id;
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
// The damage of a hit, over its victim.
struct DamageText {
  int rid;  // of the BattleText table
  int damage;
  const BattleObject* object;
};
// AddToText adds to a running total. EndText fades that out, and removes any other text at once.
struct AddToText {
  TextId id;
  int damage;
};
struct EndText {
  TextId id;
  float delay = 0;
};

// A skill point flies from a fallen hero to the first empty slot of the player's bar.
struct HeroSoul {
  core::FVector2 mapPos;
  float seconds;
};

// Quake is the phoenix's: half a second of strength 10, vibrato 50 and randomness 90, without easing.
enum class CameraJolt { ShakeWeak, ShakeStrong, Punch, PunchAnew, PunchRotation, Quake };
struct Camera {
  CameraJolt jolt;
};

struct Sound {
  int rid;  // of the Sfx table
  float delay = 0;
  int variants = 1;  // the view picks one of so many records, from `rid` on
};

// From DebugDraw, for developers.
struct DebugLine {
  core::FVector2 start;
  core::FVector2 end;
  Tint tint;
  float seconds;
};

}  // namespace cue

// Receives the cues. The battle screen implements it.
class Presentation {
 public:
  static inline Presentation* current = nullptr;
  static inline std::vector<std::any>* transcript = nullptr;  // for tests: gets a copy of every cue
  virtual ~Presentation() = default;

  virtual void On(const cue::Appear&) {}
  virtual void On(const cue::Vanish&) {}
  virtual void On(const cue::Clip&) {}
  virtual void On(const cue::PauseClip&) {}
  virtual void On(const cue::Colour&) {}
  virtual void On(const cue::FadeSprite&) {}
  virtual void On(const cue::FaceCamera&) {}
  virtual void On(const cue::Scale&) {}
  virtual void On(const cue::Shadow&) {}
  virtual void On(const cue::HealthBar&) {}
  virtual void On(const cue::CastStrip&) {}
  virtual void On(const cue::EndCastStrip&) {}
  virtual void On(const cue::Projectile&) {}
  virtual void On(const cue::ClipSpeed&) {}
  virtual void On(const cue::BodyFalls&) {}
  virtual void On(const cue::BodyFades&) {}
  virtual void On(const cue::BodyFliesToCamera&) {}
  virtual void On(const cue::BodyDissolves&) {}
  virtual void On(const cue::GroupSelected&) {}
  virtual void On(const cue::Effect&) {}
  virtual void On(const cue::MoveEffect&) {}
  virtual void On(const cue::StopEffect&) {}
  virtual void On(const cue::Model&) {}
  virtual void On(const cue::MoveModel&) {}
  virtual void On(const cue::RemoveModel&) {}
  virtual void On(const cue::Text&) {}
  virtual void On(const cue::DamageText&) {}
  virtual void On(const cue::HeroSoul&) {}
  virtual void On(const cue::AddToText&) {}
  virtual void On(const cue::EndText&) {}
  virtual void On(const cue::Camera&) {}
  virtual void On(const cue::Sound&) {}
  virtual void On(const cue::DebugLine&) {}
};

template <class Cue>
void Show(const Cue& cue) {
  if (Presentation::transcript) [[unlikely]]
    Presentation::transcript->emplace_back(cue);
  if (Presentation* const presentation = Presentation::current)
    engine::Guard("battle presentation", [&] { presentation->On(cue); });
}

// These show the cue and return an id for later cues. PlayEffect ignores a record id below 1 and returns None.
EffectId PlayEffect(cue::Effect effect);
TextId ShowText(cue::Text text);
ModelId ShowModel(cue::Model model);

}  // namespace battle
