// What the overlays of scene changes show (templates below UI/Loading), and the clouds.
#pragma once
#include "engine/scene/singleton.h"
#include "engine/widgets/bars.h"
#include "engine/widgets/images.h"
#include "engine/widgets/interface_tween.h"
#include "engine/widgets/label.h"

namespace app {

// One of its tips and one of four pictures, by chance.
class ViewLoadingTips : public engine::Component {
 public:
  std::vector<std::string> tips;  // keys of texts
  engine::Ref<engine::Label> labelTip;
  engine::Ref<engine::Sprite> spritePhoto;

  void Started() override;
};

// The dots behind "loading".
class WidgetLoadingPoint : public engine::Component {
 public:
  engine::Ref<engine::Label> labelDot;

  void Started() override;
  void Update() override;

 private:
  void Show();
  int dotNum = 2;
  double lastUpdateDotTime = 0;  // real seconds
};

// A hero introduces himself: the one that GameLoadingManager::HeroId names, or anybody whom players can have.
class ViewLoadingHeroInfo : public engine::Component {
 public:
  engine::Ref<engine::Sprite> spriteHeroFace, spriteHeroRank, spriteCharacterIcon, spriteSkillIcon;
  engine::Ref<engine::Picture> textureHeroBody;  // the portrait; the face lies on it
  engine::Ref<engine::Widget> spriteBackground;  // in the hero's main colour
  engine::Ref<engine::Label> labelHeroName, labelHeroDes, labelCharacterName, labelSkillName, labelSkillDes,
      labelQualification;
  engine::Ref<engine::ProgressBar> progressSTR, progressCMD, progressINT;  // each covers what he lacks
  engine::Ref<engine::Object> specialText;
  engine::Ref<engine::Label> specialText1, specialText2, specialText3;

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

  void Close(engine::Callback<> onFinish);  // when they cover the screen
  void Open(engine::Callback<> onFinish);   // a second later
  void LoadLevel(const std::string& levelName, bool openCloudWhenFinished);

 private:
  void Play(bool closing, float after, engine::Callback<> onFinish);
  engine::Callback<> mFinish;
};

}  // namespace app
