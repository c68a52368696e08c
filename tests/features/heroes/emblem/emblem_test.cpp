// Refining an emblem and handing it on.
#include "data/tables/Badge.h"
#include "data/tables/HeroBadge.h"
#include "data/tables/Tutorial.h"
#include "features/heroes/emblem/emblem_upgrade.h"
#include "features/heroes/emblem/view_emblem_inheritance.h"
#include "features/heroes/emblem/view_refining_result.h"
#include "features/heroes/spar/widget_hero_spar.h"
#include "features/shops/premium/view_recharge_shop.h"
#include "tests/features/heroes/gear_test.h"
#include "tests/ui/every_view.h"

namespace features {
namespace {

using emblem::RefiningResult;

SAMPLE(ViewEmblemRefiningResult, AtWork) { view.SetInfo(1, 4, 3, RefiningResult::FAILED, {}); }
SAMPLE(ViewEmblemInheritance, Many) {
  int64_t level = 11;
  for (const auto& [id, row] : data::HeroesCsvData::Data)
    if (row.IsForPlayer)
      GameData::AddHero({.id = id, .lv = 1, .evl = 1, .badgeLevel = id == HERO_BAREN ? 10 : ++level % 9});
  view.SetInfo(HERO_BAREN);
}
SAMPLE(ViewEmblemInheritance, Nobody) {
  GameData::AddHero({.id = HERO_BAREN, .lv = 1, .evl = 1, .badgeLevel = 1});
  view.SetInfo(HERO_BAREN);
}

struct Emblem : GearTest {
  WidgetSparEmblemUpgrade& OpenPanel(int id) {
    hero = GameData::Hero(id);
    WidgetHeroSpar& page = *OpenHero(id, screen::HeroInfo::Page::Spar).spar;
    Tap("buttonEmblemRefining");
    Pass(1);
    return *page.widgetSparEmblemUpgrade;
  }
  void Refine() {
    Tap("buttonRefining");
    ASSERT_TRUE(See("labelNext"));
    EXPECT_THAT(Shown<ViewEmblemRefiningResult>()->labelCurrentLevel->text,
                testing::HasSubstr(fmt::format("]{}[", hero->BadgeLevel)));
    Tap("ViewEmblemRefiningResult/buttonClose");
    ASSERT_TRUE(Closes<ViewEmblemRefiningResult>());
  }

