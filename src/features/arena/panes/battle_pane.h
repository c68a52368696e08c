// The arena's first pane: the opponents on offer stand in the sand, each behind his card.
#pragma once
#include "engine/widgets/play_tween.h"
#include "features/arena/panes/own_card.h"
#include "state/arena/arena_data.h"

namespace features {

class GuildHeroPresenter;
class WidgetArenaDetailGain;

// One opponent.
class WidgetArenaBattle : public engine::Component {
 public:
  PART(WidgetArenaPlace, place);
  PART(ui::WidgetItemInfo, heroSlot);
  PART(GuildHeroPresenter, figure);
  PART(engine::Label, labelName, labelLevel, labelHonorPoint, labelWinPoint, labelPower);
  PART(engine::Button, buttonDetail, buttonChallenge);

  void SetInfo(int playerRank, WidgetArenaDetailTeam& detailTeam, std::shared_ptr<state::wire::ArenaPlayer> opponent,
               engine::Callback<> refresh);
};

class ContentArenaBattle : public engine::Component {
 public:
  std::vector<engine::Ref<WidgetArenaBattle>> FIELD(widgetArenaBattlels);
  PART(engine::PlayTween, refreshTween);  // moves the opponents out and in when they are exchanged
  PART(WidgetArenaPlayer, widgetPlayer);
  PART(engine::Button, buttonRefresh, buttonWinStreak);
  PART(engine::Label, labelWinStreak, labelHistoryRank, labelTarget, labelTargetReward);
  PART(engine::Object, targetReward);
  PART(WidgetArenaDetailGain, detailGain);

  void SetInfo(WidgetArenaDetailTeam& detailTeam, const state::ArenaBattleData& battleData, engine::Callback<> refresh,
               int playerPower);

  void Update() override;  // takes the win streak's button away when its bonus ends

 private:
  void ShowWinStreak();
  void ShowTarget(int rank);
};

}  // namespace features
