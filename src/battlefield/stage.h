// Where a battle is seen. The stage is the simulation's one Presentation: it hands each cue to its owner (the table in
// stage.cpp), and keeps the view of every unit and tower.
//
//   if (VisUnit* view = VisUnit::Of(unit)) view->PlayAnimation("Cheer");
//
// It sits on the object tagged "BattleMap". By itself it darkens and holds the figures and the scenery during skill
// time, and lets go of every view when the battle's memory is released: no view outlives its battle.
#pragma once
#include <memory>
#include <unordered_map>

#include "battle/core/kinds.h"
#include "engine/scene/singleton.h"
#include "engine/scene/type.h"

namespace battle {
class BattleObject;
class Hero;
class Presentation;
class Unit;
}  // namespace battle

namespace battlefield {

class VisBattleMap;
class VisObject;

class Stage : public engine::SceneSingleton<Stage> {
 public:
  // What is seen on the field stands below these. They lie at the origin, unturned.
  PART(engine::Object, Units, Towers, Effects, Projectile, BattleText);
  engine::Colour FIELD(darkColor, 0.3f, 0.3f, 0.3f, 1.f);  // of all that stands still during skill time

  // A view is about to be destroyed: take away what is attached to it. Its battle object may be gone already.
  engine::Event<VisObject&> viewLeaving;

  Stage();
  ~Stage() override;

  VisBattleMap& Map() const;

  VisObject* ViewOf(const battle::BattleObject* object) const;  // null once it has none
  int ViewCount() const { return static_cast<int>(mViews.size()); }
  void Appear(battle::BattleObject& object);
  // A body that lingers is no longer anybody's view, and is destroyed after so many seconds.
  void Vanish(const battle::BattleObject* object, float linger = 0);

  void DisplayAllHeroAndBossHealthBar() const;
  void DisplayEnemyHeroHealthBar() const;
  void HideVisBoss() const;
  // For the pause screen. Figures that the skill time holds stay still when it ends.
  void PauseFigures(bool paused) { mIsPaused = paused; }

  // The player's hero under a screen point, if he can cast now.
  static battle::Hero* GetClickHero(engine::Vec2 screenPos);

  // Seconds of battle in a second of game time: 2 at double speed, 0 while paused.
  float Pace() const;
  // Where the camera looks, as an angle on the map: radians from X towards Y.
  float CameraRadian() const { return mCameraRadian; }

  void Created() override;
  void Update() override;
  void Destroyed() override;

 private:
  struct ReleaseWatch;

  void Clear();
  void StartSkillTime();
  void JoinSkillTime(battle::Unit& caster);
  void EndSkillTime();

  std::unique_ptr<battle::Presentation> mCues;
  std::unordered_map<const battle::BattleObject*, engine::Ref<VisObject>> mViews;
  float mCameraRadian = 0;
  bool mIsPaused = false;
  bool mWatchesRelease = false;
};

}  // namespace battlefield
