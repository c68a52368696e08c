// From the start of the scene to the HUD, and the buildings as the player finds them.
#include "engine/scene/route.h"
#include "features/home/buildings/arena_podium.h"
#include "features/home/buildings/scene_marker.h"
#include "features/home/camera/home_camera_handler.h"
#include "features/home/mine/mine_building_name.h"
#include "features/home/rules/gates.h"
#include "features/worldmap/map/view_chapter.h"
#include "state/arena/arena_top_rank.h"
#include "tests/features/home/home_test.h"
#include "ui/ports/hero_port.h"

namespace features {
namespace {

using state::GameData;
using Kind = Building::Type;

struct HomeEntry : HomeTest {
  void SetUp() override { LogIn(); }
};

// Keeps the callback instead of calling it, so the test decides when the popup closes and can look
// at what waits for it.
struct WaitingHeroPopup : ui::HeroPort {
  std::pair<int, int> shown;
  std::function<void()> close;
  void ShowNewHero(int hero, int pennants, std::function<void()> closed) override {
    shown = {hero, pennants};
    close = closed;
  }
};

TEST_F(HomeEntry, TheDialogueItsHeroAndTheChapterCardComeBeforeTheHud) {
  auto& popup = Replace<WaitingHeroPopup>(ui::HeroPort::instance);
  auto& record = Become(3, {101});
  record.homeDialog = 7;
  record.showedChapter = 0;
  engine::Callback<> finish;
  // The hero joins while the dialogue is running, but its end is held back in finish until the
  // test calls it.
  guide->play = [&](ui::GuidePort::Dialog dialog, engine::Callback<> finished) {
    dialog.heroJoined(100, 12);
    finish = finished;
  };
  ComeHome();
  // An empty close shows that the popup has not opened yet, although the hero has already joined:
  // it waits for the end of the dialogue.
  EXPECT_FALSE(popup.close);
  finish();
  Pass(0.3f);
  EXPECT_EQ(popup.shown, std::pair(100, 12));
  EXPECT_FALSE(Shown<ViewChapter>());
  guide->play = {};
  popup.close();
  ASSERT_TRUE(Until([] { return Shown<ViewChapter>(); }));
  // The chapter card still holds back the base; only closing it lets the HUD come.
  EXPECT_FALSE(BaseIsLive());
  Shown<ViewChapter>()->Close();
  EXPECT_TRUE(Until(BaseIsLive));
}

TEST_F(HomeEntry, NoDialogueKeepsTheHudAway) {
  // The first case has no player for the dialogue, the second ends at once without naming a hero,
  // and the third drops its callback uncalled. The HUD has to come in all three.
  const std::pair<const char*, decltype(guide->play)> dialogues[] = {
      {"unknown", {}},
      {"without an answer", [](auto, engine::Callback<> finished) { finished(); }},
      {"never started", [](auto, auto) {}}};
  for (const auto& [name, play] : dialogues) {
    Become(3).homeDialog = 7;
    guide->play = play;
    ComeHome();
    EXPECT_TRUE(BaseIsLive() && Hud().tweenHUD->Running()) << name;
  }
}

TEST_F(HomeEntry, ABuildingIsCoveredUntilItsTutorialHasRevealedIt) {
  struct Case {
    int level;
    bool taught, thicket, name, lock;
  };
  // The level is read from the gate, so the cases stay just below and exactly at the opening if
  // the table changes.
  const int opening = LevelOf(Gate::Arena);
  // Reaching the level removes only the lock. The thicket stays, and the name stays hidden, until
  // the tutorial is recorded as shown.
  for (const Case& c : {Case{opening - 1, false, true, false, true},
                        {opening, false, true, false, false},
                        {opening, true, false, true, false}}) {
    auto& record = Become(c.level);
    if (c.taught) record.showedTutorial.push_back(111);
    ComeHome();
    const Building& ring = BuildingOf(Kind::Arena);
    EXPECT_EQ(ring.Tree() != nullptr, c.thicket) << c.level;
    EXPECT_EQ(ring.Tag()->namePlate->Active(), c.name) << c.level;
    EXPECT_EQ(ring.Tag()->lockedPlate->Active(), c.lock) << c.level;
    EXPECT_FALSE(BuildingOf(Kind::CrusadeChallenge).Tag()->Running());
  }
}

TEST_F(HomeEntry, TheShipsFlightEndsAtItsBerth) {
  engine::Route& flight = *HomeManager::Instance().walkingPath->Find("Flyship")->Get<engine::Route>();
  const engine::Tween tween = flight.Restart();
  ASSERT_TRUE(Until([&] { return tween.Completed(); }));
  const engine::Object& ship = BuildingOf(Kind::CrusadeChallenge).GetObject();
  EXPECT_LT(glm::distance(flight.GetObject().WorldPosition(), ship.WorldPosition()), 0.1f);
  // A quaternion and its negative are the same rotation, so the sign of the dot product is
  // dropped; a value near 1 means that both face the same way.
  EXPECT_GT(std::abs(glm::dot(flight.GetObject().WorldRotation(), ship.WorldRotation())), 0.999f);
}

TEST_F(HomeEntry, ADragAndTheWheelMoveTheBaseAlsoOnABuildingsName) {
  Hud().sceneHUDRoot->Get<SceneMarkers>()->remarks.clear();  // a sign fades under those
  Step();
  const HomeCameraHandler& camera = *HomeCameraHandler::Find();
  const engine::Vec2 name =
      engine::Interface::ScreenPlace(BuildingOf(Kind::ExploreTreasure).Tag()->button->GetObject()).Centre();
  const auto send = [&](engine::InputEvent event) {
    engine::Input::Send(event);
    Step();
  };
  using enum engine::InputEvent::Kind;
  // Without a widget under the pointer the drag would only prove that the bare ground can be
  // moved.
  ASSERT_TRUE(engine::Interface::OverWidget(name));
  const engine::Vec3 place = camera.TargetPosition;
  send({.kind = Press, .position = name});
  // The drag goes in three steps of 30, each in its own frame, as a finger would move.
  for (const float way : {30.0f, 60.0f, 90.0f}) send({.kind = Move, .position = name + engine::Vec2(way, 0)});
  send({.kind = Release, .position = name + engine::Vec2(90, 0)});
  EXPECT_GT(glm::distance(camera.TargetPosition, place), 1);
  Pass(2);

  // The drag has moved the base, so the place of the name on the screen has to be read again.
  const engine::Vec2 again =
      engine::Interface::ScreenPlace(BuildingOf(Kind::ExploreTreasure).Tag()->button->GetObject()).Centre();
  // The wheel event below carries no position, so the pointer is first brought over the name.
  send({.kind = Hover, .position = again});
  const float distance = camera.Distance();
  send({.kind = Wheel, .wheel = 1});
  EXPECT_LT(camera.Distance(), distance);
}

// Wherever the camera looks: the words of a sign lie clear of the HUD's panels, and a name fades only beside one.
TEST_F(HomeEntry, NoSignShowsInPiecesAroundAPanel) {
  HomeCameraHandler& camera = *HomeCameraHandler::Find();
  engine::Object& signs = *Hud().sceneHUDRoot;
  signs.Get<SceneMarkers>()->remarks.clear();  // a sign fades under those, too
  // Widens the part by way on all sides and looks for an active panel that overlaps it by more
  // than 1 in both directions; a mere touch does not count.
  const auto meetsPanel = [&](engine::Object& part, float way) {
    const engine::Rect place = BoundsBelow(part, &signs);
    const engine::Rect around = {place.left - way, place.bottom - way, place.right + way, place.top + way};
    return std::ranges::any_of(signs.Get<SceneMarkers>()->panels, [&](const auto& panel) {
      const engine::Rect shared = Overlap(around, BoundsBelow(*panel, &signs));
      return panel->Active() && shared.Width() > 1 && shared.Height() > 1;
    });
  };
  int seen = 0, faded = 0;
  for (const float x : {-300.0f, 0.0f, 20.0f, 40.0f, 60.0f}) {
    camera.MoveToOffset(x, 0);
    // A few frames let the signs follow the camera and settle their alpha before they are judged.
    for (int frame = 0; frame < 3; ++frame) Step();
    for (const auto& sign : signs.Children()) {
      if (!sign->Active() || !sign->Get<engine::Widget>()) continue;
      for (const engine::Label* label : sign->AllBelow<engine::Label>())
        EXPECT_FALSE(label->SeenAlpha() > 0 && meetsPanel(label->GetObject(), 0)) << sign->name << ": " << label->text;
      const float alpha = sign->Get<engine::Widget>()->alpha;
      ++(alpha > 0 ? seen : faded);
      engine::Object* plate = sign->name == "Tag_Building_MailBox" ? sign->Find("namePlate") : nullptr;
      // The plate is widened by 14 here, so a sign may fade a little before it meets a panel, but
      // farther away it has to be fully visible.
      if (plate && !meetsPanel(*plate, 14)) EXPECT_EQ(alpha, 1) << x;
    }
  }
  // Both counts guard the loop: without visible and faded signs among the samples, the checks
  // above would pass without proving much.
  EXPECT_GT(seen, 10);
  EXPECT_GT(faded, 0);
}

TEST_F(HomeEntry, TheMinesDotSitsOnTheCornerOfItsName) {
  // Names differ in width between the languages, so a dot at a fixed place could fit one of them
  // and miss the other.
  for (const auto language : {data::Language::CN, data::Language::EN}) {
    ui::ChangeLanguage(language);
    Become(20);
    ComeHome();
    const BuildingNameTag& tag = *BuildingOf(Kind::Mine).Tag();
    const auto* mine = tag.mineBonus->GetBelow<MineBuildingName>();
    EXPECT_NEAR(BoundsBelow(*mine->redPoint, &tag.GetObject()).Centre().x,
                BoundsBelow(*tag.redPoint, &tag.GetObject()).Centre().x, 1);
  }
}

TEST_F(HomeEntry, ARefreshLeavesAWaitingRewardInPlaceOfTheName) {
  Building& inn = BuildingOf(Kind::ExploreTreasure);
  inn.SetRewardableState(true);
  // Show refreshes the HUD and must not bring the name back while the reward is waiting; only
  // clearing the reward does that.
  Hud().Show();
  EXPECT_FALSE(inn.Tag()->namePlate->Active());
  inn.SetRewardableState(false);
  EXPECT_TRUE(inn.Tag()->namePlate->Active());
}

TEST_F(HomeEntry, ThePodiumSkipsHeroesThatCannotBeShown) {
  auto& podium = static_cast<BuildingArenaTopRank&>(BuildingOf(Kind::ArenaTopRank));
  const auto& players = GameData::GetArenaTopRankData().HeroesData;
  ASSERT_EQ(players.size(), 3u);
  // The first player has no hero at all and the third one with an unknown id. Both places have to
  // stay empty without costing the second player his.
  players[0]->bestHero = nullptr;
  players[2]->bestHero->id = 987654;
  podium.UpdateHero();
  Pass(7);
  EXPECT_TRUE(podium.first->Children().empty() && podium.third->Children().empty());
  EXPECT_EQ(podium.second->Children().size(), 1u);
  EXPECT_THAT(Seen(), testing::HasSubstr(std::string(players[1]->name)));
}

TEST(SceneMarker, GrowsWithinLimitsAsTheCameraComesNearer) {
  // The scale is 90 divided by the distance, held between 0.8 and 1.5: 75 gives 1.2, 30 would give
  // 3 and is cut to 1.5, and 180 would give 0.5 and is raised to 0.8.
  for (const auto& [distance, scale] : {std::pair(90.f, 1.f), {75.f, 1.2f}, {30.f, 1.5f}, {180.f, 0.8f}})
    EXPECT_FLOAT_EQ(SceneMarker::ScaleAt(distance, 90), scale);
}

}  // namespace
}  // namespace features
