// The panels that the general result view shows after a promotion, or after a new stage of a skill tree. Each is
// 290 x 300 units; the templates lie in Widget/Hero.
#pragma once
#include <map>
#include <string>

#include "engine/widgets/images.h"
#include "engine/widgets/label.h"
#include "engine/widgets/list.h"
#include "state/heroes/hero_data.h"

namespace features {

// The keys are "hp", "damage", "armor", "magicdef" and, for heroes, "magic".
using AttributeValues = std::map<std::string, int>;
AttributeValues ValuesOf(const state::HeroData& hero);
AttributeValues ValuesOf(const state::CharacterData& troop);

std::string SkillText(int skillId, int level);
std::string PassiveSkillText(int passiveSkillId);  // what it does, with its numbers

// The template is BreakAttributes.
class WidgetHeroAndCharacterBreakSuccess : public engine::Component {
 public:
  PART(engine::List, attributes);
  PART(engine::Object, heroRoot, characterRoot);
  PART(engine::Sprite, heroColor, heroIcon, characterIcon);
  PART(engine::Label, titleName);

  void Init(const state::HeroData& newHeroData, const AttributeValues& oldHeroData);
  void Init(const state::CharacterData& newCharaData, const AttributeValues& oldCharaData);
};

// The template is BreakSkill.
class WidgetSkillBreakSuccess : public engine::Component {
 public:
  PART(engine::Sprite, skillIcon);
  PART(engine::Label, skillName, skillDesc);
  PART(engine::List, attributes);

  void Init(const state::HeroData& newHeroData);
};

// The template is BreakPassive.
class WidgetHeroUnlockNewPassiveSkill : public engine::Component {
 public:
  PART(engine::Sprite, skillIcon);
  PART(engine::Label, skillName, skillDesc);

  void Init(int passiveSkillId);
};

// The template is TroopEvolve.
class WidgetCharacterEvolveSuccess : public engine::Component {
 public:
  PART(engine::List, attributes);
  PART(engine::Sprite, characterIcon);
  PART(engine::Label, characterName);

  void Init(int charaId, const AttributeValues& gains);
};

}  // namespace features
