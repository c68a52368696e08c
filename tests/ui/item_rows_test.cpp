// The rows and tooltips that show items, made from their templates.
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "data/tables/texts_items.h"
#include "engine/widgets/layout.h"
#include "every_view.h"
#include "proto/shared.sproto.h"
#include "state/game_data.h"
#include "ui/effects/bonus.h"
#include "ui/items/goto_get.h"
#include "ui/items/item_slots.h"
#include "ui/roots.h"

namespace ui {
namespace {

using namespace data::ERId;
using data::Loc;
using engine::Object;
using engine::Templates;
using testing::ElementsAre;
using ItemRows = UiTest;

// The place has no EventGoto; a test that taps the button sets one itself. The 12 goes into the
// text of the limit, which the closed row must show.
state::GotoData CampaignLevel(bool open) {
  return {.Type = state::GotoData::GotoType::LEVEL,
          .Unlock = open,
          .Name = Loc::Str(LOC_GOTO_MAILS_CASE),
          .Des = Loc::Str(LOC_GOTO_RUNE_BATTLE_DES),
          .Limit = Loc::Str(LOC_GOTO_PLAYERLEVEL_UNLOCK, 12)};
}

TEST_F(ItemRows, ASourceLeadsThereOnlyWhenItIsOpen) {
  auto& row = Templates::Make<WidgetGotoGet>("UI/Items/GotoGet", &Roots::Scene());
  // The same row is filled twice, as a reused row would be. The second callback must replace the
  // first, not join it, so one tap tells only "second".
  for (const char* name : {"first", "second"}) {
    state::GotoData place = CampaignLevel(true);
    place.EventGoto = Tell(name);
    row.SetInfo(1, ITEM_GOLD, place);
  }
  Step();
  Tap("buttonGo");
  EXPECT_THAT(Told(), ElementsAre("second"));

  row.SetInfo(2, ITEM_GOLD, CampaignLevel(false));
  // Find sees only shown objects, so a hidden button counts as absent.
  EXPECT_FALSE(engine::Scenes::Find("buttonGo"));
  EXPECT_THAT(row.ObjLock.labelDes->text, testing::HasSubstr(Loc::Str(LOC_GOTO_PLAYERLEVEL_UNLOCK, 12)));
  // The drop text of a closed place carries a grey colour tag inside the string itself.
  EXPECT_THAT(row.ObjLock.labelDropDes->text, testing::HasSubstr("[858585]"));
}

TEST_F(ItemRows, OneRewardIsChosenAtATime) {
  Object& list = Object::Make("list", &Roots::Scene());
  // The table sets the rows apart. Without it they would lie on one another, and a tap on the
  // first could hit the second.
  list.Add<engine::Table>();
  std::vector<WidgetSelectRewardItem*> rows;
  for (const int item : {ITEM_GOLD, ITEM_ENERGY}) {
    rows.push_back(&Templates::Make<WidgetSelectRewardItem>("UI/Items/SelectRewardItem", &list));
    // The item id makes each name unique for Tap: gold is 1 and energy is 4, hence "row1" and
    // "row4" below.
    rows.back()->GetObject().name = fmt::format("row{}", item);
    rows.back()->SetInfo({item, 5, 0}, engine::Unowned([this](int id) { log.push_back(std::to_string(id)); }));
  }
  // The rows get their places in this step, and Tap reads the place before it steps.
  Step();
  EXPECT_FALSE(rows[0]->spriteRight->Running());
  Tap("row1");
  Tap("row4");
  EXPECT_FALSE(rows[0]->spriteRight->Running());
  EXPECT_TRUE(rows[1]->spriteRight->Running());
  rows[1]->Reset();
  EXPECT_FALSE(rows[1]->spriteRight->Running());
  // Each tap told its item id once. Reset took the mark away without a call, or a third entry
  // would stand here.
  EXPECT_THAT(Told(), ElementsAre("1", "4"));
}

// The position is counted from the middle of the scene, with y upwards, so the sign of y says in
// which half of the screen the slot lies.
WidgetItemInfo& GoldSlotAt(engine::Vec2 at) {
  auto& slot = Templates::Make<WidgetItemInfo>("UI/ItemSlot", &Roots::Scene());
  slot.GetObject().SetPosition({at, 0});
  slot.SetItemInfo(ITEM_GOLD, 250);
  return slot;
}

// On a screen of 1136 x 640 the edges lie 568 and 320 from the middle, so this slot is close to
// the upper right corner and leaves the tooltip little room.
SAMPLE(WidgetItemTooltip, Corner) {
  view.SetPlace(GoldSlotAt({500, 240}).GetObject(), {});
  view.SetInfo(ITEM_GOLD);
}

TEST_F(ItemRows, TheTooltipTellsTheKindOfEveryItemInThePlayersLanguage) {
  auto& tip = ViewManager::ShowTooltip<WidgetItemTooltip>(GoldSlotAt({0, 0}).GetObject());
  // Going through the whole table makes a newly added item fail here when its kind has no text.
  for (const auto& [id, item] : data::ItemCsvData::Data) {
    tip.SetInfo(id);
    EXPECT_FALSE(tip.labelType->text.empty()) << id;
  }
  std::set<std::string> kinds;
  for (const auto language : {data::Language::EN, data::Language::CN}) {
    ChangeLanguage(language);
    // Filled again after the change of language, since the same tooltip stays open through both
    // rounds.
    tip.SetInfo(ITEM_CORPS_BREAK_KNIGHT_BLUE_5);
    EXPECT_EQ(tip.labelType->text, Loc::Str(LOC_ITEM_TYPE_CORPSBREAKHALLOWS));
    kinds.insert(tip.labelType->text);
  }
  // The set drops equal texts, so two entries prove that the languages really differ. The
  // comparison with Loc alone would also pass if both gave the same text.
  EXPECT_EQ(kinds.size(), 2u);
}

TEST_F(ItemRows, TheTooltipTellsHowManyThePlayerHas) {
  state::GameData::Init();
  state::GameData::UpdateAddItem(ITEM_RUNE, 4);
  state::GameData::UpdateAddItem(ITEM_VIP_EXP, 60);
  // Spars are added one by one under their own ids but counted by type, so these two are told as
  // "2".
  for (const int id : {1, 2}) state::GameData::UpdateAddSpar({.id = id, .type = ITEM_SPAR_RED_ATK_1, .level = 1});
  auto& tip = ViewManager::ShowTooltip<WidgetItemTooltip>(GoldSlotAt({0, 0}).GetObject());
  for (const auto& [item, told] : {std::pair(ITEM_RUNE, "4"),
                                   {ITEM_NORMAL_RUNE, "0"},
                                   {ITEM_VIP_EXP, "60"},
                                   {ITEM_SPAR_RED_ATK_1, "2"},
                                   {ITEM_KNIGHTS_EXP, ""}}) {
    tip.SetInfo(item);
    // A hidden line is read as an empty text. That keeps an item the player has none of, "0",
    // apart from one whose count is not told at all.
    EXPECT_EQ(tip.countLine->Active() ? tip.labelCount->text : "", told) << item;
  }
}

TEST_F(ItemRows, TheTooltipsArrowPointsAtTheSlot) {
  for (const engine::Vec2 at : {engine::Vec2(500, 240), engine::Vec2(-100, 0)}) {
    Object& slot = GoldSlotAt(at).GetObject();
    // If the tooltip measured the slot with its children, this second slot 100 to the right would
    // move the middle by about 50, and the arrow would miss the check of x below.
    engine::Templates::Make("UI/ItemSlot", &slot).SetPosition({100, 0, 0});  // an object beside it, like a name plate
    auto& tip = ViewManager::ShowTooltip<WidgetItemTooltip>(slot);
    tip.SetInfo(ITEM_GOLD);
    Step();
    // A slot in the upper half has the tooltip below it and the arrow pointing up. At y = 0 the
    // tooltip already goes above.
    EXPECT_EQ(tip.spriteUp->Active(), at.y > 0);
    EXPECT_EQ(tip.spriteDown->Active(), at.y <= 0);
    // Measured in the coordinates of the slot, so 0 is its middle wherever the slot stands, and
    // the same numbers serve both places.
    const engine::Vec2 arrow = BoundsBelow(at.y > 0 ? *tip.spriteUp : *tip.spriteDown, &slot).Centre();
    EXPECT_NEAR(arrow.x, 0, 1);
    EXPECT_NEAR(arrow.y, at.y > 0 ? -56 : 56, 10);
  }
}

TEST_F(ItemRows, ATapClosesTheTooltipAndPressesWhatItHits) {
  GoldSlotAt({-300, 0}).GetObject().name = "slot";
  Object& button = Templates::Make("Parts/ButtonGreen", &Roots::Scene());
  button.name = "wellDone";
  button.SetPosition({0, -200, 0});
  button.Get<engine::Button>()->click.Set(Tell("well done"));
  const auto tooltip = [] { return ViewManager::GetView<WidgetItemTooltip>() != nullptr; };
  // The second round taps the slot that opened the tooltip: this must close it and not open it
  // again at once.
  for (const char* closer : {"wellDone", "slot"}) {
    Step();
    Tap("slot");
    // Half a second is 25 steps of 0.02, time for the tooltip to open or close before it is looked
    // for.
    Wait(0.5f);
    EXPECT_TRUE(tooltip());
    Tap(closer);
    Wait(0.5f);
    EXPECT_FALSE(tooltip()) << closer;
  }
  // Only the first round hits the button, so its single entry shows that the closing tap also
  // reached what lay beneath.
  EXPECT_THAT(Told(), ElementsAre("well done"));
}

TEST_F(PictureTest, ItemRowsAndBonus) {
  for (const auto& [language, suffix] : {std::pair(data::Language::CN, "cn"), {data::Language::EN, "en"}}) {
    ChangeLanguage(language);
    Object& page = Object::Make("page", &Roots::Scene());
    engine::Camera::Interface()->clear = engine::Colour::Parse("#1E2A38");
    page.SetPosition({-220, 0, 0});
    auto& table = page.Add<engine::Table>();
    table.pivot = {0.5f, 0.5f};
    table.gap = {0, 8};
    // The first argument is 2 - open, so the open row gets 1 and the closed one 2, as in the test
    // of the sources above.
    for (const bool open : {true, false})
      Templates::Make<WidgetGotoGet>("UI/Items/GotoGet", &page).SetInfo(2 - open, ITEM_GOLD, CampaignLevel(open));
    Templates::Make<WidgetPackageExchangeItem>("UI/Items/PackageExchangeItem", &page).SetInfo(ITEM_CRYSTAL, 120);
    for (const int item : {ITEM_ENERGY, ITEM_RUNE}) {
      auto& row = Templates::Make<WidgetSelectRewardItem>("UI/Items/SelectRewardItem", &page);
      row.SetInfo({item, 30, 0}, {});
      // One row is on and the other off, so that a picture shows both states.
      row.button->SetOn(item == ITEM_RUNE);
    }
    auto& banner = Templates::Make<PanBuyGoldBonus>("UI/BuyGoldBonus", &Roots::Scene());
    banner.GetObject().SetPosition({336, 0, 0});
    banner.Play(3, {});
    Save(std::string("item_rows_") + suffix);
    // The banner hangs beside the page, not in it, so the whole scene is emptied. Otherwise the
    // English picture would be drawn over the Chinese one.
    Roots::Scene().DestroyChildrenNow();
  }
}

}  // namespace
}  // namespace ui
