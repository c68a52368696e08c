// The members of the guild: a row of the hall's list, and the sheet that it opens, with what the player may do there.
#pragma once
#include "engine/widgets/images.h"
#include "engine/widgets/list.h"
#include "state/ask.h"
#include "ui/widgets/widget_play_tween.h"

namespace features {

using GuildMember = std::shared_ptr<state::wire::GuildPlayer>;

// What row and sheet both show.
class WidgetGuildMemberFace : public engine::Component {
 public:
  PART(engine::Sprite, spriteIcon, spriteFrame);
  PART(engine::Label, labelName, labelLevel, labelVip, labelBattlePower, labelPost, labelOnlineTime);
  PART(engine::Object, crown);

  void ShowMember(const state::wire::GuildPlayer& member);
};

class WidgetGuildMemberDetail : public ui::WidgetPlayTween {
 public:
  PART(WidgetGuildMemberFace, face);
  PART(engine::Button, buttonLeaveGuild, buttonQuitGuild, buttonKickOut, buttonGiveGuild);
  PART(engine::Button, buttonDownLeader, buttonDownLeaderDisable);
  PART(engine::List, heroIconGrid);
  PART(engine::Label, labelHeroCount);

  using WidgetPlayTween::SetInfo;
  void SetInfo(GuildMember data, int myRole);

 private:
  engine::Routine<> FetchHeroes();
  engine::Routine<> OnTapImpeach();
  engine::Routine<> OnTapGive();
  engine::Routine<> OnTapKick();
  engine::Routine<> OnTapDismiss();
  engine::Routine<> OnTapLeave();
  engine::Routine<bool> ConfirmAboutHim(int question);
  bool Settle(const state::CallOutcome& outcome);

  GuildMember mData;
  engine::RoutineRef mFetch;
};

class WidgetGuildMemberInfo : public WidgetGuildMemberFace {
 public:
  PART(engine::Button, buttonInfo);

  void SetInfo(WidgetGuildMemberDetail& memberDetail, GuildMember data, int myRole);
};

namespace guild {

// For state::Ask(): what leaving or disbanding the guild changes in GameData.
inline constexpr auto Forget = [](const auto&) { state::GameData::UpdateGuildId(0); };
void CloseHall(int farewell);  // closes ViewGuild, and shows the text `farewell` in a red toast

}  // namespace guild

}  // namespace features
