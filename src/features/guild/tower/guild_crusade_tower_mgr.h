// The scene "GuildCrusadeTower": the tower with the player's hero, the enemy of the tour and the box. The scene is
// loaded in addition to the home base and stays loaded, hidden between visits. This class only shows things:
// ViewGuildCrusadeTower calls the server, and awaits the routines below.
//
// All storeys are alike, each half a turn above the last. So the hero runs on the spot while the tower turns and sinks,
// and every climb ends in the same pose.
#pragma once
#include "engine/draw/camera.h"
#include "engine/draw/light.h"
#include "engine/draw/model.h"
#include "engine/scene/singleton.h"
#include "engine/scene/templates.h"
#include "engine/scene/type.h"
#include "state/wire.h"

namespace features {

class GuildCrusadeTowerMgr : public engine::SceneSingleton<GuildCrusadeTowerMgr> {
 public:
  // The tutorial sets this before the tower's screen opens. The screen then starts nothing by itself, and the next tour
  // that it fetches gets the tutorial's fate. It is cleared by that fetch, even a failed one, and when the screen
  // closes.
  static inline bool IsTutorial = false;

  PART(engine::Object, world, tower, upperStoreys, crown, clouds, cameraRig);
  PART(engine::Object, playerPosition, enemyPosition, treasureBoxParent, effects);
  PART(engine::Camera, sceneCamera);
  PART(engine::Model, treasure);
  engine::Template FIELD(scenery);  // sky and land

  void Created() override;
  void Show(int tour);  // shows the tower at `tour`, with the player's hero but without an enemy
  void Hide();

  engine::Vec2 EnemyPosScreenPoint() const;  // a point above the enemy's head
  engine::Vec2 BoxScreenPoint() const;

  // An enemy whom the tables lack is logged, and his place stays empty.
  void LoadEnemyModel(const state::wire::GuildBattleInfo& tour);
  engine::Routine<> PlayAniGo(int tour);     // the hero runs up to that tour's landing
  engine::Routine<> PlayAniEnemyPosition();  // the enemy comes out of the door
  void PlayFate(const std::string& effect);  // above the hero
  void Cheer();
  engine::Routine<> DropBox();
  engine::Routine<> OpenBox();

 private:
  engine::Object& PlayParticle(const std::string& name, engine::Vec3 at);
  void SetClimb(float share);  // 0: on the landing below, 1: arrived
  void SetHeight(float tour);
  void ShowStoreysAbove(int tour);  // or the tower's top, if `tour` is the last

  engine::Ref<engine::Object> mLand;
  engine::Ref<engine::Model> mPlayer, mEnemy;
  engine::Light mOtherLight;  // the light of the scene that is not shown: the tower's or the home base's
  float mHeight = 1;          // in tours
};

// The figure that stands for the enemy of a tour: a row of Characters, Heroes, Boss or Towers, told apart by its range.
int TowerEnemyOf(const state::wire::GuildBattleInfo& tour);
std::string TowerModelOf(int id);  // its name below resources/Models; throws for an unknown id

}  // namespace features
