// The way into the first bout of the arena, and the word on the defence that follows it.
#include "app/services/analytics.h"
#include "data/tables/Heroes.h"
#include "data/tables/MapLevel.h"
#include "data/tables/PlayerInfo.h"
#include "features/arena/main/arena_results.h"
#include "features/arena/main/view_arena.h"
#include "features/battle/enter_battle.h"
#include "features/home/camera/home_config.h"
#include "proto/arena.sproto.h"
#include "tutorial/unlock/unlock_building.h"

namespace tutorial {

using namespace data::ERId;
using features::ViewArena;
namespace wire = state::wire;

namespace {

// The table below fills these fields by position, so a change of order here must be made in each
// row too. The name is the id of a localised text, which StagedOffer() looks up.
struct StagedOpponent {
  int name, point, rank, winPoint, power, hero;
};
// A row's position counts as well as its contents: StagedOffer() derives the opponent's id,
// portrait and frame from it, so a row put in the middle shifts these for the rows after it.
constexpr StagedOpponent StagedOpponents[] = {{LOC_FAKE_NAME_1, 401, 6339, 60, 3201, HERO_DRAGON},
                                              {LOC_FAKE_NAME_2, 352, 7321, 45, 2874, HERO_NICK},
                                              {LOC_FAKE_NAME_3, 283, 8810, 30, 3315, HERO_ULEULE},
                                              {LOC_FAKE_NAME_4, 123, 9421, 15, 2768, HERO_HOLMLAR}};
// The slots go out unchanged as the positions of the defenders, so no number may stand here twice.
constexpr std::pair<int /*hero*/, int /*slot*/> StagedDefenders[] = {
    {HERO_DRAGON, 6}, {HERO_BAREN, 8}, {HERO_NICK, 10}, {HERO_ULEULE, 12}, {HERO_HOLMLAR, 14}};

// Turns each row into an opponent with a single hero. The player and his hero share one level, so
// the two cannot disagree.
wire::ArenaRefreshOpponents::response StagedOffer() {
  constexpr int Level = 9;
  wire::ArenaRefreshOpponents::response offer{.arenaRank = 0};
  for (const StagedOpponent& staged : StagedOpponents) {
    // Taken before the push, so it counts from 0. The second row has place 1 and gets id 2,
    // portrait PALYERINFO_1001 + 1 and frame PALYERINFO_2001 + 1. A further row needs a further id
    // in both series.
    const int place = int(offer.opponents.size());
    const auto opponent = proto::Make<wire::ArenaPlayer>({.id = place + 1,
                                                          .name = data::Loc::Str(staged.name),
                                                          .level = Level,
                                                          .battlePower = staged.power,
                                                          .arenaPoint = staged.point,
                                                          .arenaRank = staged.rank,
                                                          .winPoint = staged.winPoint,
                                                          .head = PALYERINFO_1001 + place,
                                                          .frame = PALYERINFO_2001 + place});
    opponent->heroes.Set().push_back(proto::Make<wire::HeroBase>({.id = staged.hero, .lv = Level, .evl = 1, .brk = 1}));
    offer.opponents.Set().push_back(opponent);
  }
  return offer;
}

// The answer to a start call that is never sent, so it costs no ticket.
wire::ArenaStartBattle::response StagedStart() {
  wire::ArenaStartBattle::response start{.battleToken = 0};
  for (const auto& [hero, slot] : StagedDefenders) {
    // Each defender goes into two lists, here with his level and below with his slot. The hero id
    // is what ties the two entries together.
    start.opponentHeroes.Set().push_back(proto::Make<wire::Hero>({.id = hero, .lv = 5, .evl = 1, .brk = 0}));
    start.opponentDefendHeroes.Set().push_back(proto::Make<wire::FightHero>({.id = hero, .pos = slot}));
  }
  return start;
}

}  // namespace

// Opponents and start are made up on the client. The battle's own tutorial reports when the bout is over.
class TutorialUnlockCompetitionArena : public TutorialUnlockBuilding {
  Routine<> Walk() override {
    app::AnalyticsMgr::MissionBegin(app::AnalyticsMissionType::ArenaUnlockTutorial);
    co_await Unveil(Building::Type::Arena, TUTORIAL_DIALOG_COMPETITION_ARENA_1);
    const engine::Ref<ViewArena> arena = &ui::ViewManager::Show<ViewArena>();
    // The offer must be in place before the first opponent's challenge button is looked up and
    // pointed at below.
    arena->SetInfo(StagedOffer());
    co_await Say(TUTORIAL_DIALOG_COMPETITION_ARENA_3);
    co_await Tap(*arena->contentBattle->widgetArenaBattlels.at(0)->buttonChallenge, {108, 70}, ArrowDir::Left);
    End();
    // The staged answer goes into the game data before the battle is entered, because
    // EnterBattle() is handed nothing but the level.
    state::GameData::Update(StagedStart());
    features::EnterBattle({.LevelId = LEVEL_PVP_01});
  }
};
TUTORIAL(TutorialUnlockCompetitionArena, TUTORIAL_UNLOCK_ARENA)

class TutorialUnlockArenaDefendHero : public TutorialScript {
  static constexpr float Breath = 0.15f;  // seconds in which the arena opens its next popup

  Routine<> Walk() override {
    using features::HomeConfig;
    HoldBase();
    const auto arena = co_await Opened<ViewArena>();
    co_await Say(TUTORIAL_DIALOG_COMPETITION_DEFENSE_1);
    co_await engine::Seconds(Breath);
    // Each OpenView() runs only when its own line is reached, so a popup is looked up after the
    // one before it has been dismissed and the pause has passed. With all three open, the pauses
    // come to 0.6 seconds, counting the one above.
    co_await TapAway(OpenView<features::ViewArenaNewWeek>());
    co_await TapAway(OpenView<features::ViewArenaHonorUp>());
    co_await TapAway(OpenView<features::ViewArenaHistoryRecord>());

    co_await Tap(*arena->buttonClose, {190, 70}, ArrowDir::Left);
    arena->GetObject().DestroyNow();
    Hud().RefreshHomehud(true);  // the arena would have brought the base back by closing
    // The nearest camera distance, widened by the spring's share of it: a share of 0.2 would give
    // 1.2 times the minimum.
    const float distance = HomeConfig::MinCameraDistance * (1 + HomeConfig::CameraSpringDistance);
    const Spot tent = co_await FlyTo(features::Building::Type::Battle, distance);
    co_await TapBuilding(tent, {400, 400});
    Hud().OnTapMap();
    co_await Report();
  }

  // An empty reference means that the popup is not open. The routine then ends at once, without
  // the pause, and the walk goes straight on to the next popup.
  Routine<> TapAway(engine::Ref<ui::View> popup) {
    if (!popup) co_return;
    co_await Dismiss(popup);
    co_await engine::Seconds(Breath);
  }
};
TUTORIAL(TutorialUnlockArenaDefendHero, TUTORIAL_ARENA_DEFEND_HERO)

}  // namespace tutorial
