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
    int text = 0;  // id of the text that shows the value as {0}
  };
  PART(engine::Button, toggleOnOff);
  PART(engine::Listener, buttonLeft, buttonRight);
  PART(engine::Object, spriteCheck, spriteMask);
  PART(engine::Label, labelLimit);

  void SetInfo(Range range, bool isOn);  // sets the lowest value
  // The lowest value while switched off. Switching it on again brings back the number that was set.
  int Value() const { return mIsOn ? mValue : mRange.lowest; }

 private:
  void OnPress(int direction, engine::Listener::Finger finger);
  engine::Routine<> Repeat(int direction);
  void Step(int direction);
  void UpdateInfo();

  Range mRange;
  int mValue = 0;
  bool mIsOn = false;
  engine::RoutineRef mHold;
};

// A banner, hidden at first, that plays tween group 300.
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
  // For the tutorial: the team is made by the client alone, once the player has confirmed his heroes.
  void CreatTeamByTutorial(engine::Callback<const std::vector<int>&> callback);

 protected:
  void Open(int memberNum, bool limitsOn);

 private:
  void SetMemberNum(int memberNum);
  void CreatTeamSuccessCallback();

  engine::Ref<ViewGuildTeam> mGuildTeam;
  int mMemberNum = 0;
};

// The settings of an existing team. They are only shown, and the button is hidden, as no call can change them.
class WidgetGuildTeamSetting : public WidgetGuildCreatTeam {
 public:
  PART(engine::Object, spriteUnlock);

  using WidgetGuildCreatTeam::SetInfo;
  void SetInfo(const std::string& guildName, int guildPlayerCount);
};

}  // namespace features
