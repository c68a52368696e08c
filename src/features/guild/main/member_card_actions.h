// The buttons on the card of a member in the lobby of the guild teams. WidgetHeroPositionInfo derives from this class
// and shows the buttons that apply; the lobby listens to the events.
#pragma once
#include "state/wire.h"
#include "ui/widgets/widget_play_tween.h"

namespace features {

class WidgetMemberCardActions : public ui::WidgetPlayTween {
 public:
  using Team = std::shared_ptr<state::wire::GuildTeam>;
  using Member = std::shared_ptr<state::wire::GuildTeamPlayer>;

  OPTIONAL_PART(engine::Button, buttonChangeSetting, buttonChangeHero, buttonQuitTeam);
  engine::Handlers<const std::string& /*name*/, int /*playerLimit*/> changeSetting;
  engine::Handlers<Team, Member, bool /*isLeader*/> changeHero;
  engine::Handlers<> quitTeam;  // the player has left

  void SetMember(Team team, Member member, bool isLeader);  // `member` is null for an empty place
  void OnTapChangeSetting();
  void OnTapChangeHero();
  engine::Routine<> OnTapQuit();  // asks first when the team is established
  engine::Routine<> QuitTeam();

 protected:
  Team mGuildTeamInfo;
  Member mPlayerInfo;
  bool mIsLeader = false;
};

}  // namespace features
