// The map's screens without a server: how they look, and how the map moves.
#include "engine/land/landscape.h"
#include "engine/scene/scenes.h"
#include "engine/widgets/input_lock.h"
#include "features/rewards/view_rewards.h"
#include "features/worldmap/level/view_level_detail.h"
#include "features/worldmap/level/view_rush_reward.h"
#include "features/worldmap/map/view_chapter.h"
#include "features/worldmap/map/view_map.h"
#include "proto/battles.sproto.h"
#include "proto/quests.sproto.h"
#include "tests/features/worldmap/progress.h"
#include "tests/ui/every_view.h"
#include "ui/roots.h"

namespace features {
namespace {

using state::GameData;
using ui::ViewManager;

SAMPLE(ViewMap, FirstSteps) {
  // A count of 0 wins nothing: WinLevels then runs once and stores only the first level, with 0
  // stars, which opens it.
  WinLevels(1, false, 0);
  view.SetInfo(1, false);
}
SAMPLE(ViewMap, GoToByNight) {
  GameData::Player.Level = 30;
  for (const bool elite : {false, true})
    for (const int chapter : {1, 2, 3}) WinLevels(chapter, elite, 5);
  view.SetInfo(std::vector{10202, 10204});
}
SAMPLE(ViewLevelDetail, Ordinary) {
  SetLevel(101, 0);
  view.SetInfo(101);
}
SAMPLE(ViewLevelDetail, Boss) {
  SetLevel(110, 0);
  view.SetInfo(110);
}
SAMPLE(ViewLevelDetail, EliteUsedUp) {
  SetLevel(11307, 2, 99);
  view.SetInfo(11307);
}
SAMPLE(ViewRushLevelReward, TwoSweeps) {
  SetLevel(102, 3, 2);
  state::wire::LevelReward sweep{.playerExp = 6, .earnGold = 1234567};
  for (const int item : {3, 21, 34, 999999})
    sweep.items.push_back(proto::Make(state::wire::Item{.id = item, .count = 2}));
  state::wire::RushLevel::response answer;
  answer.rewards = {proto::Make(sweep), proto::Make(sweep)};
  view.SetInfo(102, answer, GameData::Player);
}
SAMPLE(ViewChapter, Prologue) { view.SetInfo(0); }
SAMPLE(ViewChapter, Eleventh) { view.SetInfo(11); }

struct MapPages : ui::PictureTest {
  MapPages() {
    GameData::Init();
    GameData::Player.Level = 30;
  }
  // Lets 6 frames of 0.3 s pass, 1.8 s in all, so that a page turn is over before a test reads or
  // taps the map. An input lock still held by then is a failure.
  static void Settle() {
    for (int frame = 0; frame < 6; ++frame) Step(0.3f);
    EXPECT_FALSE(engine::InputLock::Locked());
  }
  // Returns nothing because ASSERT_TRUE needs a void function. A missing node thus ends the check
  // of this page, and the caller goes on with the next.
  static void CheckNodes(const ViewMap& map) {
    std::vector<engine::Vec2> taken;
    std::vector<engine::Rect> panels;
    for (engine::Object* panel :
         {map.buttonNormal->GetObject().FindChild("plate"), map.buttonElite->GetObject().FindChild("plate"),
          &map.widgetLevelTreasureGroup->GetObject()})
      panels.push_back(engine::Interface::ScreenPlace(*panel, BoxOf(*panel)));
    for (const int level : GetLevels(map.MapId(), map.IsElite())) {
      const WidgetLevelNode* node = map.FindLevelNode(level);
      ASSERT_TRUE(node) << level;
      const engine::Vec2 at(node->GetObject().Parent()->Position());
      EXPECT_TRUE(std::abs(at.x) < 420 && at.y > -180 && at.y < 140) << level << " at " << at.x << "," << at.y;
      for (const engine::Vec2 other : taken) EXPECT_GT(glm::distance(at, other), 72) << level;
      taken.push_back(at);
      // The sign that marks the next level stands clear of the tabs and the chest.
      constexpr float Bob = 9, Rim = 6;  // the rims are shadow
      // Measured for every level, whether or not the sign is showing there, so the check does not
      // depend on which level is next.
      engine::Rect sign = engine::Interface::ScreenPlace(*node->spritePlayerHead->GetObject().Parent());
      sign.top += Bob;
      for (const engine::Rect& panel : panels) {
        const engine::Rect shared = Overlap(sign, panel);
        // Both directions must exceed the rim: a shared strip 40 points wide and 5 high still
        // passes.
        EXPECT_FALSE(shared.Width() > Rim && shared.Height() > Rim) << level;
      }
    }
  }
};

TEST_F(MapPages, EveryLevelHasRoomOnTheSmallestScreen) {
  for (int chapter = 1; chapter <= GameData::MAX_CHAPTER; ++chapter) {
    WinLevels(chapter, false, 6);
    WinLevels(chapter, true, 2);
  }
  ViewMap& map = ViewManager::Show<ViewMap>();
  for (int chapter = 1; chapter <= GameData::MAX_CHAPTER; ++chapter)
    for (const bool elite : {false, true}) {
      map.UpdateInfo(chapter, elite);
      Save(fmt::format("page_{}_{:02}", elite ? "night" : "day", chapter));
      CheckNodes(map);
    }
}

TEST_F(MapPages, NoTipCoversAnotherLevelOrItsFlag) {
  const auto place = [](engine::Object& object) { return engine::Interface::ScreenPlace(object); };
  // The lesser right edge minus the greater left edge is the shared width, negative when the two
  // lie apart. With edges at 100 and 95 it is 5, which still counts as clear.
  const auto overlap = [](engine::Rect a, engine::Rect b) {
    constexpr float Rim = 6;  // points of a sprite that are only shadow
    return std::min(a.right, b.right) - std::max(a.left, b.left) > Rim &&
           std::min(a.top, b.top) - std::max(a.bottom, b.bottom) > Rim;
  };
  ViewMap& map = ViewManager::Show<ViewMap>();
  for (int chapter = 1; chapter <= GameData::MAX_CHAPTER; ++chapter) {
    WinLevels(chapter, false, 0);
    map.UpdateInfo(chapter, false);
    Step(0.3f);
    const auto nodes = map.GetObject().AllBelow<WidgetLevelNode>();
    // A tip may cover its own level, and one that is not active covers nothing.
    for (const WidgetLevelNode* node : nodes)
      for (engine::Object* tip : {node->tipNewHero.Get(), node->tipUnlockFeatureDes.Get()})
        for (const WidgetLevelNode* other : nodes)
          for (engine::Sprite* part : {other->sprite.Get(), other->qmark.Get()})
            EXPECT_FALSE(other != node && tip->Active() && overlap(place(*tip), place(part->GetObject())))
                << node->LevelId << " covers " << other->LevelId;
  }
}

TEST_F(MapPages, EveryLevelShowsWhoHoldsIt) {
  for (int chapter = 1; chapter <= GameData::MAX_CHAPTER; ++chapter)
    for (const bool elite : {false, true})
      for (const int level : GetLevels(chapter, elite)) {
        SetLevel(level, 0);
        ViewLevelDetail& detail = ViewManager::Show<ViewLevelDetail>();
        detail.SetInfo(level);
        // One of two pictures is enough: a leader's texture, or a sprite that exists under the
        // troop's name.
        EXPECT_TRUE(detail.pictureLeader->texture || engine::Sprites::Has(detail.spriteTroop->name)) << level;
        detail.GetObject().DestroyNow();
      }
}

TEST_F(MapPages, AGoToKeepsItsChapterAndPointsUntilTheFirstTap) {
  // Levels 101 to 104 are won and 105 is the next. Chapter 2 is opened as well, so that staying on
  // chapter 1 is the go-to's doing and not for want of a later page.
  WinLevels(1, false, 4);
  WinLevels(1, true, 0);
  WinLevels(2, false, 0);
  ViewMap& map = ViewManager::Show<ViewMap>();
  map.SetInfo(1, true);
  Settle();
  // The list has to turn the map from the elite page to the normal one, and the 99999 in it must
  // not get in the way.
  map.UpdateInfo(std::vector{102, 104, 99999});
  Settle();
  EXPECT_EQ(std::pair(map.MapId(), map.IsElite()), std::pair(1, false));
  EXPECT_TRUE(map.FindLevelNode(104)->point2->Running());
  EXPECT_FALSE(map.FindLevelNode(105)->point->Active());

  // Only 105 is open, so this tap opens no detail, yet it ends the go-to and brings back the point
  // at 105.
  map.FindLevelNode(106)->button->Click();
  EXPECT_FALSE(ViewManager::GetView<ViewLevelDetail>()) << "it is locked";
  EXPECT_FALSE(map.FindLevelNode(104)->point2->Running());
  EXPECT_TRUE(map.FindLevelNode(105)->point->Active());
}

TEST_F(MapPages, AHandPointsAtTheLevelOfAGoToWhenATemplateAsksForIt) {
  WinLevels(1, false, 6);
  ViewMap& map = ViewManager::Show<ViewMap>();
  map.SetInfo(104);
  Settle();
  EXPECT_FALSE(map.goArrow->Active());
  map.GetObject().Send("TryShowLevel");
  Save("map_hand");
  EXPECT_TRUE(map.goArrow->Active());
  EXPECT_EQ(map.goArrow->WorldPosition(), map.FindLevelNode(104)->GetObject().WorldPosition());
  // A second message takes the hand away again. Only a new go-to, as below, lets the message show
  // it once more.
  map.GetObject().Send("TryShowLevel");
  EXPECT_FALSE(map.goArrow->Active());

  map.UpdateInfo(105);
  map.GetObject().Send("TryShowLevel");
  EXPECT_TRUE(map.goArrow->Active());
  // Six wins leave 107 as the next level, so 110 is still locked. A tap on it removes the hand all
  // the same.
  map.FindLevelNode(110)->button->Click();
  EXPECT_FALSE(map.goArrow->Active());
}

TEST_F(MapPages, AChestOfSeveralShowsItsStarsItsLightOrThatItIsEmpty) {
  WinLevels(1, false, 10);
  WinLevels(2, false, 10);
  state::wire::ReceiveMapChest::response claimed;
  GameData::Update(claimed, ChestOf(2, false).id);
  engine::Object& row = engine::Object::Make("row", &ui::Roots::Scene());
  std::vector<WidgetLevelTreasure*> chests;
  // The order 3, 1, 2 is that of the expected lists below: too few stars, ready to claim, already
  // claimed.
  for (const int chapter : {3, 1, 2}) {
    chests.push_back(&engine::Templates::Make<WidgetLevelTreasure>("View/WorldMap/LevelTreasure", &row));
    // The list has already grown by this chest, so the three stand at x = -160, 0 and 160.
    chests.back()->GetObject().SetPosition({160 * float(chests.size()) - 320, 0, 0});
    chests.back()->SetInfo(0, chapter, false);
  }
  engine::Camera::Interface()->clear = engine::Colour::Parse("#1E2A38");
  Save("map_chests");
  const auto shown = [&](auto part) {
    std::vector<bool> each;
    for (const WidgetLevelTreasure* chest : chests) each.push_back((chest->*part)->Running());
    return each;
  };
  EXPECT_THAT(shown(&WidgetLevelTreasure::spriteFloor), testing::ElementsAre(false, true, false));
  EXPECT_THAT(shown(&WidgetLevelTreasure::spriteStar), testing::ElementsAre(true, true, false));
  EXPECT_THAT(shown(&WidgetLevelTreasure::labelDone), testing::ElementsAre(false, false, true));

  // The claimed chest goes first: the check at the start of the second round proves that its tap
  // opened nothing. The tap on chapter 3's chest then opens the preview.
  for (const WidgetLevelTreasure* chest : {chests[2], chests[0]}) {
    EXPECT_FALSE(ViewManager::GetView<ViewRewardsPreview>());
    chest->buttonTreasure->Click();
  }
  EXPECT_EQ(ViewManager::GetView<ViewRewardsPreview>()->items->GetObject().AllBelow<ui::WidgetItemInfo>().size(), 3u);
}

TEST_F(MapPages, TheModeButtonsLeadToWhereThePlayerHasCome) {
  WinLevels(1, false, 10);
  WinLevels(2, false, 0);
  ViewMap& map = ViewManager::Show<ViewMap>();
  map.SetInfo(2, false);
  Settle();
  EXPECT_TRUE(map.spritePrev->Running()) << "the first chest waits";
  EXPECT_FALSE(map.buttonNext->Running());
  // No elite level has been won or opened, so the button leads to chapter 1, with no page to turn
  // to on either side.
  map.buttonElite->OnClick({});
  Settle();
  EXPECT_TRUE(map.FindLevelNode(10101)->Running());
  EXPECT_FALSE(map.buttonPrev->Running() || map.buttonNext->Running());

  // Leads back to chapter 2, the farthest one opened, and not to chapter 1, whose elite page was
  // just showing.
  map.buttonNormal->OnClick({});
  EXPECT_EQ(map.MapId(), 2);
  using State = engine::RadioButton::State;
  for (const auto& [level, tab] : {std::pair(1, State::Disabled), {30, State::Unselected}}) {
    GameData::Player.Level = level;  // risen by a quick march, say
    map.UpdateInfo();
    EXPECT_EQ(map.buttonElite->GetState(), tab);
  }
  // No frame has been stepped since the tap on the normal button, so that turn is still under way.
  // Closing must leave neither a landscape nor an input lock behind; Settle checks the lock.
  map.Close();  // while the page turns
  Settle();
  EXPECT_TRUE(engine::Scenes::FindAll<engine::Landscape>().empty());
}

}  // namespace
}  // namespace features
