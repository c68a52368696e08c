// The three best of the arena on their podium. It shows what the home base has fetched, and asks for nothing itself.
#pragma once
#include "features/profile/player_icons.h"
#include "ui/view.h"

namespace features {

class GuildHeroPresenter;

class WidgetArenaTopRankPlayer : public engine::Component {
 public:
  PART(engine::Label, labelPlayerName, labelPlayerLevel, labelPlayerBattlePower);
  PART(engine::Button, buttonDetail);
  PART(GuildHeroPresenter, figure);
  std::vector<engine::Ref<WidgetArenaHeroInfo>> FIELD(widgetArenaHeroes);

  void SetInfo(const state::wire::HomeTopArenaPlayerInfo& player);
};

class ViewArenaTopRank : public ui::View {
 public:
  std::vector<engine::Ref<WidgetArenaTopRankPlayer>> FIELD(arenaTopRankPlayer);  // the first place first

  void Open();
};

}  // namespace features
