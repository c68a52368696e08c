// The panels about troops: four that the skill tree's screen is built from, and the sheet of one hero's troop. Army
// types are 1 infantry, 2 riders, 3 shooters; each has two troop kinds.
#pragma once
#include "engine/widgets/buttons.h"
#include "engine/widgets/list.h"
#include "features/heroes/info/widget_hero_sub_info.h"

namespace features {

// A text with a gain that floats up once (group 300) and hides.
class WidgetCharacterAdd : public engine::Component {
 public:
  engine::PartRef<engine::PlayTween> FIELD(playTween);  // without it, the text stays where it is
  PART(engine::Label, labelType, labelValue);

  void PlayTween(const std::string& name, const std::string& value, engine::Callback<> callback = {});

 private:
  engine::Routine<> Rise(engine::Callback<> callback);
};

// The two troop kinds of an army type. Each list has two entries, or none.
class WidgetCharacterHead : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Sprite>> FIELD(spriteHeroIcon), FIELD(spriteCharacterIcon);  // heads, poses
  std::vector<engine::Ref<engine::Label>> FIELD(labelCharacterName);
  std::vector<engine::Ref<WidgetCharacterAdd>> FIELD(widgetCharacterAdd);

  void SetInfo(int armyType);
};

// One line of a skill tree, with a pip for each step.
class WidgetCharacterSkillUpdateProgress : public engine::Component {
 public:
  PART(engine::Button, buttonUpdate);
  PART(engine::Label, labelLevelMax);
  std::vector<engine::Ref<engine::Sprite>> FIELD(spriteProgress);
  std::vector<engine::Ref<engine::TweenAlpha>> FIELD(tweenAlphaProgress);  // a hidden flash over each pip

  void SetInfo(int level, engine::Callback<> onTapUpdate);
  void PlayTweenAlpha(int level);
};

// What the skill tree gives to both troop kinds. The panel opens with group 100 and closes with 200.
class WidgetCharacterInfo : public engine::Component {
 public:
  engine::PartRef<engine::PlayTween> FIELD(uiPlayerTween);
  std::vector<engine::Ref<engine::Sprite>> FIELD(spriteCharacterIcon);
  std::vector<engine::Ref<engine::Label>> FIELD(labelCharacterName);
  // The hit points, damage, armour and magic defence of the first troop kind, and of the second.
  std::vector<engine::Ref<engine::Label>> FIELD(labelAttributesUpPlus), FIELD(labelAttributesDownPlus);
  PART(engine::Button, buttonClose);

  void SetInfo(int armyType, const state::SkillTreeData& data);
  // NOLINTNEXTLINE(bugprone-virtual-near-miss): not the hook Shown()
  void Show();
  void Hide();

 private:
  engine::Routine<> Slide(bool isForward);
};

// The details of a hero's troop. The template is Widget/Hero/TroopSheet.
class WidgetHeroCharacter : public WidgetHeroSubInfo {
 public:
  PART(engine::Sprite, spriteType, spriteCharacter);
  PART(engine::Label, labelName, labelLevel, labelDesc);
  PART(engine::List, attributes);

  void SetInfo(ViewHeroInfo* view, HeroPtr heroData) override;
};

}  // namespace features
