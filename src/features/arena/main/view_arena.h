// The arena's screen: four panes under tabs, the tickets, and the popups that the panes share.
#pragma once
#include "features/arena/main/arena_popups.h"
#include "features/arena/panes/battle_pane.h"
#include "state/arena/arena_data.h"
#include "ui/view.h"

namespace features {

class ContentArenaDefend;
class ContentArenaRank;
class ShopCounter;

class ViewArena : public ui::View {
 public:
  enum class ArenaTag { Unkown, Battle, Defend, Rank, Reward };

  PART(engine::Label, labelChallengeCount);
  PART(engine::Button, buttonRules, buttonAddTickets);
  PART(engine::Toggle, toggleBattle, toggleDefend, toggleRank, toggleReward);
  PART(ContentArenaBattle, contentBattle);
  PART(ContentArenaDefend, contentDefend);
  PART(ContentArenaRank, contentRank);
  PART(engine::Object, contentShop);
  PART(engine::Object, objRuneParent);  // the tickets and their button
  PART(ShopCounter, counter);
  PART(WidgetArenaDetailTeam, detailTeam);
  PART(WidgetArenaPurchaseChallenge, purchaseChallenge);
  PART(WidgetArenaRules, rules);

  void SetInfo(const state::wire::ArenaRefreshOpponents::response& response);
  void OpenShop();
  engine::Routine<> OnTapRefresh();  // asks for other opponents

  void UpdateInfo() override;  // the number of tickets
  void OnStartTweenFinished() override;

 private:
  void Select(ArenaTag tag);
  void FillBattlePane();

  state::ArenaBattleData mArenaBattleData;
  int mPlayerPower = 0;
  ArenaTag mCurrentArenaTag = ArenaTag::Unkown;
};

}  // namespace features
