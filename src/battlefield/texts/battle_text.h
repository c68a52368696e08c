// A number or a word that floats over the field. Its kind (battle_text_kinds.h) animates the members below; the text
// faces the camera and keeps its size on the screen at every zoom, so its template counts in interface units.
#pragma once
#include "battle/presentation.h"
#include "engine/draw/camera.h"
#include "engine/draw/text_mesh.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"

namespace battlefield {

struct BattleTextData {
  battle::cue::TextValue first, second;
};

class BattleText : public engine::Component {
 public:
  OPTIONAL_PART(engine::TextMesh, text);  // the number
  std::string FIELD(prefix);              // text before the number
  // Where texts would cover each other, the one of lower rank moves up; among equal ranks, the older one does.
  int FIELD(rank);
  static constexpr int KeptRank = 3;  // a text below it is dropped when it finds no room nearby

  virtual void Init(const BattleTextData& data, float startDelay);
  void Pause() { mTween.Pause(); }
  void Play() { mTween.Play(); }

  // The animation changes these.
  engine::Vec3 position{0};  // in the world
  float scale = 1;
  float alpha = 1;
  float roll = 0;  // degrees

  // Used by the manager, in interface units from the middle of the screen.
  engine::Rect Bounds(const engine::Camera& camera) const;  // without the lift
  float lift = 0;
  void Place(const engine::Camera& camera);

  void Created() override;

 protected:
  virtual void OnStart() {}  // sets the look at the start
  virtual engine::Tween StartTweenInner() = 0;
  void ShowNumber(int number);
  void Measure();  // call it after the words have changed
  void Remove();

 private:
  void StartTween();

  engine::Tween mTween;
  std::vector<engine::Colour*> mColours;  // of all its parts
  engine::Rect mExtent;                   // of its words at scale 1
  float mShownLift = 0;
};

}  // namespace battlefield
