// The view of a unit or a tower: a coloured model that plays the clips of the cues and reads everything else from its
// battle object, which it never changes. The stage makes and destroys it; it is never reused.
//
// The view's own scene object stands at the battle object's place and is neither turned nor scaled; `figure` below it
// is. The view moves in Update(), so whatever follows it does that in LateUpdate().
#pragma once
#include "battle/core/battle_object.h"
#include "engine/draw/model.h"
#include "engine/scene/templates.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"

namespace battlefield {

class HealthBar;
class Stage;

inline engine::Colour ColourOf(battle::Tint tint) { return {tint.r, tint.g, tint.b, tint.a}; }

class VisObject : public engine::Component {
 public:
  PART(engine::Model, figure);
  engine::Template FIELD(healthBarTemplate);

  static VisObject* Of(const battle::BattleObject* object);  // null if the object has no view, and without a stage

  virtual void Init(battle::BattleObject& object);
  battle::BattleObject& Data() const { return *mObject; }

  engine::Vec3 WorldPosition() const { return GetObject().Position(); }  // of its feet, as drawn in this frame
  float Height() const { return figure->Height(); }                      // world units
  // Makes the object part of this view: it moves and turns with the figure, or with the figure's part `point`.
  void Attach(engine::Object& object, std::string_view point = {});

  // A clip that the figure lacks is ignored.
  virtual void Play(const battle::cue::Clip& clip);
  void PlayAnimation(std::string_view name) { Play({.object = mObject, .name = name}); }
  void SetClipSpeed(std::string_view name, float factor);
  virtual void PauseAnimation(bool isPaused) { mIsPaused = isPaused; }

  // White shows the figure as it is painted. The alpha is its opacity.
  void ChangeColor(engine::Colour colour);
  void ResetColor();  // back to AbnormalColor of the battle object
  // Hold() darkens and stops the figure during skill time. Its own colour and pause are kept, and return with
  // Release().
  void Hold(engine::Colour dark);
  void Release();
  void FadeTo(float opacity, float seconds, float delay = 0);  // seconds of battle; 0: at once

  void InitHealthBar();
  HealthBar* GetHealthBar() const;  // null before InitHealthBar()

  void Update() override;

 protected:
  virtual void OnHealthBarMade(HealthBar&) {}
  virtual std::string PartAt(std::string_view point) const { return std::string(point); }
  Stage& GetStage() const { return *mStage; }
  float GameSeconds(float battleSeconds) const;
  void SetFigureScale(float factor);  // 1 is the size that the tables count with
  void TurnFigure(float radian);      // on the map, from X towards Y
  // Plays an effect at the view's place; with `follows` it stays with the view. An id of 0 plays none.
  void PlayEffect(int rid, float height = 0, bool follows = false) const;

 private:
  void Paint();

  battle::BattleObject* mObject = nullptr;
  Stage* mStage = nullptr;  // an ancestor of every view
  engine::Ref<engine::Component> mHealthBar;
  engine::Ref<engine::Object> mCarrier;  // turns with the figure, at the scale of the world
  engine::Colour mColour, mShade;
  engine::Tween mFade;
  float mOpacity = 1;
  float mSqueeze = 1;  // speed factor that fits the running clip into the time of its cue
  std::string mSlowClip;
  float mSlowFactor = 1;
  bool mIsPaused = false;
  bool mIsHeld = false;
};

}  // namespace battlefield
