// The opponents of a crusade's level: one team or a choice of two, with the losses that they have had so far.
#pragma once
#include "engine/widgets/images.h"
#include "state/levels/crusade.h"
#include "ui/items/item_slots.h"
#include "ui/view.h"

namespace features {

using CrusadeTeam = state::CursadeChallengeData::BattleData;

class WidgetCrusadeMemberInfo : public engine::Component {
 public:
  PART(engine::Sprite, spriteIcon, spriteHeroColor, spriteStar, spriteHeroRank, spriteCharacterIcon, spriteBloodBar);
  PART(engine::Label, labelLevelNum, labelTroopsNum);

  // Without `losses` the hero is shown as if he had never fought: without a health bar, and with all his soldiers.
  void SetInfo(const state::HeroData& hero, const state::BattleLossTroopDataExtra* losses);
};

// An opposing player with his heroes.
class WidgetCrusadeTeam : public engine::Component {
 public:
  PART(engine::Label, labelCharaName, labelCharaLevel, labelBattlePower);
  PART(engine::Sprite, spriteChara, spriteFrame);
  PART(engine::Picture, pictureLeader);
  PART(engine::Button, buttonChallenge);
  PART(engine::Object, spriteMissionComoleted);
  std::vector<engine::Ref<WidgetCrusadeMemberInfo>> FIELD(memberInfo);

  void SetInfo(const CrusadeTeam& team, bool isHistory);
};

// `challenge` gets the number of the chosen team, from 1.
class ViewCrusadeLevelSingleDetail : public ui::View {
 public:
  PART(engine::Label, labelStage);
  PART(WidgetCrusadeTeam, team);

  void SetInfo(int stage, const CrusadeTeam& battle, engine::Callback<int> challenge);
  void SetInfoHistory(int stage, const CrusadeTeam& beaten);
};

class ViewCrusadeLevelDoubleDetail : public ui::View {
 public:
  PART(engine::Label, labelStage);
  std::vector<engine::Ref<WidgetCrusadeTeam>> FIELD(teams);

  // Once a team has been fought (`selectIndex`, from 1), the other cannot be chosen any more.
  void SetInfo(int stage, int selectIndex, const std::vector<CrusadeTeam>& battles, engine::Callback<int> challenge);
};

}  // namespace features
