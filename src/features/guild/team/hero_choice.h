// The popup in which the player picks the heroes that he brings into a team. Its button then creates the team, joins
// it, or changes his heroes.
#pragma once
#include "engine/widgets/list.h"
#include "features/guild/team/team_rules.h"
#include "ui/widgets/widget_play_tween.h"

namespace features {

class ViewGuildTeam;
class WidgetGuildChooseHero;

class WidgetGuildTeamChooseHero : public ui::WidgetPlayTween {
 public:
  PART(engine::Label, labelHeroOnNum, labelHeroesOnBattlePower);
  PART(engine::Button, buttonCreat);
  PART(engine::List, gridHero);

  // Each of these opens the popup with the strongest heroes selected.
  void Create(ViewGuildTeam& view, team::wire::CreateGuildTeam::request form, Callback created);
  void CreateByTutorial(int memberNum, engine::Callback<const std::vector<int>&> chosen);
  void Join(ViewGuildTeam& view, team::Team guildTeam);
  // Opens the popup with the heroes selected that the player has brought.
  void Change(ViewGuildTeam& view, const team::wire::GuildTeam& guildTeam, team::Member player, bool isLeader);

  void TapCreatTeamByTutorial();                                       // sends nothing
  const std::vector<int>& Selected() const { return mSelectHeroIds; }  // in the order in which they were picked

 private:
  void Open(int playerLimit, const team::Member& player);
  void OnTapHeroIcon(WidgetGuildChooseHero& cell, bool isAdd, int heroId);
  void UpdateInfo();
  template <class Request>
  bool AddHeroesTo(Request& request) const;  // false, with a toast, when there are too few

  engine::Routine<> OnTapCreatTeam(team::wire::CreateGuildTeam::request request, Callback created);
  engine::Routine<> OnTapJoinTeam(team::Team guildTeam);
  engine::Routine<> OnTapChangeHero(team::Member player);

  team::HeroBounds mBounds{};
  team::Catalogue mHeroes;
  std::vector<int> mSelectHeroIds;
  engine::Ref<ViewGuildTeam> mViewGuildTeam;
  engine::Callback<const std::vector<int>&> mChosenByTutorial;
};

}  // namespace features
