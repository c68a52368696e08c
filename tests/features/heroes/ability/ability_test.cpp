// A hero's first page against the local server.
#include "data/tables/Heroes.h"
#include "data/tables/Item.h"
#include "features/guides/view_goto_get.h"
#include "features/heroes/ability/widget_hero_ability.h"
#include "features/heroes/equipment/view_success_result.h"
#include "features/heroes/info/view_hero_info.h"
#include "features/heroes/results/view_hero_success.h"
#include "features/home/screens.h"
#include "features/rewards/view_fight_power.h"
#include "features/shops/premium/view_buy_gold.h"
#include "features/shops/premium/view_recharge_shop.h"
#include "state/heroes/fight_power.h"
#include "tests/features/feature_test.h"

namespace features {
namespace {

using namespace data::ERId;
using state::GameData;

struct AbilityPage : FeatureTest {
  void SetUp() override {
    LogIn("mentor");
    hero = GameData::Hero(HERO_BAREN);
    Open();
  }
  void Open() {
    Screens::Open(screen::HeroInfo{hero});
    Pass(0.5f);
    view = Shown<ViewHeroInfo>();
    page = view->ability;
  }
  void Hold(float seconds) {
    page->heroUpgrade->OnPressUpgrade(true);
    for (float held = 0; held < seconds; held += 0.02f) Step(0.02f);
    page->heroUpgrade->OnPressUpgrade(false);
  }
  void Evolve() {
    page->buttonEvolve->Click();
    Pass(0.4f);
    page->ViewMessageBoxConsume()->buttonYes->Click();
  }
  int PriceOf(int levels) const {
    int soul = -hero->Exp;
    for (int i = 0; i < levels; ++i) soul += hero->NextLevelExp(hero->Level + i);
    return soul;
  }

