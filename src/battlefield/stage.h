// The root of all that shows a battle. The stage is the simulation's one Presentation: it passes each cue to the part
// that shows it (the table in stage.cpp), and keeps the view of every unit and tower.
//
//   if (VisUnit* view = VisUnit::Of(unit)) view->PlayAnimation("Cheer");
//
// It sits on the object tagged "BattleMap". It destroys every view when the battle's memory is released, by whatever
// call: no view outlives its battle.
#pragma once
#include <memory>
#include <unordered_map>

#include "battle/core/kinds.h"
#include "battlefield/flow/battle_part.h"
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

class Stage : public engine::SceneSingleton<Stage>, public BattlePart {
 public:
  // The parents of everything on the field. They lie at the origin, unturned.
  PART(engine::Object, Units, Towers, Effects, Projectile, BattleText);
  engine::Colour FIELD(darkColor, 0.3f, 0.3f, 0.3f, 1.f);  // the tint of everything that stands still during skill time

  // A view is about to be destroyed: take away what is attached to it. Its battle object may be gone already.
  engine::Event<VisObject&> viewLeaving;

  Stage();
  ~Stage() override;

  VisBattleMap& Map() const;

  VisObject* ViewOf(const battle::BattleObject* object) const;  // null if it has no view
  int ViewCount() const { return static_cast<int>(mViews.size()); }
  void Appear(battle::BattleObject& object);
  // Removes the object's view from the list, and destroys it after `linger` seconds.
  void Vanish(const battle::BattleObject* object, float linger = 0);

  void DisplayAllHeroAndBossHealthBar() const;
  void DisplayEnemyHeroHealthBar() const;
  void HideVisBoss() const;

  // Returns the player's hero whom a tap on a screen point calls, if he can cast now, or null.
  static battle::Hero* GetClickHero(engine::Vec2 screenPos);

  // How many seconds of battle pass in a second of game time: 2 at double speed, 0 while paused.
  float Pace() const;
  // The direction in which the camera looks, on the map: radians from X towards Y.
  float CameraRadian() const { return mCameraRadian; }

  void OnInitMap() override;
  void OnInitBattle() override;
  void OnAfterLoadWave() override { HideVisBoss(); }
  void OnBattlePreparationStart() override;
  void OnStartPlayCutScene() override { ShowFigures(false); }
  void OnEndPlayCutScene() override { ShowFigures(true); }
  void OnStartBattle() override;
  void OnStepped(int steps) override;
  void OnStartSkillTime() override;
  void OnJoinSkillTime(battle::Unit& hero) override;
  void OnEndSkillTime() override;
  void OnPause(bool paused) override { mIsPaused = paused; }
  void OnEndBattle(battle::EBattleOutcome outcome) override;
  void OnDeinitBattle() override { Clear(); }
  void OnDeinitMap() override;

  void Created() override;
  void Update() override;
  void Destroyed() override;

 private:
  struct ReleaseWatch;

  void Clear();
  void ShowFigures(bool shown) const;

  std::unique_ptr<battle::Presentation> mCues;
  std::unordered_map<const battle::BattleObject*, engine::Ref<VisObject>> mViews;
  float mCameraRadian = 0;
  bool mIsPaused = false;
  bool mWatchesRelease = false;
};

}  // namespace battlefield
