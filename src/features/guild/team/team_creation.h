// The form for a new team, the same for the settings of one that exists, and the banner that tells of a success.
#pragma once
#include "engine/widgets/text_input.h"
#include "ui/widgets/widget_play_tween.h"

namespace features {

class ViewGuildTeam;
class WidgetGuildTeamChooseHero;

// What a team asks of those who join: a switch, and a number between two arrows that repeat while they are held.
class WidgetTeamLimit : public engine::Component {
 public:
  struct Range {
    int lowest = 0, highest = 0, step = 1;
    int text = 0;  // with the value as {0}
  };
  PART(engine::Button, toggleOnOff);
  PART(engine::Listener, buttonLeft, buttonRight);
  PART(engine::Object, spriteCheck, spriteMask);
  PART(engine::Label, labelLimit);

  void SetInfo(Range range, bool isOn);  // at the lowest value
  // The lowest while it is switched off; the number that was set comes back with the switch.
  int Value() const { return mIsOn ? mValue : mRange.lowest; }

 private:
  void OnPress(int direction, bool isDown);
  engine::Routine<> Repeat(int direction);
  void Step(int direction);
  void UpdateInfo();

  Range mRange;
  int mValue = 0;
  bool mIsOn = false;
  engine::RoutineRef mHold;
};

// Hidden at first; it plays tween group 300.
class WidgetGuildCreatTeamSuccess : public ui::WidgetPlayTween {
 public:
  bool FIELD(isDisable, true);  // hides itself afterwards

  void Play();
  void Play(Callback finishCB) { SetInfo(std::move(finishCB)); }
};

class WidgetGuildCreatTeam : public ui::WidgetPlayTween {
 public:
  PART(engine::TextInput, inputTeamName);  // keeps what was typed last
  PART(engine::Label, labelTeamMemberNum);
  PART(engine::Button, buttonLeftMemberNum, buttonRightMemberNum, buttonCreat);
  PART(WidgetTeamLimit, levelLimit, battlePowerLimit);
  PART(WidgetGuildTeamChooseHero, guildTeamChooseHero);

  using WidgetPlayTween::SetInfo;
  void SetInfo(ViewGuildTeam& guildTeam);
  void OnTapLeftMemberNum();
  void OnTapRightMemberNum();
  void OnTapCreat();
  // The team is made on the client alone, once the choice is confirmed with TapCreatTeamByTutorial().
  void CreatTeamByTutorial(engine::Callback<const std::vector<int>&> callback);

 protected:
  void Open(int memberNum, bool limitsOn);

 private:
  void SetMemberNum(int memberNum);
  void CreatTeamSuccessCallback();

  engine::Ref<ViewGuildTeam> mGuildTeam;
  int mMemberNum = 0;
};

// No call changes a team's settings, so its button is hidden and this form only shows them.
class WidgetGuildTeamSetting : public WidgetGuildCreatTeam {
 public:
  PART(engine::Object, spriteUnlock);

  using WidgetGuildCreatTeam::SetInfo;
  void SetInfo(const std::string& guildName, int guildPlayerCount);
};

}  // namespace features
