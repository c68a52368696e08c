// The equipment page against the local server, its plans, and the screens that it opens.
#include "data/tables/EquipmentUpgrade.h"
#include "features/guides/view_goto_get.h"
#include "features/heroes/equipment/equipment_panels.h"
#include "features/heroes/equipment/view_equipment_master.h"
#include "features/heroes/equipment/widget_hero_equipment.h"
#include "tests/features/heroes/gear_test.h"
#include "tests/ui/every_view.h"

namespace features {
namespace {

using state::EquipmentData;
using testing::ElementsAre;
using Slot = EquipmentData::Type;

// Builds a hero out of the tables, without a login, whose four pieces share one level and one
// evolve. The tests of plans and the samples need such even gear, since a count or a price then
// follows from one piece.
HeroPtr HeroWearing(int heroLevel, int level, int evolve) {
  const data::HeroesRecord& row = data::HeroesCsvData::At(HERO_BAREN);
  equipment::Pieces pieces;
  for (const int id : {row.EqpArmor, row.EqpBoots, row.EqpHelmet, row.EqpWeapon})
    pieces.push_back(std::make_shared<EquipmentData>(id, level, evolve));
  return std::make_shared<state::HeroData>(
      state::HeroData::Init{.id = HERO_BAREN, .level = heroLevel, .star = 3, .breakLevel = 2, .equipments = pieces});
}

// Asks the tables for the values by piece id, so the hero's own pieces stay untouched. The result
// has one entry per piece in the order of GetAllEquipments and must be paired with that same list.
SuccessView::OldAttributes AttributesAt(const state::HeroData& hero, int level, int evolve) {
  SuccessView::OldAttributes all;
  for (const auto& piece : hero.GetAllEquipments())
    all.push_back(EquipmentData::GetAttributes(piece->Id, level, evolve));
  return all;
}

SAMPLE(ViewEquipmentMaster, Halfway) { view.SetInfo(HeroWearing(50, 40, 4)); }
SAMPLE(ViewEquipmentMaster, Top) { view.SetInfo(HeroWearing(80, 80, 9)); }
SAMPLE(ViewHeroInfo, FinestGear) { view.SetInfo(HeroWearing(80, 80, 9), ViewHeroInfo::Page::Equipment); }
// One evolve short of the sample above, so the page still has a step to offer at the same level.
SAMPLE(ViewHeroInfo, LastEvolve) { view.SetInfo(HeroWearing(80, 80, 8), ViewHeroInfo::Page::Equipment); }
// The pieces stand at evolve 9 while the old values are taken at evolve 0, which makes the rows
// differ at an unchanged level of 80.
SAMPLE(ViewEquipmentEvolveOrUpgradeSuccessResult, FourEvolved) {
  const HeroPtr hero = HeroWearing(80, 80, 9);
  view.SetEquipmentEvolveSuccess(hero->GetAllEquipments(), AttributesAt(*hero, 80, 0), {80, 80, 80, 80}, 10, 9, 1);
}
// Old and new hero wear the same gear and differ in level alone, 20 against 30, so the gains shown
// come from the hero. The closing 0 stands where a promotion with a new skill passes that skill.
SAMPLE(ViewEquipmentEvolveOrUpgradeSuccessResult, Promoted) {
  const HeroPtr old = HeroWearing(20, 1, 0), hero = HeroWearing(30, 1, 0);
  view.SetInfo(*hero, ValuesOf(*old), *hero->Character, ValuesOf(*old->Character), 0);
}

struct Equipment : GearTest {
  // Keeps the hero in the fixture, because Attributes and the checks read it later. The returned
  // page belongs to the open screen, so a test that closes the screen has to call this again.
  WidgetHeroEquipment& OpenPage(int id = HERO_BAREN) {
    hero = GameData::Hero(id);
    return *OpenHero(id, screen::HeroInfo::Page::Equipment).equipment;
  }
  // Reads one side of a list of changes. A row marked as new carries its value in labelBefore, so
  // that label is read even when the values afterwards are asked for.
  static std::vector<int> Column(const engine::List& list, bool after) {
    std::vector<int> values;
    for (auto* row : list.Rows<WidgetAttributeChange>()) {
      EXPECT_NE(row->labelName->text, "");
      values.push_back(Number(after && !row->newAttribute->ActiveSelf() ? row->labelAfter : row->labelBefore));
    }
    return values;
  }
  // Drops the types and keeps the order, so a comparison with Column also demands that the rows
  // stand in the order of GetAttributes.
  std::vector<int> Attributes(Slot slot) const {
    std::vector<int> values;
    for (const auto& [type, value] : hero->GetEquipment(slot)->GetAttributes()) values.push_back(value);
    return values;
  }
  // The price of going from this level to the next one: Cost(1) + Cost(2) takes a piece from level
  // 1 to 3.
  static int Cost(int level) { return data::EquipmentUpgradeCsvData::EquipmentUpgradeCost(level); }

