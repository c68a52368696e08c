/*
 * Drives a model from a battle object and its cues. Init() must come first, as the other methods
 * use the object and the stage that it stores. Colour, shade and opacity are kept apart and
 * multiplied in Paint(), so each can change without losing the others. Pauses, the stage's pace
 * and the clip factors likewise meet in Update(), which sets the speed anew in each frame.
 */
#include "battlefield/figures/vis_object.h"

#include "battlefield/bars/health_bar.h"
#include "battlefield/stage.h"
#include "engine/base/random.h"

namespace battlefield {

COMPONENT(battlefield::VisObject, engine::Component)

namespace {

constexpr float UnitsPerFigureUnit = 2;  // map units for one unit of a figure's file
constexpr float ClipBlend = 0.08f;       // seconds: short enough to keep a blow snappy, and no pose jumps

bool IsGait(std::string_view clip) { return clip == "Idle" || clip == "Run"; }
// "Dead" is not among these, so Update() leaves a fallen figure in its last pose.
bool IsStrike(std::string_view clip) { return clip.starts_with("Attack") || clip.starts_with("Skill"); }

}  // namespace

VisObject* VisObject::Of(const battle::BattleObject* object) {
  const Stage* stage = Stage::Find();
  return stage ? stage->ViewOf(object) : nullptr;
}

void VisObject::Init(battle::BattleObject& object) {
  mObject = &object;
  mStage = GetObject().GetAbove<Stage>();
  GetObject().name = object.Name;
  figure->SetPalette(object.Side == battle::Side::Player ? "player" : "enemy");
  PlayAnimation("Idle");
}

void VisObject::Update() {
  const bool standsStill = mIsPaused || mIsHeld;
  // The factor of SetClipSpeed() is kept but has no effect while another clip runs.
  const bool isSlow = mSlowFactor != 1 && figure->Clip() == mSlowClip;
  figure->speed = standsStill ? 0 : mStage->Pace() * mSqueeze * (isSlow ? mSlowFactor : 1);
  // Nobody freezes in the last pose of a blow while he waits for the next.
  if (!figure->IsPlaying() && IsStrike(figure->Clip())) PlayAnimation("Idle");
}

// At pace 2, 3 seconds of battle pass in 1.5. A pace below 1 counts as 1, which also prevents a
// division by 0.
float VisObject::GameSeconds(float battleSeconds) const { return battleSeconds / std::max(mStage->Pace(), 1.0f); }

// Place.

void VisObject::SetFigureScale(float factor) { figure->GetObject().SetScale(factor * UnitsPerFigureUnit); }

void VisObject::TurnFigure(float radian) {
  // An unturned figure looks along z, which is map Y. An angle of half pi therefore gives no turn,
  // and an angle of 0 gives a quarter turn.
  const engine::Quat turn = glm::angleAxis(glm::half_pi<float>() - radian, engine::Vec3(0, 1, 0));
  figure->GetObject().SetRotation(turn);
  if (mCarrier) mCarrier->SetRotation(turn);
}

void VisObject::Attach(engine::Object& object, std::string_view point) {
  // The carrier is made on first use, so it has to copy the turn that the figure already has. From
  // then on TurnFigure() turns both.
  if (!mCarrier) {
    mCarrier = &engine::Object::Make("attached", &GetObject());
    mCarrier->SetRotation(figure->GetObject().Rotation());
  }
  if (point.empty()) return object.SetParent(mCarrier.Get());
  // The object hangs on a socket, so that whoever takes it away again need not tell the figure.
  engine::Object* socket = mCarrier->FindChild(point);
  // Sockets are found by the name of the point, so objects at the same point share one. PartAt()
  // may map that name to another part of the figure.
  if (!socket) {
    socket = &engine::Object::Make(std::string(point), mCarrier.Get());
    figure->Attach(*socket, PartAt(point));
  }
  object.SetParent(socket);
}

void VisObject::PlayEffect(int rid, float height, bool follows) const {
  if (rid == 0) return;
  battle::Show(battle::cue::Effect{
      .rid = rid, .mapPos = mObject->MapPos(), .height = battle::FInt(height), .follow = follows ? mObject : nullptr});
}

// Clips.

void VisObject::Play(const battle::cue::Clip& clip) {
  if (!figure->HasClip(clip.name)) return;
  if (clip.queued) {
    figure->Queue(clip.name);
    return;
  }
  // This is read before the cross-fade starts the clip, since the random start below is meant only
  // for a clip that was not running.
  const bool isRunning = figure->IsPlaying(clip.name);
  if (isRunning && clip.restart) figure->Rewind();
  figure->CrossFade(clip.name, std::max(clip.crossFade, ClipBlend));
  // A clip of 1.2 seconds with a cue of 0.6 gets factor 2. A cue without a time plays at the
  // clip's own speed.
  mSqueeze = clip.seconds > 0 ? figure->Length(clip.name) / clip.seconds : 1;
  // Each figure starts at a random time of the clip, or a whole rank would move in step like a machine.
  if (!isRunning && IsGait(clip.name)) figure->SetClipTime(engine::Random::Float(0, figure->Length(clip.name)));
}

void VisObject::SetClipSpeed(std::string_view name, float factor) {
  mSlowClip = name;
  mSlowFactor = factor;
}

// Colour.

void VisObject::ChangeColor(engine::Colour colour) {
  mColour = colour;
  Paint();
}

void VisObject::ResetColor() { ChangeColor(ColourOf(mObject->AbnormalColor)); }

void VisObject::Hold(engine::Colour dark) {
  mIsHeld = true;
  mShade = dark;
  Paint();
}

void VisObject::Release() {
  mIsHeld = false;
  mShade = {};
  Paint();
}

void VisObject::FadeTo(float opacity, float seconds, float delay) {
  const auto show = [](VisObject* view, float value) {
    view->mOpacity = value;
    view->Paint();
  };
  // A fade still running would go on writing the opacity. With no seconds the new value is set at
  // once, and the delay is ignored.
  mFade.Kill();
  if (seconds <= 0) return show(this, opacity);
  mFade = engine::TweenTo(this, &VisObject::mOpacity, show, opacity, GameSeconds(seconds)).Delay(GameSeconds(delay));
}

void VisObject::Paint() {
  constexpr float Neutral = engine::Model::Neutral;
  // The alphas multiply too: a colour of alpha 0.5 at opacity 0.5 shows at 0.25 if the shade's
  // alpha is 1.
  figure->material.SetColour(mColour * mShade * engine::Colour{Neutral, Neutral, Neutral, mOpacity});
}

// Health bar.

void VisObject::InitHealthBar() {
  // A second call keeps the bar that exists, and a view without a template gets none.
  if (mHealthBar || !healthBarTemplate) return;
  HealthBar& bar = healthBarTemplate.Make<HealthBar>(&GetObject());
  mHealthBar = &bar;
  bar.height = Height() + 1;
  bar.Init(*mObject);
  OnHealthBarMade(bar);
}

// The cast holds because InitHealthBar() stores nothing but a HealthBar here. The header only
// declares that type, so the member is kept as a Component.
HealthBar* VisObject::GetHealthBar() const { return static_cast<HealthBar*>(mHealthBar.Get()); }

}  // namespace battlefield
