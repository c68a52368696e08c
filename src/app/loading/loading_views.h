// What the overlays of scene changes show (templates below UI/Loading), and the clouds.
#pragma once
#include "engine/scene/singleton.h"
#include "engine/widgets/bars.h"
#include "engine/widgets/images.h"
#include "engine/widgets/interface_tween.h"
#include "engine/widgets/label.h"

namespace app {

// Shows a random tip and one of four pictures.
class ViewLoadingTips : public engine::Component {
 public:
  std::vector<std::string> FIELD(tips);  // keys of texts
  PART(engine::Label, labelTip);
  PART(engine::Sprite, spritePhoto);

  void Started() override;
};

// The dots behind "loading".
class WidgetLoadingPoint : public engine::Component {
 public:
  PART(engine::Label, labelDot);

  void Started() override;
  void Update() override;

 private:
  void ShowDots();
  int dotNum = 2;
  double lastUpdateDotTime = 0;  // real seconds
};

// Presents the hero that GameLoadingManager::HeroId names, or a random playable one.
class ViewLoadingHeroInfo : public engine::Component {
 public:
  PART(engine::Sprite, spriteHeroFace, spriteHeroRank, spriteCharacterIcon, spriteSkillIcon);
  PART(engine::Picture, textureHeroBody);  // the portrait; the face lies on it
  PART(engine::Widget, spriteBackground);  // in the hero's main colour
  PART(engine::Label, labelHeroName, labelHeroDes, labelCharacterName, labelSkillName, labelSkillDes,
       labelQualification);
  PART(engine::ProgressBar, progressSTR, progressCMD, progressINT);  // each masks the unfilled part of its bar
  PART(engine::Object, specialText);
  PART(engine::Label, specialText1, specialText2, specialText3);

  void Started() override;
  void UpdateHeroInfo(int heroId);

 private:
  void ShowSpecialTexts(int heroId);
  void ShowPortrait(int heroId);
};

// A layer of clouds that closes over the screen, lets a scene load behind it, and opens again. There is one for the
// whole run. Of several requests only the latest one calls back.
class CloudLoading : public engine::Component {
 public:
  static CloudLoading& Instance();

  void Close(engine::Callback<> onFinish);  // `onFinish` runs when they cover the screen
  void Open(engine::Callback<> onFinish);   // `onFinish` runs after one second
  // Locks input, closes the clouds, stops all running tweens and changes the scene.
  void LoadLevel(const std::string& levelName, bool openCloudWhenFinished);
  // Changes the scene and leaves the clouds alone. `onFinish`, which may be empty, runs once the new scene stands.
  engine::Routine<> DoLoadLevel(std::string levelName, engine::Callback<> onFinish);

 private:
  void Play(bool closing, float after, engine::Callback<> onFinish);
  engine::Callback<> mFinish;
};

}  // namespace app
