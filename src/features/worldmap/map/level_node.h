// A level on the world map: its spot on the road, its flag and stars, and what its first victory will bring.
#pragma once
#include "engine/widgets/buttons.h"
#include "engine/widgets/images.h"
#include "engine/widgets/play_tween.h"

namespace features {

// Points at the level that a quest or a guide has led to: a ring closes in on it, then an arrow bobs above it.
class WidgetLevelNodePointFx : public engine::Component {
 public:
  PART(engine::PlayTween, playTweenFx01, playTweenFx02);

  void Play();
  void Close() { Show(false); }
};

class WidgetLevelNode : public engine::Component {
 public:
  PART(engine::Button, button);
  PART(engine::Sprite, sprite, qmark);
  PART(engine::Label, labelNumber);
  PART(engine::Object, starRow);
  std::vector<engine::Ref<engine::Object>> FIELD(stars);
  PART(engine::Object, point);  // marks where the player stands
  PART(engine::Sprite, spritePlayerHead);
  PART(WidgetLevelNodePointFx, point2);
  PART(engine::Object, mainMissionFlag, tipNewHero, tipUnlockFeatureDes);
  PART(engine::Sprite, spriteNewHeroIcon, spriteHeroRank);
  PART(engine::Label, labelUnlockNewHeroDes, labelUnlockFeature);

  int LevelId = 0;

  void SetInfo(int levelId);
  // Updates the node from GameData. `marker` shows `point` here, if the level is open and has not been won.
  void UpdateInfo(bool marker);

 private:
  void ShowNewHero(int hero);
};

}  // namespace features
