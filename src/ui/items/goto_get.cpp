/*
 * Fills one numbered entry about a place that is open or locked. ShowLook() picks one of two sets
 * of widgets and writes the texts, ShowDrop() adds the drop text to the same set, and the public
 * methods connect the button of an open entry to its destination.
 */
#include "ui/items/goto_get.h"

#include "data/localisation.h"
#include "data/tables/Item.h"
#include "data/tables/MapLevel.h"

namespace ui {

using data::ItemCsvData;

COMPONENT(ui::WidgetGotoGet, engine::Component)

WidgetGotoGet::Look& WidgetGotoGet::ShowLook(int index, bool isLock, const std::string& name, const std::string& des) {
  // The two looks exclude each other, and the texts go to the visible one alone.
  ObjLock.root->SetActive(isLock);
  ObjUnlock.root->SetActive(!isLock);
  Look& look = isLock ? ObjLock : ObjUnlock;
  if (look.labelNO) look.labelNO->text = std::to_string(index);
  if (look.labelName) look.labelName->text = name;
  if (look.labelDes) look.labelDes->text = des;
  return look;
}

// Shows how often the item drops there, in the item's colour, or grey where the place is closed.
void WidgetGotoGet::ShowDrop(Look& look, int itemId, bool shown, bool isElite) {
  if (!look.labelDropDes) return;
  look.labelDropDes->Show(shown);
  if (!shown) return;
  // The item is looked up only once the drop is to be shown, so other places need no valid id.
  const data::ItemRecord& item = ItemCsvData::At(itemId);
  // The colour is itself a format: the drop text "rare" in a closed place ends as
  // "[c][858585]rare[-][/c]".
  const std::string colour = &look == &ObjLock ? "[858585]{0}[-]" : isElite ? item.JYDropColor : item.PTDropColor;
  const std::string text = data::Loc::Str(isElite ? item.JYDrop : item.PTDrop);
  look.labelDropDes->text = fmt::format("[c]{}[/c]", fmt::vformat(colour, fmt::make_format_args(text)));
}

void WidgetGotoGet::SetInfo(int index, int itemId, const state::GotoData& place) {
  // Limit is appended to the description only while the place is closed.
  Look& look = ShowLook(index, !place.Unlock, place.Name, place.Unlock ? place.Des : place.Des + place.Limit);
  ShowDrop(look, itemId, place.Type == state::GotoData::GotoType::LEVEL, place.IsLevelElite);
  if (place.Unlock && look.buttonGo) look.buttonGo->click.Set(place.EventGoto);
}

void WidgetGotoGet::SetInfo(int index, bool isLock, const UnitData& data, engine::Callback<> go) {
  Look& look = ShowLook(index, isLock, data.Name, isLock ? data.Des + data.Limit : data.Des);
  if (!isLock && look.buttonGo) look.buttonGo->click.Set(std::move(go));
}

void WidgetGotoGet::SetLevelInfo(int index, bool isLock, int itemId, const UnitData& data, int level,
                                 engine::Callback<int> go) {
  Look& look = ShowLook(index, isLock, data.Name, data.Des);
  const bool isElite = data::MapLevelCsvData::EliteLevel(level);
  // A level that is not elite hides the drop label, so only the elite text and colour are asked
  // for.
  ShowDrop(look, itemId, isElite, true);
  // The level is bound here, because a click passes no argument.
  if (!isLock && look.buttonGo) look.buttonGo->click.Set(this, [go, level] { go(level); });
}

}  // namespace ui
