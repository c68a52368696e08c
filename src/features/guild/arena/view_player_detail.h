// Another player's three line-ups in the guild arena. A tap on a hero opens his sheet.
#pragma once
#include "state/wire.h"
#include "ui/view.h"

namespace features {

class WidgetGuildArenaCaptain;
class WidgetGuildChooseHero;

// One line-up with its five places. The screen for the player's own line-ups uses it, too.
class WidgetGuildArenaTroop : public engine::Component {
 public:
  PART(engine::Label, labelPower);
  std::vector<engine::Ref<WidgetGuildChooseHero>> FIELD(widgetHeroes);
};

class ViewGuildArenaPlayerDetail : public ui::View {
 public:
  PART(WidgetGuildArenaCaptain, captain);
  PART(engine::Label, labelBattlePower, labelRank);
  std::vector<engine::Ref<WidgetGuildArenaTroop>> FIELD(formations);

  static engine::Routine<> Open(int64_t playerId);  // asks the server first
  void SetInfo(const state::wire::GetGuildArenaTroopInfo::response& res, int64_t playerId);
};

}  // namespace features
