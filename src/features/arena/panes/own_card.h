// What the arena's panes share: the mark of a place, and the bar with the player's own standing.
#pragma once
#include "features/profile/player_icons.h"

namespace features {

class WidgetArenaDetailTeam;

// A trophy for the first three, the number for all others, and "---" for a player who has no place yet.
class WidgetArenaPlace : public engine::Component {
 public:
  PART(engine::Sprite, spriteMedal);
  PART(engine::Label, labelRank);
  void SetInfo(std::int64_t rank);
};

class WidgetArenaPlayer : public engine::Component {
 public:
  PART(WidgetArenaPlace, place);
  PART(ui::WidgetItemInfo, heroSlot);
  PART(engine::Label, labelName, labelLevel, labelHonorPoint, labelPower);
  PART(engine::Object, power);
  PART(engine::Button, buttonSetDefend, buttonPreview);
  std::vector<engine::Ref<engine::Label>> FIELD(dailyRewards);  // gems, gold, arena coins

  void SetInfo(WidgetArenaDetailTeam& detailTeam, int rank, int playerPower);  // a power of 0 is not shown
  void OnTapSetDefend();
};

}  // namespace features
