/*
 * Plays the spar page of a hero as a player would, with drags, taps and pages of the backpack,
 * against the local server. The fixture logs in and opens the page; Drop and Tap leave a call
 * under way, while Set and Press also wait until input is accepted again. Hence tests of refused,
 * lost and late answers use the first pair. Prices and dust are read from the labels before a step
 * and compared with the player's data after it, and many tests end with a login that must bring
 * back the same state.
 */
#include "data/tables/Feature.h"
#include "data/tables/Heroes.h"
#include "data/tables/Item.h"
#include "features/explore/view_explore_treasure.h"
#include "features/heroes/emblem/emblem_upgrade.h"
#include "features/heroes/info/view_hero_info.h"
#include "features/heroes/spar/spar_detail.h"
#include "features/heroes/spar/spar_panels.h"
#include "features/heroes/spar/widget_hero_spar.h"
#include "features/home/hud/home_hud.h"
#include "tests/features/feature_test.h"
#include "tests/ui/every_view.h"
#include "ui/boxes/message_box.h"

namespace features {
namespace {

using namespace data::ERId;
using state::GameData;
using testing::HasSubstr;

SAMPLE(ViewHeroInfo, SparsWithClosedSlots) {
  // Has to be set before the hero is shown, since the slots open with the player's level and not
  // with the hero's.
  GameData::Player.Level = 25;
  const auto hero =
      std::make_shared<state::HeroData>(state::HeroData::Init{.id = HERO_VALKYRIE, .level = 25, .star = 3});
  hero->UpdateSpar(1, std::make_shared<state::SparData>(1, ITEM_SPAR_PURPLE_CRT_CRTH_4, 0, 10));
  view.SetInfo(hero, ViewHeroInfo::Page::Spar);
}

// The backpack begins with these spars: finest rainbow, orange-quality red, then orange, purple and green of purple
// quality.
class SparPage : public FeatureTest {
 protected:
  void SetUp() override {
    LogIn("glassworker");
    Open();
  }
  void Open() {
    HomeHUD::Find()->OpenHeroInfo(Hero(), HomeHUD::HeroPage::Spar);
    ASSERT_TRUE(Opens<ViewHeroInfo>());
    Pass(0.5f);
  }
  void CloseScreen() { Shown<ViewHeroInfo>()->Close(); }
  // Asks for the hero anew each time and does not keep him, so a check reads the current state.
  static HeroPtr Hero() { return GameData::Hero(HERO_BAREN); }
  static WidgetHeroSpar& Page() { return *Shown<ViewHeroInfo>()->spar; }
  // Gives 0 for an empty slot, which the tests compare like an item.
  static int Worn(int slot) { return Hero()->SparsData().contains(slot) ? Hero()->SparsData().at(slot)->ItemId : 0; }
  static std::string PageLabel() { return Page().widgetSparBackPack->labelPage->text; }
  // Finds an item by its place on the page now shown, counted from 1. Places shift when a spar
  // leaves or returns and when the page turns, so the same number can mean another spar later.
  static WidgetSparItem& Item(int place) {
    return *engine::Scenes::Find(fmt::format("spar{}", place))->Get<WidgetSparItem>();
  }
  // Raises the events of a drag by hand, in the order in which a finger causes them, and takes one
  // step. The call may still be open afterwards.
  void Drop(int place, int slot) {
    ExpectInput();
    Item(place).dragItem->started.Raise();
    Item(place).dragItem->ended.Raise();
    Item(place).dragItem->released.Raise(&Page().GetRefiningSlot(slot).GetObject());
    Step();
  }
  // A drop that is waited for, for tests that go on with the result.
  void Set(int place, int slot) {
    Drop(place, slot);
    Settle();
  }
  void Press(std::string_view name) {
    Tap(name);
    Settle();
  }
  // Half a minute of waiting is not needed here: thirty frames are enough, and then the screen
  // must take input again.
  void Settle() {
    for (int frame = 0; frame < 30; ++frame) Step();
    ExpectInput();
  }
  // An alpha of 1 means that an item shows in full again. The tests use it to see that no item is
  // left faded after a drag.
  static bool AllInPlace() {
    return std::ranges::all_of(engine::Scenes::FindAll<WidgetSparItem>(),
                               [](WidgetSparItem* item) { return item->Get<engine::Widget>()->alpha == 1; });
  }
};

TEST_F(SparPage, EscapeClosesTheFilterAndNotTheScreen) {
  const WidgetSparBackPack& bag = *Page().widgetSparBackPack;
  Press("buttonSparType");
  EXPECT_TRUE(bag.widgetSparSelectType->Running());
  HitEscape();
  EXPECT_FALSE(bag.widgetSparSelectType->Running());
  EXPECT_TRUE(Shown<ViewHeroInfo>());
}

TEST_F(SparPage, ASparGoesOnlyIntoAnOpenSlotOfItsColour) {
  GameData::Player.Level = 30;
  // The level was changed directly, so the page must be told before its slots follow.
  Page().UpdateInfo();
  Item(5).dragItem->started.Raise();
  // Lifting the green spar lights up slot 2 and no other, before it is dropped anywhere.
  for (int slot = 1; slot <= 4; ++slot) EXPECT_EQ(Page().GetRefiningSlot(slot).hightLight->Active(), slot == 2);
  // Slots 3 and 1 both turn the spar away, but only slot 1 gives the message about a failed fill.
  Set(5, 3);
  EXPECT_THAT(Seen(), testing::Not(HasSubstr(Str(LOC_SPAR_FILL_FAIL))));
  Set(5, 1);
  EXPECT_THAT(Seen(), HasSubstr(Str(LOC_SPAR_FILL_FAIL)));
  EXPECT_TRUE(Hero()->SparsData().empty());
  EXPECT_EQ(PageLabel(), "1/2");
  Set(5, 2);
  EXPECT_EQ(Worn(2), ITEM_SPAR_GREEN_SPR_ARP_3);
  // With one spar fewer, the backpack fits on a single page.
  EXPECT_EQ(PageLabel(), "1/1");
  EXPECT_TRUE(AllInPlace());
}

TEST_F(SparPage, SwappingForALesserSparCostsGemsOnceThePlayerAgrees) {
  Set(3, 1);
  // The red spar is the better one, so the swap is free and asks nothing. The orange one returns
  // to the backpack and takes place 2, which is why the same call then means the opposite swap.
  Set(2, 1);
  EXPECT_EQ(Worn(1), ITEM_SPAR_RED_ATK_4);
  EXPECT_EQ(GameData::Player.Gem, 100);
  Set(2, 1);
  Press("buttonNo");
  EXPECT_EQ(Worn(1), ITEM_SPAR_RED_ATK_4);
  EXPECT_TRUE(AllInPlace());
  Set(2, 1);
  // The price is taken from the question itself, so the test checks that the player pays what he
  // was shown.
  const int price = std::stoi(Shown<ui::MessageBoxConsume>()->labelConsumeNum->text);
  Press("buttonYes");
  EXPECT_EQ(Worn(1), ITEM_SPAR_ORANGE_CRT_HP_3);
  EXPECT_EQ(GameData::Player.Gem, 100 - price);
  EXPECT_EQ(Item(2).ItemSpar()->ItemId, ITEM_SPAR_RED_ATK_4);
  ExpectSameAfterLogin();
}

TEST_F(SparPage, AWornSparRisesByWhatItsDetailPromised) {
  Set(2, 1);
  Press("slot1");
  const WidgetSparDetail& detail = *Page().widgetSparDetail;
  // Fetches the row at each call, since an upgrade may fill the list anew.
  const auto line = [&] { return detail.attributes->Rows<WidgetSparDetailLine>().at(0); };
  // The spar starts at level 1, and eight upgrades bring it to 9. Dust, promised value and damage
  // are read before each tap, because the tap changes all three.
  for (int level = 1; level <= 8; ++level) {
    const int left = GameData::SparGranuleNum() - std::stoi(detail.labelUpdateConsumePrice->text);
    const std::string promised = line()->labelNextValue->text;
    const int damage = Hero()->Damage;
    // Only the step from 8 to 9 asks for something besides dust.
    EXPECT_EQ(detail.specialConsume->Active(), level == 8);
    Press("buttonUpdate");
    EXPECT_EQ(GameData::SparGranuleNum(), left);
    EXPECT_EQ(line()->labelCurrentValue->text, promised);
    EXPECT_GT(Hero()->Damage, damage);
  }
  // That step has used up the rainbow spar that lay in first place, so the next upgrade fails for
  // want of another.
  EXPECT_NE(Item(1).ItemSpar()->ItemId, ITEM_SPAR_COLOR_4);
  Press("buttonUpdate");
  EXPECT_THAT(Seen(), HasSubstr(Str(LOC_SPAR_COLOR_4_NOT_ENOUGH)));

  // Taking out a spar of this worth costs gems. Without them it stays in its slot, and the gems
  // are put back so that the login finds the same amount.
  const int gems = std::exchange(GameData::Player.Gem, 0);
  Press("buttonRemove");
  Press("buttonYes");
  EXPECT_THAT(Seen(), HasSubstr(Str(LOC_DRAW_POPUP_NEED_MORE_CRYSTAL)));
  EXPECT_EQ(Worn(1), ITEM_SPAR_RED_ATK_4);
  GameData::Player.Gem = gems;
  ExpectSameAfterLogin();
}

TEST_F(SparPage, TheLastLevelEndsTheUpgradesAndACheapSparComesOutUnasked) {
  Set(12, 2);
  Press("slot2");
  // Nine upgrades take the spar from level 1 to 10, where the panel for upgrades gives way to the
  // one for a full level.
  for (int level = 1; level < 10; ++level) Press("buttonUpdate");
  EXPECT_TRUE(Page().widgetSparDetail->levelFull->Active());
  EXPECT_FALSE(Page().widgetSparDetail->upgrade->Active());
  // No question follows for so cheap a spar: one tap empties the slot and closes the detail.
  Press("buttonRemove");
  EXPECT_EQ(Worn(2), 0);
  EXPECT_FALSE(Page().widgetSparDetail->GetObject().Active());
  ExpectSameAfterLogin();
}

TEST_F(SparPage, TicksSurvivePagesAndBringTheDustThatIsShown) {
  Press("buttonSparBreakDown");
  // While spars are being chosen, a touch must tick and not drag.
  EXPECT_FALSE(Item(1).dragItem->interactable);
  // The finest spar asks before it is ticked. After a No it adds nothing to the dust.
  Press("spar1");
  Press("buttonNo");
  EXPECT_EQ(Page().labelGetGranuleNum->text, "0");
  // One tick on each page. The first must still be there after going forward and back.
  Press("spar2");
  Page().widgetSparBackPack->OnTapNext();
  Press("spar1");
  Page().widgetSparBackPack->OnTapPrev();
  EXPECT_EQ(Item(2).checkBox->name, "ui_CheckBox3_s_on");
  const int dust = GameData::SparGranuleNum() + std::stoi(Page().labelGetGranuleNum->text);
  Press("buttonBreakDownConfirm");
  // Tap and not Press, since the answer is to be a refusal. The choice stays open with its ticks,
  // so the player can confirm once more.
  Refused([&] { Tap("buttonYes"); });
  EXPECT_TRUE(Page().OpenBreak());
  Settle();
  Press("buttonBreakDownConfirm");
  Press("buttonYes");
  EXPECT_EQ(GameData::SparGranuleNum(), dust);
  // The two ticked spars are gone from seventeen.
  EXPECT_EQ(GameData::SparDatas().size(), 15u);
  EXPECT_FALSE(Page().OpenBreak());
  ExpectSameAfterLogin();
}

TEST_F(SparPage, AnotherHeroEndsTheBreakDownAndItsTicks) {
  Press("buttonSparBreakDown");
  Press("spar3");
  Shown<ViewHeroInfo>()->OnTapScrollBarHero(GameData::Hero(HERO_HEART));
  EXPECT_FALSE(Page().OpenBreak());
  // The tick is kept on the spar itself and would outlive the page, so leaving the hero has to
  // clear it.
  EXPECT_FALSE(Item(3).ItemSpar()->SelectBreakDown);
  EXPECT_TRUE(Item(3).dragItem->interactable);
}

TEST_F(SparPage, TheQuickBreakDownBeginsWithColourAndGreenSpars) {
  Press("buttonSparBreakDown");
  Press("buttonBreakDownOneKey");
  const int dust = GameData::SparGranuleNum() + std::stoi(Page().widgetSparBreakDownOneKey->labelGranileNum->text);
  Press("buttonBreakDown");
  EXPECT_EQ(GameData::SparGranuleNum(), dust);
  // The first run takes what its filter covers and closes the choice, which is why the button is
  // pressed again. The second run finds nothing left to take and says so.
  EXPECT_EQ(GameData::SparDatas().size(), 9u);
  Press("buttonSparBreakDown");
  Press("buttonBreakDownOneKey");
  Press("buttonBreakDown");
  EXPECT_THAT(Seen(), HasSubstr(Str(LOC_SPAR_QUICK_EXPLAIN_NOTHING)));
}

// Covers each call of the page in turn: setting, swapping, upgrading and removing. After each
// failure the spar must be back where it was, and the detail stays open.
TEST_F(SparPage, ARefusedOrLostCallPutsTheSparBack) {
  Refused([&] { Drop(3, 1); });
  Lost([&] { Drop(3, 1); });
  EXPECT_EQ(Worn(1), 0);
  EXPECT_TRUE(AllInPlace());
  Set(3, 1);
  Refused([&] { Drop(2, 1); });
  EXPECT_TRUE(AllInPlace());
  Press("slot1");
  Refused([&] { Tap("buttonUpdate"); });
  Press("buttonRemove");
  Refused([&] { Tap("buttonYes"); });
  EXPECT_EQ(Worn(1), ITEM_SPAR_ORANGE_CRT_HP_3);
  EXPECT_TRUE(Page().widgetSparDetail->GetObject().Active());
  ExpectSameAfterLogin();
}

TEST_F(SparPage, AnAnswerReachesTheHeroAfterTheScreenHasClosed) {
  // Sends, closes the screen before the answer arrives, and opens it again for the next step. The
  // reopened page has no detail open, hence the repeated taps on slot 1.
  const auto late = [&](const Action& send) {
    AnsweredAfter(send, [&] { CloseScreen(); });
    Open();
  };
  late([&] { Drop(3, 1); });
  late([&] { Drop(2, 1); });
  // Both late answers counted: the orange spar went in first, and the red one then replaced it.
  EXPECT_EQ(Worn(1), ITEM_SPAR_RED_ATK_4);
  const int damage = Hero()->Damage;
  Press("slot1");
  late([&] { Tap("buttonUpdate"); });
  EXPECT_GT(Hero()->Damage, damage);
  Press("slot1");
  Press("buttonRemove");
  late([&] { Tap("buttonYes"); });
  EXPECT_EQ(Worn(1), 0);
  ExpectSameAfterLogin();
}

TEST_F(SparPage, RefiningShowsOnThePageWhenItsPanelCloses) {
  Press("buttonEmblemRefining");
  // Changes the hero behind the open panel. The page has to pick up the new level when the panel
  // is confirmed, without a call to UpdateInfo.
  Hero()->UpdateBadgeLevel(3, true);
  Page().widgetSparEmblemUpgrade->buttonConfirm->Click();
  Settle();
  EXPECT_EQ(Page().labelEmblemLevelNum->text, "3");
  EXPECT_EQ(Page().spriteEmblemRomanLevel->name, "Roman_Num_3");

  const int opening = data::FeatureCsvData::Param(FEATURE_UNLOCK_BADGE);
  // One level below the opening. Changing the hero makes the page look at the level again, and it
  // must then name the level needed in place of the button.
  GameData::Player.Level = opening - 1;
  Shown<ViewHeroInfo>()->OnTapScrollBarHero(GameData::Hero(HERO_HEART));
  EXPECT_FALSE(Page().buttonEmblemRefining->GetObject().Active());
  EXPECT_FALSE(Page().spriteEmblemRomanLevel->GetObject().Active());
  EXPECT_THAT(Seen(), HasSubstr(data::Loc::Str(LOC_KNIGHTS_LEVEL_UNLOCK, opening)));
}

TEST_F(SparPage, TheWayToTheDrawClosesTheHeroAndTheRoster) {
  CloseScreen();
  Pass(1);
  // Opens the roster first and the hero on top, so that two screens have to go before the draw is
  // left as the only view.
  HomeHUD::Find()->OnTapHero();
  Screens::Open(screen::HeroInfo{Hero(), screen::HeroInfo::Page::Spar});
  Pass(1);
  Page().OnTapGotoShop();
  Pass(3);
  ASSERT_THAT(ui::ViewManager::GetAllViews(), testing::ElementsAre(Shown<ViewExploreTreasure>()));
  EXPECT_EQ(Shown<ViewExploreTreasure>()->CurrentPage(), ExploreTreasurePage::SPAR);
  EXPECT_FALSE(HomeHUD::Find()->sceneHUDRoot->Active());
}

TEST_F(SparPage, ATutorialSetsAndRaisesWithoutACall) {
  // From here on a call would be answered with an error, so the steps below succeed only if they
  // are done locally.
  server->game.faults.error = net::SERVER_ERROR;
  WidgetSparBackPack& backpack = *Page().widgetSparBackPack;
  const SparPtr red = Item(16).ItemSpar();
  // Names the spar that the tutorial points at. UpdateItems is needed for GetTopItem to find it.
  backpack.TopSparId = red->Id;
  backpack.UpdateItems();
  // The return value tells the tutorial whether the drop counted: false for a slot of another
  // colour, true for the right one.
  EXPECT_FALSE(backpack.GetTopItem().EventDragDropRelease(&Page().GetRefiningSlot(2).GetObject()));
  EXPECT_TRUE(backpack.GetTopItem().EventDragDropRelease(&Page().GetRefiningSlot(1).GetObject()));
  EXPECT_EQ(Hero()->GetSparIdBySlot(1), red->Id);
  const SparPtr raised = Item(2).ItemSpar();
  Item(2).TutorialClick();
  Page().widgetSparDetail->TutorialUpgrade();
  Settle();
  EXPECT_EQ(raised->Level, 2);
  EXPECT_EQ(GameData::SparGranuleNum(), 9000);
  EXPECT_FALSE(engine::Scenes::Find("LAB_Content"));
}

// Logs in another player in place of the fixture's own, so the base SetUp must not be called.
struct FirstSpar : SparPage {
  void SetUp() override {
    LogIn("apprentice");
    Open();
  }
};

TEST_F(FirstSpar, TheTutorialsStepShowsNoDebtOfDust) {
  Page().widgetSparBackPack->GetTopItem().TutorialClick();
  Page().widgetSparDetail->TutorialUpgrade();
  Pass(1);
  // The upgrade costs dust that this player does not have, and the label must stop at zero.
  EXPECT_EQ(Shown<ViewHeroInfo>()->labelSparDust->amount->text, "0");
}

}  // namespace
}  // namespace features