  HeroPtr hero;
  engine::Ref<ViewHeroInfo> view;
  engine::Ref<WidgetHeroAbility> page;
};

TEST_F(AbilityPage, AHoldBuysTheLevelsThatItHasCounted) {
  for (const auto& [seconds, levels] : {std::pair(0.1f, 1), {0.8f, 1}, {1.1f, 2}, {1.4f, 3}}) {
    const int level = hero->Level + levels, soul = GameData::Player.BattleSoul - PriceOf(levels);
    Hold(seconds);
    Pass(1.5f);
    EXPECT_EQ(hero->Level, level) << seconds;
    EXPECT_EQ(GameData::Player.BattleSoul, soul);
    EXPECT_EQ(view->labelBattleSoul->amount->text, std::to_string(soul));
    EXPECT_EQ(view->labelHeroFightPower->text, std::to_string(state::FightPowerHelper::CalculateHeroFightPower(*hero)));
  }
  ExpectSameAfterLogin();
}

TEST_F(AbilityPage, AHoldStopsAtWhatCanBePaid) {
  int asked = 0;
  page->heroUpgrade->UpgradeDelegate = engine::Unowned([&](auto request) { asked = int(request.upgradeLevel); });
  GameData::Player.BattleSoul = PriceOf(3) - 1;
  Hold(3);
  EXPECT_EQ(asked, 2);
  GameData::Player.BattleSoul = 0;
  Hold(1);
  EXPECT_TRUE(Opens<ui::MessageBox>());
  EXPECT_EQ(asked, 2);
  EXPECT_EQ(CheckUpgrade(*GameData::Hero(HERO_HEART), 1), UpgradeCheck::AboveCap) << "the cap is told first";
}

TEST_F(AbilityPage, AHoldEndsWhenTheHeroChanges) {
  page->heroUpgrade->OnPressUpgrade(true);
  Pass(1.2f);
  view->OnTapScrollBarHero(GameData::Hero(HERO_LUKE));
  page->heroUpgrade->OnPressUpgrade(false);
  Pass(1);
  EXPECT_EQ(hero->Level, 8);
  EXPECT_EQ(GameData::Hero(HERO_LUKE)->Level, 1);
  EXPECT_EQ(view->labelBattleSoul->amount->text, std::to_string(GameData::Player.BattleSoul));
}

TEST_F(AbilityPage, AHoldEndsWhenAnotherFingerOpensAnotherPage) {
  const int level = hero->Level;
  const float share = page->heroUpgrade->sliderExp->Value();
  page->heroUpgrade->OnPressUpgrade(true);
  Pass(1.2f);
  EXPECT_NE(page->heroUpgrade->labelLevel->text, std::to_string(level));
  for (engine::RadioButton* tab : {view->buttonEquipment.Get(), view->buttonAbility.Get()}) {
    engine::Input::Tap(engine::Interface::ScreenPlace(tab->GetObject()).Centre());
    Pass(1);  // the counter rolls back
    EXPECT_EQ(view->labelBattleSoul->amount->text, std::to_string(GameData::Player.BattleSoul));
  }
  page->heroUpgrade->OnPressUpgrade(false);
  Pass(1);
  EXPECT_EQ(hero->Level, level);
  EXPECT_EQ(page->heroUpgrade->labelLevel->text, std::to_string(level));
  EXPECT_EQ(page->heroUpgrade->sliderExp->Value(), share);
}

TEST_F(AbilityPage, AFingerThatSlidesOffBuysNoSingleLevel) {
  using Kind = engine::InputEvent::Kind;
  const int level = hero->Level;
  const engine::Vec2 at = engine::Interface::ScreenPlace(page->heroUpgrade->buttonUpgrade->GetObject()).Centre();
  const std::tuple<float, int, int> slides[] = {{0.1f, 200, 0}, {0.7f, 200, 1}, {0.1f, 0, 2}, {0.7f, 0, 3}};
  for (const auto& [seconds, way, bought] : slides) {
    const engine::Vec2 end = at + engine::Vec2(0, way);
    engine::Input::Send({.kind = Kind::Press, .touch = engine::Touch::MouseLeft, .position = at});
    Pass(seconds);
    engine::Input::Send({.kind = Kind::Move, .touch = engine::Touch::MouseLeft, .position = end});
    engine::Input::Send({.kind = Kind::Release, .touch = engine::Touch::MouseLeft, .position = end});
    Pass(1.5f);
    EXPECT_EQ(hero->Level, level + bought) << seconds << " s, " << way;
  }
}

TEST_F(AbilityPage, AHoldThatLosesTheFocusBuysNothing) {
  const int level = hero->Level;
  const engine::Vec2 at = engine::Interface::ScreenPlace(page->heroUpgrade->buttonUpgrade->GetObject()).Centre();
  for (const float seconds : {0.1f, 1.5f}) {
    engine::Input::Send({.kind = engine::InputEvent::Kind::Press, .position = at});
    Pass(seconds);
    engine::Input::ReleaseAll();
    Pass(1.5f);
    EXPECT_EQ(hero->Level, level) << seconds;
    EXPECT_EQ(page->heroUpgrade->labelLevel->text, std::to_string(level));
  }
}

TEST_F(AbilityPage, TheBannerStaysWithTheHeroWhoHasRisen) {
  Hold(0.1f);
  ASSERT_TRUE(Until([&] { return page->heroUpgrade->tweenUpgrade->Running(); }));
  view->OnTapScrollBarHero(GameData::Hero(HERO_LUKE));
  EXPECT_FALSE(page->heroUpgrade->tweenUpgrade->Running());
}

TEST_F(AbilityPage, EveryStepSurvivesRefusalLossAndClosing) {
  const Action steps[] = {[&] { Hold(0.1f); }, [&] { Evolve(); }, [&] { page->OnTapEquip(); },
                          [&] { page->OnTapBreak(); }};
  for (const Action& step : steps) {
    const auto before = state::ClientState();
    Refused(step);
    Lost(step);
    EXPECT_EQ(state::ClientState(), before);
    AnsweredAfter(step, [&] { view->Close(); });
    EXPECT_NE(state::ClientState(), before);
    Open();
  }
  EXPECT_EQ(std::tuple(hero->Level, hero->Star, hero->Break), std::tuple(9, 3, 1));
  ExpectSameAfterLogin();
}

TEST_F(AbilityPage, AStarCostsWhatWasShownAndItsPowerComesLast) {
  const int gold = GameData::Player.Gold - std::stoi(page->labelCostGoldNum->text);
  Evolve();
  ASSERT_TRUE(See("dismissHint"));
  EXPECT_EQ(view->labelGold->amount->text, std::to_string(gold));
  EXPECT_FALSE(Shown<ViewFightPower>());
  Shown<ViewHeroEvolveSuccess>()->buttonDismiss->Click();
  EXPECT_TRUE(Opens<ViewFightPower>());
  EXPECT_TRUE(page->buttonEvolveGoto->Running());
  EXPECT_FALSE(page->buttonEvolve->Running());
}

TEST_F(AbilityPage, AStarWithoutGoldSendsNothing) {
  GameData::Player.Gold = 0;
  Evolve();
  Pass(1);
  EXPECT_TRUE(Shown<ui::MessageBox>());
  EXPECT_EQ(hero->Star, 2);
}

TEST_F(AbilityPage, KitIsFittedThenThePromotionAsksForTheNext) {
  EXPECT_FALSE(page->breakItems[4]->Piece().IsUsed());
  page->buttonEquip->Click();
  ASSERT_TRUE(See("buttonBreak"));
  page->buttonBreak->Click();
  ASSERT_TRUE(Opens<ViewEquipmentEvolveOrUpgradeSuccessResult>());
  EXPECT_TRUE(page->breakItems[0]->spriteNotEnough->Running()) << "it is held, but asks for level 10";
  EXPECT_EQ(page->breakItems[1]->labelCount->text, "0/2");
  EXPECT_FALSE(page->buttonEquip->EnabledSelf());
  EXPECT_EQ(PassiveSkillLearntAt(HERO_BAREN, 1), data::HeroesCsvData::PassiveSkillFromArray(HERO_BAREN, 0));
  EXPECT_EQ(PassiveSkillLearntAt(HERO_BAREN, 4), 0);
}

TEST_F(AbilityPage, GainsOfTheHeroAreSummedAndComeFirst) {
  HeroBreakAttributeBoostMgr& boosts = *page->breakBoostParent;
  for (int gain : {5, 7}) {
    boosts.Add({.heroAttribute = "HP", .troopAttribute = "HP", .heroGain = gain, .troopGain = 1});
  }
  boosts.Play();
  boosts.Play();
  Pass(1.3f);
  std::vector<std::string> values;
  for (auto* label : boosts.GetObject().AllBelow<WidgetHeroBreakAttributeBoost>())
    values.push_back(label->labelVal->text);
  EXPECT_THAT(values, testing::ElementsAre("+12", "+1", "+1"));
  Pass(2);
  EXPECT_TRUE(boosts.GetObject().Children().empty());
}

TEST_F(AbilityPage, BoughtGoldReachesTheCounter) {
  const int gold = GameData::Player.Gold;
  view->buttonGoldPlus->Click();
  ASSERT_TRUE(Opens<ViewBuyGold>());
  Pass(1);
  Shown<ViewBuyGold>()->buttonBuy->Click();
  Pass(3);
  EXPECT_GT(GameData::Player.Gold, gold);
  EXPECT_EQ(view->labelGold->amount->text, std::to_string(GameData::Player.Gold));
  EXPECT_EQ(view->labelGem->amount->text, std::to_string(GameData::Player.Gem));
}

TEST_F(AbilityPage, TheWholeScreenIsFreshWhenAShopCloses) {
  Screens::Open(screen::RechargeShop{});
  Pass(1);
  GameData::UpdateItem(ITEM_EMBLEM_BAREN, 77);
  GameData::Player.Gold += 100'000;
  Shown<ViewRechargeShop>()->Close();
  Pass(1);
  EXPECT_THAT(page->labelEvolveNum->text, testing::StartsWith("77/"));
  EXPECT_EQ(view->labelGold->amount->text, std::to_string(GameData::Player.Gold));
}

TEST_F(AbilityPage, WhatIsMissingSaysWhereToGetIt) {
  const auto guidesTo = [&](ViewGotoGet* guide, int item) {
    ASSERT_TRUE(guide) << item;
    EXPECT_EQ(guide->ID(), item);
    Pass(0.5f);
    guide->Close();
    Pass(0.5f);
  };
  view->buttonBattleSoul->Click();
  guidesTo(Shown<ViewGotoGetBattleSoul>(), ITEM_BATTLE_SOUL);
  view->OnTapScrollBarHero(GameData::Hero(HERO_NICK));
  page->buttonEvolveGoto->Click();
  guidesTo(Shown<ViewGotoGetEmblem>(), ITEM_EMBLEM_NICK);
  Tap("slots/slot1");
  Pass(0.5f);
  page->itemTooltip->buttonGet->Click();
  guidesTo(Shown<ViewGotoGetArmyEquipment>(), page->breakItems[0]->Id());
}

TEST_F(AbilityPage, EscapeClosesThePanelOnTopAndOnlyThat) {
  const std::pair<engine::Button*, std::function<bool()>> panels[] = {
      {page->buttonPassiveSkill.Get(), [&] { return page->passiveSkillsTip->Active(); }},
      {page->buttonDetail.Get(), [&] { return page->detail->Active(); }},
      {page->breakItems[0]->button.Get(), [&] { return page->itemTooltip->GetObject().Active(); }}};
  for (const auto& [opener, isOpen] : panels) {
    opener->Click();
    Pass(0.5f);
    EXPECT_TRUE(isOpen());
    HitEscape();
    EXPECT_FALSE(isOpen());
    EXPECT_TRUE(Shown<ViewHeroInfo>());
  }
  HitEscape();
  EXPECT_FALSE(Shown<ViewHeroInfo>());
}

TEST_F(AbilityPage, NothingStandsInTheWayOfTheNextTap) {
  const auto tap = [this](const engine::Component& seen) {
    engine::Input::Tap(engine::Interface::ScreenPlace(seen.GetObject()).Centre());
    Beat();
  };
  for (const int place : {4, 5, 6}) {
    Hold(0.1f);
    Beat();
    EXPECT_TRUE(Shown<ViewFightPower>());
    tap(*view->scrollerBarHeroes[place]);
    EXPECT_EQ(view->Hero(), view->scrollerBarHeroes[place]->Hero());
    EXPECT_FALSE(Shown<ViewFightPower>()) << "it would hide his name";
  }
  for (const int place : {0, 1, 2}) {
    tap(*page->breakItems[place]);
    ASSERT_TRUE(page->itemTooltip->Running());
    EXPECT_EQ(page->itemTooltip->labelName->text, Str(data::ItemCsvData::NameKey(page->breakItems[place]->Id())));
  }
  tap(*page->breakItems[2]);
  EXPECT_FALSE(page->itemTooltip->Running()) << "the open piece only closes its card";
}

TEST_F(AbilityPage, AFinishedHeroOffersNoStep) {
  view->OnTapScrollBarHero(GameData::Hero(HERO_HEART));
  for (const auto& button : {page->buttonEvolve, page->buttonEvolveGoto, page->buttonEquip, page->buttonBreak})
    EXPECT_FALSE(button->Running()) << button->GetObject().name;
  for (const auto& slot : page->breakItems) {
    slot->button->Click();
    EXPECT_FALSE(page->itemTooltip->GetObject().Active());
  }
}

TEST_F(AbilityPage, ATutorialAnswersInTheServersPlace) {
  page->BreakDelegate = engine::Unowned([&](auto) { page->BreakComplete({.breaklv = 1}); });
  page->OnTapBreak();
  EXPECT_EQ(hero->Break, 1);
  EXPECT_TRUE(Opens<ViewEquipmentEvolveOrUpgradeSuccessResult>());
}

}  // namespace
}  // namespace features
