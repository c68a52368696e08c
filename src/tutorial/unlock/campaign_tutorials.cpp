// What opens along the campaign without a building of its own: daily quests, elite levels and the travelling shop.
#include "app/services/analytics.h"
#include "features/quests/daily/view_daily_quest.h"
#include "features/worldmap/map/level_node.h"
#include "features/worldmap/map/view_map.h"
#include "state/levels/level_data.h"
#include "tutorial/script/tutorial_script.h"

namespace tutorial {

using namespace data::ERId;
using features::ViewMap;

class TutorialUnlockDailyQuest : public TutorialScript {
  Routine<> Walk() override {
    co_await RevealButton(Hud().buttonDailyQuest);
    overlay->ShowDialog(TUTORIAL_DIALOG_UNLOCK_DAILY_QUEST);
    co_await Tap(*Hud().buttonDailyQuest, {120, 120}, ArrowDir::Down);
    Hud().OnTapDailyQuest();
    const auto quests = co_await Opened<features::ViewDailyQuest>();
    const engine::Object& portrait = *quests->GetObject().Find("steward");  // the guide, larger
    overlay->KeepClearOf({engine::Vec3(portrait.World() * engine::Vec4(0, portrait.Size().y / 2, 0, 1))});
    co_await overlay->DialogCloses();
    co_await Report();
  }
};
TUTORIAL(TutorialUnlockDailyQuest, TUTORIAL_UNLOCK_DAILY_QUEST)

class TutorialUnlockEliteLevel : public TutorialScript {
  Routine<> Walk() override {
    app::AnalyticsMgr::MissionBegin(app::AnalyticsMissionType::EliteLevel);
    HoldBase();
    if (OpenView<ViewMap>()) {
      co_await engine::Seconds(0.5f);
    } else {
      co_await Say(TUTORIAL_DIALOG_UNLOCK_ELITE_1);
      const Spot tent = co_await FlyTo(features::Building::Type::Battle);
      co_await overlay->Tap(tent, {400, 400}, ArrowDir::Down);
      Hud().OnTapMap();
    }
    const auto map = co_await Opened<ViewMap>();
    overlay->ShowDialog(TUTORIAL_DIALOG_UNLOCK_ELITE_2);
    overlay->Focus(*map->buttonElite);  // below the pad, which must stay readable
    co_await Tap(*map->buttonElite, {100, 100});
    map->buttonElite->click.Raise();
    co_await overlay->DialogCloses();
    // The player's level opens the night, but only his victories open a level in it.
    if (const auto newest = state::GameData::GetNewestLevel(true)) co_await OpenLevel(map, newest->Id);
    co_await Report();
    app::AnalyticsMgr::MissionCompleted(app::AnalyticsMissionType::EliteLevel);
  }

  Routine<> OpenLevel(engine::Ref<ViewMap> map, int levelId) {
    const engine::Ref<features::WidgetLevelNode> node = co_await FindLevel(map, levelId);
    overlay->ShowArrow(*node->button, ArrowDir::Down);
    co_await overlay->Click(*node->button, {80, 80});
    overlay->HideArrow();
    map->OnTapLevel(node.Get());
  }
};
TUTORIAL(TutorialUnlockEliteLevel, TUTORIAL_UNLOCK_ELITE_LEVEL)

// It is never reported, so it comes with each visit of the pedlar.
class TutorialRepeatabilityTravelShopTip : public TutorialScript {
  Routine<> Walk() override { return Say(TUTORIAL_REPEATABILITY_TRAVEL_SHOP); }
};
TUTORIAL(TutorialRepeatabilityTravelShopTip, 0)

}  // namespace tutorial
