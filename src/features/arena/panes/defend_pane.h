// The arena's second pane: the battles in which the player took part, the newest first.
#pragma once
#include "engine/widgets/list.h"
#include "features/arena/panes/own_card.h"

namespace features {

// Whether a battle was a defence or an attack, how it ended for the player, and when.
class WidgetArenaBattleResult : public engine::Component {
 public:
  PART(engine::Label, labelTime);
  PART(engine::Object, defence, offence, defenceWon, defenceLost, attackWon, attackLost);
  void SetInfo(const std::string& time, bool isDefend, bool attackerIsWin);
};

// One battle, as the player sees it: the other side, and his own gains.
class WidgetArenaDefend : public engine::Component {
 public:
  PART(WidgetArenaBattleResult, result);
  PART(ui::WidgetItemInfo, heroSlot);
  PART(engine::Label, labelName, labelLevel, labelPower, labelHonor, labelRankChange);
  PART(engine::Sprite, spriteArrow);
  PART(engine::Object, rankChanged, rankUnchanged, revenged);
  PART(engine::Button, buttonDetail, buttonRevenge);

  void SetInfo(WidgetArenaDetailTeam& detailTeam, std::shared_ptr<state::wire::ArenaBattle> battle);

 private:
  void ShowGains(std::int64_t points, std::int64_t places);
};

class ContentArenaDefend : public engine::Component {
 public:
  PART(WidgetArenaPlayer, widgetPlayer);
  PART(engine::List, gridDefend);
  PART(engine::Object, noBattles);

  // Call it each time the pane is selected. It asks the server until an answer has come, and then never again.
  void Init(WidgetArenaDetailTeam& detailTeam, int rank, int playerPower);

 private:
  engine::Routine<> DoFetchNew(engine::Ref<WidgetArenaDetailTeam> detailTeam);

  bool mAsked = false;  // the answer has come, or is on its way
};

}  // namespace features
