// The scripts that lead into a level. The first two report nothing: the battle carries the guided start on.
#include "app/loading/scene_loading.h"
#include "app/services/analytics.h"
#include "data/tables/MapLevel.h"
#include "features/home/camera/home_config.h"
#include "features/quests/board/main_quest_tip.h"
#include "features/worldmap/level/view_level_detail.h"
#include "features/worldmap/map/view_map.h"
#include "tutorial/script/tutorial_script.h"

namespace tutorial {

using features::Building;
using features::ViewLevelDetail;
using features::ViewMap;
using namespace data::ERId;

class TutorialLevel : public TutorialScript {
 protected:
  enum class Pointer { Hand, Arrow };

  // From the world map, which is open or opening, up to the tap on the level's battle button.
  Routine<engine::Ref<ViewLevelDetail>> ChooseLevel(int level, Pointer pointer = Pointer::Hand) {
    const engine::Ref<ViewMap> map = co_await Opened<ViewMap>();
    const engine::Ref<features::WidgetLevelNode> node = co_await FindLevel(map, level);
    const Vec2 box(80);
    if (pointer == Pointer::Arrow) {
      overlay->ShowArrow(*node->button, ArrowDir::Top);
      co_await overlay->Click(*node->button, box);
      overlay->HideArrow();
    } else {
      co_await Tap(*node->button, box);
    }
    map->OnTapLevel(node.Get());
    const engine::Ref<ViewLevelDetail> detail = co_await Opened<ViewLevelDetail>();
    co_await Tap(*detail->buttonBattle, {180, 40});
    co_return detail;
  }

  // The overlay stays until the home scene goes, so that nothing else can be tapped meanwhile.
  Routine<> StartBattle(engine::Ref<ViewLevelDetail> detail) {
    co_await detail->Run(detail->OnTapBattle());
    co_await WaitFor(app::GameLoadingManager::IsLoading, "the battle to start", 1);
    co_await engine::Until([] { return !app::GameLoadingManager::IsLoading(); });
  }
};

class TutorialBattleLevel1 : public TutorialLevel {
  Routine<> Walk() override {
    using features::HomeConfig;
    HoldBase();
    co_await Say(TUTORIAL_DIALOG_5);
    co_await LeaveMap();
    const float distance = HomeConfig::MinCameraDistance * (HomeConfig::CameraSpringDistance + 1);
    co_await FlyTo(Building::Type::Battle, distance);
    const engine::Object& name = Found(BuildingOf(Building::Type::Battle).Tag(), "a name tag").labelName->GetObject();
    co_await overlay->Tap({name, {0, -64}}, {400, 400});
    app::AnalyticsMgr::MissionDone(app::AnalyticsMissionType::FirstEnterGame);
    Hud().OnTapMap();
    co_await StartBattle(co_await ChooseLevel(LEVEL_101, Pointer::Arrow));
  }
};
TUTORIAL(TutorialBattleLevel1, TUTORIAL_BATTLE_LEVEL_1)

class TutorialBattleLevel2 : public TutorialLevel {
  Routine<> Walk() override {
    if (!OpenView<ViewMap>()) co_await TapQuestTip();
    QuestTip().OnTapGotoLevel();
    co_await Opened<ViewMap>();
    co_await engine::Seconds(0.8f);
    co_await StartBattle(co_await ChooseLevel(LEVEL_102));
  }
};
TUTORIAL(TutorialBattleLevel2, TUTORIAL_BATTLE_LEVEL_2)

class TutorialChapterTwo : public TutorialLevel {
  Routine<> Walk() override {
    const engine::Ref<ViewLevelDetail> detail = co_await ChooseLevel(LEVEL_201);
    co_await Report();
    detail->Run(detail->OnTapBattle());
  }
};
TUTORIAL(TutorialChapterTwo, TUTORIAL_FIRST_ENTER_CHAPTER_2)

}  // namespace tutorial
