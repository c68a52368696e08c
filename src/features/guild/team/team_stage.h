// The stage of the lobby: each member's strongest hero on a pedestal, with a card below him. The figures are drawn
// among the widgets, so the stage needs no camera.
#pragma once
#include "engine/widgets/touchable.h"
#include "features/guild/main/member_card_actions.h"
#include "features/guild/team/team_rules.h"

namespace features {

class GuildHeroPresenter;
class ViewGuildTeam;

// The card of one seat.
class WidgetHeroPositionInfo : public WidgetMemberCardActions {
 public:
  PART(engine::Label, labelName, labelLevel, labelProfession);
  PART(engine::Object, tableButton, plate, role, ready, waitJoin);

  using WidgetPlayTween::SetInfo;
  // `playerInfo` is null for a free seat.
  void SetInfo(team::Team guildTeamInfo, ViewGuildTeam& guildTeam, team::Member playerInfo, bool isLeader);
};

// One place on the stage. A short tap on its hero shows all heroes of his owner.
class WidgetGuildHeroShow : public engine::Component {
 public:
  PART(GuildHeroPresenter, presenter);
  PART(WidgetHeroPositionInfo, card);
  PART(engine::Listener, pressDown);
  PART(engine::Object, light);

  void SetInfo(ViewGuildTeam& lobby, team::Member player);  // null leaves it empty, and the next hero makes an entrance
  void Present(int heroId);                                 // a hero without an owner; taps on him do nothing
  void Clear();
  engine::Routine<> ShowHeroDetail();

 private:
  void OnTap();

  engine::Ref<ViewGuildTeam> mLobby;
  team::Member mPlayer;
  double mPressedAt = 0;
};

class WidgetGuildHeroSetPos : public engine::Component {
 public:
  std::vector<engine::Ref<WidgetGuildHeroShow>> FIELD(places);  // one for each seat; a grid centres those in use

  void SetInfo(ViewGuildTeam& guildTeam, const team::Team& guildTeamInfo);
  void SetInfo(std::span<const int> heroIds);  // up to three, without cards
  void ClearAllHeroesModel();                  // also hides the stage
};

}  // namespace features
