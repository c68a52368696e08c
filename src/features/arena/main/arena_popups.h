// The panels that open inside the arena's screen.
#pragma once
#include "core/time_clock.h"
#include "engine/widgets/list.h"
#include "features/arena/main/arena_rules.h"
#include "features/profile/player_icons.h"
#include "ui/widgets/widget_play_tween.h"

namespace features {

// A player's name, level and line-up.
class WidgetArenaDetailTeam : public ui::WidgetPlayTween {
 public:
  PART(engine::Label, labelName, labelLevel);
  PART(engine::Object, hint, nobody);
  PART(engine::List, team);

  using WidgetPlayTween::SetInfo;
  void SetInfo(const state::wire::ArenaPlayer& player);
  void SetInfo(bool isDefend, const state::wire::ArenaBattle& battle);    // the player's opponent in that battle
  void SetInfo(const std::vector<state::FightHeroData>& defenderHeroes);  // the player's own line-up

 private:
  void Open(const std::string& name, std::int64_t level, const HeroBases& heroes, std::int64_t owner);
};

// Sells tickets for gems.
class WidgetArenaPurchaseChallenge : public ui::WidgetPlayTween {
 public:
  PART(engine::Label, labelCount, labelPrice, labelAllowance);
  PART(engine::Button, buttonBuy);  // the Cancel button is the base class's `buttonConfirm`

  void SetInfo(Callback onPurchaseSuccess) override;

 private:
  engine::Routine<> OnTapBuy();

  arena_rules::TicketOffer mOffer{};
  Callback mOnPurchaseSuccess;
};

// What a win streak adds to heroes and troops, and for how long.
class WidgetArenaDetailGain : public ui::WidgetPlayTween {
 public:
  PART(engine::Label, labelTitle, labelTime);
  std::vector<engine::Ref<engine::Label>> FIELD(bonuses);  // in the order of the columns of ArenaWinBuff

  using WidgetPlayTween::SetInfo;
  void SetInfo(int winStreak, core::DateTime endTime);  // closes by itself at that time

 private:
  engine::Routine<> CountDown(core::DateTime endTime);

  engine::RoutineRef mCountDown;
};

// The rules, the player's standing, and what his place pays.
class WidgetArenaRules : public ui::WidgetPlayTween {
 public:
  PART(engine::Label, labelCurrentRank, labelRecordHighestRank, labelCurrentHonorPoints);
  std::vector<engine::Ref<ui::WidgetItemInfo>> FIELD(itemsInfo);
  PART(engine::Object, noPay);  // in their place for a player without a place

  using WidgetPlayTween::SetInfo;
  void SetInfo(int rank, int recordHighestRank, int arenaPoint);
};

// Converts the player's heroes into the records that the server sends for other players' heroes.
HeroBases Summaries(const std::vector<std::shared_ptr<state::HeroData>>& heroes);

}  // namespace features
