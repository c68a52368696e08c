// The screen of the tower that a guild team climbs. It lies over the scene of GuildCrusadeTowerMgr and leads the player
// through a tour: climb, roll of the fate, battle, box.
//
// tower_step.h says what comes next. Each sequence is one routine of this view, so closing the view at any moment ends
// it and frees input.
#pragma once
#include "features/guild/tower/guild_crusade_tower_mgr.h"
#include "features/guild/tower/tower_fate.h"
#include "features/guild/tower/tower_widgets.h"
#include "proto/guild_team.sproto.h"
#include "state/ask.h"
#include "ui/view.h"

namespace features {

class ViewGuildCrusadeTower : public ui::View {
 public:
  using Tour = state::wire::GuildBattleInfo;

  DiceTime FIELD(autoDiceTime), FIELD(clickDiceTime);
  PART(engine::Label, labelCurrentFloorIndex, labelTargetFloorIndex, labelRefreshGemPrice);
  PART(engine::Label, labelTodayMyselfStarNum, labelTodayMyTeamStarNum, labelYesterdayMyTeamStarNum);
  PART(engine::Label, lablePointFlag, lablePointTitle);
  PART(engine::Sprite, spriteBuffIcon, spriteRushShadow);
  std::vector<engine::Ref<engine::Label>> FIELD(labelBuffs);  // each label's parent is the whole line
  std::vector<engine::Ref<engine::Sprite>> FIELD(spriteArrowBuffs);
  PART(engine::Object, buffFateTitle, bonusCollection, floorPlate, price, summit);
  PART(engine::Button, buttonClickDice, buttonGotoFloorRush, buttonBattleStart, buttonRules);
  PART(engine::Button, buttonTreasureBox);  // lies over the scene's box while that can be opened
  PART(engine::PlayTween, playTweenButtonStartBattle);
  PART(WidgetGuildTowerFateStrip, fateReroll);
  std::vector<engine::Ref<WidgetGuildTowerBonusEffect>> FIELD(bonusEffects);  // by fate kind
  PART(WidgetGuildTowerRules, towerRules);
  PART(WidgetGuildCrusadeRushResult, rushResult);
  PART(WidgetGuildTowerChatBubble, chatBubble);
  PART(WidgetGuildTowerTourProgress, tourProgress);

  void SetInfo(GuildCrusadeTowerMgr& towerMgr, const Tour& tour);
  void UpdateInfo() override;
  void OnStartTweenFinished() override;
  void OnClose() override;
  void LateUpdate() override;

  GuildCrusadeTowerMgr& CrusadeTowerMgr() const { return *mTowerMgr; }
  bool IsDiceing() const { return fateReroll->GetObject().ActiveSelf(); }

  // Climbs to the tutorial's first tour and rolls. `shown` runs when the fate is listed, and is dropped on a failure.
  void InitModelAniNormalByTutorial(engine::Callback<> shown);
  void BattleStartByTutorial() { OnTapBattelStart(); }

  void ShowEnemyChat();  // a line from the table, at random
  void HideEnemyChat() { chatBubble->Hide(); }

 private:
  void Begin(engine::Routine<> sequence);  // does nothing while another sequence runs
  void OnTapDice();
  void OnTapBattelStart();

  engine::Routine<> Climb(engine::Callback<> shown);
  engine::Routine<> Arrive();
  engine::Routine<bool> FetchTour();
  engine::Routine<> MeetEnemy();
  engine::Routine<bool> RollFate(DiceTime time, int sound);
  engine::Routine<> Reroll();
  engine::Routine<> Rush();
  engine::Routine<> StartBattle();
  engine::Routine<> Celebrate();
  engine::Routine<> OfferBox();
  engine::Routine<> OpenBox();
  engine::Routine<> TakePrize();
  engine::Routine<> GoOn(state::Answer<state::wire::GuildTeamOpenRewardBox> prize);

  bool IsAtTop() const;
  void ForgetFate();
  void SetBuff();
  void HideFate();
  void ShowButtonStartBattle(bool shown);
  void ShowButtonDice();

  engine::Ref<GuildCrusadeTowerMgr> mTowerMgr;
  Tour mTour;  // a copy: a push replaces the client's record at any time
  engine::RoutineRef mSequence, mMeeting;
  bool mIsBeforeDice = true;
};

}  // namespace features