  HeroPtr hero;
};

TEST_F(Emblem, Rules) {
  EXPECT_THAT(emblem::Milestones(), testing::ElementsAre(3, 6, 9));
  EXPECT_EQ(emblem::Percent(0.355f), 35);
  EXPECT_EQ(emblem::Percent(1.2f), 100);
  EXPECT_EQ(emblem::FailureTip(2, false), LOC_EMBLEMS_UPGRADE_FAIL_STILL);
  EXPECT_EQ(emblem::FailureTip(3, false), LOC_EMBLEMS_UPGRADE_FAIL_DOWN);
  EXPECT_EQ(emblem::FailureTip(3, true), LOC_EMBLEMS_UPGRADE_FAIL_STILL);

  const state::HeroData &two = *GameData::Hero(HERO_BAREN), &one = *GameData::Hero(HERO_HEART);
  EXPECT_EQ(emblem::TransferFault(two, nullptr, 0), LOC_PAN_HERO_SPAR_EMBLEM_INTERITANCE_CHOOSE_TARGET);
  EXPECT_EQ(emblem::TransferFault(two, &two, 0), LOC_PAN_HERO_SPAR_EMBLEM_INTERITANCE_ONLY_HIGH_TO_LOW);
  EXPECT_EQ(emblem::TransferFault(two, &one, 99), LOC_PAN_HERO_SPAR_EMBLEM_INTERITANCE_NO_ENOUGH_CRYSTAL);
  EXPECT_EQ(emblem::TransferFault(two, &one, 100), 0);
  EXPECT_EQ(emblem::Heirs(two).front()->Id, HERO_HEART);
  EXPECT_TRUE(emblem::Heirs(*GameData::Hero(HERO_BLACE)).empty());
}

// The legend and the rules of the panel name these levels, for all heroes alike.
TEST_F(Emblem, EveryEmblemWakesItsEffectsAtTheLevelsThatPlayersAreTold) {
  for (const auto& [id, row] : data::HeroBadgeCsvData::Data) {
    const auto at = [&](int level) { return data::BadgeCsvData::Type(row.AddBadgeAttribute.at(level - 1)); };
    EXPECT_THAT((std::array{at(3), at(6), at(9), at(10)}),
                testing::ElementsAre("InitialMana", "SparSuitMultiple", "InitialMana", "CharacterAttribute"))
        << id;
  }
}

TEST_F(Emblem, TheOutcomeNamesTheLevelThatWasWonOrLost) {
  const struct {
    int from, to, title, feature;
    bool arrow;
  } cases[] = {{0, 1, LOC_PAN_EMBLEM_UPGRADE_RESULT_RESULT, LOC_PAN_EMBLEM_UPGRADE_RESULT_UP, true},
               {0, 0, LOC_PAN_EMBLEM_UPGRADE_RESULT_RESULT, LOC_PAN_EMBLEM_UPGRADE_RESULT_STILL, false},
               {4, 3, LOC_PAN_EMBLEM_UPGRADE_RESULT_RESULT, LOC_PAN_EMBLEM_UPGRADE_RESULT_DOWN, true},
               {5, 6, LOC_PAN_EMBLEM_UPGRADE_RESULT_UNLOCK_SPECIAL, LOC_BADGE_SPAR_SUIT_MULTIPLE, false},
               {6, 5, LOC_PAN_EMBLEM_UPGRADE_RESULT_RESULT, LOC_BADGE_SPAR_SUIT_MULTIPLE, true},
               {6, 6, LOC_PAN_EMBLEM_UPGRADE_RESULT_RESULT, LOC_PAN_EMBLEM_UPGRADE_RESULT_STILL, false},
               {9, 10, LOC_PAN_EMBLEM_UPGRADE_RESULT_UNLOCK_SPECIAL, LOC_PAN_EMBLEM_UPGRADE_RESULT_CHARACTER_UP, true}};
  WidgetEmblemRefiningResult& line = *ui::ViewManager::Show<ViewEmblemRefiningResult>().emblemRefiningResult;
  for (const auto& [from, to, title, feature, arrow] : cases) {
    line.SetInfo(1, emblem::ResultOf(from, to), from, to);
    EXPECT_EQ(line.labelResultTitle->text, Str(title)) << from << to;
    EXPECT_THAT(line.labelFeatureValue->text, testing::HasSubstr(Str(feature)));
    EXPECT_EQ(line.spriteArrow->GetObject().ActiveSelf(), arrow) << from << to;
  }
}

// The player holds blessings and no apocalypse stones. Whatever chance brings, the tick for protection must tell the
// truth.
TEST_F(Emblem, RefiningsCostWhatIsShownAndProtectAsTheTickSays) {
  WidgetSparEmblemUpgrade& panel = OpenPanel(HERO_BAREN);
  const auto ticked = [&] { return panel.blessingCheckBox->ActiveSelf(); };
  for (int attempt = 0; attempt < 7 && hero->BadgeLevel < 6; ++attempt) {
    if (!ticked()) Tap("buttonBlessing");
    const int level = hero->BadgeLevel;
    const bool isProtected = ticked();
    const auto left = [](int item, const WidgetStoneCost& cost, bool counts) {
      return std::pair(item, GameData::ItemCount(item) - (counts ? Number(cost.labelPrice) : 0));
    };
    const std::array expected = {
        left(ITEM_NORMAL_REFINED_STONE, *panel.normalStone, true),
        left(ITEM_HIGH_REFINED_STONE, *panel.highStone, panel.highStone->GetObject().ActiveSelf()),
        left(ITEM_STONE_BLESSING, *panel.assistStone, isProtected)};
    Refine();
    for (const auto& [item, count] : expected) EXPECT_EQ(GameData::ItemCount(item), count);
    EXPECT_GE(hero->BadgeLevel, isProtected ? level : level - 1);
    EXPECT_EQ(Number(panel.labelCurrentAttriLevel), hero->BadgeLevel);
    EXPECT_EQ(ticked(), isProtected && hero->BadgeLevel == level && emblem::Step::From(level).CanProtect());
    if (hero->BadgeLevel > level && hero->BadgeLevel % 3 != 0) ExpectPowerShown();
  }
  ExpectSameWithPowerAfterLogin();
}

TEST_F(Emblem, MissingStonesLeadToTheShop) {
  GameData::UpdateItem(ITEM_NORMAL_REFINED_STONE, 1);
  WidgetSparEmblemUpgrade& panel = OpenPanel(HERO_NICK);
  EXPECT_EQ(panel.progressBar->Value(), 1);
  Tap("buttonBlessing");  // his level takes apocalypse stones
  EXPECT_FALSE(panel.blessingCheckBox->ActiveSelf());
  EXPECT_TRUE(Says(LOC_USE_APOCALYPSE));
  EXPECT_FALSE(panel.buttonRefining->GetObject().ActiveSelf());
  panel.buttonGotoShop->Click();
  EXPECT_TRUE(Opens<ViewRechargeShop>());
}

TEST_F(Emblem, TheTopLevelIsHandedOnWithItsAttributes) {
  WidgetSparEmblemUpgrade& panel = OpenPanel(HERO_DRAGON);
  EXPECT_TRUE(panel.refiningFullLevel->ActiveSelf());
  const HeroPtr heir = GameData::Hero(HERO_BAREN);
  const int gems = GameData::Player.Gem, giverLife = hero->HP, heirLife = heir->HP;
  Tap("btnInheritance");
  const int price = Number(Shown<ViewEmblemInheritance>()->labelPrice);
  const auto confirm = [&] {
    Tap("btnConfirm");
    Tap("buttonYes");
  };
  Refused(confirm);
  EXPECT_EQ(heir->BadgeLevel, 2);
  confirm();
  ASSERT_TRUE(Closes<ViewEmblemInheritance>());
  EXPECT_EQ(heir->BadgeLevel, 10);
  EXPECT_GT(heir->HP, heirLife);
  EXPECT_LT(hero->HP, giverLife);
  EXPECT_EQ(GameData::Player.Gem, gems - price);
  EXPECT_EQ(Number(panel.labelCurrentAttriLevel), 0);
  EXPECT_FALSE(panel.btnInheritance->EnabledSelf());
  ExpectSameWithPowerAfterLogin();
}

TEST_F(Emblem, NothingIsHandedOnWhereNobodyCanBeChosen) {
  ui::ViewManager::Show<ViewEmblemInheritance>().SetInfo(HERO_BLACE);
  Pass(1);
  Tap("btnConfirm");
  EXPECT_TRUE(Says(LOC_PAN_HERO_SPAR_EMBLEM_INTERITANCE_CHOOSE_TARGET));
}

TEST_F(Emblem, CallsMayBeRefusedLostOrAnsweredLate) {
  OpenPanel(HERO_BLACE);
  const auto refine = [&] { Tap("buttonRefining"); };
  Refused(refine);
  EXPECT_EQ(hero->BadgeLevel, 0);
  AnsweredAfter(refine, [] { Shown<ViewHeroInfo>()->Close(); });
  EXPECT_EQ(hero->BadgeLevel, 1);

  ui::ViewManager::Show<ViewEmblemInheritance>().SetInfo(HERO_BLACE);
  Pass(1);
  AnsweredAfter([&] { Tap("btnConfirm"); }, [] { Shown<ViewEmblemInheritance>()->Close(); });
  EXPECT_EQ(hero->BadgeLevel, 0);
  OpenPanel(HERO_BLACE);
  Lost(refine);
  ExpectSameWithPowerAfterLogin();
}

TEST_F(Emblem, ATutorialRefinesWithoutTheServer) {
  WidgetSparEmblemUpgrade& panel = OpenPanel(HERO_BLACE);
  const int calls = GameData::SeqNum();
  EXPECT_FALSE(panel.labelRefiningTip->GetObject().ActiveSelf()) << "what cannot fail warns of nothing";
  panel.TutorialRefining();
  Tap("ViewEmblemRefiningResult/buttonClose");
  ExpectPowerShown();
  EXPECT_EQ(Number(panel.labelCurrentAttriLevel), 1);
  EXPECT_EQ(GameData::SeqNum(), calls);
}

struct FirstEmblem : Emblem {
  void SetUp() override { LogIn("apprentice"); }
};

TEST_F(FirstEmblem, ASuccessMakesItsTutorialNeedless) {
  OpenPanel(HERO_BAREN);
  Refused([&] { Tap("buttonRefining"); });
  EXPECT_FALSE(GameData::IsTutorialShowed(TUTORIAL_UNLOCK_HERO_EMBLEM));
  Refine();
  ASSERT_EQ(hero->BadgeLevel, 1);
  EXPECT_TRUE(GameData::IsTutorialShowed(TUTORIAL_UNLOCK_HERO_EMBLEM));
  ExpectSameWithPowerAfterLogin();
  EXPECT_TRUE(GameData::IsTutorialShowed(TUTORIAL_UNLOCK_HERO_EMBLEM));
}

}  // namespace
}  // namespace features
