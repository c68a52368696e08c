// Messages that appear for a moment during a fight.
#pragma once
#include "engine/widgets/label.h"
#include "engine/widgets/play_tween.h"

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

// The banner of a hero who casts. It is gone 1.5 seconds after Init().
class WidgetSkillCutin : public engine::Component {
 public:
  PART(engine::Picture, spriteHeroFace);
  PART(engine::Label, labelSkillName, labelHeroName);
  PART(engine::Sprite, skillIcon);

  static std::string PictureOf(int heroRid);
  void Init(int heroRid, int skillRid);
};

// A bubble that tells a new player to tap a hero. It stands over one who can cast, and is invisible while there is
// none.
class WidgetBattleChatBox : public engine::Component {
 public:
  PART(engine::Widget, bubble);

  void Init();
  void LateUpdate() override;
};

}  // namespace battlefield
