// The roster, its popups and the figures.
#include <numeric>

#include "data/tables/HeroEvolve.h"
#include "data/tables/Heroes.h"
#include "data/tables/Item.h"
#include "features/heroes/info/view_hero_info.h"
#include "features/heroes/models/hero_presenter.h"
#include "features/heroes/models/view_new_hero.h"
#include "features/heroes/results/view_hero_success.h"
#include "features/heroes/roster/hero_popups.h"
#include "features/heroes/roster/view_hero_detail.h"
#include "features/heroes/roster/view_hero_list.h"
#include "features/rewards/view_fight_power.h"
#include "tests/features/feature_test.h"
#include "tests/ui/every_view.h"
#include "ui/ports/hero_port.h"
#include "ui/sound/bgm_manager.h"

namespace features {
namespace {

using namespace data::ERId;
using state::GameData;
using state::HeroData;
using ui::ViewManager;

// Makes a hero who is not in the player's roster, so the popups can be filled without a login.
HeroPtr SampleHero(int id, int level, int star, int breakLevel, int badgeLevel = 0) {
  return std::make_shared<HeroData>(
      HeroData::Init{.id = id, .level = level, .star = star, .breakLevel = breakLevel, .badgeLevel = badgeLevel});
}

SAMPLE(ViewHeroList, NobodyMet) {}
SAMPLE(ViewHeroInfo, Novice) { view.SetInfo(SampleHero(HERO_KAREN, 3, 1, 0), ViewHeroInfo::Page::Ability); }
SAMPLE(ViewNewHero, Joins) { view.SetInfo(HERO_DRAGON, 3); }
SAMPLE(ViewNewHero, Again) { view.SetInfo(HERO_BAREN, true, 30); }
SAMPLE(ViewHeroInfoPopup, Stranger) { view.SetInfo(HERO_VALKYRIE); }
SAMPLE(WidgetHeroTooltip, Alone) { view.SetInfo(HERO_BAREN, 12, 0); }
// The risen hero goes in first and the former one second, eight stars after seven.
SAMPLE(ViewHeroEvolveSuccess, Last) {
  view.SetInfo(*SampleHero(HERO_BAREN, 80, 8, 9), *SampleHero(HERO_BAREN, 80, 7, 9));
}
SAMPLE(ViewHeroBreakSuccess, Blue) { view.SetInfo(SampleHero(HERO_BAREN, 30, 3, 4)); }
SAMPLE(ViewHeroDetailInfomation, Plain) { view.SetInfo(*SampleHero(HERO_NICK, 5, 1, 0), 310); }
SAMPLE(ViewHeroDetailInfomation, Full) {
  const HeroPtr hero = SampleHero(HERO_BAREN, 80, 8, 9, 6);
  // Slots count from 1. The slot number is also the first and last argument of each spar, so no
  // two of them are alike.
  for (int slot = 1; slot <= HeroData::SparSlots; ++slot)
    hero->UpdateSpar(slot, std::make_shared<state::SparData>(slot, ITEM_SPAR_RED_ATK_4, 0, slot));
  view.SetInfo(*hero, 1234567);
}

struct Roster : FeatureTest {
  void SetUp() override { LogIn("mentor"); }

