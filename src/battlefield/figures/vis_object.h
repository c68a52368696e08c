// The view of a unit or a tower: a painted figure that plays the clips it is cued and reads the rest from its battle
// object, which it never changes. The stage makes and destroys it; it is never reused.
//
// Its own object stands at the battle object's place and is neither turned nor scaled; the figure below it is. It
// moves in Update(), so whatever follows it does that in LateUpdate().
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

  static VisObject* Of(const battle::BattleObject* object);  // null once it has none, and without a stage

  virtual void Init(battle::BattleObject& object);
  battle::BattleObject& Data() const { return *mObject; }

  engine::Vec3 WorldPosition() const { return GetObject().Position(); }  // of its feet, as drawn in this frame
  float Height() const { return figure->Height(); }                      // world units
  // Makes the object part of this view: it moves and turns with the figure, or with its part of that name.
  void Attach(engine::Object& object, std::string_view point = {});

  // A clip that the figure lacks is ignored.
  virtual void Play(const battle::cue::Clip& clip);
  void PlayAnimation(std::string_view name) { Play({.object = mObject, .name = name}); }
  void SetClipSpeed(std::string_view name, float factor);
  virtual void PauseAnimation(bool isPaused) { mIsPaused = isPaused; }

  // White shows the figure as it is painted. The alpha is its opacity.
  void ChangeColor(engine::Colour colour);
  void ResetColor();  // to the colour of its abnormal state
  // During skill time all but the casters stand still in the dark. Their own colours and pauses outlast that.
  void Hold(engine::Colour dark);
  void Release();
  void FadeTo(float opacity, float seconds, float delay = 0);  // seconds of battle; 0: at once

  void InitHealthBar();
  HealthBar* GetHealthBar() const;  // null before that

  void Update() override;

 protected:
  virtual void OnHealthBarMade(HealthBar&) {}
  virtual std::string PartAt(std::string_view point) const { return std::string(point); }
  Stage& GetStage() const { return *mStage; }
  float GameSeconds(float battleSeconds) const;
  void SetFigureScale(float factor);  // 1 is the size that the tables count with
  void TurnFigure(float radian);      // on the map, from X towards Y
  // At its place; one that follows keeps to the view. An id of 0 plays none.
  void PlayEffect(int rid, float height = 0, bool follows = false) const;

 private:
  void Paint();

  battle::BattleObject* mObject = nullptr;
  Stage* mStage = nullptr;  // it stands above every view
  engine::Ref<engine::Component> mHealthBar;
  engine::Ref<engine::Object> mCarrier;  // turns with the figure, at the scale of the world
  engine::Colour mColour, mShade;
  engine::Tween mFade;
  float mOpacity = 1;
  float mSqueeze = 1;  // of the running clip, into the time that its cue gave
  std::string mSlowClip;
  float mSlowFactor = 1;
  bool mIsPaused = false;
  bool mIsHeld = false;
};

}  // namespace battlefield
