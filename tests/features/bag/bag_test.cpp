// The bag: its rules, its looks, and its calls against the local server.
#include "data/tables/Item.h"
#include "features/bag/item_dialogs.h"
#include "features/bag/view_back_pack.h"
#include "features/rewards/view_rewards.h"
#include "tests/features/feature_test.h"
#include "tests/ui/every_view.h"
#include "tests/ui/fixture.h"

namespace features {
namespace {

using namespace data::ERId;
using state::GameData;
using state::ItemData;
using testing::ElementsAre;
using ui::ViewManager;

constexpr int ChoiceOfKit = ITEM_CORPS_PACKAGE_BREAK_KNIGHT_WHITE;

// Sets each count rather than adding to it. Rows of the categories Spar and Currency are left as
// they are.
void HoldEverything(int count) {
  for (const auto& [id, row] : data::ItemCsvData::Data)
    if (row.Category != "Spar" && row.Category != "Currency") GameData::UpdateItem(id, count);
}

std::vector<int> IdsOf(const std::vector<ItemData>& items) {
  std::vector<int> ids;
  for (const ItemData& item : items) ids.push_back(item.Id);
  return ids;
}

SAMPLE(ViewBackPack, Empty) { GameData::Init(); }
SAMPLE(ViewBackPack, Full) {
  HoldEverything(1234567);
  // With purses in the bag the exchange dialog opens over it, as in BagCalls, so they are taken
  // out again.
  for (const ItemData& purse : bag_rules::ExchangeOffer().items) GameData::UpdateItem(purse.Id, 0);
  view.afterStartTween.Add(&view, [&view] { view.OnSelectedItem(ITEM_EMBLEM_BAREN); });
}
SAMPLE(ViewItemSell, Many) {
  GameData::UpdateItem(ITEM_HILL_STONE, 1234567);
  view.SetInfo(ITEM_HILL_STONE);
  view.buttonAll->Click();
}
SAMPLE(ViewItemOpenPick, Kit) {
  GameData::UpdateItem(ChoiceOfKit, 2);
  view.SetInfo(ChoiceOfKit);
}
SAMPLE(ViewPackageExchange, AllPurses) {
  HoldEverything(40);
  // The offer is made from what is held, so the items have to come first.
  view.SetInfo(bag_rules::ExchangeOffer());
}

struct BagRules : ui::UiTest {
  BagRules() { GameData::Init(); }
};

TEST_F(BagRules, TabsListByKindThenById) {
  using enum ItemData::Category;
  constexpr int Kit = ITEM_CORPS_BREAK_INFANTRY_WHITE_1;
  // Given out of order, to show that the list is sorted. ITEM_MEDAL is held too but appears in
  // none of the lists below, and the emblem with count 0 leaves its tab empty.
  for (const int id :
       std::initializer_list<int>{Kit, ITEM_DIMENSITY, ITEM_HILL_STONE, ChoiceOfKit, ITEM_MEDAL, 535, 41})
    GameData::UpdateItem(id, 2);
  GameData::UpdateItem(ITEM_EMBLEM_BAREN, 0);
  // None means no filter. ITEM_DIMENSITY stands between the hill stone and the kit, which share a
  // tab, so the full list isn't ordered by tab.
  EXPECT_THAT(IdsOf(bag_rules::ItemsOf(None)), ElementsAre(41, 535, ChoiceOfKit, ITEM_HILL_STONE, ITEM_DIMENSITY, Kit));
  EXPECT_THAT(IdsOf(bag_rules::ItemsOf(EquipmentEvolveResource)), ElementsAre(ITEM_HILL_STONE, Kit));
  EXPECT_THAT(bag_rules::ItemsOf(HeroEmblem), testing::IsEmpty());
}

TEST_F(BagRules, EachKindOfItemHasItsActions) {
  using enum bag_rules::Action;
  HoldEverything(5);
  // Each item is held five times, so atOnce tells a whole stack, 5, from a single piece, 1. The
  // bottle can be opened but gets no dot, and the stack counts even for what is sold or kept.
  const struct {
    int item;
    bag_rules::Action action;
    bool dot, guide;
    int atOnce;
  } cases[] = {{ITEM_ENERGY_BOTTLE, Open, false, false, 1},
               {ITEM_RANDOM_EMBLEM_PACKAGE, Open, true, false, 5},
               {ChoiceOfKit, Pick, true, false, 5},
               {ITEM_HILL_STONE, Sell, false, true, 5},
               {ITEM_DIMENSITY, Keep, false, false, 5}};
  for (const auto& [item, action, dot, guide, atOnce] : cases) {
    SCOPED_TRACE(item);
    EXPECT_EQ(bag_rules::ActionOf(item), action);
    EXPECT_EQ(bag_rules::WaitsToBeOpened(item), dot);
    EXPECT_EQ(bag_rules::CanBeLookedFor(item), guide);
    EXPECT_EQ(bag_rules::OpenedAtOnce(item), atOnce);
  }
}

// The player "shopper" holds purses, so the bag opens the exchange at once. Select closes that
// dialog if it is still there, which leaves the purses unexchanged.
struct BagCalls : FeatureTest {
  void SetUp() override {
    LogIn("shopper");
    bag = &ViewManager::Show<ViewBackPack>();
    ASSERT_TRUE(Opens<ViewPackageExchange>());
  }
  void Select(int item) {
    if (auto* offer = Shown<ViewPackageExchange>()) offer->Close();
    Pass(0.5f);
    engine::Scenes::Find(fmt::format("item_{}/button", item))->Get<engine::Toggle>()->SetOn(true);
    Pass(0.5f);
  }
  engine::Ref<ViewBackPack> bag;
};

TEST_F(BagCalls, TheExchangeBringsWhatItShowed) {
  auto& offer = *Shown<ViewPackageExchange>();
  // Read before the tap, while the dialog shows its offer. std::stoi stops at the first character
  // that is no digit, so "1,234" would count as 1: the labels have to be plain numbers.
  const int gold = GameData::Player.Gold + std::stoi(offer.labelGold->text);
  const int valour = GameData::Player.BattleSoul + std::stoi(offer.labelBattleSoul->text);
  Refused([&] { Tap("buttonOK"); });
  // The totals below allow for one exchange, so neither failed try may add to them.
  Lost([&] { Tap("buttonOK"); });
  Tap("buttonOK");
  EXPECT_TRUE(Closes<ViewPackageExchange>());
  EXPECT_EQ(GameData::Player.Gold, gold);
  EXPECT_EQ(GameData::Player.BattleSoul, valour);
  EXPECT_FALSE(engine::Scenes::Find("item_6"));
  ExpectSameAfterLogin();
}

TEST_F(BagCalls, ASaleBringsWhatItShowedOnceForADoubleTap) {
  for (const auto& [item, currency] : {std::pair<int, int>{ITEM_HILL_STONE, ITEM_GOLD}, {6, ITEM_BATTLE_SOUL}}) {
    Select(item);
    Tap("buttonSell");
    Tap("buttonMore");
    auto& dialog = *Shown<ViewItemSell>();
    // One tap on More raises the amount from 1 to 2, hence 2 less. The price is read after it and
    // covers both.
    const int left = GameData::ItemCount(item) - 2;
    const int money = GameData::ItemCount(currency) + std::stoi(dialog.labelPrice->text);
    Refused([&] { Tap("buttonConfirm"); });
    Tap("buttonConfirm");
    ASSERT_TRUE(Until([&] { return dialog.IsClosing(); }));
    // The second half of a double tap reaches the button while the dialog is closing, and must not
    // sell two more.
    dialog.buttonConfirm->Click();
    Pass(1);
    EXPECT_EQ(GameData::ItemCount(currency), money);
    EXPECT_EQ(GameData::ItemCount(item), left);
    EXPECT_EQ(bag->labelItemCount->text, std::to_string(left));
  }
  ExpectSameAfterLogin();
}

TEST_F(BagCalls, BottlesOpenSinglyAndPackagesByTheStack) {
  // Counted before the package is opened, so the check of bottles - 1 also relies on the package
  // giving no bottles.
  const int bottles = GameData::ItemCount(ITEM_ENERGY_BOTTLE);
  Select(ITEM_MAINQUEST_PACKAGE_1);
  Tap("buttonOpen");
  ASSERT_TRUE(Opens<ViewRewards>());
  EXPECT_EQ(GameData::ItemCount(ITEM_MAINQUEST_PACKAGE_1), 0);
  EXPECT_FALSE(bag->tweenDesc->GetObject().Active());
  Select(ITEM_ENERGY_BOTTLE);
  AnsweredAfter([&] { Tap("buttonOpen"); }, [&] { bag->Close(); });
  EXPECT_EQ(GameData::ItemCount(ITEM_ENERGY_BOTTLE), bottles - 1);
  ExpectSameAfterLogin();
}

TEST_F(BagCalls, TheSameRewardCanBePickedTwice) {
  Select(ChoiceOfKit);
  Tap("buttonOpenPick");
  // The test picks row 1 of the dialog for this choice, so both lists have to keep the same order.
  const ItemData wanted = bag_rules::Choices(ChoiceOfKit).at(1);
  const int held = GameData::ItemCount(wanted.Id);
  for (int package = 0; package < 2; ++package) {
    Pass(0.5f);
    auto& dialog = *Shown<ViewItemOpenPick>();
    // For the second package the dialog starts again with nothing chosen, so the reward has to be
    // picked anew before Confirm works.
    EXPECT_FALSE(dialog.buttonConfirm->EnabledSelf());
    dialog.grid->Rows<ui::WidgetSelectRewardItem>().at(1)->button->SetOn(true);
    Tap("buttonConfirm");
    Pass(0.5f);
  }
  EXPECT_EQ(GameData::ItemCount(wanted.Id), held + 2 * wanted.Count);
  EXPECT_TRUE(Closes<ViewItemOpenPick>());
  ExpectSameAfterLogin();
}

}  // namespace
}  // namespace features
