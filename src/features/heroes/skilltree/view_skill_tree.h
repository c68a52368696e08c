// The three skill trees, one for each army type, on three tabs. Each has four lines that rise step by step for seals
// and gold, and a next stage once all four are full. Open it with Screens::Open(screen::SkillTree{}).
#pragma once
#include "engine/draw/model.h"
#include "features/heroes/skilltree/skill_tree_rules.h"
#include "features/heroes/troops/troop_panels.h"
#include "features/shops/base/purse.h"
#include "ui/view.h"

namespace features {

// Soldiers of one troop kind in the yard. Each stage adds one.
class WidgetTrainingSquad : public engine::Component {
 public:
  // Back to front, each below an object that holds his shadow too.
  std::vector<engine::Ref<engine::Model>> FIELD(figures);

  void SetInfo(int troop, int stage);
  engine::Routine<> Strike();  // every soldier strikes once

 private:
  int mTroop = 0;
};

// A line of the tree with the price of its next step.
class WidgetSkillTreeLine : public WidgetCharacterSkillUpdateProgress {
 public:
  PART(engine::Object, price);
  PART(engine::Label, labelCostSkillPoint, labelCostGold);

  void ShowPrice(const skill_tree::Tree& tree, int line);
};

class ViewCharacterSkillTree : public ui::View {
 public:
  std::vector<engine::Ref<engine::Toggle>> FIELD(tabs);        // by army type
  std::vector<engine::Ref<WidgetSkillTreeLine>> FIELD(lines);  // by line
  std::vector<engine::Ref<engine::Sprite>> FIELD(stages);
  std::vector<engine::Ref<WidgetTrainingSquad>> FIELD(squads);
  PART(WidgetPurse, labelSkillPoint, labelSkillPointNormal, labelGold);
  PART(engine::Label, labelStage, labelTip);
  PART(engine::Button, buttonAddSkillPoint, buttonAddSkillPointNormal, buttonDetailInfo);
  PART(engine::Object, treeRoot, evolveCosts, buttonEvolveLight);
  PART(engine::Label, labelEvolveRuneNum, labelEvolveNormalRuneNum, labelEvolveLevel, labelEvolveMax);
  PART(engine::Button, buttonEvolve);
  PART(WidgetCharacterHead, characterHead);
  PART(WidgetCharacterInfo, characterSkillInfo);

  void SetInfo();
  void UpdateInfo() override;

  engine::Routine<> OnTapUpdate(int line);
  engine::Routine<> OnTapEvolve();

 private:
  const skill_tree::Tree* ShownTree() const;  // null when the server has listed none
  void ShowEvolution(const skill_tree::Tree& tree);
  void PlayGain(const skill_tree::Tree& tree, int line);
  void OnTapCharacterInfo();

  int mCurrentIKAID = 0;  // the tree of the tab that is shown
};

}  // namespace features
