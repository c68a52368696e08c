/*
 * Shows the unworn spars sixteen at a time and passes taps and drags on them to the spar page.
 * ShowPage() does the drawing: it fetches the filtered list afresh, clamps the page number and
 * refills the same item widgets, so an item stands for a place in the grid and not for one spar.
 * SetInfo() must come first, as it stores the page and builds the items. The filter panel reports
 * its choice through TapSparTypeCallback(), which goes back to the first page.
 */
#include "features/heroes/spar/spar_backpack.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "features/heroes/spar/spar_panels.h"
#include "features/heroes/spar/spar_slot.h"
#include "features/heroes/spar/widget_hero_spar.h"

namespace features {

using namespace data::ERId;

COMPONENT(features::WidgetSparItem, features::WidgetSparItemInfo)
COMPONENT(features::WidgetSparSelectType, ui::WidgetPlayTween)
COMPONENT(features::WidgetSparBackPack, engine::Component)

static constexpr std::pair<HeroSparType, int> SparFilters[] = {
    {HeroSparType::ALL, LOC_SPAR_COLOR_ALL},       {HeroSparType::RED, LOC_SPAR_COLOR_RED},
    {HeroSparType::YELLOW, LOC_SPAR_COLOR_YELLOW}, {HeroSparType::BLUE, LOC_SPAR_COLOR_BLUE},
    {HeroSparType::GREEN, LOC_SPAR_COLOR_GREEN},   {HeroSparType::PURPLE, LOC_SPAR_COLOR_PURPLE},
    {HeroSparType::ORANGE, LOC_SPAR_COLOR_ORANGE}, {HeroSparType::COLOR, LOC_SPAR_COLOR_MULTY}};

// Null unless the surface carries a slot that is unlocked; the player's drop and the tutorial's
// both go through here.
static WidgetSparRefiningItem* SparSlotAt(engine::Object* surface) {
  WidgetSparRefiningItem* slot = surface ? surface->Get<WidgetSparRefiningItem>() : nullptr;
  return slot && slot->Unlock() ? slot : nullptr;
}

void WidgetSparItem::Created() {
  // Reads mSpar at the time of the tap, so the handler stays right when SetInfo() gives the item
  // another spar.
  buttonClick->click.Set(this, [this] { mPage->OnTapSpar(mSpar); });
  dragItem->started.Set(this, &WidgetSparItem::EventDragDropStart);
  dragItem->ended.Set(this, &WidgetSparItem::EventDragDropEnd);
  dragItem->released.Set(this, &WidgetSparItem::DragRelease);
}

void WidgetSparItem::SetInfo(WidgetHeroSpar& page, SparPtr spar) {
  mPage = &page;
  mSpar = std::move(spar);
  WidgetSparItemInfo::SetInfo(*mSpar, false);
  dragItem->interactable = !page.OpenBreak();
  checkBox->Show(page.OpenBreak());
  // The tick is kept in the spar, so it outlasts a turn of the page, which reuses this item.
  checkBox->name = mSpar->SelectBreakDown ? "ui_CheckBox3_s_on" : "ui_CheckBox3_s_off";
}

engine::Routine<> WidgetSparItem::DragRelease(engine::Object* surface) {
  const WidgetSparRefiningItem* slot = SparSlotAt(surface);
  if (!slot) co_return;
  // The item stays away until PutIn() has finished, and then comes back whatever the outcome.
  dragItem->StayAway();
  co_await mPage->PutIn(mCarried, slot->Index());
  dragItem->ComeBack();
}

void WidgetSparItem::EventClone() { Get<engine::Widget>()->onTop = true; }

void WidgetSparItem::EventDragDropStart() {
  mCarried = mSpar;
  mPage->DragStartCheckRefiningItem(mSpar->SparType());
}

void WidgetSparItem::EventDragDropEnd() { mPage->DragOverCheckRefiningItem(); }

bool WidgetSparItem::EventDragDropRelease(engine::Object* surface) {
  engine::Widget& carried = *Get<engine::Widget>();
  // Restored before the slot is tested, so that a refused drop puts the item back too.
  carried.onTop = false;
  carried.shift = engine::Vec2(0);
  const WidgetSparRefiningItem* slot = SparSlotAt(surface);
  if (!slot || slot->CurrentSpar() || !slot->CheckSlot(mSpar->SparType())) return false;
  mPage->TutorialPutIn(mSpar, slot->Index());
  return true;
}

void WidgetSparItem::TutorialClick() { mPage->OpenDetail(mSpar, 0); }

void WidgetSparSelectType::SetInfo(HeroSparType current, engine::Callback<HeroSparType> select) {
  for (size_t i = 0; i < std::size(SparFilters); ++i) {
    const HeroSparType type = SparFilters[i].first;
    // Buttons pair with SparFilters by index; at() throws if the template has too few.
    engine::Button& button = *buttons.at(i);
    if (type == current) selected->SetPosition(button.GetObject().Position());
    // Holds its own copy of the callback, because the tap comes after this call has returned.
    button.click.Set(this, [this, select, type] {
      select(type);
      Close();
    });
  }
  OpenOverView(*this);
}

void WidgetSparBackPack::SetInfo(WidgetHeroSpar& page) {
  mPage = &page;
  buttonPrev->click.Set(this, &WidgetSparBackPack::OnTapPrev);
  buttonNext->click.Set(this, &WidgetSparBackPack::OnTapNext);
  buttonSparType->click.Set(this, &WidgetSparBackPack::OnTapSparType);
  // Tops the grid up to MAX_COUNT, so a second call makes no more items.
  while (mItems.size() < MAX_COUNT) {
    mItems.emplace_back(&widgetPrefab.Make<WidgetSparItem>(gridParent.Get()));
    mItems.back()->GetObject().name = fmt::format("spar{}", mItems.size());
  }
  ShowPage(0);
}

void WidgetSparBackPack::ShowPage(int page) {
  const SparList spars = spar::Backpack(mCurrentSelectType, TopSparId, SecondSparId);
  // Rounds up: 33 spars give 48 / 16 = 3 pages, 16 give 31 / 16 = 1, and none give 0.
  const int pages = int((spars.size() + MAX_COUNT - 1) / MAX_COUNT);
  // The max() keeps the upper bound at 0 when there are no pages, as std::clamp needs. If the last
  // page has vanished since, the one before it is shown.
  mCurrentPage = std::clamp(page, 0, std::max(pages - 1, 0));
  size_t next = size_t(mCurrentPage) * MAX_COUNT;
  for (const auto& item : mItems) {
    // A hidden item is not refilled and still holds its former spar.
    item->Show(next < spars.size());
    if (next < spars.size()) item->SetInfo(*mPage, spars[next++]);
  }
  // An empty list reads 0/0.
  labelPage->text = fmt::format("{}/{}", std::min(mCurrentPage + 1, pages), pages);
  labelEmpty->Show(spars.empty());
  buttonPrev->SetEnabled(mCurrentPage > 0);
  buttonNext->SetEnabled(mCurrentPage + 1 < pages);
  for (const auto& [type, text] : SparFilters)
    if (type == mCurrentSelectType) labelTitleType->text = data::Loc::Str(text);
}

void WidgetSparBackPack::OnTapSparType() {
  widgetSparSelectType->SetInfo(mCurrentSelectType, {this, &WidgetSparBackPack::TapSparTypeCallback});
}

void WidgetSparBackPack::TapSparTypeCallback(HeroSparType sparType) {
  mCurrentSelectType = sparType;
  ShowPage(0);
}

}  // namespace features