  HeroPtr hero;
};

// A piece may rise to the level of its hero. With the hero at 3 and the pieces at 1, each has room
// for two levels, which cost Cost(1) + Cost(2).
TEST_F(Equipment, TheGoldGoesToTheSelectedPieceFirst) {
  const HeroPtr novice = HeroWearing(3, 1, 0);
  const auto pieces = equipment::SelectedFirst(*novice, novice->GetEquipment(Slot::Weapon));
  ASSERT_EQ(pieces.front(), novice->GetEquipment(Slot::Weapon));
  const int whole = Cost(1) + Cost(2);
  // One gold too few buys nothing and leaves the plan empty. The weapon is filled up before the
  // next piece gets a level, hence {2, 1}, and the list ends with the last piece that gains. Nine
  // times the sum is more than four pieces can use, so the plan stops at two levels each.
  const std::pair<int, std::vector<int>> cases[] = {
      {Cost(1) - 1, {}}, {Cost(1), {1}}, {whole, {2}}, {whole + Cost(1), {2, 1}}, {9 * whole, {2, 2, 2, 2}}};
  for (const auto& [gold, levels] : cases) {
    const auto plan = equipment::PlanUpgrade(pieces, gold);
    EXPECT_EQ(plan.levels, levels) << gold;
    // Tells whether there is room to rise, not whether the gold suffices, so it holds for the
    // empty plan too.
    EXPECT_TRUE(plan.belowCap);
  }

  // Pieces at level 4 on a hero of level 4 have no room left, however much gold there is.
  const HeroPtr capped = HeroWearing(4, 4, 0);
  EXPECT_FALSE(equipment::PlanUpgrade(capped->GetAllEquipments(), 9999).belowCap);
}

// Either currency can end the plan, and a piece is taken whole or not at all. One gold short of
// the sum therefore loses a full piece, 3 instead of 4, and a quarter of the stones pays for
// exactly one.
TEST_F(Equipment, EvolvingAllTakesThePiecesThatCanBePaid) {
  const HeroPtr due = HeroWearing(5, 5, 0);
  const auto [gold, stones] = equipment::PriceOfEvolving(due->GetAllEquipments());
  const std::array<int, 3> cases[] = {{gold, stones, 4}, {gold - 1, stones, 3}, {gold, stones / 4, 1}, {gold, 0, 0}};
  for (const auto& [heldGold, heldStones, count] : cases) {
    GameData::UpdateItem(ITEM_GOLD, heldGold);
    GameData::UpdateItem(ITEM_HILL_STONE, heldStones);
    EXPECT_EQ(std::ssize(equipment::PlanEvolve(due->GetAllEquipments())), count);
  }
  // At evolve 9 no step is left, so the price is zero.
  EXPECT_EQ(equipment::PriceOfEvolving(HeroWearing(80, 80, 9)->GetAllEquipments()).gold, 0);
}

TEST(EquipmentGains, ChangedAttributesComeBeforeNewOnesAndTheRestIsLeftOut) {
  using enum state::AttributeType;
  using Change = equipment::AttributeChange;
  // HP stays at 5 and Magic is gone from the new values, so both drop out. CriticalHit leads the
  // new list but had no old value, so it comes after Armor, counted from 0 and flagged as new.
  EXPECT_THAT(equipment::OnlyGains(
                  equipment::Compare({{HP, 5}, {Armor, 2}, {Magic, 1}}, {{CriticalHit, 7}, {HP, 5}, {Armor, 3}})),
              ElementsAre(Change{Armor, 2, 3}, Change{CriticalHit, 0, 7, true}));
}

// Takes the gear through one level, the rest of the levels, one evolve and then all evolves.
// Before each step the preview or the price is read from the page, and afterwards it is held
// against the hero, the purse and finally a fresh login.
TEST_F(Equipment, WhatIsShownBeforehandHoldsAfterwardsAndAfterALogin) {
  WidgetHeroEquipment& page = OpenPage();
  // The expected amounts are worked out before the tap, since the labels change with it. Without a
  // third argument the stones must stay as they are. A failed ASSERT leaves only this lambda, and
  // the test runs on.
  const auto pay = [&](const char* button, const auto& goldLabel, int stones = 0) {
    const int gold = GameData::Player.Gold - Number(goldLabel), left = GameData::ItemCount(ITEM_HILL_STONE) - stones;
    Tap(button);
    ASSERT_TRUE(Opens<SuccessView>());
    EXPECT_EQ(GameData::Player.Gold, gold) << button;
    EXPECT_EQ(GameData::ItemCount(ITEM_HILL_STONE), left) << button;
    EXPECT_EQ(Number(Shown<ViewHeroInfo>()->labelHeroFightPower),
              state::FightPowerHelper::CalculateHeroFightPower(*hero));
    GoOn();
  };

  // Gold for one level only, so that the preview is what the tap brings.
  std::vector<int> preview = Column(*page.attrsInfo, true);
  // The rest is set aside and later added, not written back as a total, so the gold spent in
  // between stays spent and the purse agrees with the server's at the login.
  const int rest = GameData::Player.Gold - Cost(2);
  GameData::Player.Gold = Cost(2);
  Tap("buttonUpgrade");
  GoOn();
  ExpectPowerShown();
  EXPECT_EQ(Attributes(Slot::Helmet), preview);
  GameData::Player.Gold += rest;
  // The gold was changed without the page's knowledge, so the page has to refresh before pay reads
  // a price from it.
  page.UpdateInfo();

  pay("buttonUpgrade", page.labelUpgradePrice);
  // With its levels bought, the helmet is due to evolve, and that preview stands in a second list,
  // attrsInfo2.
  preview = Column(*page.attrsInfo2, true);
  pay("buttonEvovle", page.labelEvolveGold, Number(page.labelEvolveItem));
  EXPECT_EQ(Attributes(Slot::Helmet), preview);
  EXPECT_TRUE(Closes<SuccessView>()) << "the master has not risen";

  // Another piece is selected than the helmet, which was the one selected so far.
  page.boots->toggle->SetOn(true);
  pay("buttonUpgradeAll", page.labelUpgradeAllPrice);
  ASSERT_TRUE(Closes<SuccessView>());
  auto& master = ui::ViewManager::Show<ViewEquipmentMaster>();
  master.SetInfo(hero);
  // The helmet has evolved and the boots have only gained levels, so just the helmet counts
  // towards the next master.
  EXPECT_TRUE(master.helmet->spriteCheckBox->GetObject().ActiveSelf());
  EXPECT_FALSE(master.boots->spriteCheckBox->GetObject().ActiveSelf());
  preview = Column(*master.values, true);
  master.Close();

  pay("buttonEvovleAll", page.labelEvolveGoldAll, Number(page.labelEvolveItemAll));
  // The last pieces evolve together, which raises the master and gives the result screen a second
  // page. The GoOn inside pay has already left the first.
  ASSERT_TRUE(See("MasterUp"));
  EXPECT_EQ(Column(*Shown<SuccessView>()->GetObject().GetBelow<WidgetEquipmentMasterPowerUp>()->attributes, true),
            preview);
  GoOn();
  EXPECT_TRUE(Closes<SuccessView>());
  ExpectPowerShown();
  EXPECT_EQ(hero->Master, 2);
  ExpectSameWithPowerAfterLogin();
}

// The labels price the way up to the cap, while the tap spends what is there. From level 2 to 5
// three levels are paid, at the costs of 2, 3 and 4; the gold covers the first and leaves 1.
TEST_F(Equipment, ThePricesAreThoseOfTheWholeWayAlthoughATapGoesOnlyAsFarAsTheGoldLasts) {
  WidgetHeroEquipment& page = OpenPage();
  for (const auto& piece : hero->GetAllEquipments()) hero->SetEquipment(*piece, 2, 0);
  const auto costAt = data::EquipmentUpgradeCsvData::EquipmentUpgradeCost;
  GameData::Player.Gold = costAt(2) + 1;
  page.UpdateInfo();
  const int wholeWay = costAt(2) + costAt(3) + costAt(4);
  EXPECT_EQ(Number(page.labelUpgradePrice), wholeWay);
  EXPECT_EQ(Number(page.labelUpgradeAllPrice), 4 * wholeWay);
  Tap("buttonUpgrade");
  GoOn();
  EXPECT_EQ(hero->GetEquipment(Slot::Helmet)->Level, 3);
  EXPECT_EQ(GameData::Player.Gold, 1);
}

// Goes through the refusals in turn: gear that may not rise, missing gold, and a button that is
// off until the gold returns.
TEST_F(Equipment, ItSaysWhatIsMissing) {
  WidgetHeroEquipment& page = OpenPage(HERO_HEART);
  Tap("buttonUpgradeAll");
  EXPECT_TRUE(Says(LOC_EQUIPMENT_LEVEL_LIMIT));
  Tap("buttonOk");

  hero = GameData::Hero(HERO_BAREN);
  page.SetInfo(page.ContextView(), hero);
  const int gold = std::exchange(GameData::Player.Gold, 0);
  Pass(1);
  Tap("buttonUpgrade");
  EXPECT_TRUE(Says(LOC_NO_ENOUGH_GOLD));
  Tap("buttonOk");

  // Level 5 at evolve 0 makes the helmet due, so only the empty purse can keep the button off.
  hero->SetEquipment(*hero->GetEquipment(Slot::Helmet), 5, 0);
  page.UpdateInfo();
  EXPECT_FALSE(page.buttonEvovleAll->EnabledSelf());
  ui::ViewManager::ShowMsgBox("Gold!", {});
  Pass(0.5f);
  // The gold returns while a box covers the page and nothing calls UpdateInfo. The page has to
  // notice by itself once the box is closed.
  GameData::Player.Gold = gold;
  Tap("buttonOk");
  Pass(0.5f);
  EXPECT_TRUE(page.buttonEvovleAll->EnabledSelf());
  Tap("buttonHillStone");
  EXPECT_TRUE(Opens<ViewGotoGetHillStone>());
}

TEST_F(Equipment, CallsMayBeRefusedLostOrAnsweredLate) {
  OpenPage();
  // The order matters, because the upgrade brings the pieces to the level at which they can
  // evolve.
  for (const char* button : {"buttonUpgradeAll", "buttonEvovleAll"}) {
    const int gold = GameData::Player.Gold;
    Refused([&] { Tap(button); });
    EXPECT_EQ(GameData::Player.Gold, gold);
    EXPECT_FALSE(Shown<SuccessView>());
    // The screen closes between the tap and the answer, yet the gold must still be taken. The page
    // is gone afterwards, hence the OpenPage at the end of the round.
    AnsweredAfter([&] { Tap(button); }, [] { Shown<ViewHeroInfo>()->Close(); });
    EXPECT_LT(GameData::Player.Gold, gold);
    OpenPage();
  }
  EXPECT_EQ(hero->Master, 2);
  Lost([&] { Tap("buttonUpgrade"); });
  ExpectSameWithPowerAfterLogin();
}

TEST_F(Equipment, ATutorialTakesTheRequestAndAnswersIt) {
  WidgetHeroEquipment& page = OpenPage();
  const int calls = GameData::SeqNum();
  // With a delegate set, the page hands over its request instead of sending it. The plan counts
  // levels gained and the answer names levels reached: pieces at 2 that gain 3 are answered with
  // 5.
  page.UpgradeDelegate = [&](const auto& request, const auto& pieces, const auto& levels) {
    page.UpgradeDelegate = {};
    EXPECT_EQ(request.equipmentIds.size(), pieces.size());
    EXPECT_THAT(levels, ElementsAre(3, 3, 3, 3));
    page.OnUpgradeComplete({.equipmentLevels = {5, 5, 5, 5}});
  };
  page.OnTapUpgradeAll();
  GoOn();
  page.EvolveDelegate = [&](const auto&, const auto&) { page.OnEvolveComplete({.evolveLevels = {1, 1, 1, 1}}); };
  page.OnTapEvolveAll();
  // Four pieces at evolve 1 make a master of 2.
  EXPECT_EQ(hero->Master, 2);
  // An unchanged sequence number shows that no call went out in either step.
  EXPECT_EQ(GameData::SeqNum(), calls);
}

TEST_F(Equipment, APromotionIgnoresEarlyTapsAndShowsItsNewSkill) {
  hero = GameData::Hero(HERO_BAREN);
  auto& view = ui::ViewManager::Show<SuccessView>();
  // The same hero serves as old and new, since only the pages and the skill matter here.
  view.SetInfo(*hero, ValuesOf(*hero), *hero->Character, ValuesOf(*hero->Character), hero->GetPassiveSkills().at(0));
  int closes = 0;
  view.afterClose.Add(engine::Unowned([&] { ++closes; }));
  Pass(1);
  // One second in, the page does not yet let itself be tapped away, so the kind must still be
  // Break.
  Tap("cacheButton");
  Pass(1);
  EXPECT_EQ(view.GetKind(), SuccessView::Kind::Break);
  view.SetPassiveSkill();  // as a tutorial does, in place of the tap
  EXPECT_TRUE(Says(LOC_UNLOCK_NEW_SKILL));
  GoOn();
  EXPECT_TRUE(Closes<SuccessView>());
  // The ignored tap and the change of page must not count as a close.
  EXPECT_EQ(closes, 1);
}

}  // namespace
}  // namespace features
