// The view after a won battle. It shows the stars, the experience of the player and his heroes, and the spoils, one
// after the other.
#pragma once
#include <optional>

#include "engine/widgets/bars.h"
#include "state/heroes/hero_data.h"
#include "state/player_data.h"
#include "ui/items/item_slots.h"
#include "ui/view.h"

namespace battlefield {

struct BattleSpoils {
  using Heroes = std::vector<std::shared_ptr<state::HeroData>>;

  int stars = 3;  // 0: the level is not rated, and shows none
  std::int64_t earnExp = 0, earnHeroExp = 0;
  Heroes heroes;
  proto::Records<state::wire::Reward> rewards;
  bool chestWaits = false;                     // on the map, with what this battle has earned
  std::optional<state::PlayerData> oldPlayer;  // before the report; none: not reported, only the stars are shown
};

// A hero who has fought, with his progress to the next level.
class WidgetVictoryHero : public engine::Component {
 public:
  PART(ui::WidgetItemInfo, slot);
  PART(engine::ProgressBar, sliderExp);
  PART(engine::Label, labelEarnExp);

  void SetInfo(const state::HeroData& hero, std::int64_t earnExp);
};

class ViewBattleVictory : public ui::View {
 public:
  PART(engine::Label, labelLevel, labelEarnExp, labelExpProgress, labelNoRewards);
  PART(engine::ProgressBar, sliderExp);
  PART(engine::Object, banner, starsRoot, totalRoot);
  std::vector<engine::Ref<engine::Object>> FIELD(stars);
  PART(engine::Button, buttonOK);
  std::vector<engine::Ref<WidgetVictoryHero>> FIELD(heroes);
  std::vector<engine::Ref<ui::WidgetItemInfo>> FIELD(items);

  // Call it after the report has been applied to the player's state.
  void SetInfo(const BattleSpoils& spoils);
  void OnStart() override;

 private:
  void ShowStars(int count);
  void ShowPlayer(const state::PlayerData& oldPlayer, std::int64_t earnExp);
  void ShowRewards(const proto::Records<state::wire::Reward>& rewards);
};

}  // namespace battlefield
