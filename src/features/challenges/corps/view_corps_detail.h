// One level of the corps trials: its rules, the enemy's leader, its prizes, and the button that starts its battle.
#pragma once
#include "engine/widgets/images.h"
#include "features/challenges/corps/corps_rules.h"
#include "ui/view.h"

namespace features {

class ViewCorpsDetail : public ui::View {
 public:
  PART(engine::Label, TitleName, titleNumber, ChallengeCount, EnergyCostCount, labelLeader);
  PART(engine::Sprite, titleBackground, ColorLight);
  PART(engine::Picture, pictureLeader);
  PART(ui::WidgetItemInfo, enemyLeader);
  PART(engine::Button, BtnStartBattle);
  std::vector<engine::Ref<engine::Label>> FIELD(LevelCondition);
  std::vector<engine::Ref<ui::WidgetItemInfo>> FIELD(Rewards);
  std::shared_ptr<CorpsLevel> Data;

  void SetInfo(std::shared_ptr<CorpsLevel> level);
  engine::Routine<> OnTapStartBattle();
};

}  // namespace features
