// Messages that appear for a moment during a fight.
#pragma once
#include "engine/widgets/label.h"
#include "engine/widgets/play_tween.h"

namespace battle {
class Hero;
}

namespace battlefield {

// Large words across the screen. They hide 3 seconds after the latest Play().
class WidgetEffectText : public engine::Component {
 public:
  void Play();
  void Hide();
};

// A gust of wind across the screen. It plays by itself and is gone after 2 seconds.
class WidgetBattleStartWind : public engine::Component {
 public:
  void Started() override;
};

// The banner of a hero who casts. It is gone 1.5 seconds after Init(), and waits while the battle is paused. Those of
// casts that follow each other quickly stand one below the other.
class WidgetSkillCutin : public engine::Component {
 public:
  PART(engine::Picture, spriteHeroFace);
  PART(engine::Label, labelSkillName, labelHeroName);
  PART(engine::Sprite, skillIcon);
  PART(engine::Object, below);  // fills the corner of the screen below the band

  static std::string PictureOf(int heroRid);
  void Init(int heroRid, int skillRid);
  void StandInRow(int row);  // 0 is the lowest; those above it are smaller
  void Update() override;

 private:
  void Hold(bool held);

  float mSecondsLeft = 1.5f;
  bool mIsHeld = false;
  std::vector<engine::Ref<engine::InterfaceTween>> mHeldTweens;
};

// A bubble that tells a new player to tap a hero. It stands over the badge of one who can cast, if possible where
// it hides no other badge, and is invisible while there is none.
class WidgetBattleChatBox : public engine::Component {
 public:
  PART(engine::Widget, bubble, paper);  // with the tail, and without it

  void Init();
  battle::Hero* SpeakerAt(engine::Vec2 screenPos) const;  // the hero who speaks, if his bubble is there; else null
  void LateUpdate() override;

 private:
  battle::Hero* mSpeaker = nullptr;
};

}  // namespace battlefield
