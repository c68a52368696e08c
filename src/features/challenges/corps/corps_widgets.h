// The widgets of the corps trials' screen: a chapter's tab, a level's card and a treasure box.
#pragma once
#include "engine/widgets/images.h"
#include "features/challenges/corps/corps_rules.h"

namespace features {

// Writes one rule of the level into each label, and hides the labels left over. The labels share the height of their
// parent in proportion to the lengths of their texts.
void ShowCorpsRules(std::span<const engine::Ref<engine::Label>> labels, const CorpsLevel& level);

class WidgetCorpsTab : public engine::Component {
 public:
  PART(engine::Toggle, toggle);
  PART(engine::Label, LAB_Diff, LAB_Level);
  PART(engine::Object, IMG_Complete, Unlock);

  void Init(int chapter);
  void ShowUnlocked(bool unlocked);
};

class WidgetCropsLevel : public engine::Component {
 public:
  PART(engine::Label, CorpsLevelName, Num, RecommendedLevel, HeroName);
  PART(engine::Button, Collider);
  PART(engine::Object, WinStars, HightLight, DisableMask, LevelState, LevelStateLock);
  PART(engine::Sprite, HeroPortrait, ColorBackground, ColorLight);
  std::vector<engine::Ref<engine::Label>> FIELD(LevelCondition);
  std::vector<engine::Ref<ui::WidgetItemInfo>> FIELD(Rewards);
  std::shared_ptr<CorpsLevel> Data;

  void Init(std::shared_ptr<CorpsLevel> level);
};

// A treasure box on the bar below the levels. For a level without a box only the level's mark is shown.
class WidgetCorpsBox : public engine::Component {
 public:
  PART(engine::Label, LabelLevelText);
  PART(engine::Button, ButtonBox);
  PART(engine::Object, CanOpenLight, mark);
  PART(engine::Sprite, TreasureState);
  std::shared_ptr<CorpsLevel> Data;

  void Init(std::shared_ptr<CorpsLevel> level, bool big);

 private:
  bool IsOpen() const { return mIsBig ? Data->BigTreasuresOpened : Data->SmallTreasuresOpened; }
  void UpdateState();
  engine::Routine<> OnTapBox();

  bool mIsBig = false;
};

}  // namespace features