  // Goes through Screens, as the game does, and returns the list that is shown now. After a close
  // the reference is of no use and Open must be called again.
  ViewHeroList& Open() {
    Screens::Open(screen::HeroList{});
    EXPECT_TRUE(Opens<ViewHeroList>());
    Pass(0.5f);
    return *Shown<ViewHeroList>();
  }
  // Keeps the order of the grid, so front() is the first card that the player sees.
  static std::vector<int> Ids(const engine::Grid& grid) {
    std::vector<int> ids;
    for (const engine::Object* card : grid.Rows()) ids.push_back(card->Get<WidgetHeroCard>()->Data().id);
    return ids;
  }
};

TEST_F(Roster, SummonableComeFirstThenTheStrongestThenTheNearest) {
  // The price does not depend on the emblems held, so an entry with none is enough to read it.
  const auto priceOf = [](int hero) { return HeroListData(hero, 0).summonEmblemsCount; };
  const auto sorted = [&](int top) {
    // Heart holds exactly her price and Woler nine times his, so both can be summoned. Theo and
    // Nick are already owned, at levels 50 and 2. Chloe lacks one emblem and Luke two thirds. They
    // are entered out of order so that the sort has work to do.
    std::vector entries = {
        HeroListData(HERO_LUKE, priceOf(HERO_LUKE) / 3),   HeroListData(SampleHero(HERO_NICK, 2, 1, 0)),
        HeroListData(HERO_WOLER, 9 * priceOf(HERO_WOLER)), HeroListData(HERO_CHLOE, priceOf(HERO_CHLOE) - 1),
        HeroListData(SampleHero(HERO_THEO, 50, 1, 0)),     HeroListData(HERO_HEART, priceOf(HERO_HEART))};
    SortRoster(entries, top);
    std::vector<int> ids;
    for (const HeroListData& entry : entries) ids.push_back(entry.id);
    return ids;
  };
  EXPECT_THAT(sorted(0), testing::ElementsAre(HERO_HEART, HERO_WOLER, HERO_THEO, HERO_NICK, HERO_CHLOE, HERO_LUKE));
  // A hero named as top goes before everybody else, even Luke, who was last. The others keep their
  // order.
  EXPECT_THAT(sorted(HERO_LUKE),
              testing::ElementsAre(HERO_LUKE, HERO_HEART, HERO_WOLER, HERO_THEO, HERO_NICK, HERO_CHLOE));
  // A hero who starts with several stars costs the emblems of each of them. With three stars at
  // the start, the first three entries are added up.
  const auto& stars = data::HeroEvolveCsvData::ItemNum1Array(data::HeroesCsvData::EvolveId(HERO_DRAGON));
  const int first = data::HeroesCsvData::DefaultStar(HERO_DRAGON);
  // With a single star the sum would equal the first entry, and the check below could not tell the
  // two apart.
  ASSERT_GT(first, 1);
  EXPECT_EQ(priceOf(HERO_DRAGON), std::accumulate(stars.begin(), stars.begin() + first, 0)) << "for all of them";
}

TEST_F(Roster, AFilterCountsItsHeroesButAllThePower) {
  ViewHeroList& list = Open();
  EXPECT_EQ(Ids(*list.lockedHeroGrid).front(), HERO_SERPENT);
  // Read before the filter is set, because the power has to stay that of the whole roster while
  // the count follows the cards left.
  const std::string power = list.labelTotalPower->text;
  list.buttonStr->SetOn(true);
  const std::vector<int> ids = Ids(*list.unlockHeroGrid);
  EXPECT_THAT(ids, testing::Contains(HERO_BAREN));
  EXPECT_LT(ids.size(), 13u);
  EXPECT_EQ(list.labelTotal->text, std::to_string(ids.size()));
  EXPECT_EQ(list.labelTotalPower->text, power);
}

// The list silences the music while it is open. The second visit begins 0.4 seconds after the
// first ends, before the volume is fully back. If that visit took the half-risen volume for the
// full one, the last check would find the music too quiet.
TEST_F(Roster, TheMusicComesBackWholeAfterTwoQuickVisits) {
  const float volume = ui::BGMManager::Instance().Volume();
  ASSERT_GT(volume, 0.1f);
  for (int visit = 0; visit < 2; ++visit) {
    ViewHeroList& list = Open();
    Pass(1);
    EXPECT_EQ(ui::BGMManager::Instance().Volume(), 0);
    list.Close();
    Pass(0.4f);
  }
  // Gives the music the time to rise that the loop withheld.
  Pass(2);
  EXPECT_NEAR(ui::BGMManager::Instance().Volume(), volume, 0.01f);
}

TEST_F(Roster, ASummonCanBeRepeatedUntilItIsAnswered) {
  ViewHeroList& list = Open();
  // Looks the card up at each call, since the grid may have changed between two attempts.
  const auto summon = [&] { list.CardOf(HERO_WOLER)->button->Click(); };
  // After a refusal and after a lost answer the hero is still missing, and the same card has to
  // take the next click. A card left locked by the first attempt would fail here.
  Refused(summon);
  Lost(summon);
  EXPECT_FALSE(GameData::Hero(HERO_WOLER));
  summon();
  ASSERT_TRUE(Opens<ViewNewHero>());
  Pass(2);
  Shown<ViewNewHero>()->buttonDismiss->Click();
  EXPECT_FALSE(Shown<ViewNewHero>()->IsClosing()) << "his entrance is not over";
  // The hint marks the moment from which the dismiss button counts. The click before it must have
  // no effect.
  ASSERT_TRUE(See("dismissHint"));
  Shown<ViewNewHero>()->buttonDismiss->Click();
  EXPECT_TRUE(Opens<ViewFightPower>());
  // The list was open all the time, so its card must have turned into that of an owned hero
  // without being opened anew.
  EXPECT_TRUE(list.CardOf(HERO_WOLER)->Data().heroData);
  EXPECT_EQ(Ids(*list.unlockHeroGrid).front(), HERO_WOLER) << "his card keeps its place";
  ExpectSameAfterLogin();
}

TEST_F(Roster, ASummonHoldsWhenTheRosterHasClosed) {
  ViewHeroList& list = Open();
  // The answer comes when the list is gone, so storing the hero must not depend on the screen that
  // asked.
  AnsweredAfter([&] { list.CardOf(HERO_WOLER)->button->Click(); }, [&] { list.Close(); });
  EXPECT_TRUE(GameData::Hero(HERO_WOLER));
  ExpectSameAfterLogin();
}

TEST_F(Roster, AHeroWhoComesAgainShowsTheLargerStarCountAndReportsOnce) {
  int closed = 0;
  // Called through the port, as other parts of the game do it. The callback stands for whatever
  // waits for the popup to close.
  ui::HeroPort::instance->ShowNewHero(HERO_HEART, 10, [&] { ++closed; });
  ViewNewHero& popup = *Shown<ViewNewHero>();
  EXPECT_TRUE(popup.stars.back()->ActiveSelf());
  EXPECT_EQ(popup.labelExchageEmblemNum->text, "x10");
  popup.Close();
  EXPECT_TRUE(Closes<ViewNewHero>());
  EXPECT_EQ(closed, 1);
  // There is no hero to show for this id, so the callback has to run at once. Otherwise the caller
  // would wait for a popup that never opens.
  ui::HeroPort::instance->ShowNewHero(-5, 0, [&] { ++closed; });
  EXPECT_EQ(closed, 2) << "an unknown hero holds nothing up";
}

// One mark is lit for each full three levels: 5 gives one, 6 gives two, 9 gives three. At level 0
// the emblem part is hidden altogether.
TEST_F(Roster, TheSheetMarksEveryThirdEmblemLevel) {
  for (const auto& [level, marks] : {std::pair(0, 0), {5, 1}, {6, 2}, {9, 3}}) {
    auto& sheet = ViewManager::Show<ViewHeroDetailInfomation>();
    sheet.SetInfo(*SampleHero(HERO_BAREN, 40, 3, 3, level), 77);
    EXPECT_EQ(sheet.EmblemRoot->ActiveSelf(), level > 0);
    EXPECT_FALSE(sheet.SparRoot->ActiveSelf());
    // Whether a mark is lit shows only in the name of its sprite, which then ends in "_on".
    EXPECT_EQ(
        std::ranges::count_if(sheet.milestoneCheckers, [](const auto& mark) { return mark->name.ends_with("_on"); }),
        marks);
  }
}

// One presenter shows the whole roster in turn, which also tests that a figure gives way to the
// next. Each must bring the four clips that are asked for by name.
TEST_F(Roster, EveryFigureShowsOffAndComesToRest) {
  auto& presenter = engine::Templates::Make<HeroPresenter>("Widget/Hero/Presenter");
  Step();
  for (const HeroListData& entry : RosterEntries()) {
    presenter.Present(entry.id);
    // Asserted and not just expected, because the loop below uses the figure.
    ASSERT_TRUE(presenter.Figure()) << entry.id;
    for (const char* clip : {"Idle", "Attack1", "Attack2", "Cheer"})
      EXPECT_TRUE(presenter.Figure()->HasClip(clip)) << entry.id << clip;
  }
  // The last figure of the loop is still there. A press has to start another clip, and the return
  // to Idle must come without a further call.
  presenter.pressDown->click.Raise();
  EXPECT_NE(presenter.Figure()->Clip(), "Idle");
  EXPECT_TRUE(Until([&] { return presenter.Figure()->Clip() == "Idle"; }));
}

// An unknown id must be turned down without harm to the empty place. Then two heroes follow one
// another, and two children remain. Were the second merely added to the first, there would be
// more.
TEST_F(Roster, AnEmptyGuildPlaceIsFilledWithOneEffect) {
  auto& place = engine::Object::Make("place").Add<GuildHeroPresenter>();
  place.SetEmpty();
  EXPECT_FALSE(place.Present(-5));
  place.Present(HERO_BAREN);
  place.Present(HERO_NICK);
  EXPECT_EQ(place.GetObject().Children().size(), 2u);
  // Unloading has to take the effect along with the figure.
  place.Unload();
  EXPECT_TRUE(place.GetObject().Children().empty());
}

}  // namespace
}  // namespace features
