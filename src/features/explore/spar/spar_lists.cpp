/*
 * Fills the lists around the spar draw: a moving strip of recent draws, a history window, and a
 * drop list with colour filters and a description of the chosen spar. Strip and history read past
 * draws through LatestDraws. New draws enter the strip through Add, which queues them for a single
 * routine. In the drop list TapTag refills the grid, and a cell that goes on hands its spar to the
 * description.
 */
#include "features/explore/spar/spar_lists.h"

#include <ranges>

#include "data/localisation.h"
#include "data/tables/Item.h"
#include "features/explore/explore_rules.h"
#include "proto/heroes.sproto.h"
#include "ui/items/icons.h"

namespace features {

using data::ItemCsvData;
using data::Loc;
using state::HeroSparType;
using state::SparData;

COMPONENT(features::WidgetExploreSparRecent, engine::Component)
COMPONENT(features::WidgetExploreSparHistory, ui::WidgetPlayTween)
COMPONENT(features::WidgetExploreSparDropListDes, engine::Component)
COMPONENT(features::WidgetExploreSparDropList, ui::WidgetPlayTween)

static std::vector<SparData> LatestDraws(int count) {  // the newest first
  std::vector<SparData> spars;
  // Records whose item is unknown are left out, so the result can be shorter than the count asked
  // for.
  for (const auto& record : state::GameData::GetSparHistoryRecentNum(count))
    if (const auto spar = explore::SparOfRecord(record->id, record->type)) spars.push_back(*spar);
  return spars;
}

void WidgetExploreSparRecent::ShowHistory() {
  tableRecent->GetObject().DestroyChildrenNow();
  // One place stays free, so that the next draw fills the strip and sets it moving.
  const std::vector<SparData> latest = LatestDraws(MAX_COUNT - 1);
  // The records come newest first, but Append adds at the end, so they are put in from the oldest
  // on.
  for (const SparData& spar : std::views::reverse(latest)) Append(spar);
}

void WidgetExploreSparRecent::Hidden() {
  // The routine stops before its queue is cleared. Draws still waiting are not shown later from
  // here.
  mShowing.Stop();
  mWaiting.clear();
}

void WidgetExploreSparRecent::Append(const SparData& spar) {
  auto& label = WidgetRecent.Make<engine::Label>(&tableRecent->GetObject());
  label.text = Loc::Str(ItemCsvData::NameKey(spar.ItemId)) + " x1";
  label.colour = ui::UIHelper::GetRarityColor(ItemCsvData::Rarity(spar.ItemId));
}

void WidgetExploreSparRecent::Add(const std::vector<SparData>& spars) {
  mWaiting.insert(mWaiting.end(), spars.begin(), spars.end());
  // A running routine finds the new entries by itself, because it tests the queue on each round. A
  // second one would move the same strip at the same time.
  if (!mShowing.Running()) mShowing = Run(ShowWaiting());
}

engine::Routine<> WidgetExploreSparRecent::ShowWaiting() {
  engine::Object& strip = tableRecent->GetObject();
  while (!mWaiting.empty()) {
    Append(mWaiting.front());
    mWaiting.pop_front();
    // Until the strip is full, draws appear at once. With a MAX_COUNT of 5, ShowHistory puts in up
    // to 4, the next draw makes 5, the strip moves, and 4 remain.
    if (std::ssize(strip.Children()) < MAX_COUNT) continue;
    co_await engine::MoveXTo(strip, -tableRecent->cell.x, 0.25f).Eased(engine::Ease::InOutQuad);
    // Removal and reset follow the move without a wait between them, so that the strip does not
    // jump. The child must be gone at once, since the next round counts the children again.
    strip.Children().front()->DestroyNow();
    strip.SetPosition(engine::Vec3(0));
  }
}

void WidgetExploreSparHistory::Open() {
  constexpr int Remembered = 21;
  const std::vector<SparData> spars = LatestDraws(Remembered);
  gridHistory->Fill<WidgetSparItemInfo>(spars, [](auto& entry, const SparData& spar) { entry.SetInfo(spar, false); });
  labelEmpty->Show(spars.empty());
  SetInfo({});
}

void WidgetExploreSparDropListDes::SetInfo(const SparData& spar) {
  const auto fill = [](const AttributeLine& line, const std::string& name, int value, int next) {
    line.name->text = name;
    line.value->text = std::to_string(value);
    // The line shows the gain, not the next value: 120 now and 135 at the next level give "+15".
    line.growth->text = fmt::format("+{}", next - value);
  };
  sparInfo->SetInfo(spar, false);
  labelName->text = Loc::Str(ItemCsvData::NameKey(spar.ItemId));
  CheckSlot(spar.SparType());
  // A spar of type COLOR is described by a text, the others by up to two attribute lines.
  const bool isColor = spar.SparType() == HeroSparType::COLOR;
  labelAttributeDes->Show(isColor);
  labelAttributeDes->text = Loc::Str(ItemCsvData::DesKey(spar.ItemId));
  const bool hasFirst = !isColor && spar.HasAttribute01(), hasSecond = !isColor && spar.HasAttribute02();
  // The parent of the name label is switched, so that the line goes as a whole.
  AttributeLineUp.name->GetObject().Parent()->SetActive(hasFirst);
  AttributeLineDown.name->GetObject().Parent()->SetActive(hasSecond);
  if (hasFirst) fill(AttributeLineUp, spar.AttributeDes01(), spar.AttributeValue01(), spar.AttributeNextLevelValue01());
  if (hasSecond)
    fill(AttributeLineDown, spar.AttributeDes02(), spar.AttributeValue02(), spar.AttributeNextLevelValue02());
}

void WidgetExploreSparDropListDes::CheckSlot(HeroSparType type) {
  using enum HeroSparType;
  const engine::Colour red = ui::UIHelper::RED_COLOR, yellow = ui::UIHelper::YELLOW_COLOE;
  const engine::Colour blue = ui::UIHelper::BLUE_COLOR;
  // A mixed colour fits the slots of both its parts, so GREEN lists blue and yellow.
  const std::pair<HeroSparType, std::vector<engine::Colour>> fits[] = {{RED, {red}},          {YELLOW, {yellow}},
                                                                       {BLUE, {blue}},        {GREEN, {blue, yellow}},
                                                                       {PURPLE, {red, blue}}, {ORANGE, {red, yellow}}};
  const auto found = std::ranges::find(fits, type, [](const auto& one) { return one.first; });
  slots->SetActive(found != std::end(fits));
  // A type without an entry, such as COLOR, hides the slots altogether.
  if (found == std::end(fits)) return;
  spriteFirstSlot->colour = found->second.front();
  // With a single colour, front and back are the same entry, and the second slot is hidden below.
  spriteSecondSlot->colour = found->second.back();
  spriteSecondSlot->Show(found->second.size() > 1);
}

void WidgetExploreSparDropList::Open() {
  using enum HeroSparType;
  SetInfo({});
  // The type leaves Unknown with the first opening, so the handlers are set once and a later
  // opening keeps the chosen filter.
  if (mCurrentSparType != Unknown) return;
  const std::pair<engine::Ref<engine::Toggle>, HeroSparType> filters[] = {
      {buttonAll, ALL},     {buttonRed, RED},       {buttonYellow, YELLOW}, {buttonBlue, BLUE},
      {buttonGreen, GREEN}, {buttonPurple, PURPLE}, {buttonOrange, ORANGE}};
  for (const auto& [button, type] : filters)
    button->changed.Set(this, [this, type](bool on) {
      if (on) TapTag(type);
    });
  buttonAll->SetOn(true);
  // If SetOn has already reached TapTag through the handler, this call returns at once. If not, it
  // fills the grid.
  TapTag(ALL);
}

void WidgetExploreSparDropList::TapTag(HeroSparType type) {
  constexpr size_t Columns = 7;
  // Stores the new type and compares the old one in one step, so a repeated tap does not rebuild
  // the grid.
  if (std::exchange(mCurrentSparType, type) == type) return;
  const std::vector<SparData> spars = explore::SparsOfType(type);
  // Backgrounds come in full rows of seven: 10 spars give 14 cells, 14 give 21, and an empty list
  // still gives 7.
  sparBgGrid->Fill<engine::Sprite>(std::views::iota(size_t(0), (spars.size() / Columns + 1) * Columns),
                                   [](engine::Sprite&, size_t) {});
  sparGrid->Fill<engine::Toggle>(spars, [&](engine::Toggle& cell, const SparData& spar) {
    cell.GetObject().Parent()->GetBelow<WidgetSparItemInfo>()->SetInfo(spar, false);
    // Addresses are compared, so just the first cell starts on. This needs Fill to pass the
    // vector's own elements, not copies.
    cell.SetOn(&spar == &spars.front());
    // The spar is captured by value because the list ends with this method, while the handler
    // stays with the cell.
    cell.changed.Set(this, [this, spar](bool on) {
      if (on) dropListDes->SetInfo(spar);
    });
  });
  dropListDes->Show(!spars.empty());
  // The first spar is described directly, without relying on a handler. An empty list has no front
  // to read, and its panel is hidden.
  if (!spars.empty()) dropListDes->SetInfo(spars.front());
}

}  // namespace features
