// Another player's profile: who he is, and all his heroes or those of one line-up.
//
//   Run(ViewPlayerDetailsInfo::Open(playerId));
#pragma once
#include <optional>

#include "engine/widgets/list.h"
#include "features/profile/player_icons.h"
#include "ui/view.h"

namespace features {

// Every hero whom a player can own, with the values of those among `owned`: these first, the most advanced in front.
std::vector<state::PlayerHeroData> HeroCatalogue(const HeroBases& owned);

class GuildHeroPresenter;

// A hero of a line-up: his figure on a stand, above his icon.
class WidgetLineUpMember : public engine::Component {
 public:
  static constexpr size_t MostInARow = 5;

  PART(WidgetArenaHeroInfo, icon);
  PART(GuildHeroPresenter, figure);
  void SetInfo(const state::wire::HeroBase& hero, std::int64_t player);  // an unknown hero hides it
};

class ViewPlayerDetailsInfo : public ui::View {
 public:
  using Response = state::wire::PlayerAllHeroesInfo::response;

  PART(WidgetPlayerHead, head);
  PART(engine::Label, labelName, labelLevel, labelVip, labelBattlePower, labelBattlePowerTitle, labelCurrentNum);
  PART(engine::Object, labelTitleNormal, labelTitleOnBattle, getedHeroes);
  PART(engine::List, heroIconGrid, lineUp);  // one of the two is filled

  // Asks the server for the player and shows him; with `onBattle`, only those heroes.
  static engine::Routine<> Open(std::int64_t playerId, std::optional<std::vector<int>> onBattle = {});

  void SetInfo(const Response& data, std::int64_t playerId);
  void SetInfo(const Response& data, const std::vector<int>& onBattleHeroId, std::int64_t playerId);

 private:
  void ShowPlayer(const Response& data);
  void ShowIcons(const std::vector<state::PlayerHeroData>& heroes, std::int64_t playerId);
};

}  // namespace features
